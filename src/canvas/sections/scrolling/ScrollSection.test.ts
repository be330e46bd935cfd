/*
 * Scrolls and zooms a test document in a real browser and checks where the view ends up. Input
 * comes in three ways: as real mouse events, as events dispatched on the page or the map, or as
 * direct calls of the section's methods. The result is mostly read back from the active layout,
 * which holds how far the view is scrolled. A fresh document with the scroll section and the zoom
 * control is set up before each test. Some tests fake timers or frames to step through a movement,
 * so animations, timers and mocks are put back afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { realMouse } from '../../../../test/realMouse';
import { openTestDocument, type TestDocument } from '../../../../test/testDocument';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { ScrollSection } from './ScrollSection';
import { ZoomControl } from './ZoomControl';

let opened: TestDocument;
let scroll: ScrollSection;

beforeEach(async () => {
	// The window gets the same size as the document's canvas, so that real mouse positions such as
	// x 992 fall on the bar at its right edge.
	await page.viewport(1000, 600);
	opened = openTestDocument(10, 1000, 600);
	scroll = new ScrollSection();
	opened.sections.addSection(scroll);
	opened.sections.addSection(new ZoomControl());
});

// Otherwise a test that failed half-way would scroll the next one's document.
afterEach(() => {
	opened.sections.stopAnimating();
	vi.useRealTimers();
	vi.restoreAllMocks();
});

const viewY = () => app.activeDocument.activeLayout.scrollProperties.viewY;
const wheel = (deltaY: number, modifiers = 0) =>
	realMouse({ type: 'mouseWheel', x: 400, y: 300, deltaX: 0, deltaY, modifiers });
/**
 * Waits until no section animates any more, as a scroll may be made in a later frame than its
 * event.
 */
const untilRest = () => expect.poll(() => opened.sections.getAnimatingSectionName()).toBeUndefined();

test('a tick of the wheel travels smoothly', async () => {
	// Frames now come when the test asks for them, so the place after each one can be noted. Other
	// timers run on as usual.
	vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] });
	const animates = () => opened.sections.getAnimatingSectionName() !== undefined;
	await wheel(120);
	await expect.poll(animates).toBe(true);
	const places = new Set<number>();
	// The limit of 60 lets an animation that never rests fail at the check below instead of
	// looping forever.
	for (let frame = 0; frame < 60 && animates(); frame++) {
		vi.advanceTimersToNextFrame();
		places.add(viewY());
	}
	expect(animates()).toBe(false);
	// With 16 pixels to a line, a tick of 120 has to travel between 88 and 104 pixels, about six
	// lines.
	const lines = viewY() / 16;
	expect(lines).toBeGreaterThan(5.5);
	expect(lines).toBeLessThan(6.5);
	// A jump to the end would leave just one or two different places.
	expect(places.size).toBeGreaterThan(10);
});

test.each([
	['60 frames a second', [1]],
	['120 frames a second', [0.5]],
	['a page that stumbles', [1, 1, 1, 9, 1, 0.3]],
])('a tick goes equally far with %s', (_rate, frames) => {
	scroll.animateScroll([0, 120]);
	// Index 1 is the vertical half of the pair. The second argument is the time passed, counted in
	// frames of 1/60 s, so this first step covers no time.
	let way = scroll._smoothStep(1, 0);
	// The frame lengths repeat in turn; one of 9 stands for a long stall, after which the distance
	// must still come out the same.
	for (let frame = 0; frame < 100; frame++) way += scroll._smoothStep(1, frames[frame % frames.length]);
	const lines = way / (16 * app.dpiScale);
	expect(lines).toBeGreaterThan(5.5);
	expect(lines).toBeLessThan(6.5);
});

test('a touchpad moves the view by its own amounts, once a frame', async () => {
	// The spy still calls the real method, so the view moves while the calls are counted.
	const scrolls = vi.spyOn(app.activeDocument.activeLayout, 'scroll');
	const { canvas } = opened.sections;
	// All three are dispatched before a frame can run. Their distances add up to 2.5 + 4 + 3.5 =
	// 10, made in a single scroll.
	for (const deltaY of [2.5, 4, 3.5]) {
		canvas.dispatchEvent(new WheelEvent('wheel', { deltaY, deltaX: 0.25, clientX: 400, clientY: 300 }));
	}
	await untilRest();
	expect(viewY()).toBe(10);
	expect(scrolls).toHaveBeenCalledTimes(1);
});

