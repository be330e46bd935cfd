/**
 * The drag of the handle at the corner of the selected cells: the cells beyond are filled in by what stands in
 * those. Rows of numbers go on, formulas follow to their new place, and all else is repeated.
 */

import { type Address, type CellRange, cellsIn, isSame } from './addresses';
import { writeFormats } from './carriedFormats';
import { isFormula, movedFormula } from './formulas';
import { written } from './languages';
import { refuseMerged } from './mergeCommands';
import type { Sheet } from './Sheet';
import type { SheetView } from './SheetView';

/** The cells that such a drag to `cell` would fill: on one side of the selection, the one that it goes further to. */
export function cellsToFill({ first, last }: CellRange, { column, row }: Address): CellRange | undefined {
	const columns = Math.max(0, column - last.column, first.column - column);
	const rows = Math.max(0, row - last.row, first.row - row);
	if (!columns && !rows) return undefined;
	if (columns > rows) {
		return column > last.column
			? { first: { column: last.column + 1, row: first.row }, last: { column, row: last.row } }
			: { first: { column, row: first.row }, last: { column: first.column - 1, row: last.row } };
	}
	return row > last.row
		? { first: { column: first.column, row: last.row + 1 }, last: { column: last.column, row } }
		: { first: { column: first.column, row }, last: { column: last.column, row: first.row - 1 } };
}

/** One edit; the old cells and the new ones are selected then. */
export function fillCells(view: SheetView, target: CellRange): void {
	const { selection: source, sheet } = view;
	if (refuseMerged(view, source) || refuseMerged(view, target)) return;
	// Rows that are filtered out keep what they have.
	const filled = [...cellsIn(target)].filter(({ row }) => !sheet.rows.isFiltered(row));
	const texts = filled.map((at) => [at, textFor(sheet, source, at)] as const);
	view.history.close();
	const formats = filled.map((at) => [at, sheet.formats.at(sourceOf(sheet, source, at).from)] as const);
	const edit = view.history.edit('cells');
	view.document.writeCells(edit, view.part, texts);
	writeFormats(view, edit, formats);
	view.history.close();
	const first = isBefore(target.first, source.first) ? target.first : source.first;
	view.select({ first, last: isBefore(source.last, target.last) ? target.last : source.last });
}

/** What the cell furthest from the selection would say. */
export function previewOfFill({ selection: source, sheet }: SheetView, target: CellRange): string {
	const text = textFor(sheet, source, isBefore(target.first, source.first) ? target.first : target.last);
	return written(text, sheet.language);
}

/** The cells that are gone on with, those of the selection in the same row or column, and which of them is repeated. */
function sourceOf(
	{ rows }: Sheet,
	{ first, last }: CellRange,
	at: Address,
): { cells: Address[]; place: number; from: Address } {
	const isRow = at.row >= first.row && at.row <= last.row;
	const line = isRow
		? { first: { column: first.column, row: at.row }, last: { column: last.column, row: at.row } }
		: { first: { column: at.column, row: first.row }, last: { column: at.column, row: last.row } };
	const shown = [...cellsIn(line)].filter(({ row }) => !rows.isFiltered(row));
	const cells = shown.length ? shown : [first];
	const down =
		at.row < first.row ? -rows.countUnfiltered(at.row, first.row) : rows.countUnfiltered(first.row, at.row);
	const place = isRow ? at.column - first.column : down;
	return { cells, place, from: cells[((place % cells.length) + cells.length) % cells.length] };
}

function textFor(sheet: Sheet, source: CellRange, at: Address): string {
	const { cells, place, from } = sourceOf(sheet, source, at);
	const text = sheet.textAt(from);
	if (isFormula(text)) return movedFormula(text, at.column - from.column, at.row - from.row);

	const numbers = cells.map((cell) => Number(sheet.textAt(cell) || Number.NaN));
	const step = numbers[1] - numbers[0];
	const isSeries = numbers.every((number, i) => Math.abs(number - numbers[0] - i * step) < 1e-9);
	return numbers.length > 1 && isSeries ? String(Number((numbers[0] + place * step).toFixed(9))) : text;
}

function isBefore(a: Address, b: Address): boolean {
	return !isSame(a, b) && a.column <= b.column && a.row <= b.row;
}
