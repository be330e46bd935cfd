/** Where the columns and rows of the selected sheet lie. The server names the place of each cell as yet. */

import type { Bounds } from '../../../geometry/Bounds';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';

export interface SheetGeometry {
	getCellSimpleRectangle(column: number, row: number): SimpleRectangle;
	getColumnsGeometry(): AxisGeometry;
	getRowsGeometry(): AxisGeometry;
	/** The place of all cells that an area in the printed measure touches. */
	getTileTwipsSheetAreaFromPrint(area: Bounds): Bounds;
}

interface AxisGeometry {
	getIndexFromPos(position: number, unit: 'corepixels'): number;
}
