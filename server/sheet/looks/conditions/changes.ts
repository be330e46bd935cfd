/** What people do with conditional formats. Each is one edit. */

import type { CellRange } from '../../cells/addresses';
import type { Sheet } from '../../Sheet';
import type { SheetView } from '../../SheetView';
import type { CellFormat } from '../Formats';
import { type Choice, type Condition, withCondition, withNumber } from './Condition';

/** The selected cells are compared with each other. */
export function addCondition(view: SheetView, choice: Choice): void {
	// The number is taken once, outside the callback, so all selected cells carry one and the same
	// condition and can be found again by its id.
	const condition = withNumber(choice);
	change(view, view.sheet, view.selections, (format) => ({
		...format,
		conditions: withCondition(format.conditions, condition),
	}));
}

/** Wherever it is on the sheet. Without a choice, it goes. */
export function changeCondition(view: SheetView, sheet: Sheet, id: number, choice?: Choice): void {
	const cells = sheet.conditions.all.find(({ condition }) => condition.id === id);
	if (!cells) return;
	const { first, last } = cells;
	// The id stays when the choice changes. Spliced in below, one entry replaces the old one at
	// its place in the list, and an empty array just removes it.
	const changed: Condition[] = choice ? [{ ...choice, id }] : [];
	change(view, sheet, [{ first, last }], (format) => {
		const { conditions = [] } = format;
		const at = conditions.findIndex((condition) => condition.id === id);
		if (at < 0) return format;
		const left = conditions.toSpliced(at, 1, ...changed);
		// The last condition leaves undefined behind, not an empty list.
		return { ...format, conditions: left.length ? left : undefined };
	});
}

/**
 * Closing the history on both sides makes the change an undo step of its own. A sheet that has
 * left the document has no index, and nothing happens.
 */
function change(
	view: SheetView,
	sheet: Sheet,
	ranges: readonly CellRange[],
	apply: (format: CellFormat) => CellFormat,
): void {
	const { document, history } = view;
	const part = document.sheets.indexOf(sheet);
	if (part < 0) return;
	view.writing.stop();
	history.close();
	document.format(history.edit('format'), part, ranges, apply, false);
	history.close();
}
