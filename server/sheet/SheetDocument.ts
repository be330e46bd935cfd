/** An open spreadsheet. Its parts are its sheets, which go by their index. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { missingFunctionsCommand } from '../../src/protocol/cells';
import { tableStylesCommand } from '../../src/protocol/tableStyles';
import { Comments } from '../comments/Comments';
import type { CommentedCells } from '../comments/sheetComments';
import { sheetFormats } from '../files/formats';
import { OpenDocument, type PaintArea, type PartArea } from '../OpenDocument';
import { Counters } from '../objects/Counters';
import { tellOfChange } from '../reports';
import { type Edit, longAgo } from '../undo/edits';
import type { Person } from '../View';
import { OVERFLOW } from '../vectors/cellPrimitives';
import { blocksOf } from '../vectors/SheetBlocks';
import { tellOfBlocks } from '../vectors/sheets';
import { type Address, boundsOf, type CellRange, cellsIn, isWithin, onlyCell } from './cells/addresses';
import type { KeptCells } from './cells/KeptCells';
import type { SeenCells } from './cells/SeenCells';
import { isOpenCell, joined, type Line, linesOf, type NamesakeFormulas } from './cells/WrittenCells';
import { readCsv, writeCsv } from './files/csv';
import { Calculator } from './formulas/Calculator';
import { missingFunctions } from './formulas/FormulaReader';
import { optimalHeight } from './looks/cellTexts';
import type { CellFormat } from './looks/Formats';
import { paintSheet } from './paint';
import { Sheet } from './Sheet';
import { SheetView } from './SheetView';
import { TableStyles } from './tables/TableStyles';
import type { Table } from './tables/Tables';

/** A sheet, and the cell on it that is meant, if any. */
export interface CellPlace {
	sheet: Sheet;
	at?: Address;
}

/** A change of the sheets themselves: of their order, or of their columns and rows. */
export interface SheetChange {
	make(): void;
	takeBack(): void;
	/** Another edit was undone or redone, while this is taken back. */
	follow?(edit: Edit): void;
	/** What its author is shown after an undo. */
	place: CellPlace;
}

/** Pages that come back to the next server go on with the ids that they know. */
export interface KeptIds {
	/** None up to it is given to a new object. */
	latest: number;
}

/** There are no dialogs for them yet. */
const withoutDialogs = {
	'.vyx:CondDateFormatDialog': 'disabled',
	'.vyx:NewTableStyle': 'disabled',
	'.vyx:HyperlinkDialog': 'disabled',
	'.vyx:Validation': 'disabled',
	'.vyx:DefineName': 'disabled',
	'.vyx:EditHeaderAndFooter': 'disabled',
};

/** Whoever begins a spreadsheet in these has its first column at the right. */
const writtenFromTheRight = new Set(['ar', 'fa', 'he', 'ur']);

/** So many pages can come back after their views were forgotten, and still know their cells. */
const MOST_AWAY = 50;

export class SheetDocument extends OpenDocument<SheetView> {
	private readonly seenByPages = new Map<string, SeenCells>();
	override readonly type = 'spreadsheet';
	override readonly formats = sheetFormats;
	/** In their order. */
	sheets: readonly Sheet[];
	/** Also those that were deleted: they may come back. */
	readonly everySheet: Set<Sheet>;
	readonly tableStyles = new TableStyles();
	readonly counters = new Counters();
	readonly calculator = new Calculator(() => this.sheets);
	readonly comments = new Comments<CommentedCells>();
	private readonly changes = new WeakMap<Edit, SheetChange[]>();
	/** Those that were taken back, and follow what others undo. */
	private readonly followers = new Set<SheetChange>();
	/** For each sheet, what `WrittenCells.renameSheet` has given when it got its name. */
	private readonly passedOver = new WeakMap<Sheet, ReadonlyMap<Sheet, NamesakeFormulas>>();
	/** Since cells have moved last: sheets have come, gone, or got other names. */
	private haveNamesChanged = false;
	/** Some sheet has had the name of one that was gone: names alone don't tell which of them a formula means. */
	private hadNamesakes = false;
	private latestHash = 0;
	onLanguageChosen: () => void = () => {};

