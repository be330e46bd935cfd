/*
 * Drives a text document's layer with raw server messages and checks what becomes of them in the
 * state, the page and the pixels of the canvas. The hook before each test opens a fresh document
 * and puts its layer into a shared variable, which the message helpers read at each call. Opening
 * keeps an order: status, zoom, list of people, visible caret, then two frames. Places go in as
 * twips, of which 15 make a pixel at the zoom set here. Only timeouts run on a fake clock; frames
 * are real and have to be awaited.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../test/testCanvas';
import { createTestMap } from '../../../../test/testMap';
import { addMessages } from '../../../app/connection/messageTable';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { TextCursorSection } from '../../../canvas/sections/carets/TextCursorSection';
import type { TextSelectionHandle } from '../../../canvas/sections/carets/TextSelectionHandle';
import { UserList } from '../../../control/header/UserList';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { CPolyUtil } from '../../../geometry/outline';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { noSelection } from '../../../selection/noSelection';
import { TextSelections } from '../../TextSelections';
import { documentMessages } from '../messages';
import { PennarTileLayer } from '../PennarTileLayer';
import { caretMessages } from './messages';
import '../../../dom/theme.css';

addMessages(documentMessages, caretMessages);

/**
 * Replaced by each opening, also when a test opens a second document; the helpers then speak to
 * the newer one.
 */
let layer: PennarTileLayer;

/** Ten pages, of which the first is in sight, from the top; this is view 1. */
async function openDocument(dpiScale = 1): Promise<void> {
	const { map } = createTestMap();
	resizeDocumentArea(1000, 600);
	Object.assign(app, { dpiScale, roundedDpiScale: dpiScale });
	Object.assign(app.definitions, { graphicSelection: noSelection });
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(map.uiManager, { initializeSpecializedUI() {} });
	map.userList = new UserList();
	map.initTextInput('text');
	layer = map._docLayer = new PennarTileLayer({ docType: 'text', viewId: 1, documentWidthTwips: 12240 });
	map.addLayer(layer);
	// The pages lie one below the other, the second from 15840 twips on, and the last ends at
	// 158400, the height given in the status.
	const pagerectangles = Array.from({ length: 10 }, (_, page) => [0, page * 15840, 12240, 15840]);
	// This gives the layer its `_viewId`. The constructor has only set which view is followed, and
	// until the two agree `_viewFollowsOwnCursor` is false and no caret report scrolls.
	tell('statusupdate', {
		type: 'text',
		width: 12240,
		height: 158400,
		viewid: 1,
		partscount: 1,
		pagerectangles,
	});
	map._docLoaded = true;
	// At this level 15 twips are one CSS pixel: the page is 816 pixels wide, and the 600 pixels of
	// the area show 9000 twips.
	layout().applyZoom(10);
	// Person 2 must be on the list before any report of their caret, since one for an unlisted
	// view makes no section.
	tell('viewinfo', [person(1), person(2)]);
	layer._onMessage('cursorvisible: true');
	// The first one ends with the news of the document area's size.
	await aFrame();
	await aFrame();
}

/**
 * The name contains markup on purpose. Were it read as HTML, the text of the label would lack the
 * "<b>" and the comparison would fail.
 */
const person = (id: number, more = {}) => ({
	id,
	userid: `u${id}`,
	username: `User <b>${id}`,
	userextrainfo: {},
	color: 0xff0000,
	readonly: '0',
	...more,
});
const tell = (kind: string, fields: object) => layer._onMessage(`${kind}: ${JSON.stringify(fields)}`);
/**
 * Twips, from the top of the document: 3000 is 200 pixels down. The caret has no width and is 300
 * twips, or 20 pixels, high.
 */
const caretAt = (y: number, more = {}) =>
	tell('invalidatecursor', { viewId: 1, rectangle: `1500, ${y}, 0, 300`, ...more });
const otherCaretAt = (y: number, more = {}) =>
	tell('invalidateviewcursor', { viewId: 2, rectangle: `1500, ${y}, 0, 300`, part: '0', mode: 0, ...more });

const layout = () => app.activeDocument.activeLayout;
/**
 * In twips, while `scroll` and `scrollTo` take pixels: a scroll by 2000 adds 30000 here.
 */
