/**
 * Whoever puts a row in right above a total, and writes an amount there, wants it counted. The range that the total adds up
 * ends above the new row, and so grows down to the amount.
 */

import type { Edit } from '../../undo/edits';
import type { Address, CellRange } from '../cells/addresses';
import type { Sheet } from '../Sheet';
import type { SheetDocument } from '../SheetDocument';
import { isFormula, type Reference, referencesIn } from './formulas';
import { withCells } from './KeptFormula';

/** A formula, by the ids of its column and row. */
interface Total extends Address {
	/** The ids of those that were put in above it. */
	newRows: ReadonlySet<number>;
}

/** One that can grow. */
interface ShortTotal {
	at: Address;
	references: readonly Reference[];
	/** Those of them that end above the new rows, or among these. */
	short: readonly Reference[];
	firstNewRow: number;
}

/** With the number of new rows right above it. */
export type StoredTotal = readonly [column: number, row: number, newRows: number];

export class GrowingSums {
	private totals: readonly Total[] = [];

	constructor(private readonly sheet: Sheet) {}

	/** These have just been put in. */
	noteNewRows(ids: readonly number[]): void {
		const { columns, rows, end } = this.sheet;
		const below = new Set(ids.map((id) => rows.idAt(rows.indexOf(id)! + 1)));
		for (const id of ids) below.delete(id);
		for (const row of below) {
			for (let column = 0; column <= end.column; column++) this.add(columns.idAt(column), row, ids);
		}
	}

	private add(column: number, row: number, newRows: readonly number[]): void {
		const { columns, rows } = this.sheet;
		if (!isFormula(this.sheet.textAt({ column: columns.indexOf(column)!, row: rows.indexOf(row)! }))) return;
		const known = this.totals.find((total) => total.column === column && total.row === row);
		const total = { column, row, newRows: new Set([...(known?.newRows ?? []), ...newRows]) };
		if (this.find(total)) this.totals = [...this.totals.filter((other) => other !== known), total];
	}

	/** Nothing where all is counted, or where the formula names new rows in another way. */
	private find({ column, row, newRows }: Total): ShortTotal | undefined {
		const { columns, rows } = this.sheet;
		const at = { column: columns.indexOf(column) ?? -1, row: rows.indexOf(row) ?? -1 };
		const references = referencesIn(this.sheet.textAt(at));
		let firstNewRow = at.row;
		while (newRows.has(rows.find(firstNewRow - 1) ?? -1)) firstNewRow--;
		const above = references.filter(({ sheet, range: { first, last } }) => {
			const isInColumn = first.column <= at.column && last.column >= at.column;
			return sheet === undefined && isInColumn && first.row < at.row && last.row >= firstNewRow - 1;
		});
		const short = above.filter(({ range: { first, last } }) => first.row < last.row && last.row < at.row - 1);
		const others = above.filter((reference) => !short.includes(reference));
		if (!short.length || others.some(({ range }) => range.last.row >= firstNewRow)) return undefined;
		return { at, references, short, firstNewRow };
	}

	/** Somebody has written into these cells, those of one row each. */
	grow(document: SheetDocument, edit: Edit, written: readonly CellRange[]): void {
		const { sheet } = this;
		for (const total of this.totals) {
			const { at, references, short, firstNewRow } = this.find(total) ?? {};
			if (!at || sheet.isOpen(at)) continue;
			const amounts = written.flatMap(({ first, last }) => {
				const isAbove = first.row >= firstNewRow! && first.row < at.row;
				const isInColumn = first.column <= at.column && last.column >= at.column;
				return isAbove && isInColumn && sheet.isNumberAt({ ...at, row: first.row }) ? first.row : [];
			});
			const text = sheet.textAt(at);
			const grown = withCells(text, references!, (reference) => {
				const { first, last } = reference.range;
				const row = Math.max(last.row, ...amounts);
				return short!.includes(reference) ? { first, last: { ...last, row } } : reference.range;
			});
			if (grown === text) continue;
			const write = (text: string) => document.writeCells(edit, document.sheets.indexOf(sheet), [[at, text]]);
			const wasWrong = sheet.errorAt(at) !== undefined;
			write(grown);
			// The amount may be made of the total.
			if (!wasWrong && sheet.errorAt(at)) write(text);
		}
	}

	toStored(): StoredTotal[] {
		return this.totals.flatMap((total) => {
			const { at, firstNewRow } = this.find(total) ?? {};
			return at ? [[at.column, at.row, at.row - firstNewRow!] as const] : [];
		});
	}

	read([column, row, count]: StoredTotal): void {
		const { columns, rows } = this.sheet;
		const newRows = Array.from({ length: count }, (_, i) => rows.idAt(row - 1 - i));
		this.add(columns.idAt(column), rows.idAt(row), newRows);
	}
}
