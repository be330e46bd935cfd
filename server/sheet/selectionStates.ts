/** What the status bar says of selected cells: how many there are, and their sum. */

import { readNumber } from '../../src/vector/sheets/numbers';
import { type CellRange, cellsIn, isWithin } from './cells/addresses';
import { timeOf, writeLength } from './formulas/days';
import { writeResult } from './formulas/values';
import type { Sheet } from './Sheet';

/** More take too long to sum up after each message. */
const MOST_CELLS = 10_000;

export function selectionStates(sheet: Sheet, ranges: CellRange[]): Record<string, string> {
	const sizes = ranges.map(({ first, last }) => [
		sheet.rows.countUnfiltered(first.row, last.row + 1),
		last.column - first.column + 1,
	]);
	const count = sizes.reduce((sum, [rows, columns]) => sum + rows * columns, 0);
	if (ranges.length === 1 && sheet.merged.isOneCell(ranges[0]))
		return { RowColSelCount: '', StateTableCell: '' };
	return {
		RowColSelCount: `Selected: ${ranges.length > 1 ? `${count} cells` : sizes[0].join(' × ')}`,
		StateTableCell: count <= MOST_CELLS ? `Sum: ${sumOf(sheet, ranges)}` : '',
	};
}

/** Times are summed up where there are no other numbers. */
function sumOf(sheet: Sheet, ranges: CellRange[]): string {
	let [sum, days] = [0, 0];
	for (const [index, { first, last }] of ranges.entries()) {
		const column = Math.min(last.column, sheet.end.column);
		const row = Math.min(last.row, sheet.end.row);
		for (const at of cellsIn({ first, last: { column, row } })) {
			const isCounted = ranges.slice(0, index).some((range) => isWithin(range, at));
			if (isCounted || sheet.rows.isFiltered(at.row)) continue;
			const text = sheet.shownAt(at);
			if (sheet.timeAt(at) !== undefined) days += Number(text);
			else {
				days += timeOf(text) ?? 0;
				sum += readNumber(text) || 0;
			}
		}
	}
	return days && !sum ? writeLength(days) : writeResult(sum);
}
