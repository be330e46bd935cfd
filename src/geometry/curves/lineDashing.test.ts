/*
 * Lays dash patterns along lines and compares the pieces with worked-out ones. One table of cases
 * runs twice, over bare points and over a `CurvePolygon2D`, so both have to give the same dashes.
 * The helpers collect pieces in the order the callbacks hand them out. Gaps, the limit on pieces
 * and curved edges have tests of their own.
 */
import { expect, test } from 'vitest';
import { CurvePolygon2D } from './CurvePolygon2D';
import { applyLineDashing } from './lineDashing';

type Place = [x: number, y: number];

const ways = {
	lengthOf: (a: Place, b: Place) => Math.hypot(b[0] - a[0], b[1] - a[1]),
	between: (a: Place, b: Place, share: number): Place => [
		a[0] + (b[0] - a[0]) * share,
		a[1] + (b[1] - a[1]) * share,
	],
};

function dash(
	points: Place[],
	pattern: number[],
	{ closed = false, patternLength = 0, allowed = 131070 } = {},
) {
	const dashes: Place[][] = [];
	const gaps: Place[][] = [];
	applyLineDashing(
		points,
		closed,
		pattern,
		patternLength,
		allowed,
		ways,
		(piece) => dashes.push(piece),
		(piece) => gaps.push(piece),
	);
	return { dashes, gaps };
}

function dashCurves(points: Place[], pattern: number[], { closed = false, patternLength = 0 } = {}) {
	const line = CurvePolygon2D.fromRun(
		points.map(([x, y]) => ({ x, y })),
		closed,
	);
	const dashes: Place[][] = [];
	line.applyLineDashing(pattern, patternLength, (piece) =>
		dashes.push(piece.points.map(({ x, y }) => [x, y])),
	);
	return dashes;
}

const rounded = (pieces: Place[][]) =>
	pieces.map((piece) => piece.map(([x, y]): Place => [+x.toFixed(9), +y.toFixed(9)]));

/** Along the x axis. */
const flat = (...pieces: number[][]) => pieces.map((piece) => piece.map((x): Place => [x, 0]));
const [line] = flat([0, 100]);
const square: Place[] = [
	[0, 0],
	[10, 0],
	[10, 10],
	[0, 10],
];
const even = flat([0, 10], [15, 25], [30, 40], [45, 55], [60, 70], [75, 85], [90, 100]);

// The closed square is 40 around: its second dash runs from 25 to 40 and isn't joined to the one
// that begins there. A dash that ends on a corner names it twice, as the next edge adds a stretch
// from 0 to 0. No dot is laid at 30, where the line ends.
test.each<[string, Place[], number[], object, Place[][]]>([
	['dashes and gaps', line, [10, 5], {}, even],
	['a length that is not their sum', line, [10, 5], { patternLength: 100 }, even],
	['an odd number of lengths', flat([0, 40])[0], [10, 5, 5], {}, flat([0, 10], [15, 20], [30, 35])],
	[
		'corners of a closed line',
		square,
		[15, 10],
		{ closed: true },
		[
			[
				[0, 0],
				[10, 0],
				[10, 5],
			],
			[
				[5, 10],
				[0, 10],
				[0, 0],
			],
		],
	],
	['a dash that ends on a corner', flat([0, 10, 20])[0], [10, 5], {}, flat([0, 10, 10], [15, 20])],
	['dots', flat([0, 30])[0], [0, 10], {}, flat([0, 0], [10, 10], [20, 20])],
	['no gaps', flat([0, 30])[0], [10, 0], {}, flat([0, 10], [10, 20], [20, 30])],
	['a repeated point', flat([0, 5, 5, 20])[0], [10, 5], {}, flat([0, 5, 10], [15, 20])],
	['no pattern', line, [], {}, [line]],
	['a pattern without a length', line, [0, 0], {}, [line]],
	['a pattern without a length that claims one', line, [0, 0], { patternLength: 5 }, [line]],
])('%s', (_, points, pattern, options, expected) => {
	expect(rounded(dash(points, pattern, options).dashes)).toEqual(expected);
	expect(rounded(dashCurves(points, pattern, options))).toEqual(expected);
});

test('gaps are handed out to who asks for them', () => {
	expect(rounded(dash(line, [10, 5]).gaps)).toEqual(
		flat([10, 15], [25, 30], [40, 45], [55, 60], [70, 75], [85, 90]),
	);
	// Without a pattern the whole line goes to both callbacks.
	expect(dash(line, []).gaps).toEqual([line]);
});

test('a pattern that is too fine is stretched, whatever length it claims', () => {
	const [long] = flat([0, 1_000_000]);
	// Pieces of 1 would be 1,000,000, so each is stretched to about 7.63: 131070 fit, and half are
	// dashes.
	expect(dash(long, [1, 1]).dashes).toHaveLength(65535);
	// The round counts as 2, its sum, not as 1e9: 100 pieces of 10000 are left.
	expect(dash(long, [1, 1], { patternLength: 1e9, allowed: 100 }).dashes).toHaveLength(50);
	expect(dashCurves(long, [1, 1]).length).toBeLessThanOrEqual(65536);
});

test('dashes follow curves, also around corners', () => {
	const line = CurvePolygon2D.fromRun([
		{ x: 0, y: 0, aheadX: 0, aheadY: 80 },
		{ x: 80, y: 0, behindX: 80, behindY: 80 },
		{ x: 80, y: -100 },
	]);
	const dashes: CurvePolygon2D[] = [];
	line.applyLineDashing([30, 20], 50, (dash) => dashes.push(dash));
	// The curve is 160 long, so the fourth dash, from 150 to 180, holds the corner.
	const [first, , , overTheCorner] = dashes;
	expect(first.edge(0).isBezier()).toBe(true);
	// The last dash starts at 250 and is cut off at 260, where the line ends.
	for (const dash of dashes.slice(0, -1)) expect(dash.length()).toBeCloseTo(30, -0.5);
	expect(overTheCorner.points[1]).toEqual(line.points[1]);
	expect([overTheCorner.edge(0).isBezier(), overTheCorner.edge(1).isBezier()]).toEqual([true, false]);
});
