/** The commands by which people write formulas, or go to a cell that they name. */

import { readNumber } from '../../../src/vector/sheets/numbers';
import { argumentIn } from '../../messages/arguments';
import { canonicalIdOf } from '../../reports';
import { type Address, type CellRange, isSame, nameOfRange } from '../cells/addresses';
import type { SheetView } from '../SheetView';
import { replace, type } from '../writing/editing';
import { timeOf } from './days';
import { isFormula, readReference, referencesIn, withNextAnchors } from './formulas';
import { nameIn } from './functions';

type Command = [name: string, run: (view: SheetView, args?: unknown) => unknown];

export const formulaCommands: Command[] = [
	['.vyx:GoToCell', goToCell],
	['.vyx:StartFormula', (view) => !view.isWriting && type(view, '=')],
	['.vyx:ToggleRelative', anchorReference],
	['.vyx:AutoSum', sumUp],
	['.vyx:ToggleFormula', showFormulas],
	// Some functions give something else each time.
	['.vyx:Calculate', ({ document }) => document.calculate()],
	['.vyx:CalculateHard', ({ document }) => document.calculate()],
];

/** In the place of their results, for this person alone. */
function showFormulas(view: SheetView): void {
	view.showsCodes = !view.showsCodes;
	view.client.send(canonicalIdOf(view));
}

/** "B90000", "Two.C4" or "A1:C5". */
function goToCell(view: SheetView, args: unknown): boolean {
	const named = readReference(String(argumentIn(args, 'ToPoint') ?? '').trim());
	if (!named) return false;
	const { document } = view;
	const sheet = named.sheet === undefined ? view.sheet : document.sheetNamed(named.sheet);
	if (!sheet || !document.isVisible(sheet)) return false;
	view.writing.stop();
	view.show(document.sheets.indexOf(sheet));
	view.select(named.range);
	return true;
}

/** The cells whose name is at the caret. */
export function anchorReference(view: SheetView): void {
	const { caret, text } = view.writing;
	if (caret === undefined) return;
	const reference = referencesIn(text).find(({ from, to }) => from <= caret && caret <= to);
	if (!reference) return;
	const { from, to } = reference;
	replace(view, from, to, withNextAnchors(text.slice(from, to)));
}

/** Begins a formula about the numbers above the cell or before it; of those that are selected, below them. */
function sumUp(view: SheetView, args: unknown): void {
	const name = String(argumentIn(args, 'Function') ?? 'sum').toUpperCase();
	const { at, range } = placeForSum(view);
	if (!isSame(at, view.cursor)) view.moveTo(at);
	const cells = range ? nameOfRange(range) : '';
	type(view, `=${nameIn(view.language, name)}(${cells})`);
	const end = view.writing.text.length - 1;
	view.writing.setCaret(end, end - cells.length);
}

/** Where such a formula goes, and about which cells. */
export function placeForSum(view: SheetView): { at: Address; range?: CellRange } {
	const { cursor, selection, sheet } = view;
	const { first, last } = selection;
	if (sheet.merged.isOneCell(selection)) return { at: cursor, range: numbersBefore(view) };
	const at = { column: first.column, row: last.row + 1 };
	while (sheet.textAt(at)) at.row++;
	return { at, range: selection };
}

function numbersBefore({ cursor, sheet }: SheetView): CellRange | undefined {
	const isNumber = (at: Address) => {
		const text = sheet.textAt(at);
		if (!text.trim()) return false;
		return isFormula(text) || Number.isFinite(readNumber(text)) || timeOf(text) !== undefined;
	};
	for (const [columns, rows] of [
		[0, -1],
		[-1, 0],
	]) {
		const before = ({ column, row }: Address) => ({ column: column + columns, row: row + rows });
		const last = before(cursor);
		let first: Address | undefined;
		for (let at = last; at.column >= 0 && at.row >= 0 && isNumber(at); at = before(at)) first = at;
		if (first) return { first, last };
	}
	return undefined;
}
