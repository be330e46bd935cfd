/*
 * Plays the server to a spreadsheet layer: text messages go in through `layer._onMessage` or
 * `_onStatusMsg`, and what comes out is read from the state of `app`, from the canvas and from the
 * messages that `opened.sent` has recorded. A fresh map and layer with two sheets are built before
 * each test, and the helpers turn columns and rows into the twips of the protocol. Some state is
 * shared by the whole page, above all the input sequence by which reports of the cell cursor are
 * told old from new, so it has to grow from one test to the next. Where messages leave later than
 * the call that causes them, the expectations poll.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../test/testCanvas';
import { createTestMap, type TestMap } from '../../../../test/testMap';
import { addMessages } from '../../../app/connection/messageTable';
import { Outbox } from '../../../app/connection/Outbox';
import { ViewLayoutTavlo } from '../../../app/view/ViewLayoutTavlo';
import { CellCursorSection } from '../../../canvas/sections/cells/CellCursorSection';
import type {
	CellRangeMarkerSection,
	SheetCellRanges,
} from '../../../canvas/sections/cells/CellRangeMarkerSection';
import type { ScrollSection } from '../../../canvas/sections/scrolling/ScrollSection';
import { UserList } from '../../../control/header/UserList';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import {
	cellCursorCommand,
	cellRanges,
	sheetGeometry,
	sheetGeometryCommand,
	withinCells,
	writeCell,
} from '../../../protocol/cells';
import { textInput } from '../../../protocol/input';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import { type DocumentStatus, status } from '../../../protocol/session';
import { noSelection } from '../../../selection/noSelection';
import { LocalCellCursor } from '../../LocalCellCursor';
import { caretMessages } from '../carets/messages';
import { documentMessages } from '../messages';
import { partMessages } from '../slides/messages';
import { sheetMessages } from './messages';
import { TavloTileLayer } from './TavloTileLayer';
import '../../../dom/theme.css';

// `say` hands over plain lines, so the tables for the words used below have to be registered
// before the first layer gets one.
addMessages(documentMessages, caretMessages, partMessages, sheetMessages);

/**
 * One cell in twips. With 15 twips to a pixel at the default zoom, 1500 by 300 makes 100 by 20
 * pixels, the unit of the pixel numbers in the expectations.
 */
const [WIDTH, HEIGHT] = [1500, 300];
/** The room that they take, in pixels. */
const HEADERS = [49, 20];
/**
 * Both are replaced before each test, so helpers read them when called and must not keep them.
 */
let opened: TestMap;
let layer: TavloTileLayer;
/** The page counts on from document to document. */
let newest = 0;

/** "Name" or "Name#hash". */
const sheets = (...names: string[]): DocumentStatus => ({
	type: 'spreadsheet',
	width: 100 * WIDTH,
	height: 100_000 * HEIGHT,
	viewid: 1,
	partscount: names.length,
	selectedpart: '0',
	parts: names.map((text) => {
		// "New#One" gives the name New with the hash One. "One" alone serves as both, so such a
		// sheet keeps its identity wherever it stands in the list.
		const [name, hash = name] = text.split('#');
		return { name, hash, visible: 1 };
	}),
});
/**
 * The layer gets the fields and also the text that they make. The view id is 1 like the layer's
 * own, so the status speaks of this view, and it claims that sheet 0 is selected whatever the user
 * has picked.
 */
const tellStatus = (...names: string[]) => {
	const fields = sheets(...names);
	layer._onStatusMsg(fields, status.write(fields));
};
/**
 * `cell(2, 1)` has the area 3000, 300, 1500, 300. The area counts with the default sizes, also
 * after `tellGeometry` has made columns wider.
 */
const cell = (column: number, row: number) => ({
	column,
	row,
	area: withinCells([column * WIDTH, row * HEIGHT, WIDTH, HEIGHT]),
});
const say = (line: string) => layer._onMessage(line);
/**
 * Without a sequence the report carries no `inputSequence`, as when the server speaks unasked.
 * With one, it says up to which input of this view the server has come.
 */
const moveTo = (column: number, row: number, sequence = '') =>
	say(`cellcursor: ${writeCell(cell(column, row))}${sequence && ` inputSequence=${sequence}`}`);
/**
 * Counted in cells: `select(5, 1, 1, 1)` sends 7500, 300, 1500, 300.
 */
const select = (x: number, y: number, width: number, height: number) =>
	say(`cellselectionarea: ${withinCells([x * WIDTH, y * HEIGHT, width * WIDTH, height * HEIGHT])}`);
/**
 * Each entry ends a run at the index that it names. `1500:99 ` gives the columns 0 to 99 one size.
 * In `hidden`, the leading 0 says that the first run is shown and each further entry flips that:
 * `0:4 5 99 ` shows 0 to 4, hides 5 and shows 6 to 99.
 */
const axis = (size: number, last: number, hidden = '') => ({
	sizes: `${size}:${last} `,
	hidden: `0:${hidden}${last} `,
	filtered: `0:${last} `,
});
/**
 * `hidden` goes to columns and rows alike, while `width` changes the columns only.
 */
const tellGeometry = (hidden?: string, width = WIDTH) =>
	say(
		sheetGeometry.write({
			commandName: sheetGeometryCommand,
			part: 0,
			maxtiledcolumn: '99',
			maxtiledrow: '99999',
			columns: axis(width, 99, hidden),
			rows: axis(HEIGHT, 99_999, hidden),
		}),
	);
/**
 * Several keys are posted one after the other with nothing from the server in between, so the
 * later ones rely on what the layer has worked out itself.
 */
const press = (...keys: number[]) => {
	for (const key of keys) layer.postKeyboardEvent('input', 0, key);
};
/**
 * Read anew at each call, as scrolling and zooming change it.
 */
const view = () => app.activeDocument.activeLayout.viewedRectangle;
const arrow = () => app.sectionContainer.getSectionWithName('tavlo validity dropdown');
/**
 * The blank after the word keeps out longer words that begin in the same way.
 */
const sent = (word: string) => opened.sent.filter((line) => String(line).startsWith(`${word} `));

/** Two sheets; the first ten columns and thirty rows are in sight, as a cell is 100 by 20 pixels. This is view 1. */
beforeEach(() => {
	opened = createTestMap();
	const { map } = opened;
	// The headers come on top, which leaves exactly 1000 by 600 pixels for cells.
	resizeDocumentArea(1000 + HEADERS[0], 600 + HEADERS[1]);
	Object.assign(app, { dpiScale: 1, roundedDpiScale: 1 });
	Object.assign(app.definitions, { graphicSelection: noSelection });
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(map.uiManager, { initializeSpecializedUI() {}, getHighlightMode: () => false });
	map.userList = new UserList();
	map.initTextInput('spreadsheet');
	// A static field, so a value left by an earlier test would last.
	CellCursorSection.slideTime = CellCursorSection.initialSlideTime;
	layer = new TavloTileLayer({ docType: 'spreadsheet', viewId: 1, documentWidthTwips: 100 * WIDTH });
	map._docLayer = layer;
	map.addLayer(layer);
	tellStatus('One', 'Two');
	map._docLoaded = true;
	// `LocalCellCursor` outlives the layer and passes over reports older than the last one it
	// knows. A start 1000 higher per document keeps the numbers of the last test from making the
	// reports of this one look old or new.
	app.file.inputSequence = newest += 1000;
	LocalCellCursor.takeReport(newest);
	tellGeometry();
	// Answers the request that the status has caused. From here on the cursor stands in cell 0,0
	// of the first sheet.
	say(`commandvalues: {"commandName":".vyx:CellCursor","commandValues":"${writeCell(cell(0, 0))}"}`);
});
afterEach(() => vi.restoreAllMocks());

