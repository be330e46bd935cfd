/** The selected cells, what a drag of their handle would fill in, and the view that follows a growing selection. */

import { CellSelectionMarkers } from '../../../canvas/sections/cells/CellSelectionMarkers';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { wholeCells } from '../../../protocol/cells';
import type { TextSelectionReport } from '../../../protocol/cursors';
import type { RawRectangle } from '../../../protocol/rectangles';
import { LocalCellCursor } from '../../LocalCellCursor';
import type { TavloTileLayer } from './TavloTileLayer';
import { noteWholeLines, spansWholeColumns, spansWholeRows } from './wholeRows';

export const cellSelection = {
	/** "cellselectionarea:" */
	_onCellSelectionAreaMsg(this: TavloTileLayer, report: TextSelectionReport): void {
		if (LocalCellCursor.isStale(report.inputSequence)) return;
		this._setSelectedCells(report.rectangles[0]);
	},

	/** All that shows them; nothing unless several are selected. */
	_showSelectedCells(this: TavloTileLayer, area: RawRectangle | undefined): void {
		this.showTextSelection(area ? [wholeCells(area)] : []);
		this._setSelectedCells(area);
	},

	/** The area around them. */
	_setSelectedCells(this: TavloTileLayer, cells: RawRectangle | undefined): void {
		const before = this._cellSelectionArea;
		this._selectedCells = cells;
		this._placeSelectedCells();
		if (this._cellSelectionArea) this._updateScrollOnCellSelection(before, this._cellSelectionArea);
	},

	/** Letters within a cell select none. */
	_noteSelectedRanges(this: TavloTileLayer): void {
		const cells = app.file.textCursor.visible ? [] : app.activeDocument.activeView.rectangles;
		this._cellSelections = cells.map((area) => new SimpleRectangle(...area));
		this._refreshRowColumnHeaders();
	},

	_placeSelectedCells(this: TavloTileLayer): void {
		const area = this._selectedCells && this._placeOfCells(this._selectedCells);
		this._cellSelectionArea = area;
		this._fillMarker.calculatePositionViaCellSelection(area && [area.pX2, area.pY2]);
		if (!area) {
			this._cellSelections = [];
			noteWholeLines(this._map, { columns: false, rows: false });
		}
		CellSelectionMarkers.update();
	},

	/** "cellautofillarea:" */
	_onCellAutoFillAreaMsg(this: TavloTileLayer, report: TextSelectionReport): void {
		if (LocalCellCursor.isStale(report.inputSequence)) return;
		const [area] = this._map.isEditMode() ? report.rectangles : [];
		const place = area && this._placeOfCells(area);
		this._cellAutoFillAreaPixels =
			place && app.QFUtil.createRectangle(place.pX1, place.pY1, place.pWidth, place.pHeight);
		this._fillMarker.showArea(this._cellAutoFillAreaPixels);
	},

	/** Brings the end of the selection that has moved into sight, and a bit of what lies beyond. */
	_updateScrollOnCellSelection(
		this: TavloTileLayer,
		before: SimpleRectangle | undefined,
		area: SimpleRectangle,
	): void {
		if (!before || area.equals(before.toArray()) || this._isDoneByOthers()) return;
		// The hand that drags says itself where the view goes.
		if (app.sectionContainer.isDraggingSomething()) return;
		const { rectangle: cell } = app.tavlo.cellCursor;
		const layout = app.activeDocument.activeLayout;
		const { viewedRectangle: view } = layout;
		const [coveredX, coveredY] = layout.coveredBefore(new SimplePoint(area.x1, area.y1));
		const [beyondX, beyondY] = [cell.pWidth / 4, cell.pHeight / 2];
		let x = 0;
		let y = 0;
		if (area.pX2 !== before.pX2 || area.pY2 !== before.pY2) {
			if (!app.isXVisibleInTheDisplayedArea(area.x2)) x = area.pX2 - view.pX2 + beyondX;
			if (!app.isYVisibleInTheDisplayedArea(area.y2)) y = area.pY2 - view.pY2 + beyondY;
		} else {
			if (!app.isXVisibleInTheDisplayedArea(area.x1)) x = area.pX1 - view.pX1 - coveredX - beyondX;
			if (!app.isYVisibleInTheDisplayedArea(area.y1)) y = area.pY1 - view.pY1 - coveredY - beyondY;
		}
		// Whole rows end where nobody wants to go.
		if (this._map.wholeRowSelected || spansWholeRows(this._cellAddress)) x = 0;
		if (this._map.wholeColumnSelected || spansWholeColumns(this._cellAddress)) y = 0;
		if (x || y) layout.scroll(x, y);
	},
};
