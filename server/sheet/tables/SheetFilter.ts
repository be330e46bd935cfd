/**
 * The filter of a sheet: arrows on the headings of a block of cells, and the rows that each column there takes out of
 * sight. What people have chosen follows from these: a value counts as chosen while a row with it is left.
 */

import { log } from '../../log';
import type { Edit } from '../../undo/edits';
import { Undoable } from '../../undo/Undoable';
import { type Address, type CellRange, cellsIn } from '../cells/addresses';
import { KeptCells } from '../cells/KeptCells';
import type { Sheet } from '../Sheet';
import { compare, hasSums } from './sorting';

/** One that somebody has put on a block. */
interface Filter {
	readonly cells: KeptCells;
	/** The row with the headings, by its id. */
	readonly heading: number;
	/** By the ids of columns: those of the rows that they take out, if any. */
	readonly out: Map<number, Undoable<ReadonlySet<number> | undefined>>;
}

export interface FilteredValue {
	text: string;
	isChosen: boolean;
}

export interface StoredFilter {
	/** The first column and row, and the last ones. */
	cells: readonly [column: number, row: number, lastColumn: number, lastRow: number];
	columns: readonly { column: number; out: readonly (readonly [first: number, last: number])[] }[];
}

export class SheetFilter {
	private filters = new Undoable<Filter | undefined>(undefined);

	constructor(private readonly sheet: Sheet) {}

	get current(): Filter | undefined {
		return this.filters.value;
	}

	/** Without a range there is none from then on. */
	put(edit: Edit, range?: CellRange): void {
		this.filters.set(edit, range && this.make(range));
	}

	/** By the id of a column, what that takes out from then on. */
	choose(edit: Edit, column: number, rows?: ReadonlySet<number>): void {
		const { out } = this.current!;
		if (!out.has(column)) out.set(column, new Undoable<ReadonlySet<number> | undefined>(undefined));
		out.get(column)!.set(edit, rows);
	}

	/** By the ids of columns that take out any. */
	get rowsOut(): (readonly [column: number, rows: ReadonlySet<number>])[] {
		const columns = [...(this.current?.out ?? [])];
		return columns.flatMap(([column, { value }]) => (value ? [[column, value] as const] : []));
	}

	/** Its first row has the headings. */
	private make(range: CellRange): Filter {
		const heading = this.sheet.rows.idAt(range.first.row);
		return { cells: new KeptCells(this.sheet, range), heading, out: new Map() };
	}

	/** The cells with arrows. Nothing while their row is taken out: then all others show. */
	get headings(): CellRange | undefined {
		const row = this.current && this.sheet.rows.indexOf(this.current.heading);
		const range = row === undefined ? undefined : this.current?.cells.range;
		return range && { first: { ...range.first, row: row! }, last: { ...range.last, row: row! } };
	}

	/** Rows that were filled in below belong to it, and sums don't. */
	private get lastRow(): number {
		const { sheet, headings } = this;
		const { first, last } = { first: headings!.first, last: { ...this.current!.cells.range!.last } };
		const isFilled = (row: number) =>
			[...cellsIn({ first: { ...first, row }, last: { ...last, row } })].some((at) => sheet.textAt(at));
		last.row = Math.min(last.row, Math.max(first.row, sheet.end.row));
		while (last.row < sheet.end.row && isFilled(last.row + 1)) last.row++;
		while (last.row > first.row && hasSums(sheet, { first, last })) last.row--;
		return last.row;
	}

	private *cellsBelow({ column, row }: Address): Generator<Address> {
		yield* cellsIn({ first: { column, row: row + 1 }, last: { column, row: this.lastRow } });
	}

	private outOf(column: number): ReadonlySet<number> | undefined {
		return this.current?.out.get(this.sheet.columns.idAt(column))?.value;
	}

	isFiltering(column: number): boolean {
		return this.outOf(column) !== undefined;
	}

	get isFilteringAny(): boolean {
		return this.sheet.rows.hasFiltered;
	}

