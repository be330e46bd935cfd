/** The areas of a table's cells and the lines between them. */

import type { Primitive } from '../../../src/protocol/vectors/primitives';
import type { ObjectFields } from '../fields';
import { type Place, placeOf } from '../places';
import { isShown, transformOfCells, wholeCell } from '../tables/places';
import { fillOf } from './fills';
import { lineOf } from './lines';

export function tableOf(fields: ObjectFields, place: Place): Primitive[] {
	const { table, line } = fields;
	const drawn = fillOf({ ...fields, path: undefined }, place);
	if (!table || !line) return drawn;
	const cells = table.cells.flatMap((row, rowNumber) =>
		row.flatMap((_, column) => {
			const cell = { column, row: rowNumber };
			// A cell that isn't shown, or has no place, becomes an empty list, which flatMap
			// drops.
			return (isShown(table, cell) && placeOf(transformOfCells(fields, wholeCell(table, cell)))) || [];
		}),
	);
	// Each remaining cell is outlined as a shape of its own, with the table's one line. The lines
	// follow the fill in the list, so it can't cover them.
	return [...drawn, ...cells.flatMap((cell) => lineOf({ kind: 'shape', line }, cell))];
}
