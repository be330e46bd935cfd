/**
 * Simple tables: each row is a paragraph that knows how many columns it has, with a tab between two cells. So cells are
 * written, selected and undone as all text is.
 */

import { argumentIn } from '../../messages/arguments';
import type { Edit } from '../../undo/edits';
import { readPlain } from '../copying/html';
import type { ParagraphLook } from '../looks/paragraphLooks';
import { isInNote } from '../notes/notes';
import type { Paragraph, TextModel, TextParagraph } from '../TextModel';
import type { TextView } from '../TextView';
import { insertParagraphs, removeParagraphs } from '../wholeParagraphs';
import { cellsOf, placeOfNew } from '../writing/erasing';
import { withColumn } from './cellBorders';

const MOST_COLUMNS = 20;
const MOST_ROWS = 200;

/** Where the caret is in one. All are counted from 0, the rows as paragraphs of the text. */
export interface Table {
	first: number;
	last: number;
	columns: number;
	row: number;
	column: number;
}

export function tableAt({
	text: { paragraphs },
	caret: { paragraph: row, offset },
}: TextView): Table | undefined {
	const { columns, text } = paragraphs[row];
	if (!columns) return undefined;
	let [first, last] = [row, row];
	while (paragraphs[first - 1]?.columns === columns) first--;
	while (paragraphs[last + 1]?.columns === columns) last++;
	return { first, last, columns, row, column: columnAt(text, offset) };
}

/** What stands behind the caret follows the table. */
function insertTable(view: TextView, args: unknown): boolean {
	const [columns, rows] = ['Columns', 'Rows'].map((name) => Number(argumentIn(args, name) ?? 2));
	const isPossible = columns >= 1 && columns <= MOST_COLUMNS && rows >= 1 && rows <= MOST_ROWS;
	if (isInNote(view) || !isPossible || !Number.isInteger(columns) || !Number.isInteger(rows)) return false;
	const at = { ...view.caret };
	// There are none within cells: it follows the one around it, with a line between them.
	const around = tableAt(view);
	const first = around ? around.last + 2 : at.paragraph + Number(at.offset > 0);
	changeTable(view, (text, edit) => {
		const [format] = text.read(at, at);
		if (around) insertParagraphs(text, edit, around.last + 1, [{ style: 'text', runs: [] }]);
		else if (at.offset) text.insert(edit, at, [format, { ...format, startsPage: undefined }]);
		const row = { ...emptyRow(columns), isRightToLeft: format.isRightToLeft };
		insertParagraphs(text, edit, first, Array(rows).fill(row));
	});
	view.moveTo({ paragraph: first, offset: 0 });
	return true;
}

function emptyRow(columns: number): Paragraph {
	return { style: 'text', columns, runs: [{ text: '\t'.repeat(columns - 1), marks: 0 }] };
}

/** One step for Undo. */
export function changeTable(view: TextView, run: (text: TextModel, edit: Edit) => void): void {
	view.history.close();
	run(view.text, view.history.edit('table'));
	view.history.close();
}

/** From which cell to which it reaches in a row. */
export function selectedColumns(
	{ text, selection }: TextView,
	row: TextParagraph,
): [first: number, last: number] {
	const { from, to } = selection;
	const [first, last] = [from, to].map(({ paragraph }) => text.paragraphs[paragraph]);
	return [
		row === first ? columnAt(row.text, from.offset) : 0,
		row === last ? columnAt(row.text, to.offset) : MOST_COLUMNS,
	];
}

function columnAt(row: string, offset: number): number {
	return row.slice(0, offset).split('\t').length - 1;
}

/** Its cells look like those of the row where the caret is. */
function insertRow(view: TextView, { columns, row }: Table, at: number): void {
	const { borders, alignment, alignments, isRightToLeft } = view.text.paragraphs[row];
	const added = { ...emptyRow(columns), borders, alignment, alignments, isRightToLeft };
	changeTable(view, (text, edit) => insertParagraphs(text, edit, at, [added]));
	view.moveTo({ paragraph: at, offset: 0 });
}

/** `side` says where in the cells beside it the new ones begin. */
function insertColumn(view: TextView, { first, last, column, columns }: Table, side: 'from' | 'to'): void {
	if (columns === MOST_COLUMNS) return;
	changeTable(view, (text, edit) => {
		for (let row = first; row <= last; row++) {
			const cell = cellsOf(text, row)[column];
			if (cell) text.insert(edit, cell[side], readPlain('\t'));
		}
		text.formatParagraphs(edit, first, last, ({ borders, alignments }) => ({
			columns: columns + 1,
			borders: withColumn(borders, column, true),
			alignments: withColumn(alignments, column, true),
		}));
	});
}

