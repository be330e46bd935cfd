/*
 * Feeds mouse and touch events to the canvas of an open test document and compares the mouse
 * messages that leave for the server. Events come either from a real mouse, which has to be
 * awaited, or are dispatched synchronously, so that nothing gets in between. Their time stamps are
 * mocked, so a test decides how far apart two actions seem, whatever the machine's speed. Reading
 * the messages also removes them, so each check sees just what was sent since the last one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { realMouse } from '../../../../test/realMouse';
import { openTestDocument, type TestDocument } from '../../../../test/testDocument';
import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { inputMessages } from '../../../layer/tile/messages/inputMessages';
import { MouseControl } from './MouseControl';
import { type LocalDrag, type PressPlace, pressTakers } from './presses';

let opened: TestDocument;
let mouse: MouseControl;

/** When the hand did something, in milliseconds, however late the page hears of it. */
const time = vi.spyOn(Event.prototype, 'timeStamp', 'get');

beforeEach(() => {
	// Tests move this clock forward, so it is set back before each.
	time.mockReturnValue(10_000);
	opened = openTestDocument(10, 1000, 600);
	const { map, sections } = opened;
	Object.assign(map._docLayer, inputMessages, { followNextCursorJump() {}, _clearSearchResults() {} });
	Object.assign(map, { focus: vi.fn(), _textInput: { _emptyArea() {}, cancelKeyboardRequest() {} } });
	mouse = app.activeDocument.mouseControl = new MouseControl();
	sections.addSection(mouse);
	// Leaves room to scroll up as well as down. The messages that opening and scrolling caused are
	// thrown away after it.
	app.activeDocument.activeLayout.scroll(0, 1000);
	opened.sent.length = 0;
});

afterEach(() => {
	vi.useRealTimers();
	opened.sections.removeSection(mouse.name);
});

/** The mouse messages so far. Places are on the canvas, to 5 CSS pixels, as the test page may be shown smaller. */
function lines(): string[] {
	const { pX1, pY1 } = app.activeDocument.activeLayout.viewedRectangle;
	// `splice(0)` empties the list, so messages of other kinds are lost too once this has been
	// called.
	return opened.sent
		.splice(0)
		.filter((line) => line.startsWith('mouse'))
		.map((line) => {
			// A mouse message of another form isn't skipped: its parts become undefined and NaN,
			// and the comparison fails visibly.
			const [, type, x, y, count, buttons, modifier] =
				/^mouse type=(\w+) x=(-?\d+) y=(-?\d+) count=(\d) buttons=(\d) modifier=(\d+)( sequence=\d+)?$/.exec(
					line,
				) ?? [];
			// From twips of the document to canvas pixels, less the origin of the view, then to
			// CSS pixels in steps of 5: 302 becomes 5 * round(60.4) = 300.
			const place = [+x * app.twipsToPixels - pX1, +y * app.twipsToPixels - pY1].map(
				(p) => 5 * Math.round(p / app.dpiScale / 5),
			);
			return `${type} ${place} ${count} ${buttons}${+modifier ? ` ${modifier}` : ''}`;
		});
}

const press = (x: number, y: number, modifiers = 0) =>
	realMouse({ type: 'mousePressed', x, y, buttons: 1, modifiers });
const move = (x: number, y: number, buttons = 1) => realMouse({ type: 'mouseMoved', x, y, buttons });
const release = (x: number, y: number) => realMouse({ type: 'mouseReleased', x, y });

/** Several at once: a busy machine delays the real ones. */
function atOnce(...events: [type: string, x: number, init?: MouseEventInit][]): void {
	// The defaults are a held left button, a single click and a height of 300; `init` overrides
	// them.
	for (const [type, clientX, init] of events) {
		const event = new MouseEvent(type, { clientX, clientY: 300, buttons: 1, detail: 1, ...init });
		opened.sections.canvas.dispatchEvent(event);
	}
}
const pair = (place: string, count: number) => [
	`buttondown ${place} ${count} 1`,
	`buttonup ${place} ${count} 1`,
];

