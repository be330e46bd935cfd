/** Charts of cells. `SheetObjects` has them follow these. */

import { createObject } from '../../objects/creating/commands';
import { editObjects } from '../../objects/editing';
import type { PageObject } from '../../objects/PageObject';
import { boundsOf, type CellRange } from '../cells/addresses';
import type { SheetView } from '../SheetView';
import { tableAround } from '../tables/sorting';
import { dataOf } from './chartData';

/** Twips. */
const [WIDTH, HEIGHT] = [6000, 3750];

/** Shows the selected cells, or the filled ones around the cursor. Without numbers there it shows what new charts do. */
export function insertChart(view: SheetView, args: unknown): boolean {
	const { sheet, selections, cursor } = view;
	const isOneCell = selections.length === 1 && sheet.merged.isOneCell(selections[0]);
	const ranges = isOneCell ? [tableAround(sheet, cursor)] : selections;
	const isFilled = dataOf(sheet, ranges).series.length > 0;
	const more = isFilled && {
		cells: sheet.objects.cellsOf(ranges),
		transform: view.placeForNew(WIDTH, HEIGHT, boundsOf(ranges)),
	};
	return createObject(view, 'InsertObjectChart', args, more || {}) !== undefined;
}

export function showCells(view: SheetView, chart: PageObject, ranges: readonly CellRange[]): void {
	view.objectPage.change(editObjects(view), chart, { cells: view.sheet.objects.cellsOf(ranges) });
}
