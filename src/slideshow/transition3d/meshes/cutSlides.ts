/** Scenes in which slides are cut in pieces that turn over: slats, tiles and rings. */

import { inTurns, type Scene } from '../MeshTransition';
import { always, over, rotate, type Vector } from '../operations';
import { type Piece, type Place, rectangle, type Triangle } from '../pieces';

const MIDDLE: Vector = [0, 0, 0];
const ACROSS: Vector = [1, 0, 0];
const UP: Vector = [0, 1, 0];

const numbers = (count: number) => Array.from({ length: count }, (_, i) => i);

/** Rows turn one after the other, from the top. */
export function helix(count = 20): Scene {
	const pieces = numbers(count).map((row) => {
		const triangles = rectangle(0, row / count, 1, (row + 1) / count);
		// With 20 rows, row 0 turns from 0 to 0.25, row 10 from 0 to 0.5 and row 19 from 0.225 to
		// 0.725.
		const windowAt = (place: number) => Math.max(0, Math.min(place / count / 2, 1));
		const [start, end] = [windowAt(row - count / 2), windowAt(row + count / 2)];
		const turn = rotate(UP, MIDDLE, 180, over(start, end));
		// A row rests for a moment between its two turns: of 20 rows, the first is round at 0.25
		// and starts back at 0.26.
		const back = end + 0.2 / count;
		const turnBack = rotate(UP, MIDDLE, -180, over(back, back + 1 - end));
		// The leaving rows need no way back, since inTurns stops drawing them at 0.5.
		return {
			leaving: { triangles, operations: [turn] },
			entering: { triangles, operations: [turn, turnBack] },
		};
	});
	return {
		leaving: pieces.map(({ leaving }) => leaving),
		entering: pieces.map(({ entering }) => entering),
		order: inTurns,
	};
}

/** Each slat is a side of a prism, which turns to the next one. */
export function venetian(isVertical: boolean, count: number): Scene {
	const axis = isVertical ? UP : ACROSS;
	// The middle of the prism lies behind the slide. A side is 2 / count wide, and the middle of a
	// triangle with equal sides is tan(30°) / 2 of that away from each side.
	const depth = -Math.tan(Math.PI / 6) / count;
	const slats = numbers(count).map((i) => {
		const [start, end] = [i / count, (i + 1) / count];
		// Takes a place that already runs from -1 to 1. It is negated for rows, which count
		// downwards while y runs up.
		const at = (place: number, z = 0): Vector => (isVertical ? [place, 0, z] : [0, -place, z]);
		// The middle of the slat in space: the first of 8 goes from -1 to -0.75, which gives 0 +
		// 0.125 - 1 = -0.875.
		const middle = start + end - 1;
		const turn = rotate(axis, at(middle, depth), -120, over(0, 1));
		const triangles = isVertical ? rectangle(start, 0, end, 1) : rectangle(0, start, 1, end);
		// The last one acts first: the slat turns its face to the back, then folds by 60 degrees
		// about its far edge onto the next side. With the turn of the prism the angles cancel at
		// the end: 180 - 60 - 120 = 0.
		const onNextSide = [rotate(axis, at(2 * end - 1), -60, always), rotate(axis, at(middle), 180, always)];
		return {
			leaving: { triangles, operations: [turn] },
			entering: { triangles, operations: [turn, ...onNextSide] },
		};
	});
	// Both slides are drawn all the time, so depth and culling have to hide the sides that look
	// away.
	return {
		leaving: slats.map(({ leaving }) => leaving),
		entering: slats.map(({ entering }) => entering),
		isSolid: true,
	};
}

/** The next slide is on the back of the tiles, which turn from the top left to the bottom right. */
export function flipTiles(columns: number, rows: number): Scene {
	const tiles = numbers(columns).flatMap((column) =>
		numbers(rows).map((row): [Triangle[], Vector, Vector, number, number] => {
			const [left, top, right, bottom] = [
				column / columns,
				row / rows,
				(column + 1) / columns,
				(row + 1) / rows,
			];
			const middle: Vector = [left + right - 1, 1 - top - bottom, 0];
			// The last two are start and end. With 8 by 6 tiles, the first one turns from 0 to
			// about 0.51 and the last one from about 0.36 to 1.
			return [rectangle(left, top, right, bottom), UP, middle, (left * top) / 2, (right * bottom + 1) / 2];
		}),
	);
	return turningOver(tiles);
}

/** Rings around the middle turn about axes of their own, the inner ones first. */
export function revolvingCircles(count: number, corners: number): Scene {
	const width = 1 / count;
	const place = (radius: number, corner: number): Place => {
		const angle = (2 * Math.PI * corner) / corners - Math.PI / 2;
		// Cuts off what sticks out, so the outer edge of the last ring follows the border of the
		// slide.
		const onSlide = (value: number) => Math.max(-1, Math.min(value, 1)) / 2 + 0.5;
		return [onSlide(radius * Math.cos(angle)), onSlide(radius * Math.sin(angle))];
	};
	const rings = numbers(count).map((ring): [Triangle[], Vector, Vector, number, number] => {
		const inner = ring * width;
		// The last one reaches the corners of the slide.
		const outer = ring === count - 1 ? Math.SQRT2 : inner + width;
		const triangles = numbers(corners).flatMap((k): Triangle[] => [
			[place(outer, k), place(inner, k), place(inner, k + 1)],
			[place(outer, k), place(inner, k + 1), place(outer, k + 1)],
		]);
		// Not the outer radius: the last ring reaches further than 1, but its time must not.
		const end = inner + width;
		// The 1 in place of 0 keeps the axis from having no direction at all. Each call draws new
		// axes.
		const axis: Vector = [2 * Math.random() - 1 || 1, 2 * Math.random() - 1, 0];
		// Of 8 rings, the innermost turns from 0.0625 to 0.625 and the outermost from 0.5 to 1.
		return [triangles, axis, MIDDLE, end / 2, Math.min((end + width + 1) / 2, 1)];
	});
	return turningOver(rings);
}

/**
 * Both pieces of a part share one turn, and the entering one is first put on the back by half a
 * turn about the same axis. Culling shows the leaving one up to 90 degrees and the other from
 * there on. At the end 180 - 180 = 0 leaves the next slide upright.
 */
function turningOver(
	parts: readonly [triangles: Triangle[], axis: Vector, middle: Vector, start: number, end: number][],
): Scene {
	const pieces = parts.map(([triangles, axis, middle, start, end]): [leaving: Piece, entering: Piece] => {
		const turn = rotate(axis, middle, 180, over(start, end));
		return [
			{ triangles, operations: [turn] },
			{ triangles, operations: [turn, rotate(axis, middle, -180, always)] },
		];
	});
	return {
		leaving: pieces.map(([leaving]) => leaving),
		entering: pieces.map(([, entering]) => entering),
		isSolid: true,
	};
}
