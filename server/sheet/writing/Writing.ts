/**
 * What a person writes into a cell: its text, the caret in there, and the cells that are chosen for a formula. As long as
 * nobody writes, the text is that of the cell cursor.
 */

import type { CaretPlace } from '../../../src/protocol/cursors';
import type { RawRectangle } from '../../../src/protocol/rectangles';
import { LostWordsNotice } from '../../dialogs/LostWordsNotice';
import type { Letter } from '../../layout/lines';
import { offsetAmong, stretchesBetween, xAmong } from '../../layout/placedLetters';
import { type Address, isSame, onlyCell } from '../cells/addresses';
import { completed } from '../formulas/formulas';
import { lettersOf, turnedLetters, type WrittenLine, writtenLines } from '../looks/cellTexts';
import type { Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';
import type { Pick } from './picking';

/** Milliseconds for which letters are still on their way to a cell that somebody else has just taken out. */
const LETTERS_UNDERWAY = 1000;

interface CellOnSheet {
	sheet: Sheet;
	at: Address;
}

export interface StoredWriting {
	part: number;
	at: Address;
	inText: { caret: number; anchor: number };
	isTypedOver: boolean;
	picksByKeys: boolean;
}

export class Writing {
	/** The cell that is open, where the caret was put, and where the selection there was begun. */
	private open?: CellOnSheet & { caret: number; anchor: number };
	/** The text has been typed over the cell's, without a look at it: any arrow key ends it. */
	isTypedOver = false;
	/** The cells that were last chosen for the formula. */
	pick?: Pick;
	/** They are being chosen with the mouse. */
	isPicking = false;
	/** The arrow keys choose them too. */
	picksByKeys = false;
	/** When the cell that was written in was taken out. */
	private cellLostAt = Number.NEGATIVE_INFINITY;
	private knowsOfLostWords = false;

	constructor(private readonly view: SheetView) {}

	/** The cell that is being written, or would be. Cells for a formula may be looked for on other sheets meanwhile. */
	get cell(): CellOnSheet {
		return this.open ?? { sheet: this.view.sheet, at: this.view.cursor };
	}

	/** On the sheet that the person sees. */
	get isHere(): boolean {
		return this.open?.sheet === this.view.sheet;
	}

	get text(): string {
		const { sheet, at } = this.cell;
		return sheet.ownTextAt(at, this.view.language);
	}

	// --- Its begin and its end

	/** With the caret behind the text of the cell. */
	start(): void {
		const { view } = this;
		this.isTypedOver = false;
		if (this.open) return;
		view.history.checkProtection();
		view.moveTo(view.cursor);
		view.history.close();
		this.picksByKeys = !this.text;
		this.open = { sheet: view.sheet, at: view.cursor, caret: 0, anchor: 0 };
		this.setOpen(true);
		this.setCaret(this.text.length);
	}

	/** The text stays in the cell. */
	stop(): void {
		if (!this.open) return;
		const { document, history } = this.view;
		const { sheet, at } = this.open;
		const part = document.sheets.indexOf(sheet);
		const text = completed(this.text);
		// Somebody may have protected the sheet meanwhile.
		if (part >= 0 && !sheet.isProtected && text !== this.text) {
			document.writeOpenCell(history.edit('cell'), part, at, text);
		}
		const edit = history.opened('cell');
		history.close();
		this.setOpen(false);
		this.open = undefined;
		if (edit && part >= 0) sheet.sums.grow(document, edit, [onlyCell(at)]);
	}

	/** Who has looked for cells on another sheet comes back to the one that was written. */
	finish(): void {
		const { sheet } = this.cell;
		if (this.view.document.isVisible(sheet)) this.view.sheet = sheet;
		this.stop();
	}

	private setOpen(isOpen: boolean): void {
		const { document, language } = this.view;
		const { sheet, at } = this.cell;
		const part = document.sheets.indexOf(sheet);
		const note = () => part >= 0 && document.noteCells(part, [at]);
		// It may cover much that shows again.
		if (!isOpen) note();
		sheet.setOpen(at, isOpen, language);
		note();
	}

	/** For the next server. */
	get stored(): StoredWriting | undefined {
		if (!this.open) return undefined;
		const { isTypedOver, picksByKeys } = this;
		const { sheet, at, caret, anchor } = this.open;
		const part = this.view.document.sheets.indexOf(sheet);
		return { part, at, inText: { caret, anchor }, isTypedOver, picksByKeys };
	}

	returnTo({ part, at, inText, isTypedOver, picksByKeys }: StoredWriting): void {
		const sheet = this.view.document.sheets[part];
		if (!sheet) return;
		Object.assign(this, { isTypedOver, picksByKeys });
		this.open = { sheet, at, ...inText };
		this.setOpen(true);
	}

	// --- The caret

	/** Where it stands in the text, while that is being written. An undo may have made that shorter. */
	get caret(): number | undefined {
		return this.open && this.nearestInText(this.open.caret);
	}

	/** Where the selection in the text was begun; at the caret when there is none. */
	get anchor(): number {
		return this.nearestInText(this.open?.anchor ?? 0);
	}

	/** What is between it and the anchor is selected. */
	setCaret(caret: number, anchor = caret): void {
		if (!this.open) return;
		this.open.caret = this.nearestInText(caret);
		this.open.anchor = this.nearestInText(anchor);
	}

	private nearestInText(place: number): number {
		return Math.max(0, Math.min(place, this.text.length));
	}

	get selected(): { from: number; to: number } {
		const { caret = 0, anchor } = this;
		return { from: Math.min(caret, anchor), to: Math.max(caret, anchor) };
	}

	/** Each line of a cell is a paragraph. */
	get caretPlace(): CaretPlace | undefined {
		const { caret, anchor, lines } = this;
		if (caret === undefined) return undefined;
		const [at, from] = [caret, anchor].map((place) => {
			const paragraph = lines.findLastIndex(({ start }) => start <= place);
			return { paragraph, index: place - lines[paragraph].start };
		});
		if (caret === anchor) return at;
		return { ...at, anchorParagraph: from.paragraph, anchorIndex: from.index };
	}

	// --- What others do meanwhile

	/** Somebody else has changed the text of a cell between two places: whoever writes there goes on where they were. */
	followChange(part: number, at: Address, from: number, to: number, inserted: number): void {
		const { open } = this;
		if (!open || open.sheet !== this.view.document.sheets[part] || !isSame(at, open.at)) return;
		const follow = (place: number) => (place <= from ? place : Math.max(place, to) + from + inserted - to);
		this.setCaret(follow(open.caret), follow(open.anchor));
	}

	/** Cells are about to move. Gives what goes on in the same one. */
	stayAtCell(): () => void {
		const { open, text: before } = this;
		const written = open?.sheet.keep(open.at);
		return () => {
			if (!this.open || !written?.range) return;
			this.open.at = written.range.first;
			this.followText(before);
		};
	}

	/** The names of cells have changed in the formula. */
	private followText(before: string): void {
		const { text, cell } = this;
		if (text === before) return;
		let from = 0;
		while (text[from] === before[from]) from++;
		let same = 0;
		const most = Math.min(text.length, before.length) - from;
		while (same < most && text.at(-1 - same) === before.at(-1 - same)) same++;
		const part = this.view.document.sheets.indexOf(cell.sheet);
		this.followChange(part, cell.at, from, before.length - same, text.length - same - from);
	}

	/** Somebody takes out columns or rows: what is written there goes with them. */
	leaveCellIn(sheet: Sheet, along: keyof Address, ids: readonly number[]): void {
		if (this.open?.sheet !== sheet) return;
		const axis = along === 'column' ? sheet.columns : sheet.rows;
		if (ids.includes(axis.idAt(this.open.at[along]))) this.loseCell();
	}

	/** Whoever writes there types on for a while. */
	loseCell(): void {
		if (this.open && this.text) this.tellOfLostWords();
		this.stop();
		this.cellLostAt = Date.now();
	}

	/** Once for each cell. */
	tellOfLostWords(): void {
		if (!this.knowsOfLostWords) new LostWordsNotice(this.view).open();
		this.knowsOfLostWords = true;
	}

	/** Whether letters that come now were meant for a cell that is gone, and not for the one in its place. */
	get hasJustLostCell(): boolean {
		return Date.now() - this.cellLostAt < LETTERS_UNDERWAY;
	}

	/** The person has chosen another one. */
	forgetLostCell(): void {
		this.cellLostAt = Number.NEGATIVE_INFINITY;
		this.knowsOfLostWords = false;
	}

	// --- Where the letters are, in print twips

	private get lines(): WrittenLine[] {
		return writtenLines(this.cell.sheet, this.cell.at);
	}

	/** That of the caret. */
	get line(): WrittenLine {
		return this.lines.findLast(({ start }) => start <= this.caret!)!;
	}

	/** Nothing where it can't be seen. */
	get caretArea(): RawRectangle | undefined {
		const { caret, isHere } = this;
		if (caret === undefined || !isHere) return undefined;
		const { line } = this;
		const x = xAmong(this.lettersIn(line), caret - line.start, line.left);
		return [Math.round(x), Math.round(line.top), 0, line.height];
	}

	private lettersIn({ start, end, left }: WrittenLine): Letter[] {
		const { sheet, at } = this.cell;
		const letters = lettersOf(this.text.slice(start, end), sheet.formats.at(at).marks, left);
		return sheet.isRightToLeft ? turnedLetters(letters) : letters;
	}

	/** The areas of the letters that are selected. */
	get selectedAreas(): RawRectangle[] {
		const { from, to } = this.selected;
		if (from === to || !this.isHere) return [];
		return this.lines.flatMap((line) =>
			stretchesBetween(this.lettersIn(line), from - line.start, to - line.start).map(
				([left, right]): RawRectangle => [
					Math.round(left),
					Math.round(line.top),
					Math.round(right - left),
					line.height,
				],
			),
		);
	}

	/** The place in the text that is nearest to a point. */
	caretAt(x: number, y: number): number {
		const { lines } = this;
		const line = lines.findLast(({ top }) => top <= y) ?? lines[0];
		return line.start + offsetAmong(this.lettersIn(line), line.end - line.start, x);
	}
}
