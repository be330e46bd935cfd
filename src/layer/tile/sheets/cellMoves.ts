/**
 * Moves of the cell cursor that the client makes ahead of the server, and selections that it makes. They show at
 * once; the server gets the cells themselves, and follows.
 */

import { sendLatestInput } from '../../../app/connection/sendInput';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { columnName } from '../../../geometry/sheet/columnName';
import { selectCellRange, wholeCells, withinCells } from '../../../protocol/cells';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import type { RawRectangle } from '../../../protocol/rectangles';
import { LocalCellCursor } from '../../LocalCellCursor';
import type { TavloTileLayer } from './TavloTileLayer';

const { SHIFT } = VYXModifier;

/** Columns and rows by which a key takes the cursor on that ends what is written in the cell. */
const writtenKeys = new Map<number, [columns: number, rows: number]>([
	[VYXKey.RETURN, [0, 1]],
	[VYXKey.RETURN | SHIFT, [0, -1]],
	[VYXKey.TAB, [1, 0]],
	[VYXKey.TAB | SHIFT, [-1, 0]],
	[VYXKey.ESCAPE, [0, 0]],
]);
/** These end the writing in a cell, too, where the text has just been typed. */
const writtenArrows = new Map<number, [columns: number, rows: number]>([
	[VYXKey.UP, [0, -1]],
	[VYXKey.DOWN, [0, 1]],
]);
/** These end it where the text was begun by typing: elsewhere they move the caret in it. */
const overwritingArrows = new Map<number, [columns: number, rows: number]>([
	...writtenArrows,
	[VYXKey.LEFT, [-1, 0]],
	[VYXKey.RIGHT, [1, 0]],
]);

/** Commands that take the cursor to what they are about, or begin to write there. */
const leadingCommands = new Set([
	'.vyx:Undo',
	'.vyx:Redo',
	'.vyx:GoToCell',
	'.vyx:ToggleMergeCells',
	'.vyx:AutoSum',
]);

