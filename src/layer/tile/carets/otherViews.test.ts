/*
 * Tests what one view shows and does about the other people in a document: their carets, frames
 * and cells, the locks on texts they write in, and whom the view follows. openDocument builds a
 * map with a real layer over a few stubs and keeps the layer in a shared variable. Through it,
 * tell hands in messages as the server would send them, and the tests then read sections, page
 * elements or recorded commands. So openDocument has to come before tell, and followLocks calls it
 * itself. The clock is faked: waits pass when a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../test/testCanvas';
import { createTestMap } from '../../../../test/testMap';
import { addMessages } from '../../../app/connection/messageTable';
import { OtherViewCellCursorSection } from '../../../canvas/sections/carets/OtherViewCellCursorSection';
import { OtherViewGraphicSelectionSection } from '../../../canvas/sections/carets/OtherViewGraphicSelectionSection';
import { TextCursorSection } from '../../../canvas/sections/carets/TextCursorSection';
import { initialsOf } from '../../../canvas/sections/locks/lockElements';
import { ShapeLockCalloutSection } from '../../../canvas/sections/locks/ShapeLockCalloutSection';
import { ShapeLockLabelSection } from '../../../canvas/sections/locks/ShapeLockLabelSection';
import { UserList } from '../../../control/header/UserList';
import { app } from '../../../core/app';
import { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { DocumentType } from '../../../protocol/session';
import { noSelection } from '../../../selection/noSelection';
import type { CanvasTileLayer } from '../CanvasTileLayer';
import { documentMessages } from '../messages';
import { TavloTileLayer } from '../sheets/TavloTileLayer';
import { SlidraTileLayer } from '../slides/SlidraTileLayer';
import { caretMessages } from './messages';

// Once for the whole file, before a layer gets its first message, as the layer finds its handlers
// through these rows.
addMessages(documentMessages, caretMessages);

let layer: CanvasTileLayer;

/** Three sheets or slides, of which this view, number 1, shows the first. View 2 and 3 are Ann's. */
function openDocument(type: DocumentType): void {
	const { map } = createTestMap();
	resizeDocumentArea(1000, 600);
	Object.assign(app.definitions, { graphicSelection: noSelection });
	Object.assign(app.socket, { connected: () => true, setTaskHandler() {}, addTaskErrorHandler() {} });
	Object.assign(map.uiManager, { initializeSpecializedUI() {}, getHighlightMode: () => false });
	map.userList = new UserList();
	map.initTextInput(type);
	const LayerClass = type === 'spreadsheet' ? TavloTileLayer : SlidraTileLayer;
	// The shared variable has to be set before the first tell below, which sends through it.
	layer = map._docLayer = new LayerClass({ docType: type, viewId: 1, documentWidthTwips: 15840 });
	map.addLayer(layer);
	layer._viewId = 1;
	const parts = ['a', 'b', 'c'].map((part) => ({ part, name: part }));
	// A sheet is selected by its index and a slide by its id; both mean the first part here. The
	// sheet's 100,000 twips end above the cell that a later test puts at 120,000.
	const [selectedpart, height] = type === 'spreadsheet' ? ['0', 100_000] : ['a', 8910];
	tell('statusupdate', { type, width: 15840, height, viewid: 1, partscount: 3, selectedpart, parts });
	map._docLoaded = true;
	// A sheet waits for its first cell cursor.
	app.sectionContainer.enableDrawing();
	// At this level a pixel is 15 twips: 6000 by 1500 twips become 400 by 100 pixels. The sizes
	// written out in the tests rest on it.
	app.activeDocument.activeLayout.applyZoom(10);
	// Has to come before reports on carets and selections, since those are passed over for views
	// that aren't known yet.
	tell('viewinfo', [person(1, 'Me'), person(2, 'Ann'), person(3, 'Ann')]);
}

/**
 * The name is the userid too, which makes views 2 and 3 two views of the same user.
 */
const person = (id: number, username: string) => ({
	id,
	userid: username,
	username,
	userextrainfo: {},
	color: 0,
	readonly: '0',
});
/**
 * For messages with a JSON body. One with a bare value, such as "editor: 2", goes to _onMessage
 * directly.
 */
const tell = (kind: string, fields: object) => layer._onMessage(`${kind}: ${JSON.stringify(fields)}`);
const names = () => document.querySelectorAll('.tarnel-cursor-header').length;
/** The top left corner stays. */
const zoomTo = (level: number) =>
	app.activeDocument.activeLayout.applyZoom(level, new SimplePoint(0, 0), [0, 0]);

