/**
 * Points joined by edges, each of them straight or a cubic curve. Every point has two control vectors: `previousVectors`
 * shape the edge that arrives at it, `nextVectors` the one that leaves. Both are offsets from the point; callers give
 * and take control points as places.
 *
 * Edge i runs from point i to the next. The order of steps is the engine's, so that results land on its points.
 */

import type { Matrix2D } from '../Matrix2D';
import { Point } from '../Point';
import { ahead, behind, type PathPoint } from '../paths/PathGeometry';
import { Range2D } from '../Range2D';
import { CubicBezier } from './CubicBezier';
import { CubicBezierHelper } from './CubicBezierHelper';
import { between, equal, equalZero, isZeroVector, less, lessOrEqual, more, moreOrEqual } from './FloatTools';
import { layPattern, stretchPattern } from './lineDashing';

/** Halvings of a curve that isn't simple: 64 pieces at most. */
const SIMPLE_DEPTH = 6;

/** Dashes and gaps of one line. */
const ALLOWED_PIECES = 2 * 65535;

export class CurvePolygon2D {
	points: Point[] = [];
	previousVectors: Point[] = [];
	nextVectors: Point[] = [];
	/** An edge runs from the last point back to the first. */
	closed = false;

	static fromRun(run: readonly PathPoint[], closed = false): CurvePolygon2D {
		const polygon = new CurvePolygon2D();
		run.forEach((point, index) => {
			polygon.append(new Point(point.x, point.y));
			const previous = behind(point);
			if (previous) polygon.setPreviousControl(index, new Point(previous.x, previous.y));
			const next = ahead(point);
			if (next) polygon.setNextControl(index, new Point(next.x, next.y));
		});
		polygon.closed = closed;
		return polygon;
	}

	clone(): CurvePolygon2D {
		const copy = new CurvePolygon2D();
		copy.appendPolygon(this);
		copy.closed = this.closed;
		return copy;
	}

	// --- Points and their control points

	count(): number {
		return this.points.length;
	}

	point(index: number): Point {
		return this.points[index];
	}

	previousControl(index: number): Point {
		return this.points[index].add(this.previousVectors[index]);
	}
	nextControl(index: number): Point {
		return this.points[index].add(this.nextVectors[index]);
	}

	setPreviousControl(index: number, control: Point): void {
		this.previousVectors[index] = control.subtract(this.points[index]);
	}
	setNextControl(index: number, control: Point): void {
		this.nextVectors[index] = control.subtract(this.points[index]);
	}

	controlsUsed(): boolean {
		return !this.previousVectors.every(isZero) || !this.nextVectors.every(isZero);
	}

	append(point: Point): void {
		this.points.push(point.clone());
		this.previousVectors.push(new Point(0, 0));
		this.nextVectors.push(new Point(0, 0));
	}

	/** A curve from the last point to this one. Without a last point there is only this one. */
	appendBezierSegment(nextControl: Point, previousControl: Point, point: Point): void {
		if (this.points.length) this.setNextControl(this.points.length - 1, nextControl);
		this.append(point);
		this.setPreviousControl(this.points.length - 1, previousControl);
	}

	appendPolygon(other: CurvePolygon2D): void {
		this.points = this.points.concat(other.points.map(copyOf));
		this.previousVectors = this.previousVectors.concat(other.previousVectors.map(copyOf));
		this.nextVectors = this.nextVectors.concat(other.nextVectors.map(copyOf));
	}

	/** Of all points and control points; nothing for an empty polygon. */
	range(): Range2D | null {
		if (!this.points.length) return null;
		return Range2D.fromPoints(
			this.points.flatMap((point, index) => [point, this.previousControl(index), this.nextControl(index)]),
		);
	}

	transform(mapping: Matrix2D): void {
		const map = ({ x, y }: Point) => mapping.apply(x, y);
		this.points.forEach((point, index) => {
			const previous = map(this.previousControl(index));
			const next = map(this.nextControl(index));
			this.points[index] = map(point);
			this.setPreviousControl(index, previous);
			this.setNextControl(index, next);
		});
	}

