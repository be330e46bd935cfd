/*
 * Drives merging through the messages that two views of one document receive, then compares merged
 * ranges, plain text, cursors and looks. Each test begins with a new document that both views have
 * joined, so nothing carries over. Commands act on the view's selection, so a range is selected
 * before a command runs. Typed text and the Return that follows it are separate messages.
 */
import { beforeEach, expect, test } from 'vitest';
import { selectCellRange } from '../../../src/protocol/cells';
import { key, pasteHeader, textInput } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { MergeQuestion } from '../../dialogs/MergeQuestion';
import { readReference } from '../formulas/formulas';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { run, send } from '../sentMessages';
import { nameOf, nameOfRange } from './addresses';

/**
 * The line with `#` names the sheet and is no row: Title is A1, Tar is A2, and B2:C3 holds 3, x, 4
 * and y.
 */
const FILE = '# Ships\nTitle,,\nTar,3,x\nTea,4,y\nCoal,5,\n';
let document: SheetDocument;
let ada: SheetView;
let ben: SheetView;

const open = (file: string) => new SheetDocument('test', file, () => 1);

beforeEach(() => {
	document = open(FILE);
	// These clients drop whatever they are sent, so the tests look at the views and the document
	// instead.
	[ada, ben] = [0, 0].map(() => document.join({ send() {}, sendBinary() {} }, undefined));
});

const go = (view: SheetView, name: string) => view.select(readReference(name)!.range);
const press = (view: SheetView, code: number) => send(view, key.write({ type: 'input', char: 0, key: code }));
const type = (view: SheetView, text: string) => send(view, textInput.write({ id: '0', text }));
/**
 * The command is a toggle, so on merged cells it parts them. Where texts would be lost, nothing is
 * merged until `answer` is called.
 */
const merge = (view: SheetView, name: string) => {
	go(view, name);
	run(view, 'ToggleMergeCells');
};
/**
 * Looks at the first sheet of the current `document`, and gives an empty string where nothing is
 * merged.
 */
const merged = () => document.sheets[0].merged.all.map(nameOfRange).join();
/**
 * Clicks OK in the open question; without one, this throws and the test fails.
 */
const answer = (view: SheetView) => {
	const question = [...view.dialogs.values()].find((dialog) => dialog instanceof MergeQuestion)!;
	question.take({ type: 'responsebutton', cmd: 'click', id: 'ok', data: '', windowId: String(question.id) });
};

test('merged cells are one, until they are parted', () => {
	merge(ada, 'A1:C1');
	expect([merged(), nameOf(ada.cursor), ada.states['.vyx:ToggleMergeCells']]).toEqual([
		'A1:C1',
		'A1',
		'true',
	]);
	press(ada, VYXKey.RIGHT);
	expect(nameOf(ada.cursor)).toBe('D1');
	// Up from C2 leads into the merged cells, so the text lands in A1 and Return goes on to A2.
	go(ada, 'C2');
	press(ada, VYXKey.UP);
	type(ada, 'Sums');
	press(ada, VYXKey.RETURN);
	expect(nameOf(ada.cursor)).toBe('A2');
	expect(document.writePlain()).toContain('Sums,,\n');
	// B1 belongs to A1:C1, so the selection grows from B1:B2 to A1:C2.
	go(ada, 'B1:B2');
	expect(nameOfRange(ada.selection)).toBe('A1:C2');
	expect(open(document.write()).write()).toBe(document.write());
	run(ada, 'ToggleMergeCells');
	expect(merged()).toBe('');
	run(ada, 'Undo');
	expect(merged()).toBe('A1:C1');
});

test('people are asked before texts are lost, and one undo brings all back', () => {
	merge(ada, 'B2:C3');
	expect(merged()).toBe('');
	answer(ada);
	expect([merged(), document.writePlain()]).toEqual(['B2:C3', '# Ships\nTitle,,\nTar,3,\nTea,,\nCoal,5,\n']);
	run(ada, 'Undo');
	expect([merged(), document.write()]).toEqual(['', FILE]);
});

test('a lone text goes to the first cell, with the formulas that name it, and stands as before once they are parted', () => {
	// Replaces the shared variable, because `merged` reads from it. Both formulas name B1, one of
	// them from another sheet.
	document = open('# Ships\n,3,=B1*2\n# Sums\n=Ships.B1\n\nlast\n');
	ada = document.join({ send() {}, sendBinary() {} }, undefined);
	const [ships, sums] = document.sheets;
	const results = () => [ships.shownAt({ column: 2, row: 0 }), sums.shownAt({ column: 0, row: 0 })];
	const put = (text: string) => {
		go(ada, 'A1');
		type(ada, text);
		press(ada, VYXKey.RETURN);
	};
	go(ada, 'B1');
	run(ada, 'CommonAlignHorizontalCenter');
	merge(ada, 'A1:B2');
	// The 3 moved from B1 to A1, and both formulas followed it.
	expect(document.writePlain()).toContain('3,,=A1*2\n# Sums\n=Ships.A1\n');
	put('4');
	expect(results()).toEqual(['8', '4']);
	expect(open(document.write()).sheets[0].formats.at({ column: 0, row: 0 }).acrossApart).toBe('center');
	go(ada, 'A1');
	run(ada, 'ToggleMergeCells');
	expect([merged(), ships.formats.at({ column: 0, row: 0 }).across]).toEqual(['', 'center']);
	// Takes back the parting, the 4 and the merging, so the formulas name B1 again: 5 gives 10 and
	// 5.
	for (let i = 0; i < 3; i++) run(ada, 'Undo');
	expect(ships.merged.all).toEqual([]);
	go(ada, 'B1');
	type(ada, '5');
	press(ada, VYXKey.RETURN);
	expect(results()).toEqual(['10', '5']);
});

