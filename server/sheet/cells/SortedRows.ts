/**
 * The order in which the rows of tables show. Who sorts one moves no text: its columns get an order of rows of their own,
 * and what stands beside them stays. So whatever is written later belongs to its row, and goes along with it when
 * somebody takes back a sort, or does it again.
 */

import type { Edit } from '../../undo/edits';
import type { Axis, Places } from '../axes/Axis';
import type { CellRange } from './addresses';

/** The ids of its first and its last column. */
export interface Table {
	readonly first: number;
	readonly last: number;
}

interface Sort {
	edit: Edit;
	table: Table;
	/** In their new order. */
	rows: readonly number[];
}

/**
 * That of columns which were sorted together. Each row of the sheet is a place here, in which some row of these columns
 * shows: its own one, as long as nobody has sorted them. Both go by the id of the row.
 */
class Order {
	private readonly rows = new Map<number, number>();
	private readonly places = new Map<number, number>();
	/** The sorts that counted when it was last settled. */
	private counted: readonly Sort[] = [];
	/** By rows, the table with which each was sorted last. Made when a formula asks for it. */
	private tables?: Map<number, Table>;
	/** The places as they follow each other on the sheet, with those that were taken out. */
	inOrder: readonly number[] = [];

	constructor(
		private readonly axis: Axis,
		/** As wide as it is now: people have perhaps written right beside it since. */
		readonly table: { now: Table },
		private sorts: readonly Sort[],
		before?: Order,
	) {
		for (const id of sorts.at(-1)!.rows) this.put(id, id);
		for (const [place, row] of before?.rows ?? []) this.put(place, row);
		this.settle();
	}

	private put(place: number, row: number): void {
		this.rows.set(place, row);
		this.places.set(row, place);
	}

	rowAt(place: number): number {
		return this.rows.get(place) ?? place;
	}

	placeOf(row: number): number {
		return this.places.get(row) ?? row;
	}

	has(place: number): boolean {
		return this.rows.has(place);
	}

	isSortedBy(edit: Edit): boolean {
		return this.sorts.some((sort) => sort.edit === edit);
	}

	/** As it was when a row was put where it is. */
	tableOf(row: number): Table | undefined {
		if (!this.tables) {
			this.tables = new Map();
			for (const { rows, table } of [...this.sinceWhole(this.sorts), ...this.sinceWhole(this.counted)]) {
				for (const each of rows) this.tables.set(each, table);
			}
		}
		return this.tables.get(row);
	}

	/** Whatever was before a sort of all rows makes no difference. */
	private sinceWhole(sorts: readonly Sort[]): readonly Sort[] {
		const last = sorts.findLastIndex(({ rows }) => rows.length === this.rows.size);
		return sorts.slice(Math.max(0, last));
	}

	/** The same with the rows of some places in another order. */
	sorted(edit: Edit, table: { now: Table }, places: readonly number[]): Order {
		const rows = places.map((place) => this.rowAt(place));
		return new Order(this.axis, table, [...this.sorts, { edit, table: table.now, rows }], this);
	}

	noteUndone(): void {
		const { counted } = this;
		const counting = this.sorts.filter(({ edit }) => !edit.undone);
		if (counting.length !== counted.length || counting.some((sort, i) => sort !== counted[i])) this.settle();
	}

	/** The rows follow each other as the sorts want it that count. Those that were taken out keep their place. */
	settle(): void {
		this.counted = this.sorts.filter(({ edit }) => !edit.undone);
		this.tables = undefined;
		this.inOrder = this.axis.inOrder(this.rows);
		let rows = this.inOrder;
		for (const sort of this.sinceWhole(this.counted)) {
			const sorted = new Set(sort.rows);
			const next = sort.rows.values();
			rows = rows.map((row) => (sorted.has(row) ? next.next().value! : row));
		}
		const isThere = (place: number) => this.axis.indexOf(place) !== undefined;
		const present = rows.filter((row) => isThere(this.placeOf(row)));
		for (const [i, place] of this.inOrder.filter(isThere).entries()) this.put(place, present[i]);
	}

	/** Nothing is left of a sort once the next one has put all its rows in order for good. */
	forgetFinal(): void {
		const left: Sort[] = [];
		for (const sort of this.sorts) {
			const { edit, rows } = sort;
			if (edit.isFinal && edit.undone) continue;
			const sorted = new Set(edit.isFinal ? rows : []);
			while (left.at(-1)?.rows.every((row) => sorted.has(row))) left.pop();
			left.push(sort);
		}
		this.sorts = left;
	}
}

export class SortedRows {
	/** By the ids of columns; nothing for those that stand beside a table. */
	private readonly orders = new Map<number, Order | undefined>();

	constructor(
		private readonly columns: Axis,
		private readonly rows: Axis,
	) {}