test('the first click leaves at once, a double or triple click when no other follows', async () => {
	atOnce(['click', 200]);
	expect(lines()).toEqual(pair('200,300', 1));
	// 20 pixels away still counts as the second click of a pair. It is held back, since a third
	// might follow.
	atOnce(['click', 220]);
	expect(lines()).toEqual([]);
	await expect.poll(lines).toEqual(pair('220,300', 2));

	// The double click in the middle is never sent here: the count of 3 takes its place.
	atOnce(['click', 200], ['click', 200], ['click', 200]);
	expect(lines()).toEqual(pair('200,300', 1));
	await expect.poll(lines).toEqual(pair('200,300', 3));
	// Five clicks, but two series: only the first click of a series takes the focus.
	expect(app.map.focus).toHaveBeenCalledTimes(2);
});

test('the document has the keyboard before a press leaves: what was half written elsewhere goes first', async () => {
	// The focus is noted in the same list as the messages, which makes their order visible.
	vi.mocked(app.map.focus).mockImplementation(() => void opened.sent.push('focus'));
	const types = () => opened.sent.splice(0).map((line) => /focus|buttondown/.exec(line)?.[0]);
	atOnce(['click', 200]);
	expect(types().slice(0, 2)).toEqual(['focus', 'buttondown']);
	atOnce(['mousedown', 300], ['mousemove', 350]);
	expect(types().slice(0, 2)).toEqual(['focus', 'buttondown']);
	// A question may have come up since.
	atOnce(['mouseup', 350]);
	// The release of a drag must leave the focus wherever it has gone in the meantime.
	expect(types()).not.toContain('focus');
	atOnce(['contextmenu', 350]);
	expect(types()).toEqual(['focus', 'buttondown']);
});

test('other input pushes a double click out ahead of itself, and it leaves once', () => {
	vi.useFakeTimers();
	atOnce(['click', 200]);
	// Nothing is pending, as the first click has already left. The flush still ends the series:
	// the next click counts as 1 again, though place and time are the same.
	mouse.flushPendingClick();
	expect(lines()).toEqual(pair('200,300', 1));
	atOnce(['click', 200], ['click', 200]);
	mouse.flushPendingClick();
	expect(lines()).toEqual([...pair('200,300', 1), ...pair('200,300', 2)]);
	// The timer of the flushed double click must not send it a second time.
	vi.runOnlyPendingTimers();
	expect(lines()).toEqual([]);
});

test('quick presses at different places are clicks and drags of their own', async () => {
	// All time stamps are equal here, so the distance of 100 pixels alone keeps the presses from
	// being counted together.
	atOnce(['click', 200]);
	await press(300, 300);
	await release(300, 300);
	await press(400, 300);
	await move(420, 300);
	await release(420, 300);
	expect(lines()).toEqual([
		...pair('200,300', 1),
		...pair('300,300', 1),
		'buttondown 400,300 1 1',
		'move 420,300 1 1',
		'buttonup 420,300 1 1',
	]);
});

test('the second press of a quick double click selects by words when it is dragged', () => {
	// Only the press carries the count of 2; the move and the release go out with 1.
	atOnce(['click', 200], ['mousedown', 200, { detail: 2 }], ['mousemove', 260], ['mouseup', 260]);
	expect(lines()).toEqual([
		...pair('200,300', 1),
		'buttondown 200,300 2 1',
		'move 260,300 1 1',
		'buttonup 260,300 1 1',
	]);
});

test('two clicks that a busy page hears of together, but that were made apart, are no double click', () => {
	const click: Parameters<typeof atOnce> = [
		['mousedown', 200],
		['mouseup', 200],
		['click', 200],
	];
	atOnce(...click);
	// 600 ms later by the time stamps, although both clicks are dispatched back to back.
	time.mockReturnValue(10_600);
	atOnce(...click);
	expect(lines()).toEqual([...pair('200,300', 1), ...pair('200,300', 1)]);
});

test('the middle button brings the caret to the pointer, or opens the link there', () => {
	const middle: MouseEventInit = { button: 1, buttons: 0 };
	// It is sent as a click of the left button: `buttons` is 1 in the message, though 0 in the
	// event.
	atOnce(['auxclick', 200, middle]);
	expect(lines()).toEqual(pair('200,300', 1));
	app.map._docLayer._coreMousePointer = 'pointer';
	// Over a link the click carries the modifier 8192. The second event, from button 2, sends
	// nothing.
	atOnce(['auxclick', 300, middle], ['auxclick', 300, { button: 2 }]);
	expect(lines()).toEqual(['buttondown 300,300 1 1 8192', 'buttonup 300,300 1 1 8192']);
});