export const cellMoves = {
	// Keys. `columns` and `rows` are steps of one.

	/** While a cell is written, keys and presses are for its text. */
	canMoveCellCursorHere(this: TavloTileLayer): boolean {
		return this._knowsCells() && LocalCellCursor.isKnown();
	},

	moveCellCursorHere(this: TavloTileLayer, columns: number, rows: number): void {
		const cell = this._cellBeside(this._cursorCells(), columns, rows);
		this._selectCellsHere(cell, cell);
	},

	pageCellCursorHere(this: TavloTileLayer, direction: -1 | 1): void {
		const cell = this._cellOnNextPage(this._cursorCells(), direction);
		this._turnPage(this._cursorCell(), cell);
		this._selectCellsHere(cell, cell);
	},

	canExtendCellSelectionHere(this: TavloTileLayer): boolean {
		return this._movingEnd() !== undefined;
	},

	/** The selection grows from its moving end. */
	extendCellSelectionHere(this: TavloTileLayer, columns: number, rows: number): void {
		this._selectCellsHere(this._cursorCell(), this._cellBeside(this._movingEnd()!, columns, rows));
	},

	pageCellSelectionHere(this: TavloTileLayer, direction: -1 | 1): void {
		const end = this._movingEnd()!;
		const cell = this._cellOnNextPage(end, direction);
		this._turnPage(end.min, cell);
		this._selectCellsHere(this._cursorCell(), cell);
	},

	// The mouse

	/** A drag selects cells from this place on. */
	selectCellsFrom(this: TavloTileLayer, place: SimplePoint): boolean {
		if (!this._knowsCells()) return false;
		const cell = this._cellAt(place);
		this._selectCellsHere(cell, cell);
		return true;
	},

	/** The drag, or a click with Shift, has come to another place. */
	selectCellsTo(this: TavloTileLayer, place: SimplePoint): boolean {
		if (!this.canMoveCellCursorHere()) return false;
		this._selectCellsHere(this._cursorCell(), this._cellAt(place));
		return true;
	},

	// Keys and presses that the server gets

	/** The cursor goes on at once from the cell that was written. Where other keys take it, only the server knows. */
	_followKey(this: TavloTileLayer, key: number): void {
		const isOverwriting = LocalCellCursor.isOwnMove() && !this._map.tavloInputBarHasFocus();
		const arrows = isOverwriting ? overwritingArrows : writtenArrows;
		const arrow = this._map._textInput._typed ? arrows.get(key) : undefined;
		const steps = writtenKeys.get(key) ?? (arrow && ([columnsTowards(arrow[0], this), arrow[1]] as const));
		const isFormula = arrows.has(key) && this._isWritingFormula();
		const isKnown = this.sheetGeometry && app.tavlo.cellCursor.visible && LocalCellCursor.isKnown();
		const isElsewhere = this._isWritingElsewhere() || this._pendingPartPicks.length > 0;
		const isHere = !this._cellSelectionArea && !isElsewhere;
		const goesOn = steps && !isFormula && isKnown && isHere;
		const next = goesOn ? this._cellBeside(this._cursorCells(), ...steps) : undefined;
		const begunIn = this._rowBegunIn;
		if (key === VYXKey.TAB) {
			const from = next && this._cursorCell().x;
			this._followTo(next);
			this._rowBegunIn = begunIn ?? from ?? 'unknown';
		} else if (key === VYXKey.RETURN && next && begunIn !== undefined) {
			this._followTo(begunIn === 'unknown' ? undefined : new Point(begunIn, next.y));
		} else this._followTo(next);
	},

	/** A click leads to the cell under it; for any other press there is no place. */
	_followPress(this: TavloTileLayer, place: SimplePoint | undefined): void {
		const { visible, rectangle } = app.tavlo.cellCursor;
		const { x2, y2 } = this._cellSelectionArea ?? rectangle;
		const isOnHandle = place?.x === x2 && place.y === y2;
		const isKnown = place && this.sheetGeometry && visible && !isOnHandle;
		const cell = isKnown && !this._isWritingFormula() ? this._cellAt(place) : undefined;
		const isInText = this._isWriting() && cell?.equals(this._cursorCell());
		this._followTo(isInText ? undefined : cell);
	},

	/** Commands have no number. Until the result comes, the keys behind one go on from where only the server knows. */
	_followCommand(this: TavloTileLayer, command: string, isUnderway: boolean): void {
		if (!leadingCommands.has(command)) return;
		const { inputSequence } = app.file;
		LocalCellCursor.leftToServer(isUnderway ? inputSequence + 1 : inputSequence);
	},

	/** What was sent last takes the cursor there; without a cell only the server knows where to. */
	_followTo(this: TavloTileLayer, cell: Point | undefined): void {
		const { inputSequence } = app.file;
		if (!cell || !this._map._debug.localCellCursorOn) {
			this._mayBeInFormula = this._isWritingFormula();
			this._rowBegunIn = undefined;
			LocalCellCursor.leftToServer(inputSequence);
			return;
		}
		LocalCellCursor.moved(inputSequence);
		if (this._isCellOpen()) this._onCursorVisibleMsg(false);
		this._showCells(cell, cell);
	},

	/** The cell that the next letter opens; nothing where only the server knows. */
	cellToWrite(this: TavloTileLayer): Point | undefined {
		const isKnown = this.sheetGeometry && app.tavlo.cellCursor.visible && LocalCellCursor.isKnown();
		const isElsewhere = this._isWritingElsewhere() || this._pendingPartPicks.length > 0;
		return isKnown && !isElsewhere ? this._cursorCell() : undefined;
	},

	// Cells are points of a column and a row.

	_knowsCells(this: TavloTileLayer): boolean {
		const isShown = !!this.sheetGeometry && app.tavlo.cellCursor.visible;
		return isShown && this._map._debug.localCellCursorOn && !this._isWriting();
	},

	/** The caret comes with the answer to the first letter. */
	_isWriting(this: TavloTileLayer): boolean {
		return this._isCellOpen() || this._map._textInput._typed !== '';
	},

	/** Its text shows a caret, or will when the server has heard of a press in the formula bar. */
	_isCellOpen(this: TavloTileLayer): boolean {
		return app.file.textCursor.visible || this._map.tavloInputBarHasFocus();
	},

	/**
	 * A formula takes in the cells that are pressed, or reached by an arrow key. What the server has told may still be that
	 * of the cell before.
	 */
	_isWritingFormula(this: TavloTileLayer): boolean {
		if (this._mayBeInFormula && !LocalCellCursor.isKnown()) return true;
		const texts = [this._map._textInput._typed, this._isCellOpen() ? this._lastFormula : undefined];
		return texts.some((text) => text?.startsWith('='));
	},

	/** All that a cell covers: a merged one several. */
	_cellsOfOne(this: TavloTileLayer, { x, y }: Point): Bounds {
		const merged = this._rangeMarkers.getMergedCellAt(this._selectedPart, x, y);
		return merged ? new Bounds(merged.min, merged.max) : new Bounds([x, y], [x, y]);
	},

	/** With every merged cell whole. */
	_withWholeCells(this: TavloTileLayer, { min, max }: Bounds): Bounds {
		const covered = this._rangeMarkers.coverMergedCells(this._selectedPart, [min.x, min.y, max.x, max.y]);
		return new Bounds([covered[0], covered[1]], [covered[2], covered[3]]);
	},

	_cursorCell(this: TavloTileLayer): Point {
		return new Point(...app.tavlo.cellCursor.address.toArray());
	},

	/** Merged cells are one: the cursor covers them all. */
	_cursorCells(this: TavloTileLayer): Bounds {
		return new Bounds(this._cursorCell(), this._cellsIn(this._cell!.area).max);
	},

	/** The first and the last cell of an area that the server has named. */
	_cellsIn(this: TavloTileLayer, [x, y, width, height]: RawRectangle): Bounds {
		const cellAt = (place: { x: number; y: number }) =>
			this.sheetGeometry!.getCellFromPos(place, 'printtwips');
		return new Bounds(cellAt({ x, y }), cellAt({ x: x + width, y: y + height }));
	},

	/** The next one that shows; at the sheet's edge the same. */
	_cellBeside(this: TavloTileLayer, { min, max }: Bounds, columns: number, rows: number): Point {
		const [across, down] = [this.sheetGeometry!.getColumnsGeometry(), this.sheetGeometry!.getRowsGeometry()];
		const column = columns > 0 ? across.getNextVisibleIndex(max.x, 1) : across.getNextVisibleIndex(min.x, -1);
		const row = rows > 0 ? down.getNextVisibleIndex(max.y, 1) : down.getNextVisibleIndex(min.y, -1);
		const next = new Point(columns && column >= 0 ? column : min.x, rows && row >= 0 ? row : min.y);
		return this._cellsOfOne(next).min;
	},

	/** On by the rows that the view can show whole, but at least by one. */
	_cellOnNextPage(this: TavloTileLayer, cells: Bounds, direction: -1 | 1): Point {
		const rows = this.sheetGeometry!.getRowsGeometry();
		const place = rows.getElementData(cells.min.y)!.startpos + direction * this._pageHeight();
		const next = this._cellBeside(cells, 0, direction);
		const reached = Math.min(rows.getIndexFromPos(place, 'corepixels'), rows.getMaxVisibleIndex());
		if (direction > 0) return new Point(next.x, Math.max(next.y, reached));
		const isWhole = rows.getElementData(reached)!.startpos >= place;
		return new Point(next.x, Math.min(next.y, isWhole ? reached : rows.getNextVisibleIndex(reached, 1)));
	},

	/** What scrolls of the view, in core pixels. */
	_pageHeight(this: TavloTileLayer): number {
		const { pHeight } = app.activeDocument.activeLayout.viewedRectangle;
		return pHeight - this._splitPanesContext.getSplitInCorePixels().y;
	},

	/** The view goes on as far as the cell, which so stays where the eyes are. */
	_turnPage(this: TavloTileLayer, from: Point, to: Point): void {
		const rows = this.sheetGeometry!.getRowsGeometry();
		const [before, now] = [from, to].map(({ y }) => rows.getElementData(y)!.startpos);
		if (app.isYOrdinateInFrozenPane(before)) return;
		app.activeDocument.activeLayout.scroll(0, now - before);
	},

	_cellAt(this: TavloTileLayer, place: SimplePoint): Point {
		return this._cellsOfOne(this.sheetGeometry!.getCellFromPos(place, 'tiletwips')).min;
	},

	/** The end of the selected cells across from the cell cursor; none where that stands in no corner. */
	_movingEnd(this: TavloTileLayer): Bounds | undefined {
		const cursor = this._cursorCells();
		if (!this._selectedCells) return cursor;
		const { min, max } = this._cellsIn(this._selectedCells);
		const columns = movingEnd([cursor.min.x, cursor.max.x], [min.x, max.x]);
		const rows = movingEnd([cursor.min.y, cursor.max.y], [min.y, max.y]);
		return columns && rows && this._withWholeCells(new Bounds([columns[0], rows[0]], [columns[1], rows[1]]));
	},

	/** Selects the cells between two. The cursor goes to the first. */
	_selectCellsHere(this: TavloTileLayer, from: Point, to: Point): void {
		if (from.equals(this._cursorCell()) && this._movingEnd()?.min.equals(to)) return;
		this._sendCells(from, to);
		this._showCells(from, to);
	},

	/** What the server reports before it has the message is out of date. */
	_sendCells(this: TavloTileLayer, from: Point, to: Point): void {
		sendLatestInput(selectCellRange.write({ from: [from.x, from.y], to: [to.x, to.y] }));
		LocalCellCursor.moved(app.file.inputSequence);
	},

	_showCells(this: TavloTileLayer, ...ends: [from: Point, to: Point]): void {
		const [from, to] = ends.map((cell) => this._cellsOfOne(cell).min);
		// Who has looked elsewhere comes back with the cursor.
		this._map._textInput._followMyCursor();
		this._mayBeInFormula = false;
		const stays = from.equals(this._cursorCell());
		if (!stays) this._rowBegunIn = undefined;
		const cells = stays ? this._cursorCells() : this._cellsOfOne(from);
		this.setCellCursor({ area: this._areaOfCells(cells), column: from.x, row: from.y });
		const selected = from.equals(to) ? cells : this._withWholeCells(cells.extend(to));
		if (!from.equals(to)) this._showSelectedCells(this._areaOfCells(selected));
		else if (this._cellSelectionArea) this._showSelectedCells(undefined);
		const corners = from.equals(to) ? [from] : [selected.min, selected.max];
		this._takeAddress(corners.map(({ x, y }) => `${columnName(x)}${y + 1}`).join(':'));
	},

	/**
	 * Columns and rows are about to get other sizes: what is called then has the cursor and the selections on the same
	 * cells. The server names these anew only later, or not at all where the client is ahead of it.
	 */
	_holdCells(this: TavloTileLayer): () => void {
		const ranges = this._cellSelections.map((range) => this._cellsUnder(range));
		const { _cell: cell, _selectedCells: selected } = this;
		const cursor = cell && this._cursorCells();
		const selection = selected && this._cellsIn(selected);
		return () => {
			if (cursor) this._cell = { ...cell, area: this._areaOfCells(cursor) };
			if (selection) this._selectedCells = this._areaOfCells(selection);
			if (ranges.length) this._recordSelection(ranges.map((cells) => wholeCells(this._areaOfCells(cells))));
		};
	},

	/** The first and the last cell of an area of the tiles. */
	_cellsUnder(this: TavloTileLayer, { x1, y1, x2, y2 }: SimpleRectangle): Bounds {
		// Edges may have been rounded to the other side.
		const inside = app.pixelsToTwips / 2;
		const cellAt = (x: number, y: number) =>
			this.sheetGeometry!.getCellFromPos(new SimplePoint(x, y), 'tiletwips');
		return new Bounds(cellAt(x1 + inside, y1 + inside), cellAt(x2 - inside, y2 - inside));
	},

	/** As the server names it. */
	_areaOfCells(this: TavloTileLayer, { min, max }: Bounds): RawRectangle {
		return withinCells(this.sheetGeometry!.getCellsArea(min, max, 'printtwips'));
	},
};

/** For arrows: on a sheet from right to left, the next column is on the left. */
export function columnsTowards(side: number, layer: TavloTileLayer): number {
	return side && layer.isTavloRTL() ? -side : side;
}

type Range = [first: number, last: number];

/** Along one axis: where the cursor stands at neither end, only the server knows. */
function movingEnd(cursor: Range, [first, last]: Range): Range | undefined {
	if (cursor[0] === first) return cursor[1] === last ? cursor : [last, last];
	return cursor[1] === last ? [first, first] : undefined;
}
