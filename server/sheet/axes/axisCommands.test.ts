/*
 * Two people, Ada and Ben, edit one shared document, and these tests check what putting in, taking
 * out, hiding, grouping and resizing rows or columns does to both of them. Commands and messages
 * go in through a person's view, and the results are read from the stored text, the shown values,
 * the cursors or the reports of an axis. Before each test a new document is made with both people
 * joined, so nothing carries over. Each person has an undo history of their own, so the order in
 * which they act, undo and redo is what most of the longer tests are about.
 */
import { beforeEach, expect, test } from 'vitest';
import {
	outlineState,
	selectCellRange,
	sheetGeometry,
	sheetGeometryCommand,
	sheetGeometryTaken,
} from '../../../src/protocol/cells';
import { commandValuesRequest, key, mouse, textInput, vyx } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { QFButtons, VYXModifier } from '../../../src/protocol/modifiers';
import { LostWordsNotice } from '../../dialogs/LostWordsNotice';
import { nameOf, nameOfRange } from '../cells/addresses';
import { ROW_HEIGHT } from '../cells/WrittenCells';
import { readReference } from '../formulas/formulas';
import { plainLine } from '../looks/Borders';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { run, send } from '../sentMessages';

/**
 * The three formulas name a single cell, a range that is partly fixed by dollar signs, and a whole
 * column, so that each kind of reference can be seen to move or to be lost.
 */
const SHIPS = '# Ships\n=Cargo.B2,=SUM(Cargo.$B$2:B4),=Cargo!C:C';
const CARGO = '# Cargo\nGoods,Barrels\nTar,3\nTea,4\nCoal,5\nAll,=sum(b2:b4)';
let document: SheetDocument;
let ada: SheetView;
let ben: SheetView;

beforeEach(() => {
	document = new SheetDocument('test', `${CARGO}\n${SHIPS}\n`, () => 1);
	[ada, ben] = [0, 0].map(() => document.join({ send() {}, sendBinary() {} }, undefined));
});

const type = (view: SheetView, text: string) => send(view, textInput.write({ id: '0', text }));
const go = (view: SheetView, name: string) => view.select(readReference(name)!.range);
const noticesIn = (dialogs: SheetView['dialogs']) =>
	[...dialogs.values()].filter((dialog) => dialog instanceof LostWordsNotice).length;
/**
 * The heading of the first sheet is entry 0, so entry n is row n of Cargo as people count it:
 * entry 3 is "Tea,4" at the start. The trimming keeps the last line break from adding an empty
 * entry.
 */
const stored = () => document.write().trimEnd().split('\n');

// In the expected texts a "|" stands for a line break. Two selected rows put in two, so B2 becomes
// B4; put in after row 2, a row leaves the start of B2:B4 and moves its end to B5. A range shrinks
// when it loses one row, while a reference to a lost cell becomes #REF!. "3:3" has cells in every
// column, which counts as no column selected, so the column of the cell cursor decides and the new
// one comes first.
test.each([
	[
		'InsertRows',
		'B2:B3',
		'Goods,Barrels|||Tar,3|Tea,4|Coal,5|All,=sum(B4:B6)',
		'=Cargo.B4,=SUM(Cargo.$B$4:B6),=Cargo!C:C',
	],
	[
		'InsertRowsAfter',
		'B2',
		'Goods,Barrels|Tar,3||Tea,4|Coal,5|All,=sum(B2:B5)',
		'=Cargo.B2,=SUM(Cargo.$B$2:B5),=Cargo!C:C',
	],
	['DeleteRows', 'A2', 'Goods,Barrels|Tea,4|Coal,5|All,=sum(B2:B3)', '=#REF!,=SUM(Cargo.$B$2:B3),=Cargo!C:C'],
	[
		'InsertColumnsBefore',
		'B9',
		'Goods,,Barrels|Tar,,3|Tea,,4|Coal,,5|All,,=sum(C2:C4)',
		'=Cargo.C2,=SUM(Cargo.$C$2:C4),=Cargo!D:D',
	],
	[
		'InsertColumns',
		'3:3',
		',Goods,Barrels|,Tar,3|,Tea,4|,Coal,5|,All,=sum(C2:C4)',
		'=Cargo.C2,=SUM(Cargo.$C$2:C4),=Cargo!D:D',
	],
	['DeleteColumns', 'B1:C1', 'Goods|Tar|Tea|Coal|All', '=#REF!,=SUM(#REF!),=#REF!'],
])('%s at %s moves cells, the formulas about them, and what is stored', (command, cells, cargo, ships) => {
	const before = stored();
	go(ada, cells);
	run(ada, command);
	expect(stored().join('|')).toBe(`# Cargo|${cargo}|# Ships|${ships}`);
	run(ada, 'Undo');
	expect(stored()).toEqual(before);
	run(ada, 'Redo');
	expect(stored().join('|')).toBe(`# Cargo|${cargo}|# Ships|${ships}`);
});

