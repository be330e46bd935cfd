/** Charts of cells. `SheetObjects` has them follow these. */

import { createObject } from '../objects/creating/commands';
import { editObjects } from '../objects/editing';
import type { ObjectFields } from '../objects/fields';
import type { PageObject } from '../objects/PageObject';
import type { CellRange } from './addresses';
import { dataOf } from './chartData';
import type { Axes } from './KeptCells';
import type { SheetView } from './SheetView';
import { tableAround } from './sorting';

/** Twips. */
const [WIDTH, HEIGHT] = [6000, 3750];

/** Shows the selected cells, or the filled ones around the cursor. Without numbers there it shows what new charts do. */
export function insertChart(view: SheetView, args: unknown): boolean {
	const { sheet, selection, cursor } = view;
	const range = sheet.merged.isOneCell(selection) ? tableAround(sheet, cursor) : selection;
	const isFilled = dataOf(sheet, range).series.length > 0;
	const more = isFilled && {
		...cellsOf(view.sheet, range),
		transform: view.placeForNew(WIDTH, HEIGHT, range),
	};
	return createObject(view, 'InsertObjectChart', args, more || {}) !== undefined;
}

export function showCells(view: SheetView, chart: PageObject, range: CellRange): void {
	view.objectPage.change(editObjects(view), chart, cellsOf(view.sheet, range));
}

export function cellsOf({ columns, rows }: Axes, { first, last }: CellRange): Partial<ObjectFields> {
	return {
		cells: { columns: columns.spanOf(first.column, last.column), rows: rows.spanOf(first.row, last.row) },
	};
}