	// --- Edges and lengths

	edgeCount(): number {
		return this.closed ? this.points.length : Math.max(this.points.length - 1, 0);
	}

	edge(index: number): CubicBezier {
		const next = this._after(index);
		return new CubicBezier(
			this.points[index],
			this.nextControl(index),
			this.previousControl(next),
			this.points[next],
		);
	}

	edgeLength(index: number): number {
		if (!this.points.length) return 0;
		const edge = this.edge(index);
		return edge.isBezier() && this.controlsUsed() ? edge.length() : edge.edgeLength();
	}

	length(): number {
		let length = 0;
		for (let index = 0; index < this.edgeCount(); index++) length += this.edgeLength(index);
		return length;
	}

	/** The point at that distance along the polygon, of which the caller has measured the length. */
	positionAbsolute(distance: number, length: number): Point {
		const count = this.points.length;
		if (count < 2) return count ? this.points[0].clone() : new Point(0, 0);

		let rest = distance;
		if (rest < 0) {
			if (!this.closed) return this.points[0].clone();
			if (length !== 0) rest += (Math.trunc(-rest / length) + 1) * length;
		} else if (moreOrEqual(rest, length)) {
			if (!this.closed) return this.points[count - 1].clone();
			if (length !== 0) rest -= Math.trunc(rest / length) * length;
		}

		let index = 0;
		let edgeLength = this.edgeLength(0);
		while (index + 1 < this.edgeCount() && moreOrEqual(rest, edgeLength)) {
			rest -= edgeLength;
			edgeLength = this.edgeLength(++index);
		}
		if (equalZero(rest)) return this.points[index].clone();
		if (moreOrEqual(rest, edgeLength)) return this.points[this._after(index)].clone();
		const edge = this.edge(index);
		if (edge.isBezier() && this.controlsUsed()) return edge.interpolatePoint(shareAt(edge, rest));
		return edgeLength ? between(edge.start, edge.end, rest / edgeLength) : edge.start.clone();
	}

	/**
	 * The piece between two distances, as an open polygon; the whole polygon stays closed. Whole points keep their control
	 * points, also beside a cut: only the two cut points take theirs from the shortened curve.
	 */
	snippetAbsolute(from: number, to: number, length: number): CurvePolygon2D {
		if (!this.points.length) return this.clone();
		let first = Math.max(from, 0);
		let last = more(to, length) ? length : to;
		if (more(first, last)) first = last = (first + last) / 2;
		if (equalZero(first) && equal(last, length)) return this.clone();

		const piece = new CurvePolygon2D();
		const controlsUsed = this.controlsUsed();
		const appendPoint = (index: number, { previous = false, next = false }) => {
			piece.append(this.points[index]);
			if (previous && controlsUsed)
				piece.previousVectors[piece.count() - 1] = this.previousVectors[index].clone();
			if (next && controlsUsed) piece.nextVectors[piece.count() - 1] = this.nextVectors[index].clone();
		};
		let hasStart = false;
		let hasEnd = false;
		let position = 0;
		for (let index = 0; index < this.edgeCount() && !(hasStart && hasEnd); index++) {
			const edge = this.edge(index);
			const edgeLength = this.edgeLength(index);
			const isCurve = controlsUsed && edge.isBezier();
			const isOnEdge = (distance: number) =>
				moreOrEqual(distance, position) && less(distance, position + edgeLength);

			if (!hasStart && equalZero(first)) {
				appendPoint(index, { next: true });
				hasStart = true;
			} else if (!hasStart && isOnEdge(first)) {
				if (equalZero(edgeLength)) {
					appendPoint(index, { next: true });
				} else if (isCurve) {
					const rest = edge.split(shareAt(edge, first - position))[1];
					piece.append(rest.start);
					piece.setNextControl(piece.count() - 1, rest.controlA);
				} else {
					piece.append(between(edge.start, edge.end, (first - position) / edgeLength));
				}
				hasStart = true;
				hasEnd = equal(first, last);
			}

			if (!hasEnd && isOnEdge(last)) {
				if (equalZero(edgeLength)) {
					appendPoint(this._after(index), { previous: true });
				} else if (isCurve) {
					const part = edge.split(shareAt(edge, last - position))[0];
					piece.append(part.end);
					piece.setPreviousControl(piece.count() - 1, part.controlB);
				} else {
					piece.append(between(edge.start, edge.end, (last - position) / edgeLength));
				}
				hasEnd = true;
			}

			if (!hasEnd) {
				if (hasStart) appendPoint(this._after(index), { previous: true, next: true });
				position += edgeLength;
			}
		}
		return piece;
	}