test.each([
	['DeleteColumns', 'B2'],
	['DeleteRows', 'A4'],
])('results are right again once %s is undone, also on other sheets', (command, name) => {
	const shown = () =>
		document.sheets.map((sheet) =>
			['A1', 'B1', 'B5'].map((at) => sheet.shownAt(readReference(at)!.range.first)),
		);
	// On Cargo, B5 is 3 + 4 + 5 = 12. On Ships, A1 repeats the 3 and B1 the sum, so a result that
	// is out of date on the second sheet shows too.
	const before = shown();
	expect(before).toEqual([
		['Goods', 'Barrels', '12'],
		['3', '12', ''],
	]);
	go(ada, name);
	run(ada, command);
	expect(shown()).not.toEqual(before);
	// Rows or columns that come back make the document calculate again, because formulas that had
	// lost them can't tell by themselves that their results have changed.
	run(ada, 'Undo');
	expect(shown()).toEqual(before);
});

test('a sum counts a new row in the place of one that it had lost', () => {
	const shown = (name: string) => document.sheets[0].shownAt(readReference(name)!.range.first);
	go(ada, 'A2');
	run(ada, 'DeleteRows');
	// Without Tar the sum is 4 + 5 = 9, and its own row has moved up from 5 to 4.
	expect(shown('B4')).toBe('9');
	go(ada, 'A1');
	run(ada, 'InsertRowsAfter');
	go(ada, 'B2');
	type(ada, '5');
	run(ada, 'AcceptFormula');
	// The new row 2 counts: 5 + 4 + 5 = 14. Rows put in before a range otherwise just push it
	// down, but this one stands where the range had lost its first row.
	expect(shown('B5')).toBe('14');
});

test('whoever cuts or copies cells and makes room for them pastes the same formulas', () => {
	const textAt = (name: string) => document.sheets[0].textAt(readReference(name)!.range.first);
	go(ada, 'B5');
	run(ada, 'Cut');
	go(ben, 'A1');
	run(ben, 'InsertRows');
	go(ada, 'B1');
	run(ada, 'Paste');
	// Ben's new row has moved B2:B4 to B3:B5 between the cut and the paste. The cut formula has to
	// follow as the one on Ships does, though it stood in no cell at that time.
	expect([textAt('B1'), document.sheets[1].textAt({ column: 0, row: 0 })]).toEqual([
		'=sum(B3:B5)',
		'=Cargo.B3',
	]);
	run(ben, 'InsertRows');
	go(ada, 'C2');
	run(ada, 'Paste');
	// The second paste works like a copy: from B2 to C2 is one column, so B4:B6 becomes C4:C6,
	// while the formula pasted first stays and has moved down with its cells.
	expect([textAt('B2'), textAt('C2')]).toEqual(['=sum(B4:B6)', '=sum(C4:C6)']);
});

