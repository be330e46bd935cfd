/** Picks what draws a transition. */

import { app } from '../../core/app';
import { NoTransition } from './Transition2d';
import type { TransitionBase } from './TransitionBase';
import type { TransitionParameters } from './TransitionParameters';
import type { TransitionType } from './types';

/** Nothing, where the subtype has none. */
type Maker = (parameters: TransitionParameters) => TransitionBase | undefined;

/** Of slides, and of objects that come and go. */
const makers = new Map<TransitionType, Maker>();
/** Of slides alone. */
const makersForSlides = new Map<TransitionType, Maker>();

/** Ready to start. Throws when the graphics card refuses it. */
export function createTransition(
	parameters: TransitionParameters,
	isSlideTransition: boolean,
): TransitionBase | undefined {
	const { transitionType } = parameters.transitionFilterInfo;
	const make = makers.get(transitionType) ?? (isSlideTransition && makersForSlides.get(transitionType));
	if (!make) app.console.log('Unknown transition type', transitionType);
	const transition = make ? make(parameters) : new NoTransition(parameters);
	transition?.prepare();
	return transition;
}
