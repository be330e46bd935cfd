/**
 * The masks of transitions as shapes in a square, for objects that are drawn from their lines: x and y run from 0 to 1, from
 * the top left to the bottom right. No two pieces overlap. `maskShaders.ts` has the same for the graphics card.
 */

import type { ClipPiece } from '../../../app/vector/slides/drawStates';
import type { TransitionFilterInfo } from '../TransitionFilterInfo';
import { TransitionSubType, TransitionType } from '../types';
import { BARS, bladesOf, CELLS, random, waterfallStart } from './sweep';

/** Bands and corners reach beyond the square, so that they cover its edges, and slices beyond its corners. */
const LOW = -1;
/**
 * Bands run from LOW to HIGH, well past the square on both sides.
 */
const HIGH = 2;
/**
 * From the middle to a corner it is about 0.71, so a slice of this radius covers the square.
 */
const REACH = 2;

const { DIAMOND, VERTICAL, HORIZONTAL, ACROSS, CORNERSIN, LEFTTORIGHT, TOPTOBOTTOM } = TransitionSubType;

type Pieces = (progress: number, info: TransitionFilterInfo) => ClipPiece[];

const pieces = new Map<TransitionType, Pieces>([
	[
		TransitionType.BARWIPE,
		(p, { transitionSubtype: subtype, isDirectionForward: isForward }) => {
			const isDown = subtype === TOPTOBOTTOM;
			// The same choice as in the shader: anything but forward from the left or the top
			// starts at the opposite edge.
			const fromStart = isForward && (isDown || subtype === LEFTTORIGHT);
			// One side lies outside the square and the other moves. At p = 0.37 the first band
			// ends at -1 + 1.37 = 0.37, and the second begins at 0.63 and ends at 2.
			return [fromStart ? band(!isDown, LOW, p - LOW) : band(!isDown, 1 - p, HIGH - 1 + p)];
		},
	],
	[
		TransitionType.PINWHEELWIPE,
		(p, { transitionSubtype }) => {
			const count = bladesOf(transitionSubtype);
			const blade = (2 * Math.PI) / count;
			return times(count, (k) => {
				// A quarter turn back from the x axis, so that the first blade starts straight up.
				// With three blades, each grows to a third of a turn.
				const start = k * blade - Math.PI / 2;
				return [{ slice: [0.5, 0.5, REACH, start, start + blade * p] }];
			});
		},
	],
	[
		TransitionType.RANDOMBARWIPE,
		(p, { transitionSubtype }) =>
			runs(BARS, (bar) => random(bar, 0) < p).map(([start, end]) =>
				band(transitionSubtype === VERTICAL, start, end - start),
			),
	],
	[
		TransitionType.CHECKERBOARDWIPE,
		(p, { transitionSubtype }) =>
			times(64, (cell) => {
				const [column, row] = [cell % 8, Math.floor(cell / 8)];
				// Squares with an odd sum wait until p is over 0.5. At p = 0.75 they are half
				// full, 1/16 wide, and the others have their whole 1/8.
				const filled = clamp(2 * p - ((row + column) % 2)) / 8;
				// A square that hasn't begun gives no piece, rather than one without a size.
				if (!filled) return [];
				const isAcross = transitionSubtype === ACROSS;
				const size = isAcross ? ([filled, 1 / 8] as const) : ([1 / 8, filled] as const);
				return [{ rectangle: [column / 8, row / 8, ...size] }];
			}),
	],
	[TransitionType.FOURBOXWIPE, fourBoxes],
	[
		TransitionType.IRISWIPE,
		(p, { transitionSubtype }) => {
			// Both grow past the square in order to cover it before the end. The rectangle needs a
			// half of 0.5, which it has at p = 2/3; the diamond needs a reach of 1 for the
			// corners, at the same p.
			const [reach, half] = [1.5 * p, 0.75 * p];
			if (transitionSubtype !== DIAMOND) {
				return [{ rectangle: [0.5 - half, 0.5 - half, 2 * half, 2 * half] }];
			}
			return [{ polygon: [0.5, 0.5 - reach, 0.5 + reach, 0.5, 0.5, 0.5 + reach, 0.5 - reach, 0.5] }];
		},
	],
	[
		TransitionType.ELLIPSEWIPE,
		(p, { transitionSubtype }) => {
			// The shader's condition solved for the radii: 2x <= 1.2p gives 0.6p across. At p = 1
			// this ellipse just takes in the corners.
			const radii =
				transitionSubtype === VERTICAL ? ([0.6 * p, 1.2 * p] as const) : ([1.5 * p, 1.5 * p] as const);
			return [{ ellipse: [0.5, 0.5, ...radii] }];
		},
	],
	[
		TransitionType.FANWIPE,
		(p) => [{ slice: [0.5, 0.5, REACH, Math.PI / 2 - Math.PI * p, Math.PI / 2 + Math.PI * p] }],
	],
	[
		TransitionType.BLINDSWIPE,
		(p, { transitionSubtype }) => times(6, (i) => [band(transitionSubtype !== HORIZONTAL, i / 6, p / 6)]),
	],
	[
		TransitionType.DISSOLVE,
		(p) =>
			times(CELLS, (row) =>
				runs(CELLS, (column) => p > random(column, row)).map(([start, end]) => ({
					rectangle: [start, row / CELLS, end - start, 1 / CELLS],
				})),
			),
	],
	[
		TransitionType.BARNDOORWIPE,
		(p, { transitionSubtype }) => [band(transitionSubtype !== HORIZONTAL, 0.5 - 0.75 * p, 1.5 * p)],
	],
	[
		TransitionType.WATERFALLWIPE,
		(p, info) => {
			const { fromRight, fromBottom } = waterfallStart(info);
			return times(10, (row) => {
				// How far the row has come, as in the shader. From the top at p = 0.5, the row 3
				// reaches 1 - 0.3 = 0.7.
				const reach = 2 * p - (fromBottom ? 1 - row / 10 : row / 10);
				if (reach <= 0) return [];
				// The outer end is fixed at HIGH or LOW, and the inner one moves with the reach.
				const [x, width] = fromRight ? [1 - reach, HIGH - 1 + reach] : [LOW, reach - LOW];
				return [{ rectangle: [x, row / 10, width, 1 / 10] }];
			});
		},
	],
]);

