/**
 * What people have written into the cells of a sheet. As in a text, nothing is ever taken out: each cell has its edits,
 * and those that were undone don't count. Cells go by the ids of their column and row, and so move along with them. In a
 * sorted table they show in the places of other rows.
 */

import type { Edit } from '../../undo/edits';
import { Axis } from '../axes/Axis';
import { formulaInRow, isFormula, withRenamedSheet } from '../formulas/formulas';
import { KeptFormula, type NamedSheets } from '../formulas/KeptFormula';
import { kept, readDate, written } from '../formulas/languages';
import { fromPercent, inPercent } from '../looks/numberFormats';
import { type Address, type CellRange, isSame, onlyCell } from './addresses';
import { KeptCells } from './KeptCells';
import { SortedRows, type Table } from './SortedRows';

export const COLUMN_WIDTH = 1275;
export const ROW_HEIGHT = 255;
/** How many a sheet has. */
export const COLUMNS = 1024;
export const ROWS = 1_048_576;

/** Texts for a cell and those behind it in its row. */
export interface Line {
	at: Address;
	texts: readonly string[];
}

/** What somebody has written into cells of a row that lay side by side. Nothing else is kept of a hundred thousand lines. */
interface Entry {
	edit: Edit;
	/** The ids of their columns. Entries that were written together share them. */
	columns: readonly number[];
	texts: readonly string[];
	/** The row in whose place it was written, if that was sorted: formulas read as they do there, in that table. */
	place?: number;
	table?: Table;
	/** How its author has written the only text, where its language would write it otherwise. */
	own?: OwnText;
	/** Since cells were first moved. */
	formulas?: FormulasOfRow;
}

interface OwnText {
	text: string;
	language: string;
	formula?: KeptFormula;
}

/** By their places among the texts. */
type FormulasOfRow = readonly (readonly [place: number, formula: KeptFormula])[];

const none: FormulasOfRow = [];

/** Their places in stored rows and in entries. */
export type NamesakeFormulas = ReadonlyMap<unknown, ReadonlySet<number>>;

export class WrittenCells {
	readonly columns = new Axis(COLUMNS, COLUMN_WIDTH);
	readonly rows = new Axis(ROWS, ROW_HEIGHT);
	readonly sorted = new SortedRows(this.columns, this.rows);
	/** Stored rows in the order that their columns have now. */
	private readonly arranged = new Map<string[], string[]>();
	/** By the ids of rows, in their order. Of those that have a cell, the last counts that isn't undone. */
	private readonly entries = new Map<number, readonly Entry[]>();
	/** What shows in rows that people have written in or sorted, by their ids, until something changes there. */
	private readonly wholeRows = new Map<number, string[]>();
	/** The cells that show their formula, because people are writing it: in the language of who has begun. */
	private readonly open = new Map<string, { language: string; writers: number }>();
	/** The last with a content, by their ids. */
	private lastUsed: Partial<Address> = {};
	/** By the ids of rows. Since cells were first moved. */
	private storedFormulas?: Map<number, FormulasOfRow>;

	constructor(
		/** As they were stored, by the ids of row and column. */
		private texts: string[][],
	) {
		let width = 0;
		for (const texts of this.texts) width = Math.max(width, texts.length);
		if (width) this.use({ column: width - 1, row: this.texts.length - 1 });
		// Rows without any cell are as good as none, and have no ids.
		else this.texts = [];
	}

	/** Dates that a file has as people write them become those that cells count with. */
	readDates(language: string): void {
		const read = (text: string) => (text.includes('/') && readDate(text, language)) || text;
		for (const [row, texts] of this.texts.entries()) {
			if (texts.some((text) => read(text) !== text)) this.texts[row] = texts.map(read);
		}
	}

	protected get usedRows(): number {
		return this.rows.countTo(this.lastUsed.row);
	}

	protected get usedColumns(): number {
		return this.columns.countTo(this.lastUsed.column);
	}

	private use({ column, row }: Address): void {
		if (column >= this.usedColumns) this.lastUsed.column = this.columns.idAt(column);
		if (row >= this.usedRows) this.lastUsed.row = this.rows.idAt(row);
	}

	/** The last row and the last column with a content. */
	get end(): Address {
		return { column: Math.max(0, this.usedColumns - 1), row: Math.max(0, this.usedRows - 1) };
	}

