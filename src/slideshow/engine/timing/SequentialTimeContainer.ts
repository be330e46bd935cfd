import { BaseContainerNode } from './BaseContainerNode';

/** Each child has its turn when the one before it is over. */
export class SequentialTimeContainer extends BaseContainerNode {
	protected override onActivate(): void {
		this.resolveNext();
		this.waitForTheEnd();
	}

	protected override goOn(): void {
		this.resolveNext();
		super.goOn();
	}

	private resolveNext(): void {
		for (const child of this.children) {
			if (this.finished.has(child)) continue;
			// It may have its turn already.
			if (child.state !== 'Unresolved' || child.resolve()) return;
			this.finished.add(child);
		}
	}
}
