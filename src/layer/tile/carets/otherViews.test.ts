import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { resizeDocumentArea } from '../../../../test/testCanvas';
import { createTestMap } from '../../../../test/testMap';
import { addMessages } from '../../../app/connection/messageTable';
import { OtherViewCellCursorSection } from '../../../canvas/sections/carets/OtherViewCellCursorSection';
import { OtherViewGraphicSelectionSection } from '../../../canvas/sections/carets/OtherViewGraphicSelectionSection';
import { TextCursorSection } from '../../../canvas/sections/carets/TextCursorSection';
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
	layer = map._docLayer = new LayerClass({ docType: type, viewId: 1, documentWidthTwips: 15840 });
	map.addLayer(layer);
	layer._viewId = 1;
	const parts = ['a', 'b', 'c'].map((part) => ({ part, name: part }));
	const [selectedpart, height] = type === 'spreadsheet' ? ['0', 100_000] : ['a', 8910];
	tell('statusupdate', { type, width: 15840, height, viewid: 1, partscount: 3, selectedpart, parts });
	map._docLoaded = true;
	// A sheet waits for its first cell cursor.
	app.sectionContainer.enableDrawing();
	app.activeDocument.activeLayout.applyZoom(10);
	tell('viewinfo', [person(1, 'Me'), person(2, 'Ann'), person(3, 'Ann')]);
}

const person = (id: number, username: string) => ({
	id,
	userid: username,
	username,
	userextrainfo: {},
	color: 0,
	readonly: '0',
});
const tell = (kind: string, fields: object) => layer._onMessage(`${kind}: ${JSON.stringify(fields)}`);
const names = () => document.querySelectorAll('.tarnel-cursor-header').length;
/** The top left corner stays. */
const zoomTo = (level: number) =>
	app.activeDocument.activeLayout.applyZoom(level, new SimplePoint(0, 0), [0, 0]);

beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => vi.useRealTimers());

test('on slides, everything of another person shows on its own slide; going there leads to it', () => {
	openDocument('presentation');
	const place = { viewId: 2, part: 'c' };
	tell('invalidateviewcursor', { ...place, rectangle: '1500, 3000, 0, 300' });
	tell('textviewselection', { ...place, selection: '1500, 3000, 600, 300' });
	tell('graphicviewselection', { ...place, selection: '1200, 2400, 6000, 1500' });
	const caret = TextCursorSection.getViewCursorSection(2)!;
	const frame = OtherViewGraphicSelectionSection.getViewSection(2)!;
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
	app.map._goToViewId(2);
	expect(layer._selectedPart).toBe(1);
	tell('invalidateviewcursor', { ...place, part: 'handout', rectangle: '1500, 3000, 0, 300' });
	layer.goToViewCursor(2);
	expect(layer._selectedPart).toBe(1);
});

test('the name stays at a text in which somebody writes, also when the lock was told of first', () => {
	openDocument('presentation');
	const place = { part: 'a', rectangle: '1200, 2400, 6000, 1500' };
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
	for (const viewId of ['1', '2', '99']) {
		tell('statechanged', { commandName: '.vyx:TextEditLocked', state: { viewId, reason: 'requested' } });
	}
	expect(told.mock.calls).toEqual([[2, 'requested']]);
});

test('in sheets, the cell of another person shows, with the name when they come or the mouse does', async () => {
	openDocument('spreadsheet');
	const cell = (row: number, part = '0') =>
		tell('cellviewcursor', { viewId: 2, rectangle: `1500, ${row * 300}, 1500, 300, 1, ${row}`, part });
	cell(2);
	const section = OtherViewCellCursorSection.getViewCursorSection(2)!;
	expect([section.position, section.size, names()]).toEqual([[100, 40], [100, 20], 1]);
	vi.advanceTimersByTime(3000);

	// A zoom repeats where they are: nobody has come anywhere.
	zoomTo(12);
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
	expect(OtherViewCellCursorSection.doesViewCursorExist(2)).toBe(false);
});

test('somebody who is followed is followed to their other view, but not by a zoom', () => {
	openDocument('spreadsheet');
	app.setFollowingUser(2);
	const act = (viewId: number, row: number) =>
		tell('cellviewcursor', { viewId, rectangle: `0, 0, 1500, 300, 0, ${row}`, part: '0' });
	act(2, 1);
	act(3, 1);
	app.setFollowingUser(2);
	app.activeDocument.activeLayout.applyZoom(12);
	expect(app.getFollowedViewId()).toBe(2);
	act(3, 2);
	expect(app.getFollowedViewId()).toBe(3);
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
	expect([editors, layer._editorId, app.getFollowedViewId()]).toEqual([['Ann'], 9, 9]);
});
