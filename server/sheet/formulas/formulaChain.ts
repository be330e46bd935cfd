/** What a formula with an error is made of, for who looks for the cause. */

import type { Dependency, FormulaChain } from '../../../src/protocol/formulaChain';
import { type CellRange, cellsIn, isSame, nameOf, onlyCell } from '../cells/addresses';
import { KeptCells } from '../cells/KeptCells';
import type { Sheet } from '../Sheet';
import type { CellPlace } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { isFormula, referencesIn, writeReference } from './formulas';
import { formulaInEnglish } from './languages';

/** Cells of a whole area that are looked at, and those with errors that are named. */
const MOST_CELLS = 10_000;
const MOST_ERRORS = 10;
/** In all. */
const MOST_DEPENDENCIES = 200;

export interface Cell {
	sheet: Sheet;
	at: NonNullable<CellPlace['at']>;
}

/** The last one that each view has asked about, and what it was told of it. */
const lastAsked = new WeakMap<SheetView, { sheet: Sheet; cell: KeptCells; formula: string }>();

/** Of the cell at the cursor. */
export function formulaChainAt(view: SheetView): FormulaChain | { hasError: false; reason?: string } {
	const { sheet, cursor: at } = view;
	const formula = sheet.textAt(at);
	if (!isFormula(formula)) return { hasError: false, reason: 'not_formula' };
	const error = sheet.errorAt(at);
	if (!error) return { hasError: false };
	const englishFormula = formulaInEnglish(formula);
	lastAsked.set(view, {
		sheet,
		cell: new KeptCells(sheet, onlyCell(at)),
		formula: englishFormula,
	});
	return {
		hasError: true,
		cell: { address: nameOf(at), sheet: sheet.name, formula, englishFormula, error },
		dependencies: dependenciesOf(view, { sheet, at }),
	};
}

/** The cell that a question is about which was made of such a chain: the cursor may be elsewhere by now. */
export function cellAskedAbout(view: SheetView, question: string): Cell | undefined {
	const { sheet, cell, formula } = lastAsked.get(view) ?? {};
	const at = formula && question.includes(formula) ? cell?.range?.first : undefined;
	return at && sheet && { sheet, at };
}

export function dependenciesOf({ document }: SheetView, cell: Cell): Dependency[] {
	let count = 0;
	const known: Cell[] = [];
	const isAmong = (cells: readonly Cell[], { sheet, at }: Cell) =>
		cells.some((other) => other.sheet === sheet && isSame(other.at, at));

	/** `path` leads here: what stands on it closes a circle. */
	const describe = ({ sheet, at }: Cell, path: readonly Cell[]): Dependency => {
		const place = { address: nameOf(at), sheet: sheet.name };
		const text = sheet.textAt(at);
		if (isAmong(path, { sheet, at })) return { type: 'circular', ...place };
		if (!text) return { type: 'empty', ...place };
		if (!isFormula(text)) return { type: sheet.isNumberAt(at) ? 'value' : 'string', ...place, value: text };
		const error = sheet.errorAt(at);
		const result = error ? { error } : { value: sheet.writtenAt(at) };
		// What it is made of has been told already.
		const isKnown = isAmong(known, { sheet, at });
		known.push({ sheet, at });
		const dependencies = isKnown ? undefined : follow({ sheet, at }, path);
		return { type: 'formula', ...place, englishFormula: formulaInEnglish(text), ...result, dependencies };
	};

	const describeRange = (
		sheet: Sheet,
		range: CellRange,
		named: string,
		path: readonly Cell[],
	): Dependency => {
		const { end } = sheet;
		const last = {
			column: Math.min(range.last.column, end.column),
			row: Math.min(range.last.row, end.row),
		};
		const errors: Cell[] = [];
		let seen = 0;
		for (const at of cellsIn({ first: range.first, last })) {
			if (++seen > MOST_CELLS || errors.length === MOST_ERRORS) break;
			if (sheet.errorAt(at)) errors.push({ sheet, at });
		}
		const isWhole = seen <= MOST_CELLS && errors.length < MOST_ERRORS;
		return {
			type: 'range',
			address: named,
			...(errors.length && { errorCells: errors.map(({ at }) => nameOf(at)).join(', ') }),
			...(!isWhole && { scanLimited: true }),
			...(errors.length && { dependencies: errors.map((error) => describe(error, path)) }),
		};
	};

	const follow = (from: Cell, path: readonly Cell[]): Dependency[] => {
		const names = new Set<string>();
		return referencesIn(from.sheet.textAt(from.at)).flatMap(({ sheet: name, range }) => {
			const sheet = name === undefined ? from.sheet : document.sheetNamed(name);
			const named = writeReference({ sheet: name, range });
			if (!sheet || names.has(named) || ++count > MOST_DEPENDENCIES) return [];
			names.add(named);
			const here = [...path, from];
			const { first, last } = range;
			return isSame(first, last)
				? describe({ sheet, at: first }, here)
				: describeRange(sheet, range, named, here);
		});
	};
	return follow(cell, []);
}
