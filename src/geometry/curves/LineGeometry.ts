/**
 * Lines as the engine's drawing layer makes them where no stroke of a canvas can: the areas that a fat line covers when
 * its edges aren't joined, and heads such as arrows, laid on the ends of a line.
 *
 * Side A of an edge lies to its left on the page, side B to its right. An area runs from the start along side A, around
 * the end, and back along side B.
 */

import { Point } from '../Point';
import type { CubicBezier } from './CubicBezier';
import { CurvePolygon2D } from './CurvePolygon2D';
import {
	equal,
	equalZero,
	isZeroVector,
	lengthOf,
	less,
	more,
	normalized,
	scaleRotateMove,
	withLength,
} from './FloatTools';

const QUARTER_TURN = Math.PI / 2;

/** Circles are made of curves of 30 degrees each. */
const STEPS_PER_QUARTER = 3;
const STEP = QUARTER_TURN / STEPS_PER_QUARTER;
/** How far the control points of such a curve lie from its ends, on the unit circle. */
const CONTROL_DISTANCE = (4 / 3) * Math.tan(STEP / 4);

/** The edges of a fat line are curves that turn by less than this, with control vectors shorter than this share. */
const SIMPLE_COSINE_SQUARED = Math.cos((12.5 * Math.PI) / 180) ** 2;
const SIMPLE_SHARE_SQUARED = 0.16;

// --- Circles

/** From (1, 0) through (0, 1), open. */
function unitArc(steps: number): CurvePolygon2D {
	const turn = scaleRotateMove(1, 1, STEP, 0, 0);
	const turned = ({ x, y }: Point) => turn.apply(x, y);
	const arc = new CurvePolygon2D();
	let point = new Point(1, 0);
	let forward = new Point(1, CONTROL_DISTANCE);
	let backward = new Point(1, -CONTROL_DISTANCE);
	arc.append(point);
	for (let step = 0; step < steps; step++) {
		point = turned(point);
		backward = turned(backward);
		arc.appendBezierSegment(forward, backward, point);
		forward = turned(forward);
	}
	return arc;
}

export function halfUnitCircle(): CurvePolygon2D {
	return unitArc(2 * STEPS_PER_QUARTER);
}

export function circle(center: Point, radius: number): CurvePolygon2D {
	const whole = unitArc(4 * STEPS_PER_QUARTER);
	whole.closed = true;
	whole.removeDoublePoints();
	whole.transform(scaleRotateMove(radius, radius, 0, center.x, center.y));
	return whole;
}

/** From one side of a line's end around it to the other; `angle` is where the line leads from there. */
function roundCap(end: Point, radius: number, angle: number): CurvePolygon2D {
	const cap = halfUnitCircle();
	cap.transform(scaleRotateMove(radius, radius, angle - QUARTER_TURN, end.x, end.y));
	return cap;
}

// --- Where edges meet

/** The share of the edge at which the point lies inside it. Its ends are not inside. */
export function pointOnEdge(point: Point, start: Point, delta: Point): number | undefined {
	const isUpright = equalZero(delta.x);
	const isLevel = equalZero(delta.y);
	if (isUpright && isLevel) return undefined;
	const alongX = (point.x - start.x) / delta.x;
	const alongY = (point.y - start.y) / delta.y;
	let share: number;
	if (isUpright) {
		if (!equal(point.x, start.x)) return undefined;
		share = alongY;
	} else if (isLevel) {
		if (!equal(point.y, start.y)) return undefined;
		share = alongX;
	} else {
		if (!equal(alongX, alongY)) return undefined;
		share = (alongX + alongY) / 2;
	}
	return isInside(share) ? share : undefined;
}

/**
 * The share of the first edge at which the second meets it. The order of the tests is the engine's, and so is 0 where the
 * first edge ends inside the second.
 */
export function findCut(start1: Point, delta1: Point, start2: Point, delta2: Point): number | undefined {
	const end1 = start1.add(delta1);
	const end2 = start2.add(delta2);
	if (isSame(start1, start2)) return 0;
	if (isSame(end1, end2)) return 1;
	if (isSame(start1, end2)) return 0;
	if (isSame(start2, end1)) return 1;
	if (pointOnEdge(start1, start2, delta2) !== undefined) return 0;
	const start2On1 = pointOnEdge(start2, start1, delta1);
	if (start2On1 !== undefined) return start2On1;
	if (pointOnEdge(end1, start2, delta2) !== undefined) return 0;
	return pointOnEdge(end2, start1, delta1) ?? findCrossing(start1, delta1, start2, delta2);
}

