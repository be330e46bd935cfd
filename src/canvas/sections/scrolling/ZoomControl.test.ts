/*
 * Steps glides of the zoom control frame by frame in a real browser page. Setup opens a document
 * at level 10 and fakes the frame clock; from then on `frames` collects the rectangle of each draw
 * and `levels` the level at each zoomend. A test starts a zoom by call, wheel or touch, advances
 * some frames, perhaps interrupts it, and then `expectLevel` checks that scale, caret and
 * animation state agree with a whole level.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { realMouse } from '../../../../test/realMouse';
import { resizeDocumentArea } from '../../../../test/testCanvas';
import { openTestDocument, type TestDocument } from '../../../../test/testDocument';
import { app } from '../../../core/app';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { Cursor } from '../../../layer/marker/Cursor';
import { ZoomControl } from './ZoomControl';

let opened: TestDocument;
/** What each frame has shown, in twips. */
let frames: SimpleRectangle[];
let levels: number[];

beforeEach(async () => {
	await page.viewport(1000, 600);
	opened = openTestDocument(10, 1000, 600);
	opened.sections.addSection(new ZoomControl());
	opened.map._docLayer._cursorMarker = new Cursor(new SimpleRectangle(0, 0, 0, 0), opened.map);
	levels = [];
	frames = [];
	opened.map.on('zoomend', () => levels.push(opened.map.getZoom()));
	opened.tiles.onDraw = () => frames.push(app.activeDocument.activeLayout.viewedRectangle);
	// What the opening has asked for would never be painted by the other clock.
	opened.sections.redrawNow();
	frames = [];
	// `performance` moves with the frames, since the control compares performance.now() with the
	// last wheel turn to tell when a touchpad pinch is over.
	vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame', 'performance'] });
});

afterEach(() => {
	opened.sections.stopAnimating();
	vi.useRealTimers();
});

const layout = () => app.activeDocument.activeLayout;

/**
 * Sixty frames of 16 ms are nearly a second. A glide over two levels comes within 0.02 of its goal
 * after 40 · ln 100, about 184 ms, and a touchpad pinch waits some 120 ms more.
 */
function untilRest(): void {
	for (let frame = 0; frame < 60; frame++) vi.advanceTimersToNextFrame();
}

/** Everything that belongs to the level, and nothing of a frame in between. */
function expectLevel(level: number): void {
	expect(opened.map.getZoom()).toBe(level);
	// The scale makes 256 pixels span a whole number of twips: 3840 at level 10, and at level 12
	// 3840 / 1.44 = 2666.67, rounded to 2667.
	expect(app.twipsToPixels).toBe(256 / Math.round(3840 / 1.2 ** (level - 10)));
	expect(app.twipsToPixels * app.pixelsToTwips).toBeCloseTo(1, 12);
	expect(opened.sections.isInZoomAnimation()).toBe(false);
	while (app.layoutingService.runTheTopTask());
	const { container } = opened.map._docLayer._cursorMarker as unknown as { container: HTMLElement };
	expect(container.style.opacity).toBe('1');
}

test.each([8, 12])('every frame on the way to level %i shows what a zoom to its scale would', (level) => {
	// A pixel is 15 twips at level 10, so the top line is 3000 · 15 = 45000 and the middle is -92
	// · 15 + 15000 / 2 = 6120, the numbers checked below.
	layout().scrollTo(-92, 3000);
	frames.length = 0;
	const messages = opened.sent.length;
	app.zoomControl.zoomTo(level, null, true);
	while (opened.sections.isInZoomAnimation()) {
		expect(opened.sent).toHaveLength(messages);
		vi.advanceTimersToNextFrame();
	}
	const widths = frames.map(({ width }) => width);
	expect(new Set(widths).size).toBeGreaterThan(6);
	// Widths may only change one way: growing towards level 8, where the factor is 2, and
	// shrinking towards 12, where it is -2.
	expect(widths).toEqual(widths.toSorted((a, b) => (a - b) * (10 - level)));

	untilRest();
	expectLevel(level);
	expect(levels).toEqual([level]);
	const rest = layout().viewedRectangle;
	expect(rest.width).toBeCloseTo(15000 / 1.2 ** (level - 10), -1);
	for (const { x1, y1, width } of frames) {
		// The page stays centred, and the top line the top line.
		expect(Math.abs(x1 + width / 2 - 6120)).toBeLessThan(20);
		expect(Math.abs(y1 - 45000)).toBeLessThan(20);
	}
});

test('a second zoom adds to the one that runs', () => {
	app.zoomControl.zoomTo(app.zoomControl.level + 1, null, true);
	vi.advanceTimersToNextFrame();
	vi.advanceTimersToNextFrame();
	// `level` already reports the goal, 11, and not the scale in sight, so this asks for 12.
	app.zoomControl.zoomTo(app.zoomControl.level + 1, null, true);
	untilRest();
	expectLevel(12);
	expect(levels).toEqual([12]);
});

