/** One person's view of a spreadsheet: the sheet it shows, the cells selected there, and the text being written. */

import type { SheetGeometry } from '../../src/geometry/sheet/SheetGeometry';
import {
	type Cell,
	cellAddress,
	cellAutoFillArea,
	cellCursor,
	cellFormula,
	cellViewCursor,
	formulaErrorCommand,
	withinCells,
	writeCell,
} from '../../src/protocol/cells';
import {
	type CaretPlace,
	cursorVisible,
	graphicViewSelection,
	invalidateCursor,
} from '../../src/protocol/cursors';
import { WindowId } from '../../src/protocol/dialogs/windows';
import { context, tooltip } from '../../src/protocol/notices';
import { setPart, viewPart } from '../../src/protocol/parts';
import { EMPTY, type RawRectangle, writeRectangle } from '../../src/protocol/rectangles';
import { statusUpdate } from '../../src/protocol/session';
import { sheetCommand } from '../../src/protocol/sheets';
import type { MatrixValues } from '../../src/protocol/vectors/primitives';
import { tellOfSheetComments } from '../comments/sheetComments';
import { LostWordsNotice } from '../dialogs/LostWordsNotice';
import type { Letter } from '../layout/lines';
import { offsetAmong, stretchesBetween, xAmong } from '../layout/placedLetters';
import { objectStates } from '../objects/commands/commands';
import type { StoredObject } from '../objects/fields';
import type { ObjectsView } from '../objects/ObjectsView';
import { ObjectSelection, type StoredSelection } from '../objects/Selection';
import { statusFor } from '../reports';
import { type Person, usable, View } from '../View';
import { tellOfBlocks } from '../vectors/sheets';
import {
	type Address,
	type CellRange,
	isSame,
	isWithin,
	nameOf,
	nameOfRange,
	rangeBetween,
} from './addresses';
import { hiddenStates } from './axisCommands';
import { plainLine } from './Borders';
import { borderStates } from './borderCommands';
import { lettersOf, turnedLetters, type WrittenLine, writtenLines } from './cellTexts';
import { type CutCells, keepCopied } from './cutting';
import type { CopiedFrom } from './editing';
import { FontBoxes } from './FontBoxes';
import type { CellFormat } from './Formats';
import { FormulaBar } from './FormulaBar';
import { previewOfFill } from './filling';
import { filterStates } from './filterCommands';
import { followPlace, type Place } from './following';
import { formatStates } from './formatCommands';
import { completed } from './formulas';
import { KeptCells } from './KeptCells';
import { mergeStates } from './mergeCommands';
import { outlineStates } from './outlines';
import { pageStates } from './pageCommands';
import { isFrozen } from './panes';
import { type Pick, pickCells } from './picking';
import { tellOfCells } from './readOut';
import {
	tellOfChoices,
	tellOfGeometry,
	tellOfRanges,
	tellOfSelection,
	tellOfTable,
	viewSelection,
} from './reports';
import { SeenCells } from './SeenCells';
import type { Sheet } from './Sheet';
import type { SheetDocument } from './SheetDocument';
import { SheetHistory } from './SheetHistory';
import type { SheetObjects } from './SheetObjects';
import { selectionStates } from './selectionStates';

/** Milliseconds for which letters are still on their way to a cell that somebody else has just taken out. */
const LETTERS_UNDERWAY = 1000;
/** Twips that a new object takes at most. */
const [MOST_ACROSS, MOST_DOWN] = [8000, 6000];

interface StoredPlace {
	part: number;
	place: Place;
	/** The cell that is being written. */
	written?: {
		part: number;
		at: Address;
		inText?: { caret: number; anchor: number };
		isTypedOver: boolean;
		picksByKeys: boolean;
	};
	selection: StoredSelection;
	reservedIds: readonly number[];
}