test('of two people who merge the same cells at once, one is refused, and no letter overwrites the other text', () => {
	// Ben selects before Ada merges, so his command meets cells that have changed since.
	go(ben, 'B1:B2');
	merge(ada, 'A1:C1');
	run(ben, 'ToggleMergeCells');
	expect([merged(), ben.dialogs.size - ada.dialogs.size]).toEqual(['A1:C1', 1]);
	send(ben, selectCellRange.write({ from: [1, 0], to: [1, 0] }));
	type(ben, 'late');
	expect(document.writePlain()).toBe(FILE);
	go(ben, 'B3');
	type(ben, 'w');
	merge(ada, 'B3:B4');
	expect(merged()).toBe('A1:C1');
});

// A1:C1 grows with a column inserted inside it, shrinks with a deleted one and goes with its row.
// Sorting by B leaves row 1 in place and puts 5 before 4 and 3.
test.each([
	['InsertColumns', 'B2', 'A1:D1', 'Title,,,'],
	['DeleteColumns', 'A2', 'A1:B1', 'Title,\n3,x'],
	['DeleteRows', 'A1', '', '# Ships\nTar'],
	['SortDescending', 'B3', 'A1:C1', 'Title,,\nCoal,5,\nTea'],
])('%s at %s leaves %s merged', (command, cell, left, text) => {
	merge(ada, 'A1:C1');
	go(ada, cell);
	run(ada, command);
	expect([merged(), document.writePlain()]).toEqual([left, expect.stringContaining(text)]);
	run(ada, 'Undo');
	expect([merged(), document.writePlain()]).toEqual(['A1:C1', FILE]);
});

test('they are copied and moved as they are, and pasted cells are never hidden', () => {
	merge(ada, 'A1:C1');
	run(ada, 'Copy');
	go(ada, 'A6');
	run(ada, 'Paste');
	expect([merged(), document.writePlain()]).toEqual(['A1:C1,A6:C6', `${FILE}\nTitle\n`]);
	// No selection comes between, so this cuts the A6:C6 just pasted.
	run(ada, 'Cut');
	go(ada, 'E1');
	run(ada, 'Paste');
	expect(merged()).toBe('A1:C1,E1:G1');
	// Two cells don't fit into one: A1:C1 is parted, or the 3 in B1 would be hidden.
	go(ada, 'A2:B2');
	run(ada, 'Copy');
	go(ada, 'A1');
	run(ada, 'Paste');
	expect([merged(), document.writePlain()]).toEqual([
		'E1:G1',
		expect.stringContaining('# Ships\nTar,3,,,Title'),
	]);
	// A single cell hides nothing, so E1:G1 stays merged and Tar replaces Title.
	go(ada, 'A2');
	run(ada, 'Copy');
	go(ada, 'E1');
	run(ada, 'Paste');
	expect([merged(), document.writePlain()]).toEqual([
		'E1:G1',
		expect.stringContaining('# Ships\nTar,3,,,Tar'),
	]);
});

test('cells that are joined in the table of a page are joined where they are pasted', () => {
	const table = '<table><tr><th colspan="2">Sales</th></tr><tr><td>Tar</td><td>3</td></tr></table>';
	go(ada, 'B2');
	send(ada, pasteHeader.write({ mimetype: 'text/html' }), table);
	expect([merged(), document.writePlain()]).toEqual([
		'B2:C2',
		expect.stringContaining('Tar,Sales,\nTea,Tar,3\n'),
	]);
	run(ada, 'Undo');
	expect([merged(), document.writePlain()]).toEqual(['', FILE]);
});

test('a copy without text in its last rows changes the look of its own cells alone', () => {
	go(ada, 'E1');
	type(ada, 'Sum');
	merge(ada, 'E1:E3');
	run(ada, 'Copy');
	go(ada, 'G5');
	run(ada, 'Paste');
	const { formats } = document.sheets[0];
	expect([merged(), formats.at({ column: 6, row: 6 }).across]).toEqual(['E1:E3,G5:G7', 'center']);
	// Rows count from 0 here: row 6 is G7, the last pasted cell, and row 7 is G8, just below it.
	expect(formats.at({ column: 6, row: 7 }).across).toBeUndefined();
});
