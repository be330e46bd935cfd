/*
 * Pins the arithmetic of curves: comparing floats, mapping points, and splitting, snipping and
 * measuring cubic edges. Curves go in and come out as eight numbers, so whole results are compared
 * at once. Where toBeCloseTo isn't used, expectations are exact, and even a change in rounding can
 * break them.
 */
import { expect, test } from 'vitest';
import { Point } from '../Point';
import { CubicBezier } from './CubicBezier';
import { CubicBezierHelper } from './CubicBezierHelper';
import * as FloatTools from './FloatTools';

const { equal, equalZero, between, scaleRotateMove } = FloatTools;
const p = (x: number, y: number) => new Point(x, y);
const curve = (...values: number[]) =>
	new CubicBezier(
		p(values[0], values[1]),
		p(values[2], values[3]),
		p(values[4], values[5]),
		p(values[6], values[7]),
	);
const numbers = ({ start, controlA, controlB, end }: CubicBezier) =>
	[start, controlA, controlB, end].flatMap(({ x, y }) => [x, y]);

// The tolerance grows with the values: near 1 it lies between 4e-15 and 6e-15, while at 1e15 a
// difference of 0.5 still passes. At 2 ** 60 the next double is 256 away, and counts as equal.
// Against 0 even 1e-300 differs.
test.each([
	[1, 1.000000000000004, true],
	[1, 1.000000000000006, false],
	[9, 9.00000000000003, true],
	[9, 9.000000000000034, false],
	[1e15, 1e15 + 1, false],
	[1e15, 1e15 + 0.5, true],
	[2 ** 60, 2 ** 60 + 256, true],
	[0, 1e-300, false],
	[0, -0, true],
	[1, -1, false],
	[NaN, NaN, false],
	[Infinity, Infinity, true],
	[Infinity, 1, false],
])('%d and %d are equal: %s', (a, b, areEqual) => {
	expect([equal(a, b), equal(b, a), equal(-a, -b)]).toEqual([areEqual, areEqual, areEqual]);
});

test('only zero is compared with a tolerance of its own', () => {
	// The bound lies just below 1e-9, so 1e-9 itself is no longer zero.
	expect([1e-9, 9.99e-10, -9.99e-10].map(equalZero)).toEqual([false, true, true]);
	expect(FloatTools.smallValue).toBe(9.999999717180685e-10);
	expect(FloatTools.more(1e-300, 0)).toBe(true);
});

test('places on a line never leave it, and a turn by next to nothing is none', () => {
	expect([-0.5, 0.25, 1.5].map((share) => between(p(0, 4), p(8, 0), share))).toEqual([
		p(0, 4),
		p(2, 3),
		p(8, 0),
	]);
	// The tiny angle is dropped altogether, which leaves exact zeros beside the scales 2 and 3.
	expect(scaleRotateMove(2, 3, 1e-10, 5, 7).toArray()).toEqual([2, 0, -0, 3, 5, 7]);
	expect(scaleRotateMove(1, 1, -Math.PI / 2, 0, 0).apply(5, 0)).toEqual(p(0, -5));
	// Scaling comes before turning: (1, 0) first becomes (2, 0).
	expect(scaleRotateMove(2, 1, 1, 0, 0).apply(1, 0)).toEqual(p(2 * Math.cos(1), 2 * Math.sin(1)));
});

test.each([
	['on the line', [0, 0, 3, 0, 7, 0, 10, 0], false],
	['beyond its end', [0, 0, 12, 0, 7, 0, 10, 0], true],
	['beside it', [0, 0, 3, 1e-8, 7, 0, 10, 0], true],
	['on a line without a length', [5, 5, 5, 5, 9, 5, 5, 5], true],
])('with control points %s', (_, values, staysCurve) => {
	const edge = curve(...values);
	edge.testAndSolveTrivialBezier();
	expect(edge.isBezier()).toBe(staysCurve);
	expect(numbers(edge)).toEqual(staysCurve ? values : [0, 0, 0, 0, 10, 0, 10, 0]);
});

test('parts of a curve', () => {
	const values = [0, 0, 0, 8, 8, 8, 8, 0];
	const whole = curve(...values);
	const start = Array(8).fill(0);
	const end = [8, 0, 8, 0, 8, 0, 8, 0];
	expect(whole.split(0).map(numbers)).toEqual([start, values]);
	expect(whole.split(1).map(numbers)).toEqual([values, end]);
	expect(whole.split(0.5).map(numbers)).toEqual([
		[0, 0, 0, 4, 2, 6, 4, 6],
		[4, 6, 6, 6, 8, 4, 8, 0],
	]);
	// Shares are held within 0 to 1. A range that runs backwards shrinks to a point halfway along
	// the straight line between the ends, (4, 0), not to the curve's own (4, 6).
	const snippets: [from: number, to: number, expected: number[]][] = [
		[0, 1, values],
		[-1, 2, values],
		[0, 0, start],
		[1, 1, end],
		[0.7, 0.3, [4, 0, 4, 0, 4, 0, 4, 0]],
		[0.25, 0.5, numbers(whole.split(0.5)[0].split(0.5)[1])],
	];
	for (const [from, to, expected] of snippets) expect(numbers(whole.snippet(from, to))).toEqual(expected);
	expect(numbers(CubicBezier.edge(p(0, 0), p(8, 0)).snippet(0.25, 0.5))).toEqual([2, 0, 2, 0, 4, 0, 4, 0]);
});

test('directions and turning points', () => {
	// The first control point lies on the start, so the second gives the direction: 0.3 times (10,
	// 20).
	expect(curve(0, 0, 0, 0, 10, 20, 30, 0).tangent(0)).toEqual(p(3, 6));
	expect(curve(0, 0, 0, 8, 8, 8, 8, 0).tangent(0.5)).toEqual(p(2, 0));
	// Here x stands still at shares 0 and 1, but the ends aren't listed.
	expect(curve(0, 0, 0, 1, 1, 1, 1, 0).extremumPositions()).toEqual([0.5]);
	expect(curve(0, 0, 10, 10, 0, 10, 10, 0).extremumPositions()).toEqual([0.5, 0.5]);
	expect(curve(0, 0, 1, 1, 2, 2, 3, 4).extremumPositions()).toEqual([]);
});

test('places by their distance along an edge', () => {
	const line = new CubicBezierHelper(CubicBezier.edge(p(0, 0), p(10, 0)));
	// Distances are held within the edge, and one that misses the end by mere rounding gives
	// exactly 1.
	expect([-1, 2.5, 10 - 1e-14, 10, 12].map((at) => line.distanceToRelative(at))).toEqual([0, 0.25, 1, 1, 1]);

	// A quarter of a circle.
	const control = (4 / 3) * Math.tan(Math.PI / 8);
	const arc = curve(1, 0, 1, control, control, 1, 0, 1);
	const table = new CubicBezierHelper(arc);
	expect(table.lengths).toHaveLength(10);
	expect(table.length()).toBeCloseTo(Math.PI / 2, 2);
	expect(arc.length()).toBeCloseTo(Math.PI / 2, 2);
	expect(table.distanceToRelative(table.length() / 2)).toBeCloseTo(0.5);
});
