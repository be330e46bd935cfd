/**
 * Cuts the polygons of a flat face into triangles. What lies in another polygon is a hole in it, whichever way the two of
 * them run, and an island in a hole is filled again. No point is ever added: the triangles name those that there are by
 * their numbers, which go on through all polygons.
 */

import type { XY } from '../XY';

type Polygon = readonly XY[];

interface Corner extends XY {
	readonly number: number;
}

/** Runs counter-clockwise where y goes up. */
type Ring = readonly Corner[];

/** Below it, three points lie on one line. */
const STRAIGHT = 1e-12;

/** Three numbers for each triangle. */
export function triangulate(polygons: readonly Polygon[]): number[] {
	if (polygons.length === 1 && isConvex(polygons[0])) return fan(polygons[0]);
	let number = 0;
	const rings = polygons.map((polygon) => polygon.map(({ x, y }): Corner => ({ x, y, number: number++ })));
	const areas = rings.filter((ring) => ring.length >= 3 && Math.abs(areaOf(ring)) > STRAIGHT);
	const holders = areas.map((ring) => areas.filter((other) => other !== ring && holds(other, ring)));
	return areas.flatMap((ring, at) => {
		const depth = holders[at].length;
		if (depth % 2) return [];
		const holes = areas.filter(
			(_, hole) => holders[hole].length === depth + 1 && holders[hole].includes(ring),
		);
		return clipEars(withHoles(ring, holes));
	});
}

/** Whether it turns one way only. One that crosses itself may do so, too. */
export function isConvex(polygon: Polygon): boolean {
	const turns = polygon.map((point, at) =>
		turn(point, polygon[(at + 1) % polygon.length], polygon[(at + 2) % polygon.length]),
	);
	const bent = turns.filter((value) => Math.abs(value) >= STRAIGHT);
	return polygon.length >= 3 && bent.length > 0 && bent.every((value) => value > 0 === bent[0] > 0);
}

/** Its triangles when it is convex. */
export function fan({ length }: Polygon): number[] {
	return Array.from({ length: Math.max(0, length - 2) }, (_, at) => [0, at + 1, at + 2]).flat();
}

/** Above 0 to the left where y goes up. */
function turn(a: XY, b: XY, c: XY): number {
	return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

function areaOf(ring: Polygon): number {
	return ring.reduce((sum, { x, y }, at) => {
		const next = ring[(at + 1) % ring.length];
		return sum + (x * next.y - next.x * y) / 2;
	}, 0);
}

/** Polygons of a face may touch, so no single point tells: most of the edges have to lie inside. */
function holds(outer: Polygon, inner: Polygon): boolean {
	const inside = inner.filter(({ x, y }, at) => {
		const next = inner[(at + 1) % inner.length];
		return isWithin(outer, (x + next.x) / 2, (y + next.y) / 2);
	});
	return inside.length * 2 > inner.length && Math.abs(areaOf(inner)) < Math.abs(areaOf(outer));
}

function isWithin(ring: Polygon, x: number, y: number): boolean {
	let inside = false;
	ring.forEach((from, at) => {
		const to = ring[(at + 1) % ring.length];
		if (from.y > y === to.y > y) return;
		if (x < from.x + ((y - from.y) / (to.y - from.y)) * (to.x - from.x)) inside = !inside;
	});
	return inside;
}

/** One ring around all of it, which goes to each hole and back by the same way. */
function withHoles(outer: Ring, holes: readonly Ring[]): Ring {
	let ring = areaOf(outer) < 0 ? [...outer].reverse() : [...outer];
	// The ways go to the right: from there on, nothing but the ring is left to be met.
	const rightmost = (hole: Ring) => hole.reduce((best, corner) => (corner.x > best.x ? corner : best));
	for (const hole of [...holes].sort((one, other) => rightmost(other).x - rightmost(one).x)) {
		const inner = areaOf(hole) > 0 ? [...hole].reverse() : hole;
		const start = rightmost(inner);
		const from = inner.indexOf(start);
		const at = cornerToJoin(ring, start);
		ring = [...ring.slice(0, at + 1), ...inner.slice(from), ...inner.slice(0, from + 1), ...ring.slice(at)];
	}
	return ring;
}

/** The nearest corner of the ring that is in sight of the point. */
function cornerToJoin(ring: Ring, point: Corner): number {
	const distance = ({ x, y }: XY) => Math.hypot(x - point.x, y - point.y);
	const nearestFirst = ring
		.map((_, at) => at)
		.sort((one, other) => distance(ring[one]) - distance(ring[other]));
	const isInSight = (at: number) => {
		const corner = ring[at];
		const [before, behind] = [ring.at(at - 1)!, ring[(at + 1) % ring.length]];
		const [toPoint, fromPoint] = [turn(before, corner, point) > 0, turn(corner, behind, point) > 0];
		const isBetween = turn(before, corner, behind) > 0 ? toPoint && fromPoint : toPoint || fromPoint;
		return (
			isBetween && !ring.some((from, edge) => cross(corner, point, from, ring[(edge + 1) % ring.length]))
		);
	};
	return nearestFirst.find(isInSight) ?? nearestFirst[0];
}

/** Lines that only touch don't. */
function cross(a: XY, b: XY, c: XY, d: XY): boolean {
	return turn(a, b, c) * turn(a, b, d) < 0 && turn(c, d, a) * turn(c, d, b) < 0;
}

function clipEars(ring: Ring): number[] {
	const left = [...ring];
	const triangles: number[] = [];
	while (left.length > 2) {
		const around = (at: number) => [left.at(at - 1)!, left[at], left[(at + 1) % left.length]] as const;
		let ear = left.findIndex((_, at) => isEar(left, ...around(at)));
		// What crosses itself may have none; something goes all the same.
		if (ear < 0) ear = left.findIndex((_, at) => turn(...around(at)) >= 0);
		if (ear < 0) ear = 0;
		const corners = around(ear);
		if (Math.abs(turn(...corners)) >= STRAIGHT) triangles.push(...corners.map(({ number }) => number));
		left.splice(ear, 1);
	}
	return triangles;
}

function isEar(ring: Ring, a: Corner, b: Corner, c: Corner): boolean {
	if (turn(a, b, c) < STRAIGHT) return false;
	const isCorner = ({ x, y }: XY) => [a, b, c].some((corner) => corner.x === x && corner.y === y);
	return !ring.some(
		(point) => turn(a, b, point) >= 0 && turn(b, c, point) >= 0 && turn(c, a, point) >= 0 && !isCorner(point),
	);
}
