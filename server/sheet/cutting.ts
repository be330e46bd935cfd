/** Cells that are cut and pasted are moved: formulas that name them go on doing so. */

import { moveComments } from '../comments/sheetComments';
import { type Address, type CellRange, cellsIn, countOfCells, isWithin } from './addresses';
import { readRows, writeRows } from './cellRows';
import { dataOf } from './chartData';
import { type CopiedFrom, copyCells, pasteCells, pasteForeign, removeAround, usedCells } from './editing';
import type { CellFormat } from './Formats';
import { isFormula } from './formulas';
import { KeptCells } from './KeptCells';
import { KeptFormula } from './KeptFormula';
import { mergedIn, split } from './mergeCommands';
import { followMoved, rewriteFormulas } from './movedCells';
import { pasteInSight } from './pasting';
import type { Sheet } from './Sheet';
import type { SheetView } from './SheetView';

/** What the next Paste moves. */
export interface CutCells {
	sheet: Sheet;
	range: CellRange;
}

export function copy(view: SheetView): void {
	const isOneBlock = view.selections.length === 1;
	view.copied = copyCells(view);
	view.copiedOn = !view.isWriting ? view.sheet : undefined;
	view.followCopied = undefined;
	view.copiedObjects = [];
	view.copiedFrom = isOneBlock && !view.isWriting ? placeOf(view) : undefined;
	view.copiedFormats = isOneBlock && !view.isWriting ? formatsIn(view) : undefined;
	view.copiedMerged = isOneBlock && !view.isWriting ? mergedIn(view) : [];
	view.cut = undefined;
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

export function cut(view: SheetView): void {
	copy(view);
	if (view.copiedFrom && !view.isWriting) view.cut = { sheet: view.sheet, range: view.selection };
	view.copiedFrom = undefined;
	removeAround(view, 0, 0);
}

/**
 * Cells are about to move. Gives what brings the copy up to date before the next Paste: its formulas go on naming the same
 * cells, and a cut moves the same ones.
 */
export function keepCopied(view: SheetView): (() => void) | undefined {
	const { copied, copiedOn: sheet, copiedFrom: from, cut, document } = view;
	if (!sheet) return undefined;
	const sheetFor = (name?: string) => (name === undefined ? sheet : document.sheetNamed(name));
	const texts = copied.includes('=') ? readRows(copied) : [];
	const kept = texts.map((cells) =>
		cells.map((text) => (isFormula(text) ? new KeptFormula(text, sheetFor) : { text })),
	);
	const { columns, rows } = sheet;
	const column = from && columns.idAt(from.column);
	const rowIds = from?.rows.map((row) => rows.idAt(row)) ?? [];
	const cutCells = cut && new KeptCells(sheet, cut.range);
	return () => {
		if (kept.length) view.copied = writeRows(kept.map((cells) => cells.map(({ text }) => text)));
		if (column !== undefined) {
			view.copiedFrom = {
				column: columns.countBefore(column),
				rows: rowIds.map((row) => rows.countBefore(row)),
			};
		}
		const range = cutCells?.range;
		// Where others have come between them, they can't all be moved by as many rows.
		const isWhole = cut && range && countOfCells(range) === countOfCells(cut.range);
		view.cut = isWhole ? { sheet, range } : undefined;
	};
}

export function paste(view: SheetView): void {
	view.followCopied?.();
	view.followCopied = undefined;
	const { copied, copiedObjects, copiedFrom, copiedFormats, copiedMerged, cut } = view;
	if (copiedObjects.length && !view.isWriting) pasteInSight(view, copiedObjects);
	if (!copied) return;
	const isMoved = cut && !view.isWriting && view.document.sheets.includes(cut.sheet) && isEmpty(cut);
	if (isMoved && !isOverFiltered(view, cut)) move(view, copied, cut);
	else if (view.copiedOn) pasteCells(view, copied, copiedFrom, copiedFormats, copiedMerged);
	// Letters are as the person has written them.
	else pasteForeign(view, copied);
}

/** Nobody has written there since: then what names these cells means the new ones. */
function isEmpty({ sheet, range: { first, last } }: CutCells): boolean {
	const end = { column: Math.min(last.column, sheet.end.column), row: Math.min(last.row, sheet.end.row) };
	return [...cellsIn({ first, last: end })].every((at) => !sheet.textAt(at));
}

/** There they can't all be moved by as many rows. */
function isOverFiltered({ sheet, selection: { first } }: SheetView, { range }: CutCells): boolean {
	const height = range.last.row + 1 - range.first.row;
	return sheet.rows.countUnfiltered(first.row, first.row + height) < height;
}

function move(view: SheetView, text: string, { sheet, range }: CutCells): void {
	const follow = followMoved(sheet, range, view.selection.first, view.sheet);
	view.history.together('cells', () => {
		rewriteFormulas(view.document, view.history.edit('cells'), follow);
		const rows = readRows(text).map((cells) => cells.map((cell) => follow(cell, sheet, view.sheet)));
		if (sheet === view.sheet) split(view, [range]);
		const to = view.selection.first;
		pasteCells(view, writeRows(rows), undefined, view.copiedFormats, view.copiedMerged);
		takeAlong(view, { sheet, range }, to);
	});
	// From here on they are copied from their new place.
	copy(view);
}

/** Comments on cells that were moved, and charts of these, go along. */
function takeAlong(view: SheetView, { sheet, range }: CutCells, to: Address): void {
	const { document, sheet: sheetNow, history } = view;
	const placeNow = ({ column, row }: Address) => ({
		column: column + to.column - range.first.column,
		row: row + to.row - range.first.row,
	});
	const edit = history.edit('cells');
	moveComments(document, edit, sheet, (at) =>
		isWithin(range, at) ? { sheet: sheetNow, at: placeNow(at) } : undefined,
	);
	for (const object of sheet.objects.objects) {
		const shown = sheet.objects.rangesOf(object.fields);
		if (!shown.length || !shown.every(({ first, last }) => isWithin(range, first) && isWithin(range, last)))
			continue;
		const now = shown.map(({ first, last }) => ({ first: placeNow(first), last: placeNow(last) }));
		// A chart shows cells of its own sheet only: with others, it keeps their numbers.
		const fields =
			sheetNow === sheet
				? { cells: sheet.objects.cellsOf(now) }
				: { cells: undefined, chart: { ...object.fields.chart, ...dataOf(sheetNow, now) } };
		sheet.objects.change(edit, object, fields);
	}
}
