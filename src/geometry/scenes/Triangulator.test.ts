/*
 * Judges triangles by what they cover, not by their order or direction, which are left open. Their
 * sizes have to add up to the expected area, and the places given as empty must lie in none of
 * them; the sum alone would miss a filled hole that a gap elsewhere makes up for.
 */
import { expect, test } from 'vitest';
import { triangulate } from './Triangulator';

const square = (x: number, y: number, side: number, isReversed = false) => {
	const corners = [
		{ x, y },
		{ x: x + side, y },
		{ x: x + side, y: y + side },
		{ x, y: y + side },
	];
	return isReversed ? corners.reverse() : corners;
};
const letter = [0, 0, 6, 0, 6, 1, 1, 1, 1, 5, 6, 5, 6, 6, 0, 6];
const c = Array.from({ length: 8 }, (_, at) => ({ x: letter[2 * at], y: letter[2 * at + 1] }));
/**
 * Ten triangles around the middle, with sides 3 and 1 and the angle π/5 between them, make up its
 * area: 10 · 3 · sin(π/5) / 2.
 */
const star = Array.from({ length: 10 }, (_, at) => ({
	x: Math.cos((at * Math.PI) / 5) * (at % 2 ? 1 : 3),
	y: Math.sin((at * Math.PI) / 5) * (at % 2 ? 1 : 3),
}));

test.each<[string, { x: number; y: number }[][], number, { x: number; y: number }[]]>([
	['a triangle', [square(0, 0, 2).slice(1)], 2, []],
	['a shape that bends inwards', [c], 16, [{ x: 3, y: 3 }]],
	['a star', [star], 15 * Math.sin(Math.PI / 5), []],
	['a hole', [square(0, 0, 9), square(3, 3, 3)], 72, [{ x: 4, y: 4.2 }]],
	['a hole that runs the other way', [square(0, 0, 9), square(3, 3, 3, true)], 72, [{ x: 4, y: 4.2 }]],
	[
		'holes side by side, given first',
		[square(1, 1, 2), square(1, 5, 2), square(5, 1, 2, true), square(5, 5, 2), square(0, 0, 9)],
		65,
		[
			{ x: 2, y: 2.1 },
			{ x: 6, y: 6.1 },
		],
	],
	['an island in a hole', [square(0, 0, 9), square(1, 1, 7), square(3, 3, 3)], 41, [{ x: 2, y: 2.1 }]],
	['two areas', [square(0, 0, 2), square(5, 0, 2)], 8, [{ x: 3, y: 1 }]],
	['a polygon without an area before it', [[{ x: 0, y: 0 }], square(0, 0, 2)], 4, []],
	['a line', [[0, 1, 2].map((x) => ({ x, y: x }))], 0, []],
])('%s is covered once, and nothing else is', (_, polygons, area, empty) => {
	// The numbers go on through all polygons, even one without an area: after a single point, the
	// square's corners are 1 to 4.
	const points = polygons.flat();
	const numbers = triangulate(polygons);
	const triangles = Array.from({ length: numbers.length / 3 }, (_, at) =>
		numbers.slice(3 * at, 3 * at + 3).map((number) => points[number]),
	);
	// Twice the area of the triangle, with a sign for its direction.
	const turn = ([a, b, c]: typeof points) => (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
	expect(triangles.reduce((sum, triangle) => sum + Math.abs(turn(triangle)) / 2, 0)).toBeCloseTo(area);
	for (const place of empty) {
		for (const [a, b, c] of triangles) {
			// A place inside has the same sign at all three sides, whichever way the triangle
			// runs.
			const sides = [turn([a, b, place]), turn([b, c, place]), turn([c, a, place])].map(Math.sign);
			expect(new Set(sides).size).toBeGreaterThan(1);
		}
	}
});