function findCrossing(start1: Point, delta1: Point, start2: Point, delta2: Point): number | undefined {
	const cross = delta1.cross(delta2);
	if (equalZero(cross)) return undefined;
	const share = (delta2.y * (start2.x - start1.x) + delta2.x * (start1.y - start2.y)) / cross;
	if (!isInside(share) || isZeroVector(delta2.x, delta2.y)) return undefined;
	const shareOf2 =
		Math.abs(delta2.x) > Math.abs(delta2.y)
			? (start1.x + share * delta1.x - start2.x) / delta2.x
			: (start1.y + share * delta1.y - start2.y) / delta2.y;
	return isInside(shareOf2) ? share : undefined;
}

function isInside(share: number): boolean {
	return more(share, 0) && less(share, 1);
}

function isSame(a: Point, b: Point): boolean {
	return equal(a.x, b.x) && equal(a.y, b.y);
}

// --- Areas

/** What an edge covers, with a round or square cap at either end, or none. */
export function areaOfEdge(
	edge: CubicBezier,
	halfWidth: number,
	startRound: boolean,
	endRound: boolean,
	startSquare: boolean,
	endSquare: boolean,
): CurvePolygon2D {
	const areaOf = edge.isBezier() ? areaOfCurve : areaOfStraightEdge;
	return areaOf(edge, halfWidth, capOf(startRound, startSquare), capOf(endRound, endSquare));
}

type Cap = 'round' | 'square' | 'butt';

function capOf(isRound: boolean, isSquare: boolean): Cap {
	if (isRound) return 'round';
	return isSquare ? 'square' : 'butt';
}

function areaOfStraightEdge({ start, end }: CubicBezier, halfWidth: number, startCap: Cap, endCap: Cap) {
	const along = withLength(end.x - start.x, end.y - start.y, halfWidth);
	const area = new CurvePolygon2D();
	const appendEnd = (point: Point, outwards: Point, cap: Cap) => {
		// Who leaves the line here has the first point to the left, and the last to the right.
		const side = perpendicular(outwards);
		if (cap === 'round') {
			area.appendPolygon(roundCap(point, halfWidth, Math.atan2(outwards.y, outwards.x)));
		} else if (cap === 'square') {
			const corner = point.add(outwards);
			appendAll(area, corner.subtract(side), corner.add(side));
		} else {
			appendAll(area, point.subtract(side), point, point.add(side));
		}
	};
	appendEnd(start, along.multiplyBy(-1), startCap);
	appendEnd(end, along, endCap);
	area.closed = true;
	return area;
}

function areaOfCurve(edge: CubicBezier, halfWidth: number, startCap: Cap, endCap: Cap): CurvePolygon2D {
	const { start, controlA, controlB, end } = edge;
	const chord = edge.edgeLength();
	const leaving = unitTangent(edge, 0);
	const arriving = unitTangent(edge, 1);
	const startB = perpendicular(leaving).multiplyBy(halfWidth);
	const endB = perpendicular(arriving).multiplyBy(halfWidth);
	const startA = startB.multiplyBy(-1);
	const endA = endB.multiplyBy(-1);
	// On the inside of a tight curve the two ends of a side cross: one point is left of it.
	const cutA = findCut(start, startA, end, endA);
	const cutB = findCut(end, endB, start, startB);

	const area = new CurvePolygon2D();
	const appendSide = (from: Point, fromControl: Point, to: Point, toControl: Point) => {
		const factor = equalZero(chord) ? 1 : lengthOf(to.x - from.x, to.y - from.y) / chord;
		area.append(from);
		area.appendBezierSegment(
			from.add(fromControl.multiplyBy(factor)),
			to.add(toControl.multiplyBy(factor)),
			to,
		);
	};

	if (startCap === 'round') {
		area.appendPolygon(roundCap(start, halfWidth, Math.atan2(-leaving.y, -leaving.x)));
	} else if (startCap === 'square') {
		const corner = start.subtract(leaving.multiplyBy(halfWidth));
		if (cutB !== undefined) area.append(start.add(startB));
		appendAll(area, corner.add(startB), corner.add(startA));
		if (cutA !== undefined) area.append(start.add(startA));
	} else {
		area.append(start);
	}

	const controlAtStart = controlA.subtract(start);
	const controlAtEnd = controlB.subtract(end);
	if (cutA !== undefined) area.append(start.add(startA.multiplyBy(cutA)));
	else appendSide(start.add(startA), controlAtStart, end.add(endA), controlAtEnd);

	if (endCap === 'round') {
		area.appendPolygon(roundCap(end, halfWidth, Math.atan2(arriving.y, arriving.x)));
	} else if (endCap === 'square') {
		const corner = end.add(arriving.multiplyBy(halfWidth));
		if (cutA !== undefined) area.append(end.add(endA));
		appendAll(area, corner.add(endA), corner.add(endB));
		if (cutB !== undefined) area.append(end.add(endB));
	} else {
		area.append(end);
	}

	if (cutB !== undefined) area.append(end.add(endB.multiplyBy(cutB)));
	else appendSide(end.add(endB), controlAtEnd, start.add(startB), controlAtStart);

	area.closed = true;
	if (startCap === 'round' || endCap === 'round') area.removeDoublePoints();
	return area;
}

