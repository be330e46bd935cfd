/*
 * Turns the time of an activity into a point on an SVG path, and that point into the object's
 * offset from its place.
 */
import { ContinuousActivity } from '../activities/ContinuousActivity';
import type { Activity } from '../clock/ActivityQueue';
import { AnimationBaseNode } from './AnimationBaseNode';

const SVG = 'http://www.w3.org/2000/svg';

/** Moves an object along a path. */
export class AnimationPathMotionNode extends AnimationBaseNode {
	protected override createActivity(): Activity {
		const { element, slide, info } = this;
		const { slideWidth, slideHeight } = element.place;
		const path = document.createElementNS(SVG, 'path');
		path.setAttribute('d', info.path ?? '');
		const length = path.getTotalLength();
		// Thrown inside the guarded call of onActivate().
		if (!length) throw new Error(`"${info.path}" leads nowhere`);
		const clock = slide.context.timerEventQueue.getTimer();
		return new ContinuousActivity(
			clock,
			this.course,
			({ time }) => {
				// Path coordinates are parts of the slide: an x of 0.25 on a width of 28000 moves
				// by 7000.
				const { x, y } = path.getPointAtLength(time * length);
				element.change({ moveX: x * slideWidth, moveY: y * slideHeight });
			},
			this.onActivityEnd,
		);
	}

	protected override giveBack(): void {
		// Back to its place in the document, not to an earlier offset.
		this.element.change({ moveX: 0, moveY: 0 });
	}
}