	// --- Fewer points, simpler curves

	/** Drops each point that repeats the next one, unless a curve joins them. */
	removeDoublePoints(): void {
		const { points, previousVectors, nextVectors } = this;
		const isRepeated = (index: number, next: number) =>
			points[index].x === points[next].x &&
			points[index].y === points[next].y &&
			isZero(nextVectors[index]) &&
			isZero(previousVectors[next]);
		// The point that stays takes the curve that arrived at the other one.
		const remove = (index: number, staying: number) => {
			if (!isZero(previousVectors[index])) previousVectors[staying] = previousVectors[index];
			for (const list of [points, previousVectors, nextVectors]) list.splice(index, 1);
		};
		while (this.closed && points.length > 1 && isRepeated(points.length - 1, 0)) remove(points.length - 1, 0);
		for (let index = 0; index <= points.length - 2; ) {
			if (isRepeated(index, index + 1)) remove(index, index + 1);
			else index++;
		}
	}

	/** Curves whose control points lie on the line between their ends become straight. */
	simplifyCurveSegments(): CurvePolygon2D {
		if (!this.controlsUsed()) return this.clone();
		const simplified = new CurvePolygon2D();
		simplified.append(this.points[0]);
		for (let index = 0; index < this.edgeCount(); index++) {
			const edge = this.edge(index);
			edge.testAndSolveTrivialBezier();
			simplified._appendEdge(edge);
		}
		if (this.closed) simplified.closeWithGeometryChange();
		return simplified;
	}

	/** Closes an open polygon, whose last point goes if it repeats the first. */
	closeWithGeometryChange(): void {
		if (this.closed) return;
		this.closed = true;
		const last = this.points.length - 1;
		if (last < 1 || !this.points[last].equals(this.points[0])) return;
		if (this.controlsUsed()) this.previousVectors[0] = this.previousVectors[last];
		for (const list of [this.points, this.previousVectors, this.nextVectors]) list.pop();
	}

	/** Splits curves where they turn, and then in halves until each piece is simple. */
	subdivideToSimple(maximumCosineSquared: number, maximumShareSquared: number): CurvePolygon2D {
		if (!this.controlsUsed()) return this.clone();
		const simple = new CurvePolygon2D();
		const appendInPieces = (curve: CubicBezier, depth: number): void => {
			const isSimple =
				!curve.isBezier() ||
				depth === 0 ||
				CurvePolygon2D.isSimpleEdge(curve, maximumCosineSquared, maximumShareSquared);
			if (isSimple) simple._appendEdge(curve);
			else for (const half of curve.split(0.5)) appendInPieces(half, depth - 1);
		};

		simple.append(this.points[0]);
		for (let index = 0; index < this.edgeCount(); index++) {
			let rest = this.edge(index);
			rest.testAndSolveTrivialBezier();
			const turns = rest.isBezier() ? rest.extremumPositions().sort((a, b) => a - b) : [];
			let passed = 0;
			for (const turn of turns) {
				const share = (turn - passed) / (1 - passed);
				const [part, remainder] = rest.split(share);
				part.testAndSolveTrivialBezier();
				appendInPieces(part, SIMPLE_DEPTH);
				rest = remainder;
				passed = turn;
			}
			if (turns.length) rest.testAndSolveTrivialBezier();
			appendInPieces(rest, SIMPLE_DEPTH);
		}
		simple.closed = this.closed;
		simple.removeDoublePoints();
		return simple;
	}