describe('a sheet', () => {
	test('opens at the default zoom, with the first cell asked for once, and is painted from then on', () => {
		expect(app.map.getZoom()).toBe(10);
		// `_takeStatus` asks while no first cell cursor has come. The answer in the setup ends
		// that, so a second request would mean that something else asks too.
		expect(opened.sent.filter((line) => String(line).includes(cellCursorCommand.name))).toHaveLength(1);
		expect(app.sectionContainer.drawingAllowed()).toBe(true);
		// Neither of the two may fit the zoom to the width of a sheet, which has 100 columns and
		// would become tiny.
		layer._fitWidthZoom();
		app.activeDocument.activeLayout.adjustViewZoomLevel();
		expect(app.map.getZoom()).toBe(10);
	});

	test('asks for few of the rows that pass by while somebody scrolls fast, and for the last ones', async () => {
		const { activeLayout } = app.activeDocument;
		// A busy machine takes longer than usual for so many moves.
		const interval = ViewLayoutTavlo.visibleAreaRequestIntervalMs;
		ViewLayoutTavlo.visibleAreaRequestIntervalMs = 2000;
		// The interval is static. Putting it back here works also when an expectation fails.
		onTestFinished(() => {
			ViewLayoutTavlo.visibleAreaRequestIntervalMs = interval;
		});
		// Empties the array in place, since the map goes on writing into the same one.
		opened.sent.length = 0;
		// Twenty steps of 600 pixels end at pixel 12,000, which is 180,000 twips. Two messages are
		// the limit: one may leave at once, and the last has to name the final place.
		for (let i = 0; i < 20; i++) activeLayout.scroll(0, 600);
		await expect
			.poll(() => sent('clientvisiblearea').at(-1))
			.toBe(`clientvisiblearea x=0 y=${20 * 600 * 15} width=15000 height=9000`);
		expect(sent('clientvisiblearea').length).toBeLessThanOrEqual(2);
	});

	test('keeps the cell cursor where it is when it is zoomed, else the selected cells', () => {
		const placeOf = (x: number, y: number) => {
			const { v1X, v1Y } = layer.sheetGeometry!.getCellSimpleRectangle(x, y);
			return [v1X, v1Y];
		};
		// The view then begins at 700, 500, and cell 10,40 at 1000, 800 is inside it, so the
		// cursor is what the zoom holds on to.
		app.activeDocument.activeLayout.scroll(700, 500);
		moveTo(10, 40);
		let before = placeOf(10, 40);
		app.activeDocument.activeLayout.applyZoom(12);
		expect(placeOf(10, 40)).toEqual(before);

		// This leaves the cell cursor far above the view, so that the selection takes over as the
		// fixed point.
		app.activeDocument.activeLayout.scroll(0, 5000);
		const row = layer.sheetGeometry!.getViewRowRange().start + 5;
		select(10, row, 2, 2);
		// The selection covers two columns and two rows, so the upper left corner of its last cell
		// is its centre, and that point has to stay.
		before = placeOf(11, row + 1);
		app.activeDocument.activeLayout.applyZoom(10);
		expect(placeOf(11, row + 1)).toEqual(before);
	});

	test('that is shown hides the cursor of the last one until its own is known', () => {
		moveTo(2, 2);
		// The choice is shown before the server answers, but where the cell cursor stands on that
		// sheet is not known yet.
		app.map.setPart(1);
		expect(app.tavlo.cellCursor.visible).toBe(false);
		moveTo(0, 0);
		expect(app.tavlo.cellCursor).toMatchObject({ visible: true, sheet: 1 });
		// The server hasn't heard of the choice yet.
		tellStatus('One', 'Two');
		// The status names sheet 0, yet the pick is still pending, so `_sheetChosen` keeps sheet 1
		// and sends no second request because its index hasn't changed.
		expect(layer._selectedPart).toBe(1);
		say('setpart: part=1');
		expect(layer._selectedPart).toBe(1);
	});

	// The shown sheet is Two, at index 1. In the first case its hash leads to index 2. In the
	// second its old hash belongs to One now, at index 1, and only the name leads to 2. In the
	// third no index is left, so the view takes the server's sheet 0 and has no cell to go back
	// to.
	test.each([
		[
			'is found by its identity',
			['New', 'One', 'Two'],
			2,
			['setclientpart part=2'],
			['selectcellrange from=3,7 to=3,7'],
		],
		[
			'is found by its name, where others have its hash now',
			['New#One', 'One#Two', 'Two#Three'],
			2,
			['setclientpart part=2'],
			['selectcellrange from=3,7 to=3,7'],
		],
		['is gone', ['One'], 0, [], []],
	])('that was shown when the connection broke %s', async (_, names, part, requests, returns) => {
		app.map.setPart(1);
		say('setpart: part=1');
		moveTo(3, 7);
		// Drops the request that the choice of the sheet has sent, so that only what the return
		// causes is counted.
		opened.sent.length = 0;
		// The flag is up for the status alone: `_takeStatus` reads it to tell a return from an
		// ordinary change of the sheets.
		Object.assign(app.socket, { _reconnecting: true });
		tellStatus(...names);
		Object.assign(app.socket, { _reconnecting: false });
		layer._clearSelections();
		expect(layer._returnToCaret()).toBe(returns.length > 0);
		expect([layer._selectedPart, sent('setclientpart')]).toEqual([part, requests]);
		// The cells leave later than the call, hence the poll. The sequence number differs from
		// run to run and is cut off.
		await expect
			.poll(() => sent('selectcellrange').map((line) => String(line).split(' sequence')[0]))
			.toEqual(returns);
		if (!returns.length) return;
		// The server's new view begins in the first cell.
		moveTo(0, 0);
		// The report for 0,0 has no sequence, so it can't count as the answer to the request for
		// 3,7. Taking it would throw the user back to the first cell.
		expect(app.tavlo.cellCursor.address.toArray()).toEqual([3, 7]);
		// This one names the newest input, so the server has caught up and the local place is no
		// longer ahead of it.
		moveTo(3, 7, String(app.file.inputSequence));
		expect(LocalCellCursor.isStale()).toBe(false);
	});

	test('is asked for again when the line may have lost the answer', () => {
		app.map.setPart(1);
		Object.assign(app.socket, { _reconnecting: true });
		// With `reattached` the server still has the old view, so `_sheetAfterDrop` stays out and
		// `_sheetChosen` repeats the request.
		const fields = { ...sheets('One', 'Two'), selectedpart: '1', reattached: true };
		layer._onStatusMsg(fields, status.write(fields));
		Object.assign(app.socket, { _reconnecting: false });
		expect(sent('setclientpart')).toEqual(Array(2).fill('setclientpart part=1'));
		say('setpart: part=1');
		// One answer has to be enough for two requests. The first pick was taken out of the list
		// before the second was added, or one would remain and hold back later choices of the
		// server.
		expect(layer._pendingPartPicks).toEqual([]);
	});

	test('lets the view follow the cell cursor after a drop, also where the server has lost the choice', () => {
		for (const part of [1, 0]) app.map.setPart(part);
		// Two choices without an answer: the switch still waits for "setpart:" before it lets the
		// view follow the cursor.
		expect(layer._sheetSwitch).toMatchObject({ restorePart: 0, setPartRecvd: false });
		Object.assign(app.socket, { _reconnecting: true });
		tellStatus('One', 'Two');
		Object.assign(app.socket, { _reconnecting: false });
		// The server is on sheet 0 already, so no request goes out and no "setpart:" would come.
		// `_sheetAfterDrop` therefore confirms the sheet itself. Otherwise the view would stay
		// where it is for good.
		expect(layer._sheetSwitch.setPartRecvd).toBe(true);
	});

	test('is the one that people found when they came back, with all that they have written since behind it', () => {
		moveTo(3, 7);
		// Notes cell 3,7. The cursor is in 3,8 when the return is made, but `true` asks for the
		// noted cell, from which the later input starts.
		layer._noteReturn();
		moveTo(3, 8);
		opened.sent.length = 0;
		layer._returnToCaret(true);
		expect(String(sent('selectcellrange')[0])).toContain('from=3,7 to=3,7');
	});

	test('takes no letters after a drop that were to follow a half written text', () => {
		const outbox = new Outbox(() => false);
		const _warnOfMissingInput = vi.fn();
		Object.assign(app.socket, { outbox, _warnOfMissingInput });
		moveTo(3, 7);
		say('cursorvisible: true');
		outbox.send(textInput.write({ id: '0', text: 'w' }));
		// The text cursor is visible, so the letter that hasn't left is dropped and the user is
		// warned once. The cell cursor is visible too, so its cell is asked for and the result is
		// true.
		expect(layer._returnToCaret()).toBe(true);
		expect([outbox.forget(), _warnOfMissingInput.mock.calls.length]).toEqual([false, 1]);
	});

	test('that was chosen while others put one in before it is asked for again, at its new place', () => {
		app.map.setPart(1);
		// Two moves from index 1 to 2. The request for part 1 now means One on the server's side,
		// so a second one for part 2 follows it.
		tellStatus('New', 'One', 'Two');
		expect([layer._selectedPart, sent('setclientpart')]).toEqual([
			2,
			['setclientpart part=1', 'setclientpart part=2'],
		]);
		// The answer to the first request is another sheet now.
		say('setpart: part=1');
		// Two answers are due. The first belongs to the outdated request and must not move the
		// view.
		expect(layer._selectedPart).toBe(2);
		say('setpart: part=2');
		app.map.setPart(1);
		// The chosen sheet One is gone, which empties the list of pending picks. With nothing
		// pending, the next "setpart:" is the server's own choice and is followed.
		tellStatus('New', 'Two');
		say('setpart: part=1');
		expect(layer._selectedPart).toBe(1);
	});

	test('comes back where it was left, wherever it has been moved, until the server has confirmed it', () => {
		app.activeDocument.activeLayout.scrollTo(300, 4000);
		app.map.setPart(1);
		say('setpart: part=1');
		moveTo(0, 0);
		expect([view().pX1, view().pY1]).toEqual([0, 0]);
		// One moves from index 0 to 2 and Two from 1 to 0. What was remembered of each sheet has
		// to move along, or One would open with another sheet's place.
		tellStatus('Two', 'New', 'One');
		app.map.setPart(2);
		expect([view().pX1, view().pY1]).toEqual([300, 4000]);
		// Row 1 is far above the view at 4000, but a report that comes before "setpart:" mustn't
		// undo the restored place. After the confirmation, the move to row 2 scrolls up to 0.
		moveTo(1, 1);
		expect(view().pY1).toBe(4000);
		say('setpart: part=2');
		moveTo(1, 2);
		expect(view().pY1).toBe(0);
	});
});