	/** What is written in a cell, in English. */
	textAt(at: Address): string {
		const [column, row] = [this.columns.find(at.column), this.rows.find(at.row)];
		return column === undefined || row === undefined ? '' : this.textOf(column, row);
	}

	/** What is written in a cell, in the language of its people. All who write in a cell see one text there. */
	ownTextAt(at: Address, language = ''): string {
		const spoken = this.open.get(this.keyOf(at))?.language ?? language;
		const { column, place, row } = this.idsAt(at);
		const { own, place: writtenIn = row } = this.entryOf(column, row) ?? {};
		if (own?.language === spoken && (writtenIn === place || !isFormula(own.text))) return own.text;
		return this.toOwn(at, this.textAt(at), spoken);
	}

	private toOwn(at: Address, text: string, language: string): string {
		return written(this.isForPercents(at) ? inPercent(text) : text, language);
	}

	/** Whoever writes 5 there means 5%. */
	protected isForPercents(_at: Address): boolean {
		return false;
	}

	/** What shows in a cell, by the ids of column and row. */
	private textOf(column: number, place: number): string {
		const row = this.sorted.rowAt(column, place);
		const entry = this.entryOf(column, row);
		const text = entry ? entry.texts[placeIn(entry, column)] : (this.texts[row]?.[column] ?? '');
		const writtenIn = entry?.place ?? row;
		if (writtenIn === place || !isFormula(text)) return text;
		const by = this.rows.countBefore(place) - this.rows.countBefore(writtenIn);
		const table = entry?.table ?? this.sorted.tableOf(column, row);
		return table ? formulaInRow(text, by, ...this.sorted.columnsOf(table)) : text;
	}

	private entryOf(column: number, row: number): Entry | undefined {
		const entries = this.entries.get(row);
		if (!entries) return undefined;
		for (let i = entries.length - 1; i >= 0; i--) {
			if (!entries[i].edit.undone && placeIn(entries[i], column) >= 0) return entries[i];
		}
		return undefined;
	}

	/** A later text of the same edit takes the place of the earlier one. */
	write(edit: Edit, lines: readonly Line[], own?: OwnText): void {
		let columns: readonly number[] = [];
		for (const { at, texts } of lines) {
			const first = this.columns.idAt(at.column);
			if (columns[0] !== first || columns.length !== texts.length) {
				columns = texts.map((_, i) => this.columns.idAt(at.column + i));
			}
			const place = this.rows.idAt(at.row);
			for (const column of columns) this.widenTable(column, place);
			for (const { row, from, to } of this.sorted.stretches(columns, place)) {
				const isAll = to - from === columns.length;
				const entry: Entry = {
					edit,
					columns: isAll ? columns : columns.slice(from, to),
					texts: isAll ? texts : texts.slice(from, to),
				};
				if (row !== place) {
					entry.place = place;
					entry.table = this.sorted.tableOf(columns[from]);
				}
				if (own) entry.own = own;
				this.add(row, entry);
			}
			this.wholeRows.delete(place);
			this.use({ column: at.column + texts.length - 1, row: at.row });
		}
	}

	private widenTable(column: number, place: number): void {
		this.sorted.widen(column, place, (row) => !this.textOf(column, row));
	}

	private add(row: number, entry: Entry): void {
		const earlier = this.entries.get(row)?.filter((other) => {
			return other.edit !== entry.edit || other.columns.length > 1 || placeIn(entry, other.columns[0]) < 0;
		});
		this.entries.set(row, earlier ? [...earlier, entry] : [entry]);
	}

	/** The rows of a table follow each other in another order now: `rows` has where each of them stood. */
	sort(edit: Edit, { first, last }: CellRange, rows: readonly number[]): void {
		const places = rows.map((row) => this.rows.idAt(row));
		this.sorted.sort(edit, first.column, last.column, places);
		this.wholeRows.clear();
	}

	/** What people write in an open cell. */
	writeOwn(edit: Edit, at: Address, text: string): void {
		const { language = '' } = this.open.get(this.keyOf(at)) ?? {};
		const read = kept(text, language);
		const inEnglish = this.isForPercents(at) ? fromPercent(read) : read;
		const own = this.toOwn(at, inEnglish, language) === text ? undefined : { text, language };
		this.write(edit, [{ at, texts: [inEnglish] }], own);
	}

