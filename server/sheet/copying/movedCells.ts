/** Cells are moved to another place, perhaps on another sheet: formulas that name them go on doing so. */

import type { Edit } from '../../undo/edits';
import { type Address, type CellRange, cellsIn, isWithin, movedBy } from '../cells/addresses';
import { onSheet, type Reference, referencesIn } from '../formulas/formulas';
import { withCells } from '../formulas/KeptFormula';
import type { Sheet } from '../Sheet';
import type { SheetDocument } from '../SheetDocument';

/**
 * Gives how a formula on the sheet `home` reads once all of the range has been moved, with its first cell to `to`. What is
 * moved itself may be on another sheet then.
 */
export function followMoved(sheet: Sheet, range: CellRange, to: Address, toSheet = sheet) {
	const by = { column: to.column - range.first.column, row: to.row - range.first.row };
	return (formula: string, home: Sheet, homeNow = home): string => {
		const before = referencesIn(formula);
		const areMoved = before.map((reference) => {
			const { first, last } = reference.range;
			return names(reference, home, sheet) && isWithin(range, first) && isWithin(range, last);
		});
		let text = withCells(formula, before, ({ range }, i) => (areMoved[i] ? movedBy(range, by) : range));
		if (toSheet === sheet) return text;
		for (const [i, { from, to }] of [...referencesIn(text).entries()].reverse()) {
			const namedSheet = areMoved[i] ? toSheet : before[i].sheet === undefined ? home : undefined;
			if (!namedSheet) continue;
			const name = onSheet(text.slice(from, to), namedSheet === homeNow ? undefined : namedSheet.name);
			text = text.slice(0, from) + name + text.slice(to);
		}
		return text;
	};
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
