/*
 * Checks how TextImport turns raw lines into cells, once by separators and once by fixed widths,
 * by changing its settings and reading its getters, which work out their result anew each time.
 */
import { expect, test } from 'vitest';
import { columnTypes, TextImport } from './TextImport';

const rowsOf = (text: TextImport) => [...text.cells.values()];
const typeOf = (name: string) => columnTypes.findIndex((type) => type.name === name);

test('lines are split at separators, and columns are read as what they are', () => {
	const text = new TextImport(['Day;No;Price', '24/12/2026;007;"1;5"', '1/2/2026;010;-0,012']);
	text.separators = ';';
	text.firstLine = 1;
	text.setType(0, typeOf('Date (DMY)'));
	expect(rowsOf(text)).toEqual([
		['2026-12-24', '7', '1;5'],
		['2026-02-01', '10', '-0,012'],
	]);
	text.selectColumn({ column: 1, ctrl: false, shift: false });
	// Shift without ctrl clears the selection too, but then fills it from the latest plain click,
	// so columns 1 and 2 are selected.
	text.selectColumn({ column: 2, ctrl: false, shift: true });
	text.setTypeOfSelected(typeOf('Text'));
	expect([rowsOf(text)[0][1], text.selectedType]).toEqual(['007', typeOf('Text')]);
	text.setType(1, typeOf('Hide'));
	expect([rowsOf(text)[0], text.selectedType]).toEqual([['2026-12-24', '1;5'], undefined]);
});

test('fixed widths are split at the marks of the ruler', () => {
	const text = new TextImport(['Tar   10', 'Tea  120']);
	text.isFixed = true;
	// Only 5 stays: 3 is toggled on and off again, 0 and 99 are outside the ruler of 40, and NaN
	// is no integer.
	for (const place of [5, 3, 3, 0, 99, Number.NaN]) text.toggleSplit(place);
	expect(rowsOf(text)).toEqual([
		['Tar', '10'],
		['Tea', '120'],
	]);
	expect(text.grid).toMatchObject({ splits: [5], columns: [{ width: 5 }, { width: 35 }], posCount: 40 });
});
