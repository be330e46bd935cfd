/** Cells of a sheet whose values have changed. Those that were written in one block, however large, aren't looked up singly. */

import { type Address, boundsOf, type CellRange, cellsIn, isWithin, overlap } from './addresses';

export class ChangedCells {
	private readonly block?: CellRange;
	private readonly others = new Map<number, Address>();

	constructor(cells: readonly Address[]) {
		const bounds = boundsOf(cells);
		if (cells.length > 1 && isFilledBy(bounds, cells)) this.block = bounds;
		else for (const at of cells) this.add(at);
	}

	add(at: Address): void {
		this.others.set(numberOf(at), at);
	}

	has(at: Address): boolean {
		return (this.block !== undefined && isWithin(this.block, at)) || this.others.has(numberOf(at));
	}

	/** Whether any of them lies in a range. */
	touches(range: CellRange): boolean {
		const { block, others } = this;
		if (block && overlap(block, range)) return true;
		if (!others.size) return false;
		const { first, last } = range;
		const size = (last.column - first.column + 1) * (last.row - first.row + 1);
		if (size === 1) return others.has(numberOf(first));
		if (size > others.size) {
			for (const at of others.values()) if (isWithin(range, at)) return true;
		} else for (const at of cellsIn(range)) if (others.has(numberOf(at))) return true;
		return false;
	}

	*in(range: CellRange): Generator<Address> {
		const { block, others } = this;
		if (block && overlap(block, range)) {
			const [column, row] = [
				Math.max(block.first.column, range.first.column),
				Math.max(block.first.row, range.first.row),
			];
			const last = {
				column: Math.min(block.last.column, range.last.column),
				row: Math.min(block.last.row, range.last.row),
			};
			yield* cellsIn({ first: { column, row }, last });
		}
		for (const at of others.values()) if (isWithin(range, at)) yield at;
	}
}

/** Row by row, as people paste them. */
function isFilledBy({ first, last }: CellRange, cells: readonly Address[]): boolean {
	const width = last.column + 1 - first.column;
	if (width * (last.row + 1 - first.row) !== cells.length) return false;
	return cells.every(
		({ column, row }, i) =>
			column === first.column + (i % width) && row === first.row + Math.floor(i / width),
	);
}

/** No sheet has so many columns, nor so many cells. */
const MOST_COLUMNS = 0x4000;
export const MOST_CELLS = MOST_COLUMNS * 0x400000;

/** Of a cell on its sheet. */
export function numberOf({ column, row }: Address): number {
	return row * MOST_COLUMNS + column;
}