const top = () => layout().viewedRectangle.y1;
const aFrame = () => new Promise(requestAnimationFrame);
const caret = () => document.querySelector<HTMLElement>('.tarnel-cursor');
const names = () => [...document.querySelectorAll('.tarnel-cursor-header')].map((name) => name.textContent);

beforeEach(async () => {
	// Frames stay real: with a faked `requestAnimationFrame`, `aFrame` would never come back.
	vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
	// What would wait for the visuals runs at once, so a test can look right after the message.
	vi.spyOn(RenderManager, 'appendAfterVisualsReady').mockImplementation((callback) => callback());
	await openDocument();
});
afterEach(() => {
	vi.useRealTimers();
	vi.restoreAllMocks();
});

describe('the caret of this view', () => {
	test('stands at its place in the next frame, solid, and blinks half a second later', async () => {
		layer._map.focus();
		caretAt(3000);
		// Both reports fall into one frame and the later one counts: 4500 / 15 = 300.
		caretAt(4500);
		await aFrame();
		const box = caret()!.getBoundingClientRect();
		// The page is centred, with (1000 - 816) / 2 pixels beside it; the caret is two pixels wide.
		expect([box.x, box.y, box.height]).toEqual([92 + 100 - 1, 300, 20]);
		const style = getComputedStyle(caret()!);
		// One millisecond short of the half second; the next step completes it.
		vi.advanceTimersByTime(499);
		expect([style.animationName, style.opacity]).toEqual(['none', '1']);
		vi.advanceTimersByTime(1);
		// The fade is the browser's own and doesn't follow the fake clock, so the style is polled.
		await expect.poll(() => style.opacity).toBe('0');
		caretAt(4800);
		await aFrame();
		expect(style.opacity).toBe('1');
	});

	// All moves start at 1500, 3000. Of those along the line, 300 twips (20 pixels) glide and 1000
	// twips (about 67) jump. A change of line jumps too, and so does a short move in a view of
	// tiles.
	test.each([
		['slides', 'short', '1800, 3000', '60ms'],
		['slides', 'too far', '2500, 3000', ''],
		['slides', 'on another line', '1500, 3300', ''],
		['tiles', 'short', '1800, 3000', ''],
	] as const)('in a view of %s, a move that is %s glides or jumps', async (kind, _, to, duration) => {
		vi.spyOn(RenderManager, 'kind').mockReturnValue(kind);
		caretAt(3000);
		await aFrame();
		tell('invalidatecursor', { viewId: 1, rectangle: `${to}, 0, 300` });
		await aFrame();
		expect(caret()!.parentElement!.style.transitionDuration).toBe(duration);
	});

	test('is not seen out of sight, while the window has no focus, or when the server hides it', async () => {
		// A caret that isn't in the page and one that is there but hidden both count as not seen.
		const seen = async () => {
			await aFrame();
			return !!caret() && getComputedStyle(caret()!).visibility === 'visible';
		};
		app.map.focus();
		caretAt(3000);
		expect(await seen()).toBe(true);
		window.dispatchEvent(new Event('blur'));
		// A report that comes in without focus moves the caret but must not show it; the focus
		// alone brings it back, with no further report.
		caretAt(3300);
		expect(await seen()).toBe(false);
		window.dispatchEvent(new Event('focus'));
		expect(await seen()).toBe(true);
		layout().scroll(0, 2000, true);
		expect(await seen()).toBe(false);
		layout().scroll(0, -2000, true);
		expect(await seen()).toBe(true);
		layer._onMessage('cursorvisible: false');
		expect(await seen()).toBe(false);
	});

	test('keeps the view with it, until the user has scrolled away', () => {
		caretAt(3000);
		// 3000 twips are within the 9000 in sight, so nothing scrolls; 30000 are not.
		expect(top()).toBe(0);
		caretAt(30000);
		expect(layout().viewedRectangle.containsY(30000)).toBe(true);
		layout().scroll(0, 5000, true);
		const away = top();
		// The caret moves and is far out of sight, so a view that still followed it would jump
		// back here.
		caretAt(33000);
		expect(top()).toBe(away);
		// As after a drop, when the new session knows nothing of it.
		app.setFollowingUser(1);
		// The view follows its caret again, which is still out of sight. Clearing the selections
		// must not count as a move of it.
		layer._clearSelections();
		expect(top()).toBe(away);
	});

	test('stays in sight when the on-screen keyboard of a phone opens', async () => {
		vi.spyOn(window.mode, 'isDesktop').mockReturnValue(false);
		app.map.focus(true);
		// From 533 to 553 pixels down: in sight in an area of 600, but not in the 300 that the
		// keyboard leaves.
		caretAt(8000);
		resizeDocumentArea(1000, 300);
		await expect.poll(() => layout().frameSize.cY).toBe(300);
		expect(layout().viewedRectangle.containsY(8300)).toBe(true);
	});

	test('scrolls to a clicked place once no other click can follow there', () => {
		caretAt(3000);
		const at = { clientX: 400, clientY: 595, detail: 1 };
		app.sectionContainer.canvas.dispatchEvent(new MouseEvent('click', at));
		// The line runs from 590 to 610 pixels and is cut by the lower edge at 600. It is to be
		// made whole, but not while a second click may still come to the same spot.
		caretAt(8850);
		expect(top()).toBe(0);
		app.activeDocument.mouseControl.flushPendingClick();
		expect(top()).toBeGreaterThan(0);
	});

	test('scrolls to where a followed link leads, even to the same place, but once', () => {
		caretAt(3000);
		layout().scroll(0, 2000);
		// Unmoved, so `_followReport` finds no reason to scroll.
		caretAt(3000);
		expect(top()).toBe(30000);
		layer.followNextCursorJump();
		// Another person's edit doesn't use up the jump: only a report that is this view's own
		// resets `_followCursorJumpUntil`.
		caretAt(3000, { editorViewId: 2 });
		expect(top()).toBe(30000);
		// Now the jump is due although the caret stands where it stood. It is used up by this, so
		// the same report after the next scroll changes nothing.
		caretAt(3000);
		expect(layout().viewedRectangle.containsY(3000)).toBe(true);
		layout().scroll(0, 2000);
		caretAt(3000);
		expect(layout().viewedRectangle.containsY(3000)).toBe(false);
	});

	test.each([
		['in sight', 0, 300],
		['out of sight', 30000, 0],
	])("another person's edit pushes a caret %s", (_, scrolledTo, pushed) => {
		caretAt(3000);
		layout().scrollTo(0, scrolledTo / 15);
		expect(top()).toBe(scrolledTo);
		// `_stayWithText` asks whether the old place was in sight. At 3000 twips it was, and the
		// view moves by the same 300 as the text; from 30000 on it wasn't, and the view stays.
		caretAt(3300, { editorViewId: 2 });
		expect(top()).toBe(scrolledTo + pushed);
	});

	// The caret takes the keyboard only after this view's own edit, and then from a toolbar's
	// button but not from a field or a dialog.
	test.each([
		['the page', '', 1, true],
		['a button of a toolbar', '<div role="toolbar"><button>', 1, true],
		['a field of a toolbar', '<div role="toolbar"><input>', 1, false],
		['a button of a dialog', '<dialog open><button>', 1, false],
		['the page', '', 2, false],
	])('takes the keyboard from %s (%s) after what view %d did: %s', (_, markup, editorViewId, takes) => {
		app.map.blur();
		const place = document.createElement('div');
		// The parser closes the tags that the markup leaves open. With empty markup nothing is
		// found to focus, and the page itself has the keyboard.
		place.innerHTML = markup;
		document.body.append(place);
		place.querySelector<HTMLElement>('button, input')?.focus();
		caretAt(3000, { editorViewId });
		expect(app.map.hasFocus()).toBe(takes);
	});

	test('leaves who has gone to a toolbar there when what they typed before is answered', () => {
		const button = document.createElement('button');
		const toolbar = document.createElement('div');
		toolbar.role = 'toolbar';
		toolbar.append(button);
		document.body.append(toolbar);
		button.focus();
		// No report has carried number 5 yet, so this one answers earlier input and leaves the
		// focus alone.
		caretAt(3000, { editorViewId: 1, inputSequence: 5 });
		expect(document.activeElement).toBe(button);
		// This one follows from what the button did.
		caretAt(3300, { editorViewId: 1, inputSequence: 5 });
		expect(app.map.hasFocus()).toBe(true);
	});

	test('shows only while the view edits', () => {
		caretAt(3000);
		expect(caret()).not.toBeNull();
		app.map.setPermission('view');
		caretAt(3300);
		expect(caret()).toBeNull();
	});

	test('knows its place in the text, as far as the server tells it', () => {
		// Numbers may come as texts. An index that isn't a number makes the whole anchor unknown,
		// though its paragraph is fine.
		const logical = { paragraph: 3, index: '12', anchorParagraph: 2, anchorIndex: 'x', object: '7' };
		caretAt(3000, { ...logical, mispelledWord: '1' });
		const { textCursor } = app.file;
		expect([textCursor.logical, textCursor.anchor, textCursor.object]).toEqual([
			{ paragraph: 3, index: 12 },
			undefined,
			7,
		]);
		expect(textCursor.isAtMisspelling).toBe(true);
	});

	test('is where the client has moved it, until the server has heard of that', async () => {
		const sent = vi.spyOn(app.socket, 'sendMessage');
		const place = () => {
			const { rectangle, logical } = app.file.textCursor;
			return [rectangle.x1, logical?.index];
		};
		const selections = vi.spyOn(layer, 'showTextSelection');
		// The client's own places are at 100 twips per index, so index 17 is at 1700. Reports made
		// by `caretAt` are at 1500, which tells the two apart.
		const move = (index: number) =>
			layer._moveCaretHere({
				object: 2,
				caret: { paragraph: 0, index },
				rectangle: [index * 100, 3000, 0, 300],
				selected: [],
				byPointer: false,
			});
		caretAt(3000, { object: 2, paragraph: 0, index: 15, inputSequence: app.file.inputSequence });
		move(16);
		move(17);
		await aFrame();
		// Comes while the move is unanswered, so it is held back: the count of shown selections is
		// still 0 below.
		layer._onMessage('textselection: EMPTY');
		// Read after the frame, so it is the number that the message about index 17 was sent with.
		const { inputSequence } = app.file;
		expect(sent).toHaveBeenLastCalledWith(
			`textcaret object=2 paragraph=0 index=17 sequence=${inputSequence}`,
		);
		// Answers something older than the last move. Taking it over would throw the caret back
		// from 17 to 16.
		caretAt(3000, { object: 2, paragraph: 0, index: 16, inputSequence: inputSequence - 1 });
		expect([place(), selections.mock.calls.length]).toEqual([[1700, 17], 0]);
		// The text was another one by then.
		caretAt(3000, { object: 2, paragraph: 0, index: 12, inputSequence });
		expect([place(), selections.mock.calls.length]).toEqual([[1500, 12], 1]);

		// This move gets no answer of its own. After the two messages that follow, the selection
		// is shown, and even a report with the old number sets the caret again.
		move(18);
		layer._onMessage('textselection: 1, 2, 3, 4');
		layer._onMessage('cursorvisible: false');
		expect(selections).toHaveBeenLastCalledWith([[1, 2, 3, 4]]);
		caretAt(3000, { object: 2, paragraph: 0, index: 11, inputSequence });
		expect(place()).toEqual([1500, 11]);
	});

	test('stays while selected text is dragged; a mark shows where that would land', () => {
		const mark = () => app.sectionContainer.doesSectionExist('drop caret');
		caretAt(3000);
		caretAt(30000, { dropPosition: true });
		// The mark appears, while the caret's own record and the view stay as they were.
		expect([mark(), app.file.textCursor.rectangle.y1, top()]).toEqual([true, 3000, 0]);
		// With `dropPosition` an empty rectangle is proper and takes the mark away; in a plain
		// caret report it is an error.
		tell('invalidatecursor', { viewId: 1, rectangle: 'EMPTY', dropPosition: true });
		expect(mark()).toBe(false);
		caretAt(4500, { dropPosition: true });
		caretAt(3300);
		expect(mark()).toBe(false);
	});

	test('in a sheet, moves the view only once its own cell is known, and not while the mouse selects', () => {
		// The layer is still that of a text; only its answer about the type changes, which is what
		// the caret's code asks.
		vi.spyOn(layer, 'isTavlo').mockReturnValue(true);
		caretAt(3000);
		layer._onMessage('cursorvisible: false');
		layout().scrollTo(0, 2000);
		layer._onMessage('cursorvisible: true');
		expect(top()).toBe(30000);
		layer._mousePressedDuringCellEdit = true;
		caretAt(3300);
		expect(top()).toBe(30000);
		// Typing ends the state set above, so the next move of the caret brings the view back from
		// 30000.
		layer.postKeyboardEvent('input', 97, 0);
		caretAt(3600);
		expect(layout().viewedRectangle.containsY(3600)).toBe(true);
	});

	test.each([['EMPTY'], [undefined], ['1, 2']])(
		'a report with the rectangle %j moves nothing',
		(rectangle) => {
			const error = vi.spyOn(app.console, 'error').mockImplementation(() => {});
			caretAt(3000);
			// JSON leaves out a field that is undefined, so the second case sends no rectangle at
			// all.
			tell('invalidatecursor', { viewId: 1, rectangle });
			expect(app.file.textCursor.rectangle.y1).toBe(3000);
			expect(error).toHaveBeenCalledOnce();
		},
	);
});