	/** Of columns or rows that people have put in, by their ids: those in which nobody has written, or does so now. */
	emptyAmong(along: keyof Address, ids: readonly number[]): number[] {
		const empty = new Set(ids);
		for (const key of this.open.keys()) empty.delete(this.placeOf(key)[along]);
		if (along === 'row') {
			const columns = this.columns.allBetween(0, this.end.column);
			return [...empty].filter((row) => columns.every((column) => !this.textOf(column, row)));
		}
		for (const [row, entries] of this.entries) {
			for (const { columns } of entries) {
				for (const column of columns) {
					if (empty.has(column) && this.textOf(column, this.sorted.placeOf(column, row)))
						empty.delete(column);
				}
			}
		}
		return [...empty];
	}

	/** The columns or rows in which an edit has written, by their ids. */
	writtenBy(edit: Edit, along: keyof Address): Set<number> {
		const ids = new Set<number>(along === 'row' ? this.sorted.placesOf(edit) : []);
		for (const [row, entries] of this.entries) {
			for (const { edit: other, columns } of entries) {
				if (other !== edit) continue;
				for (const column of columns) ids.add(along === 'row' ? this.sorted.placeOf(column, row) : column);
			}
		}
		return ids;
	}

	/** Somebody begins to write in a cell, or ends it. */
	setOpen(at: Address, isOpen: boolean, language: string): void {
		// Or else it would be another cell with the first letter.
		if (isOpen) this.widenTable(this.columns.idAt(at.column), this.rows.idAt(at.row));
		const key = this.keyOf(at);
		const { writers, ...known } = this.open.get(key) ?? { language, writers: 0 };
		const now = writers + (isOpen ? 1 : -1);
		if (now > 0) this.open.set(key, { ...known, writers: now });
		else {
			this.open.delete(key);
			const { column, row } = this.idsAt(at);
			const entry = this.entryOf(column, row);
			// From now on "5" reads "5%".
			if (entry?.own && !isFormula(entry.own.text) && this.isForPercents(at)) entry.own = undefined;
		}
	}

	isOpen(at: Address): boolean {
		return this.open.size > 0 && this.open.has(this.keyOf(at));
	}

	/** The cells that somebody is writing in. */
	get openCells(): Address[] {
		return [...this.open.keys()].flatMap((key) => this.readKey(key) ?? []);
	}

	/** A cell that goes along with what is written there, also when its row is sorted. */
	keep(at: Address): KeptCells {
		return new KeptCells(
			{ columns: this.columns, rows: this.sorted.placesIn(this.columns.idAt(at.column)) },
			onlyCell(at),
		);
	}

	/** Some edits don't count any more, or count again. */
	noteUndone(): void {
		this.sorted.noteUndone();
		this.wholeRows.clear();
	}

	/** The latest of the final texts of a cell stands for those before it. */
	forgetFinal(): void {
		this.columns.forgetFinal();
		this.rows.forgetFinal();
		this.sorted.forgetFinal();
		for (const [row, entries] of this.entries) {
			const covered = new Set<number>();
			const needed = entries.toReversed().filter(({ edit, columns }) => {
				if (edit.isFinal && edit.undone) return false;
				const isNeeded = columns.some((column) => !covered.has(column));
				if (edit.isFinal) for (const column of columns) covered.add(column);
				return isNeeded;
			});
			if (!needed.length) this.entries.delete(row);
			else if (needed.length < entries.length) this.entries.set(row, needed.reverse());
		}
	}

	/** What each edit has written here. */
	get wordsOfEdits(): Map<Edit, string> {
		const words = new Map<Edit, string[]>();
		for (const { edit, texts } of [...this.entries.values()].flat()) {
			const known = words.get(edit);
			if (known) for (const text of texts) known.push(text);
			else words.set(edit, [...texts]);
		}
		return new Map(Array.from(words, ([edit, texts]) => [edit, texts.join(' ')]));
	}

