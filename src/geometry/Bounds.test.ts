/*
 * Checks how bounds are built from corners, read from text and compared with points and other
 * bounds, and which forms a point may take. Results are mostly compared as text or with `toEqual`,
 * so values count; `toBe` on a point asks for the same object. Edges belong to the bounds
 * throughout.
 */
import { expect, test, vi } from 'vitest';
import { Bounds } from './Bounds';
import { Point } from './Point';
import { SimplePoint } from './SimplePoint';

test('bounds lie between their smallest and greatest corner, which are their own', () => {
	const corner = new Point(10, 10);
	const bounds = new Bounds(corner, [0, 20]);
	// The second corner is further left, so x is sorted: 0 to 10. Moved by 5 it is 5 to 15, and
	// the point (1, 1) widens it to 1 to 15, hence the width 14.
	expect(`${bounds}`).toBe('[Point(0, 10), Point(10, 20)]');
	bounds.translate(5, 0);
	bounds.extend(new SimplePoint(1, 1));
	expect(bounds.toCoreString()).toBe('1, 1, 14, 19');
	expect(corner).toEqual(new Point(10, 10));
	expect([new Bounds().isValid(), new Bounds([corner]).isValid()]).toEqual([false, true]);
});

test('the whole numbers of a text are read with their signs, whatever stands between them', () => {
	const error = vi.spyOn(console, 'error').mockImplementation(() => {});
	const read = (text: string) => `${Bounds.parse(text)?.toCoreString()}`;
	expect(read('10, 20, 30, 40')).toBe('10, 20, 30, 40');
	// A negative width reaches left from x: 10 - 30 = -20 becomes the smallest x, and the width
	// turns positive.
	expect(read('10, 20, -30, 40')).toBe('-20, 20, 30, 40');
	// The point parts numbers too: 1, 5, 2, 3 are the first four, and the 4 is left over.
	expect(read('1.5, 2, 3, 4')).toBe('1, 5, 2, 3');
	expect(read('1, 2, 3')).toBe('undefined');
	expect(error).toHaveBeenLastCalledWith('incomplete rectangle');
	expect(Bounds.parse(undefined)).toBeUndefined();
	expect(error).toHaveBeenLastCalledWith('invalid input type, expected string');

	// Nine numbers make two rectangles; the single 5 at the end is dropped.
	const list = Bounds.parseArray('textselectionstart: 0, 0, 10, 10; 20, 0, 10, 10; 5');
	expect(list?.map(String)).toEqual(['[Point(0, 0), Point(10, 10)]', '[Point(20, 0), Point(30, 10)]']);
	expect(Bounds.parseArray('1, 2, 3')).toEqual([]);
	error.mockRestore();
});

test('what only touches is inside, intersects and has no distance', () => {
	const bounds = new Bounds([0, 0], [10, 10]);
	expect([bounds.contains([10, 10]), bounds.contains([10, 11]), bounds.contains(bounds)]).toEqual([
		true,
		false,
		true,
	]);
	const next = new Bounds([10, 0], [20, 10]);
	expect([bounds.intersects(next), bounds.distanceTo(next)]).toEqual([true, 0]);
	// The gaps are 3 across and 4 down, so the distance is 5. In the next case the x ranges
	// overlap, and only the gap of 3 in y counts.
	expect(bounds.distanceTo(new Bounds([13, 14], [20, 20]))).toBe(5);
	expect(bounds.distanceTo(new Bounds([5, -9], [20, -3]))).toBe(3);
	expect(bounds.clamp(new Bounds([-5, 5], [20, 20]))).toEqual(new Bounds([0, 5], [10, 10]));
});

test('points come in several forms', () => {
	const point = new Point(1, 2);
	// A `Point` comes back itself, which is why `Bounds` clones such corners before it keeps them.
	expect(Point.toPoint(point)).toBe(point);
	expect([[1, 2] as const, { x: 1, y: 2 }, new SimplePoint(1, 2)].map((form) => Point.toPoint(form))).toEqual(
		[point, point, point],
	);
	expect(Point.toPoint(1.6, 2.4, true)).toEqual(new Point(2, 2));
	expect(point.assign(new Point(1, 3))).toBe(true);
	expect(point.assign(new Point(1, 3))).toBe(false);
	// The sum is off from 0.3 by about 5.6e-17, which is forgiven; 2 ** -52, about 2.2e-16, is
	// not.
	expect([new Point(0.1 + 0.2, 0).equals([0.3, 0]), new Point(1, 0).equals([1 + 2 ** -52, 0])]).toEqual([
		true,
		false,
	]);
});