describe('a link under the caret', () => {
	const linkTo = (link: string) => caretAt(3000, { hyperlink: { link, text: 'here' } });
	const popUp = () => document.querySelector('.url-popup');

	test('opens where it leads, while the caret is on it', () => {
		linkTo('https://example.org/');
		expect(popUp()?.querySelector('a')?.href).toBe('https://example.org/');
		linkTo('#chapter');
		expect(popUp()?.querySelector('button')?.textContent).toBe('#chapter');
		// The caret hasn't moved; a report without a link is enough to close the pop-up.
		caretAt(3000);
		expect(popUp()).toBeNull();
	});

	// Browsers drop leading spaces and line breaks when they read an address, so the second means
	// the same as the first. A bare file name is no link either.
	test.each(['javascript:alert(1)', ' java\nscript:alert(1)', 'data:text/html,<b>', 'local.txt'])(
		'is only text when it is %j',
		(link) => {
			linkTo(link);
			expect(popUp()?.textContent).toContain(link);
			expect(popUp()?.querySelector('a')).toBeNull();
		},
	);
});

describe('other people', () => {
	test('come with caret and name, and take both with them', async () => {
		otherCaretAt(3000);
		await aFrame();
		expect(names()).toEqual(['User <b>2']);
		const section = TextCursorSection.getViewCursorSection(2)!;
		// Beside the page lie 92 pixels, and 1500 twips are 100 more; 3000 twips are 200 down.
		expect([section.showSection, section.myTopLeft]).toEqual([true, [192, 200]]);

		tell('viewcursorvisible', { viewId: 2, visible: 'false' });
		expect([section.showSection, names()]).toEqual([false, []]);
		tell('viewcursorvisible', { viewId: 2, visible: 'true' });
		// Declared visible, but without a place: the section stays hidden.
		tell('invalidateviewcursor', { viewId: 2, rectangle: 'EMPTY', part: '0' });
		expect(section.showSection).toBe(false);

		const left: number[] = [];
		app.map.on('removeview', ({ viewId }) => left.push(viewId));
		// A list replaces the one before, so whoever is missing from it has left.
		tell('viewinfo', [person(1)]);
		expect(left).toEqual([2]);
		expect(TextCursorSection.getViewCursorSection(2)).toBeUndefined();
		// A report that arrives late must not bring back somebody who has gone.
		otherCaretAt(3000);
		expect(TextCursorSection.getViewCursorSection(2)).toBeUndefined();
	});

	test('leave also after a list that had nonsense in it', () => {
		// Entries without a usable id are skipped and the rest still count, so the next list can
		// tell that person 2 has left.
		tell('viewinfo', [null, { username: 'Nobody' }, { id: 'x' }, person(1), person(2), person(3)]);
		expect([...app.map._viewInfo.keys()]).toEqual([1, 2, 3]);
		tell('viewinfo', [person(1), person(3)]);
		expect([...app.map._viewInfo.keys()]).toEqual([1, 3]);
	});

	test('who are only pushed along keep quiet, and so does a zoom', async () => {
		// This view's edit has pushed the other caret, so no name appears. It does once person 2
		// is the editor.
		otherCaretAt(3000, { editorViewId: 1 });
		expect(names()).toEqual([]);
		otherCaretAt(3300, { editorViewId: 2 });
		expect(names()).toHaveLength(1);
		tell('viewcursorvisible', { viewId: 2, visible: 'false' });
		tell('viewcursorvisible', { viewId: 2, visible: 'true' });
		layout().applyZoom(12);
		expect(names()).toEqual([]);
		expect(TextCursorSection.getViewCursorSection(2)!.size[1]).toBe(Math.round(300 * app.twipsToPixels));
	});

	test('are known as parked or read-only once they change', () => {
		const news: unknown[] = [];
		app.map.on('updateviewparked', ({ viewId, parked }) => news.push([viewId, parked]));
		app.map.on('updateviewreadonly', ({ viewId, readonly }) => news.push([viewId, readonly]));
		tell('viewinfo', [person(1), person(2, { parked: 'true' })]);
		// The parked state is the same as before and isn't reported again; only the read-only one
		// is new.
		tell('viewinfo', [person(1), person(2, { parked: 'true', readonly: '1' })]);
		expect(news).toEqual([
			[2, true],
			[2, true],
		]);
	});

	test('who are followed take the view along', () => {
		app.setFollowingUser(2);
		otherCaretAt(60000);
		expect(layout().viewedRectangle.containsY(60000)).toBe(true);
	});
});

