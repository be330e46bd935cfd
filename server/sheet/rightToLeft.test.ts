/*
 * Checks what changes when a sheet runs from right to left: the places of objects, the runs and
 * caret of a text, the arrow keys, and the direction of a newly opened document. A fresh document
 * with one small sheet is made before each test, and one view sends it the lines that a client
 * would. The direction is switched by the same command both ways, so the tests compare places
 * before and after it.
 */
import { beforeEach, expect, test } from 'vitest';
import { selectCellRange } from '../../src/protocol/cells';
import { key, textInput } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import type { RunPrimitive } from '../../src/protocol/vectors/primitives';
import { drawnEdit } from '../vectors/cellPrimitives';
import { objectsOn } from '../vectors/sheetObjects';
import { nameOf } from './cells/addresses';
import { SheetDocument } from './SheetDocument';
import type { SheetView } from './SheetView';
import * as sent from './sentMessages';

let document: SheetDocument;
let ada: SheetView;

const send = (line: string) => sent.send(ada, line);
const run = (command: string) => sent.run(ada, command);
const go = (column: number, row: number) =>
	send(selectCellRange.write({ from: [column, row], to: [column, row] }));
const type = (text: string) => send(textInput.write({ id: '0', text }));

beforeEach(() => {
	document = new SheetDocument('test', '# Book\nMonth,Spent\nJanuary,10\n', () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, undefined);
});

test('objects keep their distance from the first column, whichever side it is on', () => {
	const [sheet] = document.sheets;
	const place = () => sheet.objects.objects.map(({ fields }) => fields.transform);
	// Once turned, the columns run leftwards from 0, so the distance is measured from there to the
	// right edge. An object 100 wide that stood at 1300 is then at -1400, and 1400 - 100 gives
	// 1300 again.
	const distances = () => place().map((transform) => [-transform![4] - transform![0], transform![5]]);
	go(1, 3);
	run('BasicShapes.rectangle');
	const [[width, , , , left, top]] = place() as number[][];
	ada.objectSelection.select([]);
	run('SheetRightToLeft');
	expect(distances()).toEqual([[left, top]]);
	const [id] = objectsOn(sheet).drawOrder;
	const { anchorColumn, transform } = objectsOn(sheet).objects[id];
	// Its right edge is that of its cell.
	expect([anchorColumn, transform![4] + width]).toEqual([2, sheet.columns.sizeOf(2)]);

	go(0, 0);
	// The new column lies between the edge and the object, so the distance grows by its width.
	run('InsertColumnsBefore');
	expect(distances()).toEqual([[left + sheet.columns.sizeOf(0), top]]);
	// Direction and places have to survive being written and read.
	const copy = new SheetDocument('copy', document.write(), () => 1);
	expect(copy.sheets[0].isRightToLeft).toBe(true);
	expect(copy.sheets[0].objects.objects[0].fields.transform).toEqual(place()[0]);

	// What was made meanwhile turns back too.
	go(4, 5);
	// This one is made while the sheet is turned, so it has a negative place from the start.
	run('BasicShapes.rectangle');
	ada.objectSelection.select([]);
	run('SheetRightToLeft');
	expect(place().map((transform) => transform![4] >= 0)).toEqual([true, true]);
	run('Undo');
	expect(place().map((transform) => transform![4] < 0)).toEqual([true, true]);
});

test('the runs of a line stand from its end to its beginning, and the caret goes with them', () => {
	const [sheet] = document.sheets;
	// The text of each run with its horizontal place; runs without text are dropped.
	const places = () =>
		drawnEdit(sheet, ada.cursor).primitives.flatMap(
			({ text, textPosition = 0, textLength = 0, matrix }: RunPrimitive) =>
				text === undefined
					? []
					: [[text.slice(textPosition, textPosition + textLength), matrix![4]] as const],
		);
	go(0, 4);
	type('=A1+B2');
	const read = places();
	expect(read.map(([text]) => text)).toEqual(['=', 'A1', '+', 'B2']);
	run('SheetRightToLeft');
	ada.writing.start();
	const turned = places();
	// Sorted by place: = A1 + B2 before the turn, B2 + A1 = after it.
	const inOrder = (list: typeof read) => list.toSorted(([, a], [, b]) => a - b).map(([text]) => text);
	expect(inOrder(turned)).toEqual(inOrder(read).reverse());
	// Caret and anchor one apart select a single letter, whose area is the first one.
	const areaOfLetter = (at: number) => {
		ada.writing.setCaret(at + 1, at);
		return ada.writing.selectedAreas[0];
	};
	// Letters 0 and 5 are the equals sign and the final 2 of the six.
	const [first, last] = [areaOfLetter(0), areaOfLetter(5)];
	expect(first[0]).toBeGreaterThan(last[0]);
	// The left edge of a letter is now its end, so the caret there comes after the first letter,
	// at 1 and not at 0.
	expect(ada.writing.caretAt(first[0], first[1])).toBe(1);
});

test('the left key goes to the cell on the left, and Tab to the next one', () => {
	const press = (code: number) => send(key.write({ type: 'input', char: 0, key: code }));
	// Columns now grow to the left: from B2 the left key leads to C2, Tab on to D2, and the right
	// key back to C2.
	run('SheetRightToLeft');
	go(1, 1);
	press(VYXKey.LEFT);
	expect(nameOf(ada.cursor)).toBe('C2');
	press(VYXKey.TAB);
	expect(nameOf(ada.cursor)).toBe('D2');
	press(VYXKey.RIGHT);
	expect(nameOf(ada.cursor)).toBe('C2');
});

// The language decides for a sheet without cells. The last file has a cell, so it stays as it is
// although Arabic runs from right to left.
test.each([
	['he', '# Sheet1\n', true],
	['en', '# Sheet1\n', false],
	['ar', '# Sheet1\n1\n', false],
])('whoever opens it first speaks %s, and it has %j', (language, file, isRightToLeft) => {
	const opened = new SheetDocument('new', file, () => 1);
	opened.noteLanguage(language);
	expect(opened.sheets[0].isRightToLeft).toBe(isRightToLeft);
});
