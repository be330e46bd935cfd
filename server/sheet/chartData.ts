/** What a chart shows of cells: their numbers, and the texts beside these. */

import { readNumber } from '../../src/vector/sheets/numbers';
import type { ChartFields } from '../objects/fields';
import type { CellRange } from './addresses';
import type { Sheet } from './Sheet';

/** More can't be told apart. */
const MOST_VALUES = 500;

/** The numbers stand below each other, or beside each other where there is hardly more than a row of them. */
export function dataOf(sheet: Sheet, { first, last }: CellRange): Pick<ChartFields, 'labels' | 'values'> {
	const across = Math.min(last.column, sheet.end.column) + 1 - first.column;
	const down = Math.min(last.row, sheet.end.row) + 1 - first.row;
	const isDown = down > 2 || down >= across;
	const [length, width] = isDown ? [down, across] : [across, down];
	/** The lines run along the numbers. */
	const at = (line: number, place: number) =>
		isDown
			? { column: first.column + line, row: first.row + place }
			: { column: first.column + place, row: first.row + line };
	const places = Array.from({ length: Math.max(0, Math.min(length, MOST_VALUES)) }, (_, i) => i);
	const isNumber = (line: number) => (place: number) => sheet.isNumberAt(at(line, place));
	// Years are numbers too: there nothing stands in the corner.
	const isNamed = width > 1 && (!places.slice(1).some(isNumber(0)) || !sheet.textAt(at(0, 0)));
	const lines = Array.from({ length: Math.max(0, width) }, (_, i) => i).slice(Number(isNamed));
	const line = lines.find((line) => places.some(isNumber(line)));
	if (line === undefined) return { labels: [], values: [] };
	// The first may be a heading.
	const shown = places.filter((place) => place > 0 || isNumber(line)(place));
	return {
		labels: shown.map((place, i) => (isNamed ? sheet.writtenAt(at(0, place)) : String(i + 1))),
		values: shown.map((place) => readNumber(sheet.shownAt(at(line, place))) || 0),
	};
}
