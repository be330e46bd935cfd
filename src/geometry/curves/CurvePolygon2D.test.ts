/*
 * Pins down the polygon's geometry with shapes small enough to work out by hand. Most expectations
 * are compared as SVG path text, which shows points, control points and closing in one string.
 * Whatever is measured along a curve is compared loosely, because lengths there come from chords
 * and halvings; straight edges and untouched points must match exactly.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../Matrix2D';
import { Point } from '../Point';
import { CurvePolygon2D } from './CurvePolygon2D';

const p = (x: number, y: number) => new Point(x, y);
const line = (points: [x: number, y: number][], closed = false) =>
	CurvePolygon2D.fromRun(
		points.map(([x, y]) => ({ x, y })),
		closed,
	);
/**
 * Symmetric about x = 4: at share 0.5 it is at (4, 6), where y turns, and its exact length is 16.
 */
const arch = [
	{ x: 0, y: 0, aheadX: 0, aheadY: 8 },
	{ x: 8, y: 0, behindX: 8, behindY: 8 },
];

test('paths are written so that they can be read back exactly', () => {
	const corner: [number, number][] = [
		[0, 0],
		[10, 0],
		[10, 5],
	];
	expect(new CurvePolygon2D().toSvgPath()).toBe('');
	expect(line([[5, 7]]).toSvgPath()).toBe('M5 7');
	expect(line([[5, 7]], true).toSvgPath()).toBe('M5 7Z');
	expect(line(corner).toSvgPath()).toBe('M0 0L10 0L10 5');
	expect(line(corner, true).toSvgPath()).toBe('M0 0L10 0L10 5Z');
	// Numbers are written in their shortest form that reads back as the same double; only the sign
	// of -0 is lost.
	expect(
		line([
			[0.1 + 0.2, 1e-7],
			[-0, 1.5e21],
		]).toSvgPath(),
	).toBe('M0.30000000000000004 1e-7L0 1.5e+21');
	// Z alone would draw a straight line, so a curved closing edge has to be written out before
	// it.
	const closingCurve = [
		{ x: 0, y: 0, behindX: 0, behindY: 8 },
		{ x: 8, y: 0, aheadX: 8, aheadY: 8 },
	];
	expect(CurvePolygon2D.fromRun(closingCurve, true).toSvgPath()).toBe('M0 0L8 0C8 8 0 8 0 0Z');
});

test('a control point counts only with both of its coordinates', () => {
	const polygon = CurvePolygon2D.fromRun([
		{ x: 1, y: 2, aheadX: 5 },
		{ x: 8, y: 0 },
	]);
	expect(polygon.controlsUsed()).toBe(false);
	polygon.appendBezierSegment(p(9, 1), p(10, 2), p(11, 3));
	expect(polygon.toSvgPath()).toBe('M1 2L8 0C9 1 10 2 11 3');
	const single = new CurvePolygon2D();
	// With no earlier point to hold it, (9, 1) is dropped, and the new point's own next control
	// lies on the point.
	single.appendBezierSegment(p(9, 1), p(10, 2), p(11, 3));
	expect([single.nextControl(0), single.previousControl(0)]).toEqual([p(11, 3), p(10, 2)]);
});

test('the range holds control points, which move with their points', () => {
	const polygon = CurvePolygon2D.fromRun(arch);
	polygon.transform(Matrix2D.IDENTITY.scale(2, 1).translate(10, 0));
	expect(polygon.toSvgPath()).toBe('M10 0C10 8 26 8 26 0');
	// Control points count, so the range reaches y = 8 although the curve itself only rises to 6.
	expect(polygon.range()?.toArray()).toEqual([10, 0, 26, 8]);
	expect(new CurvePolygon2D().range()).toBeNull();
});

test('repeated points go, unless a curve joins them', () => {
	const open = CurvePolygon2D.fromRun([
		{ x: 1, y: 1, behindX: 0, behindY: 0 },
		{ x: 1, y: 1 },
		{ x: 5, y: 5 },
	]);
	open.removeDoublePoints();
	expect(open.points).toEqual([p(1, 1), p(5, 5)]);
	// The first point went, but its incoming vector (-1, -1) passed to the one that stayed.
	expect(open.previousControl(0)).toEqual(p(0, 0));

	const closed = line(
		[
			[1, 1],
			[5, 5],
			[1, 1],
		],
		true,
	);
	closed.removeDoublePoints();
	expect(closed.toSvgPath()).toBe('M1 1L5 5Z');

	const loop = CurvePolygon2D.fromRun(
		[
			{ x: 1, y: 1 },
			{ x: 5, y: 5 },
			{ x: 1, y: 1, aheadX: 9, aheadY: 0 },
		],
		true,
	);
	// The closing edge starts and ends at (1, 1) but is a loop through its control point, so
	// dropping its point would lose it.
	loop.removeDoublePoints();
	expect(loop.count()).toBe(3);
});

