/** The commands for tables on slides: they go to the selected cells, or to the one that is written in. */

import { argumentIn } from '../../messages/arguments';
import type { SlidesView } from '../../slides/SlidesView';
import { usable } from '../../View';
import { editObjects } from '../editing';
import type { ObjectFields, TextFields } from '../fields';
import type { PageObject } from '../PageObject';
import { cellsIn, cellsOf, tableOf } from './cells';
import {
	edgesOf,
	newTable,
	withBorder,
	withColumns,
	withMerged,
	withoutColumns,
	withoutRows,
	withRows,
} from './lines';
import { type CellRange, touches } from './places';

/** More than anybody sees on a slide. */
const MOST_LINES = 75;
/** Twips. */
const WIDTH = 12000;
/**
 * Only asked for: `insertTable` cuts the sum of the rows down to the height of the slide, so many
 * rows start lower than this.
 */
const ROW_HEIGHT = 640;

interface Target {
	fields: ObjectFields;
	/** All of them, where none is selected. */
	range: CellRange;
}

/**
 * Giving `undefined` means that nothing of the table is left, and `changeTable` then removes it. A
 * change that merely finds nothing to do must not give that.
 */
type Change = (target: Target) => Partial<ObjectFields> | undefined;

/**
 * With no cells selected the range is the whole table: inserting rows into a table of three then
 * adds three, and deleting rows or columns takes the table away.
 */
const changes: Record<string, Change> = {
	InsertRowsBefore: ({ fields, range }) => withRows(fields, range.firstRow, rowsIn(range)),
	InsertRowsAfter: ({ fields, range }) => withRows(fields, range.lastRow + 1, rowsIn(range)),
	InsertColumnsBefore: ({ fields, range }) => withColumns(fields, range.firstColumn, columnsIn(range)),
	InsertColumnsAfter: ({ fields, range }) => withColumns(fields, range.lastColumn + 1, columnsIn(range)),
	DeleteRows: ({ fields, range }) => withoutRows(fields, range.firstRow, range.lastRow),
	DeleteColumns: ({ fields, range }) => withoutColumns(fields, range.firstColumn, range.lastColumn),
	// Equal weights become even edges: four rows give 0.25, 0.5, 0.75 and 1. No transform comes
	// with them, so the change itself asks for no other height.
	DistributeRows: ({ fields: { table } }) => ({
		table: { ...table!, rows: edgesOf(table!.rows.map(() => 1)) },
	}),
	DistributeColumns: ({ fields: { table } }) => ({
		table: { ...table!, columns: edgesOf(table!.columns.map(() => 1)) },
	}),
};

/**
 * Both ends of a range belong to it: rows 1 to 3 are three.
 */
const rowsIn = ({ firstRow, lastRow }: CellRange) => lastRow - firstRow + 1;
const columnsIn = ({ firstColumn, lastColumn }: CellRange) => lastColumn - firstColumn + 1;

/**
 * Each widens the range in one direction or in both: from the cell in column 1 and row 2 of a
 * table with four columns, `EntireRow` makes columns 0 to 3 of row 2.
 */
const selections: Record<string, (range: CellRange, whole: CellRange) => CellRange> = {
	SelectTable: (_, whole) => whole,
	EntireRow: ({ firstRow, lastRow }, whole) => ({ ...whole, firstRow, lastRow }),
	EntireColumn: ({ firstColumn, lastColumn }, whole) => ({ ...whole, firstColumn, lastColumn }),
	EntireCell: (range) => range,
};

const anchors = { CellVertTop: 'top', CellVertCenter: 'middle', CellVertBottom: 'bottom' } as const;

type Run = (view: SlidesView, args?: unknown) => boolean;

/**
 * The names in here are also what `tableStates` disables where there is no table. `InsertTable`
 * has to stay out, as it needs none.
 */
