/*
 * Drives a whole spreadsheet document to check that shapes, charts and comments keep to their
 * cells. Before a test starts, it gets a fresh two-sheet document and one joined view, `ada`, in
 * shared variables; helpers write gestures as protocol lines and hand them to the sheet's message
 * handlers. Results are read from the fields of the objects, and often again from a second
 * document built from what the first one writes. Within a test, selection, shown sheet and undo
 * history carry over from step to step, so the order of calls matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { selectCellRange } from '../../../src/protocol/cells';
import { textInput, vyx } from '../../../src/protocol/input';
import { setObjectTransform } from '../../../src/protocol/objects/changes';
import { selectObjects } from '../../../src/protocol/objects/selection';
import { commentOn, reportSheetComments } from '../../comments/sheetComments';
import type { Edit } from '../../undo/edits';
import { objectsOn } from '../../vectors/sheetObjects';
import { KeptCells } from '../cells/KeptCells';
import { sheetMessages } from '../messages';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { dataOf } from './chartData';

/**
 * Places in the tests are [column, row] from 0, so `B2` is [1, 1] and holds 10. March is a
 * formula, 10 + 20 = 30, which lets tests see a chart follow a result that nobody typed. The
 * second sheet is there for pasting and for looking away from the first.
 */
const FILE = '# Book\nMonth,Spent\nJanuary,10\nFebruary,20\nMarch,=B2+B3\n# Other\n1\n';

let document: SheetDocument;
let ada: SheetView;

/**
 * The last handler for a word wins, so one further down the list takes the place of an earlier one
 * for the same message.
 */
const send = (line: string) => {
	const word = /^\S*/.exec(line)![0];
	sheetMessages.findLast((handler) => handler.word === word)!.handle(ada, line, new Uint8Array());
};
const run = (command: string) => send(vyx.write({ command: `.vyx:${command}` }));
const go = (from: [number, number], to = from) => send(selectCellRange.write({ from, to }));
/**
 * Leaving the cell at the end matters: charts take no notice of a cell that is still being
 * written. The cursor then stands at [0, 9], so a test that needs it elsewhere has to move it
 * again.
 */
const write = (at: [number, number], text: string) => {
	go(at);
	send(textInput.write({ id: '0', text }));
	go([0, 9]);
};
const objects = (sheet = document.sheets[0]) => sheet.objects.objects.map(({ fields }) => fields);
/**
 * The last two numbers of a transform are the shift across and down, in twips.
 */
const places = () => objects().map(({ transform }) => transform!.slice(4).join());

beforeEach(() => {
	document = new SheetDocument('test', FILE, () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, undefined);
});

test('an object goes along with the cell under its corner, and is stored so', () => {
	go([3, 5]);
	run('BasicShapes.rectangle');
	const [{ id }] = document.sheets[0].objects.objects;
	// Columns are 1275 twips wide here and rows 255 high. The corner at 2600, 800 therefore lies
	// in column 2, which starts at 2550, and row 3, which starts at 765. That leaves 50 and 35
	// within the cell, the offsets that the client is sent below.
	send(setObjectTransform.write({ to: [{ id, transform: [3000, 0, 0, 1800, 2600, 800] }] }));
	expect(places()).toEqual(['2600,800']);
	// Into its columns and rows, and before them.
	go([0, 0], [0, 1]);
	run('InsertRows');
	// Two rows of 255 came in above: 800 + 510 = 1310.
	expect(places()).toEqual(['2600,1310']);
	const { drawOrder, objects: sent } = objectsOn(document.sheets[0]);
	expect(drawOrder).toEqual([id]);
	expect(sent[id]).toMatchObject({
		anchorColumn: 2,
		anchorRow: 5,
		transform: [3000, 0, 0, 1800, 50, 35],
		layer: 'front',
	});

	// What is stored is found again, and other programs get the cells alone.
	const copy = new SheetDocument('copy', document.write(), () => 1);
	expect(objects(copy.sheets[0])[0].transform).toEqual([3000, 0, 0, 1800, 2600, 1310]);
	expect(document.writePlain()).toBe(FILE.replace('Month', '\n\nMonth').replace('=B2+B3', '=B4+B5'));

	run('Undo');
	// Undone in turn are the inserted rows, the move and the insertion. The place in between, 5100
	// across, is where the new shape was put: one column to the right of the selected cell, whose
	// left edge is at 3825.
	expect(places()).toEqual(['2600,800']);
	run('Undo');
	expect(places()).toEqual(['5100,1275']);
	run('Undo');
	expect(objects()).toEqual([]);
	expect(document.write()).toBe(FILE);
});

