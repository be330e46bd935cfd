/**
 * The outlines of what a tree of primitives draws: the dashed line around the object below the pointer, and what a lasso
 * has to hold. Only shape counts, neither letters nor shadows.
 */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Point } from '../../geometry/Point';
import { ahead, behind, mapped, type PathPoint, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { read } from '../../geometry/paths/SvgPathReader';
import { isInside } from '../../geometry/polygons/isInside';
import type { XY } from '../../geometry/XY';
import type { Mask, Primitive, Transform } from '../../protocol/vectors/primitives';
import { childrenOf, type Geometry, geometryOf, matrixThrough } from './geometry';

export interface FlattenedPolygon {
	closed: boolean;
	points: readonly Point[];
}

/** Into how many straight pieces a curve is cut where a lasso is asked about it. */
export const piecesOfACurve = 8;

const withoutOutline = new Set([
	'textSimplePortion',
	'textDecoratedPortion',
	'backgroundColor',
	'pointArray',
	'shadow',
]);

/** In the coordinates of the list, with their curves. */
export function polygonsOf(primitives: readonly Primitive[] | undefined): PathPolygon[] {
	const found: PathPolygon[] = [];
	collect(primitives, Matrix2D.IDENTITY, found);
	return found;
}

function collect(primitives: readonly Primitive[] | undefined, matrix: Matrix2D, found: PathPolygon[]): void {
	for (const primitive of primitives ?? []) {
		if (!primitive || withoutOutline.has(primitive.type)) continue;
		const geometry = outlinedGeometry(primitive);
		if (geometry) {
			const { shape } = geometry;
			const polygons = typeof shape === 'object' ? [shape] : shape ? read(shape) : [];
			found.push(...polygons.map((polygon) => mapped(polygon, matrix)));
		} else {
			const isMoved = primitive.type === 'transform' || primitive.type === 'reflection';
			const inner = isMoved ? matrixThrough(matrix, (primitive as Transform).matrix) : matrix;
			collect(childrenOf(primitive), inner, found);
		}
	}
}

function outlinedGeometry(primitive: Primitive): Pick<Geometry, 'shape'> | undefined {
	if (primitive.type === 'formControl') return undefined;
	// What is cut to a shape has that shape.
	const { clip } = primitive as Mask;
	return primitive.type === 'mask' && clip ? { shape: clip } : geometryOf(primitive);
}

export function pathOf(polygons: readonly PathPolygon[]): Path2D {
	const path = new Path2D();
	// Each by itself: browsers go through all of a path whenever a part of it is closed.
	for (const polygon of polygons) path.addPath(pathOfOne(polygon));
	return path;
}

function pathOfOne(polygon: PathPolygon): Path2D {
	const path = new Path2D();
	const { closed, points } = polygon;
	if (!points.length) return path;
	path.moveTo(points[0].x, points[0].y);
	for (const [from, to] of edgesOf(polygon)) {
		const curve = curveOf(from, to);
		if (curve) path.bezierCurveTo(curve[0].x, curve[0].y, curve[1].x, curve[1].y, to.x, to.y);
		// The straight edge back to the first point comes with the closing.
		else if (!closed || to !== points[0]) path.lineTo(to.x, to.y);
	}
	if (closed) path.closePath();
	return path;
}

/** Whether all that is drawn lies in the area; nothing where no geometry is drawn. */
export function liesInside(
	primitives: readonly Primitive[] | undefined,
	area: readonly Point[],
): boolean | undefined {
	const polygons = polygonsOf(primitives);
	return polygons.length ? holds(area, polygons.map(flattened)) : undefined;
}

export function holds(area: readonly Point[], lines: readonly FlattenedPolygon[]): boolean {
	if (area.length < 3 || !lines.length) return false;
	if (!lines.every(({ points }) => points.every(({ x, y }) => isInside(area, x, y)))) return false;
	// Between two points inside, a line may still leave an area that isn't convex.
	const border = edgesOf({ closed: true, points: area });
	return !lines.some((line) => edgesOf(line).some((edge) => border.some((other) => cross(edge, other))));
}

export function flattened(polygon: PathPolygon): FlattenedPolygon {
	const { closed = false, points } = polygon;
	const all = points.slice(0, 1).map(({ x, y }) => new Point(x, y));
	for (const [from, to] of edgesOf(polygon)) {
		const curve = curveOf(from, to);
		if (!curve) all.push(new Point(to.x, to.y));
		else
			for (let piece = 1; piece <= piecesOfACurve; piece++)
				all.push(onCurve([from, ...curve, to], piece / piecesOfACurve));
	}
	// The way back ends where it began.
	if (closed && all.length > 1) all.pop();
	return { closed, points: all };
}

type Edge<P> = readonly [from: P, to: P];

function edgesOf<P>({ closed, points }: { closed?: boolean; points: readonly P[] }): Edge<P>[] {
	const edges = points.map((point, at): Edge<P> => [point, points[(at + 1) % points.length]]);
	return closed ? edges : edges.slice(0, -1);
}

/** The two control points; none where the edge is straight. */
function curveOf(from: PathPoint, to: PathPoint): [XY, XY] | undefined {
	const [first, second] = [ahead(from), behind(to)];
	return first || second ? [first ?? from, second ?? to] : undefined;
}

function onCurve([from, first, second, to]: readonly [XY, XY, XY, XY], t: number): Point {
	const rest = 1 - t;
	const [a, b, c, d] = [rest ** 3, 3 * rest ** 2 * t, 3 * rest * t ** 2, t ** 3];
	return new Point(
		a * from.x + b * first.x + c * second.x + d * to.x,
		a * from.y + b * first.y + c * second.y + d * to.y,
	);
}

/** Edges that only touch don't cross. */
function cross(one: Edge<Point>, other: Edge<Point>): boolean {
	return liesOnBothSides(one, other) && liesOnBothSides(other, one);
}

function liesOnBothSides([from, to]: Edge<Point>, [one, other]: Edge<Point>): boolean {
	const way = to.subtract(from);
	return way.cross(one.subtract(from)) * way.cross(other.subtract(from)) < 0;
}
