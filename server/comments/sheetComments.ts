/** Comments in a spreadsheet. They stay with their cells, wherever these and their sheet are moved. */

import type { CommentReport } from '../../src/protocol/comments';
import { KeptCells } from '../sheet/KeptCells';
import type { Sheet } from '../sheet/Sheet';
import type { SheetDocument } from '../sheet/SheetDocument';
import type { SheetView } from '../sheet/SheetView';
import { describeComment } from './Comments';
import { commentCommands } from './commentCommands';
import { tellOfComments } from './tell';

export interface CommentedCells {
	sheet: Sheet;
	cells: KeptCells;
}

/** Without those whose cells or sheets have been taken out: they may come back. */
export function reportSheetComments({ comments, sheets }: SheetDocument): CommentReport[] {
	const tabs = new Map(sheets.map((sheet, tab) => [sheet, tab]));
	return comments.list.flatMap((comment) => {
		const { sheet, cells } = comment.place;
		const [tab, range] = [tabs.get(sheet), cells.range];
		if (tab === undefined || !range) return [];
		const { first, last } = range;
		const cellRange = [first.column, first.row, last.column, last.row].join(', ');
		return describeComment(comment, { tab, cellRange });
	});
}

/** There may be thousands: they are looked through only when something has happened to them. */
export function tellOfSheetComments(view: SheetView): void {
	const { told, document } = view;
	const { version } = document.comments;
	if (!told.comments || told.commentsVersion === version) return;
	told.commentsVersion = version;
	tellOfComments(view, reportSheetComments(document));
}

export const sheetCommentCommands = commentCommands<SheetView, CommentedCells>(
	({ document }) => document.comments,
	({ sheet, cursor }) => ({ sheet, cells: new KeptCells(sheet, { first: cursor, last: cursor }) }),
);
