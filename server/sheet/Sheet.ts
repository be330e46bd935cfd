/** One sheet of a spreadsheet: its cells, and where they stand. Rows are all of one height. Lengths are twips. */

import type { RawRectangle } from '../../src/protocol/rectangles';
import { widthOf } from '../layout/fonts';
import { type Edit, Mark } from '../text/TextModel';
import type { Address, CellRange } from './addresses';
import { Borders } from './Borders';
import type { StoredSheet } from './csv';
import { calculate, isFormula } from './formulas';
import { Tables } from './Tables';

export const ROW_HEIGHT = 255;
export const FONT_SIZE = 200;
/** Between a cell's edge and its text. */
const PADDING = 40;
const COLUMN_WIDTH = 1275;
const WIDEST_COLUMN = 4500;
/** Columns are as wide as the texts in their first rows. */
const MEASURED_ROWS = 100;
/** Empty ones that follow the last with a content, and how many there are at least. */
const SPARE = 20;
const FEWEST_ROWS = 100;
const FEWEST_COLUMNS = 26;

/** Those stand at the right edge of their cells. */
const NUMBER = /^[-+]?\d[\d.,]*( ?[%€$£])?$/;

/** What somebody has written into a cell. */
interface Entry {
	edit: Edit;
	text: string;
}

export class Sheet {
	readonly name: string;
	readonly borders = new Borders();
	readonly tables = new Tables();
	private readonly rows: string[][];
	/** The edits of each cell in their order, by its name. As in a text, those that were undone don't count. */
	private readonly entries = new Map<string, Entry[]>();
	/** The cells that show their formula, because somebody is writing it. */
	private readonly open = new Set<string>();
	private readonly formulaKeys = new Set<string>();
	/** Where each column begins, and the last one ends. */
	private readonly lefts = [0];
	private usedRows: number;
	private usedColumns = 0;

	constructor({ name, rows }: StoredSheet) {
		this.name = name;
		this.rows = rows;
		this.usedRows = rows.length;
		for (const [row, texts] of rows.entries()) {
			this.usedColumns = Math.max(this.usedColumns, texts.length);
			for (const [column, text] of texts.entries()) {
				if (isFormula(text)) this.formulaKeys.add(keyOf({ column, row }));
			}
		}
		for (let column = 0; column < this.usedColumns; column++) {
			const widths = rows
				.slice(0, MEASURED_ROWS)
				.map((_, row) => widthOfText(this.shownAt({ column, row }), Mark.bold) + 4 * PADDING);
			const width = Math.min(WIDEST_COLUMN, Math.max(COLUMN_WIDTH, ...widths));
			this.lefts.push(this.lefts[column] + Math.ceil(width));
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

	/** The last row and the last column with a content. */
	get end(): Address {
		return { column: Math.max(0, this.usedColumns - 1), row: Math.max(0, this.usedRows - 1) };
	}

	/** What is written in a cell. */
	textAt(at: Address): string {
		const entry = this.entries.size
			? this.entries.get(keyOf(at))?.findLast(({ edit }) => !edit.undone)
			: undefined;
		return entry?.text ?? this.rows[at.row]?.[at.column] ?? '';
	}

	/** What a cell shows: the result, where it has a formula. */
	shownAt(at: Address): string {
		const text = this.textAt(at);
		return isFormula(text) && !this.open.has(keyOf(at)) ? calculate(this, text) : text;
	}

	/** What a cell may hold, where the first row says so: below "Milk (cow|oat)", either of them. */
	choicesAt({ column, row }: Address): string[] {
		const heading = row > 0 ? this.textAt({ column, row: 0 }) : '';
		return /\(([^()]*\|[^()]*)\)$/.exec(heading)?.[1].split('|') ?? [];
	}

	/** The cells in which somebody has written a formula, or that came with one. */
	get formulas(): Address[] {
		return [...this.formulaKeys].map(readKey);
	}

	/** A later text of the same edit takes the place of the earlier one. */
	write(edit: Edit, at: Address, text: string): void {
		const entries = this.entries.get(keyOf(at))?.filter((entry) => entry.edit !== edit) ?? [];
		this.entries.set(keyOf(at), [...entries, { edit, text }]);
		if (isFormula(text)) this.formulaKeys.add(keyOf(at));
		this.usedRows = Math.max(this.usedRows, at.row + 1);
		this.usedColumns = Math.max(this.usedColumns, at.column + 1);
	}

	/** Somebody begins to write in a cell, or ends it. */
	setOpen(at: Address, isOpen: boolean): void {
		if (isOpen) this.open.add(keyOf(at));
		else this.open.delete(keyOf(at));
	}

	/** The cells that somebody is writing in. */
	get openCells(): Address[] {
		return [...this.open].map(readKey);
	}

	/** The cells that an edit has written. */
	cellsOf(edit: Edit): Address[] {
		return [...this.entries]
			.filter(([, entries]) => entries.some((entry) => entry.edit === edit))
			.map(([key]) => readKey(key));
	}

	leftOf(column: number): number {
		const measured = Math.min(column, this.lefts.length - 1);
		return this.lefts[measured] + (column - measured) * COLUMN_WIDTH;
	}

	/** Where its columns and rows lie, for the client. */
	get geometry() {
		const [lastColumn, lastRow] = [this.columnCount - 1, this.rowCount - 1];
		const { lefts } = this;
		const measured = lefts.slice(1).map((end, column) => `${end - lefts[column]}:${column} `);
		const allShow = (last: number) => ({ hidden: `0:${last} `, filtered: `0:${last} ` });
		return {
			maxtiledcolumn: String(lastColumn),
			maxtiledrow: String(lastRow),
			columns: { sizes: `${measured.join('')}${COLUMN_WIDTH}:${lastColumn} `, ...allShow(lastColumn) },
			rows: { sizes: `${ROW_HEIGHT}:${lastRow} `, ...allShow(lastRow) },
		};
	}

	areaOf({ column, row }: Address): RawRectangle {
		return this.areaBetween({ first: { column, row }, last: { column, row } });
	}

	areaBetween({ first, last }: CellRange): RawRectangle {
		const [left, top] = [this.leftOf(first.column), first.row * ROW_HEIGHT];
		return [left, top, this.leftOf(last.column + 1) - left, (last.row + 1) * ROW_HEIGHT - top];
	}

	/** Where the text of a cell begins. */
	textLeftOf(at: Address): number {
		const text = this.shownAt(at);
		const [left, , width] = this.areaOf(at);
		return NUMBER.test(text) ? left + width - PADDING - widthOfText(text, marksOf(at)) : left + PADDING;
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

	toStored(): StoredSheet {
		const rows = [...this.rows];
		for (const key of this.entries.keys()) {
			const { column, row } = readKey(key);
			while (rows.length <= row) rows.push([]);
			rows[row] = [...rows[row]];
			while (rows[row].length <= column) rows[row].push('');
			rows[row][column] = this.textAt({ column, row });
		}
		return { name: this.name, rows };
	}
}

/** The first row tells what stands below it. */
export function marksOf({ row }: Address): number {
	return row === 0 ? Mark.bold : 0;
}

export function widthOfText(text: string, marks: number): number {
	let width = 0;
	for (const character of text) width += widthOf(character, marks, FONT_SIZE);
	return width;
}

function keyOf({ column, row }: Address): string {
	return `${column},${row}`;
}

function readKey(key: string): Address {
	const [column, row] = key.split(',').map(Number);
	return { column, row };
}
