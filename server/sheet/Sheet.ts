/** One sheet of a spreadsheet: its cells, and where they stand. Lengths are print twips, unless a scale is given. */

import type { SheetDimension } from '../../src/geometry/sheet/SheetDimension';
import { SheetGeometry } from '../../src/geometry/sheet/SheetGeometry';
import { IndexDirection } from '../../src/geometry/sheet/SpanList';
import type { RawRectangle } from '../../src/protocol/rectangles';
import type { SheetPart } from '../../src/protocol/session';
import { widthOf } from '../layout/fonts';
import { hexOf, lookOf } from '../text/letterLooks';
import { type Edit, Mark } from '../text/TextModel';
import { Axis } from './Axis';
import type { Address, CellRange } from './addresses';
import { Borders } from './Borders';
import type { Calculator } from './Calculator';
import type { StoredSheet } from './csv';
import { Formats } from './Formats';
import { isFormula } from './formulas';
import { KeptFormula } from './KeptFormula';
import { writeNumber } from './numberFormats';
import { Tables } from './Tables';

export const ROW_HEIGHT = 255;
export const FONT_SIZE = 200;
/** Between a cell's edge and its text. */
export const PADDING = 40;
const COLUMN_WIDTH = 1275;
const WIDEST_COLUMN = 4500;
/** Columns are as wide as the texts in their first rows. */
const MEASURED_ROWS = 100;
/** For places in print twips, which are the same at each. */
const ANY_SCALE = 15;
/** How many a sheet has. */
const COLUMNS = 1024;
const ROWS = 1_048_576;
/** Empty ones that can be scrolled to behind the last with a content, and how many can be at least. */
const SPARE = 5;
const FEWEST_ROWS = 100;
const FEWEST_COLUMNS = 26;

/** Those stand at the right edge of their cells. */
const NUMBER = /^[-+]?\d[\d.,]*( ?[%€$£])?$/;

/** What somebody has written into a cell. */
interface Entry {
	edit: Edit;
	text: string;
	/** Since cells were first moved. */
	formula?: KeptFormula;
}

export class Sheet {
	name: string;
	isHidden = false;
	isProtected = false;
	/** Of its tab: six digits, or nothing. */
	colour = '';
	readonly columns = new Axis(COLUMNS, COLUMN_WIDTH);
	readonly rows = new Axis(ROWS, ROW_HEIGHT);
	readonly borders = new Borders(this);
	readonly formats = new Formats(this);
	readonly tables = new Tables(this);
	/** The last that stay in place, by their ids. */
	private lastFrozen: Partial<Address> = {};
	/** As they were stored, by the ids of row and column. */
	private readonly texts: string[][];
	/** The same rows in the order that their columns have now. */
	private readonly arranged = new Map<string[], string[]>();
	/** The edits of each cell in their order, by its ids. As in a text, those that were undone don't count. */
	private readonly entries = new Map<string, Entry[]>();
	/** The cells that show their formula, because somebody is writing it. */
	private readonly open = new Set<string>();
	/** The last with a content, by their ids. */
	private lastUsed: Partial<Address> = {};
	/** Formulas that were stored have entries too. */
	private keepsStored = false;
	/** Where the cells lie at each scale at which somebody looks at them, and what that was made of. */
	private readonly places = new Map<number, SheetGeometry>();
	private placed: unknown[] = [];

	constructor(
		{ name, rows }: StoredSheet,
		/** What it is known by, wherever it is moved. */
		readonly hash: string,
		private readonly calculator: Calculator,
	) {
		this.name = name;
		this.texts = rows;
		let width = 0;
		for (const texts of rows) width = Math.max(width, texts.length);
		if (width) this.use({ column: width - 1, row: rows.length - 1 });
		// The first row tells what stands below it.
		const heading = { first: { column: 0, row: 0 }, last: { column: COLUMNS - 1, row: 0 } };
		this.formats.change({}, heading, (format) => ({ ...format, marks: format.marks | Mark.bold }));
		for (let column = 0; column < this.usedColumns; column++) {
			const widths = rows
				.slice(0, MEASURED_ROWS)
				// Results may need other sheets, which come later.
				.map(({ [column]: text = '' }) => widthOfText(isFormula(text) ? '' : text, Mark.bold) + 4 * PADDING);
			const widest = Math.ceil(Math.min(WIDEST_COLUMN, Math.max(0, ...widths)));
			if (widest > COLUMN_WIDTH) this.columns.resize(column, widest);
		}
	}

