/** The panes of a sheet, whose split goes by a cell: the first column and the first row that scroll. */

import { Point } from '../../../geometry/Point';
import { SplitPanesContext } from './SplitPanesContext';

export class TavloSplitPanesContext extends SplitPanesContext {
	private readonly _splitCell = new Point(0, 0);

	/** True when it is another one. */
	setSplitCol(column: number): boolean {
		return this._splitCell.setX(column);
	}

	setSplitRow(row: number): boolean {
		return this._splitCell.setY(row);
	}

	/** Puts the split where its cell begins, as far as the window has room. The cell stays what it is for everybody. */
	setSplitPosFromCell(): void {
		const place = this.placeOfCell();
		if (place) this.setSplitPos(place.x, place.y);
	}

	/** Puts the split where its cell begins in the middle of a zoom: who draws hears of that when it is over. */
	rescale(): void {
		const place = this.placeOfCell();
		if (!place) return;
		this.setHorizSplitPos(place.x);
		this.setVertSplitPos(place.y);
	}

	/** Nothing while the places of another sheet's cells are known. */
	private placeOfCell(): Point | undefined {
		const { sheetGeometry, _selectedPart } = this._docLayer;
		if (sheetGeometry?.getPart() !== _selectedPart) return undefined;
		const column = sheetGeometry.getColumnsGeometry().getElementData(this._splitCell.x);
		const row = sheetGeometry.getRowsGeometry().getElementData(this._splitCell.y);
		return new Point(column?.startpos ?? 0, row?.startpos ?? 0);
	}

	/**
	 * The user has moved the split: takes the cell there for the new one, and tells the server. A window without room for
	 * all that is frozen only shows less of it.
	 */
	setSplitCellFromPos(): void {
		const frozen = this.placeOfCell();
		const cell = this._docLayer.sheetGeometry?.getCellFromPos(this._splitPos, 'corepixels');
		if (!frozen || !cell) return;
		const hasMovedX = this.justifySplitPos(frozen.x, true) !== this._splitPos.x;
		const hasMovedY = this.justifySplitPos(frozen.y, false) !== this._splitPos.y;
		if (hasMovedX && this.setSplitCol(cell.x)) this._docLayer.sendSplitIndex(cell.x, true);
		if (hasMovedY && this.setSplitRow(cell.y)) this._docLayer.sendSplitIndex(cell.y, false);
	}
}
