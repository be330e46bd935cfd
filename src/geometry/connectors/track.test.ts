/*
 * Runs the router for one fixed pair of angles at a time, so that the form of a run and its exact
 * cost can be checked without the search for the cheapest pair. Each case goes through `run`,
 * which builds the rectangles and turns points into short strings. Right-angled runs come first,
 * then moved lines, then the curves made from such runs.
 */
import { expect, test } from 'vitest';
import { Range2D } from '../Range2D';
import { RouteInfo } from './RouteInfo';
import { track } from './track';

/**
 * These repeat the weights in track.ts and have to change with them. A corner outweighs any length
 * used here, and an intersection weighs as much as 16 corners.
 */
const CORNER = 2 ** 24;
const INTERSECTION = 2 ** 28;
const [RIGHT, UP, LEFT, DOWN] = [0, 9000, 18000, 27000];

type Place = readonly [x: number, y: number];

interface End {
	at: Place;
	/**
	 * The way out of the object, also for the second end: LEFT there means that the run arrives
	 * from the left.
	 */
	angle: number;
	/** The corner of its object, which is 1,000 twips wide and high. */
	box?: Place;
}

/**
 * The default is a new object for each call, which matters because `track` writes the angles and
 * line counts into it.
 */
function run(kind: 'ortho' | 'bezier' | 'one' | 'three', start: End, end: End, info = new RouteInfo()) {
	const sides = [start, end].map(({ at: [x, y], angle, box }) => {
		const bound = box ? new Range2D(box[0], box[1], box[0] + 1000, box[1] + 1000) : new Range2D(x, y, x, y);
		// A boxed end is kept clear by 283 twips, hence places such as 1283 and -283 below. A free
		// end has the same empty rectangle twice.
		return [{ x, y }, angle, bound, box ? bound.expand(283, 283) : bound] as const;
	});
	const { points, quality } = track(kind, ...sides[0], ...sides[1], info);
	const places = points.map(({ x, y, flag }) => {
		const place = [x, y].map((value) => +value.toFixed(2) + 0).join(' ');
		return flag === 'normal' ? place : `${flag} ${place}`;
	});
	return { places, quality, info };
}

const free = (x: number, y: number, angle: number): End => ({ at: [x, y], angle });
const a = (x: number, y: number, angle: number): End => ({ at: [x, y], angle, box: [0, 0] });

// Corners count all points, ends included, so an elbow pays for 3. The first zigzag pays for none
// and gets 6 off its length of 1500; the upright one gets 2 for its proportions and 1 for its
// direction. The snake's extra intersection comes from its first line, which has no length and so
// reads as angle 0 instead of LEFT. In the tight case each end lies in both widened rectangles,
// which gives two intersections, and the lack of room adds the third.
test.each<[name: string, start: End, end: End, places: string[], cost: number]>([
	['a zigzag', free(0, 0, RIGHT), free(1000, 500, LEFT), ['0 0', '500 0', '500 500', '1000 500'], 1494],
	[
		'an upright zigzag',
		free(0, 0, DOWN),
		free(1000, 500, UP),
		['0 0', '0 250', '1000 250', '1000 500'],
		1497,
	],
	['an elbow', free(0, 0, RIGHT), free(1000, 500, UP), ['0 0', '1000 0', '1000 500'], 1500 + 3 * CORNER],
	[
		'a snake',
		free(0, 0, LEFT),
		free(1000, 500, RIGHT),
		['0 0', '0 0', '0 250', '1000 250', '1000 500', '1000 500'],
		1500 + 6 * CORNER + INTERSECTION,
	],
	[
		'an elbow between objects',
		a(1000, 500, RIGHT),
		{ at: [3500, 2000], angle: UP, box: [3000, 2000] },
		['1000 500', '3500 500', '3500 2000'],
		4000 + 3 * CORNER,
	],
	[
		'a hook',
		a(500, 0, UP),
		{ at: [3500, 2000], angle: UP, box: [3000, 2000] },
		['500 0', '500 -283', '3500 -283', '3500 2000'],
		283 + 3000 + 2283 + 4 * CORNER,
	],
	[
		'a line through too little room',
		a(1000, 500, RIGHT),
		{ at: [1200, 500], angle: LEFT, box: [1200, 0] },
		['1000 500', '1200 500'],
		200 + 3 * INTERSECTION,
	],
	[
		'a loop around both',
		a(1000, 500, RIGHT),
		{ at: [-2200, 700], angle: LEFT, box: [-2200, 200] },
		['1000 500', '1283 500', '1283 -283', '-2483 -283', '-2483 700', '-2200 700'],
		283 + 783 + 3766 + 983 + 283 + 6 * CORNER,
	],
	[
		'five points',
		a(1000, 500, RIGHT),
		{ at: [3500, -2000], angle: UP, box: [3000, -2000] },
		['1000 500', '2000 500', '2000 -2283', '3500 -2283', '3500 -2000'],
		1000 + 2783 + 1500 + 283 + 5 * CORNER,
	],
])('%s', (_name, start, end, places, cost) => {
	const found = run('ortho', start, end);
	expect(found.places).toEqual(places);
	expect(found.quality).toBe(cost);
	// The other way round it is the same run.
	const back = run('ortho', end, start);
	expect([back.places, back.quality]).toEqual([places.toReversed(), cost]);
});

