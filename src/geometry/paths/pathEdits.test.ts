/*
 * Follows edits of paths from the call to their outcome. Functions such as `moveOf` and
 * `removalOf` only give a list of changes, so the tests hand it to `changedPath` and look at the
 * path that comes out; others, such as `splitAt` and `simplified`, give whole polygons at once.
 * The sample polygons are shared between the tests, so an edit has to leave its input untouched.
 */
import { describe, expect, test } from 'vitest';
import { Matrix2D } from '../Matrix2D';
import { edgeOf, mapped, type PathPoint, type PathPolygon, rangeOf } from './PathGeometry';
import { CORNER, changedPath, SMOOTH, SYMMETRIC, squareAround } from './pathChanges';
import * as edits from './pathEdits';

const points = (...places: number[][]): PathPoint[] => places.map(([x, y]) => ({ x, y }));
const square: PathPolygon = { closed: true, points: points([0, 0], [600, 0], [600, 600], [0, 600]) };
const zigzag: PathPolygon = { points: points([0, 0], [300, 300], [600, 0], [900, 300]) };
/** Two arches that go on into each other. */
const wave: PathPolygon = {
	points: [
		{ x: 0, y: 0, aheadX: 0, aheadY: -300 },
		{ x: 600, y: 0, behindX: 600, behindY: -300, aheadX: 600, aheadY: 150 },
		{ x: 1200, y: 0, behindX: 1200, behindY: 150 },
	],
};
const at = (point: number, polygon = 0) => ({ polygon, point });
/**
 * Looks at the first polygon only, and leaves out weights and continuity.
 */
const places = ([polygon]: PathPolygon[]) => polygon.points.map(({ x, y }) => [x, y]);

test('a moved point takes its weights along, and others keep their places', () => {
	const [{ points: moved }] = changedPath([wave], edits.moveOf([wave], at(1), { x: 650, y: 100 }));
	expect(moved[1]).toEqual({ x: 650, y: 100, behindX: 650, behindY: -200, aheadX: 650, aheadY: 250 });
	expect([moved[0], moved[2]]).toEqual([wave.points[0], wave.points[2]]);
});

describe('the opposite weight', () => {
	// Pulls the weight behind the middle point to 200 left of it and gives where the weight ahead
	// ends up. A smooth point keeps that weight's own length, 600 + 150 = 750, while a symmetric
	// one takes over the pulled length, 600 + 200 = 800.
	const pulled = (continuity: unknown) => {
		const path = [{ points: wave.points.with(1, { ...wave.points[1], continuity }) }];
		const { aheadX, aheadY } = changedPath(
			path,
			edits.moveOfAWeight(path, at(1), 'behind', { x: 400, y: 0 }),
		)[0].points[1];
		return [Math.round(aheadX!), Math.round(aheadY!)];
	};
	test.each([
		['stays at a corner', CORNER, [600, 150]],
		['turns with it where the curve goes on', SMOOTH, [750, 0]],
		['mirrors it', SYMMETRIC, [800, 0]],
		['turns with it where nothing is said, and the curve looks so', undefined, [750, 0]],
	])('%s', (_does, continuity, place) => expect(pulled(continuity)).toEqual(place));
});

// The weights start at a right angle, 300 and 150 long. Symmetric ones both get the mean length,
// 225, on opposite sides of the point, so their coordinates add up to twice the point's: 1200 and
// 0.
test('how a curve goes on through a point is chosen, and shows', () => {
	const bent = [{ points: wave.points.with(1, { ...wave.points[1], aheadX: 750, aheadY: 0 }) }];
	const chosen = (continuity: 0 | 1 | 2) =>
		changedPath(bent, edits.continuing(bent, at(1), continuity))[0].points[1];
	expect(chosen(CORNER)).toEqual({ ...bent[0].points[1], continuity: CORNER });
	const { behindX, behindY, aheadX, aheadY, continuity } = chosen(SYMMETRIC);
	expect([behindX! + aheadX!, behindY! + aheadY!, continuity]).toEqual([
		expect.closeTo(1200),
		expect.closeTo(0),
		SYMMETRIC,
	]);
	// Without any weight there is nothing to line up, so no change comes out.
	expect(edits.continuing([zigzag], at(1), SMOOTH)).toEqual([]);
});

test('a new point on a curve leaves its run as it is', () => {
	// The top of the first arch is at y = -225, so the pointer is 35 away and within reach. The
	// point is put on the curve itself, not at the pointer.
	const addition = edits.additionAt([wave], { x: 300, y: -260 }, 60)!;
	expect(addition.point).toBe(1);
	const changed = changedPath([wave], [addition]);
	const [, made, next] = changed[0].points;
	expect(rangeOf(changed).minY).toBeCloseTo(rangeOf([wave]).minY);
	// The new point halves the edge, so the middle of its second half is the old curve at 0.75,
	// where x is 506.25.
	expect(edgeOf(made, next).interpolatePoint(0.5).x).toBeCloseTo(506, 0);
	expect(edits.additionAt([wave], { x: 300, y: -400 }, 60)).toBeUndefined();
	// Behind the last point of a closed polygon comes the first.
	expect(places(changedPath([square], [edits.additionAt([square], { x: 3, y: 400 }, 10)!]))[4]).toEqual([
		0, 400,
	]);
});

