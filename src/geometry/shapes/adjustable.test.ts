/*
 * Takes a handle to a place through `adjustedBy`, then asks `handlesOfShape` where it stands with
 * the new values, so the way into the values and the way back are checked together. A second test
 * holds the values and changes the size.
 */
import { expect, test } from 'vitest';
import { adjustedBy, adjustedOutline, handlesOfShape } from './adjustable';

const size = { width: 4000, height: 2000 };

test.each([
	['BasicShapes.round-rectangle', { x: 0.1, y: 0.3 }, { x: 0.1, y: 0 }],
	['BasicShapes.round-rectangle', { x: 0.9, y: 0 }, { x: 0.25, y: 0 }],
	['BasicShapes.trapezoid', { x: -1, y: 0 }, { x: 0, y: 0 }],
	['ArrowShapes.right-arrow', { x: 0.3, y: 0.4 }, { x: 0.3, y: 0.4 }],
	['ArrowShapes.down-arrow', { x: 0.6, y: 0.7 }, { x: 0.6, y: 0.7 }],
	['ArrowShapes.left-arrow', { x: 0.2, y: 0.9 }, { x: 0.2, y: 0.9 }],
	['ArrowShapes.up-arrow', { x: 0.2, y: 0.5 }, { x: 0.2, y: 0.5 }],
	['CalloutShapes.rectangular-callout', { x: -0.5, y: 2 }, { x: -0.5, y: 2 }],
])('the handle of %s taken to a place stands as near as it may go', (name, to, expected) => {
	const values = adjustedBy(name, undefined, 0, to, size);
	const [{ x, y }] = handlesOfShape(name, values, size);
	expect([x, y]).toEqual([expect.closeTo(expected.x), expect.closeTo(expected.y)]);
	expect(adjustedOutline(name, values, size)).not.toBe(adjustedOutline(name, undefined, size));
});

test('corners keep their radius when the shape is sized', () => {
	// A radius of 500 stays below the limit of 1000 that the height sets at each of these widths.
	const radii = [1, 2, 3].map((times) => {
		const width = 4000 * times;
		return handlesOfShape('BasicShapes.round-rectangle', [500], { width, height: 2000 })[0].x * width;
	});
	expect(radii).toEqual([500, 500, 500]);
});
