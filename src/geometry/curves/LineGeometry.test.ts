/*
 * Checks what a fat line's edges cover, where two edges meet, and how heads lie on a line's ends.
 * Lines are built from bare coordinates, and results are turned back into coordinates or bounding
 * boxes, so that the expectations are plain numbers. Both ways round to six decimals and add 0,
 * since toEqual tells -0 from 0.
 */
import { expect, test } from 'vitest';
import { Point } from '../Point';
import { CubicBezier } from './CubicBezier';
import { CurvePolygon2D } from './CurvePolygon2D';
import { areaOfEdge, areaWithoutJoins, findCut, placeLineStartEnd, pointOnEdge } from './LineGeometry';

const p = (x: number, y: number) => new Point(x, y);
const line = (places: [x: number, y: number][], closed = false) =>
	CurvePolygon2D.fromRun(
		places.map(([x, y]) => ({ x, y })),
		closed,
	);
/** Without the rounding of turns, and without -0. */
const places = (polygon: CurvePolygon2D) =>
	polygon.points.map(({ x, y }) => [x, y].map((v) => +v.toFixed(6) + 0));
/**
 * Measures the points alone, not the bulge of curves between them, in the order minX, minY, maxX,
 * maxY.
 */
const box = (polygon: CurvePolygon2D) =>
	Object.values(CurvePolygon2D.fromRun(polygon.points).range()!).map((v) => +v.toFixed(6) + 0);

test('areas of a straight edge', () => {
	const edge = CubicBezier.edge(p(0, 0), p(10, 0));
	expect(places(areaOfEdge(edge, 2, false, false, false, false))).toEqual([
		[0, 2],
		[0, 0],
		[0, -2],
		[10, -2],
		[10, 0],
		[10, 2],
	]);
	// Square caps move the ends outwards by the half width, to -2 and 12, and have no point on the
	// line itself.
	expect(places(areaOfEdge(edge, 2, false, false, true, true))).toEqual([
		[-2, 2],
		[-2, -2],
		[12, -2],
		[12, 2],
	]);
	const round = areaOfEdge(edge, 2, true, true, false, false);
	expect(round.closed).toBe(true);
	// Each cap is a half circle of six curves of 30 degrees, so it has seven points.
	expect(places(round)).toHaveLength(14);
	expect(box(round)).toEqual([-2, -2, 12, 2]);
	// The caps are curves, the sides straight.
	expect(round.length()).toBeCloseTo(2 * 10 + 2 * Math.PI * 2, 1);
});

test('areas of a curve', () => {
	const gentle = new CubicBezier(p(0, 0), p(3, 1), p(7, 1), p(10, 0));
	const area = areaOfEdge(gentle, 1, false, false, false, false);
	expect(area.count()).toBe(6);
	expect([area.edge(1).isBezier(), area.edge(4).isBezier()]).toEqual([true, true]);
	// A width that the curve's inside has no room for.
	const tight = areaOfEdge(gentle, 40, false, false, false, false);
	// The two ends of side A cross at (5, -15), so that side shrinks to one point: 1 + 1 + 1 + 2
	// instead of 1 + 2 + 1 + 2.
	expect(tight.count()).toBe(5);
	const round = areaOfEdge(gentle, 1, true, true, false, false);
	const [minX, , maxX] = box(round);
	// The caps are tilted by some 18 degrees, so their outermost points reach only about 0.98
	// outwards.
	expect([minX, maxX]).toEqual([expect.closeTo(-1, 1), expect.closeTo(11, 1)]);
	const square = areaOfEdge(gentle, 1, false, false, true, true);
	expect(square.count()).toBe(8);
});

test('only the ends of an open line have caps', () => {
	const corner: [number, number][] = [
		[0, 0],
		[10, 0],
		[10, 10],
	];
	const boxes = (cap: string, closed = false) => areaWithoutJoins(line(corner, closed), 1, cap).map(box);
	const bare = [
		[0, -1, 10, 1],
		[9, 0, 11, 10],
	];
	expect(boxes('round')).toEqual([
		[-1, -1, 10, 1],
		[9, 0, 11, 11],
	]);
	expect(boxes('square')).toEqual(boxes('round'));
	expect(boxes('unknown')).toEqual(bare);
	// The third edge, the diagonal back to the start, is left out.
	expect(boxes('round', true).slice(0, 2)).toEqual(bare);
	// Equal points leave no edge, so a circle stands for the line whatever its cap.
	expect(
		areaWithoutJoins(
			line([
				[5, 5],
				[5, 5],
			]),
			2,
			'butt',
		).map(box),
	).toEqual([[3, 3, 7, 7]]);
	expect(areaWithoutJoins(line([]), 2, 'butt')).toEqual([line([])]);
});

// Each row holds start and delta of the first edge, then of the second. In 'across' they meet at x
// = 1 of 4, hence 0.25. In the last row the second edge ends at y = -1, and would meet the first
// only at twice its length.
test.each<[string, number[], number | undefined]>([
	['the same start', [0, 0, 4, 0, 0, 0, 0, 4], 0],
	['the same end', [0, 0, 4, 0, 4, 4, 0, -4], 1],
	['parallel', [0, 0, 4, 0, 0, 1, 4, 0], undefined],
	['the second begins on the first', [0, 0, 4, 0, 1, 0, 0, 4], 0.25],
	['the first ends on the second', [0, 0, 4, 0, 4, -2, 0, 4], 0],
	['across', [0, 0, 4, 0, 1, -2, 0, 4], 0.25],
	['too short to cross', [0, 0, 4, 0, 1, -2, 0, 1], undefined],
])('where edges meet: %s', (_, [x1, y1, dx1, dy1, x2, y2, dx2, dy2], share) => {
	expect(findCut(p(x1, y1), p(dx1, dy1), p(x2, y2), p(dx2, dy2))).toBe(share);
});

test('the ends of an edge are not inside it', () => {
	const shares = [0, 1, 4].map((at) => pointOnEdge(p(at, at), p(0, 0), p(4, 4)));
	expect(shares).toEqual([undefined, 0.25, undefined]);
});

test('heads point out of the line', () => {
	// Its tip is at the origin, its foot below.
	const head = [
		line([
			[0, 0],
			[0, 3],
		]),
	];
	const corner = line([
		[0, 0],
		[10, 0],
		[10, 10],
	]);
	const place = (target: CurvePolygon2D, atStart: boolean, consumed: number) =>
		placeLineStartEnd(head, target, atStart, consumed, target.length()).map(places);
	const atTheStart = [
		[
			[0, 0],
			[3, 0],
		],
	];
	const atTheEnd = [
		[
			[10, 10],
			[10, 7],
		],
	];
	// One that covers nothing of the line takes the direction that the line has there.
	for (const consumed of [3, 0]) {
		expect(place(corner, true, consumed)).toEqual(atTheStart);
		expect(place(corner, false, consumed)).toEqual(atTheEnd);
	}
	// The first edge has no length and so no direction; the next one decides.
	expect(
		place(
			line([
				[0, 0],
				[0, 0],
				[10, 0],
			]),
			true,
			0,
		),
	).toEqual(atTheStart);
	// One that is longer than the line looks away from its other end.
	const [[, [x, y]]] = place(corner, false, 99);
	expect([x, y]).toEqual([expect.closeTo(10 - 3 * Math.SQRT1_2), expect.closeTo(10 - 3 * Math.SQRT1_2)]);
	expect(place(line([[0, 0]]), true, 3)).toEqual([]);
});