const inTables: Record<string, Run> = {
	...Object.fromEntries(
		Object.entries(changes).map(([name, change]): [string, Run] => [
			name,
			(view) => changeTable(view, change),
		]),
	),
	...Object.fromEntries(
		Object.entries(selections).map(([name, select]): [string, Run] => [
			name,
			(view) => {
				const table = tableOf(view);
				if (!table) return false;
				const whole = wholeOf(table);
				selectCells(view, table, select(cellsOf(view) ?? whole, whole));
				return true;
			},
		]),
	),
	...Object.fromEntries(
		Object.entries(anchors).map(([name, anchor]): [string, Run] => [
			name,
			(view) => changeCells(view, { anchor }),
		]),
	),
	// `Border` counts the far edges of the lines from 0, so 0 lies behind the first column or row,
	// and the table's outer left and top edges can't be named. `Place` is measured in twips from
	// the table's start.
	MoveTableBorder: (view, args) => {
		const [border, place] = ['Border', 'Place'].map((name) => Number(argumentIn(args, name)));
		const areColumns = argumentIn(args, 'OfColumn') === true;
		const { columns = [], rows = [] } = tableOf(view)?.fields.table ?? {};
		// Numbers that aren't an index find no edge. Without a table both lists are empty, so that
		// ends here too.
		if (!(areColumns ? columns : rows)[border] || !Number.isFinite(place)) return false;
		return changeTable(view, ({ fields }) => withBorder(fields, areColumns, border, place));
	},
	MergeCells: mergeCells,
	SplitCell: (view) => {
		const table = tableOf(view);
		const split = table ? mergedIn(table, cellsOf(view)) : [];
		if (!split.length) return false;
		// `includes` compares by identity, which works because `mergedIn` gives the table's own
		// range objects, not copies. `merged` is there, as otherwise `split` would have been
		// empty.
		return changeTable(view, ({ fields: { table } }) => ({
			table: { ...table!, merged: table!.merged!.filter((one) => !split.includes(one)) },
		}));
	},
	DeleteTable: (view) => {
		const table = tableOf(view);
		if (table) view.objectPage!.remove(editObjects(view), table);
		return table !== undefined;
	},
};

export const tableCommands = [
	...Object.entries(inTables).map(([name, run]) => [`.vyx:${name}`, run] as const),
	['.vyx:InsertTable', insertTable] as const,
];

export function tableStates(view: SlidesView): Record<string, string> {
	const table = tableOf(view);
	const commands = (names: string[], stateOf: (name: string) => string) =>
		Object.fromEntries(names.map((name) => [`.vyx:${name}`, stateOf(name)]));
	if (!table) return commands(Object.keys(inTables), () => 'disabled');
	const range = cellsOf(view);
	// The first cell speaks for all that are meant, even when the others are anchored differently.
	const anchor = meantCells(view, table)[0]?.fields.text?.anchor ?? 'top';
	// Later entries replace earlier ones: all commands start as enabled, then the anchors become
	// true or false, and merging and splitting depend on the range.
	return {
		...commands(Object.keys(inTables), () => 'enabled'),
		...commands(Object.keys(anchors), (name) => String(anchors[name as keyof typeof anchors] === anchor)),
		'.vyx:MergeCells': usable(range !== undefined && withMerged(table.fields, range) !== undefined),
		'.vyx:SplitCell': usable(mergedIn(table, range).length > 0),
	};
}

function insertTable(view: SlidesView, args: unknown): boolean {
	const { objectPage: page, page: slide } = view;
	const [columns, rows] = ['Columns', 'Rows'].map((name) => Number(argumentIn(args, name) ?? 2));
	const isPossible = [columns, rows].every(
		(count) => Number.isInteger(count) && count > 0 && count <= MOST_LINES,
	);
	if (!page || !isPossible) return false;
	const height = Math.min(rows * ROW_HEIGHT, slide.height);
	// A matrix that stretches the unit square to the table's size and puts it in the middle of the
	// slide.
	const transform = [WIDTH, 0, 0, height, (slide.width - WIDTH) / 2, (slide.height - height) / 2];
	const table = page.insert(editObjects(view), {
		kind: 'table',
		transform,
		table: newTable(columns, rows),
		fill: { color: '#E8EEF7' },
		line: { color: '#FFFFFF', width: 20 },
	});
	view.objectSelection.select([table.id]);
	return true;
}

/**
 * Needs at least one row, as the columns are counted in the first.
 */
const wholeOf = ({ cells }: PageObject): CellRange => ({
	firstColumn: 0,
	firstRow: 0,
	lastColumn: cells[0].length - 1,
	lastRow: cells.length - 1,
});

/** Whoever selects cells has stopped writing. */
export function selectCells(view: SlidesView, table: PageObject, range: CellRange | undefined): void {
	view.objectSelection.select([table.id]);
	view.selectedCells = range;
}

