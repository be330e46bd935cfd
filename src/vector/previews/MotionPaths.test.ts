/*
 * Places the motion paths of one object and reads back where each begins and which colour it has.
 * The first path moves the whole object; the others name paragraphs, and two of those have no
 * middle to hang on, one for want of bounds and one because its index is past the last paragraph.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { colourOf, placedOf } from './MotionPaths';

const path = [
	{
		closed: true,
		points: [
			{ x: 0, y: 0, aheadX: 5, aheadY: 5 },
			{ x: 10, y: 0, behindX: 8, behindY: 1 },
		],
	},
];
const paragraph = (bounds?: number[]) => ({ type: 'textHierarchyParagraph', bounds }) as Primitive;
const object: VectorEntry = {
	id: 1,
	x: 100,
	y: 100,
	width: 40,
	height: 20,
	primitives: [{ type: 'textHierarchyBlock', children: [paragraph(), paragraph([0, 0, 20, 10])] }],
	motionPaths: [{ path }, { path, paragraph: 2 }, { path, paragraph: 0 }, { path, paragraph: 1 }],
};
const starts = (of: VectorEntry, drag?: Matrix2D) =>
	placedOf(of, drag).map(
		(placed) => placed && `${placed.polygons[0].points[0].x},${placed.polygons[0].points[0].y}`,
	);

test('paths hang on the middle of what they move, and keep their shape', () => {
	expect(starts(object)).toEqual(['120,110', undefined, undefined, '10,5']);
	expect(placedOf(object)[0]!.polygons).toEqual([
		{
			closed: true,
			points: [
				{ x: 120, y: 110, aheadX: 125, aheadY: 115 },
				{ x: 130, y: 110, behindX: 128, behindY: 111 },
			],
		},
	]);
	expect(starts(object, new Matrix2D(1, 0, 0, 1, 5, 6))[0]).toBe('125,116');
	// The turn is about the object's middle, which stays put. Had the path turned too, its second
	// point would lie at x 120.
	const turned = placedOf(object, Matrix2D.IDENTITY.rotateAround(120, 110, Math.PI / 2))[0]!;
	expect(turned.polygons[0].points[1].x).toBeCloseTo(130);
	expect(starts({ ...object, width: undefined })).toEqual([undefined, undefined, undefined, '10,5']);
});

test('the colour of a path is that of its place, and only the first is gray', () => {
	// Paths that can't be placed still count, so the fourth path takes the fourth colour.
	expect(placedOf(object).map((placed) => placed?.colour)).toEqual([
		'#77767b',
		undefined,
		undefined,
		'#2ec27e',
	]);
	// Both 1 + (8 - 1) % 7 and 1 + (15 - 1) % 7 are 1, which skips the gray at 0.
	expect([colourOf(7), colourOf(8), colourOf(15)]).toEqual(['#0e9fae', '#e01b24', '#e01b24']);
});
