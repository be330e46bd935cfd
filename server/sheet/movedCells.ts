/** Cells are moved to another place on their sheet: formulas that name them go on doing so. */

import type { Edit } from '../text/TextModel';
import { type Address, type CellRange, cellsIn, isWithin } from './addresses';
import { type Reference, referencesIn } from './formulas';
import { withCells } from './KeptFormula';
import type { Sheet } from './Sheet';
import type { SheetDocument } from './SheetDocument';

/** Gives how a formula on the sheet `home` reads once all of the range has been moved, with its first cell to `to`. */
export function followMoved(sheet: Sheet, range: CellRange, to: Address) {
	const by = { column: to.column - range.first.column, row: to.row - range.first.row };
	const moved = ({ column, row }: Address) => ({ column: column + by.column, row: row + by.row });
	return (formula: string, home: Sheet): string =>
		withCells(formula, referencesIn(formula), (reference) => {
			const { first, last } = reference.range;
			const isMoved = names(reference, home, sheet) && isWithin(range, first) && isWithin(range, last);
			return isMoved ? { first: moved(first), last: moved(last) } : reference.range;
		});
}

function names({ sheet: name }: Reference, home: Sheet, sheet: Sheet): boolean {
	return name === undefined ? home === sheet : name.toLowerCase() === sheet.name.toLowerCase();
}

/** Writes the formulas of all sheets anew that read otherwise now. */
export function rewriteFormulas(
	document: SheetDocument,
	edit: Edit,
	rewrite: (formula: string, sheet: Sheet) => string,
): void {
	for (const [part, sheet] of document.sheets.entries()) {
		const texts: [Address, string][] = [];
		for (const at of cellsIn({ first: { column: 0, row: 0 }, last: sheet.end })) {
			const text = sheet.textAt(at);
			const now = rewrite(text, sheet);
			if (now !== text) texts.push([at, now]);
		}
		if (texts.length) document.writeCells(edit, part, texts);
	}
}
