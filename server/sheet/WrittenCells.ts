/**
 * What people have written into the cells of a sheet. As in a text, nothing is ever taken out: each cell has its edits,
 * and those that were undone don't count. Cells go by the ids of their column and row, and so move along with them.
 */

import type { Edit } from '../text/TextModel';
import { Axis } from './Axis';
import type { Address } from './addresses';
import { isFormula } from './formulas';
import type { Axes } from './KeptCells';
import { KeptFormula } from './KeptFormula';
import { isEnglish, kept, written } from './languages';

export const COLUMN_WIDTH = 1275;
export const ROW_HEIGHT = 255;
/** How many a sheet has. */
export const COLUMNS = 1024;
export const ROWS = 1_048_576;

/** What somebody has written into a cell. */
interface Entry {
	edit: Edit;
	text: string;
	/** How its author has written that, in another language than English. */
	own?: OwnText;
	/** Since cells were first moved. */
	formula?: KeptFormula;
}

interface OwnText {
	text: string;
	language: string;
	formula?: KeptFormula;
}

export class WrittenCells {
	readonly columns = new Axis(COLUMNS, COLUMN_WIDTH);
	readonly rows = new Axis(ROWS, ROW_HEIGHT);
	/** Stored rows in the order that their columns have now. */
	private readonly arranged = new Map<string[], string[]>();
	/** The edits of each cell in their order, by the ids of its row and column. Those that were undone don't count. */
	private readonly entries = new Map<number, Map<number, Entry[]>>();
	/** The texts of rows that people have written in, by their ids, until something changes there. */
	private readonly wholeRows = new Map<number, string[]>();
	/** The cells that show their formula, because people are writing it: in the language of who has begun. */
	private readonly open = new Map<string, { language: string; writers: number }>();
	/** The last with a content, by their ids. */
	private lastUsed: Partial<Address> = {};
	/** Formulas that were stored have entries too. */
	private keepsStored = false;

	constructor(
		/** As they were stored, by the ids of row and column. */
		private readonly texts: string[][],
	) {
		let width = 0;
		for (const texts of this.texts) width = Math.max(width, texts.length);
		if (width) this.use({ column: width - 1, row: this.texts.length - 1 });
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
		if (column === undefined || row === undefined) return '';
		return this.textOf(column, row);
	}

	/** What is written in a cell, in the language of its people. All who write in a cell see one text there. */
	ownTextAt(at: Address, language = ''): string {
		const key = this.keyOf(at);
		const spoken = this.open.get(key)?.language ?? language;
		const own = this.entryOf(this.columns.idAt(at.column), this.rows.idAt(at.row))?.own;
		return own?.language === spoken ? own.text : written(this.textAt(at), spoken);
	}

	private textOf(column: number, row: number): string {
		return this.entryOf(column, row)?.text ?? this.texts[row]?.[column] ?? '';
	}

	private entryOf(column: number, row: number): Entry | undefined {
		const entries = this.entries.get(row)?.get(column);
		for (let i = (entries?.length ?? 0) - 1; i >= 0; i--) if (!entries![i].edit.undone) return entries![i];
		return undefined;
	}

	/** A later text of the same edit takes the place of the earlier one. */
	write(edit: Edit, at: Address, text: string, own?: OwnText): void {
		const [column, row] = [this.columns.idAt(at.column), this.rows.idAt(at.row)];
		let cells = this.entries.get(row);
		if (!cells) {
			cells = new Map();
			this.entries.set(row, cells);
		}
		const entry: Entry = own ? { edit, text, own } : { edit, text };
		const earlier = cells.get(column)?.filter((other) => other.edit !== edit);
		cells.set(column, earlier?.length ? [...earlier, entry] : [entry]);
		this.wholeRows.delete(row);
		this.use(at);
	}

