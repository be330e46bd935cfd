/**
 * Polygons with straight edges, in the plane and in space: the faces, lines and outlines of 3D objects. They never
 * change, every operation gives a new one, and polygons share their points. A polygon that isn't told to be open is
 * closed: its last point goes back to the first. Those with curves are `CurvePolygon2D`.
 */

import { applyLineDashing, type PointWays } from '../curves/lineDashing';
import { Matrix2D } from '../Matrix2D';
import type { Matrix3D } from '../Matrix3D';
import { Point } from '../Point';
import { Point3D } from '../Point3D';
import { Range2D } from '../Range2D';
import { isInside } from './isInside';

/** Dashes and gaps of one line; a finer pattern is stretched. */
const PIECES_IN_THE_PLANE = 131070;
const PIECES_IN_SPACE = 13107;

const inThePlane: PointWays<Point> = {
	lengthOf: (from, to) => Math.hypot(to.x - from.x, to.y - from.y),
	between,
};

const inSpace: PointWays<Point3D> = {
	lengthOf: (from, to) => to.minus(from).length(),
	between: (from, to, share) => from.towards(to, share),
};

/** What takes outlines, as a `Path2D` or a canvas does. */
type Path = Pick<CanvasPath, 'moveTo' | 'lineTo' | 'closePath'>;

export class Polygon2D {
	constructor(
		readonly points: readonly Point[],
		readonly closed = true,
	) {}

	/** From x and y of each point, one after another. */
	static fromFlat(values: readonly number[], closed?: boolean): Polygon2D {
		return new Polygon2D(
			inGroups(values, 2).map(([x, y]) => new Point(x, y)),
			closed,
		);
	}

	range(): Range2D {
		return Range2D.fromPoints(this.points);
	}

	transformed(mapping: Matrix2D): Polygon2D {
		return this._with(this.points.map(({ x, y }) => mapping.apply(x, y)));
	}

	/** Each dash and gap comes as an open polygon. A `patternLength` of 0 stands for the sum of the pattern. */
	applyLineDashing(
		pattern: readonly number[],
		patternLength: number,
		onDash: (dash: Polygon2D) => void,
		onGap?: (gap: Polygon2D) => void,
	): void {
		const hand = (take: (piece: Polygon2D) => void) => (points: Point[]) =>
			take(new Polygon2D(points, false));
		applyLineDashing(
			[...this.points],
			this.closed,
			pattern,
			patternLength,
			PIECES_IN_THE_PLANE,
			inThePlane,
			hand(onDash),
			onGap && hand(onGap),
		);
	}

	reversed(): Polygon2D {
		return this._with(this.points.toReversed());
	}

	/** Point by point towards another one with as many points: this polygon at 0, the other at 1. */
	interpolated(other: Polygon2D, share: number): Polygon2D {
		return this._with(this.points.map((point, at) => between(point, other.points[at], share)));
	}

	/**
	 * Each corner moves by the width along the bisector of its edges, so the edges move less. On the screen, a polygon
	 * that runs clockwise grows.
	 */
	grownInNormalDirection(width: number): Polygon2D {
		if (!width) return this;
		const { points } = this;
		return this._with(
			points.map((point, at) => {
				const back = unitPerpendicular(point, points.at(at - 1) as Point);
				const forth = unitPerpendicular(point, points[(at + 1) % points.length]);
				const direction = back.subtract(forth);
				const length = direction.length();
				return length ? point.add(direction.multiplyBy(width / length)) : point;
			}),
		);
	}

	/** By the even-odd rule, as if it were closed. */
	isInside(x: number, y: number): boolean {
		return isInside(this.points, x, y);
	}

	addTo(path: Path): void {
		this.points.forEach(({ x, y }, at) => {
			if (at) path.lineTo(x, y);
			else path.moveTo(x, y);
		});
		if (this.closed && this.points.length > 2) path.closePath();
	}

	private _with(points: readonly Point[]): Polygon2D {
		return new Polygon2D(points, this.closed);
	}
}

/** One area: an outline with the holes in it, by the even-odd rule. */
export class PolyPolygon2D {
	constructor(readonly polygons: readonly Polygon2D[]) {}

	range(): Range2D {
		return Range2D.fromPoints(this.polygons.flatMap(({ points }) => points));
	}

	transformed(mapping: Matrix2D): PolyPolygon2D {
		return this._each((polygon) => polygon.transformed(mapping));
	}

	scaledOnTheCenter(scale: number): PolyPolygon2D {
		const { centerX, centerY } = this.range();
		const { IDENTITY } = Matrix2D;
		return this.transformed(
			IDENTITY.translate(-centerX, -centerY).scale(scale, scale).translate(centerX, centerY),
		);
	}

	interpolated(other: PolyPolygon2D, share: number): PolyPolygon2D {
		return this._each((polygon, at) => polygon.interpolated(other.polygons[at], share));
	}

	grownInNormalDirection(width: number): PolyPolygon2D {
		return this._each((polygon) => polygon.grownInNormalDirection(width));
	}