export class SheetView extends View implements ObjectsView {
	/** The sheet that it shows. */
	sheet: Sheet;
	readonly history: SheetHistory;
	/** By where the client sees them it names cells. */
	seen = new SeenCells();
	/** Where the caret was put, and where the selection there was begun. */
	private inText?: { caret: number; anchor: number };
	/** The cell with that text. Cells for a formula may be looked for on other sheets meanwhile. */
	private writing?: { sheet: Sheet; at: Address };
	/** When the cell that was written in was taken out. */
	private cellLostAt = Number.NEGATIVE_INFINITY;
	private knowsOfLostWords = false;
	/** The cells that were last chosen for the formula. */
	pick?: Pick;
	/** They are being chosen with the mouse. */
	isPicking = false;
	/** The arrow keys choose them too. */
	picksByKeys = false;
	/** The text has been typed over the cell's, without a look at it: any arrow key ends it. */
	isTypedOver = false;
	/** For the objects that it makes. */
	readonly reservedIds = new Set<number>();
	readonly objectSelection = new ObjectSelection(this);
	hearsOfPointer = true;
	carriedFrom?: { x: number; y: number };
	/** What Cut and Copy took, for the command Paste. */
	copied = '';
	copiedObjects: readonly StoredObject[] = [];
	/** Nothing where that was a text in a cell. */
	copiedOn?: Sheet;
	/** Where it was copied from: formulas follow to their new place. */
	copiedFrom?: CopiedFrom;
	copiedFormats?: CellFormat[][];
	/** From the first of the copied cells. */
	copiedMerged: readonly CellRange[] = [];
	cut?: CutCells;
	/** Brings all that up to date, once cells have moved. */
	followCopied?: () => void;
	/** Takes the look of one cell over to others, until it is put down. */
	brush?: { format: CellFormat; isLasting: boolean };
	/** How the next borders look. */
	borderLine = plainLine;
	/** The column in which a row of cells was begun that is filled by Tab, by its id. Enter goes back to it. */
	private rowBegunIn?: number;
	/** While the handle of the selected cells is dragged: what that would fill. */
	filling?: { target?: CellRange; told?: string };
	/** The one that the client was last told to show. */
	private toldSheet?: Sheet;
	/** The person has asked for a sheet. */
	answersPart = false;
	private isNew = true;
	/** Where the view was on each sheet. */
	private readonly lastPlaces = new Map<Sheet, Place>();

	constructor(
		override readonly document: SheetDocument,
		...person: Person
	) {
		super(document, ...person);
		this.sheet = document.sheets[0];
		this.history = new SheetHistory(this);
		this.switches.set('.vyx:ToggleSheetGrid', true);
		this.dialogs.set(String(WindowId.Formulabar), new FormulaBar(this));
		this.dialogs.set(String(WindowId.Notebookbar), new FontBoxes(this));
	}

	override get states(): Record<string, boolean | string | object> {
		const { document, part, selections } = this;
		return {
			...super.states,
			...objectStates(this),
			'.vyx:DataRanges': usable(this.objectSelection.objects[0]?.fields.chart !== undefined),
			...borderStates(this),
			...outlineStates(this),
			...pageStates(this),
			...hiddenStates(this.sheet),
			...filterStates(this),
			...formatStates(this),
			...mergeStates(this),
			'.vyx:FreezePanes': isFrozen(this),
			'.vyx:ToggleFormula': this.showsCodes,
			[sheetCommand.turn]: this.sheet.isRightToLeft,
			'.vyx:FormatPaintbrush': this.brush !== undefined,
			StatusDocPos: `Sheet ${part + 1} of ${document.sheets.length}`,
			...selectionStates(this.sheet, selections),
			[formulaErrorCommand]: this.formulaError,
		};
	}

	private get formulaError(): object | string {
		const error = this.sheet.errorAt(this.cursor);
		return error ? { error, cell: nameOf(this.cursor) } : '';
	}

	get objectPage(): SheetObjects {
		return this.sheet.objects;
	}

	get page(): ObjectsView['page'] {
		const { hash: id, objects } = this.sheet;
		const { x: width, y: height } = this.places.getSize('printtwips');
		return { id, version: objects.version, width, height };
	}

	get isRightToLeft(): boolean {
		return this.sheet.isRightToLeft;
	}

	get isWriting(): boolean {
		return this.caret !== undefined;
	}

	leaveText(): void {
		this.stopWriting();
	}

	keepCopies(objects: readonly StoredObject[]): void {
		this.copiedObjects = objects;
		this.copied = '';
		this.cut = undefined;
		this.followCopied = undefined;
	}

	/** Beside the selected cells: the next word can be seen there. */
	placeForNew(width: number, height: number, { first, last } = this.selection): MatrixValues {
		const most = Math.min(1, MOST_ACROSS / width, MOST_DOWN / height);
		const [start, y] = this.sheet.areaOf(this.sheet.nearest({ column: last.column + 1, row: first.row }));
		const [across, down] = [width, height].map((length) => Math.round(length * most));
		return [across, 0, 0, down, this.sheet.isRightToLeft ? -start - across : start, y];
	}

