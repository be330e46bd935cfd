/** Comments in a spreadsheet. They stay with their cells, wherever these and their sheet are moved. */

import type { Address } from '../sheet/cells/addresses';
import type { KeptCells } from '../sheet/cells/KeptCells';
import type { Sheet } from '../sheet/Sheet';
import type { CellPlace, SheetDocument } from '../sheet/SheetDocument';
import type { SheetView } from '../sheet/SheetView';
import type { Edit } from '../undo/edits';
import { describeComment } from './Comments';
import { commentCommands } from './commentCommands';
import { sharedReport } from './shared';

export interface CommentedCells {
	sheet: Sheet;
	cells: KeptCells;
}

/** Without those whose cells or sheets have been taken out: they may come back. */
export const reportSheetComments = sharedReport<SheetDocument>(
	({ comments }) => [comments.version],
	({ comments, sheets }) => {
		const tabs = new Map(sheets.map((sheet, tab) => [sheet, tab]));
		return comments.list.flatMap((comment) => {
			const { sheet, cells } = comment.place;
			const [tab, range] = [tabs.get(sheet), cells.range];
			if (tab === undefined || !range) return [];
			const { first, last } = range;
			const cellRange = [first.column, first.row, last.column, last.row].join(', ');
			return describeComment(comment, { tab, cellRange });
		});
	},
);

export const sheetCommentCommands = commentCommands<SheetView, CommentedCells>(
	({ document }) => document.comments,
	({ sheet, cursor }) => cellOn(sheet, cursor),
);

function cellOn(sheet: Sheet, at: Address): CommentedCells {
	return { sheet, cells: sheet.keep(at) };
}

/** On the first sheet. */
export function commentOn(
	{ comments, sheets }: SheetDocument,
	at: Address,
	author: string,
	text: string,
): void {
	comments.add({}, author, cellOn(sheets[0], at), { text });
}

/** Those of a sheet, for a copy of it. */
export function copyComments({ comments }: SheetDocument, from: Sheet, to: Sheet): void {
	for (const { author, place, text, threaded } of comments.list) {
		const range = place.sheet === from && place.cells.range;
		if (range) comments.add({}, author, cellOn(to, range.first), { text, threaded });
	}
}

/** Cells of a sheet have moved: `placeNow` tells where to, perhaps on another one. */
export function moveComments(
	{ comments }: SheetDocument,
	edit: Edit,
	sheet: Sheet,
	placeNow: (at: Address) => CellPlace | undefined,
): void {
	for (const { id, place } of comments.list) {
		const at = place.sheet === sheet ? place.cells.range?.first : undefined;
		const now = at && placeNow(at);
		if (now?.at) comments.change(edit, id, { place: cellOn(now.sheet, now.at) });
	}
}
