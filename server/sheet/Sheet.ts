/** One sheet of a spreadsheet: how its cells look, and where they stand. Lengths are print twips, unless a scale is given. */

import type { SheetDimension } from '../../src/geometry/sheet/SheetDimension';
import type { SheetGeometry } from '../../src/geometry/sheet/SheetGeometry';
import { IndexDirection } from '../../src/geometry/sheet/SpanList';
import type { RawRectangle } from '../../src/protocol/rectangles';
import type { SheetPart } from '../../src/protocol/session';
import { readNumber } from '../../src/vector/sheets/numbers';
import type { Counters } from '../objects/Counters';
import type { StoredObject } from '../objects/fields';
import { hexOf } from '../text/looks/letterLooks';
import { type InOrder, Place } from '../undo/order';
import { UndoableRecord } from '../undo/Undoable';
import { type Address, addressOf, type CellRange } from './cells/addresses';
import { MergedCells } from './cells/MergedCells';
import { placesOf } from './cells/SeenCells';
import { COLUMNS, ROWS, WrittenCells } from './cells/WrittenCells';
import type { StoredSheet } from './files/csv';
import { readLook, writeLook } from './files/storedLook';
import type { Calculator } from './formulas/Calculator';
import { isFormula } from './formulas/formulas';
import { GrowingSums } from './formulas/GrowingSums';
import { Borders } from './looks/Borders';
import { Conditions } from './looks/conditions/Conditions';
import { type CellFormat, Formats } from './looks/Formats';
import { PADDING, widthOfText } from './looks/letterSizes';
import { writeNumber } from './looks/numberFormats';
import { SheetObjects } from './objects/SheetObjects';
import { SheetFilter } from './tables/SheetFilter';
import { Tables } from './tables/Tables';
import { SheetPages } from './wholeSheets/SheetPages';

/** For places in print twips, which are the same at each. */
const ANY_SCALE = 15;
/** Empty ones that can be scrolled to behind the last with a content, and how many can be at least. */
const SPARE = 5;
const FEWEST_ROWS = 100;
const FEWEST_COLUMNS = 26;

/** What people choose for a sheet as a whole. */
export interface ChosenForSheet {
	isThere: boolean;
	name: string;
	isHidden: boolean;
	isProtected: boolean;
	colour: string;
}

export class Sheet extends WrittenCells implements InOrder {
	name: string;
	isHidden = false;
	isProtected = false;
	/** Its first column stands at the right. Places are counted from there, and clients turn the whole sheet over. */
	isRightToLeft = false;
	/** Of its tab: six digits, or nothing. */
	colour = '';
	readonly borders = new Borders(this);
	readonly formats = new Formats(this);
	readonly conditions = new Conditions(this);
	readonly tables = new Tables(this);
	readonly merged = new MergedCells(this);
	readonly objects: SheetObjects;
	/** Among the others. */
	readonly place = new Place(0);
	private choices?: UndoableRecord<ChosenForSheet>;
	readonly filter = new SheetFilter(this);
	readonly sums = new GrowingSums(this);
	readonly pages = new SheetPages(this);
	private storedObjects: readonly StoredObject[];
	/** The last that stay in place, by their ids. */
	private lastFrozen: Partial<Address> = {};
	/** Where the cells lie at each scale at which somebody looks at them, and what that was made of. */
	private readonly places = new Map<number, SheetGeometry>();
	private placed: unknown[] = [];

	constructor(
		{ name, rows, more }: StoredSheet,
		/** What it is known by, wherever it is moved. */
		readonly hash: string,
		private readonly calculator: Calculator,
		private readonly counters: Counters,
	) {
		super(rows);
		this.objects = new SheetObjects(this, counters);
		this.name = name;
		readLook(this, rows, more);
		this.storedObjects = Array.isArray(more?.objects) ? more.objects : [];
	}

	/** Once it stands among the others: charts may need their cells. */
	readObjects(): void {
		this.objects.read(this.storedObjects);
		this.storedObjects = [];
	}

	/** By which edits. The sheet may differ from it: two can't have the same name, and one has to show. */
	get chosen(): UndoableRecord<ChosenForSheet> {
		const { name, isHidden, isProtected, colour } = this;
		this.choices ??= new UndoableRecord({ isThere: false, name, isHidden, isProtected, colour });
		return this.choices;
	}

	/** Everything that a new sheet needs to be the same. */
	toStored(): StoredSheet {
		const rows = this.toRows();
		return {
			name: this.name,
			rows,
			more: { ...writeLook(this, rows), objects: this.objects.toStored() },
		};
	}

	/** The one below a place in print twips. */
	cellAt(x: number, y: number): Address {
		return addressOf(this.placesAt(ANY_SCALE).getCellFromPos({ x, y }, 'printtwips'));
	}

	/** As the client lists it. */
	get status(): SheetPart {
		const { name, hash, isHidden, isProtected, isRightToLeft, colour } = this;
		return {
			name,
			hash,
			visible: isHidden ? 0 : 1,
			...(isProtected && { protected: 1 }),
			...(isRightToLeft && { rtllayout: 1 }),
			...(colour && { color: colour }),
		};
	}

