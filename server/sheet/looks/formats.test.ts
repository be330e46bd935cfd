/*
 * Runs spreadsheet commands on a small document and checks what its cells show, how high its rows
 * are and which states the view reports. Before each test the same table is read anew, so that no
 * test sees the changes of another. A command goes the way of a client's message: it is written as
 * a line, given to its handler in the message list with the view, and works on what is selected
 * there. Its result is then read from the document or the view, often once more after an undo.
 */
import { beforeEach, expect, test } from 'vitest';
import { getTextSelection, textSelectionContent, vyx } from '../../../src/protocol/input';
import { readName } from '../cells/addresses';
import { readTable } from '../copying/cellHtml';
import { sheetMessages } from '../messages';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';

/**
 * The rows of the table begin at A1, so the headings are in row 1, the numbers in B2 to B4, and B5
 * shows their sum, 1223.5.
 */
const FILE = '# One\nGoods,Barrels\nTar,1200\nTea,3\nCoal,20.5\nAll,=SUM(B2:B4)\n';
let document: SheetDocument;
let view: SheetView;

beforeEach(() => {
	let number = 0;
	document = new SheetDocument('test', FILE, () => ++number);
	view = document.join({ send() {}, sendBinary() {} }, undefined);
});

function run(name: string, args?: Record<string, { type: string; value: unknown }>): void {
	const line = vyx.write({ command: `.vyx:${name}`, arguments: args });
	// Of several handlers for one word the last is taken: the commands of sheets stand at the end
	// of the list.
	sheetMessages.findLast(({ word }) => word === 'vyx')!.handle(view, line, new Uint8Array());
}

const select = (first: string, last = first) =>
	view.select({ first: readName(first)!, last: readName(last)! });
const texts = (...names: string[]) => names.map((name) => document.sheets[0].writtenAt(readName(name)!));
const stateOf = (name: string) => (view.states as Record<string, unknown>)[`.vyx:${name}`];

// Percents are a hundred times the number, so 3 gives 300%. Dates count days from 30 December
// 1899: 3 is 2 January 1900, and the half day in 20.5 doesn't show.
test.each([
	['NumberFormatCurrency', ['$1,200.00', '$3.00', '$20.50']],
	['NumberFormatPercent', ['120000%', '300%', '2050%']],
	['NumberFormatThousands', ['1,200.00', '3.00', '20.50']],
	['NumberFormatIncDecimals', ['1200.0', '3.0', '20.5']],
	['NumberFormatDate', ['4/14/1903', '1/2/1900', '1/19/1900']],
])('%s writes numbers in its way, until it is undone', (command, written) => {
	select('B2', 'B4');
	run(command);
	expect(texts('B2', 'B3', 'B4')).toEqual(written);
	// Only the look has changed: the file still says 1200, not $1,200.00.
	expect(document.writePlain()).toBe(FILE);
	run('Undo');
	expect(texts('B2', 'B3', 'B4')).toEqual(['1200', '3', '20.5']);
});

test('people copy what they see, and other sheets get the numbers themselves', () => {
	const copied: string[] = [];
	// What was sent before this isn't collected, and the answer to the copying is the last line.
	view.client.send = (line) => copied.push(line);
	select('B4');
	run('NumberFormatCurrency');
	const line = getTextSelection.write({ mimetype: 'text/plain,text/html' });
	sheetMessages.findLast(({ word }) => word === 'gettextselection')!.handle(view, line, new Uint8Array());
	const content = textSelectionContent.read(copied.at(-1)!) as Record<string, string>;
	// The table in the HTML is read back as the number 20.5, though the text that it shows is
	// $20.50.
	expect([content['text/plain'], readTable(content['text/html'])?.text]).toEqual(['$20.50', '20.5']);
	expect(content['text/html']).toContain('>$20.50<');
});

test('what is rounded to nothing has no sign', () => {
	// With two decimals -0.001 would be -0.00, and the sign has to go.
	document.writeCells(view.history.edit('cell'), 0, [[readName('B3')!, '-0.001']]);
	select('B3');
	run('NumberFormatCurrency');
	expect(texts('B3')).toEqual(['$0.00']);
});

test('a price stays in the currency of who has said that it is one, and dates stay dates', () => {
	select('B2');
	run('NumberFormatCurrency');
	select('B3', 'B4');
	// The language changes between the two formats: B2 was made a price before it and stays in
	// dollars, B4 becomes one after it and is in euros.
	view.language = 'de';
	document.writeCells(view.history.edit('cell'), 0, [[readName('B3')!, '2026-03-01']]);
	run('NumberFormatCurrency');
	expect(texts('B3', 'B4')).toEqual(['3/1/2026', '€20.50']);
	// The currencies must be in what the document writes, or a copy that is read from it would
	// show B4 in dollars.
	const copy = new SheetDocument('copy', document.write(), () => 1);
	const prices = ['B2', 'B4'].map((name) => copy.sheets[0].writtenAt(readName(name)!));
	expect(prices).toEqual(['$1,200.00', '€20.50']);
});

test('a switch follows the cell at the cursor, and covers all that is selected', () => {
	select('A2', 'B3');
	run('Bold');
	run('BackgroundColor', { 'BackgroundColor.Color': { type: 'long', value: 0xffe0b2 } });
	select('B3');
	expect([stateOf('Bold'), stateOf('BackgroundColor')]).toEqual(['true', String(0xffe0b2)]);
	select('B4');
	// Without a colour of its own a cell reports -1.
	expect([stateOf('Bold'), stateOf('BackgroundColor')]).toEqual(['false', '-1']);
	select('A1');
	// Headings are bold from the start, so the first switch there turns it off.
	run('Bold');
	expect(stateOf('Bold')).toBe('false');
});

