/*
 * Drives a spreadsheet with the lines that a client sends, and checks both the cells and the lines
 * that come back. Each test starts from the same two sheets with one view at A1 of the first.
 * Input goes through send, which picks the handler from the registered messages; answers pile up
 * in sent, where last finds the newest of a kind. Steps within a test build on each other, so the
 * cursor and the undo history carry over from one to the next.
 */
import { beforeEach, expect, test } from 'vitest';
import { SheetGeometry } from '../../src/geometry/sheet/SheetGeometry';
import { borderPresets, getBorderStyleVYXCommand } from '../../src/protocol/borders';
import {
	cellAddress,
	cellAutoFillArea,
	cellCursor,
	cellFormula,
	cellRanges,
	cellSelectionArea,
	cellViewCursor,
	sheetGeometry,
	sheetGeometryCommand,
	tableRangeCommand,
} from '../../src/protocol/cells';
import { stateChanged, vyxCommandResult } from '../../src/protocol/commands';
import { invalidateCursor } from '../../src/protocol/cursors';
import type { MessageForm } from '../../src/protocol/forms';
import {
	commandValuesRequest,
	getTextSelection,
	key,
	mouse,
	pasteHeader,
	removeTextContext,
	textInput,
	textSelectionContent,
	vyx,
} from '../../src/protocol/input';
import { VYXKey as K } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { setClientPart, setPart } from '../../src/protocol/parts';
import {
	readTableSettings,
	type TableSettings,
	tableSettingsCommand,
	writeTableSettings,
} from '../../src/protocol/tableStyles';
import { nameOf, nameOfRange, readName } from './cells/addresses';
import { readCsv, writeCsv } from './files/csv';
import { sheetMessages } from './messages';
import { SheetDocument } from './SheetDocument';
import type { SheetView } from './SheetView';
import { fillCells } from './writing/filling';

const { SHIFT, CTRL } = VYXModifier;
/**
 * Two sheets, each begun by a line with #. On the first, B4 adds up 3 and 4 and shows 7; rows and
 * columns count from 0 in the code, so B4 is column 1, row 3.
 */
const FILE = '# One\nName,Count\nTar,3\nTea,4\nAll,=SUM(B2:B3)\n# Two\nx\n';
let document: SheetDocument;
let view: SheetView;
let sent: string[];

beforeEach(() => {
	let number = 0;
	document = new SheetDocument('test', FILE, () => ++number);
	sent = [];
	view = document.join({ send: (line) => sent.push(line), sendBinary() {} }, undefined);
});

/**
 * The first word of a line names its message. Where several handlers share a word, the last one
 * registered is taken. The payload is for messages that carry bytes, such as pasted HTML.
 */
function send(line: string, payload = ''): void {
	const word = /^\S*/.exec(line)![0];
	const handler = sheetMessages.findLast((candidate) => candidate.word === word)!;
	handler.handle(view, line, new TextEncoder().encode(payload));
}

/**
 * One message for each key; modifiers are added to the code with |.
 */
const press = (...codes: number[]) => {
	for (const code of codes) send(key.write({ type: 'input', char: 0, key: code }));
};
const type = (text: string) => send(textInput.write({ id: '0', text }));
/**
 * Reads the newest line of that form. It needs at least one to have been sent, as there is nothing
 * to read otherwise.
 */
const last = <Fields>({ prefix, read }: MessageForm<Fields>) =>
	read(sent.findLast((line) => line.startsWith(prefix))!);
/**
 * What five rows of the first sheet show: the four filled ones and an empty one below, where stray
 * writing would turn up.
 */
const column = (letter: number) =>
	[0, 1, 2, 3, 4].map((row) => document.sheets[0].shownAt({ column: letter, row }));

