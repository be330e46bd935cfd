/*
 * Sends points through transforms and compares where they land with results worked out by hand.
 * `placeOf` uses `apply`, so the division by the fourth value is part of what is checked, and
 * `near` allows for the rounding of sines and quotients. The tests share no state that changes, so
 * their order doesn't matter.
 */
import { expect, test } from 'vitest';
import { Matrix3D } from './Matrix3D';
import { Point3D } from './Point3D';

const { IDENTITY } = Matrix3D;
const near = (...values: number[]) => values.map((value) => expect.closeTo(value, 12));
const placeOf = (matrix: Matrix3D, ...[x, y, z]: [number, number, number]) => {
	const point = matrix.apply(new Point3D(x, y, z));
	return [point.x, point.y, point.z];
};

test('sixteen numbers row by row make a matrix, and come back', () => {
	// One value more than needed, to show that the seventeenth is dropped. Row 1, column 2 is
	// number 4 · 1 + 2 = 6, and 6 / 3 = 2.
	const values = Array.from({ length: 17 }, (_, at) => at / 3);
	expect(Matrix3D.fromArray(values)?.toArray()).toEqual(values.slice(0, 16));
	expect(Matrix3D.fromArray(values)?.get(1, 2)).toBe(2);
	expect([Matrix3D.fromArray(values.slice(2)), Matrix3D.fromArray(undefined)]).toEqual([
		undefined,
		undefined,
	]);
	expect(Matrix3D.translation(1, 2, 3).get(0, 3)).toBe(1);
});

test('each step acts after those before it', () => {
	expect(placeOf(Matrix3D.scaling(2, 3, 4).then(Matrix3D.translation(1, 0, 0)), 1, 1, 1)).toEqual([3, 3, 4]);
	const quarter = Math.PI / 2;
	expect(placeOf(IDENTITY.turned(quarter, 0, 0), 0, 1, 0)).toEqual(near(0, 0, 1));
	expect(placeOf(IDENTITY.turned(0, quarter, 0), 1, 0, 0)).toEqual(near(0, 0, -1));
	expect(placeOf(IDENTITY.turned(0, 0, quarter), 1, 0, 0)).toEqual(near(0, 1, 0));
	// Tells the order of the turns: about x the point goes to (0, 0, 1), about y to (1, 0, 0),
	// about z back to (0, 1, 0).
	expect(placeOf(IDENTITY.turned(quarter, quarter, quarter), 0, 1, 0)).toEqual(near(0, 1, 0));
	expect(IDENTITY.turned(0, 0, 0)).toBe(IDENTITY);
});

test('projections fill the cube, also when their planes or sides fall together', () => {
	const perspective = Matrix3D.frustum(-1, 1, -1, 1, 1, 10);
	expect([placeOf(perspective, 0, 0, -1)[2], placeOf(perspective, 0, 0, -10)[2]]).toEqual(near(-1, 1));
	// At ten times the near distance the visible half width is 10, so 5 lands at 0.5 and -10 on
	// the edge.
	expect(placeOf(perspective, 5, -10, -10)).toEqual(near(0.5, -1, 1));
	const parallel = Matrix3D.ortho(0, 2, 0, 2, 1, 3);
	expect([placeOf(parallel, 0, 0, -1), placeOf(parallel, 2, 2, -3)]).toEqual([
		near(-1, -1, -1),
		near(1, 1, 1),
	]);

	const { frustum, ortho } = Matrix3D;
	// Sides that coincide move apart by 1 each way; a near plane of 0 becomes 0.001 and a negative
	// far plane 1.
	expect(frustum(0, 0, 3, 3, 0, -5)).toEqual(frustum(-1, 1, 2, 4, 0.001, 1));
	expect(frustum(-1, 1, -1, 1, 2, 2)).toEqual(frustum(-1, 1, -1, 1, 2, 3));
	expect(ortho(0, 0, 3, 3, -2, -2)).toEqual(ortho(-1, 1, 2, 4, -2, -1));
});

test('an inverse leads back, also out of a perspective; a matrix that flattens has none', () => {
	const there = Matrix3D.scaling(2, 3, 4)
		.turned(1, 2, 3)
		.then(Matrix3D.translation(5, 6, -70))
		.then(Matrix3D.frustum(-2, 3, -1, 4, 5, 100));
	expect(there.then(there.invert() as Matrix3D).toArray()).toEqual(near(...IDENTITY.toArray()));
	expect(Matrix3D.scaling(0, 1, 1).invert()).toBeUndefined();
});
