/*
 * Checks the polygons on small shapes whose results can be worked out by hand. Squares stand for
 * areas with holes, a recording object takes the place of a canvas path, and a line along the z
 * axis makes the positions of dashes readable as depths. Each test builds its own shapes, so their
 * order doesn't matter.
 */
import { expect, test } from 'vitest';
import { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';
import { Polygon2D } from './Polygon2D';
import { Polygon3D } from './Polygon3D';
import { PolyPolygon2D } from './polyPolygons';

/**
 * Runs clockwise on a screen whose y axis points down, so a positive width makes it grow.
 */
const square = (from: number, to: number) => Polygon2D.fromFlat([from, from, to, from, to, to, from, to]);

test('polygons grow at their corners, and those inside others are holes', () => {
	// The corner at 0, 0 moves by √2 along the diagonal, which is 1 on each axis.
	const [corner] = square(0, 1).grownInNormalDirection(Math.SQRT2).points;
	expect([corner.x, corner.y]).toEqual([expect.closeTo(-1), expect.closeTo(-1)]);
	// Edges without a length give no direction to move in, so the points must stay rather than
	// become NaN.
	const there = Polygon2D.fromFlat([5, 5, 5, 5, 5, 5]);
	expect(there.grownInNormalDirection(3)).toEqual(there);

	const area = new PolyPolygon2D([square(0, 10), square(4, 6)]);
	expect([area.isInside(1, 1), area.isInside(5, 5)]).toEqual([true, false]);
	expect(area.scaledOnTheCenter(2).range()).toMatchObject({ minX: -5, maxY: 15 });
	expect(new PolyPolygon2D([]).scaledOnTheCenter(2).polygons).toEqual([]);
	const inSpace = area.inSpace(Matrix3D.translation(0, 0, 7));
	expect(inSpace.polygons[1].points[0]).toEqual(new Point3D(4, 4, 7));
	expect(inSpace.flattened()).toEqual(area);
	expect(inSpace.reversed().reversed().equals(inSpace, 0)).toBe(true);
});

test('only what encloses an area is closed on a canvas', () => {
	const calls: string[] = [];
	const path = {
		moveTo: (x: number, y: number) => calls.push(`M${x} ${y}`),
		lineTo: (x: number, y: number) => calls.push(`L${x} ${y}`),
		closePath: () => calls.push('Z'),
	} as unknown as CanvasPath;
	// The fifth value has no partner and is dropped; the two points left make a line, which gets
	// no `Z`.
	Polygon2D.fromFlat([0, 0, 9, 0, 5]).addTo(path);
	Polygon2D.fromFlat([0, 0, 9, 0, 5, 5]).addTo(path);
	expect(calls.join('')).toBe('M0 0L9 0M0 0L9 0L5 5Z');
});

test('faces know where they look, and whether they have an area', () => {
	const face = Polygon3D.fromFlat([0, 0, 0, 1, 0, 0, 1, 1, 0, 0, 1, 0]);
	// Twice the area of 1, pointing to where the points are seen running counter-clockwise.
	expect(face.normal()).toEqual(new Point3D(0, 0, 2));
	expect(face.isFlat()).toBe(false);
	// No point, one point, and three on a line: the normal and the limit can both be 0, so the
	// comparison must include equality.
	for (const flat of [[], [1, 2, 3], [0, 0, 0, 1, 1, 1, 3, 3, 3]]) {
		expect(Polygon3D.fromFlat(flat).isFlat()).toBe(true);
	}
	// The drawn edges measure 3 and 4; the 5 is the closing one.
	expect(Polygon3D.fromFlat([0, 0, 0, 3, 0, 0, 3, 4, 0], false).longestEdge()).toBe(5);
});

test('dashes are open lines, and no more than can be drawn', () => {
	const line = Polygon3D.fromFlat([0, 0, 0, 0, 0, 10], false);
	const dashes: Polygon3D[] = [];
	line.applyLineDashing([3, 2], 0, (dash) => dashes.push(dash));
	expect(dashes.map(({ points, closed }) => [points[0].z, points[1].z, closed])).toEqual([
		[0, 3, false],
		[5, 8, false],
	]);
	let count = 0;
	// Unstretched, this would be 1,000,000 pieces. The limit of 13107 covers dashes and gaps, so
	// about half of it are dashes.
	line.applyLineDashing([1e-5, 1e-5], 0, () => count++);
	expect(count).toBeGreaterThan(6000);
	expect(count).toBeLessThan(7000);
	const gaps: Polygon2D[] = [];
	square(0, 1).applyLineDashing(
		[1, 1],
		0,
		() => {},
		(gap) => gaps.push(gap),
	);
	// Dashes take the first and third edges, gaps the second and the closing one.
	expect(gaps.map(({ points: [start] }) => [start.x, start.y])).toEqual([
		[1, 0],
		[0, 1],
	]);
});
