/** Where this view's cell cursor stands, and the view that follows it. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { CellCursorSection } from '../../../canvas/sections/cells/CellCursorSection';
import { CellFillMarkerSection } from '../../../canvas/sections/cells/CellFillMarkerSection';
import { CellRangeMarkerSection } from '../../../canvas/sections/cells/CellRangeMarkerSection';
import { CellSelectionMarkers } from '../../../canvas/sections/cells/CellSelectionMarkers';
import { FocusCellSection } from '../../../canvas/sections/cells/FocusCellSection';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { coreToTwips } from '../../../geometry/units';
import {
	type Cell,
	type CellCursorReport,
	type CellEnds,
	type CellRangesReport,
	cellCursorCommand,
} from '../../../protocol/cells';
import { commandValuesRequest } from '../../../protocol/input';
import { LocalCellCursor } from '../../LocalCellCursor';
import { isAtToolbar, isKeyboardFree } from '../carets/freeKeyboard';
import type { TavloTileLayer } from './TavloTileLayer';

/** So many milliseconds after the user has done something, a report may still be the answer. */
const ANSWER_TIME = 3000;

export const cellCursor = {
	/** What marks cells, from the bottom up. */
	_addCellSections(this: TavloTileLayer): void {
		this._cellCursorSection = new CellCursorSection();
		this._fillMarker = new CellFillMarkerSection();
		app.sectionContainer.addSection(new FocusCellSection());
		this._rangeMarkers = new CellRangeMarkerSection();
		app.sectionContainer.addSection(this._rangeMarkers);
		// Who only reads resizes no tables.
		app.events.on(
			'updatepermission',
			() => this._rangeMarkers.showTableMarkers(this._selectedPart),
			this.signal,
		);
		app.sectionContainer.addSection(this._cellCursorSection);
		app.sectionContainer.addSection(this._fillMarker);
		CellSelectionMarkers.initiate();
	},

	/** "cellranges:" */
	_onCellRangesMsg(this: TavloTileLayer, { part, tables, ...others }: CellRangesReport): void {
		const { mergedCells = [], sparklineGroups = [] } = others;
		this._rangeMarkers.setSheetCellRanges(part, {
			tables: tables.map(({ range, editable }) => ({ editable, range: boundsOf(range) })),
			mergedCells: mergedCells.map(boundsOf),
			sparklineGroups: sparklineGroups.map((group) => group.map(boundsOf)),
		});
		this._rangeMarkers.showTableMarkers(part);
	},

	/** "cellcursor:" */
	_onCellCursorMsg(this: TavloTileLayer, { cell, inputSequence }: CellCursorReport): void {
		const isByOthers = app.tavlo.cellCursor.visible && this._isDoneByOthers();
		if (!LocalCellCursor.takeReport(inputSequence)) return;
		this.setCellCursor(cell, isByOthers);
		this._scrollBackWith(cell);
	},

	/** Whether what the server tells now can't be the answer to anything that this user has done. */
	_isDoneByOthers(this: TavloTileLayer): boolean {
		return LocalCellCursor.isKnown() && performance.now() - app.socket._lastDoing > ANSWER_TIME;
	},

	/** The server reports the cell cursor only when it moves: the first one has to be asked for. */
	requestCellCursor(this: TavloTileLayer): void {
		const { pX, x, y } = app.tile.size;
		app.socket.sendMessage(commandValuesRequest.write({ command: cellCursorCommand.write(pX, [x, y]) }));
	},

	hideCellCursor(this: TavloTileLayer): void {
		app.tavlo.cellCursor.visible = false;
		this._cellCursorSection.setRectangle(undefined);
		this._fillMarker.calculatePositionViaCellCursor(undefined);
	},

	/**
	 * Puts the cursor on a cell; without one it hides. Others may have moved the cell, by rows that they have put in
	 * before it: who looks elsewhere stays there.
	 */
	setCellCursor(this: TavloTileLayer, cell: Cell | undefined, isByOthers = false): void {
		const { cellCursor: cursor } = app.tavlo;
		const isFirst = !this._gotFirstCellCursor;
		const drawnBefore = this._cellCursorSection.getDrawnRectangle();
		const moved = !!cell && !isByOthers && !cursor.address.equals([cell.column, cell.row]);
		if (cell) {
			this._placeCellCursor(cell);
		} else {
			this.hideCellCursor();
			this._map._clip.clearSelection();
		}

		const isOnSameSheet = cursor.sheet === this._selectedPart;
		cursor.sheet = this._selectedPart;
		if (!cell || !drawnBefore || !isOnSameSheet) this._cellCursorSection.endSlide();
		else if (moved) this._cellCursorSection.startSlideFrom(drawnBefore);

		if (isFirst) this._beginDrawing();
		const staysInPlace = !moved || Number(app.getFollowedViewId()) !== this._viewId;
		const scrolls = this._sheetSwitch.tryRestore(staysInPlace, this._selectedPart);
		this._onUpdateCellCursor(scrolls, staysInPlace);
		// Who goes to a cell in sight wants to be taken along again.
		if (moved && app.isFollowingOff() && app.isOwnCursorInView() && this._viewId !== undefined) {
			app.setFollowingUser(this._viewId);
		}
	},

	_placeCellCursor(this: TavloTileLayer, cell: Cell): void {
		const { area, column, row } = cell;
		const { cellCursor: cursor } = app.tavlo;
		this._cell = cell;
		cursor.address = new SimplePoint(column, row);
		cursor.rectangle = this._placeOfCells(area);
		cursor.visible = true;
		this._cellCursorSection.setRectangle(cursor.rectangle);
		app.sectionContainer.onCellAddressChanged();
		this._refreshRowColumnHeaders();
		this._fillMarker.calculatePositionViaCellCursor([cursor.rectangle.pX2, cursor.rectangle.pY2]);
	},

	/** Until the first cell cursor, nobody knows what part of the sheet is to be seen. */
	_beginDrawing(this: TavloTileLayer): void {
		this._gotFirstCellCursor = true;
		app.sectionContainer.enableDrawing();
		RenderManager.update();
		this._takeKeyboard();
	},

	/** After each report of the cell cursor, and for whoever wants it in sight. */
	_onUpdateCellCursor(this: TavloTileLayer, scrollToCursor = false, sameAddress = false): void {
		CellSelectionMarkers.update();
		if (app.tavlo.cellCursor.visible) {
			if (scrollToCursor && !this._map.tavloInputBarHasFocus()) this._scrollCellCursorIntoView();
			this._map._textInput.update();
			this._addCellDropDownArrow();
			if (!sameAddress) this._takeKeyboard();
		}
		this._removeCellDropDownArrow();
	},

	/** What is typed goes into the cell, also when it went into the formula bar before. */
	_takeKeyboard(this: TavloTileLayer): void {
		const isInBar = this._map.tavloInputBarHasFocus() && this._map.hasFocus();
		if (!isInBar && !isKeyboardFree()) return;
		// Who has gone to a toolbar since they did something in the sheet is about to press a button there.
		if (isAtToolbar() && this._focusMovedAt > app.socket._lastDoing) return;
		if (!this._map.editorHasFocus()) this._map.fire('editorgotfocus');
		this._map.focus();
	},

	/**
	 * No further than it takes to see the cell whole, and clear of the scroll bars. One that was far away comes to the
	 * middle, with the cells around it.
	 */
	_scrollCellCursorIntoView(this: TavloTileLayer): void {
		const { viewedRectangle: view, scrollProperties } = app.activeDocument.activeLayout;
		const bar = coreToTwips(scrollProperties.usableThickness);
		const frozen = this._splitPanesContext.getSplitInCorePixels();
		const { x1, y1, x2, y2 } = app.tavlo.cellCursor.rectangle;
		const [left, right] = withSurroundings([x1, x2 + bar], [view.x1, view.x2], coreToTwips(frozen.x));
		const [top, bottom] = withSurroundings([y1, y2 + bar], [view.y1, view.y2], coreToTwips(frozen.y));
		this.scrollUntilWhole(new SimplePoint(left, top), new SimplePoint(right, bottom));
	},
};

type Range = [start: number, end: number];

/** Along one axis: a cell and, if it lies more than a view away from what is seen, half a view beyond it. */
function withSurroundings([start, end]: Range, [from, to]: Range, frozen: number): Range {
	const length = to - from;
	const margin = Math.max(0, Math.round((length - (end - start)) / 2));
	if (start > to + length) return [start, end + margin];
	if (end < from - length && start >= frozen) return [Math.max(frozen, start - margin), end];
	return [start, end];
}

function boundsOf([column, row, lastColumn, lastRow]: CellEnds): Bounds {
	return new Bounds([column, row], [lastColumn, lastRow]);
}
