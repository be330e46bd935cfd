/**
 * The drag of the handle at the corner of the selected cells: the cells beyond are filled in by what stands in
 * those. Rows of numbers, dates and names go on, formulas follow to their new place, and all else is repeated.
 */

import { type Address, type CellRange, cellsIn, isSame } from '../cells/addresses';
import { refuseMerged } from '../cells/mergeCommands';
import { writeFormats } from '../copying/carriedFormats';
import { isFormula, movedFormula } from '../formulas/formulas';
import { written } from '../formulas/languages';
import type { Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';
import { seriesOf } from './series';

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
	const fillingOf = fillingsFrom(sheet, source, target);
	// Rows that are filtered out keep what they have.
	const filled = [...cellsIn(target)]
		.filter(({ row }) => !sheet.rows.isFiltered(row))
		.map((at) => ({ at, ...fillingOf(at) }));
	const formats = filled.map(({ at, from }) => [at, sheet.formats.at(from)] as const);
	view.history.close();
	const edit = view.history.edit('cells');
	view.document.writeCells(
		edit,
		view.part,
		filled.map(({ at, text }) => [at, text]),
	);
	writeFormats(view, edit, formats);
	view.history.close();
	const first = isBefore(target.first, source.first) ? target.first : source.first;
	view.select({ first, last: isBefore(source.last, target.last) ? target.last : source.last });
}

/** What the cell furthest from the selection would say. */
export function previewOfFill({ selection: source, sheet }: SheetView, target: CellRange): string {
	const isFirst = isBefore(target.first, source.first);
	const { column, row } = isFirst ? target.first : target.last;
	const shown = sheet.rows.unfiltered(target.first.row, target.last.row).at(isFirst ? 0 : -1);
	const { text } = fillingsFrom(sheet, source, target)({ column, row: shown ?? row });
	return written(text, sheet.language);
}

/** What a row or column of the selection is gone on with. */
interface Line {
	cells: readonly Address[];
	series?: ReturnType<typeof seriesOf>;
}

/** Tells what a cell gets that is shown, and which one is repeated there. There may be thousands: all is read once. */
function fillingsFrom(
	sheet: Sheet,
	{ first, last }: CellRange,
	target: CellRange,
): (at: Address) => { from: Address; text: string } {
	const { rows } = sheet;
	const isSideways = target.first.row >= first.row && target.last.row <= last.row;
	const top = Math.min(first.row, target.first.row);
	const shownRows = rows.unfiltered(top, Math.max(last.row, target.last.row));
	const places = new Map(shownRows.map((row, place) => [row, place]));
	const start = rows.countUnfiltered(top, first.row);
	const lines = new Map<number, Line>();

	const readLine = (number: number): Line => {
		const line = isSideways ? { row: number } : { column: number };
		const all = [...cellsIn({ first: { ...first, ...line }, last: { ...last, ...line } })];
		const shown = all.filter(({ row }) => !rows.isFiltered(row));
		const cells = shown.length ? shown : [first];
		const texts = cells.map((cell) => sheet.textAt(cell));
		const read = { cells, series: seriesOf(texts, sheet.language) };
		lines.set(number, read);
		return read;
	};

	return (at) => {
		const number = isSideways ? at.row : at.column;
		const { cells, series } = lines.get(number) ?? readLine(number);
		const place = isSideways ? at.column - first.column : (places.get(at.row) ?? start) - start;
		const from = cells[((place % cells.length) + cells.length) % cells.length];
		const text = sheet.textAt(from);
		if (isFormula(text))
			return { from, text: movedFormula(text, at.column - from.column, at.row - from.row) };
		return { from, text: series?.(place) ?? text };
	};
}

function isBefore(a: Address, b: Address): boolean {
	return !isSame(a, b) && a.column <= b.column && a.row <= b.row;
}