test('objects close to each other share the room between them', () => {
	const { places } = run('ortho', a(1000, 500, RIGHT), { at: [1200, 700], angle: LEFT, box: [1200, 0] });
	// The widened rectangles overlap, so the upright line goes halfway across the gap from 1000 to
	// 1200.
	expect(places).toEqual(['1000 500', '1100 500', '1100 700', '1200 700']);
});

test('lines move by their offsets, at no cost', () => {
	const ends = [a(1000, 500, RIGHT), { at: [-2200, 700], angle: LEFT, box: [-2200, 200] } as End] as const;
	const plain = run('ortho', ...ends);
	expect(plain.info).toMatchObject({ obj1Lines: 2, obj2Lines: 2, middleLineAt: 2 });
	// An upright line takes only the x of its offset and a level one only the y: 1283 becomes
	// 1383, -283 becomes -83 and -2483 becomes -2183. The tied ends stay where they are.
	const moved = Object.assign(new RouteInfo(), {
		obj1Line2: { x: 100, y: 0 },
		middleLine: { x: 0, y: 200 },
		obj2Line2: { x: 300, y: 0 },
	});
	const { places, quality } = run('ortho', ...ends, moved);
	expect(places).toEqual(['1000 500', '1383 500', '1383 -83', '-2183 -83', '-2183 700', '-2200 700']);
	// The cost is taken before the lines move, so an offset cannot make another pair of angles
	// win.
	expect(quality).toBe(plain.quality);
});

test.each<[points: number, start: End, end: End, places: string[]]>([
	[
		3,
		a(1000, 500, RIGHT),
		{ at: [3500, 2000], angle: UP, box: [3000, 2000] },
		['1000 500', 'control 2666.67 500', 'control 3500 1000', '3500 2000'],
	],
	[
		5,
		a(1000, 500, RIGHT),
		{ at: [3500, -2000], angle: UP, box: [3000, -2000] },
		[
			'1000 500',
			'control 2500 500',
			'control 2250 -891.5',
			'symmetric 2500 -1622.63',
			'control 2750 -2353.75',
			'control 3500 -2424.5',
			'3500 -2000',
		],
	],
	[
		6,
		a(1000, 500, RIGHT),
		{ at: [-2200, 700], angle: LEFT, box: [-2200, 200] },
		[
			'1000 500',
			'control 1424.5 500',
			'control 1283 -283',
			'symmetric -600 -283',
			'control -2483 -283',
			'control -2624.5 700',
			'-2200 700',
		],
	],
])('a curve along %d points', (_points, start, end, places) => {
	// The first number of each case counts the points of the right-angled run beneath the curve.
	// With 3, the controls lie two thirds of the way to the corner, as in 1000 + 2500 * 2 / 3 =
	// 2666.67. With 6, the symmetric point halves the middle line: (1283 - 2483) / 2 = -600.
	expect(run('bezier', start, end).places).toEqual(places);
});
