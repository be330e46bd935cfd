/** Tables with more or fewer columns and rows. All that stay keep their size, so that the table's own changes. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { cellText } from '../creating/newObjects';
import type { ObjectFields, TableFields, TextFields } from '../fields';
import { type CellRange, touches } from './places';

type Changed = Pick<ObjectFields, 'table' | 'transform'>;

/** How large each of the lines between these edges is. */
export const sizesOf = (edges: readonly number[]): number[] =>
	edges.map((edge, i) => edge - (edges[i - 1] ?? 0));

/** The edges of lines with these sizes, of which the last is 1. */
export function edgesOf(sizes: readonly number[]): number[] {
	const whole = sizes.reduce((sum, size) => sum + size, 0);
	let edge = 0;
	return sizes.map((size, i) => {
		edge += size;
		return i === sizes.length - 1 ? 1 : edge / whole;
	});
}

export const sum = (sizes: readonly number[]) => sizes.reduce((whole, size) => whole + size, 0);

/** Puts so many new rows before the one of that number, as high as the one beside them. */
export function withRows({ table, transform }: ObjectFields, at: number, count: number): Changed {
	const { columns, rows, cells } = table!;
	const sizes = sizesOf(rows);
	const added = Array<number>(count).fill(sizes[Math.min(at, sizes.length - 1)]);
	const now = sizes.toSpliced(at, 0, ...added);
	const empty = added.map(() => columns.map(newCell));
	return {
		table: {
			columns,
			rows: edgesOf(now),
			cells: cells.toSpliced(at, 0, ...empty),
			merged: mergedAfter(table!, 'Row', (row) => row + (row >= at ? count : 0)),
		},
		transform: stretched(transform, 1, sum(now)),
	};
}

export function withColumns({ table, transform }: ObjectFields, at: number, count: number): Changed {
	const { columns, rows, cells } = table!;
	const sizes = sizesOf(columns);
	const added = Array<number>(count).fill(sizes[Math.min(at, sizes.length - 1)]);
	const now = sizes.toSpliced(at, 0, ...added);
	return {
		table: {
			columns: edgesOf(now),
			rows,
			cells: cells.map((row) => row.toSpliced(at, 0, ...added.map(newCell))),
			merged: mergedAfter(table!, 'Column', (column) => column + (column >= at ? count : 0)),
		},
		transform: stretched(transform, sum(now), 1),
	};
}

/** Nothing is left when all are taken out. */
export function withoutRows(
	{ table, transform }: ObjectFields,
	first: number,
	last: number,
): Changed | undefined {
	const { columns, rows } = table!;
	const left = sizesOf(rows).toSpliced(first, last - first + 1);
	if (!left.length) return undefined;
	const { cells, merged } = without(table!, 'Row', first, last);
	return {
		table: { columns, rows: edgesOf(left), cells: cells.toSpliced(first, last - first + 1), merged },
		transform: stretched(transform, 1, sum(left)),
	};
}

export function withoutColumns(
	{ table, transform }: ObjectFields,
	first: number,
	last: number,
): Changed | undefined {
	const { columns, rows } = table!;
	const left = sizesOf(columns).toSpliced(first, last - first + 1);
	if (!left.length) return undefined;
	const { cells, merged } = without(table!, 'Column', first, last);
	return {
		table: {
			columns: edgesOf(left),
			rows,
			cells: cells.map((row) => row.toSpliced(first, last - first + 1)),
			merged,
		},
		transform: stretched(transform, sum(left), 1),
	};
}

type Along = 'Row' | 'Column';

/** The first and the last line of each go to other numbers. What has become a single cell isn't merged any more. */
function mergedAfter(
	{ merged }: TableFields,
	along: Along,
	startOf: (line: number) => number,
	endOf = startOf,
): readonly CellRange[] | undefined {
	const now = merged
		?.map((range) => ({
			...range,
			[`first${along}`]: startOf(range[`first${along}`]),
			[`last${along}`]: endOf(range[`last${along}`]),
		}))
		.filter(isSeveral);
	return now?.length ? now : undefined;
}