test('rows follow their largest letters and their wrapped texts, but for those of a chosen height', () => {
	const { rows } = document.sheets[0];
	// Rows count from 0 here: these are the rows of A2 and A3.
	const heights = () => [1, 2].map((row) => rows.sizeOf(row));
	select('A3');
	run('RowHeight', { RowHeight: { type: 'unsigned short', value: 1000 } });
	const [plain, chosen] = heights();
	select('A2', 'A3');
	run('FontHeight', { 'FontHeight.Height': { type: 'float', value: 20 } });
	// Letters have 10 points unless told otherwise, so 20 points double the row of A2. The row of
	// A3 keeps the height that was chosen for it.
	expect(heights()).toEqual([2 * plain, chosen]);
	run('Undo');
	expect(heights()).toEqual([plain, chosen]);

	run('WrapText');
	document.writeCells(view.history.edit('cell'), 0, [[readName('A2')!, 'Tar that comes from very far away']]);
	expect(heights()).toEqual([3 * plain, chosen]);
	// A wider column needs fewer lines.
	run('ColumnWidth', { ColumnWidth: { type: 'unsigned short', value: 9000 } });
	expect(heights()).toEqual([plain, chosen]);
	run('Undo');
	expect(heights()).toEqual([3 * plain, chosen]);
	document.writeCells(view.history.edit('cell'), 0, [[readName('A2')!, 'Tar']]);
	expect(heights()).toEqual([plain, chosen]);
	run('Undo');
	run('Undo');
	expect(heights()).toEqual([plain, chosen]);
});

// From a single cell the whole table is sorted by its column: by B the order is 3, 20.5, 1200.
// From A3:A4 only these two rows change places, and Tar stays above them.
test.each([
	['SortAscending', 'B3', ['Goods', 'Tea', 'Coal', 'Tar', 'All']],
	['SortDescending', 'A2', ['Goods', 'Tea', 'Tar', 'Coal', 'All']],
	['SortAscending', 'A3:A4', ['Goods', 'Tar', 'Coal', 'Tea', 'All']],
])('%s at %s keeps rows together, and headings and sums in their place', (command, cells, order) => {
	const [first, last] = cells.split(':');
	select(first, last);
	run(command);
	const column = ['A1', 'A2', 'A3', 'A4', 'A5'];
	expect(texts(...column)).toEqual(order);
	// Tea must have brought its 3 along to wherever it is now.
	const tea = `B${order.indexOf('Tea') + 1}`;
	expect(texts(tea, 'B5')).toEqual(['3', '1223.5']);
	run('Undo');
	expect(texts(...column)).toEqual(['Goods', 'Tar', 'Tea', 'Coal', 'All']);
});

// Three numbers have no heading, so the first is sorted too. As a text 1:30 PM would come before
// 9:00 AM.
test.each([
	[
		['5', '3', '4'],
		['3', '4', '5'],
	],
	[
		['Day', '2027-02-01', '2026-12-30'],
		['Day', '12/30/2026', '2/1/2027'],
	],
	[
		['Begin', '1:30 PM', '9:00 AM'],
		['Begin', '9:00 AM', '1:30 PM'],
	],
])('of %j in the first rows, only a heading stays; days and times follow each other', (column, sorted) => {
	const cells = ['D1', 'D2', 'D3'];
	const written = cells.map((cell, i) => [readName(cell)!, column[i]] as const);
	document.writeCells(view.history.edit('cells'), 0, written);
	select('D1', 'D3');
	run('SortAscending');
	expect(texts(...cells)).toEqual(sorted);
});

test('a row that is sorted goes on with the same cells beside the table, and with its own', () => {
	const formulas = [2, 3, 4].map((row) => [readName(`C${row}`)!, `=B${row}*F1`] as const);
	document.writeCells(view.history.edit('cells'), 0, [...formulas, [readName('F1')!, '2']]);
	select('A2');
	run('SortDescending');
	// Tea, Tar and Coal are now in rows 2 to 4: 3 × 2, 1200 × 2 and 20.5 × 2. Each formula takes
	// the number of its new row, and all still name F1.
	expect(texts('C2', 'C3', 'C4')).toEqual(['6', '2400', '41']);
});

test('a table isn’t sorted while somebody else writes in it', () => {
	const ben = document.join({ send() {}, sendBinary() {} }, undefined);
	ben.select({ first: readName('A4')!, last: readName('A4')! });
	ben.writing.start();
	select('A2');
	run('SortDescending');
	// Nothing has moved, and only the one who wanted to sort gets a dialog.
	expect([texts('A2', 'A3', 'A4'), view.dialogs.size - ben.dialogs.size]).toEqual([
		['Tar', 'Tea', 'Coal'],
		1,
	]);
});

test('formats stay with their cells when rows are put in before them', () => {
	select('A3', 'B3');
	run('Italic');
	select('A1');
	run('InsertRowsBefore');
	const isOn = (cell: string, command: string) => {
		select(cell);
		return stateOf(command);
	};
	// Everything is one row further down: the italics of row 3 are in row 4, the bold headings in
	// row 2, and the new first row has neither.
	expect([isOn('A4', 'Italic'), isOn('A3', 'Italic'), isOn('A2', 'Bold'), isOn('A1', 'Bold')]).toEqual([
		'true',
		'false',
		'true',
		'false',
	]);
});
