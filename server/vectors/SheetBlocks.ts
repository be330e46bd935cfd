/**
 * A sheet in blocks of cells, for clients that draw it themselves and for its tiles. Each row of a block is worked out
 * when it is first needed, and again only after something in it has changed.
 */

import type {
	BlockPart,
	BlockPlace,
	IndexShift,
	RowPart,
	SheetBlockUpdate,
} from '../../src/protocol/vectors/sheets';
import type { Order } from '../sheet/axes/Axis';
import type { CellRange } from '../sheet/cells/addresses';
import type { Sheet } from '../sheet/Sheet';
import { drawnBorders, drawnRow, OVERFLOW, shownSize } from './cellPrimitives';
import { shiftsBetween } from './shifts';

export const BLOCK_ROWS = 64;
export const BLOCK_COLUMNS = 16;

/** Rows of blocks: as many as some eighty blocks have. */
const KEPT_ROWS = 5000;
/** What a view has missed beyond these it asks for anew. */
const KEPT_CHANGES = 200;
/** Where more rows have changed, clients ask for those that they show. */
const MOST_ROWS = 64;

interface Change {
	version: number;
	/** Nothing for all of the sheet. */
	rows?: { first: number; last: number };
	firstColumn: number;
	lastColumn: number;
	borders: boolean;
}

/** What has changed since a version. */
export interface News {
	/** More than is worth sending. */
	isWhole: boolean;
	blocks: SheetBlockUpdate[];
}

export class SheetBlocks {
	version = 1;
	/** By row, block column, and whether formulas show. */
	private readonly rows = new Map<string, RowPart | undefined>();
	private readonly borders = new Map<string, BlockPart>();
	private changes: Change[] = [];
	private columnOrder: Order;
	private rowOrder: Order;
	/** Columns and rows that were put in or taken out. */
	readonly shifts: IndexShift[] = [];

	constructor(private readonly sheet: Sheet) {
		this.columnOrder = sheet.columns.order;
		this.rowOrder = sheet.rows.order;
	}

	/** These cells look different, and so may texts that reached into them. */
	noteCells({ first, last }: CellRange, borders = false): void {
		const count = last.row + 1 - first.row;
		if (count > MOST_ROWS) {
			this.noteSheet();
			return;
		}
		const [firstColumn, lastColumn] = [Math.max(0, first.column - OVERFLOW), last.column];
		const rows = { first: first.row, last: last.row };
		this.noteChange({ version: ++this.version, rows, firstColumn, lastColumn, borders });
		for (let row = first.row; row <= last.row; row++) {
			for (let column = blockOf(firstColumn); column <= blockOf(lastColumn); column++) {
				for (const showsCodes of [true, false]) this.rows.delete(keyOf(row, column, showsCodes));
			}
		}
		if (borders) this.borders.clear();
	}

	/** All of it may look different. */
	noteSheet(): void {
		const lastColumn = Number.POSITIVE_INFINITY;
		this.noteChange({ version: ++this.version, firstColumn: 0, lastColumn, borders: true });
		this.rows.clear();
		this.borders.clear();
		const { columns, rows } = this.sheet;
		for (const [axis, before, now] of [
			['columns', this.columnOrder, columns.order],
			['rows', this.rowOrder, rows.order],
		] as const) {
			for (const shift of shiftsBetween(before, now))
				this.shifts.push({ axis, ...shift, version: this.version });
		}
		this.columnOrder = columns.order;
		this.rowOrder = rows.order;
	}

	private noteChange(change: Change): void {
		this.changes.push(change);
		if (this.changes.length > KEPT_CHANGES) this.changes = this.changes.slice(-KEPT_CHANGES / 2);
	}

	block(blockRow: number, blockColumn: number, showsCodes: boolean): SheetBlockUpdate | undefined {
		return this.piece(blockRow, blockColumn, showsCodes, 0, Number.POSITIVE_INFINITY);
	}

	/** Only the rows between two. */
	piece(
		blockRow: number,
		blockColumn: number,
		showsCodes: boolean,
		first: number,
		last: number,
	): SheetBlockUpdate | undefined {
		const place = this.placeOf(blockRow, blockColumn);
		if (!place) return undefined;
		const [from, to] = [Math.max(first, place.startRow), Math.min(last, place.endRow)];
		const piece = this.write(place, from, to, showsCodes, true);
		return { ...piece, rows: piece.rows.filter(({ content }) => content.layers) };
	}

