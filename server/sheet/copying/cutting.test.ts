/** What Cut, Copy and Paste do with cells, for one person and for two. */

import { beforeEach, expect, test } from 'vitest';
import { getBorderStyleVYXCommand } from '../../../src/protocol/borders';
import { key, textInput, vyx } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { VYXModifier } from '../../../src/protocol/modifiers';
import { readTableSettings } from '../../../src/protocol/tableStyles';
import { reportSheetComments } from '../../comments/sheetComments';
import { readReference } from '../formulas/formulas';
import { plainFormat } from '../looks/Formats';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { run, send } from '../sentMessages';

let document: SheetDocument;
let ada: SheetView;

function open(file: string): void {
	document = new SheetDocument('test', file, () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, 'Ada');
}

// A3 holds a formula that names B1, and the sheet Two has nothing but x in A1.
beforeEach(() => open('# One\nTar,1\nTea,2\n=B1*2,3\n# Two\nx\n'));

/** Selects cells by their name, perhaps on another sheet. */
function go(view: SheetView, name: string): void {
	const { sheet, range } = readReference(name)!;
	// Without a sheet in its name, the range is selected on whichever sheet the view shows. textAt
	// and linesAt take such a name for one on the sheet One instead.
	if (sheet) view.show(document.sheets.indexOf(document.sheetNamed(sheet)!));
	view.select(range);
}

const textAt = (name: string) => {
	const { sheet = 'One', range } = readReference(name)!;
	return document.sheetNamed(sheet)!.textAt(range.first);
};

// A copy made while a cell is open is a plain string, which Paste treats as typed letters. With
// German set, 1,5 must end up as 1.5 in C2, and the formula of A3 must arrive in C3 with the same
// reference.
test('letters that were copied out of a cell are read as they stand there', () => {
	ada.language = 'de';
	const copyLetters = (name: string) => {
		go(ada, name);
		// F2 opens the cell and Ctrl+A selects its letters. With nothing selected in the open
		// cell, Copy would leave the previous copy in place.
		for (const code of [VYXKey.F2, VYXKey.A | VYXModifier.CTRL]) {
			send(ada, key.write({ type: 'input', char: 0, key: code }));
		}
		run(ada, 'Copy', 'AcceptFormula');
	};
	go(ada, 'C1');
	send(ada, textInput.write({ id: '0', text: '1,5' }));
	copyLetters('C1');
	go(ada, 'C2');
	run(ada, 'Paste');
	copyLetters('A3');
	go(ada, 'C3');
	run(ada, 'Paste');
	expect([textAt('C2'), textAt('C3')]).toEqual(['1.5', '=B1*2']);
});

/** Which of a cell's four edges have a line. */
function linesAt(name: string): string {
	const { sheet = 'One', range } = readReference(name)!;
	// An edge also counts when its line was drawn for the neighbouring cell, so a cell can have
	// lines here that were never its own.
	const { places } = document.sheetNamed(sheet)!.borders.describe(range);
	return ['left', 'top', 'right', 'bottom'].filter((place) => places.has(place as 'left')).join(' ');
}

const ALL = 'left top right bottom';

function draw(name: string, ...lines: Parameters<typeof getBorderStyleVYXCommand>): void {
	go(ada, name);
	send(ada, vyx.write({ command: getBorderStyleVYXCommand(...lines) }));
}
const drawGrid = (name: string) => draw(name, 1, 1, 1, 1, 1, 1);

function take(command: 'Cut' | 'Copy', from: string, to: string): void {
	go(ada, from);
	run(ada, command);
	go(ada, to);
	run(ada, 'Paste');
}

// Cut and Paste are a step each, hence two undos and two redos. Whole files are compared, and the
// last check reads the file into a new document, so the moved borders have to survive being stored
// too.
test.each(['', 'Two.'])('a table takes its borders along to %sD5, and undo and redo do too', (sheet) => {
	drawGrid('A1:B2');
	const before = document.write();
	take('Cut', 'A1:B2', `${sheet}D5`);
	const moved = document.write();
	expect(['A1', 'B2', `${sheet}D5`, `${sheet}E6`].map(linesAt)).toEqual(['', '', ALL, ALL]);
	run(ada, 'Undo', 'Undo');
	expect(document.write()).toBe(before);
	run(ada, 'Redo', 'Redo');
	expect(document.write()).toBe(moved);
	expect(new SheetDocument('again', moved, () => 1).write()).toBe(moved);
});