	isInside(x: number, y: number): boolean {
		return this.polygons.filter((polygon) => polygon.isInside(x, y)).length % 2 === 1;
	}

	/** Lays the plane into space: each point, with a depth of 0, goes through the matrix. */
	inSpace(place: Matrix3D): PolyPolygon3D {
		return new PolyPolygon3D(
			this.polygons.map(
				({ points, closed }) =>
					new Polygon3D(
						points.map(({ x, y }) => place.apply({ x, y, z: 0 })),
						closed,
					),
			),
		);
	}

	addTo(path: Path): void {
		for (const polygon of this.polygons) polygon.addTo(path);
	}

	private _each(change: (polygon: Polygon2D, at: number) => Polygon2D): PolyPolygon2D {
		return new PolyPolygon2D(this.polygons.map(change));
	}
}

export class Polygon3D {
	constructor(
		readonly points: readonly Point3D[],
		readonly closed = true,
	) {}

	/** From x, y and z of each point, one after another. */
	static fromFlat(values: readonly number[], closed?: boolean): Polygon3D {
		return new Polygon3D(
			inGroups(values, 3).map(([x, y, z]) => new Point3D(x, y, z)),
			closed,
		);
	}

	/**
	 * At right angles to the polygon's plane, and twice its area long; so without an area the zero vector. Seen from where
	 * it points to, the points run counter-clockwise.
	 */
	normal(): Point3D {
		let [x, y, z] = [0, 0, 0];
		this.points.forEach((one, at) => {
			const other = this._after(at);
			x += (one.y - other.y) * (one.z + other.z);
			y += (one.z - other.z) * (one.x + other.x);
			z += (one.x - other.x) * (one.y + other.y);
		});
		return new Point3D(x, y, z);
	}

	/** The closing edge counts, also where the polygon is open. */
	longestEdge(): number {
		return this.points.reduce(
			(longest, point, at) => Math.max(longest, inSpace.lengthOf(point, this._after(at))),
			0,
		);
	}

	/** Whether it has no area, as all points lie on one line. */
	isFlat(): boolean {
		return this.normal().length() <= 1e-9 * this.longestEdge() ** 2;
	}

	transformed(mapping: Matrix3D): Polygon3D {
		return this._with(this.points.map((point) => mapping.apply(point)));
	}

	/** Each dash comes as an open polygon. A `patternLength` of 0 stands for the sum of the pattern. */
	applyLineDashing(
		pattern: readonly number[],
		patternLength: number,
		onDash: (dash: Polygon3D) => void,
	): void {
		applyLineDashing(
			[...this.points],
			this.closed,
			pattern,
			patternLength,
			PIECES_IN_SPACE,
			inSpace,
			(points) => onDash(new Polygon3D(points, false)),
		);
	}

	reversed(): Polygon3D {
		return this._with(this.points.toReversed());
	}

	/** Whether each point is at most so far from the one at the same place in the other. */
	equals({ points }: Polygon3D, tolerance: number): boolean {
		return (
			points.length === this.points.length &&
			points.every((point, at) => inSpace.lengthOf(point, this.points[at]) <= tolerance)
		);
	}

	/** Without its depth. */
	flattened(): Polygon2D {
		return new Polygon2D(
			this.points.map(({ x, y }) => new Point(x, y)),
			this.closed,
		);
	}

	private _after(at: number): Point3D {
		return this.points[(at + 1) % this.points.length];
	}

	private _with(points: readonly Point3D[]): Polygon3D {
		return new Polygon3D(points, this.closed);
	}
}

/** A face with its holes, or the contour of a cut through a body. */
export class PolyPolygon3D {
	constructor(readonly polygons: readonly Polygon3D[]) {}

	transformed(mapping: Matrix3D): PolyPolygon3D {
		return new PolyPolygon3D(this.polygons.map((polygon) => polygon.transformed(mapping)));
	}

	/** The same face, looking the other way. */
	reversed(): PolyPolygon3D {
		return new PolyPolygon3D(this.polygons.map((polygon) => polygon.reversed()));
	}

	equals({ polygons }: PolyPolygon3D, tolerance: number): boolean {
		return (
			polygons.length === this.polygons.length &&
			polygons.every((polygon, at) => polygon.equals(this.polygons[at], tolerance))
		);
	}

	flattened(): PolyPolygon2D {
		return new PolyPolygon2D(this.polygons.map((polygon) => polygon.flattened()));
	}
}

/** So many values at a time; an incomplete last group is left out. */
export function inGroups(values: readonly number[], size: number): number[][] {
	return Array.from({ length: Math.floor(values.length / size) }, (_, at) =>
		values.slice(at * size, (at + 1) * size),
	);
}

function between(from: Point, to: Point, share: number): Point {
	return new Point(from.x + share * (to.x - from.x), from.y + share * (to.y - from.y));
}

/** Of the way between two points; the zero vector where there is none. */
function unitPerpendicular(from: Point, to: Point): Point {
	const way = to.subtract(from);
	return new Point(-way.y, way.x).divideBy(way.length() || 1);
}
