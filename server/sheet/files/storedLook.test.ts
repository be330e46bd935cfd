/*
 * Checks that what people do to the look of a sheet is stored beside its cells, read back
 * unchanged, copied and undone. Each test begins with a new document and one view joined to it.
 * Commands go through the handler for the word vyx, with the wanted cells selected first, and are
 * judged by the written file or by the sizes of the pages.
 */
import { beforeEach, expect, test } from 'vitest';
import { vyx } from '../../../src/protocol/input';
import { sheetPages } from '../../files/formats';
import { readReference } from '../formulas/formulas';
import { sheetMessages } from '../messages';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';

/**
 * It has the very form that a write gives, final line feed included, so that it can be compared as
 * a whole.
 */
const FILE = '# One\nGoods,Barrels that came\nTar,1200\nTea,3\n# Two\n';
let document: SheetDocument;
let view: SheetView;

const open = (file: string) => new SheetDocument('test', file, () => 1);

beforeEach(() => {
	document = open(FILE);
	view = document.join({ send() {}, sendBinary() {} }, undefined);
});

function run(command: string, args?: Record<string, unknown>): void {
	// Every value is marked as long, also texts such as 'true' or a style name. Commands that need
	// another type carry it in their own text, after a question mark.
	const typed = Object.entries(args ?? {}).map(([name, value]) => [name, { type: 'long', value }]);
	const line = vyx.write({ command: `.vyx:${command}`, arguments: args && Object.fromEntries(typed) });
	sheetMessages.findLast(({ word }) => word === 'vyx')!.handle(view, line, new Uint8Array());
}
const select = (cells: string) => view.select(readReference(cells)!.range);

const box = { Left: 'true', Right: 'true', Top: 'true', Bottom: 'true' };

/** What people do, the cells that they have selected, and the line that a file has of it. */
const looks: [cells: string, does: () => void, line: string][] = [
	['B2', () => run('ColumnWidth', { ColumnWidth: 5080, Column: 2 }), '"columns":{"sizes":[[1,1,2880]]}'],
	['A2:A3', () => run('RowHeight', { RowHeight: 0 }), '"rows":{"hidden":[[1,2]]}'],
	['A2:A3', () => run('Group'), '"rows":{"groups":[[1,2,false]]}'],
	['B2', () => run('FreezePanes'), '"frozen":{"column":1,"row":1}'],
	['A1:B2', () => run('Color', { 'Color.Color': 255 }), '{"marks":1,"colour":255,"cells":[[0,0,1,0]]}'],
	['B2:B3', () => run('NumberFormatThousands'), '"number":{"kind":"number","decimals":2,"isGrouped":true}'],
	['A1', () => run('Bold'), '"formats":[{"marks":1,"cells":[[1,0,1023,0]]}]'],
	['A2:B3', () => run('SetBorderStyle', box), '{"edge":"right","line":[0,15,0,0],"cells":[[1,1,1,2]]}'],
	['A1:B3', () => run('DatabaseSettings'), '"tables":[{"cells":[[0,0,1,2]]'],
	['A1', () => run('DuplicateTableStyle', { StyleName: 'TableStyleLight1' }), '"UIName":"Light 1 (1)"'],
	['A1', () => run('TavloPageSize', { PaperFormat: 4 }), '"pages":{"paper":4}'],
	['A2:B3', () => run('DefinePrintArea'), '"pages":{"printed":[[0,1,1,2]]}'],
	['A1', () => run('Protect'), '"tab":{"isProtected":true}'],
];

test.each(looks)('at %s a look is stored, and found again', (cells, change, line) => {
	select(cells);
	change();
	const stored = document.write();
	expect(stored).toContain(line);
	// The plain form leaves looks out, so this shows that the cells have kept their texts.
	expect(document.writePlain()).toBe(FILE);
	expect(open(stored).write()).toBe(stored);
	// Copies come by it in the same way.
	const [sheet] = document.sheets;
	// What belongs to the tab, such as its protection, doesn't go to the copy; everything else
	// must.
	const { tab, ...look } = sheet.toStored().more!;
	expect(sheet.copy('Copy', 'copy').toStored().more).toEqual({ ...look, tab: undefined });
});

test('what is damaged costs only itself, and what was undone is nowhere', () => {
	for (const [cells, change] of looks.slice(0, 7)) {
		select(cells);
		change();
	}
	const stored = document.write();
	// The doubled brace makes the line of the columns unreadable as JSON, so that line is dropped
	// as a whole. The other two replacements leave valid JSON, so parsing doesn't stop them. A
	// text given to replace changes only its first match.
	const damaged = stored
		.replace('"columns":{', '"columns":{{')
		.replace('"frozen":{', '"frozen":null,"x":{')
		.replace('"marks":1', '"fill":1e99');
	const { columns, formats, rows, frozen } = open(damaged).sheets[0];
	expect([frozen, rows.isHidden(1), open(damaged).writePlain()]).toEqual([{ column: 0, row: 0 }, true, FILE]);
	expect([formats.at({ column: 1, row: 1 }).number?.decimals, columns.sizeOf(1)]).toEqual([
		2,
		open(FILE).sheets[0].columns.sizeOf(1),
	]);
	// Seven looks were run. FreezePanes is given a second time, and six steps back are left for
	// the other six.
	run('FreezePanes');
	for (let i = 0; i < 6; i++) run('Undo');
	expect(document.write()).toBe(FILE);
});

test('a sheet comes onto the pages that were chosen for it, until that is undone', () => {
	const [sheet, other] = document.sheets;
	const sizes = () => sheetPages(sheet).map(({ width, height }) => [width, height]);
	const letter = [12240, 15840];
	// Text in L100 makes the sheet four pages big. This edit isn't from the view's history, so the
	// Undo below leaves it there.
	document.writeCells({}, 0, [[{ column: 11, row: 99 }, 'far']]);
	expect(sizes()).toEqual(Array(4).fill(letter));
	run('Orientation?isLandscape:bool=true');
	run('TavloPageSize', { PaperFormat: 3 });
	expect(sizes()).toEqual(Array(2).fill([23811, 16838]));
	run(
		'TavloPageMargin?Page.LeftMargin:long=900&Page.RightMargin=900&Page.TopMargin:long=0&Page.BottomMargin=0',
	);
	expect(view.states).toMatchObject({
		'.vyx:TavloPageSize': '3',
		'.vyx:Orientation': 'isLandscape',
		'.vyx:TavloPageMargin': '{"left":900,"right":900,"top":0,"bottom":0}',
	});
	// One for each command: orientation, paper and margins.
	for (let i = 0; i < 3; i++) run('Undo');
	expect(sizes()).toHaveLength(4);

	run('PageFormatDialog');
	const dialog = [...view.dialogs.values()].at(-1)!;
	// Four pages become two with this choice, and one with the next, which takes in the rows as
	// well.
	dialog.take({ windowId: '', id: 'field-6', cmd: 'selected', data: '1;Columns', type: 'listbox' });
	expect(sizes()).toHaveLength(2);
	dialog.take({ windowId: '', id: 'field-6', cmd: 'selected', data: '2;Columns and rows', type: 'listbox' });
	expect(sizes()).toEqual([letter]);
	select('A1:B2');
	run('DefinePrintArea');
	select('L100');
	// L100 is added as a second area and doesn't stretch the first, so two pages come out.
	run('AddPrintArea');
	expect(sizes()).toHaveLength(2);
	expect(other.pages.changed).toEqual({});
});