test('whoever has gone from a cell to a toolbar stays there when others make columns wider', () => {
	say('cursorvisible: true');
	say('invalidatecursor: {"viewId":1,"rectangle":"30, 30, 0, 240"}');
	const toolbar = document.createElement('div');
	toolbar.role = 'toolbar';
	const button = document.createElement('button');
	toolbar.append(button);
	document.body.append(toolbar);
	button.focus();
	// New geometry and a cursor message caused by view 2 both touch the text cursor of this view,
	// and neither may take the focus from the button.
	tellGeometry('', 2 * WIDTH);
	say('invalidatecursor: {"viewId":1,"editorViewId":2,"rectangle":"40, 30, 0, 240"}');
	expect(document.activeElement).toBe(button);
	// Somebody puts a row in, just after this person has written.
	Object.assign(app.socket, { _lastDoing: performance.now() - 100 });
	say('cursorvisible: false');
	moveTo(0, 1);
	expect(document.activeElement).toBe(button);
	// The last act of this person now lies a moment ahead of the clock, so the move counts as
	// their own and the map gets the focus. With one 100 ms back it did not.
	Object.assign(app.socket, { _lastDoing: performance.now() + 1 });
	moveTo(0, 2);
	expect(app.map.hasFocus()).toBe(true);
});

