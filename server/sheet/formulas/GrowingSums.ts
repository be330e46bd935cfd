/**
 * Whoever puts a row in right above a total, or a column right before one, and writes an amount there, wants it counted.
 * The range that the total adds up ends before the new ones, and so grows up to the amount.
 */

import type { Edit } from '../../undo/edits';
import type { Axis } from '../axes/Axis';
import type { Along } from '../axes/headerCommands';
import { type Address, type CellRange, cellsIn, commonCells } from '../cells/addresses';
import type { Sheet } from '../Sheet';
import type { SheetDocument } from '../SheetDocument';
import { isFormula, type Reference, referencesIn } from './formulas';
import { withCells } from './KeptFormula';

/** A formula, by the ids of its column and row. */
interface Total extends Address {
	along: Along;
	/** The ids of the rows that were put in above it, or of the columns before it. */
	added: ReadonlySet<number>;
}

interface PlacedTotal {
	at: Address;
	/** Of those that are right before it. */
	firstNew: number;
}

/** One that can grow. */
interface ShortTotal extends PlacedTotal {
	text: string;
	references: readonly Reference[];
	/** Those of them that end before the new ones, or among these. */
	short: readonly Reference[];
}

/** With the number of new ones right before it. Older files have only rows, and don't say so. */
export type StoredTotal = readonly [column: number, row: number, added: number, along?: Along];

const across = { column: 'row', row: 'column' } as const;

export class GrowingSums {
	/** There may be one in each row. */
	private readonly totals = new Map<string, Total>();

	constructor(private readonly sheet: Sheet) {}

	/** These have just been put in. */
	noteNew(along: Along, ids: readonly number[]): void {
		const indexes = ids.map((id) => this.axis(along).indexOf(id)!);
		const behind = new Set(indexes.map((index) => index + 1));
		for (const index of indexes) behind.delete(index);
		for (const index of behind) {
			const first = { column: 0, row: 0, [along]: index };
			const last = { ...this.sheet.end, [along]: index };
			for (const at of cellsIn({ first, last })) this.add(at, along, ids);
		}
	}

	private axis(along: Along): Axis {
		return along === 'column' ? this.sheet.columns : this.sheet.rows;
	}

	private add(at: Address, along: Along, ids: readonly number[]): void {
		if (!isFormula(this.sheet.textAt(at))) return;
		const [column, row] = [this.sheet.columns.idAt(at.column), this.sheet.rows.idAt(at.row)];
		const key = [along, column, row].join();
		const total = { column, row, along, added: new Set([...(this.totals.get(key)?.added ?? []), ...ids]) };
		if (this.find(total)) this.totals.set(key, total);
	}

	private place({ column, row, along, added }: Total): PlacedTotal {
		const { columns, rows } = this.sheet;
		const at = { column: columns.indexOf(column) ?? -1, row: rows.indexOf(row) ?? -1 };
		let firstNew = at[along];
		while (added.has(this.axis(along).find(firstNew - 1) ?? -1)) firstNew--;
		return { at, firstNew };
	}

	/** Nothing where all is counted, or where the formula names new ones in another way. */
	private find(total: Total, { at, firstNew } = this.place(total)): ShortTotal | undefined {
		const { along } = total;
		const [end, side] = [at[along], across[along]];
		const text = this.sheet.textAt(at);
		const references = referencesIn(text);
		const near = references.filter(({ sheet, range: { first, last } }) => {
			// What adds up a whole table may stand at its corner.
			const isInLine = first[side] <= at[side] && (last[side] >= at[side] || last[side] > first[side]);
			return sheet === undefined && isInLine && first[along] < end && last[along] >= firstNew - 1;
		});
		const short = near.filter(({ range: { first, last } }) => {
			return first[along] < last[along] && last[along] < end - 1;
		});
		const others = near.filter((reference) => !short.includes(reference));
		if (!short.length || others.some(({ range }) => range.last[along] >= firstNew)) return undefined;
		return { at, firstNew, text, references, short };
	}

	/** Somebody has written into these cells. */
	grow(document: SheetDocument, edit: Edit, written: readonly CellRange[]): void {
		// A total may grow both ways.
		for (const along of ['row', 'column'] as const) this.growAlong(along, document, edit, written);
	}

	private growAlong(along: Along, document: SheetDocument, edit: Edit, written: readonly CellRange[]): void {
		const { sheet } = this;
		const grown = [...this.totals.values()].flatMap((total) => {
			if (total.along !== along) return [];
			const place = this.place(total);
			const { at, firstNew } = place;
			const isNear = ({ first, last }: CellRange) => first[along] < at[along] && last[along] >= firstNew;
			if (!written.some(isNear) || sheet.isOpen(at)) return [];
			const found = this.find(total, place);
			const now = found && this.withAmounts(found, along, written);
			if (!now || now === found.text) return [];
			return { at, now, before: found.text, wasWrong: sheet.errorAt(at) !== undefined };
		});
		const write = (texts: (readonly [Address, string])[]) => {
			if (texts.length) document.writeCells(edit, document.sheets.indexOf(sheet), texts);
		};
		write(grown.map(({ at, now }) => [at, now]));
		// The amount may be made of the total.
		const wrong = grown.filter(({ at, wasWrong }) => !wasWrong && sheet.errorAt(at));
		write(wrong.map(({ at, before }) => [at, before]));
	}

	/** The formula, as far as there are amounts among the cells. */
	private withAmounts(
		{ at, firstNew, text, references, short }: ShortTotal,
		along: Along,
		written: readonly CellRange[],
	): string {
		const side = across[along];
		return withCells(text, references, (reference) => {
			const { first, last } = reference.range;
			if (!short.includes(reference)) return reference.range;
			const added = {
				first: { ...first, [along]: firstNew },
				last: { ...last, [along]: at[along] - 1, [side]: Math.max(last[side], at[side] - 1) },
			};
			let end = last[along];
			for (const range of written) {
				const cells = commonCells(range, added);
				for (const cell of cells ? cellsIn(cells) : []) {
					if (cell[along] > end && this.sheet.isNumberAt(cell)) end = cell[along];
				}
			}
			return { first, last: { ...last, [along]: end } };
		});
	}

	toStored(): StoredTotal[] {
		return [...this.totals.values()].flatMap((total) => {
			const { at, firstNew } = this.find(total) ?? {};
			return at ? [[at.column, at.row, at[total.along] - firstNew!, total.along] as const] : [];
		});
	}

	read([column, row, count, along = 'row']: StoredTotal): void {
		const at = { column, row };
		const ids = Array.from({ length: count }, (_, i) => this.axis(along).idAt(at[along] - 1 - i));
		this.add(at, along, ids);
	}
}
