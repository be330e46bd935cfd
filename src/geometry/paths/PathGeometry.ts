/**
 * Paths as lists of points, whose edges may be curves: the form in which the engine's paths, the runs of connectors and
 * the paths of animations travel through the client.
 */

import type { Matrix2D } from '../Matrix2D';

interface XY {
	readonly x: number;
	readonly y: number;
}

/**
 * A point with the control points of the curves around it. The edge between two points is a cubic curve where the first
 * has an `ahead` or the second a `behind`, and straight otherwise. One of which a coordinate is missing doesn't count.
 */
export interface PathPoint {
	x: number;
	y: number;
	behindX?: number;
	behindY?: number;
	aheadX?: number;
	aheadY?: number;
	continuity?: unknown;
}

export interface PathPolygon {
	/** Whether an edge leads from the last point to the first. */
	closed?: boolean;
	points: PathPoint[];
}

export function behind({ behindX: x, behindY: y }: PathPoint): XY | undefined {
	return x === undefined || y === undefined ? undefined : { x, y };
}

export function ahead({ aheadX: x, aheadY: y }: PathPoint): XY | undefined {
	return x === undefined || y === undefined ? undefined : { x, y };
}

/** A copy that lies elsewhere, with its control points. */
export function shifted(point: PathPoint, by: XY): PathPoint {
	return placed(point, (x, y) => ({ x: x + by.x, y: y + by.y }));
}

export function mapped(polygon: PathPolygon, matrix: Matrix2D): PathPolygon {
	const place = (x: number, y: number) => matrix.apply(x, y);
	return { ...polygon, points: polygon.points.map((point) => placed(point, place)) };
}

function placed(point: PathPoint, place: (x: number, y: number) => XY): PathPoint {
	const copy = { ...point, ...place(point.x, point.y) };
	const before = behind(point);
	if (before) ({ x: copy.behindX, y: copy.behindY } = place(before.x, before.y));
	const after = ahead(point);
	if (after) ({ x: copy.aheadX, y: copy.aheadY } = place(after.x, after.y));
	return copy;
}
