/** The commands for the lines around the cells of a table, and the states that tell of them. */

import { argumentIn } from '../../messages/arguments';
import type { Line } from '../../sheet/looks/Borders';
import type { TextView } from '../TextView';
import { type RowBorders, readBorders, Side, writeBorders } from './cellBorders';
import { changeTable, selectedColumns, type Table, tableAt } from './tables';

/** What people call the sides of tables that begin at the right. */
const mirrored: Record<string, string> = { Left: 'Right', Right: 'Left' };

/** Where each side of a cell leads, whose line is the same as the opposite one there. */
const neighbours = [
	{ side: Side.left, opposite: Side.right, across: -1, down: 0, edge: 'Left', between: 'Vertical' },
	{ side: Side.right, opposite: Side.left, across: 1, down: 0, edge: 'Right', between: 'Vertical' },
	{ side: Side.bottom, opposite: Side.top, across: 0, down: 1, edge: 'Bottom', between: 'Horizontal' },
	{ side: Side.top, opposite: Side.bottom, across: 0, down: -1, edge: 'Top', between: 'Horizontal' },
];

/** Gives the selected cells exactly these lines. */
function drawBorders(view: TextView, args: unknown): boolean {
	// The states of all four sides come from the arguments, so a line that isn't asked for is
	// taken away. Outside of a table nothing happens and the command reports false.
	const table = tableAt(view);
	if (!table) return false;
	const isSelected = selectionIn(view, table);
	const { isRightToLeft } = view.text.paragraphs[view.caret.paragraph];
	return changeBorders(view, table, (rows) => {
		// Neighbours may lie beyond the table. A missing row gives an empty list, and `in` refuses
		// a column such as -1, so nothing is added to the cells.
		const set = (row: number, column: number, side: number, on: boolean) => {
			const cells = rows[row]?.cells ?? [];
			if (column in cells) cells[column] = on ? cells[column] | side : cells[column] & ~side;
		};
		for (let row = 0; row < rows.length; row++) {
			for (let column = 0; column < table.columns; column++) {
				if (!isSelected(row, column)) continue;
				for (const { side, opposite, across, down, edge, between } of neighbours) {
					const [nextRow, nextColumn] = [row + down, column + across];
					// Between two selected cells the line is an inner one; towards a cell that
					// isn't selected, or the end of the table, it is an edge.
					const place = isSelected(nextRow, nextColumn) ? between : edge;
					// `Vertical` and `Horizontal` have no mirrored name and stay as they are. Only
					// Left and Right change places, since `Side.left` is towards the first column.
					const on = argumentIn(args, (isRightToLeft && mirrored[place]) || place) === 'true';
					set(row, column, side, on);
					// Both cells keep the line they share, so both must be told. In a table of two
					// by two with all lines, giving the last cell only a bottom line makes it 4,
					// the cell beside it d (without its right line) and the one above it b
					// (without its bottom line).
					set(nextRow, nextColumn, opposite, on);
				}
			}
		}
	});
}

/** The lines of a table all look the same. */
function restyle(view: TextView, look: Partial<Line>): boolean {
	// One value that is negative, broken or NaN refuses the whole change. What `look` doesn't name
	// stays as each row had it.
	const table = tableAt(view);
	const isPossible = Object.values(look).every((value) => Number.isInteger(value) && value >= 0);
	if (!table || !isPossible) return false;
	return changeBorders(view, table, (rows) => {
		for (const row of rows) row.line = { ...row.line, ...look };
	});
}

function changeBorders(
	view: TextView,
	{ first, last, columns }: Table,
	change: (rows: RowBorders[]) => void,
) {
	// The rows are read into numbers, changed there, and only then written back within a single
	// `changeTable`. `last` is inclusive, hence the 1 that is added.
	const { paragraphs } = view.text;
	const rows = paragraphs.slice(first, last + 1).map(({ borders }) => readBorders(borders, columns));
	change(rows);
	changeTable(view, (text, edit) => {
		rows.forEach((row, at) => {
			text.formatParagraphs(edit, first + at, first + at, { borders: writeBorders(row) });
		});
	});
	return true;
}

/** Within a row from cell to cell, else whole rows. */
function selectionIn(view: TextView, { first, last, columns }: Table) {
	// Rows and columns are counted from the table's first cell. The selection may reach out of the
	// table and is cut to it: with rows in paragraphs 3 to 5, a selection from 1 to 4 gives rows 0
	// and 1.
	const { from, to } = view.selection;
	const isOneRow = from.paragraph === to.paragraph;
	const [left, right] = isOneRow
		? selectedColumns(view, view.text.paragraphs[from.paragraph])
		: [0, columns - 1];
	const [top, bottom] = [Math.max(first, from.paragraph) - first, Math.min(last, to.paragraph) - first];
	return (row: number, column: number) => row >= top && row <= bottom && column >= left && column <= right;
}

/**
 * Each command returns whether it could do anything, which is false outside of a table.
 */
export const borderCommands: [name: string, run: (view: TextView, args?: unknown) => boolean][] = [
	['.vyx:SetBorderStyle', drawBorders],
	[
		'.vyx:LineStyle',
		(view, args) => {
			// The widths are nested one level deeper, in the value of `LineStyle`. What isn't a
			// number becomes NaN here, and `restyle` refuses it.
			const line = argumentIn(args, 'LineStyle');
			const width = (name: string) => Number(argumentIn(line, name));
			return restyle(view, {
				outer: width('OuterLineWidth'),
				distance: width('LineDistance'),
				inner: width('InnerLineWidth'),
			});
		},
	],
	[
		'.vyx:FrameLineColor',
		// The automatic colour is black.
		(view, args) => restyle(view, { colour: Math.max(0, Number(argumentIn(args, 'FrameLineColor.Color'))) }),
	],
];

/**
 * The colour is that of the first row, which is enough because `restyle` gives all rows the same.
 * A single side in any cell makes the lines count as present.
 */
export function borderStates(view: TextView, { first, last, columns }: Table): Record<string, string> {
	const rows = view.text.paragraphs
		.slice(first, last + 1)
		.map(({ borders }) => readBorders(borders, columns));
	const hasLines = rows.some(({ cells }) => cells.some((sides) => sides > 0));
	return {
		'.vyx:LineStyle': hasLines ? 'enabled' : 'disabled',
		'.vyx:FrameLineColor': String(rows[0].line.colour),
	};
}