test('Ctrl and the wheel zoom by a level around the pointer, and scroll nothing else', async () => {
	const layout = app.activeDocument.activeLayout;
	// Away from the start, so that the view has room to shift up or down as the zoom keeps the
	// place under the pointer.
	layout.scroll(0, 4000);
	const place = SimplePoint.fromCorePixels([400, 300]);
	const under = layout.canvasToDocumentPoint(place);
	await wheel(-120, 2);
	await expect.poll(() => app.map.getZoom()).toBe(11);
	expect(Math.abs(layout.documentToViewY(under) - 300)).toBeLessThan(2);
	await wheel(120, 2);
	await expect.poll(() => app.map.getZoom()).toBe(10);
	// A precision of -1 allows a difference of less than 5 pixels, which leaves room for rounding
	// in the two zooms.
	expect(viewY()).toBeCloseTo(4000, -1);
});

test('a held bar takes the view along, and the document below hears nothing', async () => {
	const pressed = vi.fn();
	// One mock stands in for all four handlers, so a single check at the end covers the whole
	// gesture.
	opened.tiles.onMouseDown =
		opened.tiles.onMouseMove =
		opened.tiles.onMouseUp =
		opened.tiles.onClick =
			pressed;
	await realMouse({ type: 'mousePressed', x: 992, y: 300, buttons: 1 });
	// The middle of the thumb comes under the pointer.
	const { startY, verticalScrollSize } = app.activeDocument.activeLayout.scrollProperties;
	expect(startY + verticalScrollSize / 2).toBeCloseTo(300, -0.5);
	const middle = viewY();
	// Past the end and back: the thumb is still where the pointer holds it.
	await realMouse({ type: 'mouseMoved', x: 500, y: 900, buttons: 1 });
	// The furthest the view can go: the document's height less the 600 pixels that are seen.
	expect(viewY()).toBe(10560 - 600);
	await realMouse({ type: 'mouseMoved', x: 500, y: 300, buttons: 1 });
	// What the pointer went beyond the end must not add up, or the view would come back to another
	// place.
	expect(viewY()).toBeCloseTo(middle, 0);
	await realMouse({ type: 'mouseReleased', x: 500, y: 300 });
	expect(pressed).not.toHaveBeenCalled();
});

test('a drag near the edge scrolls until it ends', async () => {
	vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
	const near = { pos: { x: 400, y: 590 }, map: opened.map };
	// The events come 99 ms apart and 300 ms pass in all, in which the view makes three steps of
	// 50. If each event started the timer afresh, they would keep putting the step off.
	for (let move = 0; move < 3; move++) {
		opened.map.fire('handleautoscroll', near);
		vi.advanceTimersByTime(99);
	}
	vi.advanceTimersByTime(3);
	expect(viewY()).toBe(150);
	opened.map.fire('scrollvelocity', { vx: 0, vy: 0 });
	vi.advanceTimersByTime(500);
	expect(viewY()).toBe(150);
});

// Columns are the name, the kind of view, the pointer's x in a frame 1000 wide, and the speed
// expected. Without room the speed is 50 however far out the pointer is; with room it grows from
// 25 at 20 pixels outside to 50 at 105, and stops at 150.
test.each<[string, { rtl?: boolean; room?: boolean }, x: number, vx: number]>([
	['at the end', {}, 980, 50],
	['far beyond it', {}, 3000, 50],
	['at the start', {}, 20, -50],
	['at the end of a sheet from right to left', { rtl: true }, 20, 50],
	['at its start', { rtl: true }, 980, -50],
	['with room around the pages, slowly at first', { room: true }, 1020, 25],
	['and faster further out', { room: true }, 950 + 80 + 75, 50],
	['up to a limit', { room: true }, -500, -150],
])('a drag scrolls: %s', (_, { rtl = false, room = false }, x, vx) => {
	const { activeLayout } = app.activeDocument;
	activeLayout.viewSize = SimplePoint.fromCorePixels([3000, 600]);
	// Scrolled to 500 of a view 3000 wide, so that it can move to either side.
	activeLayout.scroll(500, 0);
	activeLayout.laysRoomBeforeTheDocument = () => room;
	Object.assign(scroll, { isRTL: () => rtl });
	scroll.onHandleAutoScroll({ pos: { x, y: 300 }, map: opened.map });
	expect(scroll.autoScrollVelocity?.x).toBeCloseTo(vx);
	scroll.cancelAutoScroll();
});

