/** Cells that are cut and pasted are moved: formulas that name them go on doing so. */

import { pasteObjects } from '../objects/commands/clipboard';
import type { Edit } from '../text/TextModel';
import { type Address, type CellRange, cellsIn, isWithin } from './addresses';
import { readRows, writeRows } from './cellRows';
import { type CopiedFrom, copyCells, pasteCells, removeAround, usedCells } from './editing';
import type { CellFormat } from './Formats';
import { type Reference, referencesIn } from './formulas';
import { withCells } from './KeptFormula';
import { mergedIn, split } from './mergeCommands';
import type { Sheet } from './Sheet';
import type { SheetDocument } from './SheetDocument';
import type { SheetView } from './SheetView';

/** What the next Paste moves. */
export interface CutCells {
	sheet: Sheet;
	range: CellRange;
}

export function copy(view: SheetView): void {
	const isOneBlock = view.selections.length === 1;
	view.copied = copyCells(view);
	view.copiedObjects = [];
	view.copiedFrom = isOneBlock ? placeOf(view) : undefined;
	view.copiedFormats = isOneBlock && view.caret === undefined ? formatsIn(view) : undefined;
	view.copiedMerged = isOneBlock && view.caret === undefined ? mergedIn(view) : [];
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
	if (view.copiedFrom && view.caret === undefined) view.cut = { sheet: view.sheet, range: view.selection };
	view.copiedFrom = undefined;
	removeAround(view, 0, 0);
}

export function paste(view: SheetView): void {
	const { copied, copiedObjects, copiedFrom, copiedFormats, copiedMerged, cut } = view;
	if (copiedObjects.length && !view.isWriting) pasteObjects(view, copiedObjects);
	if (!copied) return;
	const isMoved = cut?.sheet === view.sheet && view.caret === undefined && isEmpty(cut);
	if (isMoved && !isOverFiltered(view, cut)) move(view, copied, cut);
	else pasteCells(view, copied, copiedFrom, copiedFormats, copiedMerged);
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
	const { first } = view.selection;
	const by = { column: first.column - range.first.column, row: first.row - range.first.row };
	const moved = ({ column, row }: Address) => ({ column: column + by.column, row: row + by.row });
	const follow = (formula: string, home: Sheet) =>
		withCells(formula, referencesIn(formula), (reference) => {
			const { first, last } = reference.range;
			const isMoved = names(reference, home, sheet) && isWithin(range, first) && isWithin(range, last);
			return isMoved ? { first: moved(first), last: moved(last) } : reference.range;
		});
	view.history.together('cells', () => {
		rewriteFormulas(view.document, view.history.edit('cells'), follow);
		const rows = readRows(text).map((cells) => cells.map((cell) => follow(cell, sheet)));
		split(view, [range]);
		pasteCells(view, writeRows(rows), undefined, view.copiedFormats, view.copiedMerged);
	});
	// From here on they are copied from their new place.
	copy(view);
}

function names({ sheet: name }: Reference, home: Sheet, sheet: Sheet): boolean {
	return name === undefined ? home === sheet : name.toLowerCase() === sheet.name.toLowerCase();
}

/** Writes the formulas of all sheets anew that read otherwise now. */
export function rewriteFormulas(
	document: SheetDocument,
	edit: Edit,
	rewrite: (formula: string, sheet: Sheet) => string,
): void {
	for (const [part, sheet] of document.sheets.entries()) {
		const texts: [Address, string][] = [];
		for (const at of cellsIn({ first: { column: 0, row: 0 }, last: sheet.end })) {
			const text = sheet.textAt(at);
			const now = rewrite(text, sheet);
			if (now !== text) texts.push([at, now]);
		}
		if (texts.length) document.writeCells(edit, part, texts);
	}
}
