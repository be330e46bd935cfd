/** What a view does to the cells, whichever key, command or paste asks for it. */

import { characterEnd, characterStart } from '../../text/movement';
import type { Edit } from '../../undo/edits';
import type { Axis } from '../axes/Axis';
import { type Address, type CellRange, cellsIn, onlyCell } from '../cells/addresses';
import { pasteMerged } from '../cells/mergeCommands';
import { type Line, linesOf } from '../cells/WrittenCells';
import type { CopiedContent } from '../copying/CopiedCells';
import { pasteBorders } from '../copying/carriedBorders';
import { writeFormats } from '../copying/carriedFormats';
import { readRows, writeRows } from '../copying/cellRows';
import { movedFormula } from '../formulas/formulas';
import { inEnglish, nameIn } from '../formulas/functions';
import { kept, written } from '../formulas/languages';
import type { CellFormat } from '../looks/Formats';
import type { Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';

/** Puts text at the caret. Where nothing is being written yet, it takes the place of what is in the cell. */
export function type(view: SheetView, text: string): void {
	const { writing } = view;
	if (!view.isWriting) {
		if (writing.hasJustLostCell) {
			writing.tellOfLostWords();
			writing.loseCell();
			return;
		}
		writing.start();
		writing.setCaret(writing.text.length, 0);
		writing.picksByKeys = true;
		writing.isTypedOver = true;
	}
	const { from, to } = writing.selected;
	replace(view, from, to, text);
}

/** The cell shows its lines one below the other from then on. */
export function breakLine(view: SheetView): void {
	const { sheet, at } = view.writing.cell;
	wrap(view, view.history.edit('cell'), sheet, [at]);
	type(view, '\n');
}

function wrap({ document }: SheetView, edit: Edit, sheet: Sheet, cells: Address[]): void {
	const ranges = cells.filter((at) => !sheet.formats.at(at).isWrapped).map(onlyCell);
	if (!ranges.length) return;
	const wrapped = (format: CellFormat) => ({ ...format, isWrapped: true });
	document.format(edit, document.sheets.indexOf(sheet), ranges, wrapped, true);
}

/** Puts a function into the formula that is being written, or begins one. The caret waits for what goes into it. */
export function insertFunction(view: SheetView, args: unknown): boolean {
	const name = (args as { FunctionName?: { value: string } } | undefined)?.FunctionName?.value;
	if (!name) return false;
	const { writing } = view;
	const isInFormula = view.isWriting && writing.text.startsWith('=');
	type(view, `${isInFormula ? '' : '='}${nameIn(view.language, inEnglish(name, view.language))}()`);
	writing.setCaret(writing.caret! - 1);
	return true;
}

/**
 * Deletes characters around the caret, or the letters that are selected; the selected cells when nothing is being
 * written.
 */
export function removeAround(view: SheetView, before: number, after: number): void {
	if (!view.isWriting) {
		clearCells(view);
		return;
	}
	const { text, selected } = view.writing;
	let { from, to } = selected;
	if (from === to) {
		for (let i = 0; i < before && from > 0; i++) from = characterStart(text, from);
		for (let i = 0; i < after && to < text.length; i++) to = characterEnd(text, to);
	}
	replace(view, from, to, '');
}

/** All that is written into a cell at a time is one edit. */
export function replace(view: SheetView, from: number, to: number, text: string): void {
	const { document, writing } = view;
	const { cell, text: old } = writing;
	const part = document.sheets.indexOf(cell.sheet);
	// Somebody has deleted the sheet.
	if (part < 0) {
		writing.stop();
		return;
	}
	const written = old.slice(0, from) + text + old.slice(to);
	if (written !== old) {
		document.writeOpenCell(view.history.edit('cell'), part, cell.at, written);
		for (const other of document.views.values()) {
			if (other !== view) other.writing.followChange(part, cell.at, from, to, text.length);
		}
	}
	writing.setCaret(from + text.length);
}

export function clearCells(view: SheetView): void {
	const cells = view.selections.flatMap((range) => [...usedCells(view, range)]);
	writeTexts(
		view,
		cells.map((at) => [at, '']),
	);
}

/** Where a cell has a list of valid values, it takes the next of them. There is no menu of them yet. */
export function chooseNext(view: SheetView): void {
	const choices = view.sheet.choicesAt(view.cursor);
	if (!choices.length) return;
	const next = choices[(choices.indexOf(view.sheet.textAt(view.cursor)) + 1) % choices.length];
	writeTexts(view, [[view.cursor, next]]);
}

/** The selected letters of a cell, or cells, separated by tabs. */
export function copyCells(view: SheetView, textOf = (at: Address) => view.sheet.textAt(at)): string {
	if (view.isWriting) {
		const { from, to } = view.writing.selected;
		return view.writing.text.slice(from, to);
	}
	// Several areas come one below the other.
	const areas = view.selections.sort(({ first: a }, { first: b }) => a.row - b.row || a.column - b.column);
	return areas.map((range) => copyRange(view, range, textOf)).join('\n');
}

function copyRange(view: SheetView, range: CellRange, textOf: (at: Address) => string): string {
	const rows: string[][] = [];
	for (const at of usedCells(view, range)) {
		rows[at.row - range.first.row] ??= [];
		rows[at.row - range.first.row].push(textOf(at));
	}
	return writeRows(rows.filter(Boolean));
}

/** What goes with the texts of cells. Nothing of it does with cells from elsewhere. */
type CopiedLook = Partial<Pick<CopiedContent, 'from' | 'formats' | 'merged' | 'borders'>>;

/** Formulas follow from where they were copied. Selected cells that have room for several copies are all filled. */
export function pasteCells(view: SheetView, text: string, copied: CopiedLook = {}): void {
	if (!view.isWriting) {
		pasteRows(view, readRows(text.replace(/\r?\n$/, '')), copied);
		return;
	}
	const line = text.replace(/\s*[\r\n]+\s*/g, ' ');
	type(view, copied.from ? written(line, view.language) : line);
}

function pasteRows(
	view: SheetView,
	rows: readonly (readonly string[])[],
	{ from, formats, merged = [], borders }: CopiedLook = {},
): void {
	const { sheet } = view;
	const { first } = view.selection;
	const [width, height] = [rows[0].length, rows.length];
	const isOne = width === 1 && height === 1;
	const places = placesToFill(view, width, height);
	// The last rows of a copy may have a look and no text.
	const depth = Math.max(height, formats?.length ?? 0);
	/** Those that a copy fills. */
	const rowsFrom = (row: number) => sheet.rows.unfilteredFrom(row, depth);
	const lines = places.flatMap(({ column, row }) => {
		const filled = rowsFrom(row);
		return rows.map((cells, i): Line => {
			const down = from ? filled[i] - (from.rows[i] ?? from.rows[0] + i) : 0;
			const texts = from ? cells.map((cell) => movedFormula(cell, column - from.column, down)) : cells;
			return { at: { column, row: filled[i] }, texts };
		});
	});
	const pasted = isOne ? lines.filter(({ at }) => !sheet.merged.isCovered(at)) : lines;
	const edit = writeLines(view, pasted);
	// Cells that rows come between, which are filtered out, stay apart.
	const isWhole = places.every(({ row }) => rowsFrom(row).at(-1) === row + depth - 1);
	if (edit && isWhole && (!isOne || merged.length))
		pasteMerged(view, edit, places, { width, height }, merged);
	const ofLines = pasted.flatMap(({ at, texts }) =>
		texts.flatMap((text, i) => (text.includes('\n') ? [{ column: at.column + i, row: at.row }] : [])),
	);
	if (edit && formats) {
		const looks = places.flatMap(({ column, row }) => {
			const filled = rowsFrom(row);
			return formats.flatMap((line, i) =>
				line.map((format, j) => [{ column: column + j, row: filled[i] }, format] as const),
			);
		});
		writeFormats(view, edit, looks);
	}
	if (edit && isWhole && borders) pasteBorders(view, edit, places, borders);
	if (edit) wrap(view, edit, view.sheet, ofLines);
	const { at, texts } = pasted.at(-1)!;
	view.select({ first, last: { column: at.column + texts.length - 1, row: at.row } });
}

/** Where copies of so many cells begin. Whole columns and rows are filled as far as the sheet has any content. */
function placesToFill({ selection, sheet }: SheetView, width: number, height: number): Address[] {
	const { first, last } = selection;
	if (sheet.merged.isOneCell(selection)) return [first];
	const starts = (along: keyof Address, axis: Axis, length: number) => {
		const end = last[along] === axis.count - 1 ? Math.max(first[along], sheet.end[along]) : last[along];
		const lines = axis.unfiltered(first[along], end);
		const copies = lines.length / length;
		if (!copies || !Number.isInteger(copies)) return [first[along]];
		return Array.from({ length: copies }, (_, i) => lines[i * length]);
	};
	const columns = starts('column', sheet.columns, width);
	return starts('row', sheet.rows, height).flatMap((row) => columns.map((column) => ({ column, row })));
}

/** As far as the sheet has any content, without rows that are filtered out. */
export function* usedCells({ sheet }: SheetView, { first, last }: CellRange): Generator<Address> {
	const column = Math.min(last.column, sheet.end.column);
	for (const row of sheet.rows.unfiltered(first.row, Math.min(last.row, sheet.end.row))) {
		yield* cellsIn({ first: { ...first, row }, last: { column, row } });
	}
}

/** Cells from elsewhere are written as the person writes them. */
export function pasteForeign(view: SheetView, text: string, merged?: readonly CellRange[]): void {
	if (view.isWriting) {
		pasteCells(view, text);
		return;
	}
	// Some programs end with an empty line.
	const rows = readRows(text.replace(/(\r?\n){1,2}$/, ''));
	pasteRows(
		view,
		rows.map((cells) => cells.map((cell) => kept(cell, view.language))),
		{ merged },
	);
}

/** One edit, whatever came before. */
export function writeTexts(view: SheetView, texts: (readonly [Address, string])[]): Edit | undefined {
	return writeLines(view, linesOf(texts));
}

function writeLines(view: SheetView, lines: readonly Line[]): Edit | undefined {
	view.writing.stop();
	view.history.close();
	const edit = lines.length ? view.history.edit('cells') : undefined;
	if (edit) view.document.writeLines(edit, view.part, lines);
	view.history.close();
	return edit;
}