describe('the cell cursor', () => {
	test('is brought into sight as far as it takes, when this view has moved it', () => {
		moveTo(0, 30);
		// Row 30 ends at 620. The view is 600 high and the scroll bar takes 16 of it, so it moves
		// by 620 − 584 = 36, just enough.
		expect(view().pY1).toBe(20 + 16);
		moveTo(0, 5);
		expect(view().pY1).toBe(20 + 16);
		// From far away to the middle, clear of the scroll bar.
		moveTo(0, 500);
		// Row 500 begins at 10,000. Half of the free height, (600 − 20 − 16) / 2 = 282, goes above
		// it, which gives 9718. For row 5 the same sum falls below zero and stops at 0.
		expect(view().pY1).toBe(500 * 20 - (600 - 20 - 16) / 2);
		moveTo(0, 5);
		expect(view().pY1).toBe(0);
		app.activeDocument.activeLayout.scrollTo(0, 2000);
		// The cursor was in this cell already, so the report is no move and the view stays where
		// the user has scrolled it.
		moveTo(0, 5);
		expect(view().pY1).toBe(2000);
		// While another user is followed, the own cursor doesn't pull the view.
		app.setFollowingUser(2);
		moveTo(0, 6);
		expect(view().pY1).toBe(2000);
	});

	test('takes nobody along who does nothing, when others put rows in before it', () => {
		moveTo(0, 5);
		select(0, 5, 1, 2);
		app.activeDocument.activeLayout.scrollTo(0, 2000);
		// After ten seconds without an own act, the move from row 5 to 6 is put down to others:
		// the cursor changes and the view doesn't.
		Object.assign(app.socket, { _lastDoing: performance.now() - 10_000 });
		moveTo(0, 6);
		select(0, 6, 1, 2);
		expect([app.tavlo.cellCursor.address.y, view().pY1]).toEqual([6, 2000]);
		// A key makes the next report, with its sequence, an answer to this user, and the view
		// goes to the cursor again.
		press(VYXKey.DOWN | VYXModifier.CTRL);
		moveTo(0, 7, String(app.file.inputSequence));
		expect(view().pY1).toBe(0);
	});

	test('glides from cell to cell, and jumps to another sheet', () => {
		// The slide takes its time from the timeline of the document, so a fixed clock allows
		// looking at single moments of it.
		const clock = vi.spyOn(document.timeline, 'currentTime', 'get').mockReturnValue(1000);
		const drawn = () => layer._cellCursorSection.getDrawnRectangle()?.toArray();
		moveTo(1, 1);
		clock.mockReturnValue(2000);
		moveTo(2, 1);
		// No time has passed since the report, so the cursor is still drawn in the cell that it
		// leaves.
		expect(drawn()).toEqual([WIDTH, HEIGHT, WIDTH, HEIGHT]);
		clock.mockReturnValue(2000 + CellCursorSection.slideTime / 2);
		// A report of the same cell lets it go on.
		moveTo(2, 1);
		// Halfway through the time it has gone three quarters of the way: it starts fast and ends
		// slowly. The precision of −1 allows 5 twips. If the repeated report began a new slide,
		// the place would be further back.
		expect(drawn()![0]).toBeCloseTo(1.75 * WIDTH, -1);
		clock.mockReturnValue(3000);
		expect(drawn()).toEqual([2 * WIDTH, HEIGHT, WIDTH, HEIGHT]);
		// A slide between cells of two sheets would have no meaning, so the cursor is in its place
		// at once.
		app.map.setPart(1);
		moveTo(0, 0);
		expect(drawn()).toEqual([0, 0, WIDTH, HEIGHT]);
	});

	test('stays as large as its cell while the view zooms', () => {
		moveTo(1, 1);
		moveTo(2, 1);
		// A slide under way would change the drawn rectangle by itself and blur what the zoom does
		// to it.
		layer._cellCursorSection.endSlide();
		const { context } = app.sectionContainer;
		const widths: number[] = [];
		vi.spyOn(context, 'strokeRect').mockImplementation((_left, _top, width) => {
			// The rectangle is drawn under a scaling transform, so the width on the screen is the
			// product of both: 100 pixels at a factor of 1.5 are 150.
			widths.push(width * context.getTransform().a);
		});
		app.activeDocument.activeLayout.beginZoom();
		app.activeDocument.activeLayout.stepZoom(1.5);
		app.sectionContainer.redrawNow();
		expect(widths).toContain(150);
	});

	test('has an arrow while it stands on a cell with a list of valid values', () => {
		moveTo(2, 5);
		say('validitylistbutton: 2, 5, 1');
		// The right edge of column 2 is at 300, and row 5 reaches from 100 to 120.
		expect(arrow()?.position).toEqual([300, 104]);
		// A message for another cell leaves the arrow of this one alone.
		say('validitylistbutton: 1, 1, 0');
		expect(arrow()).toBeDefined();
		moveTo(3, 5);
		expect(arrow()).toBeUndefined();
		// Coming back brings the arrow again without a new message, so the cell with the list is
		// remembered until the server takes it back.
		moveTo(2, 5);
		expect(arrow()).toBeDefined();
		say('validitylistbutton: 2, 5, 0');
		expect(arrow()).toBeUndefined();
	});
});