function deleteColumn(view: TextView, { first, last, column, columns }: Table): void {
	changeTable(view, (text, edit) => {
		if (columns === 1) {
			removeParagraphs(text, edit, first, last);
			return;
		}
		for (let row = first; row <= last; row++) {
			const cells = cellsOf(text, row);
			const [cell, next, before] = [cells[column], cells[column + 1], cells[column - 1]];
			if (next) text.remove(edit, cell.from, next.from);
			else if (cell && before) text.remove(edit, before.to, cell.to);
		}
		text.formatParagraphs(edit, first, last, ({ borders, alignments }) => ({
			columns: columns - 1,
			borders: withColumn(borders, column, false),
			alignments: withColumn(alignments, column, false),
		}));
	});
}

/** All that the selection touches. The caret goes on in the next row, or in the one before. */
function deleteRows(view: TextView, { first, last, column }: Table): void {
	const { from, to } = view.selection;
	const [start, end] = [Math.max(first, from.paragraph), Math.min(last, to.paragraph)];
	changeTable(view, (text, edit) => removeParagraphs(text, edit, start, end));
	const next = end < last ? start : start - 1;
	if (next < first) return;
	const cells = cellsOf(view.text, next);
	view.moveTo((cells[column] ?? cells[0]).from);
}

function selectRows(view: TextView, first: number, last: number): void {
	view.select({ from: { paragraph: first, offset: 0 }, to: cellsOf(view.text, last).at(-1)!.to });
}

/** Behind the last cell there is a new row. False outside of tables. */
export function goToNextCell(view: TextView, isBack: boolean): boolean {
	const table = tableAt(view);
	if (!table) return false;
	const { first, last, row, column } = table;
	const cells = cellsOf(view.text, row);
	const next = cells[column + (isBack ? -1 : 1)];
	if (next) view.select(next);
	else if (isBack) view.select(row > first ? cellsOf(view.text, row - 1).at(-1)! : cells[0]);
	else if (row < last) view.select(cellsOf(view.text, row + 1)[0]);
	else insertRow(view, table, row + 1);
	return true;
}

/**
 * Goes to the cell below, if need be in a new row. False outside of tables. In front of all it makes room for text: there
 * is no other way to write above a table with which the document begins.
 */
export function goToNextRow(view: TextView): boolean {
	const table = tableAt(view);
	if (!table) return false;
	// Who has selected text outside, too, means to replace it.
	if (!view.text.paragraphs[placeOfNew(view).paragraph].columns) return false;
	const { last, row, column } = table;
	if (!view.hasSelection && row === 0 && view.caret.offset === 0) {
		changeTable(view, (text, edit) => insertParagraphs(text, edit, 0, [{ style: 'text', runs: [] }]));
		view.moveTo({ paragraph: 0, offset: 0 });
		return true;
	}
	if (row === last) insertRow(view, table, row + 1);
	const cells = cellsOf(view.text, row + 1);
	// Its text isn't selected: who expects a new line in the cell would write over it.
	view.moveTo((cells[column] ?? cells[0]).to);
	return true;
}

const inTables: Record<string, (view: TextView, table: Table) => void> = {
	InsertRowsBefore: (view, table) => insertRow(view, table, table.row),
	InsertRowsAfter: (view, table) => insertRow(view, table, table.row + 1),
	InsertColumnsBefore: (view, table) => insertColumn(view, table, 'from'),
	InsertColumnsAfter: (view, table) => insertColumn(view, table, 'to'),
	DeleteRows: deleteRows,
	DeleteColumns: deleteColumn,
	DeleteTable: (view, { first, last }) =>
		changeTable(view, (text, edit) => removeParagraphs(text, edit, first, last)),
	SelectTable: (view, { first, last }) => selectRows(view, first, last),
	EntireRow: (view, { row }) => selectRows(view, row, row),
	EntireCell: (view, { row, column }) => view.select(cellsOf(view.text, row)[column]),
};

export const tableCommands: [name: string, run: (view: TextView, args?: unknown) => boolean][] = [
	['.vyx:InsertTable', insertTable],
	...Object.entries(inTables).map(([name, run]): [string, (view: TextView) => boolean] => [
		`.vyx:${name}`,
		(view) => {
			const table = tableAt(view);
			if (table) run(view, table);
			return table !== undefined;
		},
	]),
];

export function tableStates({ columns }: ParagraphLook): [name: string, state: string][] {
	return [...Object.keys(inTables), 'SetBorderStyle', 'TableDialog'].map((name) => [
		`.vyx:${name}`,
		columns ? 'enabled' : 'disabled',
	]);
}