	constructor(name: string, file: string, nextNumber: () => number, kept?: KeptIds) {
		super(name, nextNumber);
		const stored = readCsv(file);
		this.sheets = stored.map((sheet) => new Sheet(sheet, this.nextHash(), this.calculator, this.counters));
		if (this.sheets.every(({ isHidden }) => isHidden)) this.sheets[0].isHidden = false;
		this.tableStyles.read(stored[0].more?.tableStyles);
		this.everySheet = new Set(this.sheets);
		for (const [i, { chosen, place }] of this.sheets.entries()) {
			chosen.set(longAgo, { isThere: true });
			place.set(longAgo, i);
		}
		for (const sheet of this.sheets) this.followObjects(sheet);
		this.counters.reserve([kept?.latest]);
	}

	override get ids(): KeptIds {
		return { latest: this.counters.latestId };
	}

	private followObjects(sheet: Sheet): void {
		sheet.readObjects();
		sheet.conditions.onLateChange = (cells) => {
			if (!this.sheets.includes(sheet)) return;
			this.noteRows(sheet, cells.map(onlyCell));
			tellOfChange(this);
			for (const view of this.views.values()) tellOfBlocks(view);
		};
		sheet.objects.onChange = (area) => {
			const part = this.sheets.indexOf(sheet);
			if (area && part >= 0) this.noteChange({ ...sheet.objects.areaOnCells(area), part: String(part) });
			this.noteEdit();
		};
	}

	/** In which numbers and dates show, for everybody: that of who has opened it first. */
	get resultLanguage(): string | undefined {
		return this.calculator.language;
	}

	set resultLanguage(language: string | undefined) {
		this.calculator.language = language;
		this.calculator.forgetAll();
		for (const sheet of this.sheets) {
			sheet.readDates(language ?? '');
			this.noteSheet(sheet);
		}
	}

	override noteLanguage(language: string): void {
		if (this.resultLanguage !== undefined) return;
		this.resultLanguage = language;
		this.onLanguageChosen();
		if (!writtenFromTheRight.has(language.split('-')[0]) || !this.isUntouched) return;
		this.changeLook(() => {
			for (const sheet of this.sheets) sheet.isRightToLeft = true;
		});
	}

	private get isUntouched(): boolean {
		return this.sheets.every((sheet) => {
			const { rows, more = {} } = sheet.toStored();
			return rows.flat().every((text) => !text) && Object.values(more).every((look) => look === undefined);
		});
	}

	nextHash(): string {
		return `sheet${this.latestHash++}`;
	}

	override get outline(): string {
		return JSON.stringify(this.sheets.map(({ size, status }) => [size, status]));
	}

	override get states() {
		return {
			...super.states,
			[tableStylesCommand]: this.tableStyles.state,
			[missingFunctionsCommand]: missingFunctions,
			...withoutDialogs,
		};
	}

	override hasPart(part: string): boolean {
		return /^\d+$/.test(part) && part in this.sheets;
	}

	override statusFor({ part, sheet }: SheetView) {
		return {
			...sheet.size,
			vector: true,
			partscount: this.sheets.length,
			selectedpart: String(part),
			parts: this.sheets.map(({ status }) => status),
		};
	}

	override paint(context: SKRSContext2D, area: PaintArea): void {
		paintSheet(context, this.sheets[Number(area.part)], area);
	}

	/** The client shows rows and columns in whole pixels. */
	override areaOnTiles(area: PartArea, twipsPerPixel: number): PartArea {
		const places = this.sheets[Number(area.part)].placesAt(twipsPerPixel);
		const start = places.getTileTwipsPointFromPrint({ x: area.left, y: area.top });
		const end = places.getTileTwipsPointFromPrint({ x: area.right, y: area.bottom });
		return { ...area, left: start.x, top: start.y, right: end.x, bottom: end.y };
	}