describe('ahead of the server, the cell cursor', () => {
	const { SHIFT, CTRL } = VYXModifier;
	// Gives "column,row" and, if there is a selection, ":left,top-right,bottom" with the end
	// excluded. The first pair are indexes, the rest are distances in cell sizes. Hidden ones take
	// no room, so after column 5 is hidden, column 6 ends at 6, not at 7.
	const place = () => {
		const { address } = app.tavlo.cellCursor;
		const { x1, y1, x2, y2 } = layer._cellSelectionArea ?? new SimpleRectangle(0, 0, 0, 0);
		const end = x2 ? `:${x1 / WIDTH},${y1 / HEIGHT}-${x2 / WIDTH},${y2 / HEIGHT}` : '';
		return `${address.x},${address.y}${end}`;
	};
	// Sends the text and notes it as typed, as the input field would, so the cell counts as being
	// written from then on.
	const type = (text: string) => {
		app.map._textInput._sendText(text);
		app.map._textInput._noteTyped(text);
	};
	/** The server has handled everything, and names the cell. */
	const answer = (column: number, row: number, sequence = app.file.inputSequence) =>
		moveTo(column, row, String(sequence));
	/** Of both, the sixth one is hidden. */
	beforeEach(() => {
		tellGeometry('4 5 ');
		// Answers with the newest sequence, so that the place is known and moves can be made
		// without the server.
		answer(2, 2);
	});

	test('moves and selects at once, over what is hidden, and older reports leave it there', async () => {
		const { inputSequence } = app.file;
		const ranges = () => sent('selectcellrange').map((line) => /from=\S+ to=\S+/.exec(String(line))![0]);
		const before = ranges().length;
		layer.moveCellCursorHere(1, 0);
		await expect.poll(() => ranges().slice(before)).toEqual(['from=3,2 to=3,2']);
		// Lets a frame pass, so that the steps below go into messages of their own and not into
		// the one for the first move.
		await new Promise(requestAnimationFrame);
		layer.extendCellSelectionHere(0, 1);
		layer.extendCellSelectionHere(1, 0);
		layer.extendCellSelectionHere(1, 0);
		// Down covers the rows 2 and 3. Right goes to column 4 and then over the hidden 5 to
		// column 6, which ends at 6 widths.
		expect(place()).toBe('3,2:3,2-6,4');
		// Both the report with an older sequence and the one without any would undo the selection
		// that the user has already been shown.
		answer(3, 2, inputSequence + 1);
		say(`cellselectionarea: EMPTY inputSequence=${inputSequence + 1}`);
		say('cellselectionarea: EMPTY');
		expect(place()).toBe('3,2:3,2-6,4');
		// One message a frame is enough.
		await expect.poll(() => ranges().at(-1)).toBe('from=3,2 to=6,3');
		expect(ranges().length - before).toBeLessThanOrEqual(3);
	});

	test('goes on by the rows that the view shows whole, and the view with it', () => {
		layer.pageCellCursorHere(1);
		// Thirty shown rows on from row 2 is row 33, as the hidden row 5 isn't counted. The view
		// goes on by 30 rows of 20 pixels, to 600.
		expect([place(), view().pY1]).toEqual(['2,33', 600]);
		// 610 pixels hold thirty whole rows and half of another, which doesn't count.
		resizeDocumentArea(1000 + HEADERS[0], 610 + HEADERS[1]);
		layer.pageCellCursorHere(1);
		layer.pageCellSelectionHere(-1);
		// Down from 33 to 63, then the selection goes back to row 33. With one hidden row before
		// them, 33 begins at 32 heights and 63 ends at 63.
		expect([place(), view().pY1]).toEqual(['2,63:2,32-3,63', 600]);
		layer.pageCellCursorHere(-1);
		layer.pageCellCursorHere(-1);
		layer.pageCellCursorHere(-1);
		// Page up leads from 63 to 33, to 2 and then to 0, where both the cursor and the view
		// stop.
		expect([place(), view().pY1]).toEqual(['2,0', 0]);
	});

	test('covers merged cells, goes on behind them, and selects them whole', () => {
		// One cursor over the columns 1 and 2 and the rows 1 to 3.
		const merged = { column: 1, row: 1, area: withinCells([WIDTH, HEIGHT, 2 * WIDTH, 3 * HEIGHT]) };
		say(`cellcursor: ${writeCell(merged)} inputSequence=${app.file.inputSequence}`);
		layer.extendCellSelectionHere(0, 1);
		// One step down starts from the lower edge of the merged cell, so row 4 is added and the
		// end is 5.
		expect(place()).toBe('1,1:1,1-3,5');
		layer.extendCellSelectionHere(0, -1);
		layer.extendCellSelectionHere(1, 0);
		// The step up takes row 4 away again. The step right goes from the right edge to column 3,
		// over the full height of the merged cell.
		expect(place()).toBe('1,1:1,1-4,4');
		layer.moveCellCursorHere(0, 1);
		expect(place()).toBe('1,4');
	});

	test('comes to merged cells as to one, from each side', () => {
		const mergedCells: [number, number, number, number][] = [[3, 1, 4, 3]];
		say(cellRanges.write({ part: layer._selectedPart, tables: [], mergedCells }));
		layer.moveCellCursorHere(1, 0);
		// Row 2 of column 3 lies inside the merged cell, so the cursor takes its first cell, 3,1,
		// and its full height of three rows.
		expect([place(), app.tavlo.cellCursor.rectangle.toArray()[3]]).toEqual(['3,1', 3 * HEIGHT]);
		type('12');
		press(VYXKey.RETURN);
		expect(place()).toBe('3,4');
		layer.moveCellCursorHere(-1, 0);
		layer.moveCellCursorHere(0, -1);
		layer.extendCellSelectionHere(1, 0);
		// The cursor has gone to 2,4 and up to 2,3. Selecting one column to the right touches the
		// merged cell, which pulls in the rows 1 to 3 and the columns up to 4.
		expect(place()).toBe('2,3:2,1-5,4');
	});

	test('stays on its cell when others make columns wider', () => {
		layer.moveCellCursorHere(1, 0);
		layer.extendCellSelectionHere(0, 1);
		tellGeometry('4 5 ', 2 * WIDTH);
		// Column 3 now begins after three columns of double width. Index and span are kept, and
		// the twips are worked out again.
		expect(app.tavlo.cellCursor.rectangle.toArray()).toEqual([6 * WIDTH, 2 * HEIGHT, 2 * WIDTH, HEIGHT]);
		expect(layer._cellSelectionArea?.toArray()).toEqual([6 * WIDTH, 2 * HEIGHT, 2 * WIDTH, 2 * HEIGHT]);
	});

	// Each starts in 2,2. After two Tabs the cursor is in 4,2, and Enter goes down from the column
	// where the row of entries began, to 2,3.
	test.each([
		['Enter', [VYXKey.RETURN], '2,3'],
		['Shift and Tab', [VYXKey.TAB | SHIFT], '1,2'],
		['Tab twice, and Enter at the end of the row', [VYXKey.TAB, VYXKey.TAB, VYXKey.RETURN], '2,3'],
		['Escape', [VYXKey.ESCAPE], '2,2'],
		['the Down key', [VYXKey.DOWN], '2,3'],
		['Enter, and another text in the next cell', [VYXKey.RETURN, VYXKey.RETURN], '2,4'],
	])('goes on from a written cell with %s', (_, keys, expected) => {
		type('12');
		// Taken before the keys, so that the late answer carries a number older than the moves and
		// can't bring the cursor back to 2,2 or open the text cursor in the new cell.
		const typed = app.file.inputSequence;
		expect(layer.canMoveCellCursorHere()).toBe(false);
		press(...keys);
		expect(place()).toBe(expected);
		// The answer to the text comes late.
		answer(2, 2, typed);
		say('cursorvisible: true');
		expect([place(), app.file.textCursor.visible]).toEqual([expected, false]);
	});

	test('goes on from a written cell to the side of the arrow, where sheets run from right to left', () => {
		layer.moveCellCursorHere(1, 0);
		vi.spyOn(app.tavlo, 'isRTL').mockReturnValue(true);
		type('12');
		// The cursor was in 3,2. In such a sheet columns count towards the left, so Right lowers
		// the column.
		press(VYXKey.RIGHT);
		expect(place()).toBe('2,2');
	});

	test('waits for the result of a command that leads elsewhere', () => {
		const knows = () => layer.canMoveCellCursorHere();
		app.map.sendVyxCommand('.vyx:Undo', undefined, true);
		expect(knows()).toBe(false);
		// A key while the place is open goes to the server without a guess here. The success of
		// the command then isn't enough: only the cell that the server names makes the place known
		// again.
		press(VYXKey.RETURN);
		app.map.fire('commandresult', { commandName: '.vyx:Undo', success: true });
		expect([place(), knows()]).toEqual(['2,2', false]);
		answer(4, 7);
		expect([place(), knows()]).toEqual(['4,7', true]);
		app.map.sendVyxCommand('.vyx:Redo', undefined, true);
		// No key has been pressed meanwhile, so here the result alone settles it.
		app.map.fire('commandresult', { commandName: '.vyx:Redo', success: true });
		expect(knows()).toBe(true);
	});

	test('waits where only the server knows the way', () => {
		press(VYXKey.DOWN | CTRL);
		expect([place(), layer.canMoveCellCursorHere()]).toEqual(['2,2', false]);
		press(VYXKey.RETURN);
		expect(place()).toBe('2,2');
		answer(2, 50);
		expect([place(), layer.canMoveCellCursorHere()]).toEqual(['2,50', true]);
		// Ctrl and Space select the column. The selection alone is half of the answer.
		press(VYXKey.SPACE | CTRL);
		// The sequence is the newest, yet the cell cursor may have moved as well, so its report
		// has to come before the place is known.
		say(`textselection: 0, 0, 10, 10 inputSequence=${app.file.inputSequence}`);
		expect(layer.canMoveCellCursorHere()).toBe(false);
		answer(2, 50);
		// The next cells are for the formula.
		type('=');
		// Inside a formula an arrow key picks cells for it and doesn't leave the cell, so the
		// cursor stays.
		press(VYXKey.DOWN);
		expect(place()).toBe('2,50');
	});

	test('goes to the cell of a click, out of a written one too', () => {
		const click = (column: number, row: number, count = 1) =>
			layer._postMouseEvent('buttondown', column * WIDTH + 9, row * HEIGHT + 9, count, 1, 0);
		click(4, 4);
		type('12');
		// A click into the cell being written puts the text cursor there. It doesn't end the
		// writing, so the place isn't known. The click on 1,1 ends it.
		click(4, 4);
		expect([place(), LocalCellCursor.isKnown()]).toEqual(['4,4', false]);
		click(1, 1);
		expect([place(), LocalCellCursor.isKnown()]).toEqual(['1,1', true]);
		// The lower right corner of the cell cursor is the handle that fills cells.
		layer._postMouseEvent('buttondown', 2 * WIDTH, 2 * HEIGHT, 1, 1, 0);
		// The point is the upper left corner of 2,2 too. The handle has to win, or no fill could
		// begin there.
		expect(place()).toBe('1,1');
	});

	test('selects what a drag passes, and what lies up to a click with Shift', () => {
		// Nine twips are less than a pixel, which puts the point just inside its cell and off the
		// border.
		const at = (column: number, row: number) => new SimplePoint(column * WIDTH + 9, row * HEIGHT + 9);
		press(VYXKey.DOWN | CTRL);
		// The end of Ctrl and Down isn't known here, so nothing can be selected up to a point from
		// there. A new start makes its own beginning and works at once.
		expect([layer.selectCellsTo(at(3, 3)), layer.selectCellsFrom(at(4, 4))]).toEqual([false, true]);
		layer.selectCellsTo(at(3, 2));
		// Start and end are both included, so the columns 3 and 4 and the rows 2 to 4 are covered,
		// though the drag went back.
		expect(place()).toBe('4,4:3,2-5,5');
		type('x');
		// While text is being written, the drag belongs to the cell and both calls refuse.
		expect([layer.selectCellsTo(at(0, 0)), layer.selectCellsFrom(at(0, 0))]).toEqual([false, false]);
	});
});

