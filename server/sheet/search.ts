/** Finds a phrase in the cells of a sheet, row by row. */

import { writeRectangle } from '../../src/protocol/rectangles';
import { searchNotFound, searchResultSelection } from '../../src/protocol/search';
import { tellViews } from '../reports';
import { readSearch } from '../text/search';
import { type Address, cellsIn } from './addresses';
import type { Sheet } from './Sheet';
import type { SheetView } from './SheetView';

export function searchCells(view: SheetView, args: unknown): void {
	const { phrase, findsAll, isBackwards } = readSearch(args);
	const { client, document, sheet, part, cursor } = view;
	const cells = findCells(sheet, phrase);
	if (!cells.length) {
		client.send(searchNotFound.write(phrase));
		return;
	}
	const chosen = isBackwards
		? (cells.findLast((cell) => compare(cell, cursor) < 0) ?? cells.at(-1)!)
		: (cells.find((cell) => compare(cell, cursor) > 0) ?? cells[0]);
	view.moveTo(findsAll ? cells[0] : chosen);
	// The client goes to the cell that was reported last.
	tellViews(document, view, false);
	const found = (findsAll ? cells : [chosen]).map((cell) => ({
		part: String(part),
		rectangles: writeRectangle(sheet.areaOf(cell)),
	}));
	const report = { searchString: phrase, highlightAll: findsAll, searchResultSelection: found };
	client.send(searchResultSelection.write(report));
}

function findCells(sheet: Sheet, phrase: string): Address[] {
	const wanted = phrase.toLowerCase();
	if (!wanted) return [];
	const cells = cellsIn({ first: { column: 0, row: 0 }, last: sheet.end });
	return [...cells].filter((cell) => sheet.shownAt(cell).toLowerCase().includes(wanted));
}

function compare(a: Address, b: Address): number {
	return a.row - b.row || a.column - b.column;
}