test('an object stays where it is when the cell under its corner is merged with others', () => {
	go([3, 5]);
	run('BasicShapes.rectangle');
	go([3, 4], [4, 5]);
	run('ToggleMergeCells');
	const copy = new SheetDocument('copy', document.write(), () => 1);
	// Row 9 is below the shape, so the insertion makes no difference to its place. Its corner is
	// in the last of the merged cells, column 4 and row 5, and has to stay tied to that one, not
	// to the start of the merged area.
	go([0, 9]);
	run('InsertRows');
	expect([places()[0], objects(copy.sheets[0])[0].transform?.slice(4).join()]).toEqual([
		'5100,1275',
		'5100,1275',
	]);
});

test('a copy comes beside its original, and beside the selected cells once that is out of sight', () => {
	go([3, 5]);
	run('BasicShapes.rectangle');
	run('Copy');
	ada.tiles.visible = { left: 0, top: 0, right: 9000, bottom: 9000 };
	run('Paste');
	ada.tiles.visible = { left: 0, top: 9000, right: 9000, bottom: 18_000 };
	go([0, 40]);
	run('Paste');
	// The first copy is 400 twips further right and down than the original at 5100, 1275. For the
	// second, the view starts at 9000, so it goes to the right of the selected cell in row 40.
	expect(places().slice(1)).toEqual(['5500,1675', `1275,${40 * 255}`]);
});

test('a chart follows its cells, also formulas, wherever they are moved', () => {
	const data = (sheet = document.sheets[0]) => objects(sheet).map(({ chart }) => chart);
	go([1, 2]);
	// With one cell selected, the chart takes the filled table around the cursor, headings
	// included.
	run('InsertObjectChart');
	const labels = ['January', 'February', 'March'];
	const spent = (values: number[]) => [{ labels, series: [{ name: 'Spent', values }] }];
	expect(data()).toMatchObject(spent([10, 20, 30]));
	write([1, 1], '15');
	expect(data()).toMatchObject(spent([15, 20, 35]));
	go([0, 0]);
	run('InsertRows');
	write([0, 2], 'New Year');
	expect(data()[0]?.labels[0]).toBe('New Year');
	const copy = new SheetDocument('copy', document.write(), () => 1);
	// Ids of columns and rows mean nothing in another document, so the file has their indexes, and
	// reading turns these into ids again.
	expect(data(copy.sheets[0])).toEqual(data());

	// A copy on the same sheet goes on following them, and on another one it stays as it is.
	const [{ id }] = document.sheets[0].objects.objects;
	send(selectObjects.write({ ids: [id] }));
	run('Copy');
	run('Paste');
	ada.show(1);
	run('Paste');
	write([0, 0], '5');
	ada.show(0);
	write([1, 2], '1');
	expect(data().map((chart) => chart?.series[0].values)).toEqual([
		[1, 20, 21],
		[1, 20, 21],
	]);
	// This copy has lost its tie to cells, as they belong to another sheet. It keeps the numbers
	// it had when copied, whatever is written on either sheet afterwards.
	expect(data(document.sheets[1]).map((chart) => chart?.series[0].values)).toEqual([[15, 20, 35]]);
});

