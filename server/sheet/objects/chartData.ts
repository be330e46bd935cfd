/** What a chart shows of cells: their numbers, and the texts beside and above these. */

import { readNumber } from '../../../src/vector/sheets/numbers';
import { MOST_ROWS, MOST_SERIES, numberIn } from '../../objects/charts/stored';
import type { ChartFields, ChartSeries } from '../../objects/fields';
import type { CellRange } from '../cells/addresses';
import type { Sheet } from '../Sheet';

const inOrder = (indexes: readonly number[]) => [...new Set(indexes)].sort((a, b) => a - b);

const countTo = (count: number, most: number) =>
	Array.from({ length: Math.max(0, Math.min(count, most)) }, (_, i) => i);

/**
 * The numbers of a series stand below each other, or beside each other where there is hardly more than a row of them.
 * Blocks that lie apart count as if nothing stood between their columns and rows.
 */
export function dataOf(sheet: Sheet, ranges: readonly CellRange[]): Pick<ChartFields, 'labels' | 'series'> {
	const { end } = sheet;
	const columns = inOrder(
		ranges.flatMap(({ first, last }) =>
			sheet.columns.unfiltered(first.column, Math.min(last.column, end.column)),
		),
	);
	const rows = inOrder(
		ranges.flatMap(({ first, last }) =>
			sheet.rows.unfiltered(first.row, Math.min(last.row, end.row)).slice(0, MOST_ROWS + 1),
		),
	);
	const isWritten = (column: number, row: number) => sheet.textAt({ column, row }) !== '';
	// The sheet may go on, with cells that don't belong here.
	const down = 1 + rows.findLastIndex((row) => columns.some((column) => isWritten(column, row)));
	const across = 1 + columns.findLastIndex((column) => rows.some((row) => isWritten(column, row)));
	const isDown = down > 2 || down >= across;
	const [length, width] = isDown ? [down, across] : [across, down];
	/** The lines run along the numbers. */
	const at = (line: number, place: number) =>
		isDown ? { column: columns[line], row: rows[place] } : { column: columns[place], row: rows[line] };
	const places = countTo(length, MOST_ROWS + 1);
	// Dates are none: they are what the numbers belong to.
	const numberAt = (line: number, place: number) => numberIn(readNumber(sheet.shownAt(at(line, place))));
	const isNumber = (line: number) => (place: number) => numberAt(line, place) !== null;
	// Years are numbers too: there nothing stands in the corner.
	const isCornerEmpty = !sheet.textAt(at(0, 0));
	const isNamed = width > 1 && (!places.slice(1).some(isNumber(0)) || isCornerEmpty);
	const lines = countTo(width, MOST_SERIES + 1)
		.slice(Number(isNamed))
		.filter((line) => places.some(isNumber(line)));
	if (!lines.length) return { labels: [], series: [] };
	const hasLabels = isNamed && places.slice(1).some((place) => sheet.textAt(at(0, place)));
	const hasHeadings =
		!lines.some((line) => isNumber(line)(0)) || (hasLabels && isCornerEmpty && lines.length > 1);
	const shown = places.slice(Number(hasHeadings)).slice(0, MOST_ROWS);
	return {
		labels: shown.map((place, i) => (isNamed ? sheet.writtenAt(at(0, place)) : String(i + 1))),
		series: lines.slice(0, MOST_SERIES).map((line): ChartSeries => {
			return {
				name: hasHeadings ? sheet.writtenAt(at(line, 0)) : '',
				values: shown.map((place) => numberAt(line, place)),
			};
		}),
	};
}
