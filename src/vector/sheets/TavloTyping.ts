/**
 * What this view types into the cells of a sheet, shown before the server has answered. The first letter opens the cell
 * under the cell cursor. With Enter, Tab or a press the next one is written in another cell, and the text that stands in
 * the first stays there until an answer includes that key.
 */

import { selectCellRange } from '../../protocol/cells';
import { key, mouse } from '../../protocol/input';
import { VYXKey } from '../../protocol/keys';
import { KEY_MASK } from '../../protocol/modifiers';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import type { IndexShift, SheetTextEdit } from '../../protocol/vectors/sheets';
import type { CaretGeometry } from '../typing/CaretPosition';
import { type Input, readInput, type TextCaret } from '../typing/inputs';
import { layOn, type TypedPage } from '../typing/layOn';
import { PredictionTree } from '../typing/PredictionTree';
import type { TextMeasurer } from '../typing/TextMeasurer';
import { alignCellText, type CellAddress, PAPER, turnCellText, turnedCaret } from './cellEdits';
import { tavloIndexShift } from './cellMaps';

/** `sheet` is its id. */
export interface SheetCell extends CellAddress, Pick<SheetTextEdit, 'endColumn' | 'endRow'> {
	readonly sheet: string;
}

/** Who keeps the sheets. */
export interface WrittenSheets {
	readonly measurer: TextMeasurer;
	readonly viewId: number | undefined;
	/** What this view writes, as the server has drawn it. */
	ownEdit(): { sheet: string; edit: SheetTextEdit } | undefined;
	/** The cell that the next letter opens; nothing where only the server knows. */
	cellToWrite(): SheetCell | undefined;
	/** The place for letters there. */
	emptyTextIn(cell: SheetCell): RunPrimitive | undefined;
	/** In twips. */
	roomIn(cell: SheetCell): { width: number; padding: number };
	/** It runs from right to left. */
	isTurned?(sheet: string): boolean;
}

type CellInput = Input & {
	/** It goes on in the text that is being written. */
	continues: boolean;
	/** The cell that it opens, if that is known. */
	cell?: SheetCell;
	/** It takes the caret elsewhere, or out of the cell. */
	movesOn: boolean;
};

interface WrittenCell {
	cell: SheetCell;
	edit: SheetTextEdit;
	/** Only its text, as it is read. */
	page: TypedPage;
}

interface Laid {
	/** How many inputs show. */
	count: number;
	cells: readonly WrittenCell[];
	/** The one that the next letter goes to. */
	open?: WrittenCell;
	caret?: TextCaret;
}

/** The text of a cell is the only object of its page. */
const TEXT = 1;

const editMovingKeys = new Set<number>([
	...[VYXKey.DOWN, VYXKey.UP, VYXKey.LEFT, VYXKey.RIGHT, VYXKey.HOME, VYXKey.END],
	...[VYXKey.PAGEUP, VYXKey.PAGEDOWN, VYXKey.RETURN, VYXKey.ESCAPE, VYXKey.TAB],
]);

/** Whether the message takes the caret elsewhere, or ends what is written in the cell. */
export function tavloInputMovesEdit(message: string): boolean {
	if (message.startsWith(mouse.prefix)) return message.split(' ')[1] === 'type=buttondown';
	if (!message.startsWith(key.prefix)) return false;
	const { type, key: code } = key.read(message);
	return type === 'input' && editMovingKeys.has(code & KEY_MASK);
}

export class TavloTyping {
	/** In the order in which they have left. */
	private unanswered: CellInput[] = [];
	/** The view's caret in the text that it writes, as the server has told it. */
	private toldCaret?: TextCaret;
	private laid: Laid = { count: 0, cells: [] };

	constructor(private readonly sheets: WrittenSheets) {}