// Each case starts after "new" was typed over Name in A1. Enter after Tab, Tab returns to the
// column where the row was begun, A, but an arrow key breaks that off, so Enter just goes down
// from C1. After F2 the arrow moves the caret: left of the w, Backspace takes the e and leaves
// "nw".
test.each([
	['Enter', [K.RETURN], 'A2', ['new', 'Tar', 'Tea', 'All', '']],
	['Tab', [K.TAB], 'B1', ['new', 'Tar', 'Tea', 'All', '']],
	['Tab, and the row with Enter', [K.TAB, K.TAB, K.RETURN], 'A2', ['new', 'Tar', 'Tea', 'All', '']],
	['Tab, and Enter after a step aside', [K.TAB, K.RIGHT, K.RETURN], 'C2', ['new', 'Tar', 'Tea', 'All', '']],
	[
		'an arrow key in the text after F2, and Enter',
		[K.F2, K.LEFT, K.BACKSPACE, K.RETURN],
		'A2',
		['nw', 'Tar', 'Tea', 'All', ''],
	],
	['an arrow key to the side', [K.RIGHT], 'B1', ['new', 'Tar', 'Tea', 'All', '']],
	[
		'a blank, typed with Shift, and Enter',
		[K.SPACE | SHIFT, K.RETURN],
		'A2',
		['new ', 'Tar', 'Tea', 'All', ''],
	],
	['Escape, which takes it back', [K.ESCAPE], 'A1', ['Name', 'Tar', 'Tea', 'All', '']],
])('what is typed into a cell ends with %s', (_, keys, address, texts) => {
	type('ne');
	type('w');
	expect(last(cellFormula)).toBe('new');
	press(...keys);
	expect(last(cellAddress)).toBe(address);
	expect(column(0)).toEqual(texts);
	// Both pieces of typing are one step, so a single Undo brings Name back.
	send(vyx.write({ command: '.vyx:Undo' }));
	expect(column(0)).toEqual(['Name', 'Tar', 'Tea', 'All', '']);
});

test('whoever undoes what they are writing in a cell goes on in the text that it had', () => {
	type('A long name');
	send(vyx.write({ command: '.vyx:Undo' }));
	expect(last(cellFormula)).toBe('Name');
	// Had the writing ended with Undo, this letter would replace the whole text and leave "s".
	type('s');
	expect(last(cellFormula)).toBe('Names');
});

test('sums follow their cells, and show as a formula only while one is written', () => {
	expect(column(1)).toEqual(['Count', '3', '4', '7', '']);
	// Down to B2, where 5 takes the place of 3, so the sum becomes 5 + 4 = 9.
	press(K.RIGHT, K.DOWN);
	type('5');
	press(K.RETURN);
	expect(column(1)[3]).toBe('9');
	press(K.RETURN);
	expect(last(cellFormula)).toBe('=SUM(B2:B3)');
	press(K.F2);
	expect(column(1)[3]).toBe('=SUM(B2:B3)');
	// Two letters go from the end of =SUM(B2:B3), and the next input makes it =SUM(B2:B2), which
	// is 5.
	send(removeTextContext.write({ id: '0', before: 2, after: 0 }));
	type('2)');
	press(K.RETURN);
	expect(column(1)[3]).toBe('5');
});

test('Alt and Enter begin another line in the cell, and the row grows with it', () => {
	const { rows } = document.sheets[0];
	const height = rows.sizeOf(0);
	press(K.RIGHT);
	type('tar');
	press(K.RETURN | VYXModifier.ALT);
	type('tea');
	// Read before Enter, while the caret is still in the second line, one line height below the
	// top of the cell.
	const [, caretTop] = last(invalidateCursor).rectangle!.split(',').map(Number);
	press(K.RETURN);
	expect([column(1)[0], rows.sizeOf(0), caretTop]).toEqual(['tar\ntea', 2 * height, height]);
	// Enter has gone to B2, so this goes back to copy B1, and the paste lands in B2, whose row has
	// to grow as well.
	press(K.UP);
	send(vyx.write({ command: '.vyx:Copy' }));
	press(K.DOWN);
	send(vyx.write({ command: '.vyx:Paste' }));
	expect(column(1).slice(0, 3)).toEqual(['tar\ntea', 'tar\ntea', '4']);
	expect(rows.sizeOf(1)).toBe(2 * height);
	// The first Undo takes the paste back, the second the typing, with the row's height and the
	// cursor.
	for (let i = 0; i < 2; i++) send(vyx.write({ command: '.vyx:Undo' }));
	expect([column(1)[0], rows.sizeOf(0), last(cellAddress)]).toEqual(['Count', height, 'B1']);
});

test('copied cells carry what they show', () => {
	view.select({ first: { column: 0, row: 2 }, last: { column: 1, row: 3 } });
	send(getTextSelection.write({ mimetype: 'text/plain' }));
	// The last cell holds a formula, but its result 7 is what is copied. Tabs part the columns and
	// line feeds the rows.
	expect(last(textSelectionContent)).toEqual({ 'text/plain': 'Tea\t4\nAll\t7' });
});