describe('selected text', () => {
	test.each(['textselection: EMPTY', 'textselection:', 'textselection: ', 'textselection: inputSequence=7'])(
		'"%s" is no selection',
		(none) => {
			layer._onMessage('textselection: 600, 600, 3000, 300; 600, 900, 1500, 300 inputSequence=6');
			const { activeView } = app.activeDocument;
			expect([TextSelections.isActive(), app.map._clip._selectionType]).toEqual([true, 'text']);
			// The point lies in the second rectangle only (600 to 2100 across, 900 to 1200 down),
			// the one with the input number behind it.
			expect(activeView.selectionContains({ x: 2000, y: 1000 } as never)).toBe(true);
			layer._onMessage(none);
			expect([TextSelections.isActive(), app.map._clip._selectionType]).toEqual([false, undefined]);
			expect(activeView.selectionContains({ x: 2000, y: 1000 } as never)).toBe(false);
		},
	);

	test('does not come back with the zoom after a new session has begun', () => {
		layer._onMessage('textselection: 600, 600, 3000, 300');
		layer.removeAllViews();
		layer._resetViewId();
		layout().applyZoom(12);
		expect(TextSelections.isActive()).toBe(false);
		// The server hasn't named the new one yet.
		layer.showTextSelection([[600, 600, 3000, 300]]);
		expect(TextSelections.isActive()).toBe(true);
	});

	test('has handles at its ends for fingers, which move them', async () => {
		vi.spyOn(window.mode, 'isDesktop').mockReturnValue(false);
		// The document opened before the test was made for a desktop, so another is opened under
		// the changed mode.
		await openDocument();
		const handle = (end: string) =>
			app.sectionContainer.getSectionWithName<TextSelectionHandle>(`text selection ${end}`)!;
		layer._onMessage('textselectionstart: 1500, 3000, 600, 300');
		layer._onMessage('textselectionend: 1500, 3300, 900, 300');
		expect(handle('end').showSection).toBe(false);
		layer._onMessage('textselection: 1500, 3000, 6000, 300; 1500, 3300, 900, 300');
		// The first handle ends where the text begins, 1500 / 15 = 100. The second begins where it
		// ends, (1500 + 900) / 15 = 160. Their tops are the lower edges of the lines, 3300 / 15
		// and 3600 / 15.
		const places = () => ['start', 'end'].map((end) => handle(end).position);
		// Each is 40 pixels wide, and hangs below its line.
		expect(places()).toEqual([
			[100 - 40, 220],
			[160, 240],
		]);
		const send = vi.spyOn(app.socket, 'sendMessage');
		handle('end').onMouseDown();
		handle('end').onMouseMove(new SimplePoint(0, 0), [10, 20], new MouseEvent('mousemove'));
		// Counted from the middle of the last line, not from the handle: 2400 + 10 * 15 = 2550,
		// and 3450 + 20 * 15 = 3750. The scroll by 100 pixels then adds 1500.
		expect(send).toHaveBeenLastCalledWith('selecttext type=end x=2550 y=3750');
		// The page scrolls on under a finger that rests, and no more once it is gone.
		layout().scroll(0, 100);
		expect(send).toHaveBeenCalledWith('selecttext type=end x=2550 y=5250');
		handle('end').onMouseUp();
		send.mockClear();
		layout().scroll(0, -100);
		expect(send.mock.calls.join()).not.toContain('selecttext');

		layout().applyZoom(12, new SimplePoint(0, 0), [0, 0]);
		// The server has sent no other selection, so the end is still at 2400, 3600 twips,
		// whatever the drag asked for.
		expect(places()[1]).toEqual([2400, 3600].map((twips) => Math.round(twips * app.twipsToPixels)));
		layer._onMessage('textselection: EMPTY');
		expect(handle('end').showSection).toBe(false);
	});

	/** The selection is blue, on white. */
	const isMarked = (x: number, y: number) => {
		// Reading pixels needs a canvas that is up to date, so it is drawn here and not in the
		// next frame.
		app.sectionContainer.redrawNow();
		const [red, , blue] = app.sectionContainer.getContext().getImageData(x, y, 1, 1).data;
		return red < blue - 20;
	};

	test('costs as much as is in sight, and follows the view', () => {
		const outline = vi.spyOn(CPolyUtil, 'rectanglesToPointSet');
		const lines = Array.from({ length: 20_000 }, (_, line) => `1440, ${line * 300}, 9000, 300`);
		layer._onMessage(`textselection: ${lines.join('; ')}`);
		const left = new SimplePoint(1500, 0).vX;
		expect(isMarked(left, 300)).toBe(true);
		layout().scroll(0, 100);
		expect(isMarked(left, 590)).toBe(true);
		// The area shows 30 lines of 20 pixels. One outline of 61 was made and also served the
		// scroll by 100 pixels; all 20,000 lines would have been far more work.
		expect(outline.mock.calls.map(([rectangles]) => rectangles.length)).toEqual([61]);
		layout().scroll(0, 5000);
		expect(isMarked(left, 300)).toBe(true);
	});

	test('stands on its page where pages lie side by side', () => {
		const page = { part: '0', mode: 0 };
		// At 15 twips a pixel, the second page begins at 1056 and is shown from x 500. Its
		// selected line, at 18840 / 15 = 1256, is thus at 200, level with the one on the first
		// page.
		layout().getPanes = () => [
			{ ...page, area: new Bounds([0, 0], [500, 1056]), origin: [0, 0] },
			{ ...page, area: new Bounds([0, 1056], [500, 2112]), origin: [500, -1056] },
		];
		layer._onMessage('textselection: 0, 3000, 1500, 300; 0, 18840, 1500, 300');
		expect([10, 450, 510, 950].map((x) => isMarked(x, 210))).toEqual([true, false, true, false]);
	});

	test.each([1, 2])('is painted with sharp edges at dpiScale %d', async (dpiScale) => {
		await openDocument(dpiScale);
		/** Two pixels outside each edge and three inside, in tenths of one colour channel. */
		const across = (channel: number) => {
			app.sectionContainer.redrawNow();
			const pixels = (x: number, y: number, width: number, height: number) => {
				const left = new SimplePoint(0, 0).vX;
				const { data } = app.sectionContainer.getContext().getImageData(left + x, y, width, height);
				return Array.from({ length: 5 }, (_, at) => Math.round(data[at * 4 + channel] / 10));
			};
			// The left and the upper edge are both at 600 twips, so one number serves for both: 40
			// pixels, or 80 at scale 2.
			const [near, right, bottom] = [600, 3600, 900].map((twips) => (twips / 15) * dpiScale);
			// Each strip is read from outside to inside, the last two by turning them round, so
			// one expected row fits all four edges. The 5 pixels along the edge keep clear of the
			// corners.
			return [
				pixels(near - 2, near + 5, 5, 1),
				pixels(near + 5, near - 2, 1, 5),
				pixels(right - 3, near + 5, 5, 1).reverse(),
				pixels(near + 5, bottom - 3, 1, 5).reverse(),
			];
		};
		// The first two are places within a pixel's four values; the third is 255 / 10, rounded.
		const [red, green, white] = [0, 1, 26];
		layer._onMessage('textselection: 600, 600, 3000, 300');
		// The innermost two pixels are the fill; the one at the edge is a darker border, one pixel
		// wide at both scales.
		expect(across(red)).toEqual(Array(4).fill([white, white, 11, 20, 20]));
		layer._onMessage('textselection: EMPTY');
		expect(across(red)).toEqual(Array(4).fill(Array(5).fill(white)));
		tell('textviewselection', { viewId: 2, selection: '600, 600, 3000, 300', part: '0' });
		// Person 2's colour, 0xff0000, has no green, so it is this channel that falls below white.
		expect(across(green)).toEqual(Array(4).fill([white, white, 8, 19, 19]));
	});
});