/** An area for each edge of the line. Only the two ends of an open line have caps. */
export function areaWithoutJoins(line: CurvePolygon2D, halfWidth: number, cap: string): CurvePolygon2D[] {
	const cleaned = line.clone();
	cleaned.removeDoublePoints();
	const simple = cleaned.subdivideToSimple(SIMPLE_COSINE_SQUARED, SIMPLE_SHARE_SQUARED);
	if (!simple.count()) return [line.clone()];
	const edgeCount = simple.edgeCount();
	if (!edgeCount) return [circle(simple.point(0), halfWidth)];
	const isRound = !simple.closed && cap === 'round';
	const isSquare = !simple.closed && cap === 'square';
	return Array.from({ length: edgeCount }, (_, index) => {
		const isFirst = index === 0;
		const isLast = index === edgeCount - 1;
		return areaOfEdge(
			simple.edge(index),
			halfWidth,
			isRound && isFirst,
			isRound && isLast,
			isSquare && isFirst,
			isSquare && isLast,
		);
	});
}

// --- Heads

/**
 * A head, drawn at the origin and pointing up, on one end of a line. It points from the place where the line comes out
 * from under it, `consumed` along the line, to the line's end.
 */
export function placeLineStartEnd(
	head: readonly CurvePolygon2D[],
	line: CurvePolygon2D,
	atStart: boolean,
	consumed: number,
	length: number,
): CurvePolygon2D[] {
	if (line.count() < 2) return [];
	const end = line.point(atStart ? 0 : line.count() - 1);
	const tail = line.positionAbsolute(atStart ? consumed : length - consumed, length);
	let direction = end.subtract(tail);
	if (isZeroVector(direction.x, direction.y)) direction = outwardsAt(line, atStart);
	const angle = Math.atan2(direction.y, direction.x);
	const mapping = scaleRotateMove(1, 1, angle + QUARTER_TURN, end.x, end.y);
	return head.map((polygon) => {
		const placed = polygon.clone();
		placed.transform(mapping);
		return placed;
	});
}

/** Where the line itself leads at its end, for heads that cover nothing of it. Repeated points lead nowhere. */
function outwardsAt(line: CurvePolygon2D, atStart: boolean): Point {
	const last = line.count() - 2;
	for (let step = 0; step <= last; step++) {
		const tangent = atStart ? line.edge(step).tangent(0).multiplyBy(-1) : line.edge(last - step).tangent(1);
		if (!isZeroVector(tangent.x, tangent.y)) return tangent;
	}
	return new Point(1, 0);
}

// --- Vectors

/** A quarter turn from the x axis towards the y axis. */
function perpendicular({ x, y }: Point): Point {
	return new Point(-y, x);
}

function unitTangent(edge: CubicBezier, share: number): Point {
	const { x, y } = edge.tangent(share);
	return normalized(x, y);
}

function appendAll(polygon: CurvePolygon2D, ...points: Point[]): void {
	for (const point of points) polygon.append(point);
}
