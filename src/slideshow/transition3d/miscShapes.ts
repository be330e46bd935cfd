/** The transitions in space, by the subtypes under which the server knows them. */

import type { TransitionBase } from '../transition/TransitionBase';
import type { TransitionParameters } from '../transition/TransitionParameters';
import { TransitionSubType } from '../transition/types';
import { MeshTransition, type Scene } from './MeshTransition';
import { flipTiles, helix, revolvingCircles, venetian } from './meshes/cutSlides';
import { IrisTransition } from './meshes/IrisTransition';
import { cube, fall, newsFlash, rochade, turnAround, turnDown } from './meshes/wholeSlides';
import { AirplaneTransition } from './worlds/AirplaneTransition';
import { CellsTransition } from './worlds/CellsTransition';
import { glitter, honeycomb, vortex } from './worlds/cells';
import { DrapeTransition } from './worlds/DrapeTransition';
import { fineDissolve, NoiseTransition, ripple, staticNoise } from './worlds/NoiseTransition';

/**
 * Makers are functions, so the table below holds no transition, only ways to make one for given
 * parameters.
 */
type Maker = (parameters: TransitionParameters) => TransitionBase;

/**
 * The scene is made anew for each transition, not once for the table. That matters to
 * revolvingCircles, which draws its axes at random, and it keeps transitions from sharing pieces.
 */
const of =
	(make: () => Scene): Maker =>
	(parameters) =>
		new MeshTransition(parameters, make());

/**
 * For effects that differ only in the look they hand to NoiseTransition, so each needs no class of
 * its own.
 */
const flat =
	(look: string): Maker =>
	(parameters) =>
		new NoiseTransition(parameters, look);

/**
 * The names of the subtypes say little about what is seen: LEFTTORIGHT tips the slide over, and
 * HEART makes a honeycomb. Change an entry by what it makes, not by its key. The numbers are
 * counts of pieces, such as 8 upright slats or 6 level ones, 8 columns by 6 rows of tiles, and 8
 * rings with 128 corners each.
 */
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
	[TransitionSubType.RIGHTCENTER, flat(staticNoise)],
	[TransitionSubType.BOTTOMCENTER, flat(fineDissolve)],
	[TransitionSubType.HORIZONTAL, flat(ripple)],
	[TransitionSubType.DIAMOND, (parameters) => new CellsTransition(parameters, glitter())],
	[TransitionSubType.HEART, (parameters) => new CellsTransition(parameters, honeycomb())],
	[TransitionSubType.VERTICAL, (parameters) => new CellsTransition(parameters, vortex())],
	[TransitionSubType.AIRPLANE, (parameters) => new AirplaneTransition(parameters)],
	[TransitionSubType.DRAPE, (parameters) => new DrapeTransition(parameters)],
]);

/** Nothing for others: the slide is simply there. */
export function makeMiscShape(parameters: TransitionParameters): TransitionBase | undefined {
	// Without an entry nothing is made and the result is undefined, so a caller has to be ready
	// for that.
	return makers.get(parameters.transitionFilterInfo.transitionSubtype)?.(parameters);
}

/**
 * Stands apart from the table because it doesn't look at the subtype at all.
 */
export function makeNewsFlash(parameters: TransitionParameters): TransitionBase {
	return new MeshTransition(parameters, newsFlash());
}
