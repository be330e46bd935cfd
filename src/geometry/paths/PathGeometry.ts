/**
 * Paths as lists of points, whose edges may be curves: the form in which the engine's paths, the runs of connectors and
 * the paths of animations travel through the client.
 */

import { CubicBezier } from '../curves/CubicBezier';
import type { Matrix2D } from '../Matrix2D';
import { Point } from '../Point';
import { Range2D } from '../Range2D';
import type { XY } from '../XY';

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

/** Whether no polygon of it is open. */
export function isClosed(path: readonly PathPolygon[] | null | undefined): boolean {
	return Boolean(path?.length && path.every(({ closed }) => closed));
}

/** The smallest box that holds it, also where curves reach out between their points. */
export function rangeOf(path: readonly PathPolygon[]): Range2D {
	return Range2D.fromPoints(
		path.flatMap((polygon) =>
			polygon.points.flatMap((point, index): XY[] => {
				const next = nextOf(polygon, index);
				if (next === undefined) return [point];
				const edge = edgeOf(point, polygon.points[next]);
				return [point, ...edge.extremumPositions().map((share) => edge.interpolatePoint(share))];
			}),
		),
	);
}

/** The index of the point behind this one; nothing at the end of an open polygon. */
export function nextOf({ points, closed }: PathPolygon, index: number): number | undefined {
	if (index + 1 < points.length) return index + 1;
	return closed ? 0 : undefined;
}

// --- Edges

export function edgeOf(from: PathPoint, to: PathPoint): CubicBezier {
	const [start, end] = [toPoint(from), toPoint(to)];
	return new CubicBezier(start, toPoint(ahead(from) ?? from), toPoint(behind(to) ?? to), end);
}

const toPoint = ({ x, y }: XY) => new Point(x, y);

export interface PlaceOnEdge extends XY {
	/** Where on the edge, from 0 at its start to 1. */
	readonly share: number;
	/** From the point that was asked about. */
	readonly distance: number;
}

/** The pieces of a curve among which the nearest one is looked for, and the share of it that makes no difference. */
const PIECES = 32;
const PRECISION = 1e-6;

export function nearestOnEdge(edge: CubicBezier, point: XY): PlaceOnEdge {
	const at = (share: number): PlaceOnEdge => {
		const within = Math.min(Math.max(share, 0), 1);
		const { x, y } = edge.interpolatePoint(within);
		return { x, y, share: within, distance: Math.hypot(x - point.x, y - point.y) };
	};
	const nearer = (a: PlaceOnEdge, b: PlaceOnEdge) => (b.distance < a.distance ? b : a);
	if (!edge.isBezier()) {
		const line = edge.end.subtract(edge.start);
		return at(toPoint(point).subtract(edge.start).dot(line) / (line.dot(line) || 1));
	}
	let nearest = Array.from({ length: PIECES + 1 }, (_, i) => at(i / PIECES)).reduce(nearer);
	for (let step = 0.5 / PIECES; step > PRECISION; step /= 2)
		nearest = [at(nearest.share - step), at(nearest.share + step)].reduce(nearer, nearest);
	return nearest;
}

/** The point on the nearest direction at a multiple of 45 degrees, right beside `to`. */
export function inStepsOfFortyFiveDegrees(from: XY, to: XY): Point {
	const [x, y] = [to.x - from.x, to.y - from.y];
	const angle = (Math.round(Math.atan2(y, x) / (Math.PI / 4)) * Math.PI) / 4;
	const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
	const length = x * cos + y * sin;
	return new Point(from.x + length * cos, from.y + length * sin);
}

/** Its corners. */
export function outlineOf({ minX, minY, maxX, maxY }: Range2D): PathPolygon {
	const corners = [
		[minX, minY],
		[maxX, minY],
		[maxX, maxY],
		[minX, maxY],
	];
	return { closed: true, points: corners.map(([x, y]) => ({ x, y })) };
}
