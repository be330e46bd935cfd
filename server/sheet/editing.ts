/** What a view does to the cells, whichever key, command or paste asks for it. */

import { type Address, cellsIn } from './addresses';
import type { SheetView } from './SheetView';

/** Puts text at the caret. Where nothing is being written yet, it takes the place of what is in the cell. */
export function type(view: SheetView, text: string): void {
	if (view.caret === undefined) {
		view.startWriting();
		replace(view, 0, view.sheet.textAt(view.cursor).length, text);
	} else replace(view, view.caret, view.caret, text);
}

/** Puts a function into the formula that is being written, or begins one. The caret waits for what goes into it. */
export function insertFunction(view: SheetView, args: unknown): boolean {
	const name = (args as { FunctionName?: { value: string } } | undefined)?.FunctionName?.value;
	if (!name) return false;
	const isInFormula = view.caret !== undefined && view.sheet.textAt(view.cursor).startsWith('=');
	type(view, `${isInFormula ? '' : '='}${name}()`);
	view.caret!--;
	return true;
}

/** Deletes around the caret, or the selected cells when nothing is being written. */
export function removeAround(view: SheetView, before: number, after: number): void {
	if (view.caret === undefined) clearCells(view);
	else replace(view, Math.max(0, view.caret - before), view.caret + after, '');
}

/** All that is written into a cell at a time is one edit. */
function replace(view: SheetView, from: number, to: number, text: string): void {
	const old = view.sheet.textAt(view.cursor);
	const written = old.slice(0, from) + text + old.slice(to);
	if (written !== old)
		view.document.writeCells(view.history.edit('cell'), view.part, [[view.cursor, written]]);
	view.caret = from + text.length;
}

export function clearCells(view: SheetView): void {
	write(
		view,
		[...usedCells(view)].map((at) => [at, '']),
	);
}

/** Where a cell has a list of valid values, it takes the next of them. There is no menu of them yet. */
export function chooseNext(view: SheetView): void {
	const choices = view.sheet.choicesAt(view.cursor);
	if (!choices.length) return;
	const next = choices[(choices.indexOf(view.sheet.textAt(view.cursor)) + 1) % choices.length];
	write(view, [[view.cursor, next]]);
}

/** Cells are separated by tabs. */
export function copyCells(view: SheetView): string {
	const rows: string[][] = [];
	for (const at of usedCells(view)) {
		rows[at.row - view.selection.first.row] ??= [];
		rows[at.row - view.selection.first.row].push(view.sheet.textAt(at));
	}
	return rows.map((row) => row.join('\t')).join('\n');
}

export function pasteCells(view: SheetView, text: string): void {
	if (view.caret !== undefined) {
		type(view, text.replace(/\s*[\r\n]+\s*/g, ' '));
		return;
	}
	const { first } = view.selection;
	const rows = text.replace(/\r?\n$/, '').split(/\r?\n/);
	const texts = rows.flatMap((row, i) =>
		row.split('\t').map((cell, j) => [{ column: first.column + j, row: first.row + i }, cell] as const),
	);
	write(view, texts);
	view.select({ first, last: texts.at(-1)![0] });
}

/** Those that are selected, as far as the sheet has any content. */
function* usedCells({ selection: { first, last }, sheet: { end } }: SheetView): Generator<Address> {
	const column = Math.min(last.column, end.column);
	yield* cellsIn({ first, last: { column, row: Math.min(last.row, end.row) } });
}

/** One edit, whatever came before. */
function write(view: SheetView, texts: (readonly [Address, string])[]): void {
	view.stopWriting();
	view.history.close();
	if (texts.length) view.document.writeCells(view.history.edit('cells'), view.part, texts);
	view.history.close();
}

export function selectAll(view: SheetView): void {
	view.select({ first: { column: 0, row: 0 }, last: view.sheet.end });
}
