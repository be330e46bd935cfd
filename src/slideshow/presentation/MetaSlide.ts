/** A slide of a presentation, as a show has it: how it comes, and what its objects do. */

import type { SlideInfo } from '../../protocol/slides/show';
import type { SlideAnimations } from '../engine/SlideAnimations';
import { createTransition } from '../transition/createTransition';
import type { TransitionBase } from '../transition/TransitionBase';
import { TransitionFilterInfo } from '../transition/TransitionFilterInfo';
import type { TransitionParameters } from '../transition/TransitionParameters';
import { TransitionType } from '../transition/types';

/** In seconds, if there is a value. */
interface Duration {
	isValue(): boolean;
	getValue(): number;
}

/** How the slide takes the place of the one before it. */
export interface TransitionHandler {
	isValid(): boolean;
	createSlideTransition(parameters: TransitionParameters): TransitionBase | undefined;
	getDuration(): Duration;
	getMinFrameCount(): number;
}

/** So many frames it has at least, however long they take. */
const LEAST_FRAMES = 5;

function transitionOf(info: SlideInfo): TransitionHandler {
	const { transitionDuration: seconds } = info;
	const isValid = TransitionFilterInfo.fromSlideInfo(info).transitionType !== TransitionType.INVALID;
	return {
		isValid: () => isValid,
		createSlideTransition: (parameters) => createTransition(parameters, true),
		getDuration: () => ({ isValue: () => typeof seconds === 'number', getValue: () => seconds ?? 0 }),
		getMinFrameCount: () => LEAST_FRAMES,
	};
}

/** Makes the effects of a slide, if it has any. */
export type AnimationsMaker = (info: SlideInfo) => SlideAnimations | undefined;

export class MetaSlide {
	readonly transitionHandler: TransitionHandler;
	/** Nothing until somebody asks. */
	private animations?: { made?: SlideAnimations };

	constructor(
		readonly info: SlideInfo,
		private readonly makeAnimations: AnimationsMaker,
		before?: MetaSlide,
	) {
		this.transitionHandler = transitionOf(info);
		if (before?.animations && hasSameEffects(before.info, info)) this.animations = before.animations;
	}

	/** None for a slide without effects. */
	get animationsHandler(): SlideAnimations | undefined {
		this.animations ??= { made: this.makeAnimations(this.info) };
		return this.animations.made;
	}

	forgetEffects(): void {
		this.animations = undefined;
	}

	/** Its transition was taken back. On a canvas the slide before it is drawn over it, and that is all. */
	hide(): void {}
}

/** On a slide of another size, objects move elsewhere. */
function hasSameEffects(before: SlideInfo, now: SlideInfo): boolean {
	const effectsOf = ({ animations, interactions, slideWidth, slideHeight }: SlideInfo) =>
		JSON.stringify([animations, interactions, slideWidth, slideHeight]);
	return effectsOf(before) === effectsOf(now);
}
