/*
 * Drives a real server over a client connection and checks tables by what comes back: reports of
 * selections and borders, and the drawn page. Each test starts with a fresh server and client and
 * a presentation loaded from the samples, whose selected part is kept for later page requests.
 * Commands wait for their result, while keys, text and presses are only sent; a later request for
 * the page then shows what they did. Expected numbers follow from a new table being 12000 wide,
 * with its left edge at 1920 and its top at 3815.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { cellSelectionArea } from '../../../src/protocol/cells';
import { commandValues, vyxCommandResult } from '../../../src/protocol/commands';
import { textSelection } from '../../../src/protocol/cursors';
import { key, mouse, textInput, vyx } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { selectCells, tableSelected } from '../../../src/protocol/objects/tables';
import { load, status } from '../../../src/protocol/session';
import {
	type VectorEntry,
	type VectorPrimitives,
	vectorPrimitivesRequest,
} from '../../../src/protocol/vectors/pages';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';

let server: TestServer;
let client: TestClient;
let part: string;

beforeEach(async () => {
	server = await TestServer.start();
	client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/deck.slides' }));
	// Page requests name this part, so they can only be made once the first status has come.
	part = String((await client.next(status)).selectedpart);
});

afterEach(() => server.end());

/**
 * Sends each value as a `long`, so a command with other types of arguments can't go through here.
 * Results are matched by command name, and a result without `success` counts as false.
 */
async function run(name: string, values: Record<string, number> = {}): Promise<boolean> {
	const entries = Object.entries(values).map(([key, value]) => [key, { type: 'long', value }]);
	client.send(vyx.write({ command: `.vyx:${name}`, arguments: Object.fromEntries(entries) }));
	const { success } = await client.next(
		vyxCommandResult,
		({ commandName }) => commandName === `.vyx:${name}`,
	);
	return success === true;
}

/**
 * Gives the table's entry with the texts drawn in it. Texts are collected from the entry and its
 * direct children and sorted, so tests compare what is written and not where. Empty texts are left
 * out, as the pattern wants at least one character.
 */
async function table(): Promise<VectorEntry & { texts: string[] }> {
	client.send(vectorPrimitivesRequest({ partId: part, mode: 0 }));
	// Other answers come as command values too, so those of another type are passed over.
	const isPage = ({ commandValues: page }: { commandValues: unknown }) =>
		(page as VectorPrimitives).type === 'vectorprimitives';
	const { objects } = (await client.next(commandValues, isPage)).commandValues as VectorPrimitives;
	const found = objects.find(({ objectKind }) => objectKind === 35)!;
	const drawn = objects.filter((entry) => entry === found || entry.parent === found.id);
	const texts = JSON.stringify(drawn).matchAll(/"text":"([^"]+)"/g);
	return { ...found, texts: Array.from(texts, ([, text]) => text).sort() };
}

const press = (code: number) => client.input(key, { type: 'input', char: 0, key: code });
const write = (text: string) => client.input(textInput, { id: '0', text });

/**
 * A press is only whole with its release, so both are sent for the same place; `count` is 2 for a
 * double press.
 */
const pressAt = (x: number, y: number, count = 1) => {
	for (const type of ['buttondown', 'buttonup'] as const) {
		client.input(mouse, { type, x, y, count, buttons: 1, modifier: 0 });
	}
};

