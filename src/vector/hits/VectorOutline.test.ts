/*
 * Primitives are built as plain objects and checked in two ways. The table asks whether a lasso
 * holds what they draw, which depends on their outlines, on curves cut into pieces and on edges
 * that cross the lasso. The last test changes a polygon by hand and lets a canvas say which points
 * its path encloses.
 */
import { expect, test } from 'vitest';
import { Point } from '../../geometry/Point';
import type { Primitive } from '../../protocol/vectors/primitives';
import { canvases } from '../canvases';
import { liesInside, pathOf, polygonsOf } from './VectorOutline';

/**
 * Without children the key is left out, as spreading 0 adds nothing.
 */
const made = (type: string, fields: object, ...children: Primitive[]): Primitive =>
	({ type, ...fields, ...(children.length && { children }) }) as Primitive;
const area = (path: string) => made('polyPolygonColor', { path });
const lasso = (...places: [number, number][]) => places.map(([x, y]) => new Point(x, y));

const square = lasso([0, 0], [100, 0], [100, 100], [0, 100]);
/** Open at the top, between 40 and 60. */
const cup = lasso([0, 0], [40, 0], [40, 60], [60, 60], [60, 0], [100, 0], [100, 100], [0, 100]);
/** Reaches in from the left. */
const notched = lasso([0, 0], [100, 0], [100, 100], [0, 100], [0, 60], [50, 50], [0, 40]);
/** Winds around its middle twice. */
const doubled = lasso([0, 0], [90, 0], [90, 90], [10, 90], [10, 10], [100, 10], [100, 100], [0, 100]);

const box = area('M20 20H80V80H20Z');
const text = made('textSimplePortion', { text: 'Hello', fontSize: 999 });
/**
 * Its square runs from 20 to 20 + size, so 70 ends at 90 and 90 ends at 110, beyond the lasso. The
 * child reaching to 999 must not count.
 */
const picture = (size: number) =>
	made('graphic', { matrix: [size, 0, 0, size, 20, 20] }, area('M0 0H999V9Z'));

// The answer is undefined, not false, where nothing has an outline. The bulging curve starts and
// ends inside at y 20, but its middle lies at 0.25 * 20 - 0.75 * 60 = -40.
test.each<[string, Primitive[], Point[], boolean | undefined]>([
	['an area', [box], square, true],
	[
		'an area with a shadow and text that reach out',
		[made('shadow', {}, area('M0 0H999V9Z')), box, text],
		square,
		true,
	],
	['text alone', [text], square, undefined],
	['an area, by two places', [box], square.slice(0, 2), false],
	['a line across a gap', [made('singleLine', { startX: 20, startY: 20, endX: 80, endY: 20 })], cup, false],
	['an area whose last edge leaves', [made('filledRectangle', { bounds: [20, 20, 80, 80] })], notched, false],
	['an area in what is wound around twice', [area('M40 40H50V50H40Z')], doubled, false],
	['a curve that bulges out', [area('M20 20C20 -60 80 -60 80 20Z')], square, false],
	['a picture', [picture(70)], square, true],
	['a larger picture', [picture(90)], square, false],
	['a picture that is cut to a shape', [made('mask', { clip: 'M20 20H80V80Z' }, picture(90))], square, true],
	['a moved area', [made('transform', { matrix: [1, 0, 0, 1, 50, 0] }, box)], square, false],
	[
		'a scene with its shadow outside',
		[made('scene', { pictureArea: [9, 0, 0, 9, 9, 9] }, area('M0 0H999V9Z'))],
		square,
		true,
	],
])('a lasso holds %s', (_name, primitives, places, answer) => {
	expect(liesInside(primitives, places)).toBe(answer);
});

test('outlines are drawn with their curves, also that back to the first point', () => {
	const polygons = polygonsOf([area('M20 50L80 50')]);
	const [{ points }] = polygons;
	Object.assign(points[1], { aheadX: 80, aheadY: 90 });
	Object.assign(points[0], { behindX: 20, behindY: 90 });
	// Only a closed polygon has the edge back to the first point, which carries the curve here.
	// Its lowest point is at 0.25 * 50 + 0.75 * 90 = 80, hence the probes at 79 and 81.
	polygons[0].closed = true;
	const measuring = canvases.make(1, 1).getContext('2d')!;
	const isIn = (y: number) => measuring.isPointInPath(pathOf(polygons), 50, y);
	expect([49, 51, 79, 81].map(isIn)).toEqual([false, true, true, false]);
});
