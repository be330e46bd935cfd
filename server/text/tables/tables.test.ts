/*
 * Drives tables through the commands and keys that people use, and compares the stored text
 * afterwards. `open` makes a document from stored lines, with a view whose client swallows what it
 * is sent; `text` shows a | between cells, so that the expected lines read like the table. A row
 * is a paragraph with `columns`, whose cells are parted by tabs, and offsets count these tabs: in
 * a|b the second cell begins at 2. Many tests end with undo, since a change to a table has to go
 * back in whole steps.
 */
import { expect, test } from 'vitest';
import { VYXKey } from '../../../src/protocol/keys';
import { VYXModifier } from '../../../src/protocol/modifiers';
import { letterPage } from '../../layout/pages';
import { pressKey } from '../../messages/typing';
import { readPlain } from '../copying/html';
import { paste } from '../copying/pasting';
import { readStored, writeStored } from '../files/stored';
import { align, alignmentCommands, alignmentStates } from '../looks/alignment';
import { listCommands } from '../looks/lists';
import { TextDocument } from '../TextDocument';
import { breakPage, removeSelection, type } from '../writing/editing';
import { caseCommands } from '../writing/letterCase';
import { borderCommands } from './borderCommands';
import { setTableLook, tableLookStates } from './tableLooks';
import { tableCommands } from './tables';

/**
 * Arguments of `InsertTable` for two by two cells. Tests that need another number of rows replace
 * only `Rows`.
 */
const size = { Columns: { type: 'long', value: 2 }, Rows: { type: 'long', value: 2 } };

function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	return {
		view,
		document,
		// The line break at the end goes before the split, or the list would end with an empty
		// line.
		text: () => writeStored(document.text.paragraphs).replaceAll('\t', '|').trimEnd().split('\n'),
		// The `!` makes a misspelt command fail at once instead of doing nothing.
		run: (name: string, args?: object) =>
			tableCommands.find(([known]) => known === `.vyx:${name}`)![1](view, args),
		write: (text: string) => type(view, readPlain(text)),
		press: (key: number) => pressKey(view, key),
	};
}

// The caret at 4 splits the line into "one " and "two" around the table. Four cells are filled;
// Tab behind d, in the last one, adds a row for e, and the Tab after e leads to its empty
// neighbour.
test('a table is filled cell by cell, and grows behind its last one', () => {
	const { view, text, run, write, press } = open('one two');
	view.moveTo({ paragraph: 0, offset: 4 });
	expect(run('InsertTable', size)).toBe(true);
	for (const cell of ['a', 'b', 'c', 'd', 'e']) {
		write(cell);
		press(VYXKey.TAB);
	}
	const table = ['one ', '<p columns=2>a|b', '<p columns=2>c|d', '<p columns=2>e|', 'two'];
	expect(text()).toEqual(table);
	// Delete is pressed near the end of a cell, where the next character is the tab between cells.
	// It must stay, or the row would have one cell too few.
	press(VYXKey.TAB | VYXModifier.SHIFT);
	press(VYXKey.RIGHT);
	press(VYXKey.DELETE);
	expect(text()).toEqual(table);
	// More often than there are steps, so undoing with nothing left has to be harmless too.
	for (let i = 0; i < 20; i++) view.history.undo();
	expect(text()).toEqual(['one two']);
});

test('Enter in a cell goes behind what stands in the cell below', () => {
	const { view, text, run, write, press } = open('after');
	run('InsertTable', size);
	for (const cell of ['a', 'b', 'c']) {
		write(cell);
		press(VYXKey.TAB);
	}
	// Behind a, in the first row. Enter leads to c below it, and the plus shows that the caret
	// stands behind that letter, not before it.
	view.moveTo({ paragraph: 0, offset: 1 });
	press(VYXKey.RETURN);
	write('+');
	expect(text()).toEqual(['<p columns=2>a|b', '<p columns=2>c+|', 'after']);
});

// The selection runs from behind the o to before the b, and is made in both directions, as the
// caret is in the table in one case and above it in the other.
test('Enter in the place of a selection that reaches out of a table begins a line, not a row', () => {
	const ends = [
		{ paragraph: 1, offset: 2 },
		{ paragraph: 0, offset: 1 },
	];
	for (const [anchor, caret] of [ends, ends.toReversed()]) {
		const { view, text, write, press } = open('one\n<p columns=2>a\tb');
		view.moveTo(anchor);
		view.setCaret(caret, true);
		press(VYXKey.RETURN);
		write('x\ty');
		// The tab that is typed stays plain text in the new line, which has no `columns`. The row
		// has lost the a but keeps both cells.
		expect(text()).toEqual(['o', 'x|y', '<p columns=2>|b']);
	}
});

