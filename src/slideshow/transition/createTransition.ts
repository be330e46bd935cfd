/** Picks what draws a transition. */

import { app } from '../../core/app';
import { makeMiscShape, makeNewsFlash } from '../transition3d/miscShapes';
import { ClippingTransition } from './masks/ClippingTransition';
import { CombTransition } from './plain/CombTransition';
import { CutTransition } from './plain/CutTransition';
import { FadeTransition } from './plain/FadeTransition';
import { MorphTransition } from './plain/MorphTransition';
import { SlidingTransition } from './plain/SlidingTransition';
import { NoTransition } from './Transition2d';
import type { TransitionBase } from './TransitionBase';
import type { TransitionParameters } from './TransitionParameters';
import { TransitionSubType, TransitionType } from './types';

/**
 * Taken out of the enum by name, for the two makers below that choose by subtype.
 */
const { COMBHORIZONTAL, COMBVERTICAL, FADEOVERCOLOR } = TransitionSubType;

/** Nothing, where the subtype has none. */
type Maker = (parameters: TransitionParameters) => TransitionBase | undefined;

/**
 * One maker does for all wipes with a mask: the type and subtype in the parameters choose the mask
 * later, when the shader is written.
 */
const clip: Maker = (parameters) => new ClippingTransition(parameters);

/** Of slides, and of objects that come and go. */
const makers = new Map<TransitionType, Maker>([
	[
		TransitionType.BARWIPE,
		(parameters) => {
			// A bar wipe with this subtype has no moving edge. It is a hard cut, so it must be
			// told apart before the mask for bars is used.
			const isCut = parameters.transitionFilterInfo.transitionSubtype === FADEOVERCOLOR;
			return isCut ? new CutTransition(parameters) : clip(parameters);
		},
	],
	[TransitionType.PINWHEELWIPE, clip],
	[TransitionType.RANDOMBARWIPE, clip],
	[TransitionType.CHECKERBOARDWIPE, clip],
	[TransitionType.FOURBOXWIPE, clip],
	[TransitionType.IRISWIPE, clip],
	[TransitionType.ELLIPSEWIPE, clip],
	[TransitionType.FANWIPE, clip],
	[TransitionType.BLINDSWIPE, clip],
	[TransitionType.DISSOLVE, clip],
	[TransitionType.BARNDOORWIPE, clip],
	[TransitionType.WATERFALLWIPE, clip],
]);

/** Of slides alone. */
const makersForSlides = new Map<TransitionType, Maker>([
	[
		TransitionType.FADE,
		(parameters) => {
			// Morphs come under the type of a fade and differ from it in their subtype alone, so
			// the type isn't enough to choose here.
			const isMorph = parameters.transitionFilterInfo.isMorph();
			return isMorph ? new MorphTransition(parameters) : new FadeTransition(parameters);
		},
	],
	[
		TransitionType.SLIDEWIPE,
		(parameters) => {
			// Forward, the new slide moves in over the old one; in reverse, the old one moves away
			// and uncovers the new one. The subtype still says from which side.
			const { isDirectionForward } = parameters.transitionFilterInfo;
			return new SlidingTransition(parameters, isDirectionForward ? 'entering' : 'leaving');
		},
	],
	[
		TransitionType.PUSHWIPE,
		(parameters) => {
			// The two comb subtypes share their type with the push. With any other subtype both
			// slides move together.
			const { transitionSubtype: subtype } = parameters.transitionFilterInfo;
			const isComb = subtype === COMBHORIZONTAL || subtype === COMBVERTICAL;
			return isComb ? new CombTransition(parameters) : new SlidingTransition(parameters, 'both');
		},
	],
	[TransitionType.MISCSHAPEWIPE, makeMiscShape],
	[TransitionType.ZOOM, makeNewsFlash],
]);

/** Ready to start. Throws when the graphics card refuses it. */
export function createTransition(
	parameters: TransitionParameters,
	isSlideTransition: boolean,
): TransitionBase | undefined {
	// The type is the key for both tables; makers look at subtype and direction themselves.
	const { transitionType } = parameters.transitionFilterInfo;
	// For an object the second operand is false, so a type that stands in the table for slides,
	// such as a fade, counts as unknown and ends in the log and in NoTransition.
	const make = makers.get(transitionType) ?? (isSlideTransition && makersForSlides.get(transitionType));
	if (!make) app.console.log('Unknown transition type', transitionType);
	// An unknown type still gives a transition that can be played. Undefined comes back when a
	// maker was found but has nothing for the subtype, so callers must check for it.
	const transition = make ? make(parameters) : new NoTransition(parameters);
	transition?.prepare();
	return transition;
}