test('the client chooses cells itself, as it is told where they lie', () => {
	// Counts how often the geometry has been reported so far.
	const told = () => sent.filter((line) => line.includes('SheetGeometryData')).length;
	type('new');
	// Dragged from B4 up to A2: the address is put in order, while the cursor stays where the drag
	// began. The number 7 must come back with the answer.
	send('selectcellrange from=1,3 to=0,1 sequence=7');
	expect([last(cellAddress), last(cellCursor).cell, last(cellSelectionArea).inputSequence]).toMatchObject([
		'A2:B4',
		{ column: 1, row: 3 },
		7,
	]);
	press(K.DOWN);
	// Choosing cells has ended the writing and kept its text. No geometry was sent, as the client
	// hasn't asked for it yet.
	expect([last(cellAddress), column(0)[0], told()]).toEqual(['B5', 'new', 0]);

	// Asking once begins the reports. The key after it changes no geometry, so the count stays at
	// 1.
	send(commandValuesRequest.write({ command: sheetGeometryCommand }));
	press(K.DOWN);
	expect(told()).toBe(1);
	const report = sheetGeometry.read(sent.findLast((line) => line.includes('Geometry'))!);
	const geometry = new SheetGeometry();
	geometry.update(report);
	const cell = { x: 20, y: 40 };
	// A client that works from the report must find a far cell exactly where the server has it.
	expect([report.part, geometry.getCellsArea(cell, cell, 'printtwips')]).toEqual([
		0,
		document.sheets[0].areaOf({ column: 20, row: 40 }),
	]);
	// The other sheet has a geometry of its own, which is reported without being asked for.
	send(setClientPart.write({ part: '1' }));
	expect(told()).toBe(2);
});

test('selections grow by keys and mouse, and are cleared and filled as a whole', () => {
	press(K.DOWN, K.DOWN | SHIFT, K.RIGHT | SHIFT);
	expect(last(cellAddress)).toBe('A2:B3');
	// Columns are 1275 wide and rows 255 high here, and the area ends one short of the next cell:
	// 2 × 1275 - 1 = 2549 and 2 × 255 - 1 = 509.
	expect(last(cellSelectionArea).rectangles).toEqual([[0, 255, 2549, 509]]);
	press(K.DELETE);
	expect(column(1)).toEqual(['Count', '', '', '0', '']);
	// The table fills A2:B3, so the sum below becomes 1 + 2 = 3.
	send(pasteHeader.write({ mimetype: 'text/html' }), '<table><tr><td>a<td>1<tr><td>b<td>2</table>');
	expect([column(0), column(1)]).toEqual([
		['Name', 'a', 'b', 'All', ''],
		['Count', '1', '2', '3', ''],
	]);
	// One cell is pasted into each that is selected, and a formula follows.
	press(K.HOME | CTRL, K.RIGHT, K.DOWN, K.DOWN, K.DOWN);
	send(vyx.write({ command: '.vyx:Copy' }));
	// C4 and C5 are selected. The formula moves one column over for the first and one row further
	// for the second.
	press(K.RIGHT, K.DOWN | SHIFT);
	send(vyx.write({ command: '.vyx:Paste' }));
	expect([last(cellAddress), ...[3, 4].map((row) => document.sheets[0].textAt({ column: 2, row }))]).toEqual([
		'C4:C5',
		'=SUM(C2:C3)',
		'=SUM(C3:C4)',
	]);
	send(vyx.write({ command: '.vyx:Undo' }));
	at('buttondown', [100, 100]);
	// 1400 lies beyond the first column's 1275 and 300 beyond the first row's 255, so the drag
	// ends in B2.
	at('move', [1400, 300]);
	expect(last(cellAddress)).toBe('A1:B2');
	// Ctrl jumps to the last filled cell of the column.
	press(K.DOWN | CTRL);
	expect(last(cellAddress)).toBe('A4');
});

/**
 * A press or move of the mouse with one button, in the units of the sheet. Tests above may use it
 * too, since their bodies run after the whole module has been read.
 */
const at = (type: string, [x, y]: number[], modifier = 0) =>
	send(mouse.write({ type, x, y, count: 1, buttons: 1, modifier }));

