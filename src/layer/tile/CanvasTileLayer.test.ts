/*
 * Feeds a `PennarTileLayer` the text lines that a server would send, and checks the events, calls
 * and outgoing lines that follow. Before each test `openDocument` puts a fresh map and layer into
 * `opened` and `layer`, which all helpers read. Lines that leave are gathered in `opened.sent`,
 * and `sent` picks them by their verb. The layout queues its work, so tests that depend on it wait
 * for `settled` or poll before they look.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../test/testCanvas';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { sessionMessages } from '../../app/connection/messages';
import { addMessages, on } from '../../app/connection/messageTable';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { SimplePoint } from '../../geometry/SimplePoint';
import { textForm } from '../../protocol/forms';
import { VYXKey } from '../../protocol/keys';
import type { DocumentStatus } from '../../protocol/session';
import { statusUpdate } from '../../protocol/session';
import { caretMessages } from './carets/messages';
import { documentMessages } from './messages';
import { PennarTileLayer } from './PennarTileLayer';

// Once for the whole file and not before each test, since a second handler for the same message
// throws.
addMessages(sessionMessages, documentMessages, caretMessages);

let opened: TestMap;
let layer: PennarTileLayer;

/**
 * Sizes are in twips, 1440 to the inch, so a page is 8.5 by 11 inches. The pages lie below each
 * other without a gap: three make a height of 47520, and the last begins at 31680.
 */
const letter = (pages: number): DocumentStatus => ({
	type: 'text',
	width: 12240,
	height: pages * 15840,
	viewid: 1,
	partscount: 1,
	selectedpart: '0',
	pagerectangles: Array.from({ length: pages }, (_, page) => [0, page * 15840, 12240, 15840]),
});

/** As the connection does on the first "status:". */
function openDocument(pages = 3, width = 1000): void {
	opened = createTestMap();
	// A width of 0 makes the height 0 too, which stands for a frame that is hidden.
	resizeDocumentArea(width, width && 600);
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(opened.map.uiManager, { initializeSpecializedUI() {} });
	opened.map.userList = { followUser: vi.fn() } as unknown as typeof opened.map.userList;
	opened.map.initTextInput('text');
	layer = new PennarTileLayer({ docType: 'text', viewId: 1, documentWidthTwips: 12240 });
	opened.map._docLayer = layer;
	opened.map.addLayer(layer);
	layer._onMessage(statusUpdate.write(letter(pages)));
	// Only after the status has been handled, because this flag lets input through to the server.
	opened.map._docLoaded = true;
}

const sent = (verb: string) => opened.sent.filter((line) => String(line).startsWith(`${verb} `));
/** The layout has done what was queued. */
const settled = () => new Promise<void>((resolve) => app.layoutingService.onDrain(resolve));

// The arrow function matters: Vitest hands a hook its context, which would otherwise arrive as
// `pages`.
beforeEach(() => openDocument());
afterEach(() => vi.restoreAllMocks());