test('on a sheet, rows that stay in place and the direction count, and a triple click is a double one first', () => {
	const { map, sections } = opened;
	Object.assign(map._docLayer, { isTavlo: () => true, isPennar: () => false });
	pressTakers.add('cells', { pointer: () => 'cell' }, map.signal);
	// Whatever lies in the top 100 CSS pixels counts as frozen.
	vi.spyOn(app, 'isYOrdinateInFrozenPane').mockImplementation((y) => y < 100 * app.dpiScale);
	const { canvas } = sections;
	// Moves the pointer there and gives its document position in CSS pixels, after checking that
	// the canvas position is the plain one.
	const at = (clientX: number, clientY: number) => {
		canvas.dispatchEvent(new MouseEvent('mousemove', { clientX, clientY }));
		const { x, y } = mouse.getMouseCanvasPosition();
		expect([Math.round(x), Math.round(y)]).toEqual([clientX, clientY]);
		return mouse.currentPosition.pToArray().map((place) => Math.round(place / app.dpiScale));
	};
	const { cX1, cY1 } = app.activeDocument.activeLayout.viewedRectangle;
	const [left, top] = [Math.round(cX1), Math.round(cY1)];
	// At 50 the row is frozen, so the vertical scroll offset isn't added; the horizontal one is.
	expect([at(200, 300), at(200, 50)]).toEqual([
		[200 + left, 300 + top],
		[200 + left, 50],
	]);
	expect(getComputedStyle(canvas).cursor).toBe('cell');
	map._docLayer.isTavloRTL = () => true;
	// From right to left the place is mirrored in the width of 1000: 200 becomes 800.
	expect(at(200, 50)).toEqual([800 + left, 50]);
	map._docLayer.isTavloRTL = () => false;

	atOnce(['click', 200], ['click', 200], ['click', 200]);
	mouse.flushPendingClick();
	// Unlike in a text, the count of 2 is sent as well before the 3.
	expect(lines()).toEqual([...pair('200,300', 1), ...pair('200,300', 2), ...pair('200,300', 3)]);
});

test('a slow double click counts when the system says so', () => {
	// There was no earlier click to count from; the browser's own `detail` of 2 is enough, and the
	// message leaves at once.
	atOnce(['click', 200, { detail: 2 }]);
	expect(lines()).toEqual(pair('200,300', 2));
});

test('a drag begins where the press was, and goes on outside the canvas', async () => {
	const autoScroll = vi.fn();
	app.map.on('handleautoscroll scrollvelocity', ({ type }) => autoScroll(type));
	await press(200, 300, 8);
	await move(220, 310);
	// 640 is below the canvas, which is 600 high.
	await move(500, 640);
	await release(500, 640);
	expect(lines()).toEqual([
		'buttondown 200,300 1 1 4096',
		'move 220,310 1 1',
		'move 500,640 1 1',
		'buttonup 500,640 1 1',
	]);
	// The last signal is the one that sets the scroll speed, so autoscrolling doesn't run on after
	// the release.
	expect(autoScroll.mock.lastCall).toEqual(['scrollvelocity']);
});

test('a button let go where the page could not see it ends the drag', async () => {
	await press(200, 300);
	await move(250, 300);
	// A move without a held button stands in for the release that was missed.
	await move(260, 300, 0);
	// On a busy machine the pointer has come to rest by now, which is told too.
	expect(lines()).toContain('buttonup 260,300 1 1');
	atOnce(['mousemove', 270, { buttons: 0 }]);
	expect(lines()).toEqual([]);
});