	/** What people write in an open cell. */
	writeOwn(edit: Edit, at: Address, text: string): void {
		const { language = '' } = this.open.get(this.keyOf(at)) ?? {};
		this.write(edit, at, kept(text, language), isEnglish(language) ? undefined : { text, language });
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
	setOpen(at: Address, isOpen: boolean, language: string): void {
		const key = this.keyOf(at);
		const { writers, ...known } = this.open.get(key) ?? { language, writers: 0 };
		const now = writers + (isOpen ? 1 : -1);
		if (now > 0) this.open.set(key, { ...known, writers: now });
		else this.open.delete(key);
	}

	isOpen(at: Address): boolean {
		return this.open.size > 0 && this.open.has(this.keyOf(at));
	}

	/** The cells that somebody is writing in. */
	get openCells(): Address[] {
		return [...this.open.keys()].flatMap((key) => this.readKey(key) ?? []);
	}

	/** Some edits don't count any more, or count again. */
	noteUndone(): void {
		this.wholeRows.clear();
	}

	/** The latest of the final texts of a cell stands for those before it. */
	forgetFinal(): void {
		for (const [row, cells] of this.entries) {
			for (const [column, entries] of cells) {
				const left = entries.filter(({ edit }) => !(edit.isFinal && edit.undone));
				const needed = left.slice(
					Math.max(
						0,
						left.findLastIndex(({ edit }) => edit.isFinal),
					),
				);
				if (!needed.length) cells.delete(column);
				else if (needed.length < entries.length) cells.set(column, needed);
			}
			if (!cells.size) this.entries.delete(row);
		}
	}

	private *everyEntry(): Generator<Entry> {
		for (const cells of this.entries.values()) for (const entries of cells.values()) yield* entries;
	}

	/** What each edit has written here. */
	get wordsOfEdits(): Map<Edit, string> {
		const words = new Map<Edit, string>();
		for (const { edit, text } of this.everyEntry()) {
			words.set(edit, `${words.get(edit) ?? ''} ${text}`);
		}
		return words;
	}

	/** The cells that an edit has written. */
	cellsOf(edit: Edit): Address[] {
		const found: Address[] = [];
		for (const [rowId, cells] of this.entries) {
			const row = this.rows.indexOf(rowId);
			if (row === undefined) continue;
			for (const [columnId, entries] of cells) {
				if (!entries.some((entry) => entry.edit === edit)) continue;
				const column = this.columns.indexOf(columnId);
				if (column !== undefined) found.push({ column, row });
			}
		}
		return found;
	}

	/** Cells are about to move, here or on another sheet. */
	keepFormulas(sheetNamed: (name: string) => Axes | undefined): void {
		if (!this.keepsStored) this.keepStoredFormulas();
		const sheetFor = (name?: string) => (name === undefined ? this : sheetNamed(name));
		for (const entry of this.everyEntry()) {
			if (entry.formula || !isFormula(entry.text)) continue;
			entry.formula = new KeptFormula(entry.text, sheetFor);
			if (entry.own) entry.own.formula = new KeptFormula(entry.own.text, sheetFor);
		}
	}

	private keepStoredFormulas(): void {
		// There may be hundreds of thousands, and nobody can undo them.
		const edit: Edit = {};
		for (const [row, texts] of this.texts.entries()) {
			for (const [column, text] of texts.entries()) {
				if (!isFormula(text)) continue;
				const cells = this.entries.get(row) ?? new Map<number, Entry[]>();
				this.entries.set(row, cells);
				cells.set(column, [{ edit, text }, ...(cells.get(column) ?? [])]);
			}
		}
		this.keepsStored = true;
	}

	/** Cells have moved: formulas name them as they are called now. */
	renameCells(): void {
		this.arranged.clear();
		this.wholeRows.clear();
		for (const entry of this.everyEntry()) {
			if (entry.formula) entry.text = entry.formula.text;
			if (entry.own?.formula) entry.own.text = entry.own.formula.text;
		}
	}

	/** As far as there are texts: what was taken back at the end of a row or of the sheet leaves nothing there. */
	toRows(): string[][] {
		const changed = new Map<number, string[]>();
		let count = this.rows.countTo(this.texts.length ? this.texts.length - 1 : undefined);
		for (const id of this.entries.keys()) {
			const row = this.rows.indexOf(id);
			if (row === undefined) continue;
			const texts = this.writtenRow(id);
			changed.set(row, texts);
			if (texts.length) count = Math.max(count, row + 1);
		}
		return Array.from(
			{ length: count },
			(_, row) => changed.get(row) ?? this.arrange(this.texts[this.rows.find(row) ?? -1] ?? []),
		);
	}

	private writtenRow(id: number): string[] {
		let row = this.wholeRows.get(id);
		if (!row) {
			let { length } = this.arrange(this.texts[id] ?? []);
			for (const columnId of this.entries.get(id)!.keys()) {
				const column = this.columns.indexOf(columnId) ?? -1;
				if (column >= length && this.textOf(columnId, id)) length = column + 1;
			}
			row = Array.from({ length }, (_, column) => this.textOf(this.columns.find(column) ?? -1, id));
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