describe('messages of the server', () => {
	test('go to their handlers as records; what has no handler is passed over', () => {
		const states: unknown[] = [];
		opened.map.on('commandstatechanged', ({ commandName, state }) => states.push([commandName, state]));
		// Only the first equals sign separates name and value, so the state keeps its own:
		// "Heading=1".
		layer._onMessage('statechanged: .vyx:StyleApply=Heading=1');
		layer._onMessage('statechanged: {"commandName":".vyx:RowColSelCount","state":""}');
		// Without a state no event is fired, whereas the empty state above is passed on.
		layer._onMessage('statechanged: {"commandName":".vyx:Nothing"}');
		// Begins like a selection message, yet must not reach a handler by its beginning alone.
		layer._onMessage('textselectionlike: 1');
		layer._onMessage('no colon');
		addMessages([on(textForm('removesession'), (_layer, id) => states.push(id))]);
		layer._onMessage('removesession 1');
		expect(states).toEqual([['.vyx:StyleApply', 'Heading=1'], ['.vyx:RowColSelCount', ''], '1']);
		// A colon at the end doesn't make another name, so this collides with the handler added
		// above.
		expect(() => addMessages([on(textForm('removesession:'), () => {})])).toThrow('Two handlers');
	});

	test('that are malformed throw', () => {
		expect(() => layer._onMessage('invalidatecursor: {"viewId":1,')).toThrow('Unreadable JSON');
		expect(() => layer._onMessage('vyxcommandresult: no')).toThrow('Unreadable JSON');
	});

	test('about other views come with their id, once the view is known', () => {
		const caret = vi.spyOn(layer, '_onInvalidateViewCursorMsg').mockImplementation(() => {});
		const report = (viewId: unknown) => `invalidateviewcursor: ${JSON.stringify({ viewId, part: '0' })}`;
		opened.map._viewInfo.set(2, { id: 2 } as never);
		// 1 is this view itself and 3 isn't in `_viewInfo`, so neither gets through. The text "2"
		// does, and arrives as the number 2.
		for (const id of [1, 3, '2']) layer._onMessage(report(id));
		expect(caret.mock.calls.map(([id]) => id)).toEqual([2]);
	});

	// The word "true" counts like the boolean. Any other word still fires the event, but with
	// `undefined`, so listeners can tell an unclear result from a failure.
	test.each([
		['true', true],
		[false, false],
		['yes', undefined],
	])('a command result reports success %j as %j', (success, reported) => {
		const results: unknown[] = [];
		opened.map.on('commandresult', (event) => results.push(event.success));
		layer._onMessage(`vyxcommandresult: ${JSON.stringify({ commandName: '.vyx:Save', success })}`);
		expect(results).toEqual([reported]);
	});

	test('that a text could not be saved is said until somebody has read it; other failures are logged', () => {
		const log = vi.spyOn(app.console, 'error').mockImplementation(() => {});
		layer._onMessage('error: cmd=save kind=savefailed');
		// The two lists keep the ways apart: a failed save adds a notice and no log entry, the
		// syntax error below a log entry and no further notice.
		expect([opened.notices, log.mock.calls]).toEqual([['The document could not be saved.'], []]);
		layer._onMessage('error: cmd=tile kind=syntax');
		expect([opened.notices.length, log.mock.calls.length]).toEqual([1, 1]);
		expect(opened.map.isEditMode()).toBe(true);
	});

	test('a toolbar command is asked for once, until its values are there', () => {
		// Opening the document has already asked, so the count starts from there. While that
		// request is unanswered, another call adds nothing.
		const before = sent('commandvalues').length;
		layer._getToolbarCommandsValues();
		expect(sent('commandvalues')).toHaveLength(before);
		layer._onMessage('commandvalues: {"commandName":".vyx:StyleApply","commandValues":{"a":1}}');
		layer._getToolbarCommandsValues();
		expect(sent('commandvalues')).toHaveLength(before + 1);
	});

	test('after "canonicalidchange:" the tiles begin; the next one has them all sent again', () => {
		const calls: string[] = [];
		vi.spyOn(RenderManager, 'update').mockImplementation(() => void calls.push('update'));
		const refresh = vi.spyOn(RenderManager, 'refreshTilesInBackground');
		refresh.mockImplementation(() => void calls.push('refresh'));
		layer._onMessage('canonicalidchange: viewid=1 canonicalid=1 state=0');
		// `splice(0)` also empties the list, so the last expectation sees only what the second
		// message caused, and in which order.
		expect([layer._canonicalIdInitialized, ...calls.splice(0)]).toEqual([true, 'update']);
		layer._onMessage('canonicalidchange: viewid=1 canonicalid=2 state=0');
		expect(calls).toEqual(['refresh', 'update']);
	});
});

// A missing mode counts as 0 and a missing `wid` stays undefined. Parts come out as strings.
// "EMPTY" means everything: a rectangle from the origin with the largest safe integer as its width
// and height.
test.each([
	[
		'invalidatetiles: part=0 mode=0 x=-15 y=1200 width=1200 height=600 wid=42',
		['0', 0, 42, [-15, 1200, 1200, 600]],
	],
	['invalidatetiles: part=-1 x=0 y=0 width=10 height=10', ['-1', 0, undefined, [0, 0, 10, 10]]],
	['invalidatetiles: 100, 200, 300, 400', ['0', 0, undefined, [100, 200, 300, 400]]],
	['invalidatetiles: EMPTY, 0, 0 wid=42', ['0', 0, 42, [0, 0, 2 ** 53 - 1, 2 ** 53 - 1]]],
	['invalidatetiles: EMPTY', ['0', 0, undefined, [0, 0, 2 ** 53 - 1, 2 ** 53 - 1]]],
])('%s', (textMsg, [part, mode, wid, rectangle]) => {
	const invalidate = vi.spyOn(RenderManager, 'overlapInvalidatedRectangleWithView');
	expect(layer.filterSlurpedMessage({ textMsg })).toBe(true);
	const call = invalidate.mock.calls[0];
	expect([...call.slice(0, 3), call[3].toArray()]).toEqual([part, mode, wid, rectangle]);
});

