/*
 * Checks how places and areas map to cells and lines of a table, how deleting lines locally shifts
 * the rest, and which reported states count as outdated. The first two tests share one table of
 * three columns and two rows. The second works on the shared `selectedTable` and empties it at its
 * end.
 */
import { expect, test } from 'vitest';
import { StatesOnTheWay } from './StatesOnTheWay';
import { selectedTable } from './selectedTable';
import { near, TableLayout } from './TableLayout';

/**
 * The last border is popped as `right` before the entries are mapped, so `entries` holds just the
 * inner ones.
 */
const lines = (left: number, ...borders: number[]) => ({
	tableOffset: 0,
	left,
	right: borders.pop()!,
	entries: borders.map((position) => ({ position })),
});
const table = { columns: lines(1000, 3000, 5000, 7000), rows: lines(1000, 2000, 3000) };

test('cells are found by places, and whole lines by the area that they cover', () => {
	// The offset moves the column borders to 3100, 5100 and 7100; a place exactly on a border
	// still belongs to the column before it.
	const layout = new TableLayout(table, [100, 0]);
	expect(layout.cellAt(3100, 1500)).toEqual({ column: 0, row: 0 });
	expect(layout.cellAt(3101, 2500)).toEqual({ column: 1, row: 1 });
	expect(layout.cellAt(1099, 1500)).toBeUndefined();
	const area = layout.areaOf(layout.rangeOf(true, [1, 2]));
	expect(area).toEqual([3100, 1000, 4000, 2000]);
	// Edges that are off by up to 15 still count as covering columns 1 and 2.
	expect(layout.linesCovered(true, [3110, 1015, 3985, 1990])).toEqual([1, 2]);
	expect(layout.linesCovered(false, area)).toBeUndefined();
});

test('the lines behind deleted ones move up', () => {
	selectedTable.take(table);
	selectedTable.deleteLinesLocally(true, 0, 1);
	// Columns 0 and 1 are 4000 wide together, so the border at 7000 moves to 3000.
	expect(selectedTable.tableData()?.columns).toEqual(lines(1000, 3000));
	selectedTable.deleteLinesLocally(false, 1, 1);
	expect(selectedTable.tableData()?.rows).toEqual(lines(1000, 2000));
	selectedTable.take({});
	expect(selectedTable.hasTableSelection()).toBe(false);
});

test('reports of older selections are passed over, and those of others hold', () => {
	const states = new StatesOnTheWay<number[] | undefined>(near);
	const [first, second, elsewhere] = [
		[0, 0, 100, 100],
		[0, 0, 200, 100],
		[5, 500, 5, 5],
	];
	states.note(first);
	states.note(second);
	expect(states.outdated([10, 0, 95, 100])).toBe(true);
	expect(states.outdated(second)).toBe(false);
	states.note(first);
	states.noteWhileWaiting(undefined);
	expect([states.outdated(first), states.outdated(undefined)]).toEqual([true, false]);
	states.note(first);
	states.note(second);
	// The first check matters for the second: a state that was never noted makes the earlier notes
	// void.
	expect([states.outdated(elsewhere), states.outdated(first)]).toEqual([false, false]);
});
