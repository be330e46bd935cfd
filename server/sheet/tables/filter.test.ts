import { beforeEach, expect, test } from 'vitest';
import { key, mouse } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { QFButtons, VYXModifier } from '../../../src/protocol/modifiers';
import { FilterWindow } from '../../dialogs/FilterWindow';
import { Mark } from '../../text/TextModel';
import { blocksOf } from '../../vectors/SheetBlocks';
import { nameOf, nameOfRange } from '../cells/addresses';
import { readReference } from '../formulas/formulas';
import { dataOf } from '../objects/chartData';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { run, send } from '../sentMessages';
import { fillCells } from '../writing/filling';

const BOOK = [
	...['# Book', 'Day,For,Euro', '1,Food,10', '2,Rent,500', '3,Food,20', '4,Fun,7', '5,Food,30'],
	'All,,=SUM(C2:C6)',
];
let document: SheetDocument;
let ada: SheetView;
let ben: SheetView;

beforeEach(() => open(BOOK.join('\n')));

function open(file: string): void {
	document = new SheetDocument('test', `${file}\n`, () => 1);
	[ada, ben] = [0, 0].map(() => document.join({ send() {}, sendBinary() {} }, undefined));
}

const go = (view: SheetView, name: string) => view.select(readReference(name)!.range);
const press = (view: SheetView, code: number) => send(view, key.write({ type: 'input', char: 0, key: code }));
const rows = () =>
	document
		.write()
		.trimEnd()
		.split('\n')
		.filter((line) => !line.startsWith('#'));
/** Numbers of the rows that don't show. */
const gone = () => {
	const axis = document.sheets[0].placesAt(15).getRowsGeometry();
	return [1, 2, 3, 4, 5, 6, 7, 8, 9].filter((row) => !axis.getElementData(row - 1)!.size);
};

/** Presses the arrow of a heading. */
function openAt(view: SheetView, name: string): FilterWindow | undefined {
	const at = readReference(name)!.range.first;
	const [left, top, width, height] = view.sheet.areaBetween({ first: at, last: at });
	const place = {
		x: left + width - 60,
		y: top + height - 60,
		count: 1,
		buttons: QFButtons.left,
		modifier: 0,
	};
	for (const type of ['buttondown', 'buttonup']) send(view, mouse.write({ type, ...place }));
	return [...view.dialogs.values()].find((window) => window instanceof FilterWindow);
}

/** Changes the boxes of these rows of the list, and confirms. */
function choose(view: SheetView, name: string, ...changed: [row: number, value: boolean][]): void {
	const window = openAt(view, name)!;
	const event = { windowId: String(window.id), type: 'treeview' };
	for (const [row, value] of changed) {
		window.take({ ...event, id: 'check_list_box', cmd: 'change', data: JSON.stringify({ row, value }) });
	}
	window.take({ ...event, type: 'responsebutton', id: 'ok', cmd: 'click', data: '1' });
}

test('rows whose value is not ticked go, and each step comes back with one undo', () => {
	expect(openAt(ada, 'B1')).toBeUndefined();
	run(ada, 'DataFilterAutoFilter');
	// Food, Fun, Rent
	choose(ada, 'B1', [1, false], [2, false]);
	expect(gone()).toEqual([3, 5]);
	choose(ben, 'A1', [0, false]);
	expect(gone()).toEqual([2, 3, 5]);
	run(ada, 'Undo');
	expect(gone()).toEqual([2]);
	run(ada, 'Redo');
	run(ben, 'DataFilterRemoveFilter');
	expect(gone()).toEqual([]);
	run(ben, 'Undo');
	expect(gone()).toEqual([2, 3, 5]);
	run(ben, 'DataFilterAutoFilter');
	expect([gone(), openAt(ada, 'B1')]).toEqual([[], undefined]);
	run(ben, 'Undo');
	const stored = document.write();
	open(stored.trimEnd());
	expect([gone(), document.write()]).toEqual([[2, 3, 5], stored]);
	choose(ada, 'B1', [1, true]);
	expect(gone()).toEqual([2, 3]);
});

test('a merged title stands above the filter, and each column of a merged heading has its arrow', () => {
	open(['# Book', 'All of it,,', ...BOOK.slice(1)].join('\n'));
	go(ada, 'A1:C1');
	run(ada, 'ToggleMergeCells');
	go(ada, 'B4');
	run(ada, 'DataFilterAutoFilter');
	expect(nameOfRange(ada.sheet.filter.headings!)).toBe('A2:C2');
	run(ada, 'InsertObjectChart');
	expect(ada.sheet.objects.objects[0].fields.chart?.series.at(-1)?.name).toBe('Euro');
	run(ada, 'Undo');
	go(ada, 'C2');
	press(ada, VYXKey.DELETE);
	go(ada, 'B2:C2');
	run(ada, 'ToggleMergeCells');
	const { marks } = blocksOf(ada.sheet)
		.block(0, 0, false)!
		.rows.find(({ row }) => row === 1)!.content.layers!;
	expect(marks?.filter(({ type }) => type === 'filledRectangle')).toHaveLength(3);
	choose(ada, 'C2', [0, false]);
	expect(gone()).toEqual([6]);
});

