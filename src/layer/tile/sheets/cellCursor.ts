/** Where this view's cell cursor stands. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { Cell, CellCursorReport } from '../../../protocol/cells';
import { LocalCellCursor } from '../../LocalCellCursor';
import { CellCursorSection } from './CellCursorSection';
import type { TavloTileLayer } from './TavloTileLayer';

export const cellCursor = {
	_addCellCursor(this: TavloTileLayer): void {
		this._cellCursorSection = new CellCursorSection();
		app.sectionContainer.addSection(this._cellCursorSection);
	},

	/** "cellcursor:" */
	_onCellCursorMsg(this: TavloTileLayer, { cell, inputSequence }: CellCursorReport): void {
		if (!LocalCellCursor.isStale(inputSequence)) this.setCellCursor(cell);
	},

	/** Puts the cursor on a cell; without one it hides. */
	setCellCursor(this: TavloTileLayer, cell: Cell | undefined): void {
		const { cellCursor: cursor } = app.tavlo;
		if (!cell) {
			cursor.visible = false;
			this._cellCursorSection.setShowSection(false);
			this._map._clip.clearSelection();
			return;
		}
		const moved = cursor.address.x !== cell.column || cursor.address.y !== cell.row;
		const isFirst = !this._gotFirstCellCursor;
		cursor.address.x = cell.column;
		cursor.address.y = cell.row;
		cursor.rectangle = new SimpleRectangle(...cell.area);
		cursor.visible = true;
		cursor.sheet = this._selectedPart;
		this._cellCursorSection.setPositionAndSizeFromTwipRectangles([cursor.rectangle.toArray()]);
		this._cellCursorSection.setShowSection(true);
		app.sectionContainer.onCellAddressChanged();
		app.sectionContainer.requestReDraw();
		if (isFirst) {
			this._gotFirstCellCursor = true;
			RenderManager.update();
		} else if (moved && app.getFollowedViewId() === this._viewId) {
			this._scrollCellCursorIntoView();
		}
	},

	/** No further than it takes to see the cell whole. */
	_scrollCellCursorIntoView(this: TavloTileLayer): void {
		const { rectangle } = app.tavlo.cellCursor;
		this.scrollUntilWhole(
			new SimplePoint(rectangle.x1, rectangle.y1),
			new SimplePoint(rectangle.x2, rectangle.y2),
		);
	},
};