describe('the selected cells', () => {
	test('stay the same in a zoom and when others make columns wider, also where they are several ranges', () => {
		say(`textselection: 1500, 300, 3000, 600; 7500, 300, 1500, 300`);
		select(5, 1, 1, 1);
		const columns = () => layer._cellSelections.map(({ cX1, cX2 }) => [cX1, cX2]);
		app.activeDocument.activeLayout.applyZoom(12);
		app.activeDocument.activeLayout.applyZoom(10);
		// In canvas pixels: the first range has the columns 1 and 2, the second column 5. Zooming
		// there and back must add no rounding, and the wider columns double each edge.
		expect(columns()).toEqual([
			[100, 300],
			[500, 600],
		]);
		tellGeometry('', 2 * WIDTH);
		expect(columns()).toEqual([
			[200, 600],
			[1000, 1200],
		]);
	});

	test('are followed where they grow beyond the view, by a bit more than they grow', () => {
		moveTo(5, 5);
		select(5, 5, 2, 2);
		select(5, 5, 6, 2);
		// Column 10 ends at 1100, 100 pixels beyond the view, and 25 are added. Downwards, row 34
		// ends at 700, which makes 100 and another 10.
		expect([view().pX1, view().pY1]).toEqual([100 + 25, 0]);
		select(5, 5, 6, 30);
		expect([view().pX1, view().pY1]).toEqual([125, 100 + 10]);
		// A whole row reaches to the last column, so sideways nothing is followed. Downwards row
		// 35 ends at 720, which gives 120 + 10 = 130.
		app.map.wholeRowSelected = true;
		select(5, 5, 95, 31);
		expect([view().pX1, view().pY1]).toEqual([125, 130]);
		say('cellselectionarea: EMPTY');
		expect([layer._cellSelectionArea, app.map.wholeRowSelected]).toEqual([undefined, false]);
	});

	// Equal numbers count as current: with the last move at 7, a report of 6 is dropped and one of
	// 7 is taken.
	test('whose report is older than the last own move are passed over', () => {
		LocalCellCursor.moved(newest + 7);
		say(`cellselectionarea: 0, 0, 5, 5 inputSequence=${newest + 6}`);
		expect(layer._cellSelectionArea).toBeUndefined();
		say(`cellselectionarea: 0, 0, 5, 5 inputSequence=${newest + 7}`);
		expect(layer._cellSelectionArea).toBeDefined();
	});

	test('are filled on by a drag of the handle, which begins exactly at their corner', () => {
		moveTo(1, 1);
		select(1, 1, 2, 2);
		const { canvas } = app.sectionContainer;
		const { left, top } = canvas.getBoundingClientRect();
		const point = (type: string, x: number, y: number, buttons: number) =>
			canvas.dispatchEvent(
				new MouseEvent(type, {
					clientX: left + HEADERS[0] + x,
					clientY: top + HEADERS[1] + y,
					buttons,
					bubbles: true,
				}),
			);
		// The corner of the selection is at 300, 60, and the press is two pixels beside it, yet
		// the server gets 4500, 900, the corner itself. The later points go out as they are: 302
		// by 130 pixels are 4530 by 1950 twips.
		point('mousedown', 302, 58, 1);
		point('mousemove', 302, 130, 1);
		say(`cellautofillarea: ${withinCells([WIDTH, 3 * HEIGHT, 2 * WIDTH, 3 * HEIGHT])}`);
		expect(layer._cellAutoFillAreaPixels?.toRectangle()).toEqual([100, 60, 200, 60]);
		point('mouseup', 302, 130, 0);
		const places = sent('mouse').map((line) =>
			/type=(\S+) x=(\d+) y=(\d+)/.exec(String(line))!.slice(1).join(),
		);
		expect(places).toEqual(['buttondown,4500,900', 'move,4530,1950', 'buttonup,4530,1950']);
		// Who may not edit can't fill either, so an area that arrives then isn't kept.
		app.map.setPermission('readonly');
		say('cellautofillarea: 0, 0, 5, 5');
		expect(layer._cellAutoFillAreaPixels).toBeUndefined();
	});
});

test('the cells of an open formula are marked on their sheet, each range once', () => {
	const mark = (rectangle: string, more = {}) => ({ rectangle, color: '00a000', part: 0, ...more });
	const span = { selection: '1;3;0;0' };
	// The second mark has the rectangle of the first and adds no range. The third holds two
	// rectangles and the last none, so three ranges are left.
	const marks = [
		mark('1500, 300, 1499, 299', { ...span, active: 'true' }),
		mark('1500, 300, 1499, 299', { structured: 'true', picked: 'true' }),
		mark('1500, 900, 1499, 299, 4500, 900, 1499, 299', { part: 1 }),
		mark(''),
	];
	// Draws first, so that the pixel shows the present state, then compares two channels. That
	// needs no exact colour where the mark is mixed with what lies under it.
	const green = (x: number, y: number) => {
		app.sectionContainer.redrawNow();
		const [red, green] = app.sectionContainer
			.getContext()
			.getImageData(x + HEADERS[0], y + HEADERS[1], 1, 1).data;
		return green > red;
	};
	const cells = () => [green(150, 30), green(150, 70), green(250, 70), green(350, 70)];
	say(`referencemarks: ${JSON.stringify({ marks })}`);
	expect(cells()).toEqual([true, false, false, false]);
	expect([layer._referencesAll.length, layer.isPickingFormulaReference()]).toEqual([3, true]);
	expect(layer.getReferencesOnSheet()).toMatchObject([{ ...span, active: true }]);
	app.map.setPart(1);
	expect(cells()).toEqual([false, true, false, true]);
	say('referenceclear:');
	// Zooming works out places anew from what is remembered, which would bring the marks back if
	// any were kept.
	app.activeDocument.activeLayout.applyZoom(11);
	app.activeDocument.activeLayout.applyZoom(10);
	app.map.setPart(0);
	expect([...cells(), layer.isPickingFormulaReference()]).toEqual([false, false, false, false, false]);
});