	get part(): number {
		return this.document.sheets.indexOf(this.sheet);
	}

	/** Where its cells lie on the tiles that the view shows. */
	get places(): SheetGeometry {
		return this.sheet.placesAt(this.twipsPerPixel);
	}

	get cursor(): Address {
		return this.sheet.merged.firstAt(this.place.cursor);
	}

	get selection(): CellRange {
		const { cursor, start = cursor, end } = this.place;
		return this.sheet.merged.cover(rangeBetween(start, end));
	}

	/** All that are selected; the latest first. */
	get selections(): CellRange[] {
		return [this.selection, ...(this.place.further ?? [])];
	}

	private get nameOfSelection(): string {
		const { sheet, selection, cursor } = this;
		return sheet.merged.isOneCell(selection) ? nameOf(cursor) : nameOfRange(selection);
	}

	/** The cell that moves when the selection grows. */
	get end(): Address {
		return this.place.end;
	}

	show(part: number): void {
		if (part === this.part || !this.document.sheets[part]) return;
		if (!this.text.startsWith('=')) this.stopWriting();
		this.sheet = this.document.sheets[part];
	}

	/** The sheet that it shows has gone or is hidden now: its neighbour takes the place. */
	leaveHiddenSheet(before: readonly Sheet[]): void {
		const { document, sheet } = this;
		if (this.caret !== undefined && !document.isVisible(this.writtenCell.sheet)) this.loseCell();
		if (document.isVisible(sheet)) return;
		const at = before.indexOf(sheet);
		const neighbours = [...before.slice(at + 1), ...before.slice(0, at).reverse()];
		const next = neighbours.find((other) => document.isVisible(other));
		if (next) this.show(document.sheets.indexOf(next));
	}

	/** Moves the cell cursor, or only the other end of the selection. */
	moveTo(cell: Address, extendSelection = false): void {
		this.leaveObjects();
		this.cellLostAt = Number.NEGATIVE_INFINITY;
		this.knowsOfLostWords = false;
		const end = this.sheet.nearest(cell);
		if (!isSame(end, this.cursor)) this.rowBegunIn = undefined;
		this.lastPlaces.set(this.sheet, extendSelection ? { ...this.place, end } : { cursor: end, end });
	}

	/** Also ends the writing. */
	private leaveObjects(): void {
		if (this.objectSelection.isEmpty) this.stopWriting();
		else this.objectSelection.select([]);
	}

	/** On in a row that is being filled. */
	moveByTab(cell: Address): void {
		const begunIn = this.rowBegunIn ?? this.sheet.columns.idAt(this.cursor.column);
		this.moveTo(cell);
		this.rowBegunIn = begunIn;
	}

	/** To the beginning of the next row, if Tab has led here. */
	moveByEnter({ column, row }: Address): void {
		const begunIn = this.rowBegunIn === undefined ? undefined : this.sheet.columns.indexOf(this.rowBegunIn);
		this.moveTo({ column: begunIn ?? column, row });
	}

	select({ first, last }: CellRange): void {
		this.moveTo(first);
		this.moveTo(last, true);
	}

	/** Selects cells that needn't begin at the cursor, such as whole columns. */
	selectAround(place: Place): void {
		if (pickCells(this, place.start ?? place.cursor, place.end)) return;
		this.leaveObjects();
		this.lastPlaces.set(this.sheet, place);
	}

	/** Beside what is selected already. */
	selectAlso(cell: Address): void {
		const further = this.selections;
		this.moveTo(cell);
		this.lastPlaces.set(this.sheet, { ...this.place, further });
	}

	/** Begins to write in the cell, with the caret behind its text. */
	startWriting(): void {
		this.isTypedOver = false;
		if (this.caret !== undefined) return;
		this.history.checkProtection();
		this.moveTo(this.cursor);
		this.history.close();
		this.picksByKeys = !this.text;
		this.writing = { sheet: this.sheet, at: this.cursor };
		this.setOpen(true);
		this.setCaret(this.text.length);
	}

	/** The cell that is being written, or would be. */
	get writtenCell(): { sheet: Sheet; at: Address } {
		return this.writing ?? { sheet: this.sheet, at: this.cursor };
	}

	get isWritingHere(): boolean {
		return this.writing?.sheet === this.sheet;
	}

	get text(): string {
		const { sheet, at } = this.writtenCell;
		return sheet.ownTextAt(at, this.language);
	}