	/** As the client lists it. */
	get status(): SheetPart {
		const { name, hash, isHidden, isProtected, colour } = this;
		return {
			name,
			hash,
			visible: isHidden ? 0 : 1,
			...(isProtected && { protected: 1 }),
			...(colour && { color: colour }),
		};
	}

	/** As far as there is something to see, and a bit further. */
	get size(): { width: number; height: number } {
		const column = Math.max(FEWEST_COLUMNS, this.usedColumns + SPARE) - 1;
		const row = Math.max(FEWEST_ROWS, this.usedRows + SPARE) - 1;
		const [left, top, width, height] = this.areaOf(this.nearest({ column, row }));
		return { width: left + width, height: top + height };
	}

	private get usedRows(): number {
		return this.rows.countTo(this.lastUsed.row);
	}

	private get usedColumns(): number {
		return this.columns.countTo(this.lastUsed.column);
	}

	private use({ column, row }: Address): void {
		if (column >= this.usedColumns) this.lastUsed.column = this.columns.idAt(column);
		if (row >= this.usedRows) this.lastUsed.row = this.rows.idAt(row);
	}

	/** The first column and the first row that scroll. */
	get frozen(): Address {
		const { column, row } = this.lastFrozen;
		return { column: this.columns.countTo(column), row: this.rows.countTo(row) };
	}

	set frozen({ column, row }: Address) {
		this.lastFrozen = {
			column: column ? this.columns.idAt(column - 1) : undefined,
			row: row ? this.rows.idAt(row - 1) : undefined,
		};
	}

	/** The last row and the last column with a content. */
	get end(): Address {
		return { column: Math.max(0, this.usedColumns - 1), row: Math.max(0, this.usedRows - 1) };
	}

	/** What is written in a cell. */
	textAt(at: Address): string {
		const [column, row] = [this.columns.find(at.column), this.rows.find(at.row)];
		if (column === undefined || row === undefined) return '';
		const entry = this.entries.size
			? this.entries.get(`${column},${row}`)?.findLast(({ edit }) => !edit.undone)
			: undefined;
		return entry?.text ?? this.texts[row]?.[column] ?? '';
	}

	/** What a cell shows: the result, where it has a formula. */
	shownAt(at: Address): string {
		const text = this.textAt(at);
		return isFormula(text) && !this.isOpen(at) ? this.calculator.shownAt(this, at) : text;
	}

	/** Why its formula has failed. */
	errorAt(at: Address): string | undefined {
		return isFormula(this.textAt(at)) && !this.isOpen(at) ? this.calculator.errorAt(this, at) : undefined;
	}

	/** The same as it is painted: a number in the format of its cell. */
	writtenAt(at: Address): string {
		const text = this.shownAt(at);
		return this.isOpen(at) ? text : writeNumber(text, this.formats.at(at).number);
	}

	/** The colour behind a cell, if it has one. */
	fillAt(at: Address): string | undefined {
		const { fill } = this.formats.at(at);
		if (fill !== undefined) return hexOf(fill);
		const ofTable = this.tables.fillAt(at);
		return ofTable && `#${ofTable}`;
	}

	/** What a cell may hold, where the first row says so: below "Milk (cow|oat)", either of them. */
	choicesAt({ column, row }: Address): string[] {
		const heading = row > 0 ? this.textAt({ column, row: 0 }) : '';
		return /\(([^()]*\|[^()]*)\)$/.exec(heading)?.[1].split('|') ?? [];
	}

	/** A later text of the same edit takes the place of the earlier one. */
	write(edit: Edit, at: Address, text: string): void {
		const entries = this.entries.get(this.keyOf(at))?.filter((entry) => entry.edit !== edit) ?? [];
		this.entries.set(this.keyOf(at), [...entries, { edit, text }]);
		this.use(at);
	}