describe('the contents of cells', () => {
	// The index of the first difference. Where the text only gets shorter, it is that of the last
	// letter left: `=SU` ends at 2, as there is nothing at 3.
	test.each([
		['=SU', '=SUM', 3],
		['=SUM', '=SU', 2],
		['=SUM(A1)', '=SIN(A1)', 2],
	])('from %s to %s', (before, after, index) => {
		say(`cellformula: ${before}`);
		say(`cellformula: ${after}`);
		expect(layer._newFormulaDiffIndex).toBe(index);
	});

	test('go to the clipboard with the address of the cell, unless the host forbids it', () => {
		const copied = vi.spyOn(app.map._clip, 'setTextSelectionText');
		const addresses: string[] = [];
		app.map.on('celladdress', ({ address }) => addresses.push(address));
		say('celladdress: A1:Z1');
		say('cellformula: 12');
		// For a range no single cell's contents could stand, so nothing is copied. With B1, the
		// formula that came before is used.
		expect(copied).not.toHaveBeenCalled();
		say('celladdress: B1');
		expect(copied.mock.calls).toEqual([['12']]);
		app.map.fire('wopiprops', { DisableCopy: true });
		// Only the copying is forbidden. The address still reaches the listeners.
		say('celladdress: B2');
		expect(copied).toHaveBeenCalledTimes(1);
		expect(addresses).toEqual(['A1:Z1', 'B1', 'B2']);
	});

	const functions = [
		{ signature: 'SUM(number 1)', description: 'Adds', index: 4, category: 0 },
		{ signature: '<b>sales', namedRange: true, category: 1 },
	];

	test('can be completed by functions and named ranges', () => {
		const lists: unknown[] = [];
		app.map.on('sendformulatext', ({ data }) => lists.push(data));
		app.map.on('closepopup', () => lists.push('closed'));
		say(`tavlofunctionlist: ${JSON.stringify(functions)}`);
		say('tavlofunctionlist: hidetip');
		// The word "hidetip" is handled before the text is parsed as a list, and other text that
		// isn't JSON fails loudly.
		expect(() => say('tavlofunctionlist: nonsense')).toThrow();
		// The name is the signature up to the bracket. A named range has no bracket and no
		// description, so a fixed text takes its place.
		expect(lists).toEqual([
			[
				{ name: 'SUM', description: 'Adds', namedRange: undefined },
				{ name: '<b>sales', description: 'Named Range', namedRange: true },
			],
			'closed',
		]);
	});

	test('get a page of functions by category on phones, where names are only text', () => {
		vi.spyOn(window.mode, 'isSmallScreenDevice').mockReturnValue(true);
		const categories = [{ name: 'Maths' }, { name: 'Names' }];
		say(`tavlofunctionlist: ${JSON.stringify({ categories, functions, wholeList: true })}`);
		// `category` is the index into `categories`. The raw name stays in `functionName`, while
		// the one for the page is escaped, so markup in a name is shown and not carried out.
		const { children } = app.map._functionWizardData as { children: { text: string; children: object[] }[] };
		expect(children.map(({ text }) => text)).toEqual(['Maths', 'Names']);
		expect(children[1].children).toMatchObject([
			{ functionName: '<b>sales', children: [{ html: expect.stringContaining('&lt;b&gt;sales') }] },
		]);
	});
});

describe('ranges of cells', () => {
	// Both corners are cells that belong to the range, so `table(true, 4)` has the columns 0 to 2
	// and the rows 4 and 5.
	const range = (x1: number, y1: number, x2: number, y2: number) => new Bounds([x1, y1], [x2, y2]);
	const table = (editable: boolean, row: number) => ({ editable, range: range(0, row, 2, row + 1) });
	const handles = () =>
		app.sectionContainer.sections.map(({ name }) => name).filter((name) => name.startsWith('TableRange'));
	let marker: CellRangeMarkerSection;
	let ranges: SheetCellRanges;

	beforeEach(() => {
		marker = app.sectionContainer.getSectionWithName<CellRangeMarkerSection>('cell range marker')!;
		const mergedCells = [range(2, 2, 3, 3), range(3, 4, 6, 4), range(8, 8, 9, 9)];
		ranges = { tables: [table(true, 0), table(true, 4), table(false, 8)], mergedCells, sparklineGroups: [] };
		marker.setSheetCellRanges(0, ranges);
	});

	// Growing is repeated until nothing new is touched. From 0,0 to 2,4 the first merged cell
	// takes it to column 3, there it meets the one in row 4, and that takes it to column 6.
	test('take in every merged cell that they touch, one after the other', () => {
		expect(marker.coverMergedCells(0, [0, 0, 2, 2])).toEqual([0, 0, 3, 3]);
		expect(marker.coverMergedCells(0, [0, 0, 2, 4])).toEqual([0, 0, 6, 4]);
		expect(marker.coverMergedCells(1, [0, 0, 2, 2])).toEqual([0, 0, 2, 2]);
		expect(marker.getMergedCellAt(0, 9, 8)).toBe(ranges.mergedCells[2]);
	});

	test('that are editable tables have handles, on the sheet that is shown and while it is edited', () => {
		marker.showTableMarkers(0);
		expect(handles()).toEqual(['TableRange handle 0', 'TableRange handle 1']);
		// The second table ends at 300, 120, and the handle begins eight pixels inside that
		// corner.
		expect(app.sectionContainer.getSectionWithName(handles()[1])?.position).toEqual([292, 112]);
		// The marker keeps the object that it was given, so the change counts at the next call.
		// The handles are numbered anew among the editable tables.
		ranges.tables[0].editable = false;
		marker.showTableMarkers(0);
		expect(handles()).toEqual(['TableRange handle 0']);
		app.map.setPermission('readonly');
		marker.showTableMarkers(0);
		expect(handles()).toEqual([]);
	});
});