test('a drag follows the document that scrolls under a mouse at rest, until it is called off', async () => {
	await press(200, 300);
	await move(250, 300);
	lines();
	// The mouse hasn't moved, but another part of the document is under it now, so the same canvas
	// place is sent again.
	app.activeDocument.activeLayout.scroll(0, 200);
	expect(lines()).toEqual(['move 250,300 1 1']);

	expect(mouse.startedDocumentDrag()).toBe(true);
	opened.sections.cancelDragging();
	await move(280, 300);
	await release(280, 300);
	// Lines that end in 1 have a button held. Neither a move nor a release of the cancelled drag
	// may leave; plain moves, which end in 0, may.
	expect(lines().filter((line) => line.endsWith(' 1'))).toEqual([]);
});

const drag = (to: string) => ['buttondown 200,300 1 1', `move ${to} 1 1`, `buttonup ${to} 1 1`];

// Distance in pixels, then how long the press was held in ms. 6 pixels are a tremble up to 299 ms
// and a drag from 300; 20 pixels are a drag at once. The 206 shows as 205 because `lines` rounds
// to 5.
test.each<[string, number, number, string[]]>([
	['a press that trembles is a click', 6, 299, pair('200,300', 1)],
	['a press that is held first is a drag', 6, 300, drag('205,300')],
	['a longer way is a drag', 20, 0, drag('220,300')],
])('inside the selection, %s', (_, distance, heldFor, expected) => {
	vi.spyOn(app.activeDocument.activeView, 'selectionContains').mockReturnValue(true);
	atOnce(['mousedown', 200]);
	time.mockReturnValue(10_000 + heldFor);
	atOnce(['mousemove', 200 + distance], ['mouseup', 200 + distance]);
	expect(lines()).toEqual(expected);
});

test('a double click that trembles inside the selection is one all the same', () => {
	vi.spyOn(app.activeDocument.activeView, 'selectionContains').mockReturnValue(true);
	// Both messages carry the place of the press, not the 205 where the button was let go.
	atOnce(['click', 200], ['mousedown', 200, { detail: 2 }], ['mousemove', 205], ['mouseup', 205]);
	expect(lines()).toEqual([...pair('200,300', 1), ...pair('200,300', 2)]);
});

test('the server hears once where the pointer rests', async () => {
	for (const x of [200, 210, 220]) atOnce(['mousemove', x, { buttons: 0 }]);
	// Moves without a button wait until the pointer rests, so just the last of the three places is
	// sent.
	expect(opened.sent).toEqual([]);
	await expect.poll(() => opened.sent.length).toBe(1);
	expect(opened.sent[0]).not.toContain('sequence');
	expect(lines()).toEqual(['move 220,300 1 0']);
});

test('a right press asks for the menu, and the browser moves no focus', () => {
	const { canvas } = opened.sections;
	// Without `cancelable`, `defaultPrevented` would stay false whatever the handler did.
	const at = { clientX: 200, clientY: 300, button: 2, cancelable: true };
	const menu = new MouseEvent('contextmenu', at);
	const down = new MouseEvent('mousedown', at);
	canvas.dispatchEvent(down);
	canvas.dispatchEvent(menu);
	canvas.dispatchEvent(new MouseEvent('contextmenu', { ...at, shiftKey: true }));
	// Three events, one message: it comes from the plain `contextmenu`; neither the press itself
	// nor the menu with shift adds one.
	expect(lines()).toEqual(['buttondown 200,300 1 4']);
	expect([down.defaultPrevented, menu.defaultPrevented]).toEqual([true, true]);
});

function touch(type: string, clientX: number, clientY: number): void {
	const { canvas } = opened.sections;
	const finger = new Touch({ identifier: 1, target: canvas, clientX, clientY });
	// As in a browser, a lifted finger is no longer among the touches, only among the changed
	// ones.
	const targetTouches = type === 'touchend' ? [] : [finger];
	canvas.dispatchEvent(new TouchEvent(type, { targetTouches, changedTouches: [finger] }));
}

test('a finger moves the document', () => {
	const top = app.activeDocument.activeLayout.viewedRectangle.cY1;
	touch('touchstart', 200, 300);
	touch('touchmove', 200, 250);
	touch('touchmove', 200, 200);
	touch('touchend', 200, 200);
	// With equal time stamps the release also counts as a flick. The distance is read before a
	// frame can add any glide to it.
	expect(app.activeDocument.activeLayout.viewedRectangle.cY1 - top).toBeCloseTo(100, 0);
	expect(lines()).toEqual([]);
});