	/** Puts the caret into the text that is being written; what is between it and the anchor is selected. */
	setCaret(caret: number, anchor = caret): void {
		this.inText = { caret: this.nearestInText(caret), anchor: this.nearestInText(anchor) };
	}

	private nearestInText(place: number): number {
		return Math.max(0, Math.min(place, this.text.length));
	}

	/** Where it stands in the text of the cell, while that is being written. An undo may have made that shorter. */
	get caret(): number | undefined {
		return this.inText && this.nearestInText(this.inText.caret);
	}

	/** Where the selection in that text was begun; at the caret when there is none. */
	get anchor(): number {
		return this.nearestInText(this.inText?.anchor ?? 0);
	}

	/** Each line of a cell is a paragraph. */
	override get caretPlace(): CaretPlace | undefined {
		const { caret, anchor, writtenLines } = this;
		if (caret === undefined) return undefined;
		const [at, from] = [caret, anchor].map((place) => {
			const paragraph = writtenLines.findLastIndex(({ start }) => start <= place);
			return { paragraph, index: place - writtenLines[paragraph].start };
		});
		if (caret === anchor) return at;
		return { ...at, anchorParagraph: from.paragraph, anchorIndex: from.index };
	}

	get selectedText(): { from: number; to: number } {
		const { caret = 0, anchor } = this;
		return { from: Math.min(caret, anchor), to: Math.max(caret, anchor) };
	}

	/** Somebody else has changed the text of a cell between two places: whoever writes there goes on where they were. */
	followChange(part: number, at: Address, from: number, to: number, inserted: number): void {
		const { sheet, at: written } = this.writtenCell;
		if (!this.inText || sheet !== this.document.sheets[part] || !isSame(at, written)) return;
		const follow = (place: number) => (place <= from ? place : Math.max(place, to) + from + inserted - to);
		this.setCaret(follow(this.inText.caret), follow(this.inText.anchor));
	}

	/** Cells are about to move. Gives what takes the view along with those that it is at, on all sheets. */
	stayAtCells(): () => void {
		this.lastPlaces.set(this.sheet, this.place);
		const places = Array.from(
			this.lastPlaces,
			([sheet, place]) => [sheet, followPlace(sheet, place)] as const,
		);
		const { writing, text: before } = this;
		const written = writing && new KeptCells(writing.sheet, { first: writing.at, last: writing.at });
		this.followCopied ??= keepCopied(this);
		return () => {
			for (const [sheet, placeNow] of places) this.lastPlaces.set(sheet, placeNow());
			if (!writing || !written?.range) return;
			this.writing = { sheet: writing.sheet, at: written.range.first };
			this.followText(before);
		};
	}

	/** The names of cells have changed in the formula that is being written. */
	private followText(before: string): void {
		const { text, writtenCell } = this;
		if (text === before) return;
		let from = 0;
		while (text[from] === before[from]) from++;
		let same = 0;
		const most = Math.min(text.length, before.length) - from;
		while (same < most && text.at(-1 - same) === before.at(-1 - same)) same++;
		const part = this.document.sheets.indexOf(writtenCell.sheet);
		this.followChange(part, writtenCell.at, from, before.length - same, text.length - same - from);
	}

	/** What is typed next goes to a cell that can be seen. */
	leaveHiddenCells(sheet: Sheet): void {
		const place = sheet === this.sheet ? this.place : this.lastPlaces.get(sheet);
		if (!place || this.writing) return;
		const cursor = sheet.nearestShown(place.cursor);
		if (isSame(cursor, place.cursor)) return;
		const { start = place.cursor, end } = place;
		const isSelected = isWithin(rangeBetween(start, end), cursor);
		this.lastPlaces.set(sheet, isSelected ? { ...place, start, cursor } : { cursor, end: cursor });
	}

	/** Somebody takes out columns or rows: what is written there goes with them. */
	leaveCellIn(sheet: Sheet, along: keyof Address, ids: readonly number[]): void {
		if (this.writing?.sheet !== sheet) return;
		const axis = along === 'column' ? sheet.columns : sheet.rows;
		if (ids.includes(axis.idAt(this.writing.at[along]))) this.loseCell();
	}

	/** Whoever writes there types on for a while. */
	loseCell(): void {
		if (this.caret !== undefined && this.text) this.tellOfLostWords();
		this.stopWriting();
		this.cellLostAt = Date.now();
	}

