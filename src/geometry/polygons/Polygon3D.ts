/** Polygons in space whose edges are all straight, and faces made of them. They never change, and share their points. */

import { applyLineDashing } from '../curves/lineDashing';
import type { Matrix3D } from '../Matrix3D';
import { Point } from '../Point';
import { Point3D } from '../Point3D';
import { Polygon2D } from './Polygon2D';

/** Dashes and gaps together; a finer pattern is stretched. */
const MAX_PIECES = 13107;
/** Below this share of its longest edge's square, a polygon has no area. */
const FLAT = 1e-9;

const ways = {
	lengthOf: (from: Point3D, to: Point3D) => to.minus(from).length(),
	between: (from: Point3D, to: Point3D, share: number) => from.towards(to, share),
};

export class Polygon3D {
	constructor(
		readonly points: readonly Point3D[],
		/** Whether an edge leads from the last point to the first. */
		readonly closed = true,
	) {}

	/** x, y and z in turn. */
	static fromFlat(values: readonly number[], closed?: boolean): Polygon3D {
		const points = Array.from(
			{ length: Math.floor(values.length / 3) },
			(_, at) => new Point3D(values[3 * at], values[3 * at + 1], values[3 * at + 2]),
		);
		return new Polygon3D(points, closed);
	}

	/** As long as twice the area. Seen from where it points, the polygon runs counter-clockwise. */
	normal(): Point3D {
		let [x, y, z] = [0, 0, 0];
		for (const [from, to] of this.edges()) {
			x += (from.y - to.y) * (from.z + to.z);
			y += (from.z - to.z) * (from.x + to.x);
			z += (from.x - to.x) * (from.y + to.y);
		}
		return new Point3D(x, y, z);
	}

	/** The one that closes the polygon counts also where it is open. */
	longestEdge(): number {
		return this.edges().reduce((longest, [from, to]) => Math.max(longest, ways.lengthOf(from, to)), 0);
	}

	/** Without an area. */
	isFlat(): boolean {
		return this.normal().length() <= FLAT * this.longestEdge() ** 2;
	}

	transformed(mapping: Matrix3D): Polygon3D {
		return new Polygon3D(
			this.points.map((point) => mapping.apply(point)),
			this.closed,
		);
	}

	applyLineDashing(
		pattern: readonly number[],
		patternLength: number,
		onDash: (dash: Polygon3D) => void,
	): void {
		const { points, closed } = this;
		applyLineDashing([...points], closed, pattern, patternLength, MAX_PIECES, ways, (dash) =>
			onDash(new Polygon3D(dash, false)),
		);
	}

	reversed(): Polygon3D {
		return new Polygon3D([...this.points].reverse(), this.closed);
	}

	equals({ points }: Polygon3D, tolerance: number): boolean {
		return (
			points.length === this.points.length &&
			this.points.every((point, at) => ways.lengthOf(point, points[at]) <= tolerance)
		);
	}

	/** Without its depth. */
	flattened(): Polygon2D {
		return new Polygon2D(
			this.points.map(({ x, y }) => new Point(x, y)),
			this.closed,
		);
	}

	private edges(): (readonly [from: Point3D, to: Point3D])[] {
		const { points } = this;
		return points.map((point, at) => [point, points[(at + 1) % points.length]] as const);
	}
}
