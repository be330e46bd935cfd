/*
 * Runs conditional formats from the command a client sends to the looks of the cells and the drawn
 * rows. A fresh document and view are opened before each test and kept in shared variables, which
 * the helpers read when called, so a test may open another file halfway. Most checks compare
 * looks, a short value for each cell of a column, and some compare the drawn content of a row. The
 * last test works on a hundred thousand formulas and polls, because their comparison goes on after
 * the command has returned.
 */
import { beforeEach, expect, test } from 'vitest';
import { vyx } from '../../../../src/protocol/input';
import { blocksOf } from '../../../vectors/SheetBlocks';
import { readReference } from '../../formulas/formulas';
import { sheetMessages } from '../../messages';
import { SheetDocument } from '../../SheetDocument';
import type { SheetView } from '../../SheetView';
import { RuleNumber } from './Condition';

/**
 * Column B holds a heading, the numbers 10, 20 and 30, a text and an error, in rows 1 to 6.
 */
const FILE = 'Goods,Barrels\nTar,10\nTea,20\nCoal,=B2*3\nRope,none\nSalt,=1/0\n';
let document: SheetDocument;
let view: SheetView;

const open = (file: string) => {
	document = new SheetDocument('test', file, () => 1);
	view = document.join({ send() {}, sendBinary() {} }, undefined);
};
beforeEach(() => open(FILE));

function run(command: string): void {
	// The command is written as a protocol line and handled as a message, so its arguments are
	// parsed on the way too.
	const line = vyx.write({ command: `.vyx:${command}` });
	sheetMessages.findLast(({ word }) => word === 'vyx')!.handle(view, line, new Uint8Array());
}
const select = (cells: string) => view.select(readReference(cells)!.range);
const write = (cell: string, text: string) =>
	document.writeCells(view.history.edit('cells'), 0, [[readReference(cell)!.range.first, text]]);
const looks = (cells: string, sheet = document.sheets[0]) => {
	const { first, last } = readReference(cells)!.range;
	return Array.from({ length: last.row + 1 - first.row }, (_, i) => {
		// Only the first look that a cell has is told: its fill, else the place of its sign, else
		// the end of its bar. With ?? a place of 0 still counts.
		const look = sheet.conditions.lookAt({ column: first.column, row: first.row + i });
		return look?.fill?.toString(16) ?? look?.sign?.place ?? look?.bar?.to;
	});
};
/** What clients are sent of a row. */
const drawn = (row: number) => {
	const { rows } = blocksOf(document.sheets[0]).block(0, 0, false)!;
	return JSON.stringify(rows.find((part) => part.row === row)!.content);
};

const [RED, YELLOW, GREEN] = ['e05c4f', 'f5c242', '4caf6d'];

test('a scale follows values and results, and leaves texts and errors alone', () => {
	select('B1:B9');
	run('ColorScaleFormatDialog?ColorScale:short=0');
	expect(looks('B1:B7')).toEqual([undefined, RED, YELLOW, GREEN, undefined, undefined, undefined]);
	const before = drawn(2);
	// Its formula makes another greatest value, and so another colour in a row that nobody has touched.
	write('B2', '2');
	// The values are now 2, 20 and 6. The middle colour belongs to 11, halfway between the ends,
	// so 6 lies 4/9 of the way from red to yellow, which is e98949.
	expect(looks('B2:B4')).toEqual([RED, GREEN, 'e98949']);
	expect(drawn(2)).not.toBe(before);
	run('Undo');
	expect(drawn(2)).toBe(before);

	select('A3');
	run('InsertRows');
	write('B3', '30');
	// The inserted row has taken on the condition: 10, 30, 20 and 30 are compared.
	expect(looks('B2:B5')).toEqual([RED, GREEN, YELLOW, GREEN]);
	const stored = document.write();
	const colours = looks('B1:B8');
	open(stored);
	expect(looks('B1:B8')).toEqual(colours);
	expect(document.write()).toBe(stored);
	expect(looks('B1:B8', document.sheets[0].copy('Copy', 'copy'))).toEqual(colours);
});