/** Nothing for a transition without a shape. */
export function piecesAt(info: TransitionFilterInfo, progress: number): ClipPiece[] | undefined {
	// Two kinds of nothing: undefined for a type that has no shape, and an empty list for one that
	// hasn't begun. Progress over 1 counts as 1.
	const make = pieces.get(info.transitionType);
	return make && (progress > 0 ? make(Math.min(progress, 1), info) : []);
}

/**
 * Decides in ShapeTransitionMask whether an object is clipped or fades, so a type added to the
 * table changes how its objects come and go.
 */
export function hasPieces({ transitionType }: TransitionFilterInfo): boolean {
	return pieces.has(transitionType);
}

function fourBoxes(p: number, { transitionSubtype }: TransitionFilterInfo): ClipPiece[] {
	// Half the width of the cross left between the corners. Slightly over 0.5 at the start, it
	// keeps the corners out of the square until p is about 0.01.
	const gap = 0.505 * (1 - p);
	// For boxes that grow from the middles of the quarters: at p = 0.5 they run from 0.125 to
	// 0.375 and from 0.625 to 0.875, and at p = 1 they meet.
	const [start, side] = [0.25 - p / 4, p / 2];
	const spans: [start: number, size: number][] =
		transitionSubtype === CORNERSIN
			? [
					[LOW, 0.5 - gap - LOW],
					[0.5 + gap, HIGH - 0.5 - gap],
				]
			: [
					[0.5 - start - side, side],
					[0.5 + start, side],
				];
	// The same two spans serve across and down, and each pair of them makes a box, four in all.
	return spans.flatMap(([x, width]) =>
		spans.map(([y, height]) => ({ rectangle: [x, y, width, height] as const })),
	);
}

/** A strip over the whole height, or over the whole width. */
function band(isUpright: boolean, position: number, size: number): ClipPiece {
	return { rectangle: isUpright ? [position, LOW, size, HIGH - LOW] : [LOW, position, HIGH - LOW, size] };
}

function clamp(value: number): number {
	return Math.max(0, Math.min(value, 1));
}

/**
 * An empty list from make leaves that index out.
 */
function times(count: number, make: (i: number) => ClipPiece[]): ClipPiece[] {
	return Array.from({ length: count }, (_, i) => make(i)).flat();
}

/** Neighbours that show are one: from where to where, as parts of the whole. */
function runs(count: number, isShown: (i: number) => boolean): [start: number, end: number][] {
	const found: [number, number][] = [];
	for (let i = 0; i < count; i++) {
		if (!isShown(i)) continue;
		const last = found.at(-1);
		// Exact equality holds here, because the end of the last run came from the same division.
		// With 16 cells of which 2, 3 and 5 show, the runs are 2/16 to 4/16 and 5/16 to 6/16,
		// without a seam between 2 and 3.
		if (last && last[1] === i / count) last[1] = (i + 1) / count;
		else found.push([i / count, (i + 1) / count]);
	}
	return found;
}
