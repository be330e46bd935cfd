/** The transitions in space, by the subtypes under which the server knows them. */

import type { TransitionBase } from '../transition/TransitionBase';
import type { TransitionParameters } from '../transition/TransitionParameters';
import { TransitionSubType } from '../transition/types';
import { MeshTransition, type Scene } from './MeshTransition';
import { flipTiles, helix, revolvingCircles, venetian } from './meshes/cutSlides';
import { IrisTransition } from './meshes/IrisTransition';
import { cube, fall, newsFlash, rochade, turnAround, turnDown } from './meshes/wholeSlides';

type Maker = (parameters: TransitionParameters) => TransitionBase;

const of =
	(make: () => Scene): Maker =>
	(parameters) =>
		new MeshTransition(parameters, make());

const makers = new Map<TransitionSubType, Maker>([
	[TransitionSubType.CORNERSOUT, of(() => cube(true))],
	[TransitionSubType.CORNERSIN, of(() => cube(false))],
	[TransitionSubType.LEFTTORIGHT, of(fall)],
	[TransitionSubType.TOPTOBOTTOM, of(turnAround)],
	[TransitionSubType.TOPRIGHT, of(turnDown)],
	[TransitionSubType.BOTTOMRIGHT, of(rochade)],
	[TransitionSubType.BOTTOMLEFT, of(() => venetian(true, 8))],
	[TransitionSubType.TOPCENTER, of(() => venetian(false, 6))],
	[TransitionSubType.FANOUTHORIZONTAL, of(() => helix())],
	[TransitionSubType.ACROSS, of(() => flipTiles(8, 6))],
	[TransitionSubType.CIRCLE, of(() => revolvingCircles(8, 128))],
	[TransitionSubType.TOPLEFT, (parameters) => new IrisTransition(parameters)],
]);

/** Nothing for others: the slide is simply there. */
export function makeMiscShape(parameters: TransitionParameters): TransitionBase | undefined {
	return makers.get(parameters.transitionFilterInfo.transitionSubtype)?.(parameters);
}

export function makeNewsFlash(parameters: TransitionParameters): TransitionBase {
	return new MeshTransition(parameters, newsFlash());
}