// Each case gives the selected cells, where the handle is dragged to, the column to look at and
// its texts then. One number is repeated, two continue as 3, 4, 5, 6. Upwards a pattern runs
// backwards, so All comes right above Tea and Tea above that. The formula moved to C4 adds up
// empty cells and shows 0.
test.each([
	['a single number', [[1, 1]], [1, 4], 1, ['Count', '3', '3', '3', '3']],
	[
		'a row of numbers',
		[
			[1, 1],
			[1, 2],
		],
		[1, 4],
		1,
		['Count', '3', '4', '5', '6'],
	],
	[
		'texts, upwards',
		[
			[0, 2],
			[0, 3],
		],
		[0, 0],
		0,
		['Tea', 'All', 'Tea', 'All', ''],
	],
	['a formula', [[1, 3]], [2, 3], 2, ['', '', '', '0', '']],
])('the handle of selected cells fills others: %s', (_, [from, to = from], target, changed, texts) => {
	const before = column(changed);
	// A point well inside the cell, away from its edges and from the handle.
	const middle = ([column, row]: number[]) => [1275 * column + 600, 255 * row + 100];
	at('buttondown', middle(from));
	at('move', middle(to));
	at('buttonup', middle(to));
	// The handle sits at the lower right corner of the selection: for B2:B3 that is 2 × 1275
	// across and 3 × 255 down.
	at('buttondown', [1275 * (to[0] + 1), 255 * (to[1] + 1)]);
	at('move', middle(target));
	// The frame shows while the button is held, and must be gone once it is released.
	expect(last(cellAutoFillArea).rectangles).toHaveLength(1);
	at('buttonup', middle(target));
	expect(last(cellAutoFillArea).rectangles).toHaveLength(0);
	expect(column(changed)).toEqual(texts);
	send(vyx.write({ command: '.vyx:Undo' }));
	expect(column(changed)).toEqual(before);
});

// The rectangle holds place, size less one, and then column and row. A second view listens to the
// first, which leaves its cursor in A2, goes to the other sheet and comes back.
test('each sheet keeps its cell cursor, and other views see where it is', () => {
	const heard: string[] = [];
	document.join({ send: (line) => heard.push(line), sendBinary() {} }, undefined);
	press(K.DOWN);
	send(setClientPart.write({ part: '1' }));
	expect(last(setPart)).toEqual({ part: '1' });
	expect(last(cellCursor).cell).toMatchObject({ column: 0, row: 0 });
	expect(cellViewCursor.read(heard.findLast((line) => line.startsWith(cellViewCursor.prefix))!)).toEqual({
		viewId: 1,
		rectangle: '0, 0, 1274, 254, 0, 0',
		part: '1',
	});
	// Back on the first sheet the cursor is still in A2: 255 down, column 0, row 1.
	send(setClientPart.write({ part: '0' }));
	send(commandValuesRequest.write({ command: '.vyx:CellCursor?outputHeight=256' }));
	expect(sent.at(-1)).toContain('"0, 255, 1274, 254, 0, 1"');
});

test('a table takes the colours of its style, for everybody, until that is undone', () => {
	const { tables } = document.sheets[0];
	// The header, two rows of the table and, with index 4, the row below it, which must stay
	// without a fill.
	const fills = () => [0, 1, 2, 4].map((row) => tables.fillAt({ column: 1, row }));
	const state = () =>
		stateChanged.read(sent.findLast((line) => /^statechanged: .*DatabaseSettings/.test(line))!);
	const settings = { ...readTableSettings(undefined), ContainsHeader: true, UseRowStripes: true };
	// Changes are laid over the same settings each time and aren't kept, so a call has to name the
	// style again.
	const set = (changes: Partial<TableSettings>) => {
		const args = writeTableSettings({ ...settings, ...changes });
		send(vyx.write({ command: tableSettingsCommand, arguments: args }));
	};
	press(K.DOWN);
	set({ TableStyleName: 'TableStyleMedium2' });
	const styled = ['1565C0', 'BBDEFB', 'FFFFFF', undefined];
	expect(fills()).toEqual(styled);
	set({ TableStyleName: 'TableStyleMedium2', UseRowStripes: false });
	expect(fills()).toEqual(['1565C0', 'FFFFFF', 'FFFFFF', undefined]);
	expect(state()).toMatchObject({ enabled: true, state: { UseRowStripes: false } });
	send(vyx.write({ command: '.vyx:Undo' }));
	expect(fills()).toEqual(styled);
	// Without a style the cells lose their fills, but the table is still there and its state stays
	// enabled.
	set({ TableStyleName: 'None' });
	expect(fills()[0]).toBeUndefined();
	expect(state()).toMatchObject({ enabled: true, state: { TableStyleName: 'None' } });
	// Further down than the table's four rows, where the state must be disabled.
	press(K.DOWN, K.DOWN, K.DOWN, K.DOWN, K.DOWN);
	expect(state()).toMatchObject({ enabled: false });
});

