/** Cells that are copied or moved keep their borders, and those around their new place keep theirs. */

import type { Edit } from '../../undo/edits';
import { type Address, type CellRange, movedBy } from '../cells/addresses';
import { joined } from '../cells/WrittenCells';
import type { Lined } from '../looks/Borders';
import type { SheetView } from '../SheetView';

/** Of a block of cells, from its first one on. */
export interface CopiedBorders {
	width: number;
	height: number;
	lines: readonly Lined[];
}

/** Those of the selected cells. Rows that are filtered out count as if they weren't there. */
export function bordersIn({ sheet, selection }: SheetView): CopiedBorders {
	const { first, last } = selection;
	const filtered = sheet.rows.filteredBetween(first.row, last.row);
	const size = { width: last.column + 1 - first.column, height: last.row + 1 - first.row - filtered.length };
	if (!sheet.borders.around(selection).length) return { ...size, lines: [] };
	const lines = [...filtered, last.row + 1].flatMap((end, i) => {
		const start = i ? filtered[i - 1] + 1 : first.row;
		if (start === end) return [];
		const part = { first: { ...first, row: start }, last: { ...last, row: end - 1 } };
		const by = { column: -first.column, row: -first.row - i };
		return sheet.borders.around(part).map((line) => ({ ...line, cells: movedBy(line.cells, by) }));
	});
	return { ...size, lines };
}

/** Puts them around the cells that begin at these places. */
export function pasteBorders(
	{ document, sheet, part }: SheetView,
	edit: Edit,
	places: readonly Address[],
	{ width, height, lines }: CopiedBorders,
): void {
	const column = places.toSorted((a, b) => a.column - b.column || a.row - b.row);
	const blocks = (cells: CellRange) => joined(column.map((place) => movedBy(cells, place)));
	const whole = { first: { column: 0, row: 0 }, last: { column: width - 1, row: height - 1 } };
	for (const block of blocks(whole)) sheet.borders.clear(edit, block);
	for (const { cells, ...line } of lines) {
		for (const block of blocks(cells)) sheet.borders.addLines({ ...line, cells: block }, edit);
	}
	document.noteBorders(edit, part);
}
