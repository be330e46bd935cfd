/** A slide of a presentation, as a show has it: how it comes, and what its objects do. */

import type { SlideInfo } from '../../protocol/slides/show';
import { createTransition } from '../transition/createTransition';
import type { TransitionBase } from '../transition/TransitionBase';
import { TransitionFilterInfo } from '../transition/TransitionFilterInfo';
import type { TransitionParameters } from '../transition/TransitionParameters';
import { TransitionType } from '../transition/types';
import type { AnimatedElement } from './AnimatedElement';

/** What the effects of a slide come to. */
export interface SlideAnimations {
	/** By the ids of their targets. */
	getAnimatedElementMap(): ReadonlyMap<string, AnimatedElement>;
}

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

export class MetaSlide {
	readonly transitionHandler: TransitionHandler;
	/** None for a slide without effects. */
	readonly animationsHandler?: SlideAnimations;

	constructor(readonly info: SlideInfo) {
		this.transitionHandler = transitionOf(info);
	}

	/** Its transition was taken back. On a canvas the slide before it is drawn over it, and that is all. */
	hide(): void {}
}