test('the client frames the tables, and gives one another end', () => {
	const ranges = () =>
		cellRanges
			.read(sent.findLast((line) => line.startsWith(cellRanges.prefix))!)
			.tables.map(({ range }) => range);
	const settings = { ...readTableSettings(undefined), TableStyleName: 'TableStyleMedium2' };
	press(K.DOWN);
	send(vyx.write({ command: tableSettingsCommand, arguments: writeTableSettings(settings) }));
	// Styled from a single cell, the table takes in the filled cells around it, A1:B4.
	expect(ranges()).toEqual([[0, 0, 1, 3]]);
	const resize = (value: string) =>
		send(vyx.write({ command: tableRangeCommand, arguments: { Range: { type: 'string', value } } }));
	resize('0,0,1,1');
	expect(ranges()).toEqual([[0, 0, 1, 1]]);
	// An end that moves the first corner, one with too few numbers and one that is no range are
	// all refused. They leave no step either: the Undo below goes straight back to the size before
	// the resize that worked.
	for (const wrong of ['1,0,1,3', '0,0', 'x']) resize(wrong);
	expect(ranges()).toEqual([[0, 0, 1, 1]]);
	send(vyx.write({ command: '.vyx:Undo' }));
	expect(ranges()).toEqual([[0, 0, 1, 3]]);
});

test('sheets are stored as they were, whatever is in their cells', () => {
	// Texts that could be taken for part of the file: one like the heading of a sheet, quotes,
	// commas, a line feed and empty cells. A comma in a name and a sheet without rows must come
	// back too.
	const rows = [['# no name', 'a "b"', ''], [''], ['', 'a, b'], ['line\nfeed', ',', '"']];
	const sheets = [
		{ name: 'A, B', rows },
		{ name: 'Empty', rows: [] },
	];
	expect(readCsv(writeCsv(sheets))).toEqual(sheets);
	// A quote in the middle of a plain text stands for itself. Within quotes, two make one, and a
	// line feed belongs to the cell.
	const [{ rows: written }] = readCsv('Pipe,5"\nBend,"2"" or\n3"""\nTap,1\n');
	expect(written).toEqual([
		['Pipe', '5"'],
		['Bend', '2" or\n3"'],
		['Tap', '1'],
	]);
});

test('cells get the borders that are chosen and no others, and each choice is undone alone', () => {
	// What follows the first equals sign in the newest state of that name, or undefined if there
	// was none.
	const stateOf = (name: string) => {
		const state = sent.findLast((line) => line.startsWith(`statechanged: .vyx:${name}=`));
		return state?.slice(state.indexOf('=') + 1);
	};
	// Puts both states in the order of the presets, so that they can be compared directly: left,
	// right, bottom, top, horizontal, vertical.
	const borders = () => {
		const { left, right, bottom, top } = JSON.parse(stateOf('BorderOuter')!);
		const { horizontal, vertical } = JSON.parse(stateOf('BorderInner')!);
		return [left, right, bottom, top, horizontal, vertical].map(Number);
	};
	const run = (command: string, args?: object) => send(vyx.write({ command, arguments: args }));
	const select = (from: string, to: string) => send(`selectcellrange from=${from} to=${to} sequence=1`);

	select('1,1', '2,3');
	expect([borders(), stateOf('LineStyle')]).toEqual([[0, 0, 0, 0, 0, 0], 'disabled']);
	// Applied one after another to the same cells: a line left over from the preset before would
	// show in the comparison.
	for (const preset of borderPresets) {
		run(getBorderStyleVYXCommand(...preset));
		expect(borders()).toEqual(preset);
	}
	run('.vyx:FrameLineColor', { 'FrameLineColor.Color': { type: 'long', value: 0xff0000 } });
	expect(stateOf('FrameLineColor')).toBe('16711680');

	// The lines of these cells are those of their neighbours too.
	select('0,1', '0,3');
	expect([borders(), stateOf('LineStyle')]).toEqual([[0, 1, 0, 0, 0, 0], 'enabled']);
	// This takes back just the colour. The second Undo below removes the last preset, which leaves
	// the one before it.
	run('.vyx:Undo');
	expect([last(cellAddress), stateOf('FrameLineColor')]).toEqual(['B2', '0']);
	select('1,1', '2,3');
	run('.vyx:Undo');
	expect(last(cellAddress)).toBe('B2:C4');
	expect(borders()).toEqual(borderPresets.at(-2));
});