test('places by their distance', () => {
	const open = line([
		[0, 0],
		[4, 0],
		[10, 0],
	]);
	expect([-5, 7, 10, 25].map((at) => open.positionAbsolute(at, 10).x)).toEqual([0, 7, 10, 10]);
	// A round of 10.
	const closed = line(
		[
			[0, 0],
			[3, 0],
			[3, 2],
			[0, 2],
		],
		true,
	);
	// -3 wraps to 7, which is 2 into the third edge. -10 wraps to 10, not 0, and reaches the first
	// point by the end of the last edge.
	expect([-3, 25, -10, 10].map((at) => closed.positionAbsolute(at, 10))).toEqual([
		p(1, 2),
		p(3, 2),
		p(0, 0),
		p(0, 0),
	]);
	const curved = CurvePolygon2D.fromRun(arch);
	const middle = curved.positionAbsolute(curved.length() / 2, curved.length());
	expect([middle.x, middle.y]).toEqual([expect.closeTo(4, 1), expect.closeTo(6, 1)]);
	expect(new CurvePolygon2D().positionAbsolute(5, 0)).toEqual(p(0, 0));
});

// An edge holds its start but not its end. So 10 to 10 finds no edge, and 1 to 4 adds the point at
// 4 twice: as the end of the first edge and as the cut on the second. Bounds in the wrong order, 8
// and 4, meet at their mean, 6.
test.each([
	[0, 10, 'M0 0L4 0L10 0'],
	[3, 3, 'M3 0'],
	[0, 0, 'M0 0L0 0'],
	[8, 4, 'M6 0'],
	[8, 99, 'M8 0L10 0'],
	[10, 10, ''],
	[1, 4, 'M1 0L4 0L4 0'],
	[-1, 5, 'M0 0L4 0L5 0'],
])('the piece from %d to %d', (from, to, path) => {
	expect(
		line([
			[0, 0],
			[4, 0],
			[10, 0],
		])
			.snippetAbsolute(from, to, 10)
			.toSvgPath(),
	).toBe(path);
});

test('a piece of a curve takes the control points at its cuts from the shortened curve', () => {
	const curved = CurvePolygon2D.fromRun([...arch, { x: 8, y: -10 }]);
	const length = curved.length();
	const [first, second] = curved.edge(0).split(0.5);
	const piece = curved.snippetAbsolute(curved.edgeLength(0) / 2, length, length);
	expect(piece.count()).toBe(3);
	const { start, controlA, controlB } = piece.edge(0);
	expect([start.x, start.y]).toEqual([expect.closeTo(first.end.x, 0), expect.closeTo(6, 1)]);
	expect(controlA.x).toBeCloseTo(second.controlA.x, 0);
	// The whole point keeps its control point; the halved curve would have (8, 4) here.
	expect(controlB).toEqual(p(8, 8));
});

test('curves that are straight become so, and a closed polygon repeats no point', () => {
	const flat = CurvePolygon2D.fromRun(
		[
			{ x: 0, y: 0, aheadX: 2, aheadY: 0, behindX: 0, behindY: 3 },
			{ x: 8, y: 0, behindX: 6, behindY: 0 },
			{ x: 0, y: 8, aheadX: 0, aheadY: 5 },
		],
		true,
	);
	expect(flat.simplifyCurveSegments().toSvgPath()).toBe('M0 0L8 0L0 8Z');
});

test('curves are split where they turn until each piece is simple', () => {
	const cosineSquared = Math.cos((12.5 * Math.PI) / 180) ** 2;
	const crossing = CurvePolygon2D.fromRun([
		{ x: 0, y: 0, aheadX: 10, aheadY: 10 },
		{ x: 10, y: 0, behindX: 0, behindY: 10 },
	]);
	// Both coordinates turn at the same place.
	const atTheTurn = crossing
		.subdivideToSimple(cosineSquared, 0.16)
		.points.filter(({ x, y }) => x === 5 && y === 7.5);
	// Both x and y turn at share 0.5, so the second split has share 0 and leaves a piece without
	// length, whose repeated point must be removed.
	expect(atTheTurn).toHaveLength(1);
	const simple = CurvePolygon2D.fromRun(arch).subdivideToSimple(cosineSquared, 0.16);
	const edges = Array.from({ length: simple.edgeCount() }, (_, index) => simple.edge(index));
	expect(edges.every((edge) => CurvePolygon2D.isSimpleEdge(edge, cosineSquared, 0.16))).toBe(true);
	expect(simple.length()).toBeCloseTo(16, 0);
	const straight = line([
		[0, 0],
		[0, 0],
		[4, 0],
	]);
	// Without control vectors the polygon is only cloned, so even the repeated point stays.
	expect(straight.subdivideToSimple(cosineSquared, 0.16)).toEqual(straight);
});
