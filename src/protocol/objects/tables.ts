/** Tables on pages: which cells are selected, and where the borders of columns and rows lie. */

import { sentAs } from '../delivery';
import { jsonForm, number, optional, tokenForm } from '../forms';

/** → Selects cells of a table, and ends writing in it; four times -1 selects none. */
export const selectCells = sentAs(
	'view',
	tokenForm('selectcells', {
		id: number,
		firstcolumn: number,
		firstrow: number,
		lastcolumn: number,
		lastrow: number,
		sequence: optional(number),
	}),
);

export interface TableLines {
	/** Where the table begins. The borders, and its two ends, count from there. */
	tableOffset: number;
	left: number;
	right: number;
	/** The borders between columns or rows. */
	entries: { position: number }[];
}

export interface TableData {
	rectangle?: { x: number | string; y: number | string };
	columns?: TableLines;
	rows?: TableLines;
}

/** ← The selected table; an empty record when there is none any more. Lengths are twips. */
export const tableSelected = jsonForm<TableData>('tableselected:');