// A colour that isn't a number, a colour that is missing and a width out of range: each is
// answered as a failure, three in all, and no line is drawn.
test('a line that makes no sense changes nothing', () => {
	const run = (command: string, args?: object) => send(vyx.write({ command, arguments: args }));
	run('.vyx:SetBorderStyle?Left:bool=true&Color:long=red');
	run('.vyx:FrameLineColor');
	run('.vyx:LineStyle', { LineStyle: { value: { OuterLineWidth: { value: 9999 } } } });
	expect(view.sheet.borders.describe(view.selection).line).toBeUndefined();
	expect(sent.filter((line) => line.includes('"success":false'))).toHaveLength(3);
});

/**
 * Sends each argument as a long, whatever its value is, so tests can also pass a text where a
 * number belongs. Some tests have a run of their own in its place.
 */
const run = (command: string, args: object) => {
	const typed = Object.entries(args).map(([name, value]) => [name, { type: 'long', value }]);
	send(vyx.write({ command, arguments: Object.fromEntries(typed) }));
};

test('whole columns and rows are selected alone, up to one, or beside others, with the cursor in sight', () => {
	const areas = () => view.selections.map(({ first, last }) => nameOfRange({ first, last }));
	// The view begins halfway down the third row, so the first row wholly in sight is the fourth,
	// and the cursor goes to B4 instead of B1.
	view.tiles.visible = { left: 0, top: 2.5 * 255, right: 9000, bottom: 5100 };
	run('.vyx:SelectColumn ', { Col: 1, Modifier: 0 });
	expect([last(cellAddress), nameOf(view.cursor)]).toEqual(['B1:B1048576', 'B4']);
	run('.vyx:SelectColumn ', { Col: 3, Modifier: SHIFT });
	// Shift has stretched the column to B:D; Ctrl adds the row beside it, and what was added last
	// is listed first.
	run('.vyx:SelectRow ', { Row: 4, Modifier: CTRL });
	expect(areas()).toEqual(['A5:AMJ5', 'B1:D1048576']);
	run('.vyx:SelectRow ', { Row: 0, Modifier: 0 });
	send(vyx.write({ command: '.vyx:Delete' }));
	expect([areas(), column(1)]).toEqual([['A1:AMJ1'], ['', '3', '4', '7', '']]);
	// Columns count from 0 and AMJ is number 1023, so there is no 1024 and the selection stays.
	run('.vyx:SelectColumn ', { Col: 1024, Modifier: 0 });
	expect(areas()).toEqual(['A1:AMJ1']);

	// While a formula is being written, a chosen column goes into its text, and Shift stretches
	// that reference instead of adding another.
	type('=SUM(');
	run('.vyx:SelectColumn ', { Col: 1, Modifier: 0 });
	run('.vyx:SelectColumn ', { Col: 3, Modifier: SHIFT });
	expect(view.writing.text).toBe('=SUM(B:D');
});

test('cells that are selected with Ctrl are summed up, cut and formatted together', () => {
	const middleOf = (column: number, row: number) => [(column + 0.5) * 1275, (row + 0.5) * 255];
	// B3 first, then A2:B2 with Ctrl. The sum is 4 + 3, as the text in A2 adds nothing.
	at('buttondown', middleOf(1, 2));
	at('buttondown', middleOf(0, 1), CTRL);
	at('move', middleOf(1, 1), CTRL);
	expect(view.states).toMatchObject({ StateTableCell: 'Sum: 7' });
	run('.vyx:Italic', {});
	send(vyx.write({ command: '.vyx:Cut' }));
	expect([column(0), column(1)]).toEqual([
		['Name', '', 'Tea', 'All', ''],
		['Count', '', '', '0', ''],
	]);
	// The text goes by the order on the sheet, not by that of selecting: the row with Tar and 3
	// comes first, then the 4.
	expect(view.copied).toMatchObject({ latest: { text: 'Tar\t3\n4' } });
});

