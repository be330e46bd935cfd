/**
 * Moves of the cell cursor that the client makes ahead of the server, and selections that it makes. They show at
 * once; the server gets the cells themselves, and follows.
 */

import { InputSequence } from '../../../app/connection/InputSequence';
import { app } from '../../../core/app';
import { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { selectCellRange, withinCells } from '../../../protocol/cells';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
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
/** So do these, where the text has just been typed. */
const writtenArrows = new Map<number, [columns: number, rows: number]>([
	[VYXKey.UP, [0, -1]],
	[VYXKey.DOWN, [0, 1]],
]);

export const cellMoves = {
	// Keys. `columns` and `rows` are steps of one.

	/** While a cell is written, keys and presses are for its text. */
	canMoveCellCursorHere(this: TavloTileLayer): boolean {
		return this._knowsCells() && LocalCellCursor.isKnown();
	},

	moveCellCursorHere(this: TavloTileLayer, columns: number, rows: number): void {
		const cell = this._cellBeside(this._cursorCell(), columns, rows);
		this._selectCellsHere(cell, cell);
	},

	pageCellCursorHere(this: TavloTileLayer, direction: -1 | 1): void {
		const cell = this._cellOnNextPage(this._cursorCell(), direction);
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
		this._selectCellsHere(this._cursorCell(), this._cellOnNextPage(this._movingEnd()!, direction));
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
		const steps = writtenKeys.get(key) ?? (this._map._textInput._typed ? writtenArrows.get(key) : undefined);
		const isFormula = writtenArrows.has(key) && this._isWritingFormula();
		const isKnown = this.sheetGeometry && app.tavlo.cellCursor.visible && LocalCellCursor.isKnown();
		const goesOn = steps && !isFormula && isKnown && !this._cellSelectionArea;
		this._followTo(goesOn ? this._cellBeside(this._cursorCell(), ...steps) : undefined);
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

	/** What was sent last takes the cursor there; without a cell only the server knows where to. */
	_followTo(this: TavloTileLayer, cell: Point | undefined): void {
		const { inputSequence } = app.file;
		if (!cell) {
			LocalCellCursor.leftToServer(inputSequence);
			return;
		}
		LocalCellCursor.moved(inputSequence);
		if (this._isCellOpen()) this._onCursorVisibleMsg(false);
		this._showCells(cell, cell);
	},

	// Cells are points of a column and a row.

	_knowsCells(this: TavloTileLayer): boolean {
		return !!this.sheetGeometry && app.tavlo.cellCursor.visible && !this._isWriting();
	},

	/** The caret comes with the answer to the first letter. */
	_isWriting(this: TavloTileLayer): boolean {
		return this._isCellOpen() || this._map._textInput._typed !== '';
	},

	/** Its text shows a caret, or will when the server has heard of a press in the formula bar. */
	_isCellOpen(this: TavloTileLayer): boolean {
		return app.file.textCursor.visible || this._map.tavloInputBarHasFocus();
	},

	/** A formula takes in the cells that are pressed, or reached by an arrow key. */
	_isWritingFormula(this: TavloTileLayer): boolean {
		const text = this._isCellOpen() ? this._lastFormula : this._map._textInput._typed;
		return text?.startsWith('=') ?? false;
	},

	_cursorCell(this: TavloTileLayer): Point {
		return new Point(...app.tavlo.cellCursor.address.toArray());
	},

	/** The next one that shows; at the sheet's edge the same. */
	_cellBeside(this: TavloTileLayer, { x, y }: Point, columns: number, rows: number): Point {
		const [across, down] = [this.sheetGeometry!.getColumnsGeometry(), this.sheetGeometry!.getRowsGeometry()];
		const column = columns ? across.getNextVisibleIndex(x, columns > 0 ? 1 : -1) : x;
		const row = rows ? down.getNextVisibleIndex(y, rows > 0 ? 1 : -1) : y;
		return new Point(column < 0 ? x : column, row < 0 ? y : row);
	},

	/** As far on as the view is high, less the cell itself. */
	_cellOnNextPage(this: TavloTileLayer, cell: Point, direction: -1 | 1): Point {
		const rows = this.sheetGeometry!.getRowsGeometry();
		const { startpos, size } = rows.getElementData(cell.y)!;
		const { pHeight } = app.activeDocument.activeLayout.viewedRectangle;
		const way = direction * Math.max(size, pHeight - size);
		const row = rows.getIndexFromPos(startpos + way, 'corepixels');
		return new Point(cell.x, row);
	},

	_cellAt(this: TavloTileLayer, place: SimplePoint): Point {
		return this.sheetGeometry!.getCellFromPos(place, 'tiletwips');
	},

	/** The corner of the selected cells across from the cell cursor; none where that stands in no corner. */
	_movingEnd(this: TavloTileLayer): Point | undefined {
		const cursor = this._cursorCell();
		const area = this._cellSelectionArea;
		if (!area) return cursor;
		const first = this._cellAt(new SimplePoint(area.x1, area.y1));
		const last = this._cellAt(new SimplePoint(area.x2 - 1, area.y2 - 1));
		const end = new Point(first.x + last.x - cursor.x, first.y + last.y - cursor.y);
		const isCorner = [first.x, last.x].includes(cursor.x) && [first.y, last.y].includes(cursor.y);
		return isCorner ? end : undefined;
	},

	/** Selects the cells between two. The cursor goes to the first. */
	_selectCellsHere(this: TavloTileLayer, from: Point, to: Point): void {
		if (from.equals(this._cursorCell()) && this._movingEnd()?.equals(to)) return;
		this._sendCells(from, to);
		this._showCells(from, to);
	},

	/** What the server reports before it has the message is out of date. */
	_sendCells(this: TavloTileLayer, from: Point, to: Point): void {
		const range = { from: [from.x, from.y], to: [to.x, to.y] };
		app.socket.sendMessage(InputSequence.stamp(selectCellRange.write(range)));
		LocalCellCursor.moved(app.file.inputSequence);
	},

	_showCells(this: TavloTileLayer, from: Point, to: Point): void {
		const geometry = this.sheetGeometry!;
		// Who has looked elsewhere comes back with the cursor.
		this._map._textInput._followMyCursor();
		const areaTo = (cell: Point) => withinCells(geometry.getCellsArea(from, cell, 'printtwips'));
		this.setCellCursor({ area: areaTo(from), column: from.x, row: from.y });
		if (!from.equals(to)) this._showSelectedCells(areaTo(to));
		else if (this._cellSelectionArea) this._showSelectedCells(undefined);
	},
};
