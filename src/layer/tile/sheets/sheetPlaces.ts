/**
 * Where the cells of the shown sheet lie. The server measures in print twips, which no zoom changes; tiles, and all
 * that is drawn over them, have a whole number of pixels for each row and column. `SheetGeometry` knows both.
 */

import { CSections } from '../../../canvas/CSections';
import { ColumnHeader } from '../../../canvas/sections/headers/ColumnHeader';
import { CornerHeader } from '../../../canvas/sections/headers/CornerHeader';
import { RowHeader } from '../../../canvas/sections/headers/RowHeader';
import { keepTextsInCells } from '../../../canvas/sections/tiles/movedTiles';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { SheetGeometry } from '../../../geometry/sheet/SheetGeometry';
import { withValue } from '../../../geometry/sheet/SpanList';
import { type SheetGeometryReport, sheetGeometryCommand, sheetGeometryTaken } from '../../../protocol/cells';
import { commandValuesRequest } from '../../../protocol/input';
import type { RawRectangle } from '../../../protocol/rectangles';
import type { SheetPart } from '../../../protocol/session';
import type { TavloTileLayer } from './TavloTileLayer';

export const sheetPlaces = {
	/** From then on the server tells of it whenever it changes. */
	requestSheetGeometryData(this: TavloTileLayer): void {
		app.socket.sendMessage(commandValuesRequest.write({ command: sheetGeometryCommand }));
	},

	/** Each sheet's last report is kept: its cells have their places as soon as it is shown again. */
	_onSheetGeometryMsg(this: TavloTileLayer, report: SheetGeometryReport): void {
		const sheet = report.hash ?? this._sheetId(report.part);
		this._describedSheet = sheet;
		if (sheet === this._sheetId(this._selectedPart)) this._takeGeometry(report);
		this._geometryReports.set(sheet, report);
		const { number } = report;
		if (number !== undefined) app.socket.sendMessage(sheetGeometryTaken.write({ number }));
	},

	/** Another sheet is shown, ahead of the server. */
	_recallGeometry(this: TavloTileLayer): void {
		const report = this._geometryReports.get(this._sheetId(this._selectedPart));
		if (report) this._takeGeometry({ ...report, part: this._selectedPart });
	},

	_sheetId(this: TavloTileLayer, index: number): string {
		const sheet = this._lastStatusJSON?.parts?.[index] as SheetPart | undefined;
		return sheet?.hash ?? String(index);
	},

	/** What makes no sense throws, and changes nothing. */
	_takeGeometry(this: TavloTileLayer, report: SheetGeometryReport): void {
		const geometry = this.sheetGeometry ?? new SheetGeometry();
		const isOtherSheet = !geometry.isForSheet(report.part, report.hash);
		const isFirst = !this.sheetGeometry;
		const isKnown = !isFirst && !isOtherSheet;
		const keepCells = isKnown ? this._holdCells() : undefined;
		const keepTexts = isKnown ? keepTextsInCells(geometry) : undefined;
		const stayAtRows = isKnown ? this._holdRowsInSight() : undefined;
		geometry.update(report);
		this.sheetGeometry = geometry;
		keepCells?.();
		keepTexts?.();
		app.tavlo.maxColumnCount = geometry.getColumnsGeometry().getMaxIndex() + 1;
		app.tavlo.maxRowCount = geometry.getRowsGeometry().getMaxIndex() + 1;
		this._scaleGeometry();
		if (isFirst) this._addHeaders();
		this._showOutlineBars();
		this._showSplit();
		stayAtRows?.();
		app.activeDocument.activeLayout.refreshVisibleAreaRectangle();
		this._placeOnCells();
		this._map.fire('sheetgeometrychanged');
	},

	/**
	 * Somebody may filter out thousands of rows above: who looks further down would find themselves behind the last one.
	 * A few rows more or less move the view no further than people can follow.
	 */
	_holdRowsInSight(this: TavloTileLayer): () => void {
		const { activeLayout } = app.activeDocument;
		const rows = this.sheetGeometry!.getRowsGeometry();
		const { pX1, pY1, pHeight } = activeLayout.viewedRectangle;
		const row = rows.getIndexFromPos(pY1 + this._splitPanesContext.getSplitInCorePixels().y, 'corepixels');
		const startOfRow = () => rows.getElementData(row)?.startpos ?? 0;
		const before = startOfRow();
		return () => {
			const by = startOfRow() - before;
			if (Math.abs(by) < pHeight) return;
			const end = SimplePoint.fromCorePixels([pX1, pY1 + by + pHeight]);
			this.extendDocumentSizeToInclude(end);
			activeLayout.scrollTo(pX1, Math.max(0, pY1 + by));
		};
	},

	/** The user has given a column or a row another size, in print twips. The server's next report says the same. */
	_resizeHere(this: TavloTileLayer, axis: 'columns' | 'rows', index: number, size: number): void {
		const sheet = this._sheetId(this._selectedPart);
		const before = this._geometryReports.get(sheet);
		const known = before?.[axis];
		if (!known?.sizes) return;
		const report = { ...before!, [axis]: { ...known, sizes: withValue(known.sizes, index, size) } };
		this._takeGeometry(report);
		this._geometryReports.set(sheet, report);
	},

	/** For the zoom level that is set. What is drawn by it follows when the zoom is over. */
	_scaleGeometry(this: TavloTileLayer): void {
		const { x, y, pX } = app.tile.size;
		this.sheetGeometry?.setTileGeometryData(x, y, pX);
		this._measureSheet();
	},

	_addHeaders(this: TavloTileLayer): void {
		for (const section of [new CornerHeader(), new RowHeader(), new ColumnHeader()]) {
			app.sectionContainer.addSection(section);
		}
		app.events.fire('resize');
	},

	/** Others are selected, or the cursor stands elsewhere. */
	_refreshRowColumnHeaders(this: TavloTileLayer): void {
		for (const { name } of [CSections.RowHeader, CSections.ColumnHeader]) {
			app.sectionContainer.getSectionWithName<RowHeader | ColumnHeader>(name)?._updateCanvas();
		}
	},

	/** Cells lie elsewhere now, or have another scale: what was reported of them is placed anew. */
	_placeOnCells(this: TavloTileLayer): void {
		this._placeReferences();
		app.activeDocument.placeSelections();
		this._noteSelectedRanges();
		this._placeSelectionEnds();
		this._placeCaret();
		if (app.file.textCursor.visible) this._onUpdateCursor(false);
		if (this._cell && app.tavlo.cellCursor.visible) this._placeCellCursor(this._cell);
		if (this._selectedCells) this._placeSelectedCells();
	},

	/** The place on the screen of cells that the server has named. */
	_placeOfCells(this: TavloTileLayer, area: RawRectangle): SimpleRectangle {
		return new SimpleRectangle(...this._convertToTileTwipsSheetArea(area));
	},

	// How large the sheet is

	/** As far as it has a content, in print twips. */
	_takeSize(this: TavloTileLayer, size: SimplePoint): void {
		this._usedSize = size;
		this._measureSheet();
		app.activeDocument.activeLayout.refreshVisibleAreaRectangle();
		app.layoutingService.appendLayoutingTask(() => app.activeDocument.activeLayout.rebuildSingleWindowView());
	},

	_measureSheet(this: TavloTileLayer): void {
		const { x, y } = this.sheetGeometry?.getTileTwipsPointFromPrint(this._usedSize) ?? this._usedSize;
		app.activeDocument.fileSize = new SimplePoint(x, y);
		app.activeDocument.activeLayout.viewSize = new SimplePoint(x, y);
	},

	/** A sheet ends where its content does, and people may write further on. */
	extendDocumentSizeToInclude(this: TavloTileLayer, point: SimplePoint): void {
		const { x, y } = this.sheetGeometry?.getPrintTwipsPointFromTile(point) ?? point;
		const { x: width, y: height } = this._usedSize;
		if (x > width || y > height) this._takeSize(new SimplePoint(Math.max(x, width), Math.max(y, height)));
	},
};
