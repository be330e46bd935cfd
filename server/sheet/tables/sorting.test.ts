/** What becomes of a sorted table when several people work on in it, and take back what they did. */

import { beforeEach, expect, test } from 'vitest';
import { textInput } from '../../../src/protocol/input';
import { Dice } from '../../../test/Dice';
import { reportSheetComments } from '../../comments/sheetComments';
import { readReference } from '../formulas/formulas';
import { SheetDocument } from '../SheetDocument';
import type { SheetView } from '../SheetView';
import { run, send } from '../sentMessages';

const FILE = [
	'Goods,Barrels,Twice,Sum',
	'Tar,7,=B2*2,=B2',
	'Tea,3,=B3*2,=D2+B3',
	'Coal,5,=B4*$F$1,=D3+B4',
	'Salt,9,=B5*2,=D4+B5',
];

let document: SheetDocument;
let [ada, ben]: SheetView[] = [];

beforeEach(() => {
	document = new SheetDocument('test', FILE.join('\n'), () => 1);
	[ada, ben] = ['Ada', 'Ben'].map((name) => document.join({ send() {}, sendBinary() {} }, name));
});

const go = (view: SheetView, name: string) => view.select(readReference(name)!.range);

function sort(view: SheetView, cells: string, command = 'SortAscending'): void {
	go(view, cells);
	run(view, command);
}

function write(view: SheetView, cell: string, text: string): void {
	go(view, cell);
	send(view, textInput.write({ id: '0', text }));
	view.writing.stop();
}

/** Without the headings. */
const rows = () => document.writePlain().trimEnd().split('\n').slice(2);

test('what is written in a sorted table goes along with its row when somebody takes back the sort', () => {
	sort(ben, 'B2');
	write(ada, 'B3', '8');
	write(ada, 'C3', '=B3*3');
	run(ben, 'Undo');
	expect(rows()).toEqual([FILE[1], FILE[2], 'Coal,8,=B4*3,=D3+B4', FILE[4]]);
	run(ben, 'Redo');
	expect(rows()[1]).toBe('Coal,8,=B3*3,=D2+B3');
	for (let i = 0; i < 2; i++) run(ada, 'Undo');
	run(ben, 'Undo');
	expect(rows()).toEqual(FILE.slice(1));
});

test('who writes a word in a sorted table goes on in the same cell when somebody takes back the sort', () => {
	sort(ben, 'B2');
	go(ada, 'A3');
	send(ada, textInput.write({ id: '0', text: 'Char' }));
	run(ben, 'Undo');
	send(ada, textInput.write({ id: '0', text: 'coal' }));
	ada.writing.stop();
	expect([rows()[2], ada.cursor]).toEqual(['Charcoal,5,=B4*$F$1,=D3+B4', { column: 0, row: 3 }]);
});

test('a column that is begun beside a sorted table belongs to it, and what stood there does not', () => {
	write(ada, 'F3', 'late');
	sort(ben, 'A2');
	for (const [i, price] of [1, 2, 3, 4].entries()) write(ada, `E${i + 2}`, String(price));
	run(ben, 'Undo');
	expect(rows().map((row) => row.split(',').slice(4).join())).toEqual(['3', '4,late', '1', '2']);
});

test('rows that are taken out of a sorted table stay away, and are the same ones when that is done again', () => {
	sort(ben, 'A2');
	go(ada, 'G2');
	run(ada, 'DeleteRows');
	run(ben, 'Undo');
	const names = () => rows().map((row) => row.split(',')[0]);
	expect(names()).toEqual(['Tar', 'Tea', 'Salt']);
	expect(document.sheets[0].shownAt({ column: 2, row: 2 })).toBe('6');
	run(ada, 'Undo');
	expect(rows()).toEqual(FILE.slice(1));
	run(ada, 'Redo');
	expect(names()).toEqual(['Tar', 'Tea', 'Salt']);
});