	/** From one column to another, the rows of these places follow each other now. */
	sort(edit: Edit, first: number, last: number, places: readonly number[]): void {
		const table = { now: { first: this.columns.idAt(first), last: this.columns.idAt(last) } };
		const sorted = new Map<Order | undefined, Order>();
		for (const column of this.columns.allBetween(first, last)) {
			const before = this.orders.get(column);
			if (!sorted.has(before)) {
				const order = before?.sorted(edit, table, places);
				sorted.set(before, order ?? new Order(this.rows, table, [{ edit, table: table.now, rows: places }]));
			}
			this.orders.set(column, sorted.get(before));
		}
	}

	/** Who writes right beside a table makes it wider, if nothing stood there. */
	widen(column: number, place: number, isEmpty: (place: number) => boolean): void {
		if (!this.orders.size || this.orders.has(column)) return;
		const index = this.columns.countBefore(column);
		const beside = [index - 1, index + 1].map((other) => this.orders.get(this.columns.find(other) ?? -1));
		const order = beside.find((each) => each?.has(place));
		if (!order) return;
		const isNew = order.inOrder.every(isEmpty);
		this.orders.set(column, isNew ? order : undefined);
		const [first, last] = this.columnsOf(order.table.now);
		if (isNew && index < first) order.table.now = { ...order.table.now, first: column };
		if (isNew && index > last) order.table.now = { ...order.table.now, last: column };
	}

	/** That a column belongs to now, or did when a row was sorted. */
	tableOf(column: number, row?: number): Table | undefined {
		const order = this.orders.get(column);
		return row === undefined ? order?.table.now : order?.tableOf(row);
	}

	/** The indexes of the first and the last one. */
	columnsOf({ first, last }: Table): [first: number, last: number] {
		return [this.columns.countBefore(first), this.columns.countTo(last) - 1];
	}

	/** The row whose cell of a column shows in a place. */
	rowAt(column: number, place: number): number {
		return this.orders.get(column)?.rowAt(place) ?? place;
	}

	/** Where the cell of a row shows. */
	placeOf(column: number, row: number): number {
		return this.orders.get(column)?.placeOf(row) ?? row;
	}

	/** The row that shows in a place from end to end, if that has one table. */
	wholeRowAt(place: number): number {
		return this.rowAt(this.columnsIn(place)[0] ?? -1, place);
	}

	placeOfWhole(row: number): number {
		return this.placeOf(this.columnsIn(row)[0] ?? -1, row);
	}

	/** For single cells of a column. */
	placesIn(column: number): Places {
		return {
			spanOf: (index) => {
				const row = this.rowAt(column, this.rows.idAt(index));
				return { first: row, last: row };
			},
			findSpan: ({ first }) => {
				const place = this.placeOf(column, first!);
				return this.rows.findSpan({ first: place, last: place });
			},
		};
	}

	/** Cells that lie side by side in a place, by the rows that they are of. */
	stretches(columns: readonly number[], place: number): { row: number; from: number; to: number }[] {
		const stretches = [{ row: this.rowAt(columns[0], place), from: 0, to: columns.length }];
		if (!this.orders.size) return stretches;
		for (const [at, column] of columns.entries()) {
			const row = this.rowAt(column, place);
			const before = stretches.at(-1)!;
			if (row === before.row) continue;
			before.to = at;
			stretches.push({ row, from: at, to: columns.length });
		}
		return stretches;
	}

	has(place: number): boolean {
		for (const order of this.orders.values()) if (order?.has(place)) return true;
		return false;
	}

	/** The sorted columns of a row. */
	columnsIn(place: number): number[] {
		return [...this.orders.keys()].filter((column) => this.orders.get(column)?.has(place));
	}

	/** The rows that an edit has sorted, by their ids. */
	placesOf(edit: Edit): number[] {
		return this.all.flatMap((order) => (order.isSortedBy(edit) ? order.inOrder : []));
	}

	/** The cells that an edit has sorted, column by column. */
	rangesOf(edit: Edit): CellRange[] {
		return Array.from(this.orders).flatMap(([id, order]) => {
			const column = this.columns.indexOf(id);
			const rows = order?.isSortedBy(edit)
				? order.inOrder.flatMap((row) => this.rows.indexOf(row) ?? [])
				: [];
			if (column === undefined || !rows.length) return [];
			return { first: { column, row: rows[0] }, last: { column, row: rows.at(-1)! } };
		});
	}

	private get all(): readonly Order[] {
		return [...new Set([...this.orders.values()].flatMap((order) => order ?? []))];
	}

	noteUndone(): void {
		for (const order of this.all) order.noteUndone();
	}

	/** Rows have been taken out, or have come back. */
	noteMoved(): void {
		for (const order of this.all) order.settle();
	}

	forgetFinal(): void {
		for (const order of this.all) order.forgetFinal();
	}
}
