/**
 * Cells in a document that is no spreadsheet: those of tables, and those of a spreadsheet that is open in its place
 * on a page. The layer of spreadsheets has its own handlers for the same messages.
 */

import { InPlaceCellCursorSection } from '../../../canvas/sections/cells/InPlaceCellCursorSection';
import { app } from '../../../core/app';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { CellCursorReport } from '../../../protocol/cells';
import type { TextSelectionReport } from '../../../protocol/cursors';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const cellsInPlace = {
	/** "cellcursor:" */
	_onInPlaceCellCursorMsg(this: CanvasTileLayer, { cell }: CellCursorReport): void {
		if (!this._inPlaceCellCursorSection) {
			if (!cell) return;
			this._inPlaceCellCursorSection = new InPlaceCellCursorSection();
			app.sectionContainer.addSection(this._inPlaceCellCursorSection);
		}
		this._inPlaceCellCursorSection.setRectangle(cell && new SimpleRectangle(...cell.area));
	},

	/** "cellselectionarea:". Of an open spreadsheet the cells show as selected text. */
	_onTableSelectionAreaMsg(this: CanvasTileLayer, { rectangles: [area] }: TextSelectionReport): void {
		const { graphicSelection, objects } = app.definitions;
		if (graphicSelection.inPlaceTavlo || objects?.ClassicTableContext.outdatedCellReport(area)) return;
		this._cellSelectionArea = area && new SimpleRectangle(...area);
	},
};
