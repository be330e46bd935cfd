/**
 * An edge between two points, as a cubic Bézier curve. Its control points lie on its ends where it is straight.
 *
 * A "share" is the parameter of the curve, from 0 at the start to 1 at the end. The points of an edge are replaced and
 * never changed, so edges may hold the same ones.
 */

import type { Point } from '../Point';
import {
	between,
	betweenOrEqualEither,
	equal,
	equalZero,
	isZeroVector,
	lengthOf,
	lessOrEqual,
	moreOrEqual,
} from './FloatTools';

/** Halvings of a curve whose length is measured: 64 pieces at most. */
const MEASURED_DEPTH = 6;

export class CubicBezier {
	/** `controlA` pulls the curve as it leaves the start, `controlB` as it comes into the end. */
	constructor(
		public start: Point,
		public controlA: Point,
		public controlB: Point,
		public end: Point,
	) {}

	/** A straight one. */
	static edge(start: Point, end: Point): CubicBezier {
		return new CubicBezier(start, start, end, end);
	}

	clone(): CubicBezier {
		return new CubicBezier(
			this.start.clone(),
			this.controlA.clone(),
			this.controlB.clone(),
			this.end.clone(),
		);
	}

	/** Whether it is a curve, and not straight. Without any tolerance. */
	isBezier(): boolean {
		return !isSame(this.controlA, this.start) || !isSame(this.controlB, this.end);
	}

	/** Straightens a curve whose control points lie on the line between its ends. */
	testAndSolveTrivialBezier(): void {
		if (!this.isBezier()) return;
		const edge = this.end.subtract(this.start);
		if (isZeroVector(edge.x, edge.y)) return;
		const isOnEdge = (vector: Point, from: number, to: number) => {
			if (isZeroVector(vector.x, vector.y)) return true;
			if (!equalZero(vector.cross(edge) / lengthOf(edge.x, edge.y))) return false;
			const position = Math.abs(edge.x) > Math.abs(edge.y) ? vector.x / edge.x : vector.y / edge.y;
			return betweenOrEqualEither(position, from, to);
		};
		if (!isOnEdge(this.controlA.subtract(this.start), 0, 1)) return;
		if (!isOnEdge(this.controlB.subtract(this.end), -1, 0)) return;
		this.controlA = this.start;
		this.controlB = this.end;
	}

	// --- Lengths

	edgeLength(): number {
		return distance(this.start, this.end);
	}

	controlPolygonLength(): number {
		const { start, controlA, controlB, end } = this;
		const isStraight =
			isZeroVector(controlA.x - start.x, controlA.y - start.y) &&
			isZeroVector(end.x - controlB.x, end.y - controlB.y);
		if (isStraight) return this.edgeLength();
		return distance(start, controlA) + distance(controlB, end) + distance(controlA, controlB);
	}

	length(deviation = 0.01): number {
		if (!this.isBezier()) return this.edgeLength();
		return CubicBezier.lengthOf(this, Math.max(deviation, 1e-8), MEASURED_DEPTH);
	}

	/** The mean of edge and control polygon, once they hardly differ; until then the sum of both halves. */
	static lengthOf(curve: CubicBezier, deviation: number, depth: number): number {
		const edge = curve.edgeLength();
		const control = curve.controlPolygonLength();
		const current = equalZero(control) ? 0 : 1 - edge / control;
		if (depth === 0 || lessOrEqual(current, deviation)) return (edge + control) / 2;
		const [first, second] = curve.split(0.5);
		return (
			CubicBezier.lengthOf(first, deviation / 2, depth - 1) +
			CubicBezier.lengthOf(second, deviation / 2, depth - 1)
		);
	}

	// --- Points and parts

	interpolatePoint(share: number): Point {
		return this.split(share)[0].end;
	}

	/** What lies before the share, and what follows. */
	split(share: number): [CubicBezier, CubicBezier] {
		const { start, controlA, controlB, end } = this;
		if (!this.isBezier()) {
			const middle = between(start, end, share);
			return [CubicBezier.edge(start, middle), CubicBezier.edge(middle, end)];
		}
		const p1 = between(start, controlA, share);
		const p2 = between(controlA, controlB, share);
		const p3 = between(controlB, end, share);
		const q1 = between(p1, p2, share);
		const q2 = between(p2, p3, share);
		const middle = between(q1, q2, share);
		return [new CubicBezier(start, p1, q1, middle), new CubicBezier(middle, q2, p3, end)];
	}

	/** The part between two shares. Without a length it is a point on the straight line between the ends. */
	snippet(from: number, to: number): CubicBezier {
		const first = Math.min(Math.max(from, 0), 1);
		const last = Math.min(Math.max(to, 0), 1);
		if (last <= first) {
			const point = between(this.start, this.end, (first + last) / 2);
			return CubicBezier.edge(point, point);
		}
		if (!this.isBezier()) {
			return CubicBezier.edge(between(this.start, this.end, first), between(this.start, this.end, last));
		}
		const isToTheEnd = equal(last, 1);
		const part = isToTheEnd ? this.clone() : this.split(last)[0];
		if (equalZero(first)) return part;
		return part.split(isToTheEnd ? first : first / last)[1];
	}

	// --- Directions

	/** Not of unit length. At an end whose control point lies on it, the next points tell. */
	tangent(share: number): Point {
		const { start, controlA, controlB, end } = this;
		if (share <= 0) {
			return firstVector(controlA.subtract(start), controlB.subtract(start), end.subtract(start));
		}
		if (moreOrEqual(share, 1)) {
			return firstVector(end.subtract(controlB), end.subtract(controlA), end.subtract(start));
		}
		const rest = this.split(share)[1];
		return rest.controlA.subtract(rest.start);
	}

	/** The shares inside the edge at which x turns, then those at which y does; one may be named twice. */
	extremumPositions(): number[] {
		const { start, controlA, controlB, end } = this;
		return [
			...turningPoints(start.x, controlA.x, controlB.x, end.x),
			...turningPoints(start.y, controlA.y, controlB.y, end.y),
		];
	}
}

function isSame(a: Point, b: Point): boolean {
	return a.x === b.x && a.y === b.y;
}

function distance(a: Point, b: Point): number {
	return lengthOf(b.x - a.x, b.y - a.y);
}

function firstVector(nearest: Point, next: Point, last: Point): Point {
	if (!isZeroVector(nearest.x, nearest.y)) return nearest;
	const shortened = next.multiplyBy(0.3);
	return isZeroVector(shortened.x, shortened.y) ? last.multiplyBy(0.3) : shortened;
}

/** Where the derivative a·t² − 2b·t + c of one coordinate is 0, by the formula that doesn't cancel out digits. */
function turningPoints(start: number, controlA: number, controlB: number, end: number): number[] {
	const c = equalZero(controlA - start) ? 0 : controlA - start;
	const b = c + (controlA - controlB);
	const a = 3 * (controlA - controlB) + (end - start);
	const shares: number[] = [];
	if (!equalZero(a)) {
		const discriminant = b * b - a * c;
		if (discriminant >= 0) {
			const root = Math.sqrt(discriminant);
			const q = b >= 0 ? b + root : b - root;
			shares.push(q / a);
			if (!equalZero(root)) shares.push(c / q);
		}
	} else if (!equalZero(b)) {
		shares.push(c / (2 * b));
	}
	return shares.filter((share) => share > 0 && share < 1 && !equalZero(share) && !equalZero(share - 1));
}
