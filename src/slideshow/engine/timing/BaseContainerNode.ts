/** A node that times others. */

import { BaseNode } from './BaseNode';

export abstract class BaseContainerNode extends BaseNode {
	readonly children: BaseNode[] = [];
	protected readonly finished = new Set<BaseNode>();
	private isStopping = false;

	appendChildNode(child: BaseNode): void {
		this.children.push(child);
	}

	override init(): void {
		super.init();
		this.finished.clear();
		for (const child of this.children) child.init();
	}

	notifyActivated(_child: BaseNode): void {}

	/** One has ended, or is over. */
	notifyDeactivating(child: BaseNode): void {
		if (this.isStopping) return;
		this.finished.add(child);
		this.goOn();
	}

	/** Who has no duration of its own ends with the last child. */
	protected goOn(): void {
		if (!this.duration.isValue() && this.finished.size === this.children.length) this.deactivate();
	}

	/** After it has begun with its children. */
	protected waitForTheEnd(): void {
		const isDone = this.finished.size === this.children.length;
		this.scheduleDeactivation(this.duration.isValue() || !isDone ? undefined : 0);
	}

	protected override onStop(state: 'Frozen' | 'Ended'): void {
		this.isStopping = true;
		for (const child of this.children) {
			if (state === 'Ended') child.end();
			else if (child.state !== 'Unresolved') child.deactivate();
		}
		this.isStopping = false;
	}

	override removeEffect(): void {
		for (const child of this.children.toReversed()) child.removeEffect();
	}

	override getTargetAnimatedElement() {
		for (const child of this.children) {
			const element = child.getTargetAnimatedElement();
			if (element) return element;
		}
		return undefined;
	}
}
