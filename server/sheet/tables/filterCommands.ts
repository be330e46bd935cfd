/** People put a filter on a block of cells and choose what shows there, for everybody. Each choice is one step for Undo. */

import type { Edit } from '../../undo/edits';
import { usable } from '../../View';
import { type Address, type CellRange, cellsIn } from '../cells/addresses';
import type { SheetView } from '../SheetView';
import type { FilteredValue } from './SheetFilter';
import { tableAround } from './sorting';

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
	change(view, (edit) => filter.put(edit, range));
	return true;
}

/** The selected cells, or the filled ones around the cursor. */
function cellsToFilter({ sheet, cursor, selection }: SheetView): CellRange | undefined {
	const { first, last } = selection;
	const { end } = sheet;
	const selected = {
		first,
		last: { column: Math.min(last.column, end.column), row: Math.min(last.row, end.row) },
	};
	const hasTexts = (range: CellRange) => [...cellsIn(range)].some((at) => sheet.textAt(at));
	if (!sheet.merged.isOneCell(selection) && hasTexts(selected)) return selected;
	const table = tableAround(sheet, cursor);
	return hasTexts(table) ? table : undefined;
}

function showAll(view: SheetView): boolean {
	const { filter } = view.sheet;
	if (!filter.isFilteringAny) return false;
	change(view, (edit) => {
		for (const [column] of filter.rowsOut) filter.choose(edit, column);
	});
	return true;
}

/** Below one heading. */
export function chooseValues(view: SheetView, heading: Address, values: readonly FilteredValue[]): void {
	const { filter, columns } = view.sheet;
	const column = columns.idAt(heading.column);
	const rows = filter.rowsWithout(heading, values);
	if (filter.isFiltering(heading.column) || rows) change(view, (edit) => filter.choose(edit, column, rows));
}

/** What counts of it follows from the edits. */
function change(view: SheetView, choose: (edit: Edit) => void): void {
	const { document, history, sheet } = view;
	view.writing.stop();
	history.close();
	const edit = history.edit('filter');
	choose(edit);
	const settle = () => sheet.filter.settle();
	document.change(edit, { make: settle, takeBack: settle, place: { sheet } });
	history.close();
}