	/** Beside the pointer. */
	private tellOfFill(filling: { told?: string }, target: CellRange): void {
		const text = previewOfFill(this, target);
		const line = tooltip.write({ type: 'autofillpreviewtooltip', text, cells: nameOfRange(target) });
		if (line !== filling.told) this.client.send(line);
		filling.told = line;
	}

	/** Once for each cell. */
	tellOfLostWords(): void {
		if (!this.knowsOfLostWords) new LostWordsNotice(this).open();
		this.knowsOfLostWords = true;
	}

	/** Whether letters that come now were meant for a cell that is gone, and not for the one in its place. */
	get hasJustLostCell(): boolean {
		return Date.now() - this.cellLostAt < LETTERS_UNDERWAY;
	}

	/** Ends the writing in a cell, whose text stays. */
	stopWriting(): void {
		if (this.caret === undefined) return;
		const { sheet, at } = this.writtenCell;
		const part = this.document.sheets.indexOf(sheet);
		const text = completed(this.text);
		// Somebody may have protected the sheet meanwhile.
		if (part >= 0 && !sheet.isProtected && text !== this.text) {
			this.document.writeOpenCell(this.history.edit('cell'), part, at, text);
		}
		this.inText = undefined;
		this.history.close();
		this.setOpen(false);
		this.writing = undefined;
	}

	/** Ends the writing in a cell. Who has looked for cells on another sheet comes back to the one that was written. */
	finishWriting(): void {
		const { sheet } = this.writtenCell;
		if (this.document.isVisible(sheet)) this.sheet = sheet;
		this.stopWriting();
	}

	override leave(): void {
		super.leave();
		this.stopWriting();
	}

	protected override get storedPlace(): StoredPlace | undefined {
		const { part, place, writing, inText, isTypedOver, picksByKeys, document } = this;
		const selection = this.objectSelection.stored;
		if (!selection) return undefined;
		const cell = writing && { part: document.sheets.indexOf(writing.sheet), at: writing.at };
		const written = cell && { ...cell, inText, isTypedOver, picksByKeys };
		return { part, place, written, selection, reservedIds: [...this.reservedIds] };
	}

	protected override returnTo({ part, place, written, selection, reservedIds }: StoredPlace): void {
		for (const id of reservedIds) this.reservedIds.add(id);
		const { sheets } = this.document;
		this.sheet = sheets[part] ?? this.sheet;
		this.lastPlaces.set(this.sheet, place);
		this.objectSelection.returnTo(selection);
		const sheet = written && sheets[written.part];
		if (!sheet) return;
		const { at, inText, isTypedOver, picksByKeys } = written;
		Object.assign(this, { inText, isTypedOver, picksByKeys, writing: { sheet, at } });
		this.setOpen(true);
	}

	override tell(author: View, wasInput: boolean): void {
		const part = String(this.part);
		// The status has named the first one, and those that have only moved.
		if (this.toldSheet === this.sheet || this.told.part === undefined) {
			if (this.told.part !== part) for (const line of this.introduce()) this.sendToOthers(line);
		}
		// Who has asked for the sheet shows it already: there this comes last.
		else if (!this.answersPart) this.tellPart();
		this.told.part = part;
		this.toldSheet = this.sheet;
		tellOfBlocks(this);
		tellOfGeometry(this);
		this.objectSelection.tell();
		this.tellOfContext();
		this.tellOfFrame();
		const isAnswer = wasInput && this === author;
		const inputSequence = this.inputSequence || undefined;
		const cell = writeCell(this.cell) + part;
		// Once the client has the answer for the cursor, it lets the selection grow by itself.
		if (cell === this.told.caret) tellOfSelection(this);
		if (cell !== this.told.caret || isAnswer) {
			// Whoever opens a spreadsheet asks for the first cell.
			if (!this.isNew) this.client.send(cellCursor.write({ cell: this.cell, inputSequence }));
			this.isNew = false;
			if (cell !== this.told.caret) this.sendToOthers(this.viewCursor());
			this.told.caret = cell;
		}
		tellOfSelection(this);
		tellOfTable(this);
		tellOfRanges(this);
		const target = this.filling?.target;
		this.sendNews(
			cellAutoFillArea.write({ rectangles: target ? [withinCells(this.sheet.areaBetween(target))] : [] }),
		);
		if (target) this.tellOfFill(this.filling!, target);
		tellOfChoices(this);
		if (this.isReadOut) tellOfCells(this, isAnswer);
		this.sendNews(cellAddress.write(this.nameOfSelection));
		this.sendNews(cellFormula.write(this.text));
		this.sendNews(cursorVisible.write(this.caret !== undefined));
		if (this.answersPart) this.tellPart();
		this.answersPart = false;
		tellOfSheetComments(this);
		if (this.caret === undefined || !this.isWritingHere) return;
		const rectangle = writeRectangle(this.caretArea(this.caret));
		if (rectangle === this.told.caretInCell && !isAnswer) return;
		const editorViewId = this === author ? undefined : author.id;
		this.client.send(invalidateCursor.write({ viewId: this.id, editorViewId, rectangle, inputSequence }));
		this.told.caretInCell = rectangle;
	}

