/** A node that changes an object, or one of its paragraphs. */

import type { AnimationNodeInfo } from '../../../protocol/slides/animations';
import type { Course } from '../activities/course';
import { guarded } from '../assert';
import type { Activity } from '../clock/ActivityQueue';
import type { AnimatedElement } from '../elements/AnimatedElement';
import type { SlideOfEffects } from '../SlideOfEffects';
import type { BaseContainerNode } from '../timing/BaseContainerNode';
import { BaseNode } from '../timing/BaseNode';

/** Seconds of what has no duration: it is there at once. */
const AT_ONCE = 0.001;

/**
 * Frames an activity for the classes below: the element's state is saved, the activity runs, and
 * its end leads to deactivate(), which comes back to onStop().
 */
export abstract class AnimationBaseNode extends BaseNode {
	protected readonly element: AnimatedElement;
	private activity?: Activity;
	private isRunning = false;

	constructor(info: AnimationNodeInfo, parent: BaseContainerNode | undefined, slide: SlideOfEffects) {
		super(info, parent, slide);
		this.element = slide.elementFor(info);
	}

	/** Begins now. It throws for what can't be read. */
	protected abstract createActivity(): Activity;
	/** What it has changed goes back, and nothing else. */
	protected abstract giveBack(): void;

	override init(): void {
		super.init();
		// From here until the next activation, onStop() has nothing to do.
		this.isRunning = false;
	}

	protected override onActivate(): void {
		// Saved before the activity can change anything, under this node's id, so that
		// removeEffect() can ask for this very state.
		this.element.saveState(this.id);
		this.element.notifyAnimationStart();
		this.isRunning = true;
		this.activity = guarded(() => this.createActivity());
		if (this.activity) this.slide.context.activityQueue.addActivity(this.activity);
		else this.scheduleDeactivation(0);
	}

	protected override onStop(state: 'Frozen' | 'Ended'): void {
		// A node can freeze first and end later. Only the first of these counts, so one start
		// isn't followed by two notices of an end.
		if (!this.isRunning) return;
		this.isRunning = false;
		this.activity?.stop();
		if (state === 'Ended' && this.fillMode === 'Remove') this.giveBack();
		this.element.notifyAnimationEnd();
	}

	override removeEffect(): void {
		// Goes back to the state saved at activation, while giveBack() takes back only this
		// effect's own part.
		this.element.restoreState(this.id);
	}

	override getTargetAnimatedElement(): AnimatedElement {
		return this.element;
	}

	protected get course(): Course {
		const { repeatCount, accelerate, decelerate, autoreverse } = this.info;
		const times = Number.parseFloat(repeatCount ?? '1');
		// What is missing or unreadable counts as 0.
		const [faster, slower] = [accelerate, decelerate].map((part) => Number.parseFloat(part ?? '') || 0);
		// Both are shares of one duration and can't overlap: 0.6 and 0.6 make 1.2, so both are
		// dropped. A repeat count of 0, or one that can't be read, likewise falls back to 1.
		const isPossible = faster >= 0 && slower >= 0 && faster + slower <= 1;
		return {
			duration: Math.max(AT_ONCE, this.duration.getValue()),
			repeatCount: repeatCount === 'indefinite' ? Number.POSITIVE_INFINITY : times > 0 ? times : 1,
			accelerate: isPossible ? faster : 0,
			decelerate: isPossible ? slower : 0,
			autoReverse: autoreverse === 'true',
		};
	}

	/** Called back when the activity is over. */
	protected readonly onActivityEnd = (): void => this.deactivate();
}