test('Enter in front of a table that begins the document makes room to write above it', () => {
	const { view, text, run, write, press } = open('after');
	run('InsertTable', size);
	write('a');
	press(VYXKey.RETURN);
	write('c');
	// To the very start of the document, in the first cell. There is no line above to go to, so
	// Enter makes one there, though elsewhere in a table it leads to the cell below.
	press(VYXKey.HOME | VYXModifier.CTRL);
	press(VYXKey.RETURN);
	write('above');
	expect(text()).toEqual(['above', '<p columns=2>a|', '<p columns=2>c|', 'after']);
	// One step for the typing and one for the new line; the table itself stays.
	view.history.undo();
	view.history.undo();
	expect(text()).toEqual(['<p columns=2>a|', '<p columns=2>c|', 'after']);
});

// The histories are separate for each view. Undoing the insertion takes away only the two rows it
// brought, and Ben's row between them and the text remains with its b; redoing puts them back
// behind his.
test('who takes a table back leaves the rows of others whole, and the text behind it as it was', () => {
	const { document, text, run, view } = open('after');
	run('InsertTable', size);
	const ben = document.join({ send() {}, sendBinary() {} }, 'Ben');
	const insertRow = tableCommands.find(([name]) => name === '.vyx:InsertRowsBefore')![1];
	insertRow(ben);
	type(ben, readPlain('b'));
	view.history.undo();
	expect(text()).toEqual(['<p columns=2>b|', 'after']);
	view.history.redo();
	expect(text()).toEqual(['<p columns=2>b|', '<p columns=2>|', '<p columns=2>|', 'after']);
});

test('rows and columns come and go around the caret, and the text around the table stays', () => {
	const { view, text, run } = open('<p columns=2>a\tb\n<p columns=2>c\td\n# after');
	view.moveTo({ paragraph: 1, offset: 2 });
	run('InsertColumnsBefore');
	run('InsertRowsBefore');
	expect(text()).toEqual(['<p columns=3>a||b', '<p columns=3>||', '<p columns=3>c||d', '# after']);
	// After the insertions the caret is in the first cell of the new row, so the column with a and
	// c goes, and then the empty row. The column that was inserted is what remains on the left.
	run('DeleteColumns');
	run('DeleteRows');
	expect(text()).toEqual(['<p columns=2>|b', '<p columns=2>|d', '# after']);
	run('DeleteTable');
	expect(text()).toEqual(['# after']);
	// The caret is now in the heading, where there is no table to delete.
	expect(run('DeleteTable')).toBe(false);
});

// The caret begins behind the last letter of its row. Afterwards it is in the second cell of the
// row that moved up or, when the last row went, of the row above; the x shows where.
test.each([
	['first', 1, ['one', '<p columns=2>c|xd']],
	['last', 2, ['one', '<p columns=2>a|xb']],
])('who deletes a row stays in the table: the %s one', (_, paragraph, result) => {
	const { view, text, run, write } = open('one\n<p columns=2>a\tb\n<p columns=2>c\td');
	view.moveTo({ paragraph, offset: 3 });
	run('DeleteRows');
	write('x');
	expect(text()).toEqual(result);
});

// Each pair is a paragraph and an offset. From [0, 1] to [2, 1], for example, "ne" goes, the row
// a|b goes whole because all of it is selected, and of c|d only the c goes, since the selection
// ends in that row. Only when no row is left between them do the two texts join, as in "owo".
test.each([
	['its cells are emptied', [1, 1], [2, 1], ['one', 'a|', '|d', 'two']],
	['all of them, too', [1, 0], [2, 3], ['one', '|', '|', 'two']],
	['of the text before it only the rest goes', [0, 1], [1, 1], ['o', '|b', 'c|d', 'two']],
	['of the text behind it only the beginning goes', [2, 2], [3, 1], ['one', 'a|b', 'c|', 'wo']],
	['rows go as a whole', [0, 1], [2, 1], ['o', '|d', 'two']],
	['also the last ones', [1, 0], [3, 1], ['one', 'wo']],
	['also all of them', [0, 1], [3, 1], ['owo']],
])('a table keeps its shape when a selection in it is deleted: %s', (_, from, to, result) => {
	const { view, text } = open('one\n<p columns=2>a\tb\n<p columns=2>c\td\ntwo');
	const [start, end] = [from, to].map(([paragraph, offset]) => ({ paragraph, offset }));
	view.select({ from: start, to: end });
	removeSelection(view);
	expect(text().map((line) => line.replace('<p columns=2>', ''))).toEqual(result);
	view.history.undo();
	expect(text()).toEqual(['one', '<p columns=2>a|b', '<p columns=2>c|d', 'two']);
});

