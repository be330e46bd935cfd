/*
 * Checks the rings around sets of rectangles, then how single lines are clipped and thinned. Rings
 * are compared as text, so the corner each starts from and its direction count too.
 */
import { expect, test } from 'vitest';
import { Bounds } from './Bounds';
import { CLineUtil, CPolyUtil } from './outline';
import { Point } from './Point';

/** The outline's rings, as the corners of each without the last, which repeats the first. */
function outline(...rectangles: [x: number, y: number, width: number, height: number][]) {
	const corners = rectangles.map(([x, y, w, h]) => new Bounds([x, y], [x + w, y + h]).getPointArray());
	// Division by 100 comes after the sides are glued, so the limit of 20 applies to the numbers
	// in the table.
	const rings = CPolyUtil.rectanglesToPointSet(corners, (point) => point.divideBy(100)).getSetArray();
	return rings?.map((ring) => {
		const points = ring.getPointArray()?.map((point) => `${point.x},${point.y}`) ?? [];
		expect(points.pop()).toBe(points[0]);
		return points.join(' ');
	});
}

// A gap of 10 closes and one of 20 stays, as only less than 20 is glued. At a touching corner both
// corners cancel out, which leaves a single ring that crosses itself.
test.each([
	['one rectangle', [[0, 0, 100, 100]], ['0,0 0,1 1,1 1,0']],
	[
		'neighbours',
		[
			[0, 0, 100, 100],
			[100, 0, 100, 100],
		],
		['0,0 0,1 2,1 2,0'],
	],
	[
		'a gap too small to see',
		[
			[0, 0, 100, 100],
			[110, 0, 90, 100],
		],
		['0,0 0,1 2,1 2,0'],
	],
	[
		'a gap',
		[
			[200, 0, 100, 100],
			[0, 0, 180, 100],
		],
		['0,0 0,1 1.8,1 1.8,0', '2,0 2,1 3,1 3,0'],
	],
	[
		'a touching corner',
		[
			[0, 0, 100, 100],
			[100, 100, 100, 100],
		],
		['0,0 0,1 2,1 2,2 1,2 1,0'],
	],
	[
		'a hole',
		[
			[0, 0, 300, 100],
			[0, 100, 100, 100],
			[200, 100, 100, 100],
			[0, 200, 300, 100],
		],
		['0,0 0,3 3,3 3,0', '1,1 1,2 2,2 2,1'],
	],
	['nothing', [], []],
] as [string, [number, number, number, number][], string[]][])(
	'the outline of %s',
	(_, rectangles, rings) => {
		expect(outline(...rectangles)).toEqual(rings);
	},
);

// Exact rings are promised only without overlaps. The walk still ends, since it stops at a vertex
// already traced.
test('overlapping rectangles give some outline and an end', () => {
	expect(outline([0, 0, 100, 100], [50, 50, 100, 100], [50, 0, 100, 75])).toBeDefined();
});

test('a segment is cut to the bounds, and an end that stays is the same point', () => {
	const bounds = new Bounds([0, 0], [10, 10]);
	const inside = new Point(5, 5);
	const clip = (a: Point, b: Point) => CLineUtil.clipSegment(a, b, bounds, false, true);
	// The cut is a quarter of the way along, at y 5.25, which is rounded to 5.
	expect(clip(inside, new Point(25, 6))).toEqual([inside, new Point(10, 5)]);
	expect(clip(inside, new Point(25, 6))[0]).toBe(inside);
	expect(clip(new Point(-5, 5), new Point(15, 5))).toEqual([new Point(0, 5), new Point(10, 5)]);
	// Both ends lie left of the bounds, so nothing needs to be cut.
	expect(clip(new Point(-5, 5), new Point(-1, 50))).toEqual([]);
	// Past a corner, with the ends beyond different sides.
	expect(clip(new Point(-5, 2), new Point(2, -5))).toEqual([]);
});

test('simplifying drops points that nobody can tell apart and keeps the ends', () => {
	// 3.2 is dropped for being 0.2 from 3, the last point kept; 4 stays as the end, though it is
	// no more than the tolerance away.
	const line = [0, 0.5, 3, 3.2, 4].map((x) => new Point(x, 0));
	expect(CLineUtil.simplify(line, 1).map((point) => point.x)).toEqual([0, 3, 4]);
});
