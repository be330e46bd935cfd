/*
 * Checks how recorded changes are kept, shown and resolved, mostly by comparing the stored form of
 * the text, where ins and del stand for the marks. Before each test a new document of two
 * paragraphs is joined by one view and recording is turned on. Tests that need other text put
 * their own document and view into the shared variables, which `run` reads anew at each call.
 */
import { beforeEach, expect, test } from 'vitest';
import { readPlain, writePlain } from '../copying/html';
import { paste } from '../copying/pasting';
import { readStored, writeStored } from '../files/stored';
import { TextDocument } from '../TextDocument';
import type { TextView } from '../TextView';
import { changeCommands, withoutDeleted } from './changes';
import { breakParagraph, removeSelection, removeTo, type } from './editing';

const client = { send() {}, sendBinary() {} };
let document: TextDocument;
let view: TextView;

/**
 * Passes no arguments, so '.vyx:TrackChanges' toggles: a second call within a test turns recording
 * off. A name that isn't in the list throws.
 */
const run = (command: string) =>
	changeCommands.find(([name]) => name === command)![1](view as Parameters<(typeof changeCommands)[0][1]>[0]);
const at = (offset: number, paragraph = 0) => ({ paragraph, offset });

beforeEach(() => {
	document = new TextDocument('test', readPlain('one two three\nfour'), () => 1);
	view = document.join(client, undefined);
	run('.vyx:TrackChanges');
});

test('what is deleted while changes are recorded stays and is marked, except what was just typed', () => {
	view.select({ from: at(4), to: at(7) });
	type(view, readPlain('2 and a half'));
	// The caret is at 19 here, behind the 12 characters typed at 7. Going back to 14 takes out '
	// half' altogether, as it was itself only an insertion.
	removeTo(view, at(view.caret.offset - 5), 'backspace');
	// Reaches to the start of the next paragraph, yet only ' three' gets a mark: the two
	// paragraphs stay apart.
	removeTo(view, at(0, 1), 'delete');
	const recorded = 'one <del>two</del><ins>2 and a</ins><del> three</del>\nfour\n';
	expect(writeStored(document.text.paragraphs)).toBe(recorded);
	expect(writePlain(withoutDeleted(document.text.paragraphs))).toBe('one 2 and a\nfour');
	expect(writeStored(readStored(recorded))).toBe(recorded);
	// What is typed behind a deleted text isn't deleted.
	run('.vyx:TrackChanges');
	// Offset 7 is the border between the deleted 'two' and the inserted '2', where a mark could be
	// picked up from either side.
	view.moveTo(at(7));
	type(view, readPlain('!'));
	expect(writePlain(withoutDeleted(document.text.paragraphs))).toBe('one !2 and a\nfour');
	for (let i = 0; i < 5; i++) view.history.undo();
	expect(writeStored(document.text.paragraphs)).toBe('one two three\nfour\n');
});

test('what resolves changes can be used while there are any', () => {
	const state = () => view.states['.vyx:AcceptAllTrackedChanges'];
	expect(state()).toBe('disabled');
	type(view, readPlain('new'));
	expect(state()).toBe('enabled');
	run('.vyx:AcceptAllTrackedChanges');
	expect([state(), view.states['.vyx:Undo'], view.states['.vyx:Redo']]).toEqual([
		'disabled',
		'enabled',
		'disabled',
	]);
});

test('recorded changes leave the cells of a table in their places', () => {
	document = new TextDocument('test', readStored('<p columns=3>a\tb\tc'), () => 1);
	view = document.join(client, undefined);
	run('.vyx:TrackChanges');
	// Covers all five characters, tabs included. Only the letters may be marked: if accepting took
	// out a tab, the row would have fewer cells than its `columns` says.
	view.select({ from: at(0), to: at(5) });
	removeSelection(view);
	paste(view, readStored('<p columns=3>\t\td\n<p columns=3>\t\t'));
	const stored = () => writeStored(document.text.paragraphs).replaceAll('\t', '|');
	const row = '<p columns=3>';
	expect(stored()).toBe(`${row}<del>a</del>|<del>b</del>|<del>c</del>\n${row}||<ins>d</ins>\n${row}||\n`);
	run('.vyx:AcceptAllTrackedChanges');
	expect(stored()).toBe(`${row}||\n${row}||d\n${row}||\n`);
});

test('hidden changes take no room, and a comparison shows them again', () => {
	const { layout } = document;
	breakParagraph(view);
	view.select({ from: at(0, 1), to: at(4, 1) });
	removeTo(view, at(0, 1), 'delete');
	// Deleted text still counts in offsets, so 13 remains the end of the paragraph whether or not
	// 'one ' is shown. Only its place in the layout moves.
	const end = () => layout.caretAt(at(13, 1))[0];
	const before = end();
	run('.vyx:ShowTrackedChanges');
	expect(end()).toBeLessThan(before);
	run('.vyx:RedlineRenderMode');
	expect([end(), view.mode]).toEqual([before, 2]);
});

test('changes are accepted and rejected one after the other, or all at once', () => {
	const recorded =
		'one <del>two</del><ins>2 </ins><b><ins>and</ins></b> three\n<ins>four</ins> <del>five</del>\n';
	const open = () => {
		document = new TextDocument('test', readStored(recorded), () => 1);
		view = document.join(client, undefined);
	};
	const stored = () => writeStored(document.text.paragraphs);
	// Each command resolves what is selected and then selects the next change, so every step
	// relies on the one before. The third takes out '2 ' and the bold 'and' together, as
	// neighbouring runs with the same mark are one change.
	const steps: [command: string, text: string][] = [
		// The caret stands at no change yet.
		['Accept', recorded],
		['Accept', 'one <ins>2 </ins><b><ins>and</ins></b> three\n<ins>four</ins> <del>five</del>\n'],
		['Reject', 'one  three\n<ins>four</ins> <del>five</del>\n'],
		['Accept', 'one  three\nfour <del>five</del>\n'],
		['Reject', 'one  three\nfour five\n'],
	];
	open();
	for (const [command, text] of steps) {
		run(`.vyx:${command}TrackedChangeToNext`);
		expect(stored()).toBe(text);
	}
	open();
	run('.vyx:AcceptAllTrackedChanges');
	expect(stored()).toBe('one 2 <b>and</b> three\nfour \n');
	// One undo brings back everything, since all changes are resolved in a single edit.
	view.history.undo();
	expect(stored()).toBe(recorded);
	run('.vyx:RejectAllTrackedChanges');
	expect(stored()).toBe('one two three\n five\n');
});

test('somebody can record their own changes alone', () => {
	const ben = document.join(client, undefined);
	// Turns recording off for the whole text, so that what `view` records afterwards comes from
	// its own setting.
	run('.vyx:TrackChanges');
	run('.vyx:TrackChangesInThisView');
	expect([view, ben].map(({ states }) => states['.vyx:TrackChanges'])).toEqual([true, false]);
	type(ben, readPlain('his '));
	type(view, readPlain('hers '));
	expect(writeStored(document.text.paragraphs)).toBe('<ins>hers </ins>his one two three\nfour\n');
	// Also clears the view's own setting; otherwise it would go on recording alone.
	run('.vyx:TrackChanges');
	expect(view.isTracking).toBe(false);
});