// Animation frames stay real, because the sheet test awaits one and would hang if they were faked
// as well.
beforeEach(() =>
	vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] }),
);
afterEach(() => vi.useRealTimers());

test('on slides, everything of another person shows on its own slide; going there leads to it', () => {
	openDocument('presentation');
	const place = { viewId: 2, part: 'c' };
	tell('invalidateviewcursor', { ...place, rectangle: '1500, 3000, 0, 300' });
	tell('textviewselection', { ...place, selection: '1500, 3000, 600, 300' });
	tell('graphicviewselection', { ...place, selection: '1200, 2400, 6000, 1500' });
	const caret = TextCursorSection.getViewCursorSection(2)!;
	const frame = OtherViewGraphicSelectionSection.getViewSection(2)!;
	// Part 'c' has index 2 and this view shows index 0, so both sections exist but stay hidden.
	expect([caret.showSection, frame.showSection, layer._selectedPart]).toEqual([false, false, 0]);
	expect(caret.sectionProperties.color).toBe('#b832d4');

	app.map._goToViewId(2);
	expect([caret.showSection, frame.showSection, layer._selectedPart]).toEqual([true, true, 2]);
	expect(frame.size).toEqual([400, 100]);
	zoomTo(12);
	expect(frame.size).toEqual([6000, 1500].map((twips) => Math.round(twips * app.twipsToPixels)));

	tell('graphicviewselection', { ...place, selection: 'EMPTY' });
	expect(frame.showSection).toBe(false);
	// Who has nothing selected is at least somewhere.
	tell('viewpart', { viewId: 2, part: 'b' });
	// The caret was reported on 'c', but the later report of the part counts, and 'b' has index 1.
	app.map._goToViewId(2);
	expect(layer._selectedPart).toBe(1);
	// None of the three slides is called 'handout', so going there leaves the selected one as it
	// is.
	tell('invalidateviewcursor', { ...place, part: 'handout', rectangle: '1500, 3000, 0, 300' });
	layer.goToViewCursor(2);
	expect(layer._selectedPart).toBe(1);
});

test('the name stays at a text in which somebody writes, also when the lock was told of first', () => {
	openDocument('presentation');
	const place = { part: 'a', rectangle: '1200, 2400, 6000, 1500' };
	// Nobody has told of view 4 yet. Locks don't pass through the check that drops reports about
	// unknown views, so this one can still count once Bob is in the list.
	tell('viewlock', { ...place, viewId: 4, objectId: 'o1' });
	tell('viewinfo', [person(1, 'Me'), person(4, 'Bob')]);
	tell('graphicviewselection', { ...place, viewId: 4, selection: place.rectangle });
	vi.advanceTimersByTime(10_000);
	expect(names()).toBe(1);
	tell('viewlock', { ...place, viewId: 4, rectangle: 'EMPTY' });
	vi.advanceTimersByTime(10_000);
	expect(names()).toBe(0);
});

test('the label at a text tells what others want who write in it, too', () => {
	openDocument('presentation');
	app.definitions.shapeLockLabelSection = ShapeLockLabelSection;
	const told = vi.spyOn(ShapeLockLabelSection, 'onTextEditLocked');
	// View 1 is this one and 99 is nobody's, so the label hears of view 2 alone, with its id
	// turned into a number.
	for (const viewId of ['1', '2', '99']) {
		tell('statechanged', { commandName: '.vyx:TextEditLocked', state: { viewId, reason: 'requested' } });
	}
	expect(told.mock.calls).toEqual([[2, 'requested']]);
});

/** The messages at the bottom of the page, and the commands that leave. */
function followLocks() {
	openDocument('presentation');
	Object.assign(app.definitions, {
		shapeLockLabelSection: ShapeLockLabelSection,
		shapeLockCalloutSection: ShapeLockCalloutSection,
	});
	// The messages work as a stack: closing takes off the latest, whatever label is given. What a
	// test finds at the end is what would still be standing.
	const [messages, commands]: string[][] = [[], []];
	Object.assign(app.map.uiManager, {
		showSnackbar: (text: string) => messages.push(text),
		hasSnackbar: (text: string) => messages.includes(text),
		closeSnackbarWithLabel: () => messages.pop(),
	});
	app.map.isEditMode = () => true;
	app.map.sendVyxCommand = (command) => void commands.push(command);
	const lock = (rectangle: string, more = {}) =>
		tell('viewlock', { viewId: 2, part: 'a', rectangle, objectId: '5', ...more });
	const notice = (reason: string) =>
		tell('statechanged', { commandName: '.vyx:TextEditLocked', state: { viewId: '2', reason } });
	/** What stands in the label and in the callout. */
	const shown = () => {
		// Runs what waits in the queue until nothing is left, so that the texts are read after the
		// drawing.
		while (app.layoutingService.runTheTopTask());
		const texts = document.querySelectorAll('.shape-lock-label span, .shape-lock-callout span, button');
		// An element with children would repeat their text, so it is left out, as is whatever sits
		// in a hidden span or button.
		const leaves = [...texts].filter(
			(text) => !text.childElementCount && !text.closest('span[hidden], button[hidden]'),
		);
		// An empty text becomes an empty list, which flatMap drops, so no double spaces get into
		// the result.
		return leaves.flatMap(({ textContent }) => textContent.trim() || []).join(' ');
	};
	return { messages, commands, lock, notice, shown };
}
const PLACE = '1200, 2400, 6000, 1500';