const isSeveral = ({ firstColumn, firstRow, lastColumn, lastRow }: CellRange) =>
	lastColumn >= firstColumn && lastRow >= firstRow && (lastColumn > firstColumn || lastRow > firstRow);

/** Before these lines are taken out: merged cells that lose only their first ones keep what is written in them. */
function without(table: TableFields, along: Along, first: number, last: number) {
	const cells = table.cells.map((row) => [...row]);
	for (const { firstColumn, firstRow, ...ends } of table.merged ?? []) {
		const start = along === 'Row' ? firstRow : firstColumn;
		if (start < first || start > last || ends[`last${along}`] <= last) continue;
		const [row, column] = along === 'Row' ? [last + 1, firstColumn] : [firstRow, last + 1];
		cells[row][column] = cells[firstRow][firstColumn];
	}
	const numberOf = (line: number) => (line > last ? line - (last - first + 1) : Math.min(line, first));
	return { cells, merged: mergedAfter(table, along, numberOf, (line) => numberOf(line + 1) - 1) };
}

/** Nothing where there is only one. What is merged with some of them comes along. */
export function withMerged(
	{ table }: ObjectFields,
	range: CellRange,
): { table: TableFields; all: CellRange } | undefined {
	const { merged = [] } = table!;
	let all = range;
	const isPart = (one: CellRange) => touches(one, all);
	for (let i = 0; i < merged.length; i++) {
		for (const one of merged.filter(isPart)) {
			all = {
				firstColumn: Math.min(all.firstColumn, one.firstColumn),
				firstRow: Math.min(all.firstRow, one.firstRow),
				lastColumn: Math.max(all.lastColumn, one.lastColumn),
				lastRow: Math.max(all.lastRow, one.lastRow),
			};
		}
	}
	if (!isSeveral(all)) return undefined;
	return { table: { ...table!, merged: [...merged.filter((one) => !isPart(one)), all] }, all };
}

/** Twips: how near borders come to each other, unless they are nearer already. */
const LEAST = 200;

/** Beside an inner border two lines share their room anew; the last one makes the table larger. `place` is in twips. */
export function withBorder(
	{ table, transform }: ObjectFields,
	areColumns: boolean,
	border: number,
	place: number,
): Changed {
	const edges = areColumns ? table!.columns : table!.rows;
	const [a = 1, b = 0, c = 0, d = 1] = transform ?? [];
	const length = areColumns ? Math.hypot(a, b) : Math.hypot(c, d);
	const isLast = border === edges.length - 1;
	const [before, after] = [edges[border - 1] ?? 0, isLast ? Number.POSITIVE_INFINITY : edges[border + 1]];
	const least = Math.min(LEAST / length, (after - before) / 2);
	const edge = Math.max(before + least, Math.min(place / length, after - least));
	const whole = isLast ? edge : 1;
	const now = edges.with(border, edge).map((other) => other / whole);
	return {
		table: { ...table!, [areColumns ? 'columns' : 'rows']: now },
		transform: areColumns ? stretched(transform, whole, 1) : stretched(transform, 1, whole),
	};
}

export function newTable(columns: number, rows: number): TableFields {
	const even = (count: number) => edgesOf(Array<number>(count).fill(1));
	return {
		columns: even(columns),
		rows: even(rows),
		cells: Array.from({ length: rows }, () => Array.from({ length: columns }, newCell)),
	};
}

/** Each is an object of its own: by that its text is found again. */
const newCell = (): TextFields => ({ ...cellText });

export function stretched(transform: ObjectFields['transform'], across: number, down: number) {
	const matrix = Matrix2D.fromArray(transform);
	const after = matrix && new Matrix2D(across, 0, 0, down, 0, 0).then(matrix).toArray();
	// Thirds add up to a little more than a whole.
	return after?.map((value) => Math.round(value * 100) / 100);
}
