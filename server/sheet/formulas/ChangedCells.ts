/** Cells of a sheet whose values have changed. Those of large blocks aren't looked up singly. */

import {
	type Address,
	type CellRange,
	cellsIn,
	commonCells,
	countOfCells,
	isSame,
	isWithin,
	overlap,
} from '../cells/addresses';

/** Each is compared with all that formulas read. */
const MOST_BLOCKS = 20;

export class ChangedCells {
	private readonly blocks: readonly CellRange[];
	private readonly single = new Map<number, Address>();

	constructor(ranges: readonly CellRange[]) {
		const blocks = ranges.filter(({ first, last }) => !isSame(first, last));
		this.blocks = blocks.slice(0, MOST_BLOCKS);
		for (const range of blocks.slice(MOST_BLOCKS)) for (const at of cellsIn(range)) this.add(at);
		for (const { first, last } of ranges) if (isSame(first, last)) this.add(first);
	}

	add(at: Address): void {
		this.single.set(numberOf(at), at);
	}

	has(at: Address): boolean {
		return this.single.has(numberOf(at)) || this.blocks.some((block) => isWithin(block, at));
	}

	/** Whether any of them lies in a range. */
	touches(range: CellRange): boolean {
		const { blocks, single } = this;
		if (blocks.some((block) => overlap(block, range))) return true;
		const size = countOfCells(range);
		if (size === 1) return single.has(numberOf(range.first));
		if (size <= single.size) {
			for (const at of cellsIn(range)) if (single.has(numberOf(at))) return true;
		} else for (const at of single.values()) if (isWithin(range, at)) return true;
		return false;
	}

	*in(range: CellRange): Generator<Address> {
		for (const block of this.blocks) {
			const changed = commonCells(block, range);
			if (changed) yield* cellsIn(changed);
		}
		for (const at of this.single.values()) if (isWithin(range, at)) yield at;
	}
}

/** No sheet has so many columns, nor so many cells. */
const MOST_COLUMNS = 0x4000;
export const MOST_CELLS = MOST_COLUMNS * 0x400000;

/** Of a cell on its sheet. */
export function numberOf({ column, row }: Address): number {
	return row * MOST_COLUMNS + column;
}
