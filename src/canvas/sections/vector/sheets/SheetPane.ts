/** Where a pane of a sheet lies, for all that is drawn in it. */

import type { SheetGeometry } from '../../../../geometry/sheet/SheetGeometry';
import type { XY } from '../../../../geometry/XY';

/** A rectangle on the section, in pixels. */
export interface Frame {
	left: number;
	top: number;
	right: number;
	bottom: number;
}

/** A pane while it is drawn. */
export interface SheetPane {
	/** What a place of the sheet has to be moved by, in core pixels. */
	offset: XY;
	/** Where it shows the sheet. */
	view: Frame;
	geometry: SheetGeometry;
	mirrored: boolean;
}

/** Where a cell begins on the section. */
export function cellOrigin({ geometry, offset }: SheetPane, column: number, row: number): XY | undefined {
	const across = geometry.getColumnsGeometry().getElementData(column);
	const down = geometry.getRowsGeometry().getElementData(row);
	return across && down && { x: across.startpos - offset.x, y: down.startpos - offset.y };
}
