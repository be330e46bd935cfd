/** Brings an object in, or takes it away, through a mask or by fading. */

import { console } from '../../../core/console';
import type { AnimationNodeInfo } from '../../../protocol/slides/animations';
import { TransitionFilterInfo } from '../../transition/TransitionFilterInfo';
import { TransitionSubType, TransitionType } from '../../transition/types';
import { ContinuousActivity } from '../activities/ContinuousActivity';
import type { Activity } from '../clock/ActivityQueue';
import type { SlideOfEffects } from '../SlideOfEffects';
import type { BaseContainerNode } from '../timing/BaseContainerNode';
import { AnimationBaseNode } from './AnimationBaseNode';

const { BARWIPE, FADE, INVALID, SLIDEWIPE } = TransitionType;
const { CROSSFADE, FROMBOTTOM, FROMLEFT, FROMRIGHT, FROMTOP, LEFTTORIGHT, TOPTOBOTTOM } = TransitionSubType;

export class AnimationTransitionFilterNode extends AnimationBaseNode {
	private readonly filter: TransitionFilterInfo;

	constructor(info: AnimationNodeInfo, parent: BaseContainerNode | undefined, slide: SlideOfEffects) {
		super(info, parent, slide);
		// Read once, when the node is built, because tellOfVisibility() needs the direction before
		// the effect ever runs.
		this.filter = filterOf(info);
	}

	override tellOfVisibility(): void {
		// An object that comes in ends up shown, and one that goes ends up hidden.
		this.element.expectVisibility(this.filter.isModeIn);
	}

	protected override createActivity(): Activity {
		const { element, filter, slide } = this;
		const clock = slide.context.timerEventQueue.getTimer();
		// Each moment makes the object visible along with its transition, as one that was hidden
		// must be drawn while it comes in. Both go into one change.
		return new ContinuousActivity(
			clock,
			this.course,
			({ time }) => element.change({ isVisible: true, transition: { info: filter, time } }),
			() => {
				// The last moment isn't enough: an object that went must now be hidden, and the
				// transition has to go. This comes before deactivate(), so that the node stops
				// with the final state in place.
				element.change({ isVisible: filter.isModeIn, transition: undefined });
				this.deactivate();
			},
		);
	}

	protected override giveBack(): void {
		// Only the transition goes. Whether the object is visible stays as it is.
		this.element.change({ transition: undefined });
	}
}

/** What is unknown fades. */
function filterOf(info: AnimationNodeInfo): TransitionFilterInfo {
	const { transitionType, transitionSubType, transitionDirection, transitionMode } = info;
	const filter = TransitionFilterInfo.fromNames(
		transitionType,
		transitionSubType || 'Default',
		transitionDirection,
	);
	// Only "out" takes the object away; a missing mode brings it in.
	filter.isModeIn = transitionMode !== 'out';
	// The mode is already set, so the fade that stands in still goes the right way.
	if (filter.transitionType === INVALID) {
		console.warn(`An effect fades, as there is no transition "${transitionType}", "${transitionSubType}"`);
		filter.transitionType = FADE;
		filter.transitionSubtype = CROSSFADE;
	}
	if (filter.transitionType === SLIDEWIPE) wipeAsBar(filter);
	return filter;
}

/** Objects don't slide over each other. */
function wipeAsBar(filter: TransitionFilterInfo): void {
	// Kept before the subtype is overwritten, since the direction and the warning depend on it.
	const side = filter.transitionSubtype;
	filter.transitionType = BARWIPE;
	filter.transitionSubtype = side === FROMTOP || side === FROMBOTTOM ? TOPTOBOTTOM : LEFTTORIGHT;
	// A bar wipe knows two axes, and the direction tells their ends apart: from the bottom is top
	// to bottom, backwards. An unknown side matches none of these tests and so becomes left to
	// right, forwards.
	filter.isDirectionForward = side !== FROMRIGHT && side !== FROMBOTTOM;
	if (![FROMTOP, FROMBOTTOM, FROMLEFT, FROMRIGHT].some((known) => known === side)) {
		console.warn(`An effect comes from the left, as there is no slide wipe ${side}`);
	}
}