test('a drag reaches the very start of the document', () => {
	vi.useFakeTimers();
	// 70 is no multiple of the step of 50, so the view goes from 70 to 20 and then has to make a
	// shorter step to 0, where the scrolling ends by itself.
	app.activeDocument.activeLayout.scroll(0, 70);
	const atTheTop = { pos: { x: 500, y: 20 }, map: opened.map };
	for (let move = 0; move < 3; move++) {
		opened.map.fire('handleautoscroll', atTheTop);
		vi.advanceTimersByTime(101);
	}
	expect(viewY()).toBe(0);
	expect(scroll.autoScrollVelocity).toBe(null);
});

test('on phones a finger can take hold of the whole slider', () => {
	vi.spyOn(window.mode, 'isSmallScreenDevice').mockReturnValue(true);
	scroll.sectionProperties.alwaysDrawVerticalScrollBar = true;
	// Takes CSS pixels, from the right edge and from the top, and turns them into the core pixels
	// that the section measures in.
	const isOnBar = (fromEdge: number, y: number) =>
		scroll.isMouseOnScrollBar(
			SimplePoint.fromCorePixels([scroll.size[0] - fromEdge * app.dpiScale, y * app.dpiScale]),
		);
	// At a height of 24 the slider can be held 30 pixels from the edge but not 40; at 60, below
	// it, 30 is already too far and 10 is still on the bar.
	expect([isOnBar(30, 24), isOnBar(40, 24), isOnBar(30, 60), isOnBar(10, 60)]).toEqual([
		true,
		false,
		false,
		true,
	]);
});

test('where the view can leave the pages behind, Escape takes a drag of the bar back', async () => {
	const keys = vi.fn();
	// Listens at the document to learn which Escape gets past the scroll section.
	document.addEventListener('keydown', keys);
	app.activeDocument.activeLayout.laysRoomBeforeTheDocument = () => true;
	app.activeDocument.activeLayout.scroll(0, 500);
	const pressEscape = () =>
		document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
	await realMouse({ type: 'mousePressed', x: 992, y: 300, buttons: 1 });
	await realMouse({ type: 'mouseMoved', x: 992, y: 400, buttons: 1 });
	pressEscape();
	expect(viewY()).toBeCloseTo(500, -0.5);
	// The button is still down, but the drag was taken back and must not move the view again.
	await realMouse({ type: 'mouseMoved', x: 992, y: 500, buttons: 1 });
	expect(viewY()).toBeCloseTo(500, -0.5);
	expect(keys).not.toHaveBeenCalled();
	// With the drag taken back, Escape belongs to the rest of the page again.
	pressEscape();
	expect(keys).toHaveBeenCalledOnce();
	await realMouse({ type: 'mouseReleased', x: 992, y: 500 });
	document.removeEventListener('keydown', keys);
});

test('while something is dragged, nobody takes the view elsewhere', async () => {
	await realMouse({ type: 'mousePressed', x: 400, y: 300, buttons: 1 });
	await realMouse({ type: 'mouseMoved', x: 400, y: 590, buttons: 1 });
	// Asked for during the drag, this is dropped and not kept for later; the same request works
	// after the release.
	scroll.onScrollTo({ x: -92, y: 300 });
	expect(viewY()).toBe(0);
	await realMouse({ type: 'mouseReleased', x: 400, y: 590 });
	scroll.onScrollTo({ x: -92, y: 300 });
	expect(viewY()).toBe(300);
});

test('of the scrolls asked for while drawing is paused, the last is made', () => {
	opened.sections.pauseDrawing();
	// Each request replaces the one that waits, so the view goes straight to 300 once drawing
	// resumes.
	for (const y of [100, 200, 300]) scroll.onScrollTo({ x: -92, y });
	expect(viewY()).toBe(0);
	opened.sections.resumeDrawing();
	expect(viewY()).toBe(300);
});