test('cells that are cut and pasted on another sheet name the same ones there, and are named by the same formulas', () => {
	document = new SheetDocument('test', '# Ships\n1,=A2*2\n=A1+$B$3\n,4\n# My sums\n=Ships.A2\n', () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, undefined);
	go(ada, 'A1:A2');
	run(ada, 'Cut');
	ada.show(1);
	go(ada, 'C1');
	run(ada, 'Paste');
	// A2 now stands in C2 of the other sheet. Formulas left behind gain the sheet's name, in
	// quotes because of its space, and a formula now on the same sheet as its cell loses the name.
	// $B$3 wasn't cut, so it is still the one on Ships.
	expect(document.writePlain()).toBe(
		"# Ships\n,='My sums'.C2*2\n\n,4\n# My sums\n=C2,,1\n,,=C1+Ships.$B$3\n",
	);
	run(ada, 'Undo', 'Undo');
	expect(document.writePlain()).toBe('# Ships\n1,=A2*2\n=A1+$B$3\n,4\n# My sums\n=Ships.A2\n');
});

test('an undo shows on each sheet that it changes, and its author stays on theirs', () => {
	document = new SheetDocument('test', '# Sums\n=Ships.A1\n# Ships\n5,=A1*2\n', () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, undefined);
	ada.show(1);
	run(ada, 'Cut');
	go(ada, 'D1');
	run(ada, 'Paste');
	expect(document.sheets.map((sheet) => sheet.shownAt({ column: 1, row: 0 }))).toEqual(['', '10']);
	run(ada, 'Undo');
	// One undo takes back the paste and not yet the cut. The 5 is then in neither place, and =A1*2
	// gives 0.
	expect([ada.part, ada.sheet.shownAt({ column: 1, row: 0 })]).toEqual([1, '0']);
});

test('people stay in their cells, also in the one that they write in, and each can undo', () => {
	go(ben, 'B3');
	type(ben, '=b4+b');
	go(ada, 'A2:A3');
	run(ada, 'InsertRows');
	type(ben, '6');
	// Two rows came in above, so Ben's B3 is now B5 and the b4 he had typed reads B6. The lone "b"
	// was no reference yet and stayed, and his 6 completes it as b6, a cell of the sheet as it is
	// now. That is why the undo turns both into B4.
	expect([nameOf(ben.cursor), ben.writing.text, ben.writing.caret, nameOfRange(ada.selection)]).toEqual([
		'B5',
		'=B6+b6',
		6,
		'A2:A3',
	]);
	run(ada, 'Undo');
	expect([nameOf(ben.cursor), ben.writing.text]).toEqual(['B3', '=B4+B4']);
	ben.writing.finish();
	run(ben, 'Undo');
	expect(stored()[3]).toBe('Tea,4');
});

