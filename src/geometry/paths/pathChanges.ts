/**
 * Changes of single points of a path. They name points by their places in it. The client shows what comes of them at once,
 * and the server works it out by the same function, so that the next change means the same point on both ends.
 */

import { Matrix2D } from '../Matrix2D';
import type { Point } from '../Point';
import { Range2D } from '../Range2D';
import type { XY } from '../XY';
import {
	ahead,
	behind,
	edgeOf,
	mapped,
	nearestOnEdge,
	type PathPoint,
	type PathPolygon,
	rangeOf,
	shifted,
} from './PathGeometry';

/** Of the control points: that of the curve that comes into the point, and that of the one that leaves it. */
export type Weight = 'behind' | 'ahead';

/** How curves go on through a point. */
export const CORNER = 0;
/** In one direction. */
export const SMOOTH = 1;
/** In one direction, and equally bent. */
export const SYMMETRIC = 2;
export type Continuity = typeof CORNER | typeof SMOOTH | typeof SYMMETRIC;

export interface PointPlace {
	readonly polygon: number;
	readonly point: number;
}

export type PathChange = PointPlace &
	(
		| { readonly does: 'move'; readonly part: 'point' | Weight; readonly continuity: Continuity; at: XY }
		/** The point that stands at the place is the next one then. */
		| { readonly does: 'add'; at: XY }
		/** Without a `part` the whole point. */
		| { readonly does: 'remove'; readonly part?: Weight }
	);

/** What isn't there any more is passed over, and so is a polygon of which a single point is left. */
export function changedPath(path: readonly PathPolygon[], changes: readonly PathChange[]): PathPolygon[] {
	return withChanges(path, changes).filter(({ points }) => points.length > 1);
}

/** Polygons keep their places, whatever is left of them. */
export function withChanges(path: readonly PathPolygon[], changes: readonly PathChange[]): PathPolygon[] {
	const changed = path.map((polygon) => ({ ...polygon, points: [...polygon.points] }));
	for (const change of changes) {
		const polygon = changed[change.polygon];
		const { points } = polygon ?? {};
		if (!points) continue;
		const point = points[change.point];
		if (change.does === 'add') addPoint(polygon, change.point, change.at);
		else if (!point) continue;
		else if (change.does === 'move') points[change.point] = movedPoint(point, change);
		else if (change.part) points[change.point] = withWeight(point, change.part);
		else points.splice(change.point, 1);
	}
	return changed;
}

function movedPoint(point: PathPoint, { part, at, continuity }: PathChange & { does: 'move' }): PathPoint {
	if (part === 'point') return shifted(point, { x: at.x - point.x, y: at.y - point.y });
	return { ...withWeight(point, part, at), continuity };
}

export function withWeight(point: PathPoint, weight: Weight, at?: XY): PathPoint {
	const { behindX, behindY, aheadX, aheadY, ...rest } = point;
	const weights = {
		behind: behind(point),
		ahead: ahead(point),
		[weight]: at,
	};
	return {
		...rest,
		...(weights.behind && { behindX: weights.behind.x, behindY: weights.behind.y }),
		...(weights.ahead && { aheadX: weights.ahead.x, aheadY: weights.ahead.y }),
	};
}

/** On an edge, which keeps its run but for the way of the new point. At the ends of an open polygon it goes on from there. */
function addPoint({ points, closed }: PathPolygon, index: number, { x, y }: XY): void {
	if (index < 0 || index > points.length) return;
	const before = index ? index - 1 : closed ? points.length - 1 : -1;
	const after = index < points.length ? index : closed ? 0 : -1;
	const [from, to] = [points[before], points[after]];
	const edge = from && to && edgeOf(from, to);
	if (!edge?.isBezier()) {
		points.splice(index, 0, { x, y });
		return;
	}
	const [first, second] = edge.split(nearestOnEdge(edge, { x, y }).share);
	points[before] = reweighted(from, 'ahead', first.controlA);
	points[after] = reweighted(to, 'behind', second.controlB);
	const { x: onX, y: onY } = first.end;
	const made: PathPoint = { x: onX, y: onY, continuity: SMOOTH };
	const bent = withWeight(withWeight(made, 'behind', first.controlB), 'ahead', second.controlA);
	points.splice(index, 0, shifted(bent, { x: x - onX, y: y - onY }));
}

/** A curve may leave a point without a weight there. Where one has become shorter, the other isn't its mirror any more. */
function reweighted(point: PathPoint, weight: Weight, at: Point): PathPoint {
	if (!(weight === 'ahead' ? ahead(point) : behind(point))) return point;
	const changed = withWeight(point, weight, at);
	return changed.continuity === SYMMETRIC ? { ...changed, continuity: SMOOTH } : changed;
}

/** As they travel. */
export function inWholeTwips(changes: readonly PathChange[]): PathChange[] {
	return changes.map((change) =>
		'at' in change ? { ...change, at: { x: Math.round(change.at.x), y: Math.round(change.at.y) } } : change,
	);
}

/**
 * Where the unit square of an object lies once its path on the page is this one. It stays turned as it was. Without an area it
 * still has a width and a height, so that there is a way back from the page.
 */
export function squareAround(path: readonly PathPolygon[], square?: Matrix2D): Matrix2D {
	const isFlat = !square || Math.abs(square.a * square.d - square.b * square.c) < 1;
	const turn = isFlat ? undefined : unitsAlong(square);
	const back = turn?.invert();
	if (!turn || !back) return Matrix2D.fromRange(withAnArea(rangeOf(path)));
	const upright = withAnArea(rangeOf(path.map((polygon) => mapped(polygon, back))));
	return Matrix2D.fromRange(upright).then(turn);
}

/** Its sides, each a twip long. */
function unitsAlong(square: Matrix2D): Matrix2D {
	const [width, height] = [square.lengthOfXAxis(), square.lengthOfYAxis()];
	return new Matrix2D(square.a / width, square.b / width, square.c / height, square.d / height, 0, 0);
}

const withAnArea = ({ minX, minY, width, height }: Range2D): Range2D =>
	new Range2D(minX, minY, minX + Math.max(width, 1), minY + Math.max(height, 1));