test('the keyboard reaches the filter on the lower row of merged headings', () => {
	open(['# Book', ',May,', ...BOOK.slice(1)].join('\n'));
	go(ada, 'A2:C7');
	run(ada, 'DataFilterAutoFilter');
	go(ada, 'A1:A2');
	run(ada, 'ToggleMergeCells');
	press(ada, VYXKey.DOWN | VYXModifier.ALT);
	expect([...ada.dialogs.values()].some((window) => window instanceof FilterWindow)).toBe(true);
});

test('a row hidden by hand stays so, and rows and columns come and go within', () => {
	go(ada, 'A6');
	run(ada, 'HideRow');
	go(ada, 'A1');
	run(ada, 'DataFilterAutoFilter');
	choose(ada, 'B1', [0, false]);
	expect(gone()).toEqual([2, 4, 6]);
	go(ben, 'A3');
	run(ben, 'InsertRows');
	expect(gone()).toEqual([2, 5, 7]);
	go(ben, 'B1');
	run(ben, 'DeleteColumns');
	expect(gone()).toEqual([7]);
	run(ben, 'Undo', 'Undo');
	expect(gone()).toEqual([2, 4, 6]);
	run(ada, 'DataFilterRemoveFilter');
	expect(gone()).toEqual([6]);
});

const FOOD_IS_OUT = BOOK.slice(1);
test.each<[string, string, (view: SheetView) => void, Record<number, string>]>([
	['Delete', 'C2:C6', (view) => press(view, VYXKey.DELETE), { 2: '2,Rent,', 4: '4,Fun,' }],
	['sorting', 'C2', (view) => run(view, 'SortAscending'), { 2: '4,Fun,7', 4: '2,Rent,500' }],
	['the removal of rows', 'A3:C5', (view) => run(view, 'DeleteRows'), { 2: '-', 4: '-' }],
	['filling', 'C3', (view) => fillCells(view, readReference('C4:C5')!.range), { 4: '4,Fun,500' }],
	[
		'copying',
		'A3:C5',
		(view) => {
			run(view, 'Copy');
			go(view, 'A9');
			run(view, 'Paste');
		},
		{ 7: '', 8: '2,Rent,500', 9: '4,Fun,7' },
	],
	[
		'pasting',
		'A1:C1',
		(view) => {
			run(view, 'Copy');
			go(view, 'A3:C5');
			run(view, 'Paste');
		},
		{ 2: 'Day,For,Euro', 4: 'Day,For,Euro' },
	],
])('%s leaves rows alone that are filtered out', (_, cells, change, changed) => {
	run(ada, 'DataFilterAutoFilter');
	choose(ada, 'B1', [0, false]);
	go(ada, cells);
	change(ada);
	const expected = [...FOOD_IS_OUT];
	for (const [row, text] of Object.entries(changed)) expected[Number(row)] = text;
	const after = rows().map((row) => row.replace(/=SUM.*/, '=SUM(C2:C6)'));
	expect(after).toEqual(expected.filter((row) => row !== '-'));
});

test('keys and looks pass what is filtered out, and charts and sums leave it out', () => {
	run(ada, 'DataFilterAutoFilter');
	choose(ada, 'B1', [0, false]);
	go(ada, 'C1');
	const walked = [VYXKey.DOWN, VYXKey.DOWN, VYXKey.DOWN].map((code) => {
		press(ada, code);
		return nameOf(ada.cursor);
	});
	expect(walked).toEqual(['C3', 'C5', 'C7']);
	const { range } = readReference('B1:C6')!;
	go(ada, 'C2:C6');
	run(ada, 'Italic');
	const isItalic = (row: number) => (ada.sheet.formats.at({ column: 2, row }).marks & Mark.italic) !== 0;
	expect([1, 2, 3, 4, 5, 6].filter(isItalic)).toEqual([2, 4]);
	expect(dataOf(ada.sheet, [range]).series[0].values).toEqual([500, 7]);
	go(ada, 'C2:C6');
	expect(ada.states).toMatchObject({ RowColSelCount: 'Selected: 2 × 1', StateTableCell: 'Sum: 507' });
});

test('subtotals follow the rows that are in sight', () => {
	open([...BOOK, '# Sums', '"=SUBTOTAL(9,Book.C2:C7)","=SUBTOTAL(109,Book.C2:C7)"'].join('\n'));
	document.writeCells({}, 0, [[readReference('C7')!.range.first, '=SUBTOTAL(9,C2:C6)']]);
	const totals = () =>
		['A1', 'B1'].map((name) => document.sheets[1].shownAt(readReference(name)!.range.first));
	expect(totals()).toEqual(['567', '567']);
	run(ada, 'DataFilterAutoFilter');
	choose(ada, 'B1', [0, false]);
	expect(totals()).toEqual(['507', '507']);
	go(ada, 'A5');
	run(ada, 'HideRow');
	expect(totals()).toEqual(['507', '500']);
	run(ada, 'Undo');
	run(ada, 'Undo');
	expect(totals()).toEqual(['567', '567']);
});

test.each(['5', 'null', '{"cells":[0,0,1,4],"columns":5}', '{"cells":[0,0,1e9,4],"columns":[]}'])(
	'a damaged filter costs only itself: %s',
	(filter) => {
		open(BOOK.toSpliced(1, 0, `#{"filter":${filter}}`).join('\n'));
		expect([rows(), gone()]).toEqual([BOOK.slice(1), []]);
	},
);
