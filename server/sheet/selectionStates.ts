/** What the status bar says of selected cells: how many there are, and their sum. */

import { type CellRange, cellsIn } from './addresses';
import type { Sheet } from './Sheet';

/** More take too long to sum up after each message. */
const MOST_CELLS = 10_000;

export function selectionStates(sheet: Sheet, range: CellRange): Record<string, string> {
	const rows = range.last.row - range.first.row + 1;
	const columns = range.last.column - range.first.column + 1;
	if (rows * columns === 1) return { RowColSelCount: '', StateTableCell: '' };
	const isFew = rows * columns <= MOST_CELLS;
	return {
		RowColSelCount: `Selected: ${rows} × ${columns}`,
		StateTableCell: isFew ? `Sum: ${sumOf(sheet, range)}` : '',
	};
}

function sumOf(sheet: Sheet, { first, last }: CellRange): number {
	const column = Math.min(last.column, sheet.end.column);
	const row = Math.min(last.row, sheet.end.row);
	let sum = 0;
	for (const at of cellsIn({ first, last: { column, row } })) sum += Number(sheet.shownAt(at)) || 0;
	return Number(sum.toPrecision(12));
}