	override write(): string {
		const [first, ...others] = this.sheets.map((sheet) => sheet.toStored());
		// It has what belongs to all.
		const more = { ...first.more, tableStyles: this.tableStyles.toStored() };
		return writeCsv([{ ...first, more }, ...others]);
	}

	/** For other programs. */
	writePlain(): string {
		return writeCsv(this.sheets.map((sheet) => ({ name: sheet.name, rows: sheet.toRows() })));
	}

	/** Writes texts into cells, which are given with them. They are in English, as cells keep them. */
	writeCells(edit: Edit, part: number, texts: Iterable<readonly [Address, string]>): void {
		this.writeLines(edit, part, linesOf(texts));
	}

	writeLines(edit: Edit, part: number, lines: readonly Line[]): void {
		const changed = lines.map(({ at, texts }) => ({
			first: at,
			last: { column: at.column + texts.length - 1, row: at.row },
		}));
		this.writeIn(edit, part, changed, (sheet) => sheet.write(edit, lines));
		this.sheets[part].sums.grow(this, edit, joined(changed));
	}

	/** Rows of a block follow each other in another order now: `rows` has where each of them stood. */
	sort(edit: Edit, part: number, block: CellRange, rows: readonly number[]): void {
		const sheet = this.sheets[part];
		this.keepRowsFitting(edit, sheet, rows, () => sheet.sort(edit, block, rows));
		this.comments.version++;
		this.noteRanges(part, [block]);
		this.noteEdit();
	}

	/** The whole text of a cell in which people write, in their language. */
	writeOpenCell(edit: Edit, part: number, at: Address, text: string): void {
		this.writeIn(edit, part, [onlyCell(at)], (sheet) => sheet.writeOwn(edit, at, text));
	}

	private writeIn(edit: Edit, part: number, changed: CellRange[], write: (sheet: Sheet) => void): void {
		const sheet = this.sheets[part];
		const rows = changed.map(({ first }) => first.row);
		this.keepRowsFitting(edit, sheet, rows, () => write(sheet));
		this.noteRanges(part, joined(changed));
		this.noteEdit();
	}

	/** Changes how cells look. */
	format(
		edit: Edit,
		part: number,
		ranges: readonly CellRange[],
		apply: (format: CellFormat) => CellFormat,
		/** The cells may need another height then. */
		resizes: boolean,
	): void {
		const sheet = this.sheets[part];
		if (resizes) sheet.formats.hasTallCells = true;
		const rows = (resizes ? ranges : []).flatMap(({ first, last }) => {
			const count = Math.min(last.row, sheet.end.row) + 1 - first.row;
			return Array.from({ length: Math.max(0, count) }, (_, i) => first.row + i);
		});
		this.keepRowsFitting(edit, sheet, rows, () => {
			for (const range of ranges) sheet.formats.change(edit, range, apply);
		});
		this.noteCells(part, sheet.formats.cornersOf(edit));
		this.noteEdit();
	}

	/** Rows are as high as their texts need after a change in them, unless somebody has chosen another height. */
	keepRowsFitting(edit: Edit, sheet: Sheet, changed: readonly number[], change: () => void): void {
		const { formats, rows } = sheet;
		const fitting = (formats.hasTallCells ? [...new Set(changed)] : []).filter(
			(row) => !rows.isChosen(row) || rows.sizeOf(row) === optimalHeight(sheet, row),
		);
		change();
		const heights = fitting
			.map((row) => ({ row, size: optimalHeight(sheet, row) }))
			.filter(({ row, size }) => size !== rows.sizeOf(row));
		if (!heights.length) return;
		const looks = new Map(heights.map(({ row, size }) => [rows.idAt(row), { size, isChosen: false }]));
		const [first] = looks.keys();
		this.change(edit, {
			...rows.changeLooks(edit, looks),
			get place() {
				return { sheet, at: { column: 0, row: rows.countBefore(first) } };
			},
		});
	}

	/** Changes what no cell shows. */
	changeLook(change: () => void): void {
		change();
		this.noteEdit();
	}

	setTable(edit: Edit, part: number, table: Table): void {
		this.sheets[part].tables.set(edit, table);
		this.noteCells(part, [table.range.first, table.range.last]);
		this.noteEdit();
	}