test('a finger on something that is selected takes that along, and the document stays', () => {
	const feature = new AbortController();
	const moved: number[] = [];
	const columnOf = ({ x }: SimplePoint) => Math.round((x * app.twipsToPixels) / app.dpiScale);
	const carried: LocalDrag = {
		scrolls: true,
		moveTo(place) {
			moved.push(columnOf(place));
			return this;
		},
		// 0 marks a regular end, -1 a drag that was called off.
		end: (place) => void moved.push(place ? 0 : -1),
	};
	const carryByFinger = ({ place }: PressPlace) => (columnOf(place) < 300 ? carried : undefined);
	pressTakers.add('objects', { carryByFinger }, feature.signal);
	const before = place();
	touch('touchstart', 200, 300);
	touch('touchmove', 250, 250);
	touch('touchmove', 300, 200);
	touch('touchend', 300, 200);
	// The first two entries are taken relative to the first, which gives 0 and 50 for the moves to
	// 250 and 300. The third is the end mark and stays as it is.
	expect(moved.map((x, at) => x - moved[0] * Number(at < 2))).toEqual([0, 50, 0]);
	expect(place()).toBe(before);
	touch('touchstart', 700, 300);
	touch('touchmove', 700, 250);
	touch('touchend', 700, 250);
	// The press at 700 finds no taker, so nothing is added to the three entries and the document
	// scrolls instead.
	expect([moved.length, place() > before]).toEqual([3, true]);
	// Takes the taker out again; it would otherwise catch the fingers of the tests below, which
	// also start at 200.
	feature.abort();
});

const place = () => app.activeDocument.activeLayout.scrollProperties.viewY;
const animated = () => opened.sections.getAnimatingSectionName();

/** 50 CSS pixels up, in so many milliseconds. */
function flick(duration: number): void {
	touch('touchstart', 200, 300);
	touch('touchmove', 200, 250);
	// Adds to the present value, so the clock keeps running forward over several flicks.
	time.mockReturnValue(time() + duration);
	touch('touchend', 200, 250);
}

test('a flicked document glides on, is held by the next touch, and goes faster with the next flick', () => {
	vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] });
	const glide = (frames: number) => {
		const from = place();
		for (let frame = 0; frame < frames; frame++) vi.advanceTimersToNextFrame();
		return (place() - from) / app.dpiScale;
	};
	// 50 pixels are far enough, but 400 ms is over the limit of 200 for a flick.
	flick(400);
	expect(animated()).toBeUndefined();

	flick(150);
	const first = glide(10);
	expect(first).toBeGreaterThan(30);
	expect(glide(10)).toBeLessThan(first);
	// The glide that this touch stops goes the same way, so its speed is added to the new one.
	flick(150);
	expect(glide(10)).toBeGreaterThan(1.5 * first);

	touch('touchstart', 200, 300);
	expect(glide(5)).toBe(0);
	touch('touchend', 200, 300);
	// The tap that held the glide was meant for the glide, so the click after it isn't sent.
	atOnce(['click', 200]);
	expect(lines()).toEqual([]);

	flick(150);
	glide(400);
	expect(animated()).toBeUndefined();
});

test('two fingers end a glide', () => {
	flick(150);
	expect(animated()).toBe(mouse.name);
	const { canvas } = opened.sections;
	const targetTouches = [200, 300].map(
		(clientX, identifier) => new Touch({ identifier, target: canvas, clientX, clientY: 300 }),
	);
	// The second finger has to clear the stored speed too, not just stop the animation.
	canvas.dispatchEvent(new TouchEvent('touchstart', { targetTouches }));
	expect([animated(), mouse.swipeVelocity]).toEqual([undefined, undefined]);
});

test('two taps are a double tap, though not at the very same place', () => {
	for (const x of [200, 215]) {
		touch('touchstart', x, 300);
		touch('touchend', x, 300);
		atOnce(['click', x]);
	}
	// Sends the double tap now instead of waiting for a possible third.
	mouse.flushPendingClick();
	expect(lines()).toEqual([...pair('200,300', 1), ...pair('215,300', 2)]);
});