	/** A message has left. True when a cell looks different now. `isElsewhere`: it is written in the formula bar. */
	sent(message: string | Blob, isElsewhere = false): boolean {
		const input = readInput(message);
		if (!input) return false;
		const { isAllShown } = this;
		const last = this.unanswered.at(-1);
		const continues = isAllShown ? this.laid.open !== undefined : isWriting(last);
		const isText = input.kind === 'text' || input.kind === 'remove';
		const own: CellInput = {
			...(isText && isElsewhere ? { kind: 'other', sequence: input.sequence } : input),
			continues,
			cell: isText && !continues ? this.sheets.cellToWrite() : undefined,
			movesOn:
				typeof message === 'string' &&
				(tavloInputMovesEdit(message) || message.startsWith(selectCellRange.prefix)),
		};
		this.unanswered.push(own);
		const next = isAllShown ? this.lay(this.laid, own) : undefined;
		if (next) this.laid = next;
		return next !== undefined && isText;
	}

	/**
	 * All that the answer includes is in the sheets, with this view's caret at `caret` if it writes. True when a cell may
	 * look different now.
	 */
	answered(inputSequence: number, caret: TextCaret | undefined): boolean {
		const { count } = this.laid;
		const last = this.unanswered.findLastIndex(({ sequence = Infinity }) => sequence <= inputSequence);
		this.unanswered.splice(0, last + 1);
		this.toldCaret = caret;
		this.layAgain();
		return count > 0 || this.laid.count > 0;
	}

	/**
	 * A sheet has changed. Commands have no number: one that was about cells, and not about a text in which this view
	 * writes, counts as answered by that. If somebody else has changed the sheet, the next letter may look as it did before.
	 */
	sheetChanged(): void {
		const isAboutText = ({ kind, sequence, continues }: CellInput) =>
			kind !== 'other' || sequence !== undefined || continues;
		const next = this.unanswered.findIndex(isAboutText);
		this.unanswered.splice(0, next < 0 ? this.unanswered.length : next);
	}

	/** Drops all input that waits: none of it will be answered. */
	forget(): void {
		this.unanswered = [];
		this.layAgain();
	}

	/** Somebody has put in columns or rows, or taken some out: what is typed goes with its cell. */
	cellsMoved(sheet: string, shifts: readonly IndexShift[]): void {
		const [column, row] = [tavloIndexShift(shifts, 'columns'), tavloIndexShift(shifts, 'rows')];
		for (const input of this.unanswered) {
			const { cell } = input;
			if (cell?.sheet !== sheet) continue;
			input.cell = { sheet, column: column(cell.column).index, row: row(cell.row).index };
		}
	}

	/** Whether the server hasn't answered all that shows. */
	get isAhead(): boolean {
		return this.laid.count > 0;
	}

	/** Whether its caret stands in a cell, with letters that the server hasn't answered. */
	get isWriting(): boolean {
		return this.isAhead && this.laid.open !== undefined && this.laid.caret !== undefined;
	}

	/** Whether the next letter goes where the one before has left the caret. */
	get isAllShown(): boolean {
		return this.laid.count === this.unanswered.length;
	}

	/** What is written on a sheet, in the place of what the server has told of it. */
	editsOf(sheet: string, told: readonly SheetTextEdit[]): readonly SheetTextEdit[] {
		if (!this.isAhead) return told;
		const others = told.filter(({ viewId }) => viewId !== this.sheets.viewId);
		const own = this.laid.cells.filter(({ cell }) => cell.sheet === sheet);
		return [...others, ...own.map(({ edit }) => edit)];
	}

	/** The cells that show something that isn't answered. */
	get typedCells(): SheetCell[] {
		return this.isAhead ? this.laid.cells.map(({ cell }) => cell) : [];
	}

	/** Behind the last letter, in twips from the corner of its cell. */
	caretAfterTyping(): { cell: SheetCell; caret: TextCaret; geometry: CaretGeometry } | undefined {
		const { open, caret } = this.laid;
		if (!this.isAhead || !open || !caret) return undefined;
		const { cell, page } = open;
		const { measurer } = this.sheets;
		const geometry = new PredictionTree(page, measurer).caretIn(TEXT, caret)?.geometry();
		if (!geometry || !this.sheets.isTurned?.(cell.sheet)) return geometry && { cell, caret, geometry };
		const { primitives = [] } = page.objects.get(TEXT)!;
		const x = turnedCaret(geometry.x, primitives, caret.paragraph, measurer);
		return { cell, caret, geometry: { ...geometry, x } };
	}

