/** Puts rows in the order of the column with the cursor. A row stays together as far as the cells beside it are filled. */

import { readNumber } from '../../../src/vector/sheets/numbers';
import { type Address, type CellRange, cellsIn } from '../cells/addresses';
import { isOthers, refuseMerged } from '../cells/mergeCommands';
import { writeFormats } from '../copying/carriedFormats';
import { timeOf } from '../formulas/days';
import { formulaInRow, isFormula, referencesIn } from '../formulas/formulas';
import type { CellFormat } from '../looks/Formats';
import type { Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';

export const sortCommands: [name: string, run: (view: SheetView) => boolean][] = [
	['.vyx:SortAscending', (view) => sortRows(view, 1)],
	['.vyx:SortDescending', (view) => sortRows(view, -1)],
];

function sortRows(view: SheetView, way: 1 | -1): boolean {
	view.writing.stop();
	const { document, sheet, cursor } = view;
	const { first, last } = rowsToSort(view);
	// Whoever writes there would go on in another row.
	if (refuseMerged(view, { first, last }) || isOthers(view, { first, last })) return false;
	const rows = sheet.rows.unfiltered(first.row, last.row);
	if (rows.length < 2) return false;
	const keys = new Map(rows.map((row) => [row, sheet.shownAt({ column: cursor.column, row })]));
	const sorted = rows.toSorted((a, b) => compare(keys.get(a)!, keys.get(b)!, way));
	if (sorted.every((row, index) => row === rows[index])) return true;
	/** Those that name other rows. The rest follow from where their own one shows. */
	const formulas: [Address, string][] = [];
	const formats: [Address, CellFormat][] = [];
	for (const [index, from] of sorted.entries()) {
		const row = rows[index];
		for (let { column } = first; column <= last.column; column++) {
			const text = sheet.textAt({ column, row: from });
			if (isFormula(text) && !isOfRow(text, from, first.column, last.column)) {
				formulas.push([{ column, row }, formulaInRow(text, row - from, first.column, last.column)]);
			}
			formats.push([{ column, row }, sheet.formats.at({ column, row: from })]);
		}
	}
	view.history.together('sort', () => {
		const edit = view.history.edit('sort');
		document.sort(edit, view.part, { first, last }, sorted);
		document.writeCells(edit, view.part, formulas);
		writeFormats(view, edit, formats);
	});
	return true;
}

/** It names cells of its own row, and such that stay where they are: what it reads elsewhere follows from that. */
function isOfRow(formula: string, row: number, first: number, last: number): boolean {
	return referencesIn(formula).every(({ sheet, range, from, to }) => {
		if (sheet !== undefined || !/(^|[a-z])\d/i.test(formula.slice(from, to))) return true;
		const isInTable = range.first.column >= first && range.last.column <= last;
		return isInTable && range.first.row === row && range.last.row === row;
	});
}

/** Made once: `localeCompare` takes several times as long over many rows. */
const textOrder = new Intl.Collator(undefined, { numeric: true });

/** Numbers come before texts, whichever way; empty cells come last. */
export function compare(a: string, b: string, way: 1 | -1): number {
	if (!a || !b) return Number(!a) - Number(!b);
	const [first, second] = [readNumber(a), readNumber(b)];
	if (Number.isNaN(first) || Number.isNaN(second)) {
		const kinds = Number(Number.isNaN(first)) - Number(Number.isNaN(second));
		// "1:30 PM" comes after "9:00 AM".
		const times = (timeOf(a) ?? Number.NaN) - (timeOf(b) ?? Number.NaN);
		return way * (kinds || times || textOrder.compare(a, b));
	}
	return way * (first - second);
}

/** The selected ones, or the block of filled cells around the cursor. Its headings and sums stay where they are. */
function rowsToSort({ sheet, cursor, selection }: SheetView): CellRange {
	const block = blockAround(sheet, cursor);
	const isSingle = sheet.merged.isOneCell(selection);
	const first = { ...block.first, row: Math.max(block.first.row, isSingle ? 0 : selection.first.row) };
	const last = {
		...block.last,
		row: isSingle ? block.last.row : Math.min(sheet.end.row, selection.last.row),
	};
	if (isSingle) first.row = belowTitle(sheet, { first, last }, cursor.row);
	if (isHeading(sheet, { first, last })) first.row++;
	while (last.row > first.row && hasSums(sheet, { first, last })) last.row--;
	return { first, last };
}

/** The filled cells around one, without their title. */
export function tableAround(sheet: Sheet, at: Address): CellRange {
	const { first, last } = blockAround(sheet, at);
	return { first: { ...first, row: belowTitle(sheet, { first, last }, last.row) }, last };
}

function blockAround(sheet: Sheet, { column, row }: Address): CellRange {
	const first = { column, row };
	const last = { column, row };
	const isFilled = (range: CellRange) => [...cellsIn(range)].some((at) => sheet.textAt(at) !== '');
	const grow = (corner: Address, axis: keyof Address, step: 1 | -1) => {
		const next = corner[axis] + step;
		if (next < 0 || next > sheet.end[axis]) return false;
		const isThere = isFilled({ first: { ...first, [axis]: next }, last: { ...last, [axis]: next } });
		if (isThere) corner[axis] = next;
		return isThere;
	};
	for (let grows = true; grows; ) {
		grows = false;
		for (const axis of ['column', 'row'] as const) {
			while (grow(first, axis, -1)) grows = true;
			while (grow(last, axis, 1)) grows = true;
		}
	}
	return { first, last };
}

/** The title of a table often goes across all of it. Gives the row behind that, and at most `end`. */
function belowTitle({ merged }: Sheet, { first, last }: CellRange, end: number): number {
	const isAcross = (row: number) => merged.cellsAt({ ...first, row }).last.column >= last.column;
	let { row } = first;
	while (first.column < last.column && row < end && isAcross(row)) row++;
	return row;
}

/** Only texts, over a row with numbers; and the first row of a sheet, unless it has only numbers. */
function isHeading(sheet: Sheet, { first, last }: CellRange): boolean {
	const areNumbers = (row: number) =>
		Array.from(cellsIn({ first: { ...first, row }, last: { ...last, row } }), (at) => sheet.isNumberAt(at));
	const ofFirst = areNumbers(first.row);
	if (first.row === 0) return ofFirst.includes(false);
	return !ofFirst.includes(true) && areNumbers(first.row + 1).includes(true);
}

/** The last row is made of those above it. */
export function hasSums(sheet: Sheet, { first, last }: CellRange): boolean {
	const cells = [...cellsIn({ first: { ...first, row: last.row }, last })];
	return cells.some((at) =>
		referencesIn(sheet.textAt(at)).some(
			({ sheet: other, range }) => !other && range.first.row < range.last.row && range.last.row < last.row,
		),
	);
}