/** Gives the first of its cells. */
export function insertRowBehind(view: SlidesView): PageObject | undefined {
	// What is returned is in the table's last row, which is a new one only if the range reached
	// down to the end.
	changeTable(view, changes.InsertRowsAfter);
	return tableOf(view)?.cells.at(-1)?.[0];
}

/** What a range touches of it, or all that there is. */
const mergedIn = ({ fields: { table } }: PageObject, range: CellRange | undefined) =>
	(table!.merged ?? []).filter((one) => !range || touches(one, range));

/** What was written in the others follows in the first one. */
function mergeCells(view: SlidesView): boolean {
	const table = tableOf(view);
	const range = cellsOf(view);
	const merged = table && range && withMerged(table.fields, range);
	// Slicing cuts off what lies outside, so a wrong range shows in the count: rows 0 to 9 of one
	// column in a table of three rows give 3 cells, not 10.
	const cells = merged ? cellsIn(table, merged.all) : [];
	// Clients may name any range.
	if (!merged || cells.length !== rowsIn(merged.all) * columnsIn(merged.all)) return false;
	const edit = editObjects(view);
	// Cells come row by row, so the first is the one at the top left, and the texts are joined in
	// reading order.
	const [first, ...others] = cells.flatMap(({ text }) => text ?? []);
	for (const text of others) {
		if (!text.paragraphs.some((paragraph) => paragraph.text)) continue;
		const written = text.read({ paragraph: 0, offset: 0 }, text.end);
		// Asked anew each time, as an earlier turn may have filled the first cell. If that was
		// empty and the others hold "a" and "b", "a" goes in without a break and "b" with one.
		const isFirstEmpty = !first.paragraphs.some((paragraph) => paragraph.text);
		const lineBreak = isFirstEmpty ? [] : first.read(first.end, first.end);
		first.insert(edit, first.end, [...lineBreak, ...written]);
		text.remove(edit, { paragraph: 0, offset: 0 }, text.end);
	}
	view.objectPage!.change(edit, table, { table: merged.table });
	// May be more than was selected, since `withMerged` takes in merged cells that the range
	// touches.
	selectCells(view, table, merged.all);
	return true;
}

/** Those that are selected or written in, or all of the table. */
const meantCells = (view: SlidesView, table: PageObject): PageObject[] =>
	cellsIn(table, cellsOf(view) ?? wholeOf(table));

/** They stay the same cells, with what is written in them. In the table's own fields they would be new ones. */
function changeCells(view: SlidesView, change: Omit<Partial<TextFields>, 'paragraphs'>): boolean {
	const table = tableOf(view);
	if (!table) return false;
	// Spreading the old text first keeps its paragraphs and insets, and the type of `change` keeps
	// paragraphs from being replaced.
	const changed = meantCells(view, table).map((cell): [PageObject, Partial<ObjectFields>] => [
		cell,
		{ text: { ...cell.fields.text!, ...change } },
	]);
	// The table is drawn anew with them, also when this is undone.
	view.objectPage!.changeAll(editObjects(view), new Map([[table, {}], ...changed]));
	return true;
}

/** A table without any cells is gone. */
function changeTable(view: SlidesView, change: Change): boolean {
	const table = tableOf(view);
	const page = view.objectPage;
	if (!table || !page) return false;
	// Read before the change, because a cell that is taken out has no place in the table
	// afterwards.
	const [range, written] = [cellsOf(view), view.writtenText];
	const { fields } = table;
	const changed = change({ fields, range: range ?? wholeOf(table) });
	const edit = editObjects(view);
	if (!changed) {
		page.remove(edit, table);
		return true;
	}
	page.change(edit, table, changed);
	// The old numbers could mean other cells now.
	view.selectedCells = undefined;
	// Whoever has written in a cell that is gone goes on in the one that has come there.
	if (written?.object.isGone) {
		// `table.cells` is read after the change. If the last of four rows was deleted, row 3
		// becomes row 2, the last that is left. `range` is set here, since a cell that was written
		// in gives one.
		const row = table.cells[Math.min(range!.firstRow, table.cells.length - 1)];
		view.write(view.page.textOf(row[Math.min(range!.firstColumn, row.length - 1)]));
	}
	return true;
}