test('rows that were copied from the middle of one have all their cells again', () => {
	const { view, text } = open('one\n<p columns=2>a\tb\n<p columns=2>c\td\ntwo');
	// What is read begins in the second cell of one row and ends in the first of the next. The
	// missing cells come back empty, so both rows have two.
	paste(view, view.text.read({ paragraph: 1, offset: 2 }, { paragraph: 2, offset: 1 }));
	expect(text().slice(0, 3)).toEqual(['<p columns=2>|b', '<p columns=2>c|', 'one']);
	// The selection ends in a table, and what comes goes behind the text with which it begins.
	view.select({ from: { paragraph: 2, offset: 3 }, to: { paragraph: 3, offset: 1 } });
	// The selection takes in the a behind "one", so its cell is emptied. The first pasted line
	// continues "one" and the second stands by itself, in front of the row instead of in it.
	paste(view, readPlain(' x\ny'));
	expect(text().slice(2)).toEqual(['one x', 'y', '<p columns=2>|b', '<p columns=2>c|d', 'two']);
	view.history.undo();
	view.history.undo();
	expect(text()).toEqual(['one', '<p columns=2>a|b', '<p columns=2>c|d', 'two']);
});

test('what brings paragraphs or changes several cells leaves a table whole', () => {
	const { view, text, run } = open('<p columns=2>a\tb\n<p columns=2>c\td\nafter');
	// Covers b and c, the last cell of one row and the first of the next.
	view.select({ from: { paragraph: 0, offset: 2 }, to: { paragraph: 1, offset: 1 } });
	caseCommands.find(([name]) => name === '.vyx:ChangeCaseToUpper')![1](view);
	expect(text()).toEqual(['<p columns=2>a|B', '<p columns=2>C|d', 'after']);
	expect(view.selection).toMatchObject({
		from: { paragraph: 0, offset: 2 },
		to: { paragraph: 1, offset: 1 },
	});
	// A list would need a sign in the row, so the command must leave the row as it is.
	for (const [name, run] of listCommands) if (name === '.vyx:DefaultBullet') run(view);
	expect(text()[1]).toBe('<p columns=2>C|d');
	view.moveTo({ paragraph: 1, offset: 1 });
	// In the middle of a row, yet the row isn't split: it is told to start a page as a whole.
	breakPage(view);
	expect(text()[1]).toBe('<p startsPage=true columns=2>C|d');
	// A table can't stand in a cell, so it comes behind the present one. The empty line between
	// them keeps their rows from running together.
	run('InsertTable', { ...size, Rows: { type: 'long', value: 1 } });
	expect(text().slice(1)).toEqual(['<p startsPage=true columns=2>C|d', '', '<p columns=2>|', 'after']);
	// Three steps for the letters, the page break and the new table. The bullets made none.
	for (let i = 0; i < 3; i++) view.history.undo();
	expect(text()).toEqual(['<p columns=2>a|b', '<p columns=2>c|d', 'after']);
});

// Both times b and c go, and what comes stands where b was. A cell holds a single line, so the two
// pasted ones are joined with a blank.
test('what takes the place of several cells stands in the first one', () => {
	const { view, text, write } = open('<p columns=2>a\tb\n<p columns=2>c\td');
	const select = () => view.select({ from: { paragraph: 0, offset: 2 }, to: { paragraph: 1, offset: 1 } });
	select();
	write('new');
	expect(text()).toEqual(['<p columns=2>a|new', '<p columns=2>|d']);
	view.history.undo();
	select();
	paste(view, readPlain('two\nlines'));
	expect(text()).toEqual(['<p columns=2>a|two lines', '<p columns=2>|d']);
});

test('a table has the colours of the style that is chosen, in one step', () => {
	const { view, run } = open('one');
	// There is no table yet, so even a known style is refused.
	expect(setTableLook(view, { SetTableStyle: { value: 'Blue' } })).toBe(false);
	run('InsertTable', { ...size, Rows: { type: 'long', value: 4 } });
	const colours = () => view.text.paragraphs.map(({ ground }) => ground !== undefined);
	expect(tableLookStates(view)['.vyx:SetTableStyle']).toBe('No Style');
	expect(setTableLook(view, { SetTableStyle: { value: 'unknown' } })).toBe(false);
	setTableLook(view, { SetTableStyle: { value: 'Blue' } });
	// Four rows and the line "one" behind them: the head, nothing, the stripe, nothing, and the
	// text, which isn't coloured.
	expect(colours()).toEqual([true, false, true, false, false]);
	expect(tableLookStates(view)['.vyx:SetTableStyle']).toBe('Blue');
	view.history.undo();
	expect(colours()).not.toContain(true);
});