test('what is pasted in a cell right behind a copy of nothing is what the clipboard held', () => {
	const held = { 'text/plain': { type: 'string', value: ' before' } };
	// F2 puts the caret in the text without selecting letters, so the copy is empty and the paste
	// takes the clipboard's text.
	press(K.F2);
	send(getTextSelection.write({ mimetype: 'text/html' }));
	expect(last(textSelectionContent)).toEqual({ 'text/html': '' });
	send(vyx.write({ command: '.vyx:Copy' }));
	send(vyx.write({ command: '.vyx:Paste', arguments: held }));
	expect(last(cellFormula)).toBe('Name before');
	press(K.RETURN);
	// Now a cell is copied, Tar in A2. The same clipboard text comes along with the paste, but the
	// copied cell wins.
	send(vyx.write({ command: '.vyx:Copy' }));
	press(K.RETURN);
	send(vyx.write({ command: '.vyx:Paste', arguments: held }));
	expect(column(0)).toEqual(['Name before', 'Tar', 'Tar', 'All', '']);
});

test('formulas follow cells that are cut and pasted, in one step, and a second Paste copies them', () => {
	const { sheets } = document;
	const textAt = (name: string) => sheets[0].textAt(readName(name)!);
	const run = (command: string) => send(vyx.write({ command }));
	// C2 refers to a cell that moves with it and to one that stays; D1 refers to a range of which
	// just one cell moves, and to C2 itself. The other sheet refers to C2 by the name of this one.
	document.writeCells(view.history.edit('cells'), 0, [
		[{ column: 2, row: 1 }, '=B2*2+B$4'],
		[{ column: 3, row: 0 }, '=SUM(B2:B4)&$C$2'],
	]);
	document.writeCells(view.history.edit('cells'), 1, [[{ column: 1, row: 0 }, '=One.C2']]);
	view.select({ first: { column: 1, row: 1 }, last: { column: 2, row: 1 } });
	run('.vyx:Cut');
	view.moveTo({ column: 1, row: 6 });
	run('.vyx:Paste');
	// B2 has moved to B7, so the reference follows, but B$4 stays. A range that moved in part
	// keeps its ends.
	expect([textAt('B7'), textAt('C7'), textAt('D1')]).toEqual(['3', '=B7*2+B$4', '=SUM(B2:B4)&$C$7']);
	expect(sheets[1].textAt({ column: 1, row: 0 })).toBe('=One.C7');
	view.moveTo({ column: 1, row: 7 });
	// The cells were moved by the first paste, so this one copies: B7 becomes B8 one row further
	// down, and D1 still points to C7.
	run('.vyx:Paste');
	expect([textAt('C8'), textAt('D1')]).toEqual(['=B8*2+B$4', '=SUM(B2:B4)&$C$7']);
	// The second paste goes first, then the first one together with the references that followed
	// it. The cut is a step of its own, so C2 gets its formula back with the third Undo.
	run('.vyx:Undo');
	run('.vyx:Undo');
	expect([textAt('C7'), textAt('D1')]).toEqual(['', '=SUM(B2:B4)&$C$2']);
	run('.vyx:Undo');
	expect(textAt('C2')).toBe('=B2*2+B$4');
});

test('cells keep their looks when they are copied, moved, filled and sorted, and Undo takes them back', () => {
	const fills = () =>
		['B2', 'B3', 'B4', 'D2', 'D3', 'D4'].map((name) => document.sheets[0].formats.at(readName(name)!).fill);
	const run = (command: string) => send(vyx.write({ command }));
	const cell = { column: 1, row: 1 };
	const yellow = 0xffff00;
	const isYellow = [{ first: cell, last: cell }];
	// Colours B2 alone, so that the fill can be told apart wherever it goes.
	document.format({}, 0, isYellow, (format) => ({ ...format, fill: yellow }), true);
	const before = [yellow, undefined, undefined, undefined, undefined, undefined];

	view.select({ first: cell, last: { column: 1, row: 2 } });
	run('.vyx:Copy');
	view.select({ first: { column: 3, row: 1 }, last: { column: 3, row: 2 } });
	run('.vyx:Paste');
	expect(fills().slice(3)).toEqual([yellow, undefined, undefined]);
	// D2:D3 is yellow and plain; filled one cell further, the pattern begins again and D4 turns
	// yellow.
	fillCells(view, { first: { column: 3, row: 3 }, last: { column: 3, row: 3 } });
	expect(fills()[5]).toBe(yellow);
	run('.vyx:Undo');
	run('.vyx:Undo');
	expect(fills()).toEqual(before);

	view.moveTo(cell);
	run('.vyx:SortDescending');
	// The header and the sum stay in place, and 4 and 3 change places. The fill goes with the 3,
	// from B2 to B3.
	expect(column(1)).toEqual(['Count', '4', '3', '7', '']);
	expect(fills()).toEqual([undefined, yellow, undefined, undefined, undefined, undefined]);
	run('.vyx:Undo');
	expect(fills()).toEqual(before);
});

