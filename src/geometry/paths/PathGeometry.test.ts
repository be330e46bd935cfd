/*
 * Checks the geometry of paths on two small shared polygons, a closed arch with one curved and one
 * straight edge and an open line, whose results can be worked out by hand.
 */
import { expect, test } from 'vitest';
import {
	edgeOf,
	inStepsOfFortyFiveDegrees,
	isClosed,
	nearestOnEdge,
	nextOf,
	type PathPolygon,
	rangeOf,
} from './PathGeometry';

/** An arch above a line. */
const arch: PathPolygon = {
	closed: true,
	points: [
		{ x: 0, y: 0, aheadX: 0, aheadY: -400.4 },
		{ x: 900, y: 0, behindX: 900, behindY: -400.4 },
	],
};
const line: PathPolygon = {
	points: [
		{ x: 10, y: 20 },
		{ x: 110, y: 20 },
	],
};

test('a path is closed when all of it is', () => {
	expect([[arch], [arch, line], [], undefined].map(isClosed)).toEqual([true, false, false, false]);
	expect([nextOf(arch, 1), nextOf(line, 0), nextOf(line, 1)]).toEqual([0, 1, undefined]);
});

// At its middle the curve reaches three quarters of the height of its control points: 0.75 *
// -400.4 = -300.3.
test('its box follows its curves, and not their control points', () => {
	const { minX, minY, maxX, maxY } = rangeOf([arch, line]);
	expect([minX, maxX, maxY]).toEqual([0, 900, 20]);
	expect(minY).toBeCloseTo(-300.3);
});

test('the nearest place on an edge', () => {
	const [from, to] = line.points;
	expect(nearestOnEdge(edgeOf(from, to), { x: 35, y: 50 })).toEqual({
		x: 35,
		y: 20,
		share: 0.25,
		distance: 30,
	});
	// Unbounded, the share would be 1.3. It is held at 1, so the distance runs to the end point:
	// 30 across and 40 down give 50.
	expect(nearestOnEdge(edgeOf(from, to), { x: 140, y: 60 })).toMatchObject({
		x: 110,
		share: 1,
		distance: 50,
	});
	const top = nearestOnEdge(edgeOf(arch.points[0], arch.points[1]), { x: 450, y: -1000 });
	expect(top.x).toBeCloseTo(450);
	expect(top.distance).toBeCloseTo(699.7);
});

test('lines in steps of 45 degrees stay near the pointer', () => {
	// The way (100, 80) is nearest to 45 degrees, and its projection onto that direction is 90 on
	// each axis.
	const { x, y } = inStepsOfFortyFiveDegrees({ x: 100, y: 100 }, { x: 200, y: 180 });
	expect([x, y]).toEqual([expect.closeTo(190), expect.closeTo(190)]);
	expect(inStepsOfFortyFiveDegrees({ x: 100, y: 100 }, { x: 50, y: 110 })).toMatchObject({ x: 50 });
});