test('a label says how busy the other one is, and the text goes over when they stay quiet', () => {
	const { messages, commands, lock, notice, shown } = followLocks();
	lock(PLACE);
	expect(shown()).toContain('is editing');
	vi.advanceTimersByTime(5000);
	expect(shown()).toMatch(/is active Take over$/);
	const press = () => document.querySelector<HTMLElement>('.shape-lock-label button')!.click();
	press();
	expect(shown()).toMatch(/Take over in 10 s$/);
	// Typing by the other one ends the countdown that the first press began.
	lock(PLACE, { changed: true });
	expect(messages).toEqual(['Ann started typing again, so nothing changes.']);
	vi.advanceTimersByTime(5000);
	press();
	// By now 14.75 seconds have gone since the first press. Had its countdown run on, the text
	// would have been taken already; the second one still lacks 250 ms.
	vi.advanceTimersByTime(9750);
	expect(commands).toEqual(['.vyx:RequestTextEdit', '.vyx:RequestTextEdit']);
	vi.advanceTimersByTime(250);
	expect(commands.at(-1)).toBe('.vyx:TakeOverTextEdit');

	// From somebody who has left the desk it is taken by the next key, once.
	vi.advanceTimersByTime(15_000);
	// Three refused keys add one command to the three that were sent before.
	for (let key = 0; key < 3; key++) notice('refused');
	expect(commands).toHaveLength(4);
	expect(shown()).toContain('You took over. Made a mistake?');
	lock('EMPTY');
	vi.advanceTimersByTime(5000);
	expect(shown()).toBe('');
});

test('who may no longer write when the time is over takes nothing', () => {
	const { commands, lock } = followLocks();
	lock(PLACE, { existing: true });
	vi.advanceTimersByTime(250);
	// Nothing has called shown here, so the queue has to be run by hand before there is a button
	// to click.
	while (app.layoutingService.runTheTopTask());
	document.querySelector<HTMLElement>('.shape-lock-label button')!.click();
	// The right to write goes after the click, so it is the end of the ten seconds that has to
	// check it again.
	app.map.isEditMode = () => false;
	vi.advanceTimersByTime(11_000);
	expect(commands).toEqual(['.vyx:RequestTextEdit']);
	lock('EMPTY');
});

const TAKEN = 'Ann has taken over editing. Your changes were saved.';
const CHANGED = 'Ann made changes.';

// Each row holds the end of the title, the steps in order, and the messages still standing after
// them. Steps other than 'later', 'changed' and 'left' are sent as the reason of a notice.
test.each([
	['that was asked for', ['requested', 'takenover'], [TAKEN]],
	['without asking', ['takenover', 'later'], [TAKEN]],
	['by mistake', ['takenover', 'returned', 'later'], []],
	['and changed, and left soon', ['takenover', 'changed', 'left', 'later'], [CHANGED]],
	['and changed, and left late', ['takenover', 'later', 'changed', 'left'], [CHANGED]],
])('whoever loses a text %s hears what they have to know', (_how, steps, told) => {
	const { messages, lock, notice } = followLocks();
	lock(PLACE);
	for (const step of steps) {
		if (step === 'later') vi.advanceTimersByTime(5000);
		else if (step === 'changed') lock(PLACE, { changed: true });
		else if (step === 'left') lock('EMPTY');
		else notice(step);
	}
	expect(messages).toEqual(told);
	tell('viewinfo', [person(1, 'Me')]);
});

