/*
 * Sends action names through a `Dispatcher` on a test map and compares where they end up: in a
 * client action, on the clipboard, in an extension, at the engine or in the console. The tables of
 * actions are registered once, when the module loads. A test then makes its map, sets the type of
 * document where that matters, and only afterwards the dispatcher, whose constructor asks
 * `app.map` for that type. What goes to the engine is read from `sent`, in order.
 */
import { expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { addActions, inDocuments } from '../../app/actionTable';
import { scrollingActions } from '../../canvas/sections/scrolling/actions';
import { app } from '../../core/app';
import { sheetActions } from '../../layer/tile/sheets/actions';
import { slideActions } from '../../layer/tile/slides/actions';
import type { DocumentType } from '../../protocol/session';
import { clipboardActions } from '../clipboard/actions';
import { commandActions } from './actions';
import { Dispatcher } from './Dispatcher';

addActions(scrollingActions, clipboardActions, slideActions, sheetActions, commandActions);

test('a name runs an action of the client, else the clipboard, else the engine', () => {
	const { map, sent } = createTestMap();
	map.setPermission('edit');
	const levels: number[] = [];
	// The level stays at 10 because `zoomTo` only records, so the three zoom actions give 11, 9
	// and 10 whatever ran before.
	app.zoomControl = { level: 10, zoomTo: (level: number) => levels.push(level) } as never;
	// Stubbed one step below `filterExecCopyPaste`, so the filter's own decision still runs:
	// "copy" gets there through its client action, ".vyx:Cut" directly.
	const clipboard = vi.spyOn(map._clip, '_execCopyCutPaste').mockReturnValue();
	const error = vi.spyOn(app.console, 'error').mockReturnValue();

	const dispatcher = new Dispatcher();
	for (const action of ['zoomin', 'zoomout', 'zoomreset', 'copy', '.vyx:Cut', '.vyx:Undo', 'none']) {
		dispatcher.dispatch(action);
	}
	// The data travels along as the command's arguments, here as JSON after the name.
	dispatcher.dispatch('.vyx:Color', { Color: { type: 'long', value: 255 } });
	expect(levels).toEqual([11, 9, 10]);
	expect(clipboard.mock.calls).toEqual([['copy'], ['cut']]);
	expect(sent).toEqual(['vyx .vyx:Undo', 'vyx .vyx:Color {"Color":{"type":"long","value":255}}']);
	expect(error.mock.calls).toEqual([['unknown dispatch: "none"']]);

	// The key of a feature that isn't there is no mistake of the one who presses it.
	for (const action of ['none', 'zoomin', '.vyx:Redo']) dispatcher.dispatchKey(action);
	// A fourth zoom and the Redo command arrive, while "none" has neither a colon nor an action,
	// so `dispatchKey` drops it and the count of errors stays at 1.
	expect([levels.length, sent.at(-1), error.mock.calls.length]).toEqual([4, 'vyx .vyx:Redo', 1]);
});

test('an action belongs to its types of documents, and reaches the open one when it comes late', () => {
	const { map } = createTestMap();
	map.getDocType = () => 'text';
	app.definitions.dispatcher = Dispatcher;
	app.dispatcher = new Dispatcher();
	const run: unknown[] = [];
	const error = vi.spyOn(app.console, 'error').mockReturnValue();
	// Added after the dispatcher was made: "fold" must still be found by the one already in
	// `app.dispatcher`.
	addActions(
		inDocuments(['text', 'drawing'], [['fold', (data) => run.push(data)]]),
		inDocuments(['spreadsheet'], [['ofsheets', () => run.push('ofsheets')]]),
	);
	app.dispatcher.dispatch('fold', 1);
	app.dispatcher.dispatch('ofsheets');
	// "ofsheets" isn't in a text's actions and has no ".vyx:" prefix, so it ends as an unknown
	// name instead of running.
	expect(run).toEqual([1]);
	expect(error).toHaveBeenLastCalledWith('unknown dispatch: "ofsheets"');
	// The name alone decides; the second "fold" throws although it is added without types of
	// documents.
	expect(() => addActions([['fold', () => {}]])).toThrow('Two actions are called "fold"');
});

// The last column lists what successive runs of the same action send. "insertsheet" has two
// entries, so it runs twice and must send position 3, then 4. In a text, ".vyx:DeletePage" finds
// no "deletepage" action and goes to the engine as it is.
test.each<[DocumentType, string, string[]]>([
	['text', 'inserthyperlink', ['.vyx:HyperlinkDialog']],
	['text', 'toggletracking', ['.vyx:TrackChangesInAllViews']],
	['text', '.vyx:DeletePage', ['.vyx:DeletePage']],
	['spreadsheet', 'acceptformula', ['.vyx:AcceptFormula']],
	[
		'spreadsheet',
		'insertsheet',
		[3, 4].map((value) => `.vyx:InsertPage {"Position":{"type":"long","value":${value}}}`),
	],
	['presentation', 'duplicatepage', ['.vyx:DuplicatePage']],
	['presentation', 'notesmode', ['.vyx:NotesMode']],
	['presentation', 'overview', ['.vyx:InsertCanvasSlide']],
	['drawing', 'centerpara', ['.vyx:CenterPara']],
])('in a %s, %s sends %s', (docType, action, commands) => {
	const { map, sent } = createTestMap();
	addTestLayer(map, { _docType: docType, _parts: 3, _selectedPart: 1 });
	map.setPermission('edit');
	const dispatcher = new Dispatcher();
	for (const _command of commands) dispatcher.dispatch(action);
	expect(sent).toEqual(commands.map((command) => `vyx ${command}`));
});

test('several slides are deleted only after a question', () => {
	const { map, sent } = createTestMap();
	addTestLayer(map, { _docType: 'presentation' });
	map.setPermission('edit');
	const questions: unknown[] = [];
	// Answers yes at once by calling `run`, so the deletion goes on within the same `dispatch`.
	map.uiManager.showInfoModal = (_id, title, question, _second, _button, run) => {
		questions.push([title, question]);
		run?.();
	};
	const part = (selected: number) => ({ part: 'A', visible: 1, selected });
	app.slidra.partList = [part(1), part(1), part(0)] as never;
	new Dispatcher().dispatch('.vyx:DeletePage');
	// The section covers slides 0 and 1, exactly the two selected, so the question now names the
	// section.
	app.slidra.sections = [{ name: 'Plans', startIndex: 0, slideCount: 2 }] as never;
	new Dispatcher().dispatch('deletepage');
	expect(questions).toEqual([
		['Delete slides', 'Delete 2 slides?'],
		['Delete section', 'Delete section "Plans" and its 2 slides?'],
	]);
	// With one slide left and selected there is no third question, but the command is still sent,
	// which makes three in `sent`.
	app.slidra.partList = [part(1)] as never;
	new Dispatcher().dispatch('deletepage');
	expect(questions).toHaveLength(2);
	expect(sent).toEqual(Array(3).fill('vyx .vyx:DeletePage'));
});

test('an open dialog holds actions back, and extensions get theirs', () => {
	const { map, sent } = createTestMap();
	map.setPermission('edit');
	const told: unknown[] = [];
	const extension = { toggle: () => told.push('toggle'), invokeCommand: (id: string) => told.push(id) };
	map._extensions.set('sample', extension as never);
	// `hasOpenedDialog` reads this at each call, so changing it later blocks the same dispatcher.
	let isOpen = false;
	map.dialog = {
		hasOpenedDialog: () => isOpen,
		blinkOpenDialog() {},
		focus() {},
		getCurrentDialogContainer: () => null,
	};
	// Gives the blinking an element to mark; its class is how the test sees that the user was
	// told.
	const dialog = document.createElement('div');
	dialog.className = 'qfkdialog_container';
	document.body.append(dialog);
	const dispatcher = new Dispatcher();
	dispatcher.dispatch('ext:sample:cmd:with:colons');
	dispatcher.dispatch('ext:sample');
	dispatcher.dispatch('extension-toggle-sample');
	isOpen = true;
	dispatcher.dispatch('ext:sample:cmd');
	dispatcher.dispatch('.vyx:Bold');
	// Only the first colon after the id separates: "sample:cmd:with:colons" gives the command
	// "cmd:with:colons", and "sample" alone an empty one. The call made while the dialog was open
	// adds nothing.
	expect(told).toEqual(['cmd:with:colons', '', 'toggle']);
	expect(sent).toEqual([]);
	expect(dialog.className).toContain('qfkblink');
});
