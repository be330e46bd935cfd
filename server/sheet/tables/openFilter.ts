/** The arrow on a heading, which opens the window of a filter: by mouse, and from the keyboard. */

import { FilterWindow } from '../../dialogs/FilterWindow';
import { ARROW_REACH } from '../../vectors/filterArrows';
import { type Address, isWithin } from '../cells/addresses';
import type { SheetView } from '../SheetView';

/** False where the cell has no arrow, and for people who only read. Merged cells may have it on a lower row. */
export function openFilter(view: SheetView, at: Address): boolean {
	const { filter, merged } = view.sheet;
	const { headings } = filter;
	if (!headings || !view.history.mayWrite) return false;
	const heading = { column: Math.max(at.column, headings.first.column), row: headings.first.row };
	if (!isWithin(headings, heading) || !isWithin(merged.cellsAt(at), heading)) return false;
	view.history.checkProtection();
	new FilterWindow(view, heading).open();
	return true;
}

/** Whether a point on the tiles is on the arrow of a cell. */
export function isOnArrow({ sheet, places }: SheetView, at: Address, x: number, y: number): boolean {
	const { headings } = sheet.filter;
	if (!headings || !isWithin(headings, at)) return false;
	const corner = { x: at.column, y: at.row };
	const [left, top, width, height] = places.getCellsArea(corner, corner, 'tiletwips');
	return x >= left + width - ARROW_REACH && y >= top + height - ARROW_REACH;
}