test('merged cells have their bar and their sign across all of them', () => {
	select('B2:B6');
	run('DataBarFormatDialog?DataBar:short=0');
	run('IconSetFormatDialog?IconSet:short=0');
	select('B4:C5');
	write('B5', '');
	run('ToggleMergeCells');
	// Each row is drawn by itself, from the column of the first cell to within that of the last.
	for (const row of [3, 4]) {
		const { layers } = JSON.parse(drawn(row));
		const [bar, sign] = [layers.background, layers.extras].map(([{ clip, children }]) => [clip, children[0]]);
		expect([bar[0], bar[1].path]).toEqual([
			expect.stringContaining(` ${row}:0L2:`),
			expect.stringContaining('L2:'),
		]);
		// Both rows give the sign the same place, at the bottom of the merged cell and so in its
		// lower row, with index 4.
		expect(sign[1].path).toMatch(/^M1:\d+ 4:/);
	}
});

test('copied cells are compared with the others, and one undo takes a format back', () => {
	select('B2:B3');
	run('IconSetFormatDialog?IconSet:short=0');
	run('Copy');
	select('D2');
	run('Paste');
	write('D2', '100');
	// All four cells are compared together. Against 100, the 20 is only a ninth of the way up from
	// 10 and gets the last sign; within B2:B3 alone it would be the greatest.
	expect([looks('B2:B3'), looks('D2:D3')]).toEqual([
		[2, 2],
		[0, 2],
	]);
	select('B4:B4');
	run('DataBarFormatDialog?DataBar:short=3');
	expect(looks('B4:B4')).toEqual([1]);
	run('Undo');
	expect(looks('B4:B4')).toEqual([undefined]);
});

const { greater, less, equal, between, duplicate, containing, top, bottomPercent, aboveAverage } = RuleNumber;
// The numbers are 10, 20 and 30. Greater is strict, between includes its ends and takes them in
// either order, and equal ignores case. 70 percent of three numbers is 2.1, which marks two cells,
// and only 30 is above the average of 20.
test.each([
	[greater, ['10'], 'B3:B4'],
	[less, ['20'], 'B2'],
	[equal, ['NONE'], 'B5'],
	[between, ['30', '15'], 'B3:B4'],
	[duplicate, [], ''],
	[containing, ['on'], 'B5'],
	[top, ['1'], 'B4'],
	[bottomPercent, ['70'], 'B2:B3'],
	[aboveAverage, [], 'B4'],
])('rule %i with %j holds where it should', (rule, values, where) => {
	select('B1:B6');
	run(`ConditionalFormatEasy?FormatRule:short=${rule}`);
	const use = (id: string, cmd: string, data = '') => {
		const type = id === 'ok' ? 'responsebutton' : 'edit';
		// The window opened last is the last value of the map, so the same helper serves both the
		// rule's window and the manager.
		[...view.dialogs.values()].at(-1)!.take({ windowId: '', id, cmd, data, type });
	};
	for (const [at, value] of values.entries()) use(`field-${at + 1}`, 'change', value);
	use('ok', 'click');
	// Row 9 lies beyond the six rows compared, so an empty place expects no colour at all.
	const { first, last } = where ? readReference(where)!.range : { first: { row: 9 }, last: { row: 9 } };
	expect(looks('B1:B6')).toEqual(
		[0, 1, 2, 3, 4, 5].map((row) => (row >= first.row && row <= last.row ? RED : undefined)),
	);
	const [{ condition }] = document.sheets[0].conditions.all;
	run('ConditionalFormatManagerDialog');
	use('conditions', 'select', String(condition.id));
	use('delete', 'click');
	expect(document.sheets[0].conditions.all).toEqual([]);
	run('Undo');
	expect(document.sheets[0].conditions.all).toHaveLength(1);
});

test('a hundred thousand results are compared while others are served, and a number that changes one costs little', async () => {
	open(
		Array.from({ length: 100_000 }, (_, row) => `${row},=A${row + 1}*C1`.replace('C1', '$C$1')).join('\n'),
	);
	write('C1', '1');
	select('B1:B100000');
	const time = (work: () => void) => {
		const start = performance.now();
		work();
		return performance.now() - start;
	};
	// At once they take seconds.
	expect(time(() => run('ColorScaleFormatDialog?ColorScale:short=6'))).toBeLessThan(2000);
	const before = drawn(50);
	await expect.poll(() => looks('B100000:B100000')).toEqual([RED]);
	// 50000 is halfway between 0 and 99999, and efada7 is halfway between white and the red.
	await expect.poll(() => looks('B50001:B50001')).toEqual(['efada7']);
	await expect.poll(() => drawn(50)).not.toBe(before);
	expect(time(() => write('A5', '7'))).toBeLessThan(2000);
	write('A5', '-100000');
	// Not polled: the new least value has to show at once. Between -100000 and 99999, the 0 in B1
	// is now in the middle.
	expect(looks('B1:B1')).toEqual(['efada7']);
});