	/** `keys` are the blocks that are held. */
	newsSince(version: number, keys: Iterable<string>, showsCodes: boolean): News {
		const news = this.changes.filter((change) => change.version > version);
		const isWhole =
			news.some(({ rows }) => !rows) || (this.changes.length > 0 && this.changes[0].version > version + 1);
		if (isWhole) return { isWhole, blocks: [] };
		const blocks: SheetBlockUpdate[] = [];
		for (const key of keys) {
			const place = this.placeOf(...readKey(key));
			if (!place) continue;
			const own = news.filter(
				({ rows, firstColumn, lastColumn }) =>
					rows!.first <= place.endRow &&
					rows!.last >= place.startRow &&
					firstColumn <= place.endColumn &&
					lastColumn >= place.startColumn,
			);
			if (!own.length) continue;
			const first = Math.max(place.startRow, Math.min(...own.map(({ rows }) => rows!.first)));
			const last = Math.min(place.endRow, Math.max(...own.map(({ rows }) => rows!.last)));
			const hasBorders = own.some(({ borders }) => borders);
			blocks.push({ ...this.write(place, first, last, showsCodes, hasBorders), from: version });
		}
		return { isWhole, blocks };
	}

	private placeOf(blockRow: number, blockColumn: number): BlockPlace | undefined {
		const { columns, rows } = this.sheet;
		const [startRow, startColumn] = [blockRow * BLOCK_ROWS, blockColumn * BLOCK_COLUMNS];
		if (!(startRow >= 0 && startRow < rows.count && startColumn >= 0 && startColumn < columns.count)) {
			return undefined;
		}
		const endRow = Math.min(startRow + BLOCK_ROWS, rows.count) - 1;
		const endColumn = Math.min(startColumn + BLOCK_COLUMNS, columns.count) - 1;
		return { blockRow, blockColumn, startRow, startColumn, endRow, endColumn };
	}

	/** In a change, rows without anything in them are named too. */
	private write(
		place: BlockPlace,
		first: number,
		last: number,
		showsCodes: boolean,
		hasBorders: boolean,
	): SheetBlockUpdate {
		const { version, sheet } = this;
		const rows: RowPart[] = [];
		for (let row = first; row <= last; row++) {
			rows.push(this.row(place, row, showsCodes) ?? { row, version, content: {} });
		}
		const { startRow, startColumn, endRow, endColumn } = place;
		return {
			...place,
			version,
			bounds: {
				x: [startColumn, 0],
				y: [startRow, 0],
				right: [endColumn, shownSize(sheet, 'column', endColumn)],
				bottom: [endRow, shownSize(sheet, 'row', endRow)],
			},
			rows,
			...(hasBorders && { borders: this.bordersOf(place) }),
		};
	}

	private row(place: BlockPlace, row: number, showsCodes: boolean): RowPart | undefined {
		const key = keyOf(row, place.blockColumn, showsCodes);
		if (this.rows.has(key)) return this.rows.get(key);
		const drawn = drawnRow(this.sheet, row, place, this.version, showsCodes);
		if (this.rows.size >= KEPT_ROWS) this.rows.clear();
		this.rows.set(key, drawn);
		return drawn;
	}

	private bordersOf(place: BlockPlace): BlockPart {
		const key = `${place.blockRow}:${place.blockColumn}`;
		let borders = this.borders.get(key);
		if (!borders) {
			borders = drawnBorders(this.sheet, place, this.version);
			this.borders.set(key, borders);
		}
		return borders;
	}
}

const blockOf = (column: number) => Math.floor(column / BLOCK_COLUMNS);

const keyOf = (row: number, blockColumn: number, showsCodes: boolean) =>
	`${row} ${blockColumn} ${showsCodes}`;

/** As clients name a block: "3:1". */
export function readKey(key: string): [blockRow: number, blockColumn: number] {
	const [row, column] = key.split(':').map(Number);
	return [row, column];
}

const known = new WeakMap<Sheet, SheetBlocks>();

export function blocksOf(sheet: Sheet): SheetBlocks {
	let blocks = known.get(sheet);
	if (!blocks) {
		blocks = new SheetBlocks(sheet);
		known.set(sheet, blocks);
	}
	return blocks;
}
