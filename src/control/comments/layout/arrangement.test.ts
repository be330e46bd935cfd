/*
 * Checks the arithmetic that places threads beside a page from 0 to 1000, and the stacking used
 * when they scroll.
 */
import { expect, test } from 'vitest';
import { arrange, stack } from './arrangement';

const threads = (...places: [anchor: number, height: number][]) =>
	places.map(([anchor, height]) => ({ anchor, height }));

// Threads stand 12 apart, so two of 494 need exactly 1000 and still fit; one pixel more gives
// undefined. The number after the threads is the selected index, -1 for none.
test.each([
	[
		'each at its words, or below the one before',
		threads([100, 50], [120, 50], [400, 50]),
		-1,
		[100, 162, 400],
	],
	['the selected one at its words', threads([100, 50], [120, 50], [130, 50]), 1, [58, 120, 182]],
	['no higher than the page', threads([20, 50], [30, 50]), 1, [0, 62]],
	['no lower than the page', threads([900, 50], [980, 50]), -1, [888, 950]],
	['exactly as high as the page', threads([500, 494], [500, 494]), -1, [0, 506]],
	['more than fit', threads([500, 495], [500, 494]), -1, undefined],
])('threads stand beside a page: %s', (_what, given, selected, tops) => {
	expect(arrange(given, selected, 0, 1000)).toEqual(tops);
});

test('threads that scroll follow each other', () => {
	expect(stack(threads([500, 40], [600, 60], [700, 10]))).toEqual([0, 52, 124]);
});