describe('zoom', () => {
	// Level 10 has 3840 twips to 256 pixels, and each level divides by 1.2: level 12 gives 3840 /
	// 1.44 = 2666.7, rounded to 2667. The scale comes from the rounded width, so that tiles and
	// pixels agree. A `dpiScale` of 2 halves the width.
	test.each([
		[1, 10, 3840, 256 / 3840],
		[1, 12, 2667, 256 / 2667],
		[2, 10, 1920, 256 / 1920],
		[2, 9, 2304, 256 / 2304],
	])('at dpiScale %d, a tile of level %d is %d twips wide', (dpiScale, level, width, scale) => {
		app.dpiScale = dpiScale;
		const other = new PennarTileLayer({ docType: 'text', viewId: 1 });
		other._tileZoom = level;
		other._updateTileTwips();
		expect([app.tile.size.x, app.tile.size.y, app.twipsToPixels]).toEqual([width, width, scale]);
	});

	test('opens with the page as wide as the window, and a resize leaves the zoom alone', async () => {
		// 1000 of 816 pixels: one level of 1.2.
		expect(opened.map.getZoom()).toBe(11);
		resizeDocumentArea(1600, 600);
		await expect.poll(() => app.activeDocument.activeLayout.frameSize.cX).toBe(1600);
		expect(opened.map.getZoom()).toBe(11);
		app.activeDocument.activeLayout.adjustViewZoomLevel();
		// 1600 / 816 is 1.96, which lies between 1.2³ = 1.73 and 1.2⁴ = 2.07. The lower level is
		// taken, so the page still fits: 10 + 3.
		expect(opened.map.getZoom()).toBe(13);
	});

	test('in a hidden frame the page is fitted when it shows', async () => {
		openDocument(3, 0);
		// Without a width there is nothing to fit to, so the level stays at 10 until the frame
		// gets a size.
		expect(opened.map.getZoom()).toBe(10);
		resizeDocumentArea(1000, 600);
		await expect.poll(() => opened.map.getZoom()).toBe(11);
	});

	test('the server hears once of the tile size and of the visible area', async () => {
		app.activeDocument.activeLayout.sendClientVisibleArea(true);
		await settled();
		expect(sent('clientzoom')).toEqual([
			'clientzoom tilepixelwidth=256 tilepixelheight=256 tiletwipwidth=3200 tiletwipheight=3200 dpiscale=1 zoompercent=120',
		]);
		expect(sent('clientvisiblearea')).toHaveLength(1);
		// Makes the layer forget what it has reported; the next update then sends both lines
		// again, although nothing has changed.
		layer._resetClientVisArea();
		app.activeDocument.activeLayout.updateViewData();
		expect([sent('clientzoom').length, sent('clientvisiblearea').length]).toEqual([2, 2]);
	});
});

test('the pointer takes plain names: others could fetch something from elsewhere', () => {
	openDocument();
	for (const name of ['text', 'url(http://elsewhere.example/a.png), auto']) layer._onMousePointerMsg(name);
	expect(layer._coreMousePointer).toBe('');
	// A keyword with a hyphen is a plain name too; a check for letters alone would fail here.
	layer._onMousePointerMsg('not-allowed');
	expect(layer._coreMousePointer).toBe('not-allowed');
});

test('a page that comes to a short document is placed and asked for', async () => {
	openDocument(1);
	// The layout for one page must be finished first, so that the second status changes a document
	// already laid out.
	await settled();
	layer._onMessage(statusUpdate.write(letter(2)));
	await settled();
	const { activeLayout, fileSize } = app.activeDocument;
	expect(fileSize.y).toBe(2 * 15840);
	expect(activeLayout.viewSize.y).toBe(2 * 15840);
	expect(app.file.pennar.pageRectangleList).toHaveLength(2);
});

test('scrolls to a position only on the axis on which it is out of sight', async () => {
	await settled();
	const layout = app.activeDocument.activeLayout;
	const left = layout.viewedRectangle.pX1;
	// At level 11 a pixel is 12.5 twips, so 600 pixels show 7500 of them and 20000 is out of
	// sight. Across, 1440 twips are 115 pixels, well within the 1000. The second position lies
	// only 8 pixels lower.
	layer.scrollToPos(new SimplePoint(1440, 20000));
	expect(layout.viewedRectangle.pX1).toBe(left);
	expect(layout.viewedRectangle.containsY(20000)).toBe(true);
	const top = layout.viewedRectangle.y1;
	layer.scrollToPos(new SimplePoint(1440, 20100));
	expect(layout.viewedRectangle.y1).toBe(top);
});