	/** Whether nobody has written anything into a column or row, by its id, or does so now. */
	isEmptyAlong(along: keyof Address, id: number): boolean {
		const [axis, across] =
			along === 'column' ? [this.columns, 'row' as const] : [this.rows, 'column' as const];
		const index = axis.indexOf(id);
		if (index === undefined) return true;
		for (let other = 0; other <= this.end[across]; other++) {
			const at = { column: other, row: other, [along]: index };
			if (this.textAt(at) || this.isOpen(at)) return false;
		}
		return true;
	}

	/** Somebody begins to write in a cell, or ends it. */
	setOpen(at: Address, isOpen: boolean): void {
		if (isOpen) this.open.add(this.keyOf(at));
		else this.open.delete(this.keyOf(at));
	}

	isOpen(at: Address): boolean {
		return this.open.has(this.keyOf(at));
	}

	/** The cells that somebody is writing in. */
	get openCells(): Address[] {
		return [...this.open].flatMap((key) => this.readKey(key) ?? []);
	}

	/** The cells that an edit has written. */
	cellsOf(edit: Edit): Address[] {
		return [...this.entries]
			.filter(([, entries]) => entries.some((entry) => entry.edit === edit))
			.flatMap(([key]) => this.readKey(key) ?? []);
	}

	/** Cells are about to move, here or on another sheet. */
	keepFormulas(sheetNamed: (name: string) => Sheet | undefined): void {
		if (!this.keepsStored) this.keepStoredFormulas();
		for (const entries of this.entries.values()) {
			for (const entry of entries) {
				if (entry.formula || !isFormula(entry.text)) continue;
				entry.formula = new KeptFormula(entry.text, (name) => (name === undefined ? this : sheetNamed(name)));
			}
		}
	}

	private keepStoredFormulas(): void {
		for (const [row, texts] of this.texts.entries()) {
			for (const [column, text] of texts.entries()) {
				if (!isFormula(text)) continue;
				const key = `${column},${row}`;
				this.entries.set(key, [{ edit: {}, text }, ...(this.entries.get(key) ?? [])]);
			}
		}
		this.keepsStored = true;
	}

	/** Cells have moved: formulas name them as they are called now. */
	renameCells(): void {
		this.arranged.clear();
		for (const entries of this.entries.values()) {
			for (const entry of entries) if (entry.formula) entry.text = entry.formula.text;
		}
	}

	/** Where its cells lie on tiles of a scale. */
	placesAt(twipsPerPixel: number): SheetGeometry {
		const [columns, rows] = [this.columns.report, this.rows.report];
		if (columns !== this.placed[0] || rows !== this.placed[1]) this.places.clear();
		this.placed = [columns, rows];
		let geometry = this.places.get(twipsPerPixel);
		if (!geometry) {
			geometry = new SheetGeometry();
			geometry.setTileGeometryData(twipsPerPixel, twipsPerPixel, 1);
			geometry.update({ ...this.geometry, part: 0 });
			this.places.set(twipsPerPixel, geometry);
		}
		return geometry;
	}

	/** For the client. */
	get geometry() {
		return {
			hash: this.hash,
			maxtiledcolumn: String(COLUMNS - 1),
			maxtiledrow: String(ROWS - 1),
			columns: this.columns.report,
			rows: this.rows.report,
		};
	}

	areaOf(at: Address): RawRectangle {
		return this.areaBetween({ first: at, last: at });
	}

	areaBetween({ first, last }: CellRange): RawRectangle {
		const [from, to] = [first, last].map(({ column, row }) => ({ x: column, y: row }));
		return this.placesAt(ANY_SCALE).getCellsArea(from, to, 'printtwips');
	}

	/** Where a line of a cell's text begins. */
	textLeftOf(at: Address, line = this.writtenAt(at)): number {
		const [left, , width] = this.areaOf(at);
		const { marks, across = this.isNumberAt(at) ? 'right' : 'left' } = this.formats.at(at);
		if (across === 'left') return left + PADDING;
		const free = width - 2 * PADDING - widthOfText(line, marks);
		return left + PADDING + (across === 'center' ? Math.max(0, free / 2) : free);
	}

