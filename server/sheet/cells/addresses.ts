/** How cells are named: "B3", and "B3:C5" for several. */

import { columnName } from '../../../src/geometry/sheet/columnName';

/** A cell by its numbers, which count from 0. */
export interface Address {
	column: number;
	row: number;
}

/** From a point of column and row. */
export function addressOf({ x, y }: { x: number; y: number }): Address {
	return { column: x, row: y };
}

/** The corners of a block of cells. */
export interface CellRange {
	first: Address;
	last: Address;
}

export function isSame(a: Address, b: Address): boolean {
	return a.column === b.column && a.row === b.row;
}

export function isWithin({ first, last }: CellRange, { column, row }: Address): boolean {
	return column >= first.column && column <= last.column && row >= first.row && row <= last.row;
}

/** Whether two blocks have cells in common. */
export function overlap(a: CellRange, b: CellRange): boolean {
	return (
		a.first.column <= b.last.column &&
		a.last.column >= b.first.column &&
		a.first.row <= b.last.row &&
		a.last.row >= b.first.row
	);
}

/** The cells that two blocks have in common. */
export function commonCells(a: CellRange, b: CellRange): CellRange | undefined {
	if (!overlap(a, b)) return undefined;
	return {
		first: { column: Math.max(a.first.column, b.first.column), row: Math.max(a.first.row, b.first.row) },
		last: { column: Math.min(a.last.column, b.last.column), row: Math.min(a.last.row, b.last.row) },
	};
}

export function countOfCells({ first, last }: CellRange): number {
	return (last.column + 1 - first.column) * (last.row + 1 - first.row);
}

/** The block between two cells, whichever way they lie. */
export function rangeBetween(a: Address, b: Address): CellRange {
	return {
		first: { column: Math.min(a.column, b.column), row: Math.min(a.row, b.row) },
		last: { column: Math.max(a.column, b.column), row: Math.max(a.row, b.row) },
	};
}

export const onlyCell = (at: Address): CellRange => ({ first: at, last: at });

/** As many columns and rows further on. */
export function movedBy({ first, last }: CellRange, { column, row }: Address): CellRange {
	const moved = (at: Address) => ({ column: at.column + column, row: at.row + row });
	return { first: moved(first), last: moved(last) };
}

/** The smallest block that they all lie in. */
export function boundsOf(ranges: Iterable<CellRange>): CellRange {
	const first = { column: Number.POSITIVE_INFINITY, row: Number.POSITIVE_INFINITY };
	const last = { column: Number.NEGATIVE_INFINITY, row: Number.NEGATIVE_INFINITY };
	for (const range of ranges) {
		first.column = Math.min(first.column, range.first.column);
		first.row = Math.min(first.row, range.first.row);
		last.column = Math.max(last.column, range.last.column);
		last.row = Math.max(last.row, range.last.row);
	}
	return { first, last };
}

export function* cellsIn({ first, last }: CellRange): Generator<Address> {
	for (let row = first.row; row <= last.row; row++) {
		for (let column = first.column; column <= last.column; column++) yield { column, row };
	}
}

export function nameOf({ column, row }: Address): string {
	return columnName(column) + (row + 1);
}

export function nameOfRange({ first, last }: CellRange): string {
	return isSame(first, last) ? nameOf(first) : `${nameOf(first)}:${nameOf(last)}`;
}

/** Nothing when the text names no cell. */
export function readName(name: string): Address | undefined {
	const [, letters, digits] = /^([A-Z]{1,3})([1-9]\d{0,6})$/i.exec(name) ?? [];
	if (!letters) return undefined;
	const column = [...letters.toUpperCase()].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0);
	return { column: column - 1, row: Number(digits) - 1 };
}