describe('input', () => {
	test('messages are numbered in the order in which they leave; a hover has no number', () => {
		layer._postMouseEvent('buttondown', 1500, 3000, 1, 1, 0);
		layer._postMouseEvent('move', 1510, 3000, 1, 1, 0);
		layer._postMouseEvent('move', 1500, 3000, 1, 0, 0);
		layer.postKeyboardEvent('input', 13, VYXKey.RETURN);
		opened.map.setWinId(7);
		layer.postKeyboardEvent('up', 0, VYXKey.RETURN);
		// The lines are grouped by verb here, so only the sequence numbers show the order across
		// verbs. The hover uses up no number, since the key after it gets 3, and a key for a
		// window carries none.
		expect([...sent('mouse'), ...sent('key'), ...sent('windowkey')]).toEqual([
			'mouse type=buttondown x=1500 y=3000 count=1 buttons=1 modifier=0 sequence=1',
			'mouse type=move x=1510 y=3000 count=1 buttons=1 modifier=0 sequence=2',
			'mouse type=move x=1500 y=3000 count=1 buttons=0 modifier=0',
			'key type=input char=13 key=1280 sequence=3\n',
			'windowkey id=7 type=up char=0 key=1280\n',
		]);
		expect(opened.map.userList.followUser).toHaveBeenCalledExactlyOnceWith(1, false);
	});

	test('is dropped before the document is loaded', () => {
		opened.map._docLoaded = false;
		layer._postMouseEvent('buttondown', 0, 0, 1, 1, 0);
		layer.postKeyboardEvent('input', 13, VYXKey.RETURN);
		expect([...sent('mouse'), ...sent('key')]).toEqual([]);
	});

	// 16384 comes out as 8192, while 4096 passes through. LEFT loses its 8192 on becoming HOME,
	// but UP keeps it. A key without these stays as it is.
	test.each([
		[8192 + VYXKey.LEFT, VYXKey.HOME],
		[8192 + 4096 + VYXKey.UP, 8192 + 4096 + VYXKey.HOME],
		[16384 + 4096 + VYXKey.RIGHT, 8192 + 4096 + VYXKey.RIGHT],
		[VYXKey.LEFT, VYXKey.LEFT],
	])('on a Mac, key %d means %d', (pressed, meant) => {
		const mac = Browser.mac;
		Object.assign(Browser, { mac: true });
		layer.postKeyboardEvent('input', 0, pressed);
		// `restoreAllMocks` doesn't undo a plain assignment. Put back before the expectation, so
		// that a failing one doesn't leave later tests on a Mac.
		Object.assign(Browser, { mac });
		expect(sent('key')).toEqual([`key type=input char=0 key=${meant} sequence=1\n`]);
	});
});

test('a closed document hears nothing more, and another one can be opened', async () => {
	const log = vi.spyOn(app.console, 'error');
	const { map } = opened;
	await settled();
	map.removeLayer(layer);
	const { activeLayout } = app.activeDocument;
	const rebuild = vi.spyOn(activeLayout, 'rebuildSingleWindowView');
	const update = vi.spyOn(RenderManager, 'update');
	// Lines sent up to and during the removal don't count.
	opened.sent.length = 0;

	// A listener that outlived the layer would rebuild the view, update tiles, send a line or log
	// an error, and each of these is watched.
	map.fire('zoomend').fire('messagesdone').fire('sizeincreased').fire('scrollby', { x: 0, y: 100 });
	map.setPermission('readonly');
	app.events.fire('resize');
	window.dispatchEvent(new Event('blur'));
	window.dispatchEvent(new Event('focus'));
	await settled();
	expect([rebuild.mock.calls, update.mock.calls, opened.sent, log.mock.calls]).toEqual([[], [], [], []]);
	expect([app.sectionContainer.sections, document.getElementById('document-canvas')]).toEqual([[], null]);

	layer = new PennarTileLayer({ docType: 'text', viewId: 2 });
	map._docLayer = layer;
	map.addLayer(layer);
	layer._onMessage(statusUpdate.write(letter(1)));
	await settled();
	// The height is that of one page and not the 47520 of the closed document, so nothing of it
	// has stayed behind in the size.
	expect([app.activeDocument.fileSize.y, log.mock.calls]).toEqual([15840, []]);
});