	setMerged(edit: Edit, part: number, ranges: readonly CellRange[], isMerged: boolean): void {
		for (const range of ranges) this.sheets[part].merged.set(edit, range, isMerged);
		this.noteMerged(part, ranges);
		if (ranges.length) this.noteEdit();
	}

	/** The borders within them come and go. */
	private noteMerged(part: number, ranges: readonly CellRange[]): void {
		if (!ranges.length) return;
		this.noteCells(
			part,
			ranges.flatMap(({ first, last }) => [first, last]),
		);
		blocksOf(this.sheets[part]).noteCells(boundsOf(ranges), true);
	}

	/** Makes a change that belongs to an edit. */
	change(edit: Edit, change: SheetChange): void {
		change.make();
		this.changes.set(edit, [...(this.changes.get(edit) ?? []), change]);
		this.noteSheet(change.place.sheet);
		this.noteEdit();
	}

	private setChangesUndone(edit: Edit, undone: boolean): CellPlace | undefined {
		const changes = this.changes.get(edit) ?? [];
		for (const change of undone ? changes.toReversed() : changes) {
			if (undone) change.takeBack();
			else change.make();
			if (change.follow && undone) this.followers.add(change);
			else this.followers.delete(change);
			this.noteSheet(change.place.sheet);
		}
		if (changes.length) this.noteEdit();
		return changes[0]?.place;
	}

	override get wordsOfEdits() {
		return new Map(this.sheets.flatMap((sheet) => [...sheet.wordsOfEdits]));
	}

	setUndone(edit: Edit, undone: boolean): CellPlace | undefined {
		const sheets = [...this.everySheet];
		const settleObjects = sheets.map(({ objects }) => objects.beginUndo(edit));
		const followers = Array.from(this.views.values(), (view) => view.stayInRow());
		edit.undone = undone;
		for (const sheet of sheets) sheet.noteUndone();
		for (const follow of followers) follow();
		this.comments.version++;
		const sheetOfObjects = sheets.filter((_, i) => settleObjects[i]())[0];
		const changed = this.setChangesUndone(edit, undone);
		for (const change of this.followers) change.follow!(edit);
		// What moves cells changes formulas on other sheets, too.
		const places = this.sheets.flatMap((_, part) => this.noteCellsOf(edit, part) ?? []);
		const author = [...this.views.values()].find(({ history }) =>
			history.steps.some((step) => step === edit),
		);
		const place = places.find(({ sheet }) => sheet === author?.sheet) ?? places[0] ?? changed;
		if (place) return place;
		const printed = sheets.find(({ pages }) => pages.isChangedBy(edit));
		if (printed) {
			this.noteEdit();
			return { sheet: printed };
		}
		if (sheetOfObjects) return { sheet: sheetOfObjects };
		const commented = this.comments.placeOf(edit);
		return commented && { sheet: commented.sheet, at: commented.cells.range?.first };
	}

	/** All that an edit has changed in the cells of a sheet looks different. Gives the first of these, if there are any. */
	private noteCellsOf(edit: Edit, part: number): CellPlace | undefined {
		const sheet = this.sheets[part];
		const bordered = this.noteBorders(edit, part);
		const merged = sheet.merged.rangesOf(edit);
		this.noteMerged(part, merged);
		const changed = [
			...sheet.rangesOf(edit),
			...sheet.tables.cornersOf(edit).map(onlyCell),
			...sheet.formats.cornersOf(edit).map(onlyCell),
		];
		this.noteRanges(part, changed);
		const [range] = [...bordered, ...merged, ...changed];
		if (!range) return undefined;
		this.noteEdit();
		return { sheet, at: range.first };
	}

	forgetFinal(): void {
		this.comments.forgetFinal();
		for (const sheet of this.everySheet) {
			sheet.forgetFinal();
			sheet.formats.forgetFinal();
			sheet.borders.forgetFinal();
			sheet.objects.forgetFinal();
		}
	}