test('cells that leave a table or come into it leave the others their borders', () => {
	drawGrid('A1:B3');
	take('Cut', 'A2:B2', 'D5');
	// A2 loses its left and right lines. Those above and below it are also edges of A1 and A3, so
	// they stay.
	expect(['A1', 'A2', 'A3', 'D5', 'E5'].map(linesAt)).toEqual([ALL, 'top bottom', ALL, ALL, ALL]);
});

test('copies have the borders of their own cells alone, wherever they are repeated', () => {
	drawGrid('A1:B1');
	// One copied row fills four selected ones, so each repetition has to bring its full set of
	// lines.
	take('Copy', 'A1:B1', 'D1:E4');
	expect(['D1', 'E3', 'D4'].map(linesAt)).toEqual([ALL, ALL, ALL]);
	// This one only stands beside a frame.
	take('Copy', 'C1', 'G7');
	// C1 has its left line from B1 and its right one from the copy at D1. Neither belongs to C1,
	// so G7 gets none.
	expect([linesAt('C1'), linesAt('G7')]).toEqual(['left right', '']);
	// Row 2 is filtered out.
	const { rows } = document.sheets[0];
	draw('A3:B3', 0, 0, 1, 0, 0, 0);
	rows.setFiltered(new Set([rows.idAt(1)]));
	// The rows on either side of the filtered one are taken apart, and the lower part moves up by
	// one: A3 lands in Two.A2, and the line below it becomes the top of Two.A3.
	take('Copy', 'A1:B3', 'Two.A1');
	expect(['Two.A1', 'Two.A2', 'Two.A3'].map(linesAt)).toEqual([ALL, 'top bottom', 'top']);
});

// The cut cells must be found again after the row was put in: B2:C2 is B3:C3 by the time of Paste.
// They are still empty then, so Paste moves them with their look, note, borders and table instead
// of copying them.
test('one step moves all that a cell has to another sheet, while somebody else puts a row in above it', () => {
	const ben = document.join({ send() {}, sendBinary() {} }, 'Ben');
	const [one, two] = document.sheets;
	go(ada, 'B2:C2');
	run(ada, 'ToggleMergeCells', 'Bold');
	send(
		ada,
		vyx.write({ command: '.vyx:InsertAnnotation', arguments: { Text: { type: 'string', value: 'Note' } } }),
	);
	draw('B2:C2', 1, 1, 1, 1, 0, 0);
	const style = document.tableStyles.find('TableStyleMedium2');
	document.setTable({}, 0, { range: ada.selection, settings: readTableSettings({}), style });
	// Taken after all of the setup, so the undos below have to lead back to exactly this state and
	// no further.
	const before = document.write();
	run(ada, 'Cut');
	go(ben, 'A1');
	run(ben, 'InsertRows');
	go(ada, 'Two.C3');
	run(ada, 'Paste');
	// B3:C3 with places counted from 0, which is where the cut cells are since the new row pushed
	// them down.
	const left = { first: { column: 1, row: 2 }, last: { column: 2, row: 2 } };
	const note = () => reportSheetComments(document).map(({ tab, cellRange }) => [tab, cellRange]);
	expect([one.merged.all, one.formats.at(left.first), linesAt('B3:C3')]).toEqual([[], plainFormat, '']);
	expect([
		two.merged.all.length,
		two.formats.at({ column: 2, row: 2 }).marks > 0,
		linesAt('Two.C3:D3'),
	]).toEqual([1, true, ALL]);
	expect([one, two].map(({ tables }) => tables.all().length)).toEqual([0, 1]);
	// The note went from the first tab to the second, and from B2 to C3, which is column 2 and row
	// 2 counted from 0.
	expect(note()).toEqual([[1, '2, 2, 2, 2']]);
	// Each view takes back its own steps: Paste and Cut first, although the other view's row came
	// between them, then that row.
	run(ada, 'Undo', 'Undo');
	run(ben, 'Undo');
	expect(document.write()).toBe(before);
	expect(note()).toEqual([[0, '1, 1, 1, 1']]);
});