test('of what would be flat, nothing is left', () => {
	const without = (path: PathPolygon[], point: number, polygon = 0) =>
		changedPath(path, edits.removalOf(path, at(point, polygon)));
	expect(places(without([square], 1))).toEqual([
		[0, 0],
		[600, 600],
		[0, 600],
	]);
	const triangle = { closed: true, points: square.points.slice(1) };
	// Two points would be left of a closed polygon without curves, so the removal takes all its
	// points, the last first to keep the remaining indices valid.
	expect(without([triangle], 0)).toEqual([]);
	expect(without([square, triangle], 2, 1)).toEqual([square]);
	expect(without([{ points: zigzag.points.slice(2) }], 0)).toEqual([]);
});

test('an edge is bent and straight again', () => {
	const bent = changedPath([zigzag], edits.curving([zigzag], at(0), true));
	expect(edits.factsAt(bent, at(0))).toMatchObject({ curved: true, weightIn: false, weightOut: true });
	expect(edits.factsAt(bent, at(3))).toMatchObject({ hasAnEdgeOut: false, canBeSplit: false });
	expect(places(changedPath(bent, edits.curving(bent, at(0), false)))).toEqual(places([zigzag]));
	// The bend still runs along the straight line, so simplifying takes its weights away. Those of
	// the wave lie 150 and 300 off their lines, far beyond the tolerance of 10.
	expect(edits.simplified(bent, false, 10)[0].points[0].aheadX).toBeUndefined();
	expect(edits.simplified([wave], true, 10)).toEqual([wave]);
});

test('a path is opened and closed, and split at a point', () => {
	expect(edits.closedOrOpened(edits.closedOrOpened([square]))).toEqual([square]);
	// The point at which a closed polygon opens stands at both ends, which makes five points of
	// four. Closing it again merges the two.
	const opened = edits.splitAt([square], at(1))!;
	expect(places(opened)).toEqual([
		[600, 0],
		[600, 600],
		[0, 600],
		[0, 0],
		[600, 0],
	]);
	expect(places(edits.closedOrOpened(opened))).toHaveLength(4);
	expect(edits.splitAt([zigzag], at(1))!.map(({ points }) => points.length)).toEqual([2, 3]);
	// Only a path of a single polygon can be split.
	expect(edits.splitAt([square, zigzag], at(1))).toBeUndefined();
	const line = { points: zigzag.points.slice(2) };
	expect([[line], [line, zigzag], [square]].map(edits.canBeClosedOrOpened)).toEqual([false, true, true]);
});

test('points on a line go, but not those of a long bend', () => {
	const dotted = {
		closed: true,
		points: points([300, 0], [600, 0], [600, 300], [600, 600], [0, 600], [0, 0]),
	};
	expect(places(edits.simplified([dotted], true, 5))).toEqual([
		[600, 0],
		[600, 600],
		[0, 600],
		[0, 0],
	]);
	// Each point is at most half a unit off the line between its neighbours, so a check against
	// those alone would let the whole bend go. The lower bound below guards against that.
	const bend = { points: Array.from({ length: 41 }, (_, x) => ({ x: x * 50, y: (x * x) / 2 })) };
	const [{ points: kept }] = edits.simplified([bend], true, 5);
	expect(kept.length).toBeGreaterThan(6);
	expect(kept.length).toBeLessThan(20);
});

test('a polygon is found by its line, the first of those that are equally near', () => {
	const path = [square, { points: points([600, 600], [1200, 600]) }];
	const found = (x: number, y: number) => edits.nearestEdge(path, { x, y }, 75)?.polygon;
	// The last place is a corner of both polygons at distance 0, and a later edge wins only when
	// it is strictly nearer.
	expect([found(300, 70), found(300, 80), found(900, 530), found(600, 600)]).toEqual([0, undefined, 1, 0]);
});

test('the square of an object stays turned as it was, however its path changes', () => {
	const turned = Matrix2D.fromRange(rangeOf([square])).rotateAround(300, 300, 0.5);
	const path = [mapped(square, Matrix2D.IDENTITY.rotateAround(300, 300, 0.5))];
	expect(squareAround(path, turned).equals(turned, 0.001)).toBe(true);
	// A square without an area has no turn to keep, so the upright box of the path is taken, with
	// its height of 0 raised to 1.
	const line = [{ points: points([0, 50], [500, 50]) }];
	expect(squareAround(line, new Matrix2D(0, 0, 0, 0, 0, 0)).toArray()).toEqual([500, 0, 0, 1, 0, 50]);
});

test('a point is found again after others have changed the path', () => {
	// A point is looked up by its coordinates first. If none match, its old index counts only
	// while the polygon has as many points as before: a moved point is found, a removed one isn't.
	const after = (path: PathPolygon[], point: number) => edits.placeAfter([square], path, at(point))?.point;
	const changed = changedPath([square], [{ ...at(1), does: 'remove' }]);
	expect([0, 1, 2, 3].map((point) => after(changed, point))).toEqual([0, undefined, 1, 2]);
	const moved = changedPath([square], edits.moveOf([square], at(1), { x: 900, y: 900 }));
	expect([1, 2].map((point) => after(moved, point))).toEqual([1, 2]);
});
