/*
 * Fits paths to made-up mouse runs and mostly checks limits, not exact curves: how many points
 * there are, and how far the places lie from the path. Every fit here has a tolerance of 3 and a
 * reach of 12 for corners.
 */
import { expect, test } from 'vitest';
import { edgeOf, nearestOnEdge, nextOf, type PathPoint } from '../paths/PathGeometry';
import type { XY } from '../XY';
import * as PathFit from './PathFit';

/** As a mouse tells of them: in whole steps. */
const along = (count: number, place: (share: number) => [number, number]): XY[] =>
	Array.from({ length: count + 1 }, (_, at) => {
		const [x, y] = place(at / count);
		return { x: Math.round(x), y: Math.round(y) };
	});

/**
 * The greatest distance from a place to its nearest edge. It looks from the places only, so a loop
 * of the path away from them wouldn't show.
 */
const farthest = (places: readonly XY[], points: PathPoint[], closed: boolean) => {
	const edges = points.flatMap((point, at) => {
		const next = nextOf({ points, closed }, at);
		return next === undefined ? [] : [edgeOf(point, points[next])];
	});
	return Math.max(
		...places.map((place) => Math.min(...edges.map((edge) => nearestOnEdge(edge, place).distance))),
	);
};

const wave = along(200, (t) => [600 * t, 100 * Math.sin(t * 4 * Math.PI)]);
/**
 * The last place would repeat the first, which the fit itself adds to a closed line.
 */
const circle = along(120, (t) => [200 * Math.cos(t * 2 * Math.PI), 200 * Math.sin(t * 2 * Math.PI)]).slice(
	0,
	-1,
);
const hook = [...along(50, (t) => [200 * t, 0]), ...along(50, (t) => [200, 150 * t])];

test.each([
	{ name: 'a wave', places: wave, closed: false, atMost: 9 },
	{ name: 'a circle', places: circle, closed: true, atMost: 6 },
	{ name: 'a hook', places: hook, closed: false, atMost: 3 },
])('$name is fitted by a few curves that stay near', ({ places, closed, atMost }) => {
	const path = PathFit.fit(places, 3, 12, closed);
	expect(path.length).toBeLessThanOrEqual(atMost);
	expect(farthest(places, path, closed)).toBeLessThanOrEqual(3);
});

test('corners and straight lines stay, and smooth lines go on smoothly, also over the start', () => {
	expect(PathFit.fit(hook, 3, 12, false)).toEqual([
		{ x: 0, y: 0 },
		{ x: 200, y: 0 },
		{ x: 200, y: 150 },
	]);
	for (const { x, y, aheadX, aheadY, behindX, behindY } of PathFit.fit(circle, 3, 12, true)) {
		// Both angles point onwards through the point. Comparing by cosine spares the jump between
		// π and -π.
		const [ahead, behind] = [Math.atan2(aheadY! - y, aheadX! - x), Math.atan2(y - behindY!, x - behindX!)];
		expect(Math.cos(ahead - behind)).toBeCloseTo(1, 5);
	}
});

test.each([[[]], [[{ x: 5, y: 5 }]], [along(9, () => [5, 5])]])(
	'lines without a length are at most a point',
	(places) => {
		expect(PathFit.fit(places, 3, 12, true).length).toBeLessThanOrEqual(1);
	},
);