test('columns and rows take the size that they are given, and get the old one back wherever they are then', () => {
	const { columns, rows } = document.sheets[0];
	// Each entry is a size and the last index that has it: 1275:0 1440:1 means that column 0 is
	// 1275 wide and column 1 is 1440.
	const sizes = () => [columns.report, rows.report].map(({ sizes, hidden }) => `${sizes}| ${hidden}`);
	const plain = sizes();
	// The command counts columns and rows from 1. Sizes come in hundredths of a millimetre: 2540
	// is an inch, or 1440 twips, and 1270 is 720.
	run('.vyx:ColumnWidth', { ColumnWidth: 2540, Column: 2 });
	run('.vyx:RowHeight', { RowHeight: 1270, Row: 1 });
	// A width of 0 hides the column, which keeps its size of 1275 in the report.
	run('.vyx:ColumnWidth', { ColumnWidth: 0, Column: 1 });
	expect(sizes()).toEqual(['1275:0 1440:1 1275:1023 | 1:0 1023 ', '720:0 255:1048575 | 0:1048575 ']);
	run('.vyx:SetOptimalColumnWidth', { aExtraWidth: 0, Column: 2 });
	expect(columns.sizeOf(1)).toBeGreaterThan(400);
	expect(columns.sizeOf(1)).toBeLessThan(800);
	// Neither a negative size nor a text is taken, and neither leaves a step, so four Undos
	// suffice for the four changes above.
	run('.vyx:ColumnWidth', { ColumnWidth: -5, Column: 2 });
	run('.vyx:RowHeight', { RowHeight: 'high', Row: 1 });

	// A column put in front moves the others by one. The old sizes have to reach the same columns
	// at their new places, which shows once the added one is gone again.
	const added = columns.reserve(0, 1);
	columns.setGone(added, false);
	for (let i = 0; i < 4; i++) send(vyx.write({ command: '.vyx:Undo' }));
	columns.setGone(added, true);
	expect(sizes()).toEqual(plain);
});

test('a phrase is found from cell to cell, and replaced in all of them at once', () => {
	send(vyx.write({ command: '.vyx:SearchDialog' }));
	// The dialog that was opened last.
	const [dialog] = [...view.dialogs.values()].slice(-1);
	const use = (id: string, cmd: string, data = '') =>
		dialog.take({ windowId: '', id, cmd, data, type: 'combobox' });
	// Case makes no difference: from A1 the search finds the t of Count, then Tar, then Tea.
	use('searchterm', 'change', 't');
	// In a JavaScript replacement, $& would stand for the text that was found. Here it has to
	// arrive as it is written.
	use('replaceterm', 'change', '$&');
	const places = [1, 2, 3].map(() => {
		use('search', 'click');
		return nameOf(view.cursor);
	});
	expect(places).toEqual(['B1', 'A2', 'A3']);
	// Replaces in A3, where the search has stopped, and goes on to the next cell, which after the
	// end of the sheet is B1.
	use('replace', 'click');
	expect([column(0), nameOf(view.cursor)]).toEqual([['Name', 'Tar', '$&ea', 'All', ''], 'B1']);
	use('replaceall', 'click');
	expect([column(0)[1], column(1)[0]]).toEqual(['$&ar', 'Coun$&']);
	// One Undo restores both cells that were replaced together.
	send(vyx.write({ command: '.vyx:Undo' }));
	expect([column(0)[1], column(1)[0]]).toEqual(['Tar', 'Count']);
});

test('a column that there is not keeps nobody busy', () => {
	// Far beyond the last column: the command has to be refused at once, without going through
	// columns up to that number.
	const args = { Column: { type: 'long', value: 1_000_000_000 } };
	send(vyx.write({ command: '.vyx:SetOptimalColumnWidth', arguments: args }));
	expect(last(vyxCommandResult).success).toBe(false);
});
