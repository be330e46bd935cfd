/*
 * Checks the arithmetic of matrices, ranges and directions in space with small numbers that can be
 * followed by hand. Matrix steps are chained from one shared identity, and points, ranges or a
 * canvas are then sent through the result. Where sines, roots or divisions leave rounding errors,
 * `expect.closeTo` or a tolerance stands in for exact equality.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from './Matrix2D';
import { Point } from './Point';
import { Point3D } from './Point3D';
import { Range2D } from './Range2D';

/**
 * Shared by the tests, so a step has to return a new matrix and leave this one as it is.
 */
const { IDENTITY } = Matrix2D;

test('each step acts after those before it', () => {
	// (1, 1) is doubled to (2, 2), then moved to (12, 2). The other way round it is moved to (11,
	// 1) first and doubled to (22, 2).
	expect(IDENTITY.scale(2, 2).translate(10, 0).apply(1, 1)).toEqual(new Point(12, 2));
	expect(IDENTITY.translate(10, 0).scale(2, 2).apply(1, 1)).toEqual(new Point(22, 2));
	const turned = IDENTITY.scale(3, 4).rotateAround(5, 5, 1);
	expect([turned.rotation(), turned.lengthOfXAxis(), turned.lengthOfYAxis()]).toEqual(
		[1, 3, 4].map((value) => expect.closeTo(value)),
	);
	// (10, 5) lies 5 to the right of the centre; a quarter turn puts it 5 below, as y grows
	// downwards.
	expect(IDENTITY.rotateAround(5, 5, Math.PI / 2).apply(10, 5)).toEqual(new Point(expect.closeTo(5), 10));
});

test('a canvas paints through the matrix first, then through what it held', () => {
	const context = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D;
	context.translate(100, 0);
	IDENTITY.scale(2, 3).translate(10, 20).applyTo(context);
	const { a, b, c, d, e, f } = context.getTransform();
	// The matrix alone moves by 10; the 100 that the canvas held is added after it and is not
	// scaled.
	expect([a, b, c, d, e, f]).toEqual([2, 0, 0, 3, 110, 20]);
});

test('an inverse leads back; a matrix that flattens has none', () => {
	const matrix = new Matrix2D(2, 1, 0, 3, 5, 7);
	// The determinant is 2 * 3 - 1 * 0 = 6, so the first entry is 3 / 6 = 0.5.
	expect(matrix.invert()?.toArray()).toEqual(
		[0.5, -1 / 6, -0, 1 / 3, -2.5, -1.5].map((v) => expect.closeTo(v)),
	);
	expect(matrix.then(matrix.invert() as Matrix2D).equals(IDENTITY, 1e-9)).toBe(true);
	// A difference has to be less than the tolerance, so with 0 not even the same matrix is equal.
	expect(matrix.equals(matrix, 0)).toBe(false);
	expect(new Matrix2D(2, 0, 0, 0, 5, 5).invert()).toBeUndefined();
	// NaN is not equal to 0, so a test for a zero determinant alone would miss this one.
	expect(new Matrix2D(Number.NaN, 0, 0, 1, 0, 0).invert()).toBeUndefined();
});

test('what the server sends as numbers is read, or nothing when some are missing', () => {
	expect(Matrix2D.fromArray([1, 2, 3, 4, 5, 6, 7])?.toArray()).toEqual([1, 2, 3, 4, 5, 6]);
	expect(Range2D.fromArray([1, 2, 3, 4, 5])?.toArray()).toEqual([1, 2, 3, 4]);
	expect([Matrix2D.fromArray([1, 2, 3, 4, 5]), Range2D.fromArray([1, 2, 3])]).toEqual([undefined, undefined]);
	expect([Matrix2D.fromArray(undefined), Range2D.fromArray(undefined)]).toEqual([undefined, undefined]);
});

test('a range is the place of the unit square, and the box around what is turned', () => {
	// The unit square is scaled by 20 and 40, then moved by (10, 20), so its corner (1, 1) lands
	// on (30, 60).
	const place = Matrix2D.fromRange(new Range2D(10, 20, 30, 60));
	expect(new Range2D(0, 0, 1, 1).transform(place).toArray()).toEqual([10, 20, 30, 60]);
	const square = new Range2D(0, 0, 10, 10);
	const turned = square.transform(IDENTITY.rotateAround(5, 5, Math.PI / 4));
	// Turned by 45 degrees about its centre, the square is as wide as its diagonal, about 14.14,
	// and the centre stays.
	expect([turned.width, turned.centerY]).toEqual([expect.closeTo(Math.SQRT2 * 10), expect.closeTo(5)]);
	expect(square.clamp({ x: 15, y: -3 })).toEqual(new Point(10, 0));
	// The union is -1, 0, 10, 14; expanding by 1 in x alone moves only the left and right sides.
	expect(
		square
			.union(new Range2D(-1, 2, 3, 14))
			.expand(1, 0)
			.toArray(),
	).toEqual([-2, 0, 11, 14]);
});

// One side without length is enough to be empty, and so is a NaN or a range made from no points.
test.each([
	[new Range2D(0, 0, 5, 5), false],
	[new Range2D(0, 0, 0, 5), true],
	[new Range2D(0, 0, Number.NaN, 5), true],
	[Range2D.fromPoints([]), true],
])('%o is empty: %s', (range, empty) => expect(range.isEmpty()).toBe(empty));

test('directions in space', () => {
	const [right, down] = [new Point3D(1, 0, 0), new Point3D(0, 1, 0)];
	expect(right.cross(down)).toEqual(new Point3D(0, 0, 1));
	expect(right.towards(down, 0.5)).toEqual(new Point3D(0.5, 0.5, 0));
	expect([right.dot(down), new Point3D(2, 3, 6).length()]).toEqual([0, 7]);
});
