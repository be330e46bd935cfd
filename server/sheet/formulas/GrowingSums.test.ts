/*
 * Drives one document through two views and checks which ranges in totals grow when amounts are
 * written into inserted rows or columns. Each test starts from a fresh document; `write` selects a
 * cell, sends the text and ends with RETURN, and `textAt` reads the formula back. Calling `open`
 * again replaces the document and both views, so nothing but the file's text carries over.
 */
import { beforeEach, expect, test } from 'vitest';
import { key, textInput } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { run, send } from '../sentMessages';
import { readReference } from './formulas';

const FILE = '# Costs\nTea,1\nTar,2\nRum,3\nAll,=SUM(B1:B3)\n';
let document: SheetDocument;
let ada: SheetView;
let ben: SheetView;

function open(file: string): void {
	document = new SheetDocument('test', file, () => 1);
	[ada, ben] = ['Ada', 'Ben'].map((name) => document.join({ send() {}, sendBinary() {} }, name));
}

beforeEach(() => open(FILE));

const go = (view: SheetView, name: string) => view.select(readReference(name)!.range);
const textAt = (name: string) => document.sheets[0].textAt(readReference(name)!.range.first);
function write(view: SheetView, name: string, text: string): void {
	go(view, name);
	send(view, textInput.write({ id: '0', text }));
	send(view, key.write({ type: 'input', char: 0, key: VYXKey.RETURN }));
}

test('a total counts the amount in a row that was put in right above it, until that is taken back', () => {
	go(ada, 'A4');
	run(ada, 'InsertRows');
	const before = document.write();
	write(ben, 'A4', 'Ink');
	expect(textAt('B5')).toBe('=SUM(B1:B3)');
	write(ben, 'B4', '4');
	expect([textAt('B5'), document.sheets[0].shownAt({ column: 1, row: 4 })]).toEqual(['=SUM(B1:B4)', '10']);
	// The grown range belongs to the same edit as the amount, so one step takes back both.
	run(ben, 'Undo');
	expect(textAt('B5')).toBe('=SUM(B1:B3)');
	run(ben, 'Redo');
	expect(textAt('B5')).toBe('=SUM(B1:B4)');
	run(ben, 'Undo', 'Undo');
	expect(document.write()).toBe(before);
	run(ada, 'Undo');
	expect(document.write()).toBe(FILE);
});

test('several new rows count as far as there are amounts, also when it was opened again between', () => {
	go(ada, 'A4:A5');
	run(ada, 'InsertRows');
	open(document.write());
	// B4 stays empty, yet the range reaches B5, the last new row with a number.
	write(ada, 'B5', '=B1*2');
	expect(textAt('B6')).toBe('=SUM(B1:B5)');
	go(ada, 'B6');
	run(ada, 'InsertRows');
	go(ada, 'B1');
	run(ada, 'Copy');
	go(ada, 'B6');
	run(ada, 'Paste');
	expect(textAt('B7')).toBe('=SUM(B1:B6)');
});

test('totals at the right count a new column, and that of the whole table counts new rows too', () => {
	open('# Costs\n,May,June,Total\nTea,1,2,=SUM(B2:C2)\nTar,3,4,=SUM(B3:C3)\nAll,=SUM(B2:B3),,=SUM(B2:C3)\n');
	const totals = () => ['E2', 'E3', 'E5'].map(textAt);
	go(ada, 'D1');
	run(ada, 'InsertColumns');
	go(ada, 'A4');
	run(ada, 'InsertRows');
	const before = document.write();
	open(before);
	expect(document.write()).toBe(before);
	write(ada, 'D1', 'July');
	// E5 grows both ways from this one amount: first down to C4, then across to D4.
	write(ben, 'D4', '7');
	write(ben, 'D2', '5');
	expect(totals()).toEqual(['=SUM(B2:D2)', '=SUM(B3:C3)', '=SUM(B2:D4)']);
	run(ben, 'Undo', 'Undo');
	expect(totals()).toEqual(['=SUM(B2:C2)', '=SUM(B3:C3)', '=SUM(B2:C3)']);
});

test('files from before there were totals at the right are read', () => {
	// Counted from zero, column 1 and row 3 are B4, with one new row above it.
	open('# Costs\n#{"sums":[[1,3,1]]}\nTea,1\nTar,2\n,\nAll,=SUM(B1:B2)\n');
	write(ada, 'B3', '4');
	expect(textAt('B4')).toBe('=SUM(B1:B3)');
});

// In order: B4 is already named, a single cell is no range, the range ends before B3, a text is no
// amount, B4 would depend on itself, and C4 lies beside the summed column.
test.each([
	['=SUM(B1:B3)+B4', 'B4', '4'],
	['=B3', 'B4', '4'],
	['=SUM(B1:B2)', 'B4', '4'],
	['=SUM(B1:B3)', 'B4', 'none'],
	['=SUM(B1:B3)', 'B4', '=B5/10'],
	['=SUM(B1:B3)', 'C4', '4'],
])('%s stays as it is when %s says %s', (total, name, text) => {
	go(ada, 'A4');
	run(ada, 'InsertRows');
	write(ada, 'B5', total);
	write(ada, name, text);
	expect(textAt('B5')).toBe(total);
});

test('a row that was there from the start is left out on purpose', () => {
	open('# Costs\nTea,1\nTar,2\n,\nAll,=SUM(B1:B2)\n');
	// Row 3 is just as empty as in the older file above, but no stored entry marks it as new.
	write(ada, 'B3', '4');
	expect(textAt('B4')).toBe('=SUM(B1:B2)');
});