	/** The ribbon has tabs for what is selected. */
	private tellOfContext(): void {
		const contexts = [this.objectSelection.context ?? 'Cell'];
		this.sendNews(context.write({ appId: this.document.type, contexts }));
	}

	override introduce(): string[] {
		return [this.viewPart(), this.viewCursor(), viewSelection(this), this.frame];
	}

	/** Others see a frame around the objects that it has selected. */
	private tellOfFrame(): void {
		const { rectangle } = this.objectSelection;
		const frame = rectangle ? `${this.part} ${writeRectangle(rectangle)}` : EMPTY;
		if (frame !== (this.told.frame ?? EMPTY)) this.sendToOthers(this.frame);
		this.told.frame = frame;
	}

	private get frame(): string {
		const { rectangle } = this.objectSelection;
		const selection = rectangle ? writeRectangle(rectangle) : EMPTY;
		return graphicViewSelection.write({ viewId: this.id, selection, part: String(this.part) });
	}

	/** Who asks for a sheet hears which one is shown, even if it is the same. */
	tellPart(): void {
		this.told.part = String(this.part);
		// Each sheet has its size.
		this.client.send(statusUpdate.write(statusFor(this)));
		this.client.send(setPart.write({ part: this.told.part }));
		this.sendToOthers(this.viewPart());
	}

	/** The client wants to know where columns and rows lie, from now on. */
	askForGeometry(): void {
		this.told.geometry = '';
	}

	get place(): Place {
		const known = this.lastPlaces.get(this.sheet);
		if (known) return known;
		const start = this.sheet.nearestShown({ column: 0, row: 0 });
		return { cursor: start, end: start };
	}

	get cell(): Cell {
		return { area: withinCells(this.sheet.areaOf(this.cursor)), ...this.cursor };
	}

	private get writtenLines(): WrittenLine[] {
		return writtenLines(this.writtenCell.sheet, this.writtenCell.at);
	}

	/** That of the caret. */
	get writtenLine(): WrittenLine {
		return this.writtenLines.findLast(({ start }) => start <= this.caret!)!;
	}

	private caretArea(caret: number): RawRectangle {
		const { writtenLine: line } = this;
		const x = xAmong(this.lettersIn(line), caret - line.start, line.left);
		return [Math.round(x), Math.round(line.top), 0, line.height];
	}

	private lettersIn({ start, end, left }: WrittenLine): Letter[] {
		const { sheet, at } = this.writtenCell;
		const letters = lettersOf(this.text.slice(start, end), sheet.formats.at(at).marks, left);
		return sheet.isRightToLeft ? turnedLetters(letters) : letters;
	}

	/** The areas of letters in the text that is being written. */
	lettersBetween(from: number, to: number): RawRectangle[] {
		return this.writtenLines.flatMap((line) =>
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

	/** The place in the text of the cell that is nearest to a point. */
	caretAt(x: number, y: number): number {
		const lines = this.writtenLines;
		const line = lines.findLast(({ top }) => top <= y) ?? lines[0];
		return line.start + offsetAmong(this.lettersIn(line), line.end - line.start, x);
	}

	private setOpen(isOpen: boolean): void {
		const { sheet, at } = this.writtenCell;
		const part = this.document.sheets.indexOf(sheet);
		const note = () => part >= 0 && this.document.noteCells(part, [at]);
		// It may cover much that shows again.
		if (!isOpen) note();
		sheet.setOpen(at, isOpen, this.language);
		note();
	}

	private viewPart(): string {
		return viewPart.write({ viewId: this.id, part: String(this.part) });
	}

	private viewCursor(): string {
		return cellViewCursor.write({
			viewId: this.id,
			rectangle: writeCell(this.cell),
			part: String(this.part),
		});
	}
}