test('people write in the cells of a table, go on with Tab, and undo what they did', async () => {
	expect(await run('InsertTable', { Columns: 2, Rows: 2 })).toBe(true);
	// The 12000 are shared by two columns, so the border between them is at 1920 + 6000 = 7920.
	// Two rows of 640 put theirs at 3815 + 640 = 4455, and the bottom at 5095.
	expect(await client.next(tableSelected)).toEqual({
		rectangle: { x: '1920', y: '3815' },
		columns: { tableOffset: 0, left: 1920, right: 13920, entries: [{ position: 7920 }] },
		rows: { tableOffset: 0, left: 3815, right: 5095, entries: [{ position: 4455 }] },
	});
	// A new table takes text at once, in its first cell, without a press.
	write('Rope');
	press(VYXKey.TAB);
	write('Tar');
	// This is right of 7920 and below 4455, so it leads into the last cell. The Tab after "Oil"
	// therefore finds no next cell and adds a row, which makes the height 3 × 640 = 1920.
	pressAt(8000, 4800);
	write('Oil');
	press(VYXKey.TAB);
	write('Salt');
	expect((await table()).texts).toEqual(['Oil', 'Rope', 'Salt', 'Tar']);
	// In a new row.
	expect((await table()).transform).toEqual([12000, 0, 0, 1920, 1920, 3815]);
	// Typing goes on behind "Salt". The text breaks into more lines, and the row must grow beyond
	// the 1920 that the table had.
	write(' and more of it than there is room for in one line of this cell');
	// The fourth number of the transform is the height, as the table is not turned.
	const [, , , height] = (await table()).transform!;
	expect(height).toBeGreaterThan(2000);
	press(VYXKey.ESCAPE);
	await run('Undo');
	await run('Undo');
	// Two steps back take away both what was typed in the new row and the row itself, so the
	// height is 1280 again.
	expect(await table()).toMatchObject({
		transform: [12000, 0, 0, 1280, 1920, 3815],
		texts: ['Oil', 'Rope', 'Tar'],
	});
});

test('selected cells are told, emptied and deleted, and a table goes with its last row', async () => {
	await run('InsertTable', { Columns: 3, Rows: 2 });
	const { id } = await table();
	write('A');
	press(VYXKey.TAB);
	write('B');
	// Columns and rows count from 0, and the last ones belong to the selection.
	const select = (firstcolumn: number, firstrow: number, lastcolumn: number, lastrow: number) =>
		client.input(selectCells, { id, firstcolumn, firstrow, lastcolumn, lastrow });
	select(1, 0, 1, 1);
	// The middle one of three columns, each 4000 wide: it begins at 1920 + 4000 = 5920 and is as
	// high as both rows.
	const rectangles = [[5920, 3815, 4000, 1280]];
	expect(await client.next(textSelection, (report) => report.rectangles.length > 0)).toEqual({ rectangles });
	expect(await client.next(cellSelectionArea)).toEqual({ rectangles });
	await run('InsertColumnsBefore');
	// The new column is as wide as the others, 12000 + 4000 = 16000. It stands before the one with
	// "B", which is column 2 from now on.
	expect(await table()).toMatchObject({ transform: [16000, 0, 0, 1280, 1920, 3815], texts: ['A', 'B'] });
	select(2, 0, 3, 1);
	press(VYXKey.DELETE);
	expect((await table()).texts).toEqual(['A']);
	await run('Undo');
	// The undo has brought "B" back, so deleting the column of "A" must leave just that.
	select(0, 0, 0, 1);
	await run('DeleteColumns');
	expect((await table()).texts).toEqual(['B']);
	// Four times -1 stands for no cells, and the answer is a report without rectangles.
	select(-1, -1, -1, -1);
	expect(await client.next(cellSelectionArea)).toEqual({ rectangles: [] });
	await run('DeleteTable');
	expect(await client.next(tableSelected)).toEqual({});
	await run('Undo');
	expect((await table()).texts).toEqual(['B']);
});

test('texts stand at the top, in the middle or at the bottom of their cells, and stay what they are', async () => {
	await run('InsertTable', { Columns: 2, Rows: 1 });
	write('A');
	press(VYXKey.TAB);
	// The long text makes the row higher than "A" needs, which gives "A" room to move in. Without
	// it the three alignments would look the same.
	write('B and more of it than there is room for in one line of this cell, or in two of them');
	press(VYXKey.ESCAPE);
	const { id, texts } = await table();
	const topOfA = async () => {
		const page = JSON.stringify(await table());
		// Skips five numbers of the matrix that follows "A" and takes the sixth, its vertical
		// place. Where nothing matches this is NaN, and the comparison with `top + 300` fails.
		return Number(/"text":"A"[^}]*?"matrix":\[(?:[^,]+,){5}([^\]]+)\]/.exec(page)?.[1]);
	};
	const top = await topOfA();
	client.input(selectCells, { id, firstcolumn: 0, firstrow: 0, lastcolumn: 0, lastrow: 0 });
	await run('CellVertBottom');
	const bottom = await topOfA();
	expect(bottom).toBeGreaterThan(top + 300);
	await run('CellVertCenter');
	expect(await topOfA()).toBeCloseTo((top + bottom) / 2);
	expect((await table()).texts).toEqual(texts);
	// One step for each of the two alignments, back to exactly the first place.
	await run('Undo');
	await run('Undo');
	expect(await topOfA()).toBe(top);
});