	/** The cells that an edit has written or sorted. */
	rangesOf(edit: Edit): CellRange[] {
		const ranges: CellRange[] = [];
		for (const [id, entries] of this.entries) {
			for (const entry of entries) {
				if (entry.edit !== edit) continue;
				for (const columnId of entry.columns) {
					const row = this.rows.indexOf(this.sorted.placeOf(columnId, id));
					const column = this.columns.indexOf(columnId);
					if (column === undefined || row === undefined) continue;
					const before = ranges.at(-1);
					if (before?.last.row === row && before.last.column === column - 1) before.last.column = column;
					else ranges.push({ first: { column, row }, last: { column, row } });
				}
			}
		}
		return [...this.sorted.rangesOf(edit), ...joined(ranges)];
	}

	/** Cells are about to move, here or on another sheet. Names may stand for other sheets than when they last did. */
	keepFormulas(sheets: NamedSheets, haveNamesChanged: boolean): void {
		const sheetFor = (name?: string) => (name === undefined ? this : sheets.everNamed(name));
		const formulasIn = (texts: readonly string[], row: number): FormulasOfRow => {
			let found = none;
			for (let place = 0; place < texts.length; place++) {
				if (!isFormula(texts[place])) continue;
				const formula = [place, new KeptFormula(texts[place], sheetFor, row)] as const;
				found = [...found, formula];
			}
			return found;
		};
		if (!this.storedFormulas) {
			this.storedFormulas = new Map();
			for (const [row, texts] of this.texts.entries()) {
				const formulas = formulasIn(texts, row);
				if (formulas.length) this.storedFormulas.set(row, formulas);
			}
		} else if (haveNamesChanged) {
			for (const [, formula] of [...this.storedFormulas.values()].flat()) formula.followNames(sheets);
		}
		for (const [row, entries] of this.entries) {
			for (const entry of entries) {
				const { own, place = row } = entry;
				if (entry.formulas) {
					if (!haveNamesChanged) continue;
					for (const [, formula] of entry.formulas) formula.followNames(sheets);
					own?.formula?.followNames(sheets);
					continue;
				}
				entry.formulas = formulasIn(entry.texts, place);
				if (own && entry.formulas.length) own.formula = new KeptFormula(own.text, sheetFor, place);
			}
		}
	}

	/** Cells have moved: formulas name them as they are called now. */
	renameCells(): void {
		this.sorted.noteMoved();
		this.arranged.clear();
		this.wholeRows.clear();
		for (const [row, formulas] of this.storedFormulas ?? []) {
			this.texts[row] = withFormulas(this.texts[row], formulas);
		}
		for (const entries of this.entries.values()) {
			for (const entry of entries) {
				if (entry.formulas) entry.texts = withFormulas(entry.texts, entry.formulas);
				if (entry.own?.formula) entry.own.text = entry.own.formula.text;
			}
		}
	}

	/**
	 * A sheet has another name: all formulas follow, also those that may come back. Gives those that had the new name already,
	 * for a sheet that is gone. They are passed over when the name is taken back.
	 */
	renameSheet(before: string, now: string, passedOver: NamesakeFormulas = new Map()): NamesakeFormulas {
		const others = new Map<unknown, Set<number>>();
		const follow = <Texts extends readonly string[]>(
			texts: Texts,
			key: unknown,
			formulas: FormulasOfRow = none,
		): Texts => {
			if (!texts.some(isFormula)) return texts;
			const isPassedOver = (place: number) => passedOver.get(key)?.has(place);
			for (const [place, formula] of formulas) if (!isPassedOver(place)) formula.renameSheet(before, now);
			const renamed = texts.map((text, place) => {
				if (isPassedOver(place)) return text;
				if (withRenamedSheet(text, now, before) !== text)
					others.set(key, new Set(others.get(key)).add(place));
				return withRenamedSheet(text, before, now);
			});
			return renamed.some((text, i) => text !== texts[i]) ? (renamed as readonly string[] as Texts) : texts;
		};
		for (const [row, texts] of this.texts.entries()) {
			this.texts[row] = follow(texts, row, this.storedFormulas?.get(row));
		}
		for (const entry of [...this.entries.values()].flat()) {
			entry.texts = follow(entry.texts, entry, entry.formulas);
			if (!entry.own || passedOver.has(entry)) continue;
			entry.own.formula?.renameSheet(before, now);
			entry.own.text = withRenamedSheet(entry.own.text, before, now);
		}
		this.arranged.clear();
		this.wholeRows.clear();
		return others;
	}