test.each([
	[0, '4, 1, 4, 1', true],
	[1, '4, 1, 4, 1', false],
])(
	'charts and comments go along with cells that are cut and pasted, to sheet %s',
	(part, cellRange, follows) => {
		go([0, 1], [1, 3]);
		run('InsertObjectChart');
		commentOn(document, { column: 1, row: 1 }, 'Ada', 'Right?');
		const values = () => objects()[0].chart!.series![0].values;
		go([0, 1], [1, 3]);
		run('Cut');
		ada.show(part);
		go([3, 1]);
		run('Paste');
		expect(reportSheetComments(document)).toMatchObject([{ tab: part, cellRange }]);
		// The cut block moved three columns to the right, so the 10 from column 1 is now in column
		// 4. On the same sheet the chart sees the 5, and the formula gives 5 + 20 = 25.
		document.writeCells({}, part, [[{ column: 4, row: 1 }, '5']]);
		expect(values()).toEqual(follows ? [5, 20, 25] : [10, 20, 30]);
		run('Undo');
		run('Undo');
		expect(values()).toEqual([10, 20, 30]);
		expect(reportSheetComments(document)).toMatchObject([{ tab: 0, cellRange: '1, 1, 1, 1' }]);
	},
);

test('a chart of more cells than are written ends with its own, and goes on as they do', () => {
	const labels = () => objects()[0].chart?.labels;
	go([0, 0], [1, 9]);
	run('InsertObjectChart');
	// This makes the written part of the sheet reach down to row 7, but in a column that isn't the
	// chart's. Its rows still end at the last one with something in its own columns.
	write([5, 7], 'elsewhere');
	expect([
		labels(),
		objects(new SheetDocument('copy', document.write(), () => 1).sheets[0])[0].chart?.labels,
	]).toEqual(Array(2).fill(['January', 'February', 'March']));
	write([0, 4], 'April');
	expect(labels()?.at(-1)).toBe('April');
});

test('a chart of columns apart has the names of the one and the numbers of the other', () => {
	write([2, 1], '7');
	go([0, 0], [0, 3]);
	ada.selectAlso({ column: 2, row: 0 });
	ada.moveTo({ column: 2, row: 3 }, true);
	run('InsertObjectChart');
	// The new column comes between the two blocks and pushes the numbers from column 2 to 3. It
	// belongs to neither block, so the chart must not pick it up. March has no number there and
	// gives null, not 0.
	go([1, 0]);
	run('InsertColumnsBefore');
	write([3, 2], '8');
	const copy = new SheetDocument('copy', document.write(), () => 1).sheets[0];
	for (const sheet of [document.sheets[0], copy]) {
		expect(objects(sheet)[0].chart).toMatchObject({
			labels: ['January', 'February', 'March'],
			series: [{ values: [7, 8, null] }],
		});
	}
});

test('days are what the numbers of a chart belong to', () => {
	const sheet = new SheetDocument('days', 'Day,Paid\n2026-05-17,12.5\n2026-05-18,7', () => 1).sheets[0];
	const range = { first: { column: 0, row: 0 }, last: { column: 1, row: 2 } };
	// A date doesn't count as a number, so the first column has none below its heading and gives
	// the labels.
	expect(dataOf(sheet, [range])).toEqual({
		labels: ['5/17/2026', '5/18/2026'],
		series: [{ name: 'Paid', values: [12.5, 7] }],
	});
});

test('a chart that nobody sees reads its cells once somebody does', () => {
	const [sheet] = document.sheets;
	go([1, 2]);
	run('InsertObjectChart');
	ada.show(1);
	const read = vi.spyOn(sheet, 'shownAt');
	for (const text of ['3', '4']) {
		document.writeCells({}, 0, [[{ column: 1, row: 1 }, text]]);
		go([0, 0]);
	}
	// Both writes concern the chart, but its labels and series are getters that read the cells
	// when asked. Asking below gives the latest state: 4, 20 and 4 + 20 = 24.
	expect(read).not.toHaveBeenCalled();
	expect(objects()[0].chart?.series[0].values).toEqual([4, 20, 24]);
});

