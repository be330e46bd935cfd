/** Finds a phrase in the cells of a sheet, row by row. */

import { writeRectangle } from '../../src/protocol/rectangles';
import { searchNotFound, searchResultSelection } from '../../src/protocol/search';
import { tellViews } from '../reports';
import { patternFor, type Query, readSearch } from '../text/search';
import { type Address, cellsIn } from './cells/addresses';
import type { Sheet } from './Sheet';
import type { SheetView } from './SheetView';

export function searchCells(view: SheetView, args: unknown): void {
	const { phrase, findsAll, isBackwards } = readSearch(args);
	const cells = findCells(view.sheet, { phrase });
	const next = nextCell(view, cells, isBackwards);
	showFoundCells(view, phrase, findsAll || !next ? cells : [next], findsAll);
}

/** Goes to the first of them. */
export function showFoundCells(
	view: SheetView,
	phrase: string,
	cells: Address[],
	highlightAll = false,
): void {
	const { client, document, sheet, part } = view;
	if (!cells.length) {
		client.send(searchNotFound.write(phrase));
		return;
	}
	view.moveTo(cells[0]);
	// The client goes to the cell that was reported last.
	tellViews(document, view, false);
	const found = cells.map((cell) => ({
		part: String(part),
		rectangles: writeRectangle(sheet.areaOf(cell)),
	}));
	client.send(
		searchResultSelection.write({ searchString: phrase, highlightAll, searchResultSelection: found }),
	);
}

/** Beyond the cursor. The search goes on at the other end of the sheet. */
export function nextCell({ cursor }: SheetView, cells: Address[], isBackwards: boolean): Address | undefined {
	return isBackwards
		? (cells.findLast((cell) => compare(cell, cursor) < 0) ?? cells.at(-1))
		: (cells.find((cell) => compare(cell, cursor) > 0) ?? cells[0]);
}

export function findCells(sheet: Sheet, query: Query): Address[] {
	if (!query.phrase) return [];
	const pattern = patternFor(query);
	const cells = cellsIn({ first: { column: 0, row: 0 }, last: sheet.end });
	// People look for what they see, and for what they have written.
	return [...cells].filter((cell) => {
		if (sheet.rows.isFiltered(cell.row)) return false;
		const text = sheet.shownAt(cell);
		return text !== '' && (text.search(pattern) >= 0 || sheet.writtenAt(cell).search(pattern) >= 0);
	});
}

function compare(a: Address, b: Address): number {
	return a.row - b.row || a.column - b.column;
}
