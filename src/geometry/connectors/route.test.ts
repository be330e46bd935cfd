/*
 * Checks whole runs as they are drawn, from `route` down to the ties that decide where an end sits
 * and which ways it may leave. Free ends come first, with no node passed; then two boxes, where
 * the cost picks the sides; then the ties by themselves.
 */
import { expect, test } from 'vitest';
import type { ConnectorRouting } from './ConnectorRouting';
import { between, box, joining, placesOf } from './connectors.fixture';
import { route, routeTrack } from './route';
import { Escape, escapeAngleOf, nodeOf, tiePoint } from './ties';

test.each<[name: string, routing: Partial<ConnectorRouting>, run: unknown]>([
	[
		'across and down',
		{},
		[
			{ x: 0, y: 0 },
			{ x: 500, y: 0 },
			{ x: 500, y: 500 },
			{ x: 1000, y: 500 },
		],
	],
	[
		'curved',
		{ kind: 'bezier' },
		[
			{ x: 0, y: 0, aheadX: 750, aheadY: 0 },
			{ x: 1000, y: 500, behindX: 250, behindY: 500 },
		],
	],
	[
		'curved through the middles',
		{ kind: 'bezier', curveFollowsOOXML: true },
		[
			{ x: 0, y: 0, aheadX: 250, aheadY: 0 },
			{ x: 500, y: 250, behindX: 500, behindY: 125, aheadX: 500, aheadY: 375 },
			{ x: 1000, y: 500, behindX: 750, behindY: 500 },
		],
	],
	[
		'straight',
		{ kind: 'one' },
		[
			{ x: 0, y: 0 },
			{ x: 1000, y: 500 },
		],
	],
	[
		'in three lines',
		{ kind: 'three' },
		[
			{ x: 0, y: 0 },
			{ x: 0, y: 0 },
			{ x: 1000, y: 500 },
			{ x: 1000, y: 500 },
		],
	],
	['set from outside', { trackUserDefined: true }, undefined],
	['to no place', { tieAtEnd: { x: Number.NaN, y: 0 } }, []],
])('between free ends: %s', (_name, routing, run) => {
	// A run set from outside gives undefined, but an end at NaN gives an empty path: its cost is
	// NaN, which is never below Infinity, so `best` keeps its empty starting value.
	expect(route({ ...between, ...routing })).toEqual(run);
});

// The plain run enters the second box from the left because a zigzag pays for no corners. Kind
// 'three' costs 4000 by the top as well as by the left, and the top is tried first.
test.each<[routing: Partial<ConnectorRouting>, second: [x: number, y: number], run: string[]]>([
	[{}, [3000, 2000], ['1000 500', '2000 500', '2000 2500', '3000 2500']],
	[{ lineDeltas: [300] }, [3000, 2000], ['1000 500', '2300 500', '2300 2500', '3000 2500']],
	[{ kind: 'three' }, [3000, 2000], ['1000 500', '1283 500', '3500 1717', '3500 2000']],
	[
		{ kind: 'three', lineDeltas: [300, -100] },
		[3000, 2000],
		['1000 500', '1583 500', '3500 1617', '3500 2000'],
	],
	[{}, [3000, 0], ['1000 500', '3000 500']],
])('between the best sides of two objects: %j to %j', (routing, [x, y], run) => {
	expect(placesOf(route({ ...joining, ...routing }, nodeOf(box(1, 0, 0)), nodeOf(box(2, x, y))))).toEqual(
		run,
	);
});

test('of runs that cost the same the first one tried wins', () => {
	// Kind 'one' costs its length whatever the angles are, and `best` replaces a run only by a
	// strictly cheaper one.
	expect(routeTrack({ ...between, kind: 'one' })!.info).toMatchObject({ angle1: 0, angle2: 0 });
});

test('an end holds on to a glue point, a side or a corner, and leaves by the nearest side', () => {
	const object = box(1, 0, 0, {
		x: -100,
		y: -100,
		width: 1200,
		height: 1200,
		gluePoints: [{ id: 7, x: 0.25, y: 0.5, wayOut: 'vertical' }],
		sideGluePoints: [{ x: 0.4, y: 0.1 }],
	});
	const node = nodeOf(object)!;
	expect(tiePoint(node, {}, 7)).toMatchObject({ point: { x: 250, y: 500 }, waysOut: Escape.Vertical });
	expect(tiePoint(node, {}, 8)).toBeUndefined();
	// Side 0 has a point of its own, while side 3 falls back to the middle of the snap rectangle.
	// Corners use the bound rectangle instead, which reaches 100 further out.
	expect(tiePoint(node, { autoVertex: true }, 0)!.point).toMatchObject({ x: 400, y: 100 });
	expect(tiePoint(node, { autoVertex: true }, 3)!.point).toMatchObject({ x: 0, y: 500 });
	expect(tiePoint(node, { autoCorner: true }, 1)!.point).toMatchObject({ x: 1100, y: -100 });
	// (501, 499) is off the middle by less than the tolerance, so all ways stay open. (200, 600)
	// is 200 from the left but 400 from the bottom.
	const ways: [x: number, y: number, number][] = [
		[500, 0, Escape.Top],
		[501, 499, Escape.All],
		[1000, 1000, Escape.Right | Escape.Bottom],
		[200, 600, Escape.Left],
	];
	for (const [x, y, way] of ways) expect(escapeAngleOf(node, { x, y })).toBe(way);
	expect(nodeOf({ id: 2, transform: [1, 0, 0] as never })).toBeUndefined();
});

test('an end whose glue point is gone stays in its place, and the run still keeps off the object', () => {
	// No glue point 9 is found, so the end keeps its stored place with all ways out, yet still
	// carries the rectangles of its box.
	const routing = { ...joining, tieAtStart: { x: 1000, y: 500, point: 9 } };
	expect(placesOf(route(routing, nodeOf(box(1, 0, 0)), nodeOf(box(2, 3000, 0))))).toEqual([
		'1000 500',
		'3000 500',
	]);
});