test('selected cells have exactly the lines that are chosen, and share them with those around', () => {
	const { view, text, run } = open('<p columns=2>a\tb\n<p columns=2>c\td');
	const border = (name: string, args: object) =>
		borderCommands.find(([known]) => known === `.vyx:${name}`)![1](view, args);
	view.moveTo({ paragraph: 1, offset: 2 });
	expect(border('SetBorderStyle', { Bottom: { type: 'bool', value: 'true' } })).toBe(true);
	// Widths of 0 and the default colour of `readBorders`, 0x8a929c, as a decimal number.
	const line = ',0,0,0,9081500';
	// The cell with d has only its bottom line, 4. Its neighbours lose the side they share with
	// it: f without 2 is d for the cell beside it, and f without 4 is b for the one above.
	expect(text()).toEqual([`<p columns=2 borders=fb${line}>a|b`, `<p columns=2 borders=d4${line}>c|d`]);
	run('InsertColumnsBefore');
	run('InsertRowsAfter');
	border('FrameLineColor', { 'FrameLineColor.Color': { value: 255 } });
	// The new column repeats the 4 of the cell it was put beside, and the new row repeats the
	// digits d44 of the row above it.
	expect(text().at(-1)).toBe('<p columns=3 borders=d44,0,0,0,255>||');
	view.history.undo();
	expect(tableLookStates(view)).toMatchObject({
		'.vyx:LineStyle': 'enabled',
		'.vyx:FrameLineColor': '9081500',
	});
});

// The offsets 0 and 2 are the beginnings of the two cells. Aligning one of them must leave the
// state of the other as it was.
test('each cell stands as it is told to, and what comes beside or below it does too', () => {
	const { view, text, run } = open('<p columns=2>a\tb\n<p columns=2>c\td');
	const cell = (offset: number) => view.moveTo({ paragraph: 0, offset });
	cell(2);
	align(view, 'right');
	const states = () => Object.fromEntries(alignmentStates(view));
	expect(states()['.vyx:RightPara']).toBe(true);
	cell(0);
	expect(states()['.vyx:LeftPara']).toBe(true);
	const [a, b] = [0, 2].map((offset) => view.layout.caretAt({ paragraph: 0, offset })[0]);
	// From the left edge of the first cell to the b at the right edge of the second is more than
	// the half page by which the cells themselves are apart.
	expect(b - a).toBeGreaterThan(letterPage.width / 2);
	run('InsertRowsAfter');
	run('InsertColumnsBefore');
	// One sign a cell, with - for those that were told nothing. The new column comes in front, and
	// the row below takes over all three signs.
	expect(text().slice(0, 2)).toEqual(['<p columns=3 alignments=--r>|a|b', '<p columns=3 alignments=--r>||']);
	// From the second cell of the first row to the first cell of the third. Like text, it covers
	// the rest of the first row, the whole second row, and one cell of the third.
	view.select({ from: { paragraph: 0, offset: 2 }, to: { paragraph: 2, offset: 0 } });
	align(view, 'center');
	expect(text()).toEqual([
		'<p columns=3 alignments=-cc>|a|b',
		'<p columns=3 alignments=ccc>||',
		'<p columns=3 alignments=c-->|c|d',
	]);
});

test('a table that is read from the right has its first column there', () => {
	const { view, text } = open('<p columns=2>a\tb\n<p columns=2>c\td');
	const places = () => [0, 2].map((offset) => view.layout.caretAt({ paragraph: 1, offset })[0]);
	const [left, right] = places();
	new Map(alignmentCommands).get('.vyx:ParaRightToLeft')!(view);
	expect(text()[1]).toBe('<p isRightToLeft=true columns=2>c|d');
	// The first cell now starts at the right edge of the table and the second at its middle, so
	// the order of the two is reversed.
	const [first, second] = places();
	expect(first).toBeGreaterThan(right);
	expect(second).toBeGreaterThan(left);
	expect(second).toBeLessThan(right);
	const [, y, , height] = view.layout.caretAt({ paragraph: 1, offset: 0 });
	// Clicks have to follow the mirrored cells too: the caret's own place leads back to offset 0,
	// and where the first cell used to begin is now the second one.
	expect(view.layout.positionAt(first, y + height / 2)).toEqual({ paragraph: 1, offset: 0 });
	expect(view.layout.positionAt(left, y + height / 2).offset).toBeGreaterThan(1);
});