test.each([
	[
		'a new size',
		() => {
			resizeDocumentArea(900, 500);
			layout().onResize();
		},
	],
	['the loss of the focus', () => window.dispatchEvent(new Event('blur'))],
	['a click', () => realMouse({ type: 'mousePressed', x: 400, y: 300, buttons: 1 })],
	['another zoom at once', () => app.zoomControl.zoomTo(12)],
	['the end of the document', () => opened.sections.removeAllSections()],
])('%s finds the view at the level that it was going to', async (_interruption, interrupt) => {
	app.zoomControl.zoomTo(12, null, true);
	// A frame takes about a third of the way that is left, so after two there is still a glide to
	// interrupt.
	vi.advanceTimersToNextFrame();
	vi.advanceTimersToNextFrame();
	expect(opened.sections.isInZoomAnimation()).toBe(true);
	await interrupt();
	await expect.poll(() => opened.sections.isInZoomAnimation()).toBe(false);
	expectLevel(12);
	expect(opened.sections.getAnimatingSectionName()).toBeUndefined();
});

test('whoever scrolls while it zooms gets there', () => {
	app.zoomControl.zoomTo(12, null, true);
	vi.advanceTimersToNextFrame();
	layout().scroll(0, 3000);
	untilRest();
	// 45000 is 3000 pixels at the 15 twips of level 10; at level 12 they would be only about
	// 31250.
	expect(Math.abs(layout().viewedRectangle.y1 - 45000)).toBeLessThan(20);
});

test('a pinch on a touchpad is followed between the levels, and ends on one', () => {
	const place: Pair = [400, 300];
	layout().scrollTo(-92, 3000);
	const under = layout().canvasToDocumentPoint(SimplePoint.fromCorePixels(place));
	// Each turn is 4 / 18.23 of a level, so ten lead to about 12.19. Turns follow one another
	// within 120 ms, so no level is settled until they stop; then the goal rounds to 12.
	for (let turn = 0; turn < 10; turn++) {
		const options = { deltaY: -4, ctrlKey: true, clientX: place[0], clientY: place[1] };
		opened.sections.canvas.dispatchEvent(new WheelEvent('wheel', options));
		vi.advanceTimersToNextFrame();
	}
	expect(levels).toEqual([]);
	untilRest();
	expectLevel(12);
	expect(levels).toEqual([12]);
	expect(Math.abs(layout().documentToViewY(under) - place[1])).toBeLessThan(2);
});

test('the document goes with two fingers, and ends on a level', () => {
	layout().scrollTo(-92, 3000);
	const under = layout().canvasToDocumentPoint(SimplePoint.fromCorePixels([400, 300]));
	const touch = (type: string, ...fingers: Pair[]) => {
		const { canvas } = opened.sections;
		const targetTouches = fingers.map(
			([clientX, clientY], identifier) => new Touch({ identifier, target: canvas, clientX, clientY }),
		);
		const changedTouches = targetTouches.length
			? targetTouches
			: [new Touch({ identifier: 0, target: canvas, clientX: 0, clientY: 0 })];
		canvas.dispatchEvent(new TouchEvent(type, { touches: targetTouches, targetTouches, changedTouches }));
	};
	touch('touchstart', [400, 250]);
	touch('touchstart', [400, 250], [400, 350]);
	// The fingers go from 100 to 155 apart, a scale of 1.55 or about level 12.4, and their middle
	// from 300 to 307.5.
	touch('touchmove', [400, 230], [400, 385]);
	vi.advanceTimersToNextFrame();
	const shown = frames.at(-1)!;
	expect(shown.width).toBeCloseTo(15000 / 1.55, -1);
	// Still 155 apart but 20 lower: the scale stays, the document moves down with the fingers, and
	// the view begins further up. The middle is now 327.5, where the point first touched has to
	// end.
	touch('touchmove', [400, 250], [400, 405]);
	vi.advanceTimersToNextFrame();
	expect(frames.at(-1)!.y1).toBeLessThan(shown.y1);
	touch('touchcancel');
	untilRest();
	expectLevel(12);
	expect(Math.abs(layout().documentToViewY(under) - 327.5)).toBeLessThan(2);
});

test('who wants less motion sees no frames in between', async () => {
	const emulate = (value: string) =>
		cdp().send('Emulation.setEmulatedMedia', {
			features: [{ name: 'prefers-reduced-motion', value }],
		} as never);
	await emulate('reduce');
	try {
		app.zoomControl.zoomTo(12, null, true);
		// One frame is enough: the animation still starts, but its first step jumps to the goal.
		vi.advanceTimersToNextFrame();
		expectLevel(12);
	} finally {
		await emulate('');
	}
});