	/** What stands below a heading, in its order. */
	valuesBelow(heading: Address): FilteredValue[] {
		const { sheet } = this;
		const out = this.outOf(heading.column);
		const values = new Map<string, FilteredValue & { shown: string }>();
		for (const at of this.cellsBelow(heading)) {
			const text = sheet.writtenAt(at);
			const isChosen = !out?.has(sheet.rows.idAt(at.row));
			const known = values.get(text);
			if (known) known.isChosen ||= isChosen;
			else values.set(text, { text, isChosen, shown: sheet.shownAt(at) });
		}
		return [...values.values()].sort((a, b) => compare(a.shown, b.shown, 1));
	}

	/** The rows that go with a choice. Values that have come since people were asked stay as they are. */
	rowsWithout(heading: Address, values: readonly FilteredValue[]): ReadonlySet<number> | undefined {
		const { sheet } = this;
		const before = this.outOf(heading.column);
		const chosen = new Map(values.map(({ text, isChosen }) => [text, isChosen]));
		const out = new Set<number>();
		for (const at of this.cellsBelow(heading)) {
			const id = sheet.rows.idAt(at.row);
			if (!(chosen.get(sheet.writtenAt(at)) ?? !before?.has(id))) out.add(id);
		}
		return out.size ? out : undefined;
	}

	/** After any change in it, and when columns or rows have come or gone. */
	settle(): void {
		const { headings, sheet } = this;
		const columns = headings ? this.rowsOut : [];
		const there = columns.filter(([column]) => sheet.columns.indexOf(column) !== undefined);
		sheet.rows.setFiltered(new Set(there.flatMap(([, rows]) => [...rows])));
	}

	toStored(): StoredFilter | undefined {
		const { current, headings, sheet } = this;
		if (!headings) return undefined;
		const { first } = headings;
		const { last } = current!.cells.range!;
		const columns = this.rowsOut.map(([id, rows]) => ({
			column: sheet.columns.indexOf(id)!,
			out: stretchesOf(Array.from(rows, (row) => sheet.rows.indexOf(row)!)),
		}));
		return {
			cells: [first.column, first.row, last.column, last.row],
			columns: columns.filter(({ column, out }) => column !== undefined && out.length),
		};
	}

	/** What a file has may be anything. */
	read(stored: StoredFilter): void {
		try {
			this.filters = new Undoable(this.filterFrom(stored));
			this.settle();
		} catch (failure) {
			log(`Passed over the filter of a stored sheet: ${(failure as Error).message}`);
		}
	}

	private filterFrom({ cells, columns }: StoredFilter): Filter | undefined {
		const { sheet } = this;
		const [column, row, lastColumn, lastRow] = cells;
		const isRange =
			isWithinAxis(column, lastColumn, sheet.columns.count) && isWithinAxis(row, lastRow, sheet.rows.count);
		if (!isRange) return undefined;
		const filter = this.make({ first: { column, row }, last: { column: lastColumn, row: lastRow } });
		for (const { column, out } of columns) {
			if (!isWithinAxis(column, column, sheet.columns.count)) continue;
			const rows = new Set<number>();
			let end = row;
			for (const [first, last] of out) {
				// Stretches that lie over others would take for ever.
				if (!isWithinAxis(first, last, sheet.rows.count) || first <= end) continue;
				for (end = first; end <= last; end++) rows.add(sheet.rows.idAt(end));
				end = last;
			}
			if (rows.size)
				filter.out.set(sheet.columns.idAt(column), new Undoable<ReadonlySet<number> | undefined>(rows));
		}
		return filter;
	}
}

function isWithinAxis(first: unknown, last: unknown, count: number): boolean {
	const areIndexes = Number.isInteger(first) && Number.isInteger(last);
	return (
		areIndexes && (first as number) >= 0 && (first as number) <= (last as number) && Number(last) < count
	);
}

/** Of rows side by side. */
function stretchesOf(rows: readonly (number | undefined)[]): [first: number, last: number][] {
	const stretches: [number, number][] = [];
	const there = rows.filter((row) => row !== undefined);
	for (const row of there.sort((a, b) => a - b)) {
		const before = stretches.at(-1);
		if (before?.[1] === row - 1) before[1] = row;
		else stretches.push([row, row]);
	}
	return stretches;
}
