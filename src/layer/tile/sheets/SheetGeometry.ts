/** Where the cells of the selected sheet lie, in twips. */

import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { SheetDimension } from '../../../geometry/sheet/SheetDimension';
import type { SheetGeometryReport } from '../../../protocol/cells';

export class SheetGeometry {
	private readonly columns: SheetDimension;
	private readonly rows: SheetDimension;

	/** Throws when the report can't be read. */
	constructor(report: SheetGeometryReport) {
		this.columns = new SheetDimension(report.columns);
		this.rows = new SheetDimension(report.rows);
	}

	/**
	 * Hands out the object itself, so a change made to it also shows in the rectangles of cells.
	 */
	getColumnsGeometry(): SheetDimension {
		return this.columns;
	}

	getRowsGeometry(): SheetDimension {
		return this.rows;
	}

	getCellSimpleRectangle(column: number, row: number): SimpleRectangle {
		const [across, down] = [this.columns.getElementData(column), this.rows.getElementData(row)];
		// The column gives x and width, the row y and height: a column at 1000 of size 500 and a
		// row at 300 of size 250 give 1000, 300, 500, 250.
		return new SimpleRectangle(across.startpos, down.startpos, across.size, down.size);
	}
}