describe('frozen cells', () => {
	// Columns and rows come as two separate states, and each is a count from the start of the
	// sheet.
	const freeze = (columns: number | string, rows: number) => {
		say(`statechanged: .vyx:FreezePanesColumn=${columns}`);
		say(`statechanged: .vyx:FreezePanesRow=${rows}`);
	};
	const panes = () => layer._splitPanesContext.getPxBoundList().map((area) => area.toRectangle());
	const placeOf = (column: number, row: number) =>
		layer.sheetGeometry!.getCellSimpleRectangle(column, row).toArray();
	// Where a cell appears on the canvas, with the headers taken off. A frozen cell has the same
	// result however far the view is scrolled.
	const shownAt = (column: number, row: number) => {
		const [x, y] = new SimplePoint(...(placeOf(column, row).slice(0, 2) as [number, number])).vToArray();
		return [x - HEADERS[0], y - HEADERS[1]];
	};

	test('have panes of their own, and what scrolls passes behind them', () => {
		expect(panes()).toEqual([[0, 0, 1000, 600]]);
		freeze(2, 1);
		app.activeDocument.activeLayout.scrollTo(300, 60_000);
		// Two columns and one row take 200 by 20. The rest shows the document from 300 + 200 = 500
		// and from 60,000 + 20, in what is left of the window.
		expect(panes()).toEqual([
			[0, 0, 200, 20],
			[500, 0, 800, 20],
			[0, 60_020, 200, 580],
			[500, 60_020, 800, 580],
		]);
		expect([shownAt(1, 0), shownAt(6, 0), shownAt(1, 3001), shownAt(6, 3001)]).toEqual([
			[100, 0],
			[300, 0],
			[100, 20],
			[300, 20],
		]);
		// The way back from the canvas to the document has to know the pane: x 150 is frozen and
		// stays, while 350 is 150 into the scrolled part and gives 650.
		const under = (x: number, y: number) =>
			app.activeDocument.activeLayout
				.canvasToDocumentPoint(SimplePoint.fromCorePixels([x + HEADERS[0], y + HEADERS[1]]))
				.pToArray();
		expect([under(150, 10), under(350, 30)]).toEqual([
			[150, 10],
			[650, 60_030],
		]);
		moveTo(3, 3000);
		const cursor = app.sectionContainer.getSectionWithName('OwnCellCursor')!;
		app.activeDocument.activeLayout.scrollTo(300, 60_000);
		// Cell 3,3000 begins at 300, 60,000 and lies before the scrolled pane, which begins at
		// 500, 60,020. Without frozen cells it is back in the corner of the view.
		expect(cursor.isInSight(), 'behind the frozen cells').toBe(false);
		freeze(0, 0);
		expect(panes()).toEqual([[300, 60_000, 1000, 600]]);
		expect(cursor.isInSight()).toBe(true);
	});

	test('leave room in a small window, which changes nothing for others', () => {
		freeze(9, 1);
		// Nine columns would need 900 of 1000 pixels. They are cut to seven whole ones, and in 500
		// pixels to three, so that something is left to scroll.
		expect(panes()[0]).toEqual([0, 0, 700, 20]);
		resizeDocumentArea(500 + HEADERS[0], 600 + HEADERS[1]);
		app.events.fire('resize');
		expect(panes()[0]).toEqual([0, 0, 300, 20]);
		// Working out the cell from the shortened line must not lower the count: with 2000 pixels
		// there are nine again, and nothing has been sent to the server.
		layer._splitPanesContext.setSplitCellFromPos();
		resizeDocumentArea(2000 + HEADERS[0], 600 + HEADERS[1]);
		app.events.fire('resize');
		expect(panes()[0]).toEqual([0, 0, 900, 20]);
		// Those that have all been in sight too.
		resizeDocumentArea(500 + HEADERS[0], 600 + HEADERS[1]);
		app.events.fire('resize');
		expect(panes()[0]).toEqual([0, 0, 300, 20]);
		expect(sent('vyx').filter((line) => String(line).includes('Freeze'))).toEqual([]);
	});

	test('become more or fewer when the line behind them is dragged, unless that is called off', () => {
		freeze(2, 1);
		const splitter = app.sectionContainer.getSectionWithName('splitter')!;
		const point = (x: number, y: number) => SimplePoint.fromCorePixels([x, y]);
		// Leaves the button down, so that each case can end by calling off or by letting go.
		const drag = (dx: number, dy: number) => {
			splitter.onMouseDown(point(201, 300), new MouseEvent('mousedown'));
			splitter.onMouseMove(point(201 + dx, 300 + dy), [dx, dy], new MouseEvent('mousemove'));
		};
		expect([splitter.takesPointerAt([201, 300]), splitter.takesPointerAt([210, 300])]).toEqual([true, false]);
		drag(160, 90);
		// The line goes from 200 to 360 and snaps to the nearest column border, 400. The 90 pixels
		// downwards don't matter to an upright line.
		expect(panes()[0]).toEqual([0, 0, 400, 20]);
		splitter.onDragCancel();
		expect(panes()[0]).toEqual([0, 0, 200, 20]);
		drag(-160, 90);
		splitter.onMouseUp(point(40, 390), new MouseEvent('mouseup'));
		expect(panes()[0], 'no columns').toEqual([0, 0, 1000, 20]);
		// Only letting go tells the server, and only of the columns. The drag that was called off
		// has sent nothing.
		expect(sent('vyx').filter((line) => String(line).includes('Freeze'))).toEqual([
			'vyx .vyx:FreezePanesColumn {"Index":{"type":"int32","value":0}}',
		]);
	});

	test('hold no drag up: the view scrolls back only below them, and never for what was begun on them', () => {
		freeze(2, 1);
		app.activeDocument.activeLayout.scrollTo(0, 60_000);
		const scroll = app.sectionContainer.getSectionWithName<ScrollSection>('scroll')!;
		const speeds = (from: number, ...places: number[]) => {
			const position: [number, number] = [500, from + HEADERS[1]];
			// Makes up a press that is held and has been dragged, because the speed depends on
			// where it began.
			app.sectionContainer._press = { position, distance: [0, 0], held: true, dragged: true, kept: false };
			return places.map((y) => {
				scroll.onHandleAutoScroll({ pos: { x: 500, y: y + HEADERS[1] }, map: app.map });
				return scroll.autoScrollVelocity?.y ?? 0;
			});
		};
		// Begun at 300: nothing in the middle, back at 40, nothing over the frozen row of 20
		// pixels, back again above it, and on at 590 near the lower edge. Begun on the frozen row
		// at 10, it only goes on.
		expect(speeds(300, 100, 40, 10, -5, 590)).toEqual([0, -50, 0, -50, 50]);
		expect(speeds(10, 100, 40, 10, 590)).toEqual([0, 0, 0, 50]);
		// Scrolling by itself would go on after the test.
		scroll.cancelAutoScroll();
	});

	test('stay as they are when the server counts them wrongly, with a line in the log', () => {
		freeze(2, 1);
		const warning = vi.spyOn(app.console, 'warn').mockReturnValue();
		freeze('-1', 1);
		freeze('2.5', 1);
		// One for each wrong count, −1 and 2.5. The row count that follows each is right and adds
		// none.
		expect(warning).toHaveBeenCalledTimes(2);
		expect(panes()[0]).toEqual([0, 0, 200, 20]);
	});

	test('can be gone to where they are, but Ctrl and Home take the others along to the start', () => {
		freeze(2, 1);
		moveTo(5, 3000);
		const before = view().pY1;
		const { CTRL } = VYXModifier;
		// Both keys get the same report of cell 0,0. That cell is frozen and in sight anyway, so
		// Home alone leaves the view, and only Ctrl makes it go to the start.
		for (const [key, top] of [
			[VYXKey.HOME, before],
			[VYXKey.HOME | CTRL, 0],
		]) {
			layer.postKeyboardEvent('input', 0, key);
			moveTo(0, 0, String(app.file.inputSequence));
			expect(view().pY1).toBe(top);
		}
	});

	test('stay where they are in a zoom, and so do the rows that are looked at', () => {
		freeze(2, 1);
		moveTo(0, 3005);
		const before = shownAt(0, 3005);
		for (const level of [14, 10]) app.activeDocument.activeLayout.applyZoom(level);
		expect(shownAt(0, 3005)).toEqual(before);
		// The zoom is held over the frozen corner, whose point in the document is near 0,0. Taken
		// as the fixed point for the scrolled rows, it would throw them back to the beginning.
		app.activeDocument.activeLayout.beginZoom(new SimplePoint(0, 0), [HEADERS[0] + 50, HEADERS[1] + 10]);
		app.activeDocument.activeLayout.endZoom(12);
		const { start } = layer.sheetGeometry!.getViewRowRange();
		expect(start).toBeGreaterThan(2900);
		// Column 2 is the first that scrolls. It has to begin exactly at the line, with no gap and
		// nothing hidden behind the frozen ones.
		expect(shownAt(2, start + 1)[0], 'beside the frozen columns').toBe(
			layer._splitPanesContext.getSplitPos().x,
		);
	});
});
