/** What a chart shows of cells: their numbers, and the texts beside and above these. */

import { readNumber } from '../../src/vector/sheets/numbers';
import { MOST_ROWS, MOST_SERIES, numberIn } from '../objects/charts/stored';
import type { ChartFields, ChartSeries } from '../objects/fields';
import type { CellRange } from './addresses';
import type { Sheet } from './Sheet';
import { COLUMNS } from './WrittenCells';

const countTo = (count: number, most: number) =>
	Array.from({ length: Math.max(0, Math.min(count, most)) }, (_, i) => i);

/** The numbers of a series stand below each other, or beside each other where there is hardly more than a row of them. */
export function dataOf(sheet: Sheet, { first, last }: CellRange): Pick<ChartFields, 'labels' | 'series'> {
	const columns = countTo(Math.min(last.column, sheet.end.column) + 1 - first.column, COLUMNS);
	const rows = sheet.rows.unfiltered(first.row, Math.min(last.row, sheet.end.row)).slice(0, MOST_ROWS + 1);
	const isWritten = (place: number, row: number) =>
		sheet.textAt({ column: first.column + place, row }) !== '';
	// The sheet may go on, with cells that don't belong here.
	const down = 1 + rows.findLastIndex((row) => columns.some((place) => isWritten(place, row)));
	const across = 1 + columns.findLastIndex((place) => rows.some((row) => isWritten(place, row)));
	const isDown = down > 2 || down >= across;
	const [length, width] = isDown ? [down, across] : [across, down];
	/** The lines run along the numbers. */
	const at = (line: number, place: number) =>
		isDown
			? { column: first.column + line, row: rows[place] }
			: { column: first.column + place, row: rows[line] };
	const places = countTo(length, MOST_ROWS + 1);
	const isNumber = (line: number) => (place: number) => sheet.isNumberAt(at(line, place));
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
				values: shown.map((place) => numberIn(readNumber(sheet.shownAt(at(line, place))))),
			};
		}),
	};
}
