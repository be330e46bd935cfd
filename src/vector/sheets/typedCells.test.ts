/*
 * Tests which text TavloTyping shows in cells before the server has answered. Helpers send encoded
 * input with rising sequence numbers, and `answer` plays the server by saying up to which number
 * it has come and what it now knows of the edited cell. The callbacks given to TavloTyping read
 * the variables of this file at each call, so a test changes the surroundings by assigning to
 * them. `beforeEach` resets them all.
 */
import { beforeEach, expect, test } from 'vitest';
import { key, removeTextContext, textInput } from '../../protocol/input';
import { VYXKey } from '../../protocol/keys';
import type { RunPrimitive } from '../../protocol/vectors/primitives';
import type { SheetTextEdit } from '../../protocol/vectors/sheets';
import type { TextCaret } from '../typing/inputs';
import { TextMeasurer } from '../typing/TextMeasurer';
import { TavloTyping } from './TavloTyping';

const VIEW = 3;
/** Each letter is ten twips wide. */
const measurer = new TextMeasurer((_, text) => 10 * text.length);

let cursor: { column: number; row: number } | undefined;
let told: SheetTextEdit[];
let sequence: number;
let isTurned: boolean;
let typing: TavloTyping;

beforeEach(() => {
	cursor = { column: 0, row: 0 };
	told = [];
	sequence = 0;
	isTurned = false;
	typing = new TavloTyping({
		measurer,
		viewId: VIEW,
		ownEdit: () => told[0] && { sheet: 's', edit: told[0] },
		cellToWrite: () => cursor && { sheet: 's', ...cursor },
		emptyTextIn: () => run(''),
		roomIn: () => ({ width: 100, padding: 5 }),
		isTurned: () => isTurned,
	});
});

const run = (text: string, left = 5): RunPrimitive => ({
	...{ type: 'textSimplePortion', text, textPosition: 0, textLength: text.length, paragraph: 0 },
	...{ fontSize: 10, lineAscent: 8, lineHeight: 12, matrix: [10, 0, 0, 10, left, 10] },
});

const write = (text: string) => {
	for (const letter of text) typing.sent(textInput.write({ id: '0', text: letter, sequence: ++sequence }));
};
const remove = () =>
	typing.sent(removeTextContext.write({ id: '0', before: 1, after: 0, sequence: ++sequence }));
/** Takes the cell cursor to another cell, or where only the server knows. */
const press = (code: number, cell?: typeof cursor) => {
	// The key goes out before the cursor moves, so that it is handled while the cursor is still in
	// the old cell. Without `cell` the new place is unknown.
	typing.sent(key.write({ type: 'input', char: 0, key: code, sequence: ++sequence }));
	cursor = cell;
};
const answer = (upTo: number, edit?: { column: number; row: number; text: string; left?: number }) => {
	// Set before `answered` is called, which may ask for the edit through `ownEdit`.
	told = edit
		? [{ viewId: VIEW, column: edit.column, row: edit.row, primitives: [run(edit.text, edit.left)] }]
		: [];
	const caret: TextCaret | undefined = edit && { object: 1, paragraph: 0, index: edit.text.length };
	typing.answered(upTo, caret);
};
const shown = () =>
	typing.editsOf('s', told).map(({ column, row, primitives }) => {
		const { text, matrix } = primitives.at(-1) as RunPrimitive;
		return `${column},${row} ${text} at ${matrix![4]}`;
	});

test('a table that is typed without looking shows at once, and each cell until it is answered', () => {
	write('Tar');
	press(VYXKey.TAB, { column: 1, row: 0 });
	write('1');
	press(VYXKey.RETURN, { column: 0, row: 1 });
	write('Te');
	// The 1 stands against the right padding: 100 - 5 - 10 = 85. The other texts begin at the left
	// padding, 5.
	const all = ['0,0 Tar at 5', '1,0 1 at 85', '0,1 Te at 5'];
	expect(shown()).toEqual(all);
	// Number 2 is the "a", so the "r" is still ahead and "Tar" stays. Number 5 covers the whole
	// word, the tab and the 1, and the first cell is no longer shown from here.
	answer(2, { column: 0, row: 0, text: 'Ta' });
	expect(shown()).toEqual(all);
	answer(5, { column: 1, row: 0, text: '1', left: 85 });
	expect(shown()).toEqual(all.slice(1));
	answer(6);
	remove();
	expect(shown()).toEqual(['0,1 T at 5']);
	answer(sequence, { column: 0, row: 1, text: 'T' });
	expect(typing.isAhead).toBe(false);
});

test('what is typed behind a key that only the server understands waits for its answer', () => {
	press(VYXKey.F2);
	write('ab');
	expect(shown()).toEqual([]);
	// The answer to F2 brings the cell's text and its caret, and the waiting "ab" is added behind
	// "Tar". After LEFT the "c" waits in the same way.
	answer(1, { column: 0, row: 0, text: 'Tar' });
	expect(shown()).toEqual(['0,0 Tarab at 5']);
	press(VYXKey.LEFT);
	write('c');
	expect(shown()).toEqual(['0,0 Tarab at 5']);
	// Somebody has taken the cell out.
	answer(4);
	expect(shown()).toEqual([]);
});

test('letters for the formula bar, and those that nobody will answer, leave the cells as they are', () => {
	// The second argument marks input for the formula bar, which must not show up in a cell.
	typing.sent(textInput.write({ id: '0', text: 'a', sequence: 1 }), true);
	expect(shown()).toEqual([]);
	answer(1);
	write('b');
	typing.forget();
	expect(shown()).toEqual([]);
});

test('behind a command letters wait until the cell has its new look', () => {
	typing.sent('vyx .vyx:Bold');
	write('a');
	expect(shown()).toEqual([]);
	// The letter itself is still unanswered; the changed sheet and the answer after it are what
	// release it.
	typing.sheetChanged();
	answer(0);
	expect(shown()).toEqual(['0,0 a at 5']);
	// It may be about the text that is being written.
	typing.sent('vyx .vyx:Bold');
	// This time "a" is still unanswered when the command goes out, so the same two calls don't
	// release "b".
	write('b');
	typing.sheetChanged();
	answer(0);
	expect(shown()).toEqual(['0,0 a at 5']);
});

test('on a sheet from right to left, a text of several runs grows at its end', () => {
	isTurned = true;
	// As they are read, "=" stands before "A1".
	const [start, name] = [run('=A1', 25), run('=A1', 5)];
	// Both runs hold the whole text and show a part of it: "=" is at 25 to 35, "A1" to its left at
	// 5 to 25.
	const runs = [
		{ ...start, textLength: 1 },
		{ ...name, textPosition: 1, textLength: 2 },
	];
	told = [{ viewId: VIEW, column: 0, row: 0, primitives: runs }];
	typing.answered(0, { object: 1, paragraph: 0, index: 3 });
	write('2');
	const places = typing.editsOf('s', told)[0].primitives as readonly RunPrimitive[];
	// "A12" is 10 wider but keeps its left end at 5, so "=" is pushed from 25 to 35. The caret
	// stands at that left end, where the text ends when read from the right.
	expect(places.map(({ matrix }) => matrix![4])).toEqual([35, 5]);
	expect(typing.caretAfterTyping()?.geometry.x).toBe(5);
});
