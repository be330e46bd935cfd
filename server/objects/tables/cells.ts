/** Which cells of a table a view means, and what it hears of the table that it has selected. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import { cellSelectionArea } from '../../../src/protocol/cells';
import { textSelection } from '../../../src/protocol/cursors';
import { type TableData, type TableLines, tableSelected } from '../../../src/protocol/objects/tables';
import type { RawRectangle } from '../../../src/protocol/rectangles';
import type { SlidesView } from '../../slides/SlidesView';
import { editObjects } from '../editing';
import type { ObjectsView } from '../ObjectsView';
import type { PageObject } from '../PageObject';
import { type CellRange, transformOfCells, wholeCell } from './places';

/** The table that is selected by itself, or in which the view writes. */
export function tableOf({ objectSelection, writtenText }: ObjectsView): PageObject | undefined {
	const [object, ...others] = objectSelection.objects;
	return writtenText?.object.table ?? (object?.fields.table && !others.length ? object : undefined);
}

/** Those that are selected, or the one that is written in. */
export function cellsOf(view: ObjectsView): CellRange | undefined {
	const { selectedCells, writtenText, isWriting } = view;
	const table = tableOf(view);
	const written = writtenText && table?.placeOfCell(writtenText.object);
	if (written) return wholeCell(table!.fields.table!, written);
	const isThere = selectedCells && !isWriting && table && transformOfCells(table.fields, selectedCells);
	return isThere ? selectedCells : undefined;
}

/** None while the view writes. */
export function selectedCellsOf(view: ObjectsView): PageObject[] {
	const range = view.isWriting ? undefined : cellsOf(view);
	return range ? cellsIn(tableOf(view)!, range) : [];
}

export const cellsIn = (
	{ cells }: PageObject,
	{ firstColumn, firstRow, lastColumn, lastRow }: CellRange,
): PageObject[] =>
	cells.slice(firstRow, lastRow + 1).flatMap((row) => row.slice(firstColumn, lastColumn + 1));

/** False where no cells are selected. */
export function emptyCells(view: ObjectsView): boolean {
	const cells = selectedCellsOf(view);
	if (!cells.length) return false;
	const edit = editObjects(view);
	for (const { text } of cells) text?.remove(edit, { paragraph: 0, offset: 0 }, text.end);
	return true;
}

/** To the right, or back; behind the last one. False outside of tables. */
export function nextCellOf(view: ObjectsView, isBack: boolean): PageObject | undefined {
	const table = tableOf(view);
	const cells = table?.shownCells ?? [];
	const at = cells.indexOf(view.writtenText!.object);
	return cells[Math.max(0, at + (isBack ? -1 : 1))];
}

// --- What is told

export function tellOfTable(view: SlidesView): void {
	const table = tableOf(view);
	const wasTold = view.told.lines?.has(tableSelected.prefix.trim());
	if (table || wasTold) view.sendNews(tableSelected.write(table ? describe(table) : {}));

	const range = view.isWriting ? undefined : cellsOf(view);
	const transform = range && transformOfCells(table!.fields, range);
	const rectangle = transform && boxOf(transform);
	const cells = rectangle?.join();
	if (cells === view.told.cells) return;
	view.told.cells = cells;
	const rectangles = rectangle ? [rectangle] : [];
	// Whoever has gone on to a text has heard of what is selected there.
	if (!view.hasSelection) view.client.send(textSelection.write({ rectangles }));
	view.client.send(cellSelectionArea.write({ rectangles }));
}

function boxOf(transform: readonly number[]): RawRectangle {
	const { minX, minY, width, height } = new Range2D(0, 0, 1, 1).transform(Matrix2D.fromArray(transform)!);
	return [minX, minY, width, height].map(Math.round) as RawRectangle;
}

function describe({ fields: { table, transform = [] } }: PageObject): TableData {
	const [left, top, width, height] = boxOf(transform);
	const lines = (start: number, size: number, edges: readonly number[]): TableLines => ({
		tableOffset: 0,
		left: start,
		right: start + size,
		entries: edges.slice(0, -1).map((edge) => ({ position: Math.round(start + edge * size) })),
	});
	return {
		rectangle: { x: String(left), y: String(top) },
		columns: lines(left, width, table!.columns),
		rows: lines(top, height, table!.rows),
	};
}
