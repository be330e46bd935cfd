/** Where people take hold of selected objects, for clients that draw from tiles. */

import type { Matrix2D } from '../../src/geometry/Matrix2D';
import type { Point } from '../../src/geometry/Point';
import type { EngineHandle, SelectionInfo } from '../../src/protocol/objects/selection';

/** By the names of their kinds, in the unit square. */
const scaling = new Map([
	['1', [0, 0]],
	['2', [0.5, 0]],
	['3', [1, 0]],
	['4', [0, 0.5]],
	['5', [1, 0.5]],
	['6', [0, 1]],
	['7', [0.5, 1]],
	['8', [1, 1]],
] as const);
const TURNING = '24';
/** Pixels from the upper edge. */
const DISTANCE_OF_TURNING = 30;

/** `matrices` put the unit square onto each of the objects. */
export function handlesOf(
	matrices: readonly Matrix2D[],
	twipsPerPixel: number,
): NonNullable<SelectionInfo['handles']> {
	let latest = 0;
	const handle = (kind: string, id: number, objectIndex: number, { x, y }: Point): EngineHandle => ({
		id,
		kind,
		point: { x: Math.round(x), y: Math.round(y) },
		objectIndex,
		index: latest++,
	});
	const rectangle: Record<string, EngineHandle[]> = {};
	for (const kind of scaling.keys()) rectangle[kind] = [];
	const turning: EngineHandle[] = [];
	for (const [at, matrix] of matrices.entries()) {
		let id = 0;
		for (const [kind, [x, y]] of scaling) {
			rectangle[kind].push(handle(kind, id++, at, matrix.apply(x, y)));
		}
		const above = (DISTANCE_OF_TURNING * twipsPerPixel) / (matrix.lengthOfYAxis() || 1);
		turning.push(handle(TURNING, id, at, matrix.apply(0.5, -above)));
	}
	return { kinds: { rectangle, rotate: { [TURNING]: turning } } };
}
