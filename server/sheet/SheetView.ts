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
import { EMPTY, writeRectangle } from '../../src/protocol/rectangles';
import { statusUpdate } from '../../src/protocol/session';
import { sheetCommand } from '../../src/protocol/sheets';
import type { MatrixValues } from '../../src/protocol/vectors/primitives';
import { reportSheetComments } from '../comments/sheetComments';
import { tellOfComments } from '../comments/tell';
import { objectStates } from '../objects/commands/commands';
import type { StoredObject } from '../objects/fields';
import type { ObjectsView } from '../objects/ObjectsView';
import { ObjectSelection, type StoredSelection } from '../objects/Selection';
import { statusFor } from '../reports';
import { joinStates, type Person, usable, View } from '../View';
import { tellOfBlocks } from '../vectors/sheets';
import { hiddenStates } from './axes/axisCommands';
import { outlineStates } from './axes/outlines';
import { isFrozen } from './axes/panes';
import {
	type Address,
	type CellRange,
	isSame,
	isWithin,
	nameOf,
	nameOfRange,
	rangeBetween,
} from './cells/addresses';
import { mergeStates } from './cells/mergeCommands';
import { SeenCells } from './cells/SeenCells';
import type { CopiedCells } from './copying/CopiedCells';
import { followPlace, type Place } from './following';
import { plainLine } from './looks/Borders';
import { borderStates } from './looks/borderCommands';
import { FontBoxes } from './looks/FontBoxes';
import type { CellFormat } from './looks/Formats';
import { formatStates } from './looks/formatCommands';
import type { SheetObjects } from './objects/SheetObjects';
import { tellOfCells } from './readOut';
import {
	tellOfChoices,
	tellOfGeometry,
	tellOfRanges,
	tellOfSelection,
	tellOfTable,
	viewSelection,
} from './reports';
import type { Sheet } from './Sheet';
import type { SheetDocument } from './SheetDocument';
import { SheetHistory } from './SheetHistory';
import { selectionStates } from './selectionStates';
import { filterStates } from './tables/filterCommands';
import { pageStates } from './wholeSheets/pageCommands';
import { FormulaBar } from './writing/FormulaBar';
import { previewOfFill } from './writing/filling';
import { pickCells } from './writing/picking';
import { type StoredWriting, Writing } from './writing/Writing';

/** Twips that a new object takes at most. */
const [MOST_ACROSS, MOST_DOWN] = [8000, 6000];

interface StoredPlace {
	part: number;
	place: Place;
	/** The cell that is being written. */
	written?: StoredWriting;
	selection: StoredSelection;
	reservedIds: readonly number[];
}

