/** From places in cells, as the server names them, to twips of the tiles. */

import type { SheetDimension } from '../../geometry/sheet/SheetDimension';
import type { IndexShift } from '../../protocol/vectors/sheets';

export type CellMap = (cell: number, offset: number) => number;

/**
 * Each cell begins on a whole pixel, and what is in it keeps its share of it. `pixel` is the twips of one. A cell that
 * there isn't has no place: what would stand there is drawn nowhere.
 */
export function tavloCellMap(dimension: SheetDimension, pixel: number): CellMap {
	const known = new Map<number, { start: number; scale: number }>();
	return (cell, offset) => {
		let place = known.get(cell);
		if (!place) {
			const pixels = dimension.getElementData(cell);
			const printed = dimension.getElementData(cell, 'printtwips');
			place = {
				start: pixels ? pixels.startpos * pixel : Number.NaN,
				scale: pixels && printed && printed.size > 0 ? (pixels.size * pixel) / printed.size : 0,
			};
			known.set(cell, place);
		}
		return Math.round(place.start + offset * place.scale);
	};
}

/** Where a cell begins, in twips as printed. */
export function tavloCellStart(dimension: SheetDimension): (cell: number) => number {
	const known = new Map<number, number>();
	return (cell) => {
		let start = known.get(cell);
		if (start === undefined) {
			start = dimension.getElementData(cell, 'printtwips')?.startpos ?? Number.NaN;
			known.set(cell, start);
		}
		return start;
	};
}

/** Where a column or row is now that had an index before the shifts. In the place of a removed one stands another. */
export function tavloIndexShift(
	shifts: readonly Pick<IndexShift, 'axis' | 'at' | 'by'>[],
	axis: IndexShift['axis'],
): (index: number) => { index: number; removed: boolean } {
	const own = shifts.filter((shift) => shift.axis === axis);
	return (index) => {
		let removed = false;
		for (const { at, by } of own) {
			if (by < 0 && index >= at + by && index < at) {
				index = at + by;
				removed = true;
			} else if (index >= at) index += by;
		}
		return { index, removed };
	};
}