	/**
	 * Whether the curve leaves and reaches its ends nearly along the line between them, with control vectors that are short
	 * against it. The limits are squares: of the angle's cosine, and of the share of the line's length.
	 */
	static isSimpleEdge(
		curve: CubicBezier,
		maximumCosineSquared: number,
		maximumShareSquared: number,
	): boolean {
		const edge = curve.end.subtract(curve.start);
		if (isZero(edge)) return false;
		const edgeSquared = edge.dot(edge);
		return [curve.tangent(0), curve.tangent(1)].every((tangent) => {
			const along = edge.dot(tangent);
			const tangentSquared = tangent.dot(tangent);
			return (
				along > 0 &&
				!moreOrEqual(tangentSquared, edgeSquared * maximumShareSquared) &&
				!lessOrEqual(along * along, tangentSquared * edgeSquared * maximumCosineSquared)
			);
		});
	}

	// --- Dashes

	/** Hands out each dash as an open polygon, whose curves are parts of this one's. */
	applyLineDashing(
		pattern: readonly number[],
		patternLength: number,
		onDash: (dash: CurvePolygon2D) => void,
	): void {
		const stretched = stretchPattern(pattern, patternLength, this.length(), ALLOWED_PIECES);
		if (!stretched || !this.points.length) {
			onDash(this.clone());
			return;
		}
		const edges = Array.from({ length: this.edgeCount() }, (_, index) => {
			const edge = this.edge(index);
			edge.testAndSolveTrivialBezier();
			return { edge, lengths: new CubicBezierHelper(edge) };
		});
		let dash = new CurvePolygon2D();
		layPattern(
			edges.map(({ lengths }) => (equalZero(lengths.length()) ? 0 : lengths.length())),
			stretched,
			less,
			(index, from, to, isDash) => {
				if (!isDash) return;
				const { edge, lengths } = edges[index];
				const first = lengths.distanceToRelative(from);
				const part =
					to === undefined ? edge.split(first)[1] : edge.snippet(first, lengths.distanceToRelative(to));
				if (!dash.count()) dash.append(part.start);
				dash._appendEdge(part);
			},
			(isDash) => {
				if (isDash && dash.count()) onDash(dash);
				dash = new CurvePolygon2D();
			},
		);
	}

	// --- As text

	/** The data of an SVG path, from which each coordinate is read back exactly. */
	toSvgPath(): string {
		if (!this.points.length) return '';
		const write = (...points: Point[]) => points.map(({ x, y }) => `${x} ${y}`).join(' ');
		let path = `M${write(this.points[0])}`;
		for (let index = 0; index < this.edgeCount(); index++) {
			const edge = this.edge(index);
			if (edge.isBezier()) path += `C${write(edge.controlA, edge.controlB, edge.end)}`;
			else if (this._after(index) !== 0) path += `L${write(edge.end)}`;
		}
		return this.closed ? `${path}Z` : path;
	}

	// --- Internal

	_after(index: number): number {
		return (index + 1) % this.points.length;
	}

	/** From the last point on, which is the edge's start. */
	_appendEdge(edge: CubicBezier): void {
		if (edge.isBezier()) this.appendBezierSegment(edge.controlA, edge.controlB, edge.end);
		else this.append(edge.end);
	}
}

function isZero({ x, y }: Point): boolean {
	return isZeroVector(x, y);
}

function copyOf(point: Point): Point {
	return point.clone();
}

function shareAt(edge: CubicBezier, distance: number): number {
	return new CubicBezierHelper(edge).distanceToRelative(distance);
}
