/** Pieces of which slides are put together in space. Their places are parts of the slide, from its top left. */

import type { Operation } from './operations';

export type Place = readonly [x: number, y: number];
export type Triangle = readonly [Place, Place, Place];

export interface Piece {
	triangles: readonly Triangle[];
	operations: readonly Operation[];
}

export function rectangle(left: number, top: number, right: number, bottom: number): Triangle[] {
	const [topLeft, topRight, bottomLeft, bottomRight]: Place[] = [
		[left, top],
		[right, top],
		[left, bottom],
		[right, bottom],
	];
	return [
		[topLeft, bottomLeft, topRight],
		[topRight, bottomLeft, bottomRight],
	];
}

export function wholeSlide(...operations: Operation[]): Piece {
	return { triangles: rectangle(0, 0, 1, 1), operations };
}

/** Of each corner its place in space, and that on the slide. Seen from the front, triangles turn against the clock. */
export function cornersOf(pieces: readonly Piece[]): Float32Array {
	const corners = pieces.flatMap(({ triangles }) => triangles.flatMap(frontFirst));
	return new Float32Array(corners.flatMap(([x, y]) => [2 * x - 1, 1 - 2 * y, 0, x, y]));
}

function frontFirst([a, b, c]: Triangle): Place[] {
	const turn = (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0]);
	return turn <= 0 ? [a, b, c] : [a, c, b];
}