test('who writes sees who waits for the text, also in the next one, until they write on', () => {
	const { commands, notice, shown } = followLocks();
	app.events.on('TextCursorVisibility', ShapeLockCalloutSection.onTextCursorVisibility);
	const caret = (visible: boolean) => app.events.fire('TextCursorVisibility', { visible });
	notice('requested');
	caret(true);
	expect(shown()).toMatch(/Ann 10 s Reject/);
	caret(false);
	expect(shown()).toBe('');
	// The countdown goes on while the callout is hidden: 10 seconds less 4 leave 6.
	vi.advanceTimersByTime(4000);
	caret(true);
	expect(shown()).toMatch(/Ann 6 s Reject/);
	// Sent without the helper, which speaks for view 2: here it is this view that has written.
	tell('viewlock', { viewId: 1, part: 'a', rectangle: PLACE, changed: true });
	expect(shown()).toBe('');
	notice('requested');
	document.querySelector<HTMLElement>('.shape-lock-callout button')!.click();
	// The single command shows that writing on, further up, took the callout away without sending
	// a rejection.
	expect([commands, shown()]).toEqual([['.vyx:RejectTextEditRequest'], '']);
});

// First and last word count, so "maria" is skipped. The emoji takes two UTF-16 units and must not
// be cut in half.
test.each([
	['anna maria berg', 'AB'],
	['anna', 'A'],
	['😀 b', '😀B'],
	[' ', ''],
])('the initials of "%s" are "%s"', (name, initials) => {
	expect(initialsOf(name)).toBe(initials);
});

test('in sheets, the cell of another person shows, with the name when they come or the mouse does', async () => {
	openDocument('spreadsheet');
	// Position and size in twips, then column and row. Row 2 starts at 600 twips, which is 40
	// pixels at the first zoom.
	const cell = (row: number, part = '0') =>
		tell('cellviewcursor', { viewId: 2, rectangle: `1500, ${row * 300}, 1500, 300, 1, ${row}`, part });
	cell(2);
	const section = OtherViewCellCursorSection.getViewCursorSection(2)!;
	expect([section.position, section.size, names()]).toEqual([[100, 40], [100, 20], 1]);
	vi.advanceTimersByTime(3000);

	// A zoom repeats where they are: nobody has come anywhere.
	zoomTo(12);
	// The same cell again, so the name that went during the three seconds must not come back.
	cell(2);
	expect(names()).toBe(0);
	expect(section.size[0]).toBe(Math.round(1500 * app.twipsToPixels));
	await new Promise(requestAnimationFrame);
	const [left, top] = section.myTopLeft;
	OtherViewCellCursorSection.checkHover(new Point(left + 5, top + 5));
	expect(names()).toBe(1);
	OtherViewCellCursorSection.resetHover();
	expect(names()).toBe(0);

	app.setFollowingUser(2);
	// Further down than the sheet is known to go.
	cell(400, '1');
	expect(layer._selectedPart).toBe(1);
	expect(app.isRectangleVisibleInTheDisplayedArea([1500, 120_000, 1500, 300])).toBe(true);
	tell('cellviewcursor', { viewId: 2, rectangle: 'EMPTY', part: '1' });
	// For a cell, EMPTY removes the section itself, whereas the frame on a slide is just hidden.
	expect(OtherViewCellCursorSection.doesViewCursorExist(2)).toBe(false);
});

test('somebody who is followed is followed to their other view, but not by a zoom', () => {
	openDocument('spreadsheet');
	app.setFollowingUser(2);
	const act = (viewId: number, row: number) =>
		tell('cellviewcursor', { viewId, rectangle: `0, 0, 1500, 300, 0, ${row}`, part: '0' });
	act(2, 1);
	act(3, 1);
	// Set anew, because the act of view 3 may have moved the following there.
	app.setFollowingUser(2);
	app.activeDocument.activeLayout.applyZoom(12);
	expect(app.getFollowedViewId()).toBe(2);
	act(3, 2);
	expect(app.getFollowedViewId()).toBe(3);
	// A report about this view itself is passed over, so it can't draw the following away.
	act(1, 3);
	expect(app.getFollowedViewId()).toBe(3);
});

test('"editor:" names who has edited, whom the view follows where it was told to', () => {
	openDocument('presentation');
	const editors: string[] = [];
	app.map.on('updateEditorName', ({ username }) => editors.push(username));
	app.setFollowingEditor();
	layer._onMessage('editor: 2');
	layer._onMessage('editor: 9');
	// View 9 is in no list: no name is told for it, yet it becomes the editor and is followed.
	expect([editors, layer._editorId, app.getFollowedViewId()]).toEqual([['Ann'], 9, 9]);
});
