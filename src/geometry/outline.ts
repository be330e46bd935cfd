/** The geometry of overlay paths: the outline of several rectangles, and lines cut to what is on screen. */

import type { Bounds } from './Bounds';
import { CPointSet } from './CPointSet';
import { Point } from './Point';

/** Sides that lie closer than this, in the unit of the rectangles, are made to touch. */
const GLUE = 20;

interface Vertex {
	x: number;
	y: number;
	/** The other ends of the outline's two edges at this vertex. */
	horizontal?: Vertex;
	vertical?: Vertex;
	traced: boolean;
}

export const CPolyUtil = {
	/**
	 * The outline of the union of rectangles that don't overlap, as one closed ring for each outer border and
	 * each hole. A rectangle is the list of its four corners, in any order.
	 */
	rectanglesToPointSet(rectangles: Point[][], unitConverter: (point: Point) => Point): CPointSet {
		const vertices = findVertices(rectangles.flat());
		join(vertices, 'y', 'horizontal');
		join(vertices.toSorted(byColumn), 'x', 'vertical');

		const rings: CPointSet[] = [];
		for (const start of vertices) {
			if (start.traced || !start.horizontal) continue;
			const ring = trace(start).map((vertex) => unitConverter(new Point(vertex.x, vertex.y)));
			ring.push(ring[0].clone());
			rings.push(CPointSet.fromPointArray(ring));
		}
		return CPointSet.fromSetArray(rings);
	},
};

const byColumn = (a: Vertex, b: Vertex) => a.x - b.x || a.y - b.y;
const byRow = (a: Vertex, b: Vertex) => a.y - b.y || a.x - b.x;

/** The corners at which the outline turns, from top to bottom and left to right. */
function findVertices(points: Point[]): Vertex[] {
	const corners: Vertex[] = points.map(({ x, y }) => ({ x, y, traced: false }));
	glue(corners, 'x');
	glue(corners, 'y');
	corners.sort(byRow);

	// Where an even number of rectangles meet at a place, their corners cancel each other out.
	const vertices: Vertex[] = [];
	for (const corner of corners) {
		const last = vertices.at(-1);
		if (last && last.x === corner.x && last.y === corner.y) vertices.pop();
		else vertices.push(corner);
	}
	return vertices;
}

function glue(corners: Vertex[], axis: 'x' | 'y'): void {
	corners.sort((a, b) => a[axis] - b[axis]);
	let line = Number.NEGATIVE_INFINITY;
	for (const corner of corners) {
		if (corner[axis] - line < GLUE) corner[axis] = line;
		else line = corner[axis];
	}
}

/** Makes an edge of each pair of neighbours on the same line; `vertices` go along the lines. */
function join(vertices: Vertex[], line: 'x' | 'y', edge: 'horizontal' | 'vertical'): void {
	for (let at = 0; at + 1 < vertices.length; at++) {
		const [a, b] = [vertices[at], vertices[at + 1]];
		if (a[line] !== b[line]) continue;
		a[edge] = b;
		b[edge] = a;
		at++;
	}
}

/** Goes down from a top left vertex and on along the outline until it closes. */
function trace(start: Vertex): Vertex[] {
	const ring: Vertex[] = [];
	let down = true;
	// Overlapping rectangles leave vertices without a partner; the walk ends there.
	for (let at: Vertex | undefined = start; at && !at.traced; down = !down) {
		at.traced = true;
		ring.push(at);
		at = down ? at.vertical : at.horizontal;
	}
	return ring;
}

/** On which sides of the bounds the end of the last clipped segment lay. */
let lastCode = 0;

export const CLineUtil = {
	/**
	 * The part of the segment that lies within the bounds, as its two ends, or nothing. An end that wasn't cut
	 * is the point passed in. `useLastCode` says that `a` was the last call's `b`, whose place is still known.
	 */
	clipSegment(
		a: Point,
		b: Point,
		bounds: Bounds,
		useLastCode = false,
		round = false,
	): [] | [a: Point, b: Point] {
		const codeA = useLastCode ? lastCode : sidesOf(a, bounds);
		const codeB = sidesOf(b, bounds);
		lastCode = codeB;
		if (!(codeA | codeB)) return [a, b];
		if (codeA & codeB) return [];

		// The visible part, as shares of the way from a to b.
		let from = 0;
		let to = 1;
		const cut = (distance: number, step: number) => {
			if (step > 0) from = Math.max(from, distance / step);
			else if (step < 0) to = Math.min(to, distance / step);
		};
		const [dx, dy] = [b.x - a.x, b.y - a.y];
		cut(bounds.min.x - a.x, dx);
		cut(a.x - bounds.max.x, -dx);
		cut(bounds.min.y - a.y, dy);
		cut(a.y - bounds.max.y, -dy);
		if (from > to) return [];
		const at = (share: number) => new Point(a.x + share * dx, a.y + share * dy, round);
		return [from > 0 ? at(from) : a, to < 1 ? at(to) : b];
	},

	/** The line without the points that lie within the tolerance of the one before them; its ends stay. */
	simplify(points: Point[], tolerance: number): Point[] {
		if (points.length < 3) return points;
		const last = points[points.length - 1];
		const kept = [points[0]];
		for (let at = 1; at < points.length - 1; at++) {
			if (points[at].distanceTo(kept[kept.length - 1]) > tolerance) kept.push(points[at]);
		}
		kept.push(last);
		return kept;
	},
};

/** A bit for each side of the bounds beyond which the point lies. */
function sidesOf(point: Point, bounds: Bounds): number {
	return (
		(point.x < bounds.min.x ? 1 : 0) |
		(point.x > bounds.max.x ? 2 : 0) |
		(point.y < bounds.min.y ? 4 : 0) |
		(point.y > bounds.max.y ? 8 : 0)
	);
}