test('moves and comments that nobody can undo any more are one change, and at least 500 others are undone', () => {
	const { comments } = document;
	const [{ objects: page }] = document.sheets;
	// Closing the history first keeps a change from joining the step before it, so that steps can
	// be counted.
	const step = (change: (edit: Edit) => void) => {
		ada.history.close();
		change(ada.history.edit('objects'));
	};
	const place = { sheet: document.sheets[0], cells: new KeptCells(document.sheets[0], ada.selection) };
	step((edit) => page.insert(edit, { kind: 'shape', transform: [900, 0, 0, 900, 0, 0] }));
	for (const text of ['Gone', 'Stays']) step((edit) => comments.add(edit, 'Ada', place, { text }));
	step((edit) => comments.change(edit, '1', { removed: true }));
	for (let i = 1; i <= 700; i++) {
		step((edit) => page.change(edit, page.objects[0], { transform: [900, 0, 0, 900, i, i] }));
		step((edit) => comments.change(edit, '2', { text: `Stays ${i}` }));
	}
	const now = () => [places()[0], ...comments.list.map(({ text }) => text)];
	expect(now()).toEqual(['700,700', 'Stays 700']);
	expect((page.objects[0] as unknown as { changes: unknown[] }).changes.length).toBeLessThan(310);
	for (let i = 0; i < 500; i++) ada.history.undoStep();
	// Moves and comment changes alternate, so 500 steps back are 250 of each: 700 - 250 = 450.
	expect(now()).toEqual(['450,450', 'Stays 450']);
	// Added with an empty edit instead of one from the history, so the 500 steps can still be
	// redone afterwards. The new comment gets id 3: the id of the removed one isn't given out
	// again.
	comments.add({}, 'Ada', place, { text: 'New' });
	expect(comments.list.map(({ id }) => id)).toEqual(['2', '3']);
	for (let i = 0; i < 500; i++) ada.history.redoStep();
	expect(now()).toEqual(['700,700', 'Stays 700', 'New']);
});

test('what is damaged in a file costs only itself', () => {
	const chart = { kind: 'chart', chart: { labels: ['a'], values: [1] }, transform: [900, 0, 0, 900, 0, 0] };
	// Numbers of the right type, but far outside the sheet, and with columns that end before they
	// start.
	const far = { rows: { first: 1e15, last: 2e15 }, columns: { first: 1e15, last: 0 } };
	const stored = [
		{ ...chart, cells: { rows: null } },
		{ ...chart, tie: { column: 'x' } },
		{ ...chart, cells: far, tie: { column: 1e15, row: 5, x: 0, y: 0 } },
		null,
	];
	const file = `# Book\n#${JSON.stringify({ objects: stored })}\n#{5\n1,2\n`;
	const damaged = new SheetDocument('damaged', file, () => 1);
	expect(objects(damaged.sheets[0]).map(({ chart }) => chart?.series[0].values)).toEqual([[1]]);
	// A line that begins like stored objects but can't be parsed stays the text of a cell, and is
	// written in quotes.
	expect(damaged.sheets[0].textAt({ column: 0, row: 0 })).toBe('#{5');
	expect(damaged.write()).toContain('"#{5"');
});

test('keys and commands are for the selected objects, and letters for the cells', () => {
	go([1, 1]);
	run('BasicShapes.rectangle');
	// A new shape is selected at once, so this deletes the shape and not the 10 under the cursor.
	run('Delete');
	expect([objects(), document.sheets[0].textAt({ column: 1, row: 1 })]).toEqual([[], '10']);
	run('Undo');
	// A label for the shape takes no cell's text.
	send(selectObjects.write({ ids: [document.sheets[0].objects.objects[0].id] }));
	send(textInput.write({ id: '0', text: '7' }));
	expect(document.sheets[0].textAt({ column: 1, row: 1 })).toBe('10');
	go([1, 1]);
	run('Delete');
	expect(objects()).toHaveLength(1);
	send(selectObjects.write({ ids: [document.sheets[0].objects.objects[0].id] }));
	for (const text of '78') send(textInput.write({ id: '0', text }));
	// The same typing with a shape selected left the cell alone while it held 10. Now that it is
	// empty and in sight, the letters go into it.
	expect(document.sheets[0].textAt({ column: 1, row: 1 })).toBe('78');
	go([1, 1]);
	run('Delete');
	// Far from the cell cursor, they are for nothing.
	send(selectObjects.write({ ids: [document.sheets[0].objects.objects[0].id] }));
	ada.tiles.visible = { left: 0, top: 9000, right: 9000, bottom: 18_000 };
	send(textInput.write({ id: '0', text: '8' }));
	expect(document.sheets[0].textAt({ column: 1, row: 1 })).toBe('');
});
