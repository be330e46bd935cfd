/** Where the borders of the selected table lie on its page, in twips. */

import type { TableData, TableLines } from '../../protocol/objects/tables';
import type { RawRectangle } from '../../protocol/rectangles';

/** Between a border and a place that counts as being on it: both ends round. */
const TOLERANCE = 20;

export interface Cell {
	column: number;
	row: number;
}

/** The last ones included. */
export type CellRange = readonly [firstColumn: number, firstRow: number, lastColumn: number, lastRow: number];

export type Lines = readonly [first: number, last: number];

export class TableLayout {
	/** One more than there are columns. */
	readonly columns: readonly number[];
	readonly rows: readonly number[];

	/** The table has gone so far since it was reported. */
	constructor({ columns, rows }: TableData, [shiftX, shiftY]: readonly [x: number, y: number]) {
		this.columns = bordersOf(columns).map((border) => border + shiftX);
		this.rows = bordersOf(rows).map((border) => border + shiftY);
	}

	borders(areColumns: boolean): readonly number[] {
		return areColumns ? this.columns : this.rows;
	}

	/** On a border lies the earlier one. */
	cellAt(x: number, y: number): Cell | undefined {
		const [column, row] = [lineAt(this.columns, x), lineAt(this.rows, y)];
		return column < 0 || row < 0 ? undefined : { column, row };
	}

	areaOf([firstColumn, firstRow, lastColumn, lastRow]: CellRange): RawRectangle {
		const [x, y] = [this.columns[firstColumn], this.rows[firstRow]];
		return [x, y, this.columns[lastColumn + 1] - x, this.rows[lastRow + 1] - y];
	}

	/** Whole columns, or rows. */
	rangeOf(areColumns: boolean, [first, last]: Lines): CellRange {
		return areColumns ? [first, 0, last, this.rows.length - 2] : [0, first, this.columns.length - 2, last];
	}

	/** The columns, or rows, that the area covers from end to end. */
	linesCovered(areColumns: boolean, [x, y, width, height]: RawRectangle): Lines | undefined {
		const [start, end] = areColumns ? [x, x + width] : [y, y + height];
		const [acrossStart, acrossEnd] = areColumns ? [y, y + height] : [x, x + width];
		const across = this.borders(!areColumns);
		if (acrossStart > across[0] + TOLERANCE || acrossEnd < across.at(-1)! - TOLERANCE) return undefined;
		const borders = this.borders(areColumns);
		const covered = [...borders.keys()].filter(
			(i) => borders[i] >= start - TOLERANCE && borders[i + 1] <= end + TOLERANCE,
		);
		return covered.length ? [covered[0], covered.at(-1)!] : undefined;
	}
}

/** Whether both are the same place, as far as the two ends can tell. */
export function near(one: readonly number[] = [], other: readonly number[] = []): boolean {
	return one.length === other.length && one.every((place, at) => Math.abs(place - other[at]) <= TOLERANCE);
}

function bordersOf(lines: TableLines | undefined): number[] {
	if (!lines) return [];
	const { tableOffset, left, right, entries } = lines;
	const inner = Array.isArray(entries) ? entries.map(({ position }) => position) : [];
	return [left, ...inner, right].map((place) => tableOffset + place);
}

const lineAt = (borders: readonly number[], place: number) =>
	borders.findIndex((border, i) => border <= place && borders[i + 1] >= place);
