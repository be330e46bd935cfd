/** Scenes in which slides move whole. */

import { inTurns, type Scene } from '../MeshTransition';
import {
	after,
	along,
	always,
	type Operation,
	over,
	rotate,
	scale,
	translate,
	type Vector,
} from '../operations';
import { type Piece, wholeSlide } from '../pieces';

const MIDDLE: Vector = [0, 0, 0];
const ACROSS: Vector = [1, 0, 0];
const UP: Vector = [0, 1, 0];
const AHEAD: Vector = [0, 0, 1];

/** Upside down below the slide, as on a floor. */
const mirror = scale([1, -1, 1], [0, -1.02, 0], always);
const withMirror = (...operations: Operation[]): Piece[] => [
	wholeSlide(...operations),
	wholeSlide(...operations, mirror),
];

/** The slides are two faces of a cube, which is seen from outside or from within. */
export function cube(isOutside: boolean): Scene {
	const turn = isOutside ? 90 : -90;
	const center: Vector = [0, 0, isOutside ? -1 : 1];
	return {
		leaving: [wholeSlide()],
		entering: [wholeSlide(rotate(UP, center, turn, always))],
		all: [
			scale([0.9, 0.9, 0.9], MIDDLE, over(0, 0.5)),
			scale([1.1, 1.1, 1.1], MIDDLE, over(0.5, 1)),
			rotate(UP, center, -turn, over(0, 1)),
		],
		isSolid: true,
	};
}

/** The slide tips over, and uncovers the next one. */
export function fall(): Scene {
	return {
		leaving: [wholeSlide(rotate(ACROSS, [0, -1, 0], 90, over(0, 1)))],
		entering: [wholeSlide()],
		order: () => ['entering', 'leaving'],
	};
}

/** One slide spins away, and the next one spins in. */
export function newsFlash(): Scene {
	return {
		leaving: [
			wholeSlide(
				rotate(AHEAD, MIDDLE, 3000, over(0, 0.5)),
				scale([0.01, 0.01, 0.01], MIDDLE, over(0, 0.5)),
				translate([-10000, 0, 0], after(0.5)),
			),
		],
		entering: [
			wholeSlide(
				rotate(AHEAD, MIDDLE, -3000, over(0.5, 1)),
				translate([-100, 0, 0], always),
				translate([100, 0, 0], after(0.5)),
				scale([0.01, 0.01, 0.01], MIDDLE, always),
				scale([100, 100, 100], MIDDLE, over(0.5, 1)),
			),
		],
		all: [rotate(AHEAD, [0.2, 0.2, 0], 1080, over(0, 1))],
	};
}

/** The slides change places on an ellipse. The one behind is drawn first. */
export function rochade(): Scene {
	const turn = rotate(UP, MIDDLE, -45, over(0, 1));
	return {
		leaving: withMirror(along(2.2, 10, 0.25, -0.25, over(0, 1)), turn),
		entering: withMirror(
			along(2.2, 10, 0.75, 0.25, over(0, 1)),
			translate([0, 0, -10], always),
			turn,
			rotate(UP, MIDDLE, 45, always),
		),
		order: (time) => (time < 0.5 ? ['entering', 'leaving'] : ['leaving', 'entering']),
	};
}

/** The next slide is on the back. */
export function turnAround(): Scene {
	return {
		leaving: withMirror(),
		entering: withMirror(rotate(UP, MIDDLE, -180, always)),
		all: [
			translate([0, 0, -1.5], over(0, 0.5)),
			translate([0, 0, 1.5], over(0.5, 1)),
			rotate(UP, MIDDLE, -180, over(0, 1)),
		],
		order: inTurns,
	};
}

/** The next slide swings down about the corner at the top left. */
export function turnDown(): Scene {
	const corner: Vector = [-1, 1, 0];
	return {
		leaving: [wholeSlide()],
		entering: [wholeSlide(rotate(AHEAD, corner, -90, over(0, 1)), rotate(AHEAD, corner, 90, always))],
	};
}
