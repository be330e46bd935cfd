/*
 * Checks the menu's plain rules without a page: what choosing a side makes of the ways out, and
 * how anchors are named.
 */
import { expect, test } from 'vitest';
import { anchorOf, switchedWay, waysOf } from './tiePointMenu';

// Each row holds the way at the start, then the results for left, right, top and bottom.
test.each([
	[undefined, 'left', 'right', 'top', 'bottom'],
	['left', 'smart', 'horizontal', 'top', 'bottom'],
	['bottom', 'left', 'right', 'vertical', 'smart'],
	['horizontal', 'right', 'left', 'top', 'bottom'],
	['vertical', 'left', 'right', 'bottom', 'top'],
])('a point with the way %s gets another one by each side', (way, ...expected) => {
	const sides = ['left', 'right', 'top', 'bottom'] as const;
	expect(sides.map((side) => switchedWay(waysOf(way), side))).toEqual(expected);
});

test('an anchor is named by what the point is measured from', () => {
	const point = { x: 0, y: 0, fromAcross: 'left', fromDown: 'top' };
	// Without `keepsItsDistance` the two directions count for nothing.
	expect(anchorOf(point)).toBe('none');
	expect(anchorOf({ ...point, keepsItsDistance: true })).toBe('top-left');
	expect(anchorOf({ x: 0, y: 0, keepsItsDistance: true })).toBe('center');
});