	isNumberAt(at: Address): boolean {
		const text = this.shownAt(at);
		return NUMBER.test(text) || this.writtenAt(at) !== text;
	}

	nearest({ column, row }: Address): Address {
		return {
			column: Math.max(0, Math.min(column, COLUMNS - 1)),
			row: Math.max(0, Math.min(row, ROWS - 1)),
		};
	}

	/** The same cell. Where its column or row is hidden, the next that shows. */
	nearestShown({ column, row }: Address): Address {
		const places = this.placesAt(ANY_SCALE);
		return {
			column: nextShown(places.getColumnsGeometry(), column),
			row: nextShown(places.getRowsGeometry(), row),
		};
	}

	toStored(): StoredSheet {
		/** How far people have written in each row. */
		const ends = new Map<number, number>();
		for (const key of this.entries.keys()) {
			const at = this.readKey(key);
			if (at) ends.set(at.row, Math.max(ends.get(at.row) ?? 0, at.column + 1));
		}
		const rows = Array.from({ length: this.usedRows }, (_, row) => {
			const stored = this.arrange(this.texts[this.rows.find(row) ?? -1] ?? []);
			const end = ends.get(row);
			if (!end) return stored;
			return Array.from({ length: Math.max(stored.length, end) }, (_, column) =>
				this.textAt({ column, row }),
			);
		});
		return { name: this.name, rows };
	}

	private arrange(texts: string[]): string[] {
		if (this.columns.isInOrder || !texts.length) return texts;
		let arranged = this.arranged.get(texts);
		if (!arranged) {
			const length = this.columns.countTo(texts.length - 1);
			arranged = Array.from({ length }, (_, column) => texts[this.columns.find(column)!] ?? '');
			this.arranged.set(texts, arranged);
		}
		return arranged;
	}

	/** The same sheet once more. */
	copy(name: string, hash: string): Sheet {
		const copy = new Sheet({ name, rows: this.toStored().rows }, hash, this.calculator);
		copy.colour = this.colour;
		copy.columns.takeLook(this.columns);
		copy.rows.takeLook(this.rows);
		copy.borders.takeFrom(this.borders);
		copy.formats.takeFrom(this.formats);
		copy.tables.takeFrom(this.tables);
		copy.frozen = this.frozen;
		return copy;
	}

	private keyOf({ column, row }: Address): string {
		return `${this.columns.idAt(column)},${this.rows.idAt(row)}`;
	}

	/** Nothing for a cell whose column or row has been taken out. */
	private readKey(key: string): Address | undefined {
		const [columnId, rowId] = key.split(',').map(Number);
		const [column, row] = [this.columns.indexOf(columnId), this.rows.indexOf(rowId)];
		return column === undefined || row === undefined ? undefined : { column, row };
	}
}

function nextShown(dimension: SheetDimension, index: number): number {
	const next = dimension.getNextVisibleIndex(index - 1, IndexDirection.Forward);
	return next >= 0 ? next : Math.max(0, dimension.getNextVisibleIndex(index, IndexDirection.Backward));
}

/** Of a column, for its widest text. An empty one stays as it is. */
export function optimalWidth(sheet: Sheet, column: number): number {
	let width = 0;
	for (let row = 0; row <= sheet.end.row; row++) {
		const at = { column, row };
		width = Math.max(width, widthOfText(sheet.writtenAt(at), sheet.formats.at(at).marks));
	}
	return width ? width + 2 * PADDING : sheet.columns.sizeOf(column);
}

/** Of letters, in twips. */
export function sizeOf(marks: number): number {
	const { size } = lookOf(marks);
	return size === undefined ? FONT_SIZE : size * 20;
}

export function widthOfText(text: string, marks: number): number {
	const size = sizeOf(marks);
	let width = 0;
	for (const character of text) width += widthOf(character, marks, size);
	return width;
}
