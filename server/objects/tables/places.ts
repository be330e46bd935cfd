/** Where the cells of a table lie. A table has the edges of its columns and rows as parts of its own size. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import type { MatrixValues } from '../../../src/protocol/vectors/primitives';
import type { ObjectFields, TableFields } from '../fields';

/** From the first to the last; they may be the same. */
export interface CellRange {
	firstColumn: number;
	firstRow: number;
	lastColumn: number;
	lastRow: number;
}

export interface CellPlace {
	column: number;
	row: number;
}

/** In the table's unit square. */
function squareOf({ columns, rows }: TableFields, range: CellRange): Range2D | undefined {
	const { firstColumn, firstRow, lastColumn, lastRow } = range;
	const [left, top] = [columns[firstColumn - 1] ?? 0, rows[firstRow - 1] ?? 0];
	const [right, bottom] = [columns[lastColumn], rows[lastRow]];
	return right === undefined || bottom === undefined ? undefined : new Range2D(left, top, right, bottom);
}

/** The unit square onto these cells. */
export function transformOfCells(
	{ table, transform }: ObjectFields,
	range: CellRange,
): MatrixValues | undefined {
	const square = table && squareOf(table, range);
	const matrix = Matrix2D.fromArray(transform);
	return square && matrix && Matrix2D.fromRange(square).then(matrix).toArray();
}

export const onlyCell = ({ column, row }: CellPlace): CellRange => ({
	firstColumn: column,
	firstRow: row,
	lastColumn: column,
	lastRow: row,
});

export const touches = (one: CellRange, other: CellRange): boolean =>
	one.firstColumn <= other.lastColumn &&
	one.lastColumn >= other.firstColumn &&
	one.firstRow <= other.lastRow &&
	one.lastRow >= other.firstRow;

/** All that is one with this cell. */
export function wholeCell({ merged = [] }: TableFields, { column, row }: CellPlace): CellRange {
	const isIn = ({ firstColumn, firstRow, lastColumn, lastRow }: CellRange) =>
		column >= firstColumn && column <= lastColumn && row >= firstRow && row <= lastRow;
	return merged.find(isIn) ?? onlyCell({ column, row });
}

/** Not one that others have taken in. */
export function isShown(table: TableFields, place: CellPlace): boolean {
	const { firstColumn, firstRow } = wholeCell(table, place);
	return place.column === firstColumn && place.row === firstRow;
}

/** The one at a place on the page; beside the table the nearest. */
export function cellAt({ table, transform }: ObjectFields, x: number, y: number): CellPlace {
	const place = Matrix2D.fromArray(transform)?.invert()?.apply(x, y) ?? { x: 0, y: 0 };
	const at = (edges: readonly number[] = [], part = 0) => {
		const index = edges.findIndex((edge) => part <= edge);
		return index < 0 ? Math.max(0, edges.length - 1) : index;
	};
	const found = { column: at(table?.columns, place.x), row: at(table?.rows, place.y) };
	if (!table) return found;
	const { firstColumn: column, firstRow: row } = wholeCell(table, found);
	return { column, row };
}
