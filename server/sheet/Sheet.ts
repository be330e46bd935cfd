/** One sheet of a spreadsheet: its cells, and where they stand. Rows are all of one height. Lengths are twips. */

import type { RawRectangle } from '../../src/protocol/rectangles';
import { widthOf } from '../layout/fonts';
import type { Edit } from '../text/TextModel';
import type { StoredSheet } from './csv';

export const ROW_HEIGHT = 255;
export const FONT_SIZE = 200;
/** Between a cell's edge and its text. */
export const PADDING = 40;
const COLUMN_WIDTH = 1275;
const WIDEST_COLUMN = 4500;
/** Columns are as wide as the texts in their first rows. */
const MEASURED_ROWS = 100;
/** Empty ones that follow the last with a content, and how many there are at least. */
const SPARE = 20;
const FEWEST_ROWS = 100;
const FEWEST_COLUMNS = 26;

/** A cell by its numbers, which count from 0. */
export interface Address {
	column: number;
	row: number;
}

/** What somebody has written into a cell. */
interface Entry {
	edit: Edit;
	text: string;
}

export class Sheet {
	readonly name: string;
	private readonly rows: string[][];
	/** The edits of each cell in their order. As in a text, those that were undone don't count. */
	private readonly entries = new Map<string, Entry[]>();
	/** Where each column begins, and the last one ends. */
	private readonly lefts = [0];
	private usedRows: number;
	private usedColumns = 0;

	constructor({ name, rows }: StoredSheet) {
		this.name = name;
		this.rows = rows;
		this.usedRows = rows.length;
		for (const row of rows) this.usedColumns = Math.max(this.usedColumns, row.length);
		for (let column = 0; column < this.usedColumns; column++) {
			let width = COLUMN_WIDTH;
			for (const row of rows.slice(0, MEASURED_ROWS)) {
				let textWidth = 4 * PADDING;
				for (const character of row[column] ?? '') textWidth += widthOf(character, 1, FONT_SIZE);
				width = Math.max(width, Math.min(WIDEST_COLUMN, Math.ceil(textWidth)));
			}
			this.lefts.push(this.lefts[column] + width);
		}
	}

	get rowCount(): number {
		return Math.max(FEWEST_ROWS, this.usedRows + SPARE);
	}

	get columnCount(): number {
		return Math.max(FEWEST_COLUMNS, this.usedColumns + SPARE);
	}

	get size(): { width: number; height: number } {
		return { width: this.leftOf(this.columnCount), height: this.rowCount * ROW_HEIGHT };
	}

	textAt({ column, row }: Address): string {
		const entry = this.entries.get(`${column},${row}`)?.findLast(({ edit }) => !edit.undone);
		return entry?.text ?? this.rows[row]?.[column] ?? '';
	}

	write(edit: Edit, at: Address, text: string): void {
		const key = `${at.column},${at.row}`;
		this.entries.set(key, [...(this.entries.get(key) ?? []), { edit, text }]);
		this.usedRows = Math.max(this.usedRows, at.row + 1);
		this.usedColumns = Math.max(this.usedColumns, at.column + 1);
	}

	/** The cells that an edit has written. */
	cellsOf(edit: Edit): Address[] {
		return [...this.entries]
			.filter(([, entries]) => entries.some((entry) => entry.edit === edit))
			.map(([key]) => key.split(',').map(Number))
			.map(([column, row]) => ({ column, row }));
	}

	leftOf(column: number): number {
		const measured = Math.min(column, this.lefts.length - 1);
		return this.lefts[measured] + (column - measured) * COLUMN_WIDTH;
	}

	areaOf({ column, row }: Address): RawRectangle {
		const left = this.leftOf(column);
		return [left, row * ROW_HEIGHT, this.leftOf(column + 1) - left, ROW_HEIGHT];
	}

	/** The cell at a place, or the nearest one. */
	cellAt(x: number, y: number): Address {
		const behind = this.lefts.findIndex((left) => left > x);
		const end = this.lefts.length - 1;
		const column = behind < 0 ? end + Math.floor((x - this.lefts[end]) / COLUMN_WIDTH) : behind - 1;
		return this.nearest({ column, row: Math.floor(y / ROW_HEIGHT) });
	}

	nearest({ column, row }: Address): Address {
		return {
			column: Math.max(0, Math.min(column, this.columnCount - 1)),
			row: Math.max(0, Math.min(row, this.rowCount - 1)),
		};
	}

	/** Everything that is written on it. */
	toStored(): StoredSheet {
		const rows = this.rows.map((row) => [...row]);
		for (const key of this.entries.keys()) {
			const [column, row] = key.split(',').map(Number);
			while (rows.length <= row) rows.push([]);
			while (rows[row].length <= column) rows[row].push('');
			rows[row][column] = this.textAt({ column, row });
		}
		return { name: this.name, rows };
	}
}