	/** Gives the cells whose borders an edit has changed. Thick ones reach into the cells around those. */
	noteBorders(edit: Edit, part: number): CellRange[] {
		const sheet = this.sheets[part];
		const ranges = sheet.borders.rangesOf(edit);
		for (const { first, last } of ranges) {
			const around = {
				first: sheet.nearest({ column: first.column - 1, row: first.row - 1 }),
				last: sheet.nearest({ column: last.column + 1, row: last.row + 1 }),
			};
			this.noteCells(part, [around.first, around.last]);
			blocksOf(sheet).noteCells(around, true);
		}
		if (ranges.length) this.noteEdit();
		return ranges;
	}

	private keepFormulas(): void {
		for (const sheet of this.everySheet) sheet.keepFormulas(this, this.haveNamesChanged);
		this.haveNamesChanged = false;
	}

	/** A sheet is about to get a name, or to come with it: formulas go on knowing which one they mean. */
	private keepNamesakes(sheet: Sheet, name = sheet.name): void {
		this.hadNamesakes ||= [...this.everySheet].some((other) => other !== sheet && isCalled(other, name));
		if (this.hadNamesakes) this.keepFormulas();
	}

	/** Puts columns or rows in, or takes them out: formulas and people stay with their cells. */
	moveCells(move: () => void): void {
		this.keepFormulas();
		const followers = Array.from(this.views.values(), (view) => view.stayAtCells());
		const followResults = this.calculator.stayAtCells();
		move();
		this.comments.version++;
		for (const sheet of this.everySheet) {
			sheet.renameCells();
			sheet.filter.settle();
		}
		for (const follow of followers) follow();
		// Cells have other names now, in whichever formulas.
		this.noteSheets(followResults());
	}

	/** Formulas go on naming its cells. Those that had the new name already don't follow when it gets another one. */
	renameSheet(sheet: Sheet, name: string): void {
		const { name: before } = sheet;
		this.keepNamesakes(sheet, name);
		this.haveNamesChanged = true;
		const passedOver = this.passedOver.get(sheet);
		const followers = Array.from(this.views.values(), (view) => view.stayAtCells());
		sheet.name = name;
		const others = Array.from(
			this.everySheet,
			(other) => [other, other.renameSheet(before, name, passedOver?.get(other))] as const,
		);
		for (const follow of followers) follow();
		this.passedOver.set(sheet, new Map(others));
	}

	/** Sheets come, go, or stand elsewhere. Tiles go by the index of their sheet. */
	setSheets(sheets: readonly Sheet[]): void {
		const before = this.sheets;
		const come = sheets.filter((sheet) => !before.includes(sheet));
		for (const sheet of come) this.keepNamesakes(sheet);
		this.sheets = sheets;
		this.haveNamesChanged ||= come.length > 0 || sheets.length < before.length;
		this.comments.version++;
		for (const sheet of sheets) {
			if (!this.everySheet.has(sheet)) this.followObjects(sheet);
			this.everySheet.add(sheet);
		}
		// Formulas name what they mean now. No cell is moved for that.
		if (this.hadNamesakes && this.haveNamesChanged) this.moveCells(() => {});
		const moved = sheets.filter((sheet, index) => sheet !== before[index]);
		this.noteSheets(new Set([...moved, ...this.calculator.forgetAll()]));
		for (const view of this.views.values()) view.leaveHiddenSheet(before);
	}

	/** As formulas name it, in capitals or not. */
	sheetNamed(name: string): Sheet | undefined {
		return this.sheets.find((sheet) => isCalled(sheet, name));
	}

	everNamed(name: string): Sheet | undefined {
		return this.sheetNamed(name) ?? [...this.everySheet].find((sheet) => isCalled(sheet, name));
	}

	sheetNameOf(cells: KeptCells): string | undefined {
		const sheet = this.sheets.find((sheet) => cells.areOn(sheet));
		return sheet?.name === sheet?.chosen.value.name ? sheet?.name : undefined;
	}

	/** It is there, and isn't hidden. */
	isVisible(sheet: Sheet): boolean {
		return this.sheets.includes(sheet) && !sheet.isHidden;
	}