test('a press is meant for the cell that its person saw there, though others have just moved it', () => {
	const told: number[] = [];
	// Collects the number of each geometry report that Cat is sent, so that she can confirm the
	// latest one when a test step wants it.
	const listen = (line: string) => {
		if (line.includes(sheetGeometryCommand)) told.push(sheetGeometry.read(line).number!);
	};
	const cat = document.join({ send: listen, sendBinary() {} }, undefined);
	const takeReport = () => send(cat, sheetGeometryTaken.write({ number: told.at(-1)! }));
	const chosen = (...row: number[]) => {
		send(cat, selectCellRange.write({ from: [0, ...row], to: [0, ...row] }));
		return nameOf(cat.cursor);
	};
	const pressed = (row: number) => {
		// The point lies 100 below the top edge of the row, so that it falls inside the row and
		// not on its border.
		const place = { x: 100, y: row * ROW_HEIGHT + 100, count: 1, buttons: QFButtons.left, modifier: 0 };
		send(cat, mouse.write({ type: 'buttondown', ...place }));
		return nameOf(cat.cursor);
	};
	send(cat, commandValuesRequest.write({ command: sheetGeometryCommand }));
	takeReport();
	go(ada, '2:3');
	run(ada, 'InsertRows');
	// Cat has not yet confirmed the report about the two new rows, so her indexes still mean the
	// old places: index 2 was A3 and is now A5, and index 2000 was A2001 and is now A2003. Row 1
	// lies before the change and stays.
	expect([chosen(0), chosen(2), pressed(0), pressed(2), chosen(2000)]).toEqual([
		...['A1', 'A5', 'A1', 'A5', 'A2003'],
	]);
	takeReport();
	// Once she has confirmed it, index 2 means the third row as it now is.
	expect([chosen(2), pressed(2)]).toEqual(['A3', 'A3']);
	run(ada, 'Undo');
	// The undo is not confirmed either: index 4 is the A5 that she knows, which is back at A3.
	expect([chosen(4), pressed(4)]).toEqual(['A3', 'A3']);

	// What is typed for a cell that is gone goes to no other one.
	takeReport();
	go(ada, 'A2');
	run(ada, 'DeleteRows');
	for (const choose of [chosen, pressed]) {
		choose(1);
		type(cat, 'x');
	}
	// Index 1 was the row of Tar, which is gone. Tea has moved into its place and must not receive
	// the "x".
	expect(stored()[2]).toBe('Tea,4');
});

test('a page that comes back after its view was forgotten means the cell that it knows', () => {
	const client = { send() {}, sendBinary() {} };
	const before = document.join(client, undefined, 'page');
	send(before, commandValuesRequest.write({ command: sheetGeometryCommand }));
	send(before, sheetGeometryTaken.write({ number: 1 }));
	before.park(() => {});
	document.leave(before);
	go(ada, '2:3');
	run(ada, 'InsertRows');
	// The same page name links this new view to what the earlier one had confirmed. It confirms
	// nothing itself, and index 2 still leads to the cell that was A3 and is now A5.
	const now = document.join(client, undefined, 'page');
	send(now, selectCellRange.write({ from: [0, 2], to: [0, 2] }));
	expect(nameOf(now.cursor)).toBe('A5');
});

test('letters for a cell that has just been taken out go to no other one', () => {
	go(ben, 'A3');
	type(ben, 'Coffee');
	go(ada, 'A3');
	run(ada, 'DeleteRows');
	type(ben, 's');
	expect(stored().slice(2, 4)).toEqual(['Tar,3', 'Coal,5']);
	// Ben is told once, and Ada knows.
	expect([ada, ben].map(({ dialogs }) => noticesIn(dialogs))).toEqual([0, 1]);
	go(ben, 'A3');
	type(ben, 'Coke');
	run(ada, 'Undo');
	// What Ben had begun in the deleted row was kept with that row and comes back with it. His
	// "Coke" was written in the row of Coal and moves down with it, from 3 to 4.
	expect(stored().slice(2, 5)).toEqual(['Tar,3', 'Coffee,4', 'Coke,5']);
});

test('an undo leaves the new rows in which others have written', () => {
	go(ada, 'A2:A4');
	run(ada, 'InsertRows');
	go(ben, 'A3');
	type(ben, 'Rum');
	run(ben, 'AcceptFormula');
	run(ada, 'Undo');
	// Two of the three new rows are empty and go. The one with Rum stays until Ben takes his text
	// back, and at that moment it goes without another undo by Ada.
	expect(stored().slice(1, 4)).toEqual(['Goods,Barrels', 'Rum', 'Tar,3']);
	run(ben, 'Undo');
	expect(stored().slice(1, 3)).toEqual(['Goods,Barrels', 'Tar,3']);
	run(ben, 'Redo');
	expect(stored()[2]).toBe('Rum');
	run(ada, 'Redo');
	// Ben's redo brought back just the row that his text needs. Ada's redo adds the other two
	// around it, in their old order.
	expect(stored().slice(2, 6)).toEqual(['', 'Rum', '', 'Tar,3']);
});

