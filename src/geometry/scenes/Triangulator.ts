/**
 * Cuts the polygons of a flat face into triangles. What lies in another polygon is a hole in it, whichever way the two of
 * them run, and an island in a hole is filled again. No point is ever added: the triangles name those that there are by
 * their numbers, which go on through all polygons.
 */

import earcut, { flatten } from 'earcut';
import type { XY } from '../XY';

type Polygon = readonly XY[];

interface Corner extends XY {
	readonly number: number;
}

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
		const around = [ring, ...holes];
		const { vertices, holes: starts } = flatten(around.map((part) => part.map(({ x, y }) => [x, y])));
		const corners = around.flat();
		return earcut(vertices, starts).map((corner) => corners[corner].number);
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
