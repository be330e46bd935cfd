/*
 * Works out runs during each kind of drag and compares them point by point with runs that can be
 * checked by hand. The first three tests share one page, on which a tied and a free connector lie;
 * they vary these by copies, since a change to the page would reach the tests after it. The last
 * two go through the kinds of run and the numbering of handles.
 */
import { expect, test } from 'vitest';
import { Matrix2D } from '../Matrix2D';
import type { XY } from '../XY';
import type { ConnectorRouting } from './ConnectorRouting';
import { between, box, joining, page, placesOf } from './connectors.fixture';
import {
	lineHandle,
	lineOfTheHandle,
	placesOfLines,
	routeWithAGluePoint,
	routeWithALineMoved,
	routeWithAnEnd,
	routeWithMoved,
	routingWithALineMoved,
	tiedTo,
} from './moving';
import { LineCode, RouteInfo } from './RouteInfo';
import { nodeOf } from './ties';

/**
 * The boxes face each other across a gap from x = 1000 to x = 3000, with the middles of their
 * sides at y = 500.
 */
const connector = { id: 3, routing: joining, tiedToAtStart: 1, tiedToAtEnd: 2 };
const free = { id: 4, routing: between };
const data = page(box(1, 0, 0), box(2, 3000, 0), connector, free);
const down = new Matrix2D(1, 0, 0, 1, 0, 2000);

test('a connector follows the objects that it holds on to', () => {
	expect(tiedTo(data, [1, 2])).toEqual([3]);
	expect(tiedTo(data, [4])).toEqual([]);
	// The upright line stands midway between the kept distances: (1283 + 2717) / 2 = 2000.
	const run = ['1000 500', '2000 500', '2000 2500', '3000 2500'];
	expect(placesOf(routeWithMoved(data, connector, new Set([2]), down))).toEqual(run);
	// Moving clears `trackUserDefined` in a copy, so the run is the same as without it, and is
	// laid out even where no matrix is given.
	const kept = { ...connector, routing: { ...joining, trackUserDefined: true } };
	expect(placesOf(routeWithMoved(data, kept, new Set([2]), down))).toEqual(run);
	expect(placesOf(routeWithMoved(data, kept, new Set()))).toEqual(['1000 500', '3000 500']);
	// Its own id is among the moved ones, so its free ends go through the matrix.
	expect(placesOf(routeWithMoved(data, free, new Set([4]), down))).toEqual([
		'0 2000',
		'500 2000',
		'500 2500',
		'1000 2500',
	]);
	expect(routeWithMoved(data, box(1, 0, 0), new Set([1]), down)).toBeUndefined();
});

test('an end or a glue point is dragged', () => {
	expect(placesOf(routeWithAnEnd(data, connector, false, { x: 3000, y: 500 }, undefined))).toEqual([
		'1000 500',
		'3000 500',
	]);
	const glued = page(
		box(1, 0, 0, { gluePoints: [{ id: 5, x: 1, y: 0.5, wayOut: 'right' }] }),
		box(2, 3000, 0),
	);
	const toGlue = { ...connector, routing: { ...joining, tieAtStart: { point: 5 } } };
	// The 0 is the place in the list of glue points, not the id 5. Place 1 holds nothing, so below
	// the run still leaves at 0.5 · 1000.
	expect(placesOf(routeWithAGluePoint(glued, toGlue, 1, 0, { x: 1, y: 0.4 }))![0]).toBe('1000 400');
	expect(placesOf(routeWithAGluePoint(glued, toGlue, 1, 1, { x: 1, y: 0.4 }))![0]).toBe('1000 500');
});

test('a handle moves its line across itself', () => {
	expect(lineHandle(data, free, 2)).toEqual({ movesAcross: true, delta: 0 });
	expect(lineHandle(data, free, 3)).toBeUndefined();
	// Only the drag along x counts for an upright line: 500 + 100 = 600, and the 40 is dropped.
	expect(placesOf(routeWithALineMoved(data, free, 2, { x: 100, y: 40 }))).toEqual([
		'0 0',
		'600 0',
		'600 500',
		'1000 500',
	]);
	// Control points lie at one and a half times the outer lines: 1.5 · 600 = 900, and 1000 − 1.5
	// · 400 = 400.
	const curve = { id: 5, routing: { ...between, kind: 'bezier' as const } };
	expect(routeWithALineMoved(data, curve, 2, { x: 100, y: 40 })).toEqual([
		{ x: 0, y: 0, aheadX: 900, aheadY: 0 },
		{ x: 1000, y: 500, behindX: 400, behindY: 500 },
	]);
	// Dragging a line, unlike moving an object, leaves `trackUserDefined` set.
	const kept = { id: 6, routing: { ...between, trackUserDefined: true } };
	expect(routeWithALineMoved(data, kept, 2, { x: 100, y: 40 })).toBeUndefined();
});

test.each<[ConnectorRouting['kind'], places: (XY & { point: number })[]]>([
	['ortho', [{ point: 2, x: 2000, y: 1500 }]],
	['bezier', [{ point: 2, x: 2000, y: 1500 }]],
	[
		'three',
		[
			{ point: 2, x: 1283, y: 500 },
			{ point: 3, x: 3500, y: 1717 },
		],
	],
	['one', []],
])('the lines of a connector of the kind "%s" have handles, and go along with them', (kind, places) => {
	const nodes = [nodeOf(box(1, 0, 0)), nodeOf(box(2, 3000, 2000))];
	const routing: ConnectorRouting = { ...joining, kind };
	expect(placesOfLines(routing, ...nodes)).toEqual(places);
	const data = page(box(1, 0, 0), box(2, 3000, 2000));
	const connector = { id: 3, routing, tiedToAtStart: 1, tiedToAtEnd: 2 };
	for (const { point, x, y } of places) {
		// The drag goes both ways, but each handle may follow only its own axis: for "three", 1283
		// becomes 1383 and 1717 becomes 1817.
		const moved = routingWithALineMoved(data, connector, point, { x: 100, y: 100 })!;
		const { movesAcross } = lineHandle(data, connector, point)!;
		const there = movesAcross ? { x: x + 100, y } : { x, y: y + 100 };
		expect(placesOfLines(moved, ...nodes)).toContainEqual({ point, ...there });
	}
});

const { Obj1Line2, Obj1Line3, Obj2Line2, Obj2Line3, MiddleLine } = LineCode;
// Expected lines begin at handle 2. An object with one line has no handle, so the second row
// starts with the other object's; with four lines, the third handle repeats `Obj1Line3`.
test.each<
	[obj1Lines: number, obj2Lines: number, middleLineAt: number | undefined, lines: (LineCode | undefined)[]]
>([
	[2, 2, 2, [Obj1Line2, Obj2Line2, MiddleLine, undefined]],
	[1, 2, 1, [Obj2Line2, MiddleLine, undefined]],
	[3, 3, undefined, [Obj1Line2, Obj1Line3, Obj2Line2, Obj2Line3, undefined]],
	[4, 4, undefined, [Obj1Line2, Obj1Line3, Obj1Line3, Obj2Line2]],
])('handles of %d and %d lines with the middle one at %s', (obj1Lines, obj2Lines, middleLineAt, lines) => {
	const info = Object.assign(new RouteInfo(), { obj1Lines, obj2Lines, middleLineAt });
	expect(lines.map((_line, i) => lineOfTheHandle(info, i + 2))).toEqual(lines);
	expect(lineOfTheHandle(info, 1)).toBeUndefined();
});
