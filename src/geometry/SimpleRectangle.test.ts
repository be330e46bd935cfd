/*
 * Checks positions and areas held in whole twips, under scales that the tests write into the
 * shared `app`. Before each test the scale goes back to 15 twips a pixel, so one that zooms leaves
 * nothing behind for the next. The active document isn't put back: the layout test sets it for
 * itself and ends with it undefined, which the test after it doesn't need.
 */
import { beforeEach, expect, test } from 'vitest';
import { app } from '../core/app';
import { SimplePoint } from './SimplePoint';
import { InternBoundsUtil, SimpleRectangle } from './SimpleRectangle';

/**
 * The two factors must stay reciprocal, or pixels that are written would be read back as others.
 */
function setScale(twipsToPixels: number, dpiScale = 1) {
	app.twipsToPixels = twipsToPixels;
	app.pixelsToTwips = 1 / twipsToPixels;
	app.dpiScale = dpiScale;
}

beforeEach(() => setScale(1 / 15));

test('twips are whole numbers, halves go up', () => {
	const point = new SimplePoint(2.5, -2.5);
	expect([...point.toArray(), point.part, point.mode]).toEqual([3, -2, -1, -1]);
	expect(SimplePoint.fromCorePixels([0.5, 0.5]).toArray()).toEqual([8, 8]);
	expect(SimpleRectangle.fromCorePixels([1, 1, 1, 1], 3, 1)).toEqual(
		new SimpleRectangle(15, 15, 15, 15, 3, 1),
	);
});

test('pixels follow the zoom and the screen at every read', () => {
	const rectangle = new SimpleRectangle(1500, 3000, 300, 600);
	expect(rectangle.pToArray()).toEqual([100, 200, 20, 40]);
	setScale(2 / 15, 2);
	expect(rectangle.pToArray()).toEqual([200, 400, 40, 80]);
	expect(rectangle.cToArray()).toEqual([100, 200, 20, 40]);
	// One CSS pixel is two core pixels here and a core pixel 7.5 twips: 130 becomes 1950, less the
	// corner at 1500 leaves a width of 450. The move by -200 core pixels then takes off 1500.
	rectangle.cX2 = 130;
	rectangle.pMoveBy([-200, 0]);
	expect(rectangle.toArray()).toEqual([0, 3000, 450, 600]);
	expect(new SimplePoint(1500, 0).cDistanceTo([97, 4])).toBe(5);
});

test('the far corner moves with the near one, and resizes when it is written', () => {
	const rectangle = new SimpleRectangle(0, 0, 10, 10);
	rectangle.x1 = 5;
	expect(rectangle.x2).toBe(15);
	rectangle.x2 = 12;
	expect(rectangle.width).toBe(7);
	// In pixels it is the near corner plus the size, each rounded by itself.
	setScale(0.1);
	expect(new SimpleRectangle(5, 0, 5, 0).pX2).toBe(2);
});

test('an edge is inside, but a shared edge is no overlap', () => {
	const rectangle = new SimpleRectangle(0, 0, 10, 10);
	expect([10, 10.4, 10.5].map((x) => rectangle.containsPoint([x, 10]))).toEqual([true, true, false]);
	expect(rectangle.containsRectangle([0, 0, 10, 10])).toBe(true);
	expect(rectangle.containsRectangle([1, 0, 10, 10])).toBe(false);
	const overlaps = (x: number, width: number) => rectangle.intersectsRectangle([x, 2, width, 5]);
	// A rectangle without width still overlaps when it lies strictly inside, as at 2, but not when
	// it lies on the edge at 10.
	expect([overlaps(10, 5), overlaps(9, 5), overlaps(2, 0), overlaps(10, 0)]).toEqual([
		false,
		true,
		true,
		false,
	]);
});

test('the view corners ask the active layout, and are core pixels without one', () => {
	const asked: unknown[] = [];
	const layout = {
		// `push` gives the new length, so the first call answers 1. The 0 of the other one shows
		// that a zero from the layout isn't replaced by the pixel value.
		documentToViewX: (point: SimplePoint) => asked.push([...point.toArray(), point.part, point.mode]),
		documentToViewY: () => 0,
	};
	const rectangle = new SimpleRectangle(15, 30, 150, 300, 2, 1);
	app.activeDocument = { activeLayout: layout } as unknown as typeof app.activeDocument;
	expect([rectangle.v4X, rectangle.v4Y]).toEqual([1, 0]);
	expect(asked).toEqual([[165, 330, 2, 1]]);
	app.activeDocument = {} as typeof app.activeDocument;
	expect([rectangle.v2Y, rectangle.v4X]).toEqual([2, 11]);
	app.activeDocument = undefined as unknown as typeof app.activeDocument;
	expect(() => rectangle.v1X).toThrow();
});

test('a rectangle is made from corners of several forms', () => {
	const { flexConstruct } = InternBoundsUtil;
	const point = new SimplePoint(1, 2);
	expect(flexConstruct([1, 2])?.toArray()).toEqual([1, 2, 0, 0]);
	expect(flexConstruct([1, 2], [5, 7])?.toArray()).toEqual([1, 2, 4, 5]);
	expect(flexConstruct([point, new SimplePoint(5, 7)])?.toArray()).toEqual([1, 2, 4, 5]);
	// Corners aren't sorted, so a far corner before the near one gives negative sizes.
	expect(
		flexConstruct([
			[5, 7],
			[1, 2],
		])?.toArray(),
	).toEqual([5, 7, -4, -5]);
	expect(flexConstruct(point, {} as never)).toBeUndefined();
	// A point and a pair can't be mixed within one list.
	expect(flexConstruct([point, [1, 2]])).toBeUndefined();
	expect(flexConstruct()).toBeUndefined();
});