test('formulas of a sorted table stay what they are while people write beside it, and take rows out', () => {
	const file =
		'Goods,Count,Sum,Tax\nTar,3,=SUM(B$2:B2),=E9*2\nTea,4,=SUM(B$2:B3),=E9*2\nRum,1,=SUM(B$2:B4),=E9*2';
	document = new SheetDocument('test', file, () => 1);
	[ada, ben] = ['Ada', 'Ben'].map((name) => document.join({ send() {}, sendBinary() {} }, name));
	sort(ben, 'B2');
	write(ada, 'E2', 'note');
	expect(rows().map((row) => row.split(',')[3])).toEqual(Array(3).fill('=E9*2'));
	go(ada, 'A2');
	run(ada, 'DeleteRows');
	run(ben, 'Undo');
	expect(rows()).toEqual(['Tar,3,=SUM(B$2:B2),=E8*2', 'Tea,4,=SUM(B$2:B3),=E8*2']);
});

test('who fills the column between two tables sorts both from then on, and Undo parts them again', () => {
	const file = 'Goods,Count,,Twice\nTar,3,,=B2*2\nTea,4,,=B3*2\nRum,1,,=B4*2';
	document = new SheetDocument('test', file, () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, 'Ada');
	sort(ada, 'D3');
	write(ada, 'C3', '7');
	const before = document.write();
	sort(ada, 'B4', 'SortDescending');
	expect(document.write()).not.toBe(before);
	run(ada, 'Undo');
	expect(document.write()).toBe(before);
});

test('formulas go on with their own rows when something else in their column is sorted', () => {
	const file = 'Goods,Count,Twice\nTar,3,=B2*2\nTea,4,=B3*2\nRum,1,=B4*2\n\n,,5\n,,2';
	document = new SheetDocument('test', file, () => 1);
	ada = document.join({ send() {}, sendBinary() {} }, 'Ada');
	sort(ada, 'B2');
	sort(ada, 'C6');
	expect(rows()).toEqual(['Rum,1,=B2*2', 'Tar,3,=B3*2', 'Tea,4,=B4*2', '', ',,2', ',,5']);
});

test('an empty row that was sorted away goes when all that is taken back', () => {
	go(ben, 'A3');
	run(ben, 'InsertRows');
	sort(ben, 'B3', 'SortDescending');
	go(ada, 'A3');
	run(ada, 'DeleteRows');
	run(ben, 'Undo', 'Undo');
	run(ada, 'Undo');
	expect(rows()).toEqual(FILE.slice(1));
});

test('comments in a sorted table stay with their rows', () => {
	sort(ben, 'A2');
	go(ada, 'A2');
	run(ada, 'InsertAnnotation');
	const place = () => reportSheetComments(document).map(({ cellRange }) => cellRange);
	expect(place()).toEqual(['0, 1, 0, 1']);
	run(ben, 'Undo');
	expect(place()).toEqual(['0, 3, 0, 3']);
});

test('two people sort, write, and take that back in any order: no row is lost, doubled or torn', () => {
	const kinds: readonly string[] = ['SortAscending', 'SortDescending', 'Undo', 'Redo', 'write'];
	for (let seed = 1; seed <= 60; seed++) {
		const dice = new Dice(seed);
		document = new SheetDocument('test', FILE.join('\n'), () => 1);
		const people = ['Ada', 'Ben'].map((name) => document.join({ send() {}, sendBinary() {} }, name));
		const before = document.write();
		for (let step = 0; step < 20; step++) {
			const kind = dice.pick(kinds);
			const view = dice.pick(people);
			if (kind === 'write') write(view, `B${2 + dice.below(4)}`, String(dice.below(50)));
			else sort(view, dice.pick(['A2', 'B3', 'A3:A5']), kind);
			const found = rows().map((row) => row.split(','));
			expect(found.map(([name]) => name).sort()).toEqual(['Coal', 'Salt', 'Tar', 'Tea']);
			for (const [i, [name, , twice]] of found.entries()) {
				expect(twice).toBe(name === 'Coal' ? `=B${i + 2}*$F$1` : `=B${i + 2}*2`);
			}
		}
		const moveAll = (move: 'undoStep' | 'redoStep', next: 'nextToUndo' | 'nextToRedo') => {
			for (;;) {
				const left = people.filter(({ history }) => history[next] !== undefined);
				if (!left.length) return document.write();
				dice.pick(left).history[move]();
			}
		};
		expect(moveAll('undoStep', 'nextToUndo')).toBe(before);
		const after = moveAll('redoStep', 'nextToRedo');
		moveAll('undoStep', 'nextToUndo');
		expect(moveAll('redoStep', 'nextToRedo')).toBe(after);
	}
});