	private layAgain(): void {
		const own = this.sheets.ownEdit();
		const open = own && this.cellWith({ sheet: own.sheet, ...placeOf(own.edit) }, own.edit);
		let laid: Laid = { count: 0, cells: open ? [open] : [], open, caret: this.toldCaret };
		for (const input of this.unanswered) {
			const next = this.lay(laid, input);
			if (!next) break;
			laid = next;
		}
		this.laid = laid;
	}

	/** Nothing where the input can't be shown: what is behind it waits. */
	private lay(laid: Laid, input: CellInput): Laid | undefined {
		const count = laid.count + 1;
		const { cells } = laid;
		if (input.kind === 'other') return input.movesOn ? { count, cells } : undefined;
		if (input.kind === 'caret') return undefined;
		if (laid.open) return this.write(laid, laid.open, input);
		if (input.continues) return undefined;
		const cell = input.cell ?? this.cellAfterAnswer();
		const run = cell && this.sheets.emptyTextIn(cell);
		if (!run) return undefined;
		input.cell = cell;
		const { sheet: _, ...place } = cell;
		const viewId = this.sheets.viewId ?? -1;
		const open = writtenCell(cell, { viewId, ...place, background: PAPER, primitives: [run] });
		// Backspace clears the cell, and nothing is written there yet.
		if (input.kind === 'remove') return { count, cells: [...without(cells, cell), open] };
		return this.write({ ...laid, caret: { object: TEXT, paragraph: 0, index: 0 } }, open, input);
	}

	private write({ count, cells, caret }: Laid, written: WrittenCell, input: CellInput): Laid | undefined {
		const { measurer } = this.sheets;
		const { cell, edit } = written;
		const page = { objects: new Map(written.page.objects), order: [TEXT] };
		const laid = layOn(() => page, caret, [input], { measurer });
		if (!laid.count) return undefined;
		// `layOn` has given the text primitives of its own.
		const primitives = [...page.objects.get(TEXT)!.primitives!];
		alignCellText(primitives, this.sheets.roomIn(cell), measurer);
		const shown = { ...edit, primitives: this.turned(cell, primitives) };
		const open = writtenCell(cell, shown, primitives);
		return { count: count + 1, cells: [...without(cells, cell), open], open, caret: laid.caret };
	}

	/** As the server has drawn it. */
	private cellWith(cell: SheetCell, edit: SheetTextEdit): WrittenCell {
		return writtenCell(cell, edit, this.turned(cell, edit.primitives));
	}

	private turned({ sheet }: SheetCell, primitives: readonly Primitive[]): readonly Primitive[] {
		return this.sheets.isTurned?.(sheet) ? turnCellText(primitives, this.sheets.measurer) : primitives;
	}

	/** The server has taken the cursor there, and since then nothing but text was sent. */
	private cellAfterAnswer(): SheetCell | undefined {
		return this.unanswered.every(({ kind }) => kind === 'text') ? this.sheets.cellToWrite() : undefined;
	}
}

/** Whether the text that it went to is still being written behind it. */
function isWriting(input: CellInput | undefined): boolean {
	return input?.kind === 'text' || (input?.kind === 'remove' && input.continues);
}

function placeOf({ column = 0, row = 0, endColumn, endRow }: SheetTextEdit): Omit<SheetCell, 'sheet'> {
	return { column, row, endColumn, endRow };
}

function writtenCell(
	cell: SheetCell,
	edit: SheetTextEdit,
	primitives: readonly Primitive[] = edit.primitives,
): WrittenCell {
	return { cell, edit, page: { objects: new Map([[TEXT, { id: TEXT, primitives }]]), order: [TEXT] } };
}

function without(cells: readonly WrittenCell[], { sheet, column, row }: SheetCell): WrittenCell[] {
	return cells.filter(({ cell }) => cell.sheet !== sheet || cell.column !== column || cell.row !== row);
}