export class SheetView extends View implements ObjectsView {
	/** The sheet that it shows. */
	sheet: Sheet;
	readonly history: SheetHistory;
	/** By where the client sees them it names cells. */
	seen = new SeenCells();
	readonly writing = new Writing(this);
	/** For the objects that it makes. */
	readonly reservedIds = new Set<number>();
	readonly objectSelection = new ObjectSelection(this);
	hearsOfPointer = true;
	carriedFrom?: { x: number; y: number };
	/** What Cut and Copy took, for the command Paste: cells, the letters of one, or objects. */
	copied?: CopiedCells | string;
	copiedObjects: readonly StoredObject[] = [];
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
		return joinStates(
			super.states,
			objectStates(this),
			borderStates(this),
			outlineStates(this),
			pageStates(this),
			hiddenStates(this.sheet),
			filterStates(this),
			formatStates(this),
			mergeStates(this),
			selectionStates(this.sheet, selections),
			{
				'.vyx:DataRanges': usable(this.objectSelection.objects[0]?.fields.chart !== undefined),
				'.vyx:FreezePanes': isFrozen(this),
				'.vyx:ToggleFormula': this.showsCodes,
				[sheetCommand.turn]: this.sheet.isRightToLeft,
				'.vyx:FormatPaintbrush': this.brush !== undefined,
				StatusDocPos: `Sheet ${part + 1} of ${document.sheets.length}`,
				[formulaErrorCommand]: this.formulaError,
			},
		);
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
		return this.writing.caret !== undefined;
	}

	override get caretPlace(): CaretPlace | undefined {
		return this.writing.caretPlace;
	}

	leaveText(): void {
		this.writing.stop();
	}

	keepCopies(objects: readonly StoredObject[]): void {
		this.copiedObjects = objects;
		this.copied = undefined;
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
		if (!this.writing.text.startsWith('=')) this.writing.stop();
		this.sheet = this.document.sheets[part];
	}

	/** The sheet that it shows has gone or is hidden now: its neighbour takes the place. */
	leaveHiddenSheet(before: readonly Sheet[]): void {
		const { document, sheet } = this;
		if (this.isWriting && !document.isVisible(this.writing.cell.sheet)) this.writing.loseCell();
		if (document.isVisible(sheet)) return;
		const at = before.indexOf(sheet);
		// All of them may have gone at once.
		const neighbours = [...before.slice(at + 1), ...before.slice(0, at).reverse(), ...document.sheets];
		const next = neighbours.find((other) => document.isVisible(other));
		if (next) this.show(document.sheets.indexOf(next));
	}

	/** Moves the cell cursor, or only the other end of the selection. */
	moveTo(cell: Address, extendSelection = false): void {
		this.leaveObjects();
		this.writing.forgetLostCell();
		const end = this.sheet.nearest(cell);
		if (!isSame(end, this.cursor)) this.rowBegunIn = undefined;
		this.lastPlaces.set(this.sheet, extendSelection ? { ...this.place, end } : { cursor: end, end });
	}

	/** Also ends the writing. */
	private leaveObjects(): void {
		if (this.objectSelection.isEmpty) this.writing.stop();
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

	/** Cells are about to move. Gives what takes the view along with those that it is at, on all sheets. */
	stayAtCells(): () => void {
		this.lastPlaces.set(this.sheet, this.place);
		const places = Array.from(
			this.lastPlaces,
			([sheet, place]) => [sheet, followPlace(sheet, place)] as const,
		);
		const followCell = this.writing.stayAtCell();
		if (typeof this.copied === 'object') this.copied.stayAtCells(this.document);
		return () => {
			for (const [sheet, placeNow] of places) this.lastPlaces.set(sheet, placeNow());
			followCell();
		};
	}

	/** Rows may follow each other in another order soon: whoever writes in one goes along with it. */
	stayInRow(): () => void {
		const { sheet, at } = this.writing.cell;
		const followCell = this.writing.stayAtCell();
		return () => {
			followCell();
			const { at: now } = this.writing.cell;
			if (this.isWriting && !isSame(now, at)) this.lastPlaces.set(sheet, { cursor: now, end: now });
		};
	}

	/** What is typed next goes to a cell that can be seen. */
	leaveHiddenCells(sheet: Sheet): void {
		const place = sheet === this.sheet ? this.place : this.lastPlaces.get(sheet);
		if (!place || this.isWriting) return;
		const cursor = sheet.nearestShown(place.cursor);
		if (isSame(cursor, place.cursor)) return;
		const { start = place.cursor, end } = place;
		const isSelected = isWithin(rangeBetween(start, end), cursor);
		this.lastPlaces.set(sheet, isSelected ? { ...place, start, cursor } : { cursor, end: cursor });
	}

	/** Beside the pointer. */
	private tellOfFill(filling: { told?: string }, target: CellRange): void {
		const text = previewOfFill(this, target);
		const line = tooltip.write({ type: 'autofillpreviewtooltip', text, cells: nameOfRange(target) });
		if (line !== filling.told) this.client.send(line);
		filling.told = line;
	}

	override leave(): void {
		super.leave();
		this.writing.stop();
	}

	protected override get storedPlace(): StoredPlace | undefined {
		const { part, place, writing } = this;
		const selection = this.objectSelection.stored;
		if (!selection) return undefined;
		return { part, place, written: writing.stored, selection, reservedIds: [...this.reservedIds] };
	}

	protected override returnTo({ part, place, written, selection, reservedIds }: StoredPlace): void {
		for (const id of reservedIds) this.reservedIds.add(id);
		const { sheets } = this.document;
		this.sheet = sheets[part] ?? this.sheet;
		this.lastPlaces.set(this.sheet, place);
		this.objectSelection.returnTo(selection);
		if (written) this.writing.returnTo(written);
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
		this.sendNews(cellFormula.write(this.writing.text));
		this.sendNews(cursorVisible.write(this.isWriting));
		if (this.answersPart) this.tellPart();
		this.answersPart = false;
		if (this.told.comments) tellOfComments(this, reportSheetComments(this.document));
		const { caretArea } = this.writing;
		if (!caretArea) return;
		const rectangle = writeRectangle(caretArea);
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