test('a new row that somebody else has deleted is gone once both have taken that back', () => {
	const before = document.write();
	go(ada, 'A3');
	run(ada, 'InsertRows');
	go(ben, 'A3');
	run(ben, 'DeleteRows');
	// The row is now out for two reasons, Ada's undo and Ben's deletion. Ben's undo ends just one
	// of them, so the row must not come back.
	run(ada, 'Undo');
	run(ben, 'Undo');
	expect(document.write()).toBe(before);
	run(ada, 'Redo');
	expect(stored()[3]).toBe('');
	run(ben, 'Redo');
	expect(document.write()).toBe(before);
});

test('borders, tables, groups and frozen rows belong to their cells', () => {
	const [sheet] = document.sheets;
	const { range } = readReference('A2:B4')!;
	sheet.borders.draw({}, range, new Set(['top']), plainLine);
	sheet.frozen = { column: 0, row: 2 };
	go(ada, 'A2:A4');
	run(ada, 'Group', 'SetDefaultTableStyle');
	const look = () => [
		[...Array(9).keys()].filter((row) => sheet.borders.find()!('top', { column: 0, row })),
		sheet.rows.placedGroups.map(({ start, end }) => [start, end]),
		sheet.frozen.row,
	];
	go(ada, 'A1');
	run(ada, 'InsertRows');
	// Indexes count from 0. The row put in above moves the line from 1 to 2 and the group from 1–3
	// to 2–4, and the frozen part grows from two rows to three.
	expect(look()).toEqual([[2], [[2, 4]], 3]);
	go(ada, 'A3');
	run(ada, 'DeleteRows');
	// The row taken out was the first of the group and the one with the line. The line passes to
	// the row that follows, and the group ends one earlier.
	expect(look()).toEqual([[2], [[2, 3]], 2]);
	run(ada, 'Undo', 'Undo');
	expect(look()).toEqual([[1], [[1, 3]], 2]);
});

test('whole rows are hidden and shown, and nobody stays in one that is hidden', () => {
	const { rows, columns } = document.sheets[0];
	go(ben, 'B3');
	go(ada, '2:4');
	// Whole rows are selected, so the two column commands find no columns and change nothing.
	run(ada, 'HideColumn', 'DeleteColumns', 'HideRow');
	// The first digit tells whether the first run is hidden, and each number after it is the last
	// index of a run: row 0 is shown, 1 to 3 are hidden, and the rest is shown.
	expect([rows.report.hidden, columns.report.hidden]).toEqual(['0:0 3 1048575 ', '0:1023 ']);
	expect([ada, ben].map(({ cursor }) => nameOf(cursor))).toEqual(['A5', 'B5']);
	send(ada, key.write({ type: 'input', char: 0, key: VYXKey.UP | VYXModifier.SHIFT }));
	// From A5 one step up passes over the three hidden rows to A1. The selection then spans them,
	// which ShowRow needs in order to reach them.
	expect(nameOfRange(ada.selection)).toBe('A1:A5');
	run(ada, 'ShowRow');
	expect(rows.report.hidden).toBe('0:1048575 ');
	run(ada, 'Undo');
	expect(rows.report.hidden).toBe('0:0 3 1048575 ');
	run(ada, 'Undo');
	expect(rows.report.hidden).toBe('0:1048575 ');
	// One that is gone meanwhile comes back as it was, too.
	run(ada, 'Redo');
	go(ben, '3:3');
	run(ben, 'DeleteRows');
	run(ada, 'Undo');
	run(ben, 'Undo');
	// Ada's undo came while row 3 was deleted, and it has to reach that row as well, or Ben's undo
	// would bring it back hidden.
	expect(rows.report.hidden).toBe('0:1048575 ');
});

test('nothing is pushed out of the sheet', () => {
	go(ada, 'A1048576');
	run(ada, 'InsertRows');
	go(ada, '1:3');
	type(ben, 'x');
	go(ben, 'A1048576');
	type(ben, 'x');
	// Ben's text makes the last row, index 1048575, part of the content. Three more rows would
	// push it out, so the command does nothing.
	run(ada, 'InsertRows');
	expect(document.sheets[0].textAt({ column: 0, row: 1_048_575 })).toBe('x');
});

