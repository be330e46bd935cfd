/*
 * Sends commands to a sheet as a client would and checks where its comments stand afterwards. Each
 * case starts from a new document with two comments, made one after the other on B2 and A4. It
 * then runs one command and undoes twice, comparing the places each time.
 */
import { beforeEach, expect, test } from 'vitest';
import { vyx } from '../../src/protocol/input';
import { readName } from '../sheet/cells/addresses';
import { sheetMessages } from '../sheet/messages';
import { SheetDocument } from '../sheet/SheetDocument';
import type { SheetView } from '../sheet/SheetView';
import { reportSheetComments } from './sheetComments';

let document: SheetDocument;
let view: SheetView;

beforeEach(() => {
	let number = 0;
	const file = '# Cargo\nGoods,Barrels\nTar,3\nTea,4\nCoal,1\n# Ships\nAurora\n';
	document = new SheetDocument('test', file, () => ++number);
	view = document.join({ send() {}, sendBinary() {} }, undefined);
	// Each comment's text is the name of its first cell, by which `places` tells them apart later.
	for (const name of ['B2', 'A4']) {
		select(name);
		run('InsertAnnotation', { Text: { type: 'string', value: name } });
	}
});

function run(name: string, args?: Record<string, { type: string; value: unknown }>): void {
	const line = vyx.write({ command: `.vyx:${name}`, arguments: args });
	sheetMessages.findLast(({ word }) => word === 'vyx')!.handle(view, line, new Uint8Array());
}
const select = (first: string, last = first) =>
	view.select({ first: readName(first)!, last: readName(last)! });
/** Sheet, column and row of each. */
const places = () =>
	Object.fromEntries(
		reportSheetComments(document).map(({ text, tab, cellRange }) => {
			// Leaves the column and the row, both counted from 0: B2 on the first sheet gives '0:
			// 1,1'. Of several comments with the same text, the last one reported counts.
			return [text, `${tab}: ${cellRange!.split(', ').slice(2)}`];
		}),
	);

const before = { B2: '0: 1,1', A4: '0: 0,3' };

// Sorting by column B leaves the heading and orders 3, 4, 1 as 1, 3, 4. Coal's row goes from 3 to
// 1 and Tar's from 1 to 2, and their comments with them.
test.each([
	['InsertRows', 'A2:A3', { B2: '0: 1,3', A4: '0: 0,5' }],
	['DeleteRows', 'A2', { A4: '0: 0,2' }],
	['InsertColumns', 'B1', { B2: '0: 2,1', A4: '0: 0,3' }],
	['SortAscending', 'B2', { B2: '0: 1,2', A4: '0: 0,1' }],
	['MoveSheet', 'B2', { B2: '1: 1,1', A4: '1: 0,3' }],
	['DeletePage', 'B2', {}],
	['DuplicateSheet', 'B2', { B2: '1: 1,1', A4: '1: 0,3' }],
])('comments stay with their cells through %s, and come back with undo', (command, cells, after) => {
	select(...(cells.split(':') as [string]));
	run(command, command === 'MoveSheet' ? { Position: { type: 'long', value: 1 } } : undefined);
	expect(places()).toEqual(after);
	run('Undo');
	expect(places()).toEqual(before);
	// The second undo takes back the comment on A4 alone, which shows that each comment is a step
	// of its own.
	run('Undo');
	expect(places()).toEqual({ B2: before.B2 });
});
