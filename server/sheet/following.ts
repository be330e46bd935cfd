/** People stay with the cells that they have selected, when others put columns and rows in or take them out. */

import { type Address, type CellRange, rangeBetween } from './cells/addresses';
import { KeptCells } from './cells/KeptCells';
import type { Sheet } from './Sheet';

/** Which cells are selected on a sheet: mostly those between the cell cursor and another one. */
export interface Place {
	cursor: Address;
	end: Address;
	/** Across from the end, where the cursor isn't: whole columns and rows begin out of sight. */
	start?: Address;
	/** What else is selected. */
	further?: CellRange[];
}

/** Cells are about to move. Gives what tells the new place then. */
export function followPlace(sheet: Sheet, { cursor, start, end, further = [] }: Place): () => Place {
	const { columns, rows } = sheet;
	const ids = { column: columns.idAt(cursor.column), row: rows.idAt(cursor.row) };
	const from = start ?? cursor;
	const selected = new KeptCells(sheet, rangeBetween(from, end));
	const others = further.map((range) => new KeptCells(sheet, range));
	return () => {
		const range = selected.range;
		// What has taken the place of a cell that is gone.
		const at = sheet.nearest({
			column: columns.countBefore(ids.column),
			row: rows.countBefore(ids.row),
		});
		if (!range) return { cursor: at, end: at };
		return {
			cursor: start ? nearestIn(range, at) : cornerOf(range, from, end),
			start: start && cornerOf(range, from, end),
			end: cornerOf(range, end, from),
			further: others.flatMap((other) => other.range ?? []),
		};
	};
}

/** The corner that lies to another one as `corner` does to `opposite`. */
function cornerOf({ first, last }: CellRange, corner: Address, opposite: Address): Address {
	return {
		column: (corner.column < opposite.column ? first : last).column,
		row: (corner.row < opposite.row ? first : last).row,
	};
}

function nearestIn({ first, last }: CellRange, { column, row }: Address): Address {
	return {
		column: Math.max(first.column, Math.min(column, last.column)),
		row: Math.max(first.row, Math.min(row, last.row)),
	};
}