	/** All of a sheet may look different. */
	noteSheet(sheet: Sheet): void {
		this.noteSheets([sheet]);
		// Other rows may be in sight.
		for (const [home, cells] of this.calculator.subtotalsOf(sheet)) {
			this.noteCells(this.sheets.indexOf(home), cells);
		}
		for (const view of this.views.values()) view.leaveHiddenCells(sheet);
	}

	/** Works out all formulas again. */
	calculate(): void {
		this.noteSheets(this.calculator.forgetAll());
	}

	private noteSheets(changed: Iterable<Sheet>): void {
		for (const sheet of changed) {
			blocksOf(sheet).noteSheet();
			sheet.conditions.noteSheet();
			sheet.objects.noteSheet();
			if (!this.sheets.includes(sheet)) continue;
			const { x: right, y: bottom } = sheet.placesAt(15).getSize('printtwips');
			this.noteChange({ part: String(this.sheets.indexOf(sheet)), left: 0, top: 0, right, bottom });
		}
	}

	/** The rows that these cells stand in look different, and so do the formulas that are made of them. */
	noteCells(part: number, cells: readonly Address[]): void {
		this.noteRanges(part, cells.map(onlyCell));
	}

	private noteRanges(part: number, ranges: readonly CellRange[]): void {
		const sheet = this.sheets[part];
		this.noteRows(sheet, ranges);
		// Others go on with what was there until the cell is written.
		const open = sheet.openCells;
		const written = ranges.flatMap((range) => {
			if (!open.some((at) => isWithin(range, at))) return [range];
			return [...cellsIn(range)].filter((at) => !sheet.isOpen(at)).map(onlyCell);
		});
		if (!written.length) return;
		const formulas = this.calculator.forget(sheet, written);
		for (const [other, cells] of formulas) this.noteRows(other, cells);
		formulas.set(sheet, written.concat(formulas.get(sheet) ?? []));
		for (const [other, changed] of formulas) this.noteConditions(other, changed);
	}

	/** Cells that are compared with these may have another colour now. */
	private noteConditions(sheet: Sheet, changed: readonly CellRange[]): void {
		const isSeen = [...this.views.values()].some((view) => view.sheet === sheet);
		this.noteRows(sheet, sheet.conditions.noteCells(changed, isSeen).map(onlyCell));
	}

	private noteRows(sheet: Sheet, changed: readonly CellRange[]): void {
		if (!changed.length) return;
		const { merged, openCells } = sheet;
		const ranges = [...changed, ...merged.inAny(changed)];
		const { first, last: end } = boundsOf(ranges);
		// What is being written goes on over all that stands behind it.
		const isOpen = openCells.some((at) => ranges.some((range) => isWithin(range, at)));
		const reach = isOpen ? sheet.columns.count : OVERFLOW;
		// Text that is still being written lies over the cells, not in them.
		if (!isOpen || ranges.some((range) => !isOpenCell(sheet, range)))
			blocksOf(sheet).noteCells({ first, last: end });
		sheet.objects.noteCells(ranges);
		const last = { ...end, column: end.column + reach };
		const [left, top, width, height] = sheet.areaBetween({ first, last: sheet.nearest(last) });
		const part = String(this.sheets.indexOf(sheet));
		this.noteChange({ part, left, top, right: left + width, bottom: top + height });
	}

	protected override makeView(...person: Person): SheetView {
		const view = new SheetView(this, ...person);
		const { pageId = '' } = view;
		view.seen = this.seenByPages.get(pageId) ?? view.seen;
		this.seenByPages.delete(pageId);
		return view;
	}

	/** Its page may come back all the same, and go on in the cell where the person was. */
	override leave(view: SheetView): void {
		if (view.isParked && view.pageId) {
			this.seenByPages.set(view.pageId, view.seen);
			if (this.seenByPages.size > MOST_AWAY) this.seenByPages.delete(this.seenByPages.keys().next().value!);
		}
		super.leave(view);
	}
}

const isCalled = (sheet: Sheet, name: string) => sheet.name.toLowerCase() === name.toLowerCase();
