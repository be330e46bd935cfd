/*
 * Follows a crop from the stored amounts to places on the picture's unit square and back. One
 * graphic gives the extent that the windows are held to; windows are then resized by a mark,
 * moved, turned into new crop amounts, and read back from rounded page corners.
 */
import { describe, expect, test } from 'vitest';
import { Matrix2D } from '../Matrix2D';
import { Range2D } from '../Range2D';
import {
	changeTo,
	cropOf,
	graphicExtentOf,
	isWhole,
	windowBetween,
	windowByMark,
	windowMovedBy,
} from './cropping';

/** Of 100 by 50, a quarter is cut off at the left, and a fifth at the bottom. */
const graphic = { graphicWidth: 100, graphicHeight: 50, cropLeft: 25, cropBottom: 10 };
const least = { x: 0.01, y: 0.01 };
const edges = (range?: Range2D) => range?.toArray().map((edge) => Number(edge.toFixed(4)));

test('the whole graphic lies around what shows of it, also when it is mirrored', () => {
	// 75 of 100 show across and 40 of 50 down, so the edges lie at -25/75 and 1 + 10/40.
	expect(edges(graphicExtentOf(graphic))).toEqual([-0.3333, 0, 1, 1.25]);
	expect(edges(graphicExtentOf({ ...graphic, graphicMirror: 3 }))).toEqual([0, -0.25, 1.3333, 1]);
	expect(isWhole(graphicExtentOf({ graphicWidth: 1, graphicHeight: 1 })!)).toBe(true);
	// 25 and 75 use up the whole width, and nothing shows.
	expect(graphicExtentOf({ ...graphic, cropRight: 75 })).toBeUndefined();
	expect(graphicExtentOf({ graphicWidth: 100 })).toBeUndefined();
});

describe('a window', () => {
	const extent = graphicExtentOf(graphic)!;

	test.each([
		['an edge goes alone', { x: 1, y: 0.5 }, { x: 0.6, y: 0.9 }, false, [0, 0, 0.6, 1]],
		['a corner takes two', { x: 0, y: 0 }, { x: -0.1, y: 0.2 }, false, [-0.1, 0.2, 1, 1]],
		['it ends with the graphic', { x: 0, y: 1 }, { x: -5, y: 5 }, false, [-0.3333, 0, 1, 1.25]],
		['some of it stays', { x: 0.5, y: 1 }, { x: 0, y: -3 }, false, [0, 0, 1, 0.01]],
		['the ratio holds up to an edge', { x: 0, y: 1 }, { x: -0.3, y: 2 }, true, [-0.25, 0, 1, 1.25]],
	])('%s', (_name, place, to, keepsRatio, expected) => {
		// With the ratio kept, the mark asks for 1.3 by 2. The height has room for 1.25 only, so
		// both sides take that and the left edge lands at -0.25.
		expect(edges(windowByMark(extent, place, to, { keepsRatio, least }))).toEqual(expected);
	});

	test('goes over the graphic, and not beyond', () => {
		expect(edges(windowMovedBy(extent, { x: -0.2, y: 0.1 }))).toEqual([-0.2, 0.1, 0.8, 1.1]);
		expect(edges(windowMovedBy(extent, { x: 1, y: 1 }))).toEqual([0, 0.25, 1, 1.25]);
	});

	test.each([0, 1, 2, 3])('cuts off what lies around it, mirrored as %i says', (graphicMirror) => {
		const mirrored = { ...graphic, graphicMirror };
		const whole = graphicExtentOf(mirrored)!;
		const window = new Range2D(0.1, 0.2, 0.7, 0.9);
		// The new amounts have to come last, or the old crop would win.
		const cropped = { ...mirrored, ...cropOf(mirrored, whole, window) };
		// The same graphic, seen from the new window.
		const back = Matrix2D.fromRange(window).invert()!;
		expect(edges(graphicExtentOf(cropped))).toEqual(edges(whole.transform(back)));
	});

	test('comes back from whole twips of a turned page, with the edges that nobody has moved', () => {
		const square = new Matrix2D(2000, 0, 0, 1000, 300, 400).rotateAround(700, 900, 0.3);
		const change = changeTo(square, new Range2D(0, 0, 0.5, 1))!;
		const [first, last] = [square.then(change).apply(0, 0), square.then(change).apply(1, 1)].map(
			({ x, y }) => ({ x: Math.round(x), y: Math.round(y) }),
		);
		const window = windowBetween(square, extent, first, last)!;
		// Whole twips leave the moved edge slightly off 0.5. The others lie within a twip of 0 and
		// 1 and come back exactly.
		expect(edges(window)).toEqual([0, 0, expect.closeTo(0.5, 3), 1]);
		expect(windowBetween(square, extent, last, first)).toBeUndefined();
		// Both corners are held to the same edges of the graphic, which leaves no width.
		expect(windowBetween(square, extent, { x: 90_000, y: 90_000 }, { x: 95_000, y: 95_000 })).toBeUndefined();
	});
});