test('an inner border leaves the table as wide as it is, the last one makes it wider, and none passes another', async () => {
	await run('InsertTable', { Columns: 3, Rows: 1 });
	// Gives the edges after the move, measured from the table's left edge, with the right edge of
	// the table as the last. It sends the command itself because `OfColumn` is a boolean.
	const move = async (Border: number, Place: number) => {
		const long = (value: number) => ({ type: 'long', value });
		const values = { OfColumn: { type: 'boolean', value: true }, Border: long(Border), Place: long(Place) };
		client.send(vyx.write({ command: '.vyx:MoveTableBorder', arguments: values }));
		const { columns } = await client.next(tableSelected, (report) => report.columns !== undefined);
		return [...columns!.entries.map(({ position }) => position), columns!.right].map(
			(x) => x - columns!.left,
		);
	};
	// Takes the report of the insertion, which `move` would otherwise read as the answer to its
	// first command.
	await client.next(tableSelected);
	// The borders were at 4000, 8000 and 12000. Only the first one moves, so the second column
	// gains what the first one loses.
	expect(await move(0, 1000)).toEqual([1000, 8000, 12000]);
	expect(await move(2, 14000)).toEqual([1000, 8000, 14000]);
	// Place 0 lies beyond the border at 1000, so this one stops 200 after it.
	expect(await move(1, 0)).toEqual([1000, 1200, 14000]);
});

test('cells are merged with what is written in them, and taken apart again', async () => {
	await run('InsertTable', { Columns: 2, Rows: 3 });
	const { id } = await table();
	// Goes row by row: A and B, C and D, then E in the last row. The Tab after E only leads to the
	// sixth cell and adds no row.
	for (const text of ['A', 'B', 'C', 'D', 'E']) {
		write(text);
		press(VYXKey.TAB);
	}
	const select = (firstcolumn: number, firstrow: number, lastcolumn: number, lastrow: number) =>
		client.input(selectCells, { id, firstcolumn, firstrow, lastcolumn, lastrow });
	/** Where it stands: the left edge of its line, and its baseline. */
	const placeOf = async (text: string) => {
		const page = JSON.stringify(await table());
		const matrix = new RegExp(`"text":"${text}"[^}]*?"matrix":\\[([^\\]]+)\\]`).exec(page)?.[1].split(',');
		return matrix?.slice(4).map(Number);
	};
	const placesOf = async () => {
		const places = [];
		for (const text of ['A', 'B', 'C', 'D', 'E']) places.push(await placeOf(text));
		return places;
	};
	const before = await placesOf();
	select(0, 0, 1, 1);
	expect(await run('MergeCells')).toBe(true);
	expect((await table()).texts).toEqual(['A', 'B', 'C', 'D', 'E']);
	// All four texts now begin at the same left edge, though B and D were in the second column
	// before.
	const lefts = (await placesOf()).slice(0, 4).map((place) => place?.[0]);
	expect(new Set(lefts).size).toBe(1);

	// A press anywhere in it leads into the same text, and Tab to the next one.
	pressAt(11_000, 4700, 2);
	press(VYXKey.END);
	write('!');
	expect((await table()).texts.join()).toMatch(/[A-D]!/);
	// Two more steps after the typed "!", so the three undos lead back to the merged cell as it
	// was.
	await run('InsertRowsBefore');
	await run('DeleteRows');
	await run('Undo');
	await run('Undo');
	await run('Undo');
	// The cell of E was never merged, so there is nothing to split.
	select(0, 2, 0, 2);
	expect(await run('SplitCell')).toBe(false);
	// Column 1, row 1 is covered by the merged cell, which begins at column 0, row 0. Naming a
	// covered cell is enough to split the whole.
	select(1, 1, 1, 1);
	expect(await run('SplitCell')).toBe(true);
	// The first undo takes back the split and the second the merge; the refused split has left no
	// step.
	await run('Undo');
	await run('Undo');
	expect(await placesOf()).toEqual(before);
});
