import { expect, test } from 'vitest';
import { Matrix3D } from '../Matrix3D';
import { Point } from '../Point';
import { Point3D } from '../Point3D';
import { Polygon2D, Polygon3D, PolyPolygon2D, PolyPolygon3D } from './polygons';

const square = Polygon2D.fromFlat([0, 0, 1, 0, 1, 1, 0, 1]);
const squareInSpace = Polygon3D.fromFlat([0, 0, 0, 1, 0, 0, 1, 1, 0, 0, 1, 0]);

test('flat lists are read up to their last whole point, and closed unless they say otherwise', () => {
	expect(Polygon2D.fromFlat([0, 0, 10, 0, 10])).toEqual(
		new Polygon2D([new Point(0, 0), new Point(10, 0)], true),
	);
	expect(Polygon3D.fromFlat([1, 2, 3, 4, 5], false)).toEqual(new Polygon3D([new Point3D(1, 2, 3)], false));
});

test('a path closes only what has an area', () => {
	const steps: string[] = [];
	const path = {
		moveTo: (x: number, y: number) => steps.push(`M${x} ${y}`),
		lineTo: (x: number, y: number) => steps.push(`L${x} ${y}`),
		closePath: () => steps.push('Z'),
	};
	new PolyPolygon2D([Polygon2D.fromFlat([0, 0, 9, 0]), Polygon2D.fromFlat([1, 1, 2, 1, 2, 2])]).addTo(path);
	expect(steps.join('')).toBe('M0 0L9 0M1 1L2 1L2 2Z');
});

test('a hole is outside, and an open polygon holds what it would hold closed', () => {
	const hole = Polygon2D.fromFlat([0.4, 0.4, 0.6, 0.4, 0.6, 0.6, 0.4, 0.6], false);
	const area = new PolyPolygon2D([square, hole]);
	expect([area.isInside(0.5, 0.5), area.isInside(0.2, 0.5), hole.isInside(0.41, 0.5)]).toEqual([
		false,
		true,
		true,
	]);
});

test('corners grow along their bisectors; a point on both of its neighbours stays', () => {
	const [{ x, y }] = square.grownInNormalDirection(2).points;
	expect([x, y]).toEqual([expect.closeTo(-Math.SQRT2), expect.closeTo(-Math.SQRT2)]);
	expect(square.grownInNormalDirection(0)).toBe(square);
	const still = Polygon2D.fromFlat([3, 4, 3, 4]);
	expect(still.grownInNormalDirection(5)).toEqual(still);
});

test('areas scale about their middle, and turn into each other', () => {
	const area = new PolyPolygon2D([square]);
	expect(area.scaledOnTheCenter(3).range().toArray()).toEqual([-1, -1, 2, 2]);
	expect(area.interpolated(area.scaledOnTheCenter(3), 0.5).range().toArray()).toEqual([-0.5, -0.5, 1.5, 1.5]);
	const empty = new PolyPolygon2D([]);
	expect(empty.scaledOnTheCenter(2)).toEqual(empty);
	expect(empty.range().toArray()).toEqual([Infinity, Infinity, -Infinity, -Infinity]);
});

test('a normal stands on the side from which the points run counter-clockwise, twice the area long', () => {
	expect(squareInSpace.normal()).toEqual(new Point3D(0, 0, 2));
	expect(squareInSpace.reversed().normal()).toEqual(new Point3D(0, 0, -2));
	const flat = [[], [1, 2, 3], [0, 0, 0, 1, 1, 1, 3, 3, 3]].map((values) =>
		Polygon3D.fromFlat(values).isFlat(),
	);
	expect([...flat, squareInSpace.isFlat()]).toEqual([true, true, true, false]);
	expect(Polygon3D.fromFlat([0, 0, 0, 3, 0, 0, 3, 4, 0], false).longestEdge()).toBe(5);
});

test('an area laid into space comes back without its depth', () => {
	const hole = Polygon2D.fromFlat([0.4, 0.4, 0.6, 0.4, 0.6, 0.6], false);
	const area = new PolyPolygon2D([square, hole]);
	const laid = area.inSpace(Matrix3D.translation(0, 0, 7));
	expect(laid.polygons[0].points[2]).toEqual(new Point3D(1, 1, 7));
	expect(laid.flattened()).toEqual(area);
	expect(laid.reversed()).toEqual(new PolyPolygon3D(laid.polygons.map((polygon) => polygon.reversed())));
	expect(
		[0.9, 1].map((tolerance) => laid.equals(area.inSpace(Matrix3D.translation(0, 0, 8)), tolerance)),
	).toEqual([false, true]);
});

test('dashes are open lines; in space a fine pattern is stretched sooner', () => {
	const dashes: unknown[] = [];
	const gaps: unknown[] = [];
	Polygon2D.fromFlat([0, 0, 3, 0], false).applyLineDashing(
		[1, 1],
		0,
		(dash) => dashes.push(dash),
		(gap) => gaps.push(gap),
	);
	const piece = (from: number, to: number) => Polygon2D.fromFlat([from, 0, to, 0], false);
	expect([dashes, gaps]).toEqual([[piece(0, 1), piece(2, 3)], [piece(1, 2)]]);

	let count = 0;
	const take = () => count++;
	Polygon3D.fromFlat([0, 0, 0, 40_000, 0, 0], false).applyLineDashing([1, 1], 2, take);
	expect(count).toBe(6554);
	count = 0;
	Polygon2D.fromFlat([0, 0, 40_000, 0], false).applyLineDashing([1, 1], 2, take);
	expect(count).toBe(20_000);
});
