/*
 * Runs one small tree through the extractor and compares the points of each resulting polygon, so
 * order, nested transforms and skipped areas are checked together.
 */
import { expect, test } from 'vitest';
import type { Primitive } from '../../protocol/vectors/primitives';
import { extract } from './VectorLineGeometryExtractor';

test('lines come in the order in which they are drawn, through the transforms around them', () => {
	const line = (path: string, type = 'polygonStroke') => ({ type, path }) as Primitive;
	const within = (type: string, matrix: number[], ...children: Primitive[]) =>
		({ type, matrix, children }) as Primitive;
	// The inner matrix applies first: x 0 is shifted to 5, then doubled to 10. Five numbers make
	// no matrix, so that line keeps its coordinates. The filled area yields nothing.
	const tree = [
		within(
			'transform',
			[2, 0, 0, 2, 0, 0],
			within('reflection', [1, 0, 0, 1, 5, 0], line('M0 0C1 1 2 2 3 3')),
		),
		within('transform', [2, 0, 0, 2, 0], line('M1 1L2 2', 'polygonHairline')),
		// A shadow is drawn from the line where the line lies.
		within('shadow', [1, 0, 0, 1, 9, 9], line('M4 4L5 5')),
		{ type: 'polyPolygonColor', path: 'M0 0H9V9Z' } as Primitive,
	];
	expect(extract(tree).map(({ points }) => points)).toEqual([
		[
			{ x: 10, y: 0, aheadX: 12, aheadY: 2 },
			{ x: 16, y: 6, behindX: 14, behindY: 4 },
		],
		[
			{ x: 1, y: 1 },
			{ x: 2, y: 2 },
		],
		[
			{ x: 4, y: 4 },
			{ x: 5, y: 5 },
		],
	]);
});
