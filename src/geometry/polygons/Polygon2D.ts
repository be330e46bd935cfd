/** Polygons of the plane whose edges are all straight. They never change, and share their points. */

import { applyLineDashing } from '../curves/lineDashing';
import type { Matrix2D } from '../Matrix2D';
import { Point } from '../Point';
import { Range2D } from '../Range2D';
import { isInside } from './isInside';

/** Dashes and gaps together; a finer pattern is stretched. */
const MAX_PIECES = 131070;

const ways = { lengthOf, between };

export class Polygon2D {
	constructor(
		readonly points: readonly Point[],
		/** Whether an edge leads from the last point to the first. */
		readonly closed = true,
	) {}

	/** x and y in turn. */
	static fromFlat(values: readonly number[], closed?: boolean): Polygon2D {
		const count = Math.floor(values.length / 2);
		const points = Array.from({ length: count }, (_, at) => new Point(values[2 * at], values[2 * at + 1]));
		return new Polygon2D(points, closed);
	}

	range(): Range2D {
		return Range2D.fromPoints(this.points);
	}

	transformed(mapping: Matrix2D): Polygon2D {
		return this.with(({ x, y }) => mapping.apply(x, y));
	}

	applyLineDashing(
		pattern: readonly number[],
		patternLength: number,
		onDash: (dash: Polygon2D) => void,
		onGap?: (gap: Polygon2D) => void,
	): void {
		applyLineDashing(
			[...this.points],
			this.closed,
			pattern,
			patternLength,
			MAX_PIECES,
			ways,
			(points) => onDash(new Polygon2D(points, false)),
			onGap && ((points) => onGap(new Polygon2D(points, false))),
		);
	}

	reversed(): Polygon2D {
		return new Polygon2D([...this.points].reverse(), this.closed);
	}

	/** On the way to the other, which has as many points. */
	interpolated(other: Polygon2D, share: number): Polygon2D {
		return this.with((point, at) => between(point, other.points[at], share));
	}

	/**
	 * Each corner moves by the width along its bisector: outwards where the points run clockwise on the screen. Its edges
	 * move less.
	 */
	grownInNormalDirection(width: number): Polygon2D {
		if (!width) return this;
		const { points } = this;
		return this.with((point, at) => {
			const back = unitNormal(point, points.at(at - 1)!);
			const forth = unitNormal(point, points[(at + 1) % points.length]);
			const direction = back.subtract(forth);
			const length = direction.length();
			return length ? point.add(direction.multiplyBy(width / length)) : point;
		});
	}

	isInside(x: number, y: number): boolean {
		return isInside(this.points, x, y);
	}

	addTo(path: CanvasPath): void {
		for (const [at, { x, y }] of this.points.entries()) {
			if (at) path.lineTo(x, y);
			else path.moveTo(x, y);
		}
		if (this.closed && this.points.length > 2) path.closePath();
	}

	private with(move: (point: Point, at: number) => Point): Polygon2D {
		return new Polygon2D(this.points.map(move), this.closed);
	}
}

function lengthOf(from: Point, to: Point): number {
	return from.distanceTo(to);
}

function between(from: Point, to: Point, share: number): Point {
	return new Point(from.x + share * (to.x - from.x), from.y + share * (to.y - from.y));
}

/** At a right angle to the way between them; without a length where there is none. */
function unitNormal(from: Point, to: Point): Point {
	const [x, y] = [to.x - from.x, to.y - from.y];
	const length = Math.hypot(x, y);
	return length ? new Point(-y / length, x / length) : new Point(0, 0);
}