	/** As far as there are texts: what was taken back at the end of a row or of the sheet leaves nothing there. */
	toRows(): string[][] {
		const stored = this.rows.countTo(this.texts.length ? this.texts.length - 1 : undefined);
		const rows: string[][] = [];
		for (let row = 0; row < Math.max(stored, this.usedRows); row++) {
			const id = this.rows.find(row) ?? -1;
			const isStored = !this.entries.has(id) && !this.sorted.has(id);
			rows.push(isStored ? this.arrange(this.texts[id] ?? []) : this.wholeRow(id));
		}
		while (rows.length > stored && !rows.at(-1)!.length) rows.pop();
		return rows;
	}

	private wholeRow(id: number): string[] {
		let row = this.wholeRows.get(id);
		if (!row) {
			let { length } = this.arrange(this.texts[id] ?? []);
			const written = this.entries.get(id)?.map(({ columns }) => columns) ?? [];
			for (const columns of [...written, this.sorted.columnsIn(id)]) {
				for (let i = columns.length - 1; i >= 0; i--) {
					const column = this.columns.indexOf(columns[i]) ?? -1;
					if (column >= length && this.textOf(columns[i], id)) length = column + 1;
				}
			}
			row = new Array<string>(length);
			for (let column = 0; column < length; column++) {
				row[column] = this.textOf(this.columns.find(column) ?? -1, id);
			}
			this.wholeRows.set(id, row);
		}
		return row;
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

	/** In whose place the cell shows, and of which row it is. */
	private idsAt(at: Address): { column: number; place: number; row: number } {
		const [column, place] = [this.columns.idAt(at.column), this.rows.idAt(at.row)];
		return { column, place, row: this.sorted.rowAt(column, place) };
	}

	private keyOf(at: Address): string {
		const { column, row } = this.idsAt(at);
		return `${column},${row}`;
	}

	/** Where such a cell shows, by the ids of column and row. */
	private placeOf(key: string): Address {
		const [column, row] = key.split(',').map(Number);
		return { column, row: this.sorted.placeOf(column, row) };
	}

	/** Nothing for a cell whose column or row has been taken out. */
	private readKey(key: string): Address | undefined {
		const ids = this.placeOf(key);
		const [column, row] = [this.columns.indexOf(ids.column), this.rows.indexOf(ids.row)];
		return column === undefined || row === undefined ? undefined : { column, row };
	}
}

/** -1 for a column that it has nothing for. Their ids mostly follow each other. */
function placeIn({ columns }: Entry, column: number): number {
	const place = column - columns[0];
	return columns[place] === column ? place : columns.indexOf(column);
}

/** Others may have the same texts: those stay as they are. */
function withFormulas<Texts extends readonly string[]>(texts: Texts, formulas: FormulasOfRow): Texts {
	let changed: string[] | undefined;
	for (const [place, { text }] of formulas) {
		if (text === texts[place]) continue;
		changed ??= [...texts];
		changed[place] = text;
	}
	return (changed as readonly string[] as Texts | undefined) ?? texts;
}

/** Somebody writes there, and nothing else is in the range. */
export function isOpenCell(cells: WrittenCells, { first, last }: CellRange): boolean {
	return isSame(first, last) && cells.isOpen(first);
}

/** Cells that lie side by side in a row, as lines. */
export function linesOf(cells: Iterable<readonly [Address, string]>): Line[] {
	const lines: { at: Address; texts: string[] }[] = [];
	for (const [at, text] of cells) {
		const { at: first, texts } = lines.at(-1) ?? {};
		if (first && isSame(at, { column: first.column + texts!.length, row: first.row })) texts!.push(text);
		else lines.push({ at, texts: [text] });
	}
	return lines;
}

/** Those that lie one below the other are one block. */
export function joined(ranges: readonly CellRange[]): CellRange[] {
	const blocks: CellRange[] = [];
	for (const { first, last } of ranges) {
		const above = blocks.at(-1);
		const isBelow =
			above?.last.row === first.row - 1 &&
			above.first.column === first.column &&
			above.last.column === last.column;
		if (isBelow) above.last.row = last.row;
		else blocks.push({ first, last: { ...last } });
	}
	return blocks;
}
