import { BaseContainerNode } from './BaseContainerNode';

/** All children begin with it, each after its own time. */
export class ParallelTimeContainer extends BaseContainerNode {
	protected override onActivate(): void {
		for (const child of this.children) if (!child.resolve()) this.finished.add(child);
		this.waitForTheEnd();
	}
}
