/*
 * Checks what a point on the page hits in a 3D scene, and how the outlines of its objects are kept
 * and moved. The fixture's scene is 4 units wide and high and lies from 1000 to 5000 across and
 * from 2000 to 6000 down, in twips. One unit is thus 1000 twips, and y points up in the scene but
 * down on the page.
 */
import { expect, test } from 'vitest';
import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { Matrix3D } from '../Matrix3D';
import { hitAt, hitsAt } from './hits';
import { outlineAfter, outlineOf } from './outlines';
import { SCENE, scenePage, solid, view } from './scenePage.fixture';
import { twipsPerUnit } from './scenes';

const { scaling, translation } = Matrix3D;
const cube = { type: 'cube' };
const idsAt = (page: ReturnType<typeof scenePage>, x: number, y: number) =>
	hitsAt(page, SCENE, x, y).map(({ id }) => id);

// Equal depths keep the order of the page because the sort in `hitsAt` is stable, so 11 comes
// before 13.
test('the nearest object is hit first; among equals the one further back on the page', () => {
	const page = scenePage([
		solid(11, cube, scaling(2, 2, 1)),
		solid(12, { type: 'sphere' }, translation(0, 0, 3)),
		solid(13, cube, scaling(2, 2, 1)),
	]);
	// The middle of the sphere, half a unit from the left and the lower edge.
	expect(idsAt(page, 1500, 5500)).toEqual([12, 11, 13]);
	expect(hitAt(page, SCENE, 2900, 4100)).toEqual({ id: 11, depth: expect.closeTo(0.75) });
	expect(hitAt(page, SCENE, 3100, 4100)).toBeUndefined();
});

test('only the square of the scene is hit, its edge included', () => {
	// The cube reaches from -1 to 8, past the scene on all sides, so only the check of the unit
	// square can turn 999 and 5001 away.
	const page = scenePage([solid(11, cube, scaling(9, 9, 1).then(translation(-1, -1, 0)))]);
	const places = [999, 1000, 5000, 5001].map((x) => idsAt(page, x, 3000).length);
	expect(places).toEqual([0, 1, 1, 0]);
	const flat = scenePage([solid(11, cube)], { ...view, placement: [0, 0, 0, 4000, 0, 0] });
	expect(idsAt(flat, 0, 5500)).toEqual([]);
});

test('holes aren’t hit, and neither are faces seen on their edge', () => {
	const square = (low: number, high: number) => ({
		points: [low, low, 0, high, low, 0, high, high, 0, low, high, 0],
	});
	// Both squares run the same way round, so the inner one is a hole by where it lies, not by its
	// direction.
	const frame: SolidPrimitive = { type: 'polyPolygon', polygons: [square(0, 4), square(1, 3)] };
	const page = scenePage([solid(11, frame), solid(12, frame, Matrix3D.turnAboutY(Math.PI / 2))]);
	expect([idsAt(page, 1500, 2500), idsAt(page, 3000, 4000)]).toEqual([[11], []]);
});

test('an outline is kept until its page, its scene or the object is another one', () => {
	const page = scenePage([solid(11, cube), { id: 30 }]);
	const outline = outlineOf(page, 11);
	expect(outline).toBeInstanceOf(Path2D);
	expect(outlineOf(page, 11)).toBe(outline);
	expect(
		outlineOf(scenePage([solid(11, cube)], { ...view, placement: [...(view.placement ?? [])] }), 11),
	).not.toBe(outline);
	// The copy shares its objects with the first page, so a new outline here is due to the page
	// alone.
	expect(outlineOf({ ...page, version: 2 }, 11)).not.toBe(outline);
	expect(outlineOf(page, 30)).toBeUndefined();

	const context = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D;
	const isOn = (path: Path2D | undefined, x: number, y: number) =>
		context.isPointInStroke(path as Path2D, x, y);
	expect([isOn(outline, 1500, 5000), isOn(outline, 1500, 4500)]).toEqual([true, false]);
});

test('what is dragged shows where the engine will put it', () => {
	const page = scenePage([solid(11, cube), solid(12, cube, translation(3, 3, 0))]);
	const turned = new Map([[11, translation(1, 0, 0)]]);
	const { lines = [], frame } = outlineAfter(page, SCENE, turned, [11]) ?? {};
	// The content now begins at 1 of 4, and ends where it did.
	const inUnits = frame?.toArray().map((value) => value / twipsPerUnit);
	// The content spans 8820 - 3527 = 5293 for three cube widths, so one cube takes about 1764 and
	// ends near 5291. A precision of -1 accepts differences below 5, which leaves room for
	// rounding.
	expect(inUnits).toEqual([3527, 8819, 5292, 10583].map((units) => expect.closeTo(units, -1)));
	expect(lines.flatMap(({ points }) => points).length).toBeGreaterThanOrEqual(12);
	const whole = outlineAfter(page, SCENE, turned, [SCENE])?.frame.toArray();
	expect(whole?.map((value) => value / twipsPerUnit)).toEqual(
		[3527, 3527, 8820, 10584].map((units) => expect.closeTo(units)),
	);
	expect(outlineAfter(page, SCENE, turned, [99])).toBeUndefined();
});
