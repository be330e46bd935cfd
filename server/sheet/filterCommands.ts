/** People put a filter on a block of cells and choose what shows there, for everybody. Each choice is one step for Undo. */

import { usable } from '../View';
import { type Address, type CellRange, cellsIn } from './addresses';
import type { FilteredValue } from './SheetFilter';
import type { SheetView } from './SheetView';
import { tableAround } from './sorting';

/**
 * Each gives false where there was nothing to do, and then no step for Undo is made.
 */
export const filterCommands: [name: string, run: (view: SheetView) => boolean][] = [
	['.vyx:DataFilterAutoFilter', toggleFilter],
	['.vyx:DataFilterRemoveFilter', showAll],
];

export function filterStates({ sheet: { filter } }: SheetView): Record<string, string> {
	return {
		'.vyx:DataFilterAutoFilter': String(filter.headings !== undefined),
		'.vyx:DataFilterRemoveFilter': usable(filter.isFilteringAny),
	};
}

function toggleFilter(view: SheetView): boolean {
	const { filter } = view.sheet;
	const range = filter.headings ? undefined : cellsToFilter(view);
	if (!filter.headings && !range) return false;
	// The filter object itself is kept, so that Undo brings it back along with the values chosen
	// in it. Without a range, after is undefined and the filter goes.
	const before = filter.current;
	const after = range && filter.make(range);
	/** Somebody else may have put another one there meanwhile. */
	const exchange = (from: typeof before, to: typeof before) => {
		if (filter.current === from) filter.current = to;
	};
	change(
		view,
		() => exchange(before, after),
		() => exchange(after, before),
	);
	return true;
}

/** The selected cells, or the filled ones around the cursor. */
function cellsToFilter({ sheet, cursor, selection }: SheetView): CellRange | undefined {
	const { first, last } = selection;
	const { end } = sheet;
	// Whole columns or rows may be selected: only the part up to the last cell in use is searched
	// for texts.
	const selected = {
		first,
		last: { column: Math.min(last.column, end.column), row: Math.min(last.row, end.row) },
	};
	const hasTexts = (range: CellRange) => [...cellsIn(range)].some((at) => sheet.textAt(at));
	// Merged cells count as one cell, and for one cell the table around the cursor is taken.
	if (!sheet.merged.isOneCell(selection) && hasTexts(selected)) return selected;
	const table = tableAround(sheet, cursor);
	return hasTexts(table) ? table : undefined;
}

function showAll(view: SheetView): boolean {
	const { filter } = view.sheet;
	const out = filter.current?.out;
	if (!out || !filter.isFilteringAny) return false;
	// Copied, since clear empties the very map that takeBack has to fill again.
	const before = [...out];
	change(
		view,
		() => out.clear(),
		() => {
			for (const [column, rows] of before) out.set(column, rows);
		},
	);
	return true;
}

/** Below one heading. */
export function chooseValues(view: SheetView, heading: Address, values: readonly FilteredValue[]): void {
	const { filter, columns } = view.sheet;
	const { out } = filter.current!;
	// By its id, not its place: the choice stays with the column when others are put in before it.
	const column = columns.idAt(heading.column);
	const [before, after] = [out.get(column), filter.rowsWithout(heading, values)];
	// Nothing was left out below this heading and nothing will be, so no step is made.
	if (!before && !after) return;
	const set = (rows: typeof before) => () => {
		if (rows) out.set(column, rows);
		else out.delete(column);
	};
	change(view, set(after), set(before));
}

function change(view: SheetView, make: () => void, takeBack: () => void): void {
	const { document, history, sheet } = view;
	// Undo has to settle the filter just as the change itself does, so both go through here.
	const settled = (step: () => void) => () => {
		step();
		sheet.filter.settle();
	};
	view.writing.stop();
	// Closed before and after, so that the choice joins neither the edit before it nor the next
	// one.
	history.close();
	document.change(history.edit('filter'), {
		make: settled(make),
		takeBack: settled(takeBack),
		place: { sheet },
	});
	history.close();
}