	/** The last column and the last row in which there is something to see. */
	get drawnEnd(): Address {
		const { end, objects, merged } = this;
		const inUse = merged.in({ first: { column: 0, row: 0 }, last: end }).map(({ last }) => last);
		// Whole columns and rows end nowhere.
		const ends = [end, ...inUse.filter(({ column, row }) => column < COLUMNS - 1 && row < ROWS - 1)];
		if (objects.end) ends.push(objects.end);
		// A file or a paste may go on beyond the last column.
		return this.nearest({
			column: Math.max(...ends.map(({ column }) => column)),
			row: Math.max(...ends.map(({ row }) => row)),
		});
	}

	/** As far as there is something to see, and a bit further. */
	get size(): { width: number; height: number } {
		const column = Math.max(FEWEST_COLUMNS, this.drawnEnd.column + 1 + SPARE) - 1;
		const row = Math.max(FEWEST_ROWS, this.drawnEnd.row + 1 + SPARE) - 1;
		const [left, top, width, height] = this.areaOf(this.nearest({ column, row }));
		return { width: left + width, height: top + height };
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

	/** What a cell shows: the result, where it has a formula. */
	shownAt(at: Address): string {
		return this.isOpen(at) ? this.ownTextAt(at) : this.settledAt(at);
	}

	/** What others go on with while somebody writes there. */
	settledAt(at: Address): string {
		const text = this.textAt(at);
		return isFormula(text) ? this.calculator.shownAt(this, at) : text;
	}

	/** Why its formula has failed. */
	errorAt(at: Address): string | undefined {
		return isFormula(this.textAt(at)) && !this.isOpen(at) ? this.calculator.errorAt(this, at) : undefined;
	}

	/** In which its numbers and dates show. */
	get language(): string {
		return this.calculator.language ?? '';
	}

	/** What shows in a cell as it is painted: a number in the format of its cell. */
	writtenAt(at: Address, language = this.language): string {
		const text = this.shownAt(at);
		if (this.isOpen(at)) return text;
		const time = this.timeAt(at);
		if (time !== undefined) return time;
		const { number } = this.formats.at(at);
		const isReady = !number && isFormula(this.textAt(at)) && this.calculator.isTextAt(this, at);
		return isReady ? text : writeNumber(text, number, language);
	}

	protected override isForPercents(at: Address): boolean {
		return this.formats.at(at).number?.kind === 'percent';
	}

	/** What its formula makes of times, unless the cell has a format for numbers of its own. */
	timeAt(at: Address): string | undefined {
		const isPlain = isFormula(this.textAt(at)) && !this.isOpen(at) && !this.formats.at(at).number;
		return isPlain ? this.calculator.timeAt(this, at) : undefined;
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

	/** Where its cells lie on tiles of a scale. */
	placesAt(twipsPerPixel: number): SheetGeometry {
		const [columns, rows] = [this.columns.report, this.rows.report];
		if (columns !== this.placed[0] || rows !== this.placed[1]) this.places.clear();
		this.placed = [columns, rows];
		let geometry = this.places.get(twipsPerPixel);
		if (!geometry) {
			geometry = placesOf(this.geometry, twipsPerPixel);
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

	/** Also of the cells that it is merged with. */
	areaOf(at: Address): RawRectangle {
		return this.areaBetween(this.merged.cellsAt(at));
	}

	areaBetween({ first, last }: CellRange): RawRectangle {
		const [from, to] = [first, last].map(({ column, row }) => ({ x: column, y: row }));
		return this.placesAt(ANY_SCALE).getCellsArea(from, to, 'printtwips');
	}

	/** Where a line of a cell's text begins. */
	textLeftOf(at: Address, line = this.writtenAt(at)): number {
		const [left, , width] = this.areaOf(at);
		const format = this.formats.at(at);
		const side = this.sideOf(format) ?? (this.isNumberAt(at) ? 'right' : 'left');
		if (side === 'left') return left + PADDING;
		const free = width - 2 * PADDING - widthOfText(line, format.marks);
		if (side === 'center') return left + PADDING + Math.max(0, free / 2);
		// What is being written goes on over the cells behind it, not over those before.
		return left + PADDING + (this.isOpen(at) ? Math.max(0, free) : free);
	}

	/** Where its text was put, as places are counted here. Nothing where that follows from the text. */
	sideOf({ across }: CellFormat): CellFormat['across'] {
		if (!this.isRightToLeft || !across || across === 'center') return across;
		return across === 'left' ? 'right' : 'left';
	}

	/** Those stand at the right edge of their cells. */
	isNumberAt(at: Address): boolean {
		const text = this.shownAt(at);
		return !Number.isNaN(readNumber(text)) || this.writtenAt(at) !== text;
	}

	nearest({ column, row }: Address): Address {
		return {
			column: Math.max(0, Math.min(column, COLUMNS - 1)),
			row: Math.max(0, Math.min(row, ROWS - 1)),
		};
	}

	/** The given cell, or the next one that shows where its column or row is hidden. */
	nearestShown({ column, row }: Address): Address {
		const places = this.placesAt(ANY_SCALE);
		return {
			column: nextShown(places.getColumnsGeometry(), column),
			row: nextShown(places.getRowsGeometry(), row),
		};
	}

	/** A copy of the sheet, under another name. */
	copy(name: string, hash: string): Sheet {
		const copy = new Sheet({ ...this.toStored(), name }, hash, this.calculator, this.counters);
		copy.isHidden = false;
		copy.isProtected = false;
		return copy;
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
		if (sheet.merged.at(at)) continue;
		width = Math.max(width, widthOfText(sheet.writtenAt(at), sheet.formats.at(at).marks));
	}
	return width ? width + 2 * PADDING : sheet.columns.sizeOf(column);
}
