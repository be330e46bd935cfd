/** A slide of a presentation, as a show has it: how it comes, and what its objects do. */

import type { SlideInfo } from '../../protocol/slides/show';
import type { AnimatedElement } from './AnimatedElement';

/** What the effects of a slide come to. */
export interface SlideAnimations {
	/** By the ids of their targets. */
	getAnimatedElementMap(): ReadonlyMap<string, AnimatedElement>;
}

/** Seconds, if there is a value. */
interface Duration {
	isValue(): boolean;
	getValue(): number;
}

/** How the slide takes the place of the one before it. */
export interface TransitionHandler {
	isValid(): boolean;
	createSlideTransition(parameters: unknown): unknown;
	getDuration(): Duration;
	getMinFrameCount(): number;
}

/** It is simply there. */
const noTransition: TransitionHandler = {
	isValid: () => false,
	createSlideTransition: () => undefined,
	getDuration: () => ({ isValue: () => false, getValue: () => 0 }),
	getMinFrameCount: () => 1,
};

export class MetaSlide {
	readonly transitionHandler: TransitionHandler = noTransition;
	/** None for a slide without effects. */
	readonly animationsHandler?: SlideAnimations;

	constructor(readonly info: SlideInfo) {}

	/** Its transition was taken back. On a canvas the slide before it is drawn over it, and that is all. */
	hide(): void {}
}