test('undo takes back one’s own group, and leaves those of others as they have folded them', () => {
	// Index 1 is the second group of the outer level, which is Ben's.
	const fold = outlineState.write({ type: 'row', level: 0, index: 1, state: 'hidden' });
	const groups = () =>
		document.sheets[0].rows.placedGroups.map(({ start, end, group }) => [start, end, group.isFolded]);
	go(ada, 'A1:A2');
	run(ada, 'Group');
	go(ben, 'A4:A5');
	run(ben, 'Group');
	send(ben, fold);
	run(ada, 'Undo');
	expect(groups()).toEqual([[3, 4, true]]);
	run(ben, 'Undo');
	run(ada, 'Redo');
	// Ben's undo took back his folding and not his group, as folding is a step of its own.
	expect(groups()).toEqual([
		[0, 1, false],
		[3, 4, false],
	]);
});

const resize = (view: SheetView, along: 'Column' | 'Row', size: number) => {
	const name = along === 'Column' ? 'ColumnWidth' : 'RowHeight';
	// Sizes are sent in hundredths of a millimetre and kept in twips, so 2540 becomes 2540 × 72 /
	// 127 = 1440. The column or row is counted from 1 here.
	const args = { [name]: { type: 'long', value: size }, [along]: { type: 'long', value: 1 } };
	send(view, vyx.write({ command: `.vyx:${name}`, arguments: args }));
};

test('undo of a width leaves the one that somebody else has chosen since', () => {
	const { columns } = document.sheets[0];
	resize(ada, 'Column', 2540);
	run(ada, 'Undo', 'Redo');
	expect(columns.sizeOf(0)).toBe(1440);
	resize(ben, 'Column', 5080);
	run(ada, 'Undo');
	expect(columns.sizeOf(0)).toBe(2880);
});

const enlarge = (view: SheetView, name: string, points: number) => {
	go(view, name);
	const args = { 'FontHeight.Height': { type: 'float', value: points } };
	send(view, vyx.write({ command: '.vyx:FontHeight', arguments: args }));
};

// Each case gives what Ada does, what Ben does after her, and the height and hidden rows left once
// Ada has undone hers. Giving a hidden row a height also shows it. In the last case the row stays
// at three times its usual height, because Ben's 30 points still need that.
test.each<[string, () => void, () => void, (string | number)[]]>([
	[
		'hidden a row, and given it a height',
		() => {
			go(ada, '1:1');
			run(ada, 'HideRow');
		},
		() => resize(ben, 'Row', 2540),
		[1440, '0:1048575 '],
	],
	[
		'given a row a height, and hidden it among others',
		() => resize(ada, 'Row', 2540),
		() => {
			go(ben, '1:2');
			run(ben, 'HideRow');
		},
		[ROW_HEIGHT, '1:1 1048575 '],
	],
	[
		'made letters of a row larger, which it follows',
		() => enlarge(ada, 'A1', 20),
		() => enlarge(ben, 'B1', 30),
		[3 * ROW_HEIGHT, '0:1048575 '],
	],
])('two people have %s: each takes back only their own', (_, first, second, left) => {
	const { rows } = document.sheets[0];
	const look = () => [rows.sizeOf(0), rows.report.hidden];
	const before = look();
	first();
	second();
	const after = look();
	run(ada, 'Undo');
	expect(look()).toEqual(left);
	run(ben, 'Undo');
	expect(look()).toEqual(before);
	run(ben, 'Redo');
	// The redos come in the same order as the undos, Ben's last step first. The result must still
	// be that of the first time: in the first case Ada's repeated hiding must not hide the row
	// that Ben has shown.
	run(ada, 'Redo');
	expect(look()).toEqual(after);
});
