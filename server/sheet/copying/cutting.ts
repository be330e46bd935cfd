/** Copy, Cut and Paste. Cells that are cut are moved then: formulas that name them go on doing so. */

import { moveComments } from '../../comments/sheetComments';
import type { Edit } from '../../undo/edits';
import { type Address, type CellRange, cellsIn, isWithin, movedBy, onlyCell } from '../cells/addresses';
import { mergedIn, split } from '../cells/mergeCommands';
import { type CellFormat, plainFormat } from '../looks/Formats';
import { dataOf } from '../objects/chartData';
import type { Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';
import { copyCells, pasteCells, pasteForeign, removeAround, usedCells } from '../writing/editing';
import { CopiedCells, type CopiedContent, type CopiedFrom } from './CopiedCells';
import { bordersIn } from './carriedBorders';
import { writeFormats } from './carriedFormats';
import { readRows, writeRows } from './cellRows';
import { followMoved, rewriteFormulas } from './movedCells';
import { pasteInSight } from './pasting';

export function copy(view: SheetView): void {
	take(view, false);
}

export function cut(view: SheetView): void {
	take(view, true);
	removeAround(view, 0, 0);
}

function take(view: SheetView, isCut: boolean): void {
	const letters = view.isWriting ? copyCells(view) : undefined;
	// Without a selection in the cell the last copy stays.
	if (letters === '') return;
	view.copiedObjects = [];
	view.copied = letters ?? new CopiedCells(contentOf(view, isCut));
}

function contentOf(view: SheetView, isCut: boolean): CopiedContent {
	const { sheet, selection, selections } = view;
	const text = copyCells(view);
	if (selections.length > 1) return { sheet, text };
	const looks = { formats: formatsIn(view), merged: mergedIn(view), borders: bordersIn(view) };
	return { sheet, text, ...looks, ...(isCut ? { cut: selection } : { from: placeOf(view) }) };
}

function placeOf({ selection: { first, last }, sheet }: SheetView): CopiedFrom {
	const rows = sheet.rows.unfiltered(first.row, Math.min(last.row, sheet.end.row));
	return { column: first.column, rows: rows.length ? rows : [first.row] };
}

/** Of the selected cells, row by row. */
function formatsIn(view: SheetView): CellFormat[][] {
	const { selection, sheet } = view;
	const rows: CellFormat[][] = [];
	for (const at of usedCells(view, selection)) {
		rows[at.row - selection.first.row] ??= [];
		rows[at.row - selection.first.row].push(sheet.formats.at(at));
	}
	return rows.filter(Boolean);
}

export function paste(view: SheetView): void {
	const { copied, copiedObjects } = view;
	if (copiedObjects.length && !view.isWriting) pasteInSight(view, copiedObjects);
	if (!copied) return;
	// Letters are as the person has written them.
	if (typeof copied === 'string') {
		pasteForeign(view, copied);
		return;
	}
	const { latest } = copied;
	if (!latest.text && !latest.borders?.lines.length) return;
	if (latest.cut && canMove(view, latest.sheet, latest.cut)) move(view, latest, latest.cut);
	else pasteCells(view, latest.text, latest);
}

function canMove(view: SheetView, sheet: Sheet, range: CellRange): boolean {
	if (view.isWriting || !view.document.sheets.includes(sheet)) return false;
	return isEmpty(sheet, range) && !isOverFiltered(view, range);
}

/** Nobody has written there since: then what names these cells means the new ones. */
function isEmpty(sheet: Sheet, range: CellRange): boolean {
	return [...cellsIn(usedIn(sheet, range))].every((at) => !sheet.textAt(at));
}

/** As far as the sheet has any content. */
function usedIn({ end }: Sheet, { first, last }: CellRange): CellRange {
	return { first, last: { column: Math.min(last.column, end.column), row: Math.min(last.row, end.row) } };
}

/** There they can't all be moved by as many rows. */
function isOverFiltered({ sheet, selection: { first } }: SheetView, range: CellRange): boolean {
	const height = range.last.row + 1 - range.first.row;
	return sheet.rows.countUnfiltered(first.row, first.row + height) < height;
}

function move(view: SheetView, copied: CopiedContent, range: CellRange): void {
	const { document, history } = view;
	const { sheet, text } = copied;
	const follow = followMoved(sheet, range, view.selection.first, view.sheet);
	history.together('cells', () => {
		const edit = history.edit('cells');
		rewriteFormulas(document, edit, follow);
		const rows = readRows(text).map((cells) => cells.map((cell) => follow(cell, sheet, view.sheet)));
		leavePlain({ document, history, sheet, part: document.sheets.indexOf(sheet) }, edit, range);
		const to = view.selection.first;
		pasteCells(view, writeRows(rows), copied);
		takeAlong(view, sheet, range, to);
	});
	// From here on they are copied from their new place.
	copy(view);
}

/** The look of the cells has gone with them. */
function leavePlain(
	from: Pick<SheetView, 'document' | 'history' | 'sheet' | 'part'>,
	edit: Edit,
	range: CellRange,
): void {
	const { document, sheet, part } = from;
	split(from, [range]);
	const cells = Array.from(cellsIn(usedIn(sheet, range)), (at) => [at, plainFormat] as const);
	writeFormats(from, edit, cells);
	sheet.borders.clear(edit, range);
	document.noteBorders(edit, part);
}

/** Comments on cells that were moved, tables of these and their charts go along. */
function takeAlong(view: SheetView, sheet: Sheet, range: CellRange, to: Address): void {
	const { document, sheet: sheetNow, part, history } = view;
	const by = { column: to.column - range.first.column, row: to.row - range.first.row };
	const isMoved = ({ first, last }: CellRange) => isWithin(range, first) && isWithin(range, last);
	const edit = history.edit('cells');
	moveComments(document, edit, sheet, (at) =>
		isWithin(range, at) ? { sheet: sheetNow, at: movedBy(onlyCell(at), by).first } : undefined,
	);
	const tables = sheet.tables.all().filter((table) => isMoved(table.range));
	for (const table of tables)
		document.setTable(edit, document.sheets.indexOf(sheet), { ...table, style: undefined });
	for (const table of tables) document.setTable(edit, part, { ...table, range: movedBy(table.range, by) });
	for (const object of sheet.objects.objects) {
		const shown = sheet.objects.rangesOf(object.fields);
		if (!shown.length || !shown.every(isMoved)) continue;
		const now = shown.map((block) => movedBy(block, by));
		// A chart shows cells of its own sheet only: with others, it keeps their numbers.
		const fields =
			sheetNow === sheet
				? { cells: sheet.objects.cellsOf(now) }
				: { cells: undefined, chart: { ...object.fields.chart, ...dataOf(sheetNow, now) } };
		sheet.objects.change(edit, object, fields);
	}
}
