/*
 * Drives text documents by commands, keys and the clipboard, and compares what their paragraphs
 * hold afterwards. `open` makes a document from stored markup and joins it with a view whose
 * client ignores what it is sent. The functions it gives back read the document anew at each call,
 * so a test can look again after a step. Expected lists begin with the text; notes follow,
 * beginning with their number and a blank. Steps build on the caret, selection and copy left by
 * those before, so their order matters.
 */
import { expect, test } from 'vitest';
import { textSelectionContent } from '../../../src/protocol/input';
import { VYXKey } from '../../../src/protocol/keys';
import { VYXModifier } from '../../../src/protocol/modifiers';
import { pasteIntoText, sendSelectedText } from '../../messages/clipboard';
import { textTable } from '../../messages/commands';
import { pressKey } from '../../messages/typing';
import { SlidesDocument } from '../../slides/SlidesDocument';
import { readPlain, writePlain } from '../copying/html';
import { paste } from '../copying/pasting';
import { readStored, writeStored } from '../files/stored';
import { findAll } from '../search';
import { TextDocument } from '../TextDocument';
import type { TextView } from '../TextView';
import { tableCommands } from '../tables/tables';
import { changeCommands } from '../writing/changes';
import { replaceAll, type } from '../writing/editing';
import { insertNote, noteCommands } from './notes';

/**
 * When two tables have the same name, the later one wins. The view is typed `never` because the
 * commands of these tables needn't agree on what they take.
 */
const commands = new Map<string, (view: never, args?: unknown) => unknown>([
	...textTable,
	...noteCommands,
	...tableCommands,
	...changeCommands,
]);

function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const view: TextView = document.join({ send() {}, sendBinary() {} }, undefined);
	return {
		view,
		text: () => document.text.paragraphs.map(({ text }) => text),
		stored: () => writeStored(document.text.paragraphs),
		// A name that no table has throws here, so a misspelt command can't pass as one that did
		// nothing.
		run: (name: string) => commands.get(`.vyx:${name}`)!(view as never),
	};
}

test('notes are numbered, and stand together at the end', () => {
	const { view, stored, run } = open('one two');
	// Offsets count the numbers already put in: after the first note the text is "one1 two", and 8
	// is its end.
	for (const offset of [3, 8]) {
		view.moveTo({ paragraph: 0, offset });
		run('InsertFootnote');
	}
	const number = (number: number) => `<font class="note"><sup>${number}</sup></font>`;
	const note = (number: number) =>
		`<p isNote=true><font style="font-size: 10pt" class="note"><sup>${number} </sup></font>`;
	expect(stored()).toBe(`one${number(1)} two${number(2)}\n${note(1)}\n${note(2)}\n`);
	// Paragraph 0 is the text and 1 the first note. The caret waits in the second, behind "2" and
	// its blank, ready for what the note says.
	expect(view.caret).toEqual({ paragraph: 2, offset: 2 });
});

test('notes have the numbers of their order, whoever takes back theirs', () => {
	const { view, text, run } = open('one two six');
	const other = (view.document as TextDocument).join({ send() {}, sendBinary() {} }, undefined);
	view.moveTo({ paragraph: 0, offset: 7 });
	run('InsertFootnote');
	other.moveTo({ paragraph: 0, offset: 3 });
	insertNote(other);
	expect(text()).toEqual(['one1 two2 six', '1 ', '2 ']);
	// Each view has a history of its own: this takes back the note behind "two", although the
	// other view's came later.
	view.history.undo();
	expect(text()).toEqual(['one1 two six', '1 ']);
	view.history.redo();
	// With the first note gone, the one that stays turns from 2 into 1, in the text and at its own
	// beginning.
	other.history.undo();
	expect(text()).toEqual(['one two1 six', '1 ']);
	other.history.redo();
	expect(text()).toEqual(['one1 two2 six', '1 ', '2 ']);
});

test('a number that is deleted takes its note along, and Undo brings back both', () => {
	const { view, stored, text, run } = open('one two m');
	for (const offset of [3, 8, 11]) {
		view.moveTo({ paragraph: 0, offset });
		run('InsertFootnote');
		type(view, readPlain(`note ${offset}`));
		// The second note gets another, empty paragraph, which has to go and come back with it.
		if (offset === 8) pressKey(view, VYXKey.RETURN);
	}
	// Typing has left the caret in the last note. The end of the document is the end of its text,
	// before the notes.
	pressKey(view, VYXKey.END | VYXModifier.CTRL);
	expect(view.caret.paragraph).toBe(0);
	const before = stored();
	view.moveTo({ paragraph: 0, offset: 9 });
	pressKey(view, VYXKey.BACKSPACE);
	expect(text()).toEqual(['one1 two m2', '1 note 3', '2 note 11']);
	expect(view.caret).toEqual({ paragraph: 0, offset: 8 });
	view.history.undo();
	expect(stored()).toBe(before);
	// They go with a row, and with what was deleted for good.
	const table = open('<p columns=1>a\nb\nc');
	for (const paragraph of [0, 1, 2]) {
		table.view.moveTo({ paragraph, offset: 1 });
		table.run('InsertFootnote');
	}
	// The caret is still in a note, and the command needs it in the row that is to go.
	table.view.moveTo({ paragraph: 0, offset: 0 });
	table.run('DeleteRows');
	expect(table.text()).toEqual(['b1', 'c2', '1 ', '2 ']);
	table.run('TrackChanges');
	// One key for "b" and one for its number. While changes are recorded both stay, so the note
	// goes only when they are accepted.
	pressKey(table.view, VYXKey.DELETE);
	pressKey(table.view, VYXKey.DELETE);
	table.run('AcceptAllTrackedChanges');
	expect(table.text()).toEqual(['', 'c1', '1 ']);
	// A new one is a change, too.
	insertNote(table.view);
	expect(table.text()).toEqual(['1', 'c2', '1 ', '2 ']);
	table.run('RejectAllTrackedChanges');
	expect(table.text()).toEqual(['', 'c1', '1 ']);
	// It may be no number of a note at all.
	const area = open('m<sup>2</sup>\n<sup>1</sup> a\n<sup>2</sup> b');
	area.view.moveTo({ paragraph: 0, offset: 2 });
	pressKey(area.view, VYXKey.BACKSPACE);
	expect(area.text()).toEqual(['m', '1 a', '2 b']);
	// A letter right behind the raised number makes it part of a word. Only the "4" is deleted, as
	// from any text.
	const carbon = open('m\n<sup>14</sup>C');
	carbon.view.moveTo({ paragraph: 1, offset: 2 });
	pressKey(carbon.view, VYXKey.BACKSPACE);
	expect(carbon.text()).toEqual(['m', '1C']);
	const dating = '<sup>14</sup>C is rare.\n<sup>14</sup>C decays.\n';
	expect(open(dating).stored()).toBe(dating);
});

// The new note lands at the very start, so a number that is recognized grows by one and a plain
// one keeps its digits. "12" is read as 1 and 2, and becomes "23". In the last case the "1" behind
// "m" stays, because another "1" is left for the note.
test.each([
	[
		'as they are',
		'a<sup>1</sup> b<sup>2</sup>\n<sup>1</sup> x\n<sup>2</sup> y',
		['1a2 b3', '1 ', '2 x', '3 y'],
	],
	['two at one place', 'a<sup>12</sup>\n<sup>1</sup> x\n<sup>2</sup> y', ['1a23', '1 ', '2 x', '3 y']],
	[
		'moved text',
		'b<sup>2</sup> a<sup>1</sup>\n<sup>1</sup> x\n<sup>2</sup> y',
		['1b2 a3', '1 ', '2 y', '3 x'],
	],
	['an area before', 'm<sup>1</sup> b<sup>1</sup>\n<sup>1</sup> x', ['1m1 b2', '1 ', '2 x']],
])('notes that were stored without a mark are counted on: %s', (_, stored, expected) => {
	const { view, text } = open(stored);
	insertNote(view);
	expect(text()).toEqual(expected);
});

test('notes go with their text, also to another document, and a copy has its own', () => {
	const { view, text, run } = open('one two');
	for (const offset of [3, 8]) {
		view.moveTo({ paragraph: 0, offset });
		insertNote(view);
		type(view, readPlain(`note ${offset}`));
	}
	view.select({ from: { paragraph: 0, offset: 4 }, to: { paragraph: 0, offset: 9 } });
	run('Cut');
	expect(text()).toEqual(['one1', '1 note 3']);
	// The copy keeps the number from where it was cut, 2. It gets a new one only on pasting.
	expect(writePlain(view.copied!)).toBe(' two[2]\n[2] note 8');
	view.moveTo({ paragraph: 0, offset: 0 });
	run('Paste');
	const moved = [' two1one2', '1 note 8', '2 note 3'];
	expect(text()).toEqual(moved);
	// The caret is behind what was just pasted, so the second copy follows the first, with a note
	// of its own.
	run('Paste');
	expect(text()).toEqual([' two1 two2one3', '1 note 8', '2 note 8', '3 note 3']);
	run('Undo');
	expect(text()).toEqual(moved);
	const other = open('six');
	other.view.copied = view.copied;
	other.run('Paste');
	expect(other.text()).toEqual([' two1six', '1 note 8']);
	const merge = { MergeFormatting: { type: 'boolean', value: true } };
	// `run` passes no arguments, so this one is called directly.
	commands.get('.vyx:Paste')!(other.view as never, merge);
	expect(other.text()).toEqual([' two1 two2six', '1 note 8', '2 note 8']);
});

test('on slides, notes stand in brackets behind their words, by whatever way these come', () => {
	const { view, run } = open(
		'We gave tea<sup>1</sup> at nine<sup>2</sup>\n<sup>1</sup> with <b>milk</b>\n<font style="font-size: 10pt">and sugar</font>\n<sup>2</sup> ',
	);
	// Keeps just the first line that is sent; later ones are ignored.
	let sent = '';
	view.client = { send: (line) => (sent ||= line), sendBinary() {} };
	// Ends at 20, behind "nine" but before its number. Only the first note comes along, and its
	// two paragraphs are joined by a blank in the brackets.
	view.select({ from: { paragraph: 0, offset: 8 }, to: { paragraph: 0, offset: 20 } });
	const formats = ['text/html', 'text/plain'];
	sendSelectedText(view, { mimetype: formats.join() });
	const content = textSelectionContent.read(sent);
	run('Copy');
	const deck = new SlidesDocument('presentation', 'test', 'Tea\nAt ten\n', () => 1);
	const other = deck.join({ send() {}, sendBinary() {} }, undefined);
	const ways = [
		() => paste(other, view.copied),
		...formats.map((mimetype) => () => pasteIntoText(other, { mimetype }, Buffer.from(content[mimetype]))),
		() => pasteIntoText(other, { mimetype: 'text/html', merge: true }, Buffer.from(content['text/html'])),
	];
	for (const way of ways) {
		other.write(other.slide.ownText, { paragraph: 1, offset: 3 });
		way();
		expect(deck.write()).toMatch(/^Tea\nAt tea \(with (<b>)?milk(<.b>)? and sugar\) at nineten\n$/);
		// Puts the slide back, so that the next way starts from "At ten" again.
		other.history.undo();
	}
});

test('notes stay whole, whatever is done in them', () => {
	const { view, text, run } = open('one two');
	for (const offset of [3, 8]) {
		view.moveTo({ paragraph: 0, offset });
		insertNote(view);
		type(view, readPlain('note'));
	}
	// The caret is in the second note, where neither another note nor a table may begin.
	expect([run('InsertFootnote'), run('InsertTable')]).toEqual([false, false]);
	view.copied = readStored('<p columns=2>a\tb\n<p columns=2>c\td');
	run('Paste');
	expect(text()).toEqual(['one1 two2', '1 note', '2 notea\tb', 'c\td']);
	run('Undo');
	// From the text into the first note, which stays, while the second one goes.
	view.select({ from: { paragraph: 0, offset: 4 }, to: { paragraph: 1, offset: 4 } });
	// The selection begins behind the first number and holds the second. It ends within "1 note",
	// which keeps all its letters nevertheless.
	type(view, readPlain('!'));
	expect(text()).toEqual(['one1!', '1 note']);
	// Covers the whole line, number included, yet only what the note says is replaced.
	view.select({ from: { paragraph: 1, offset: 0 }, to: { paragraph: 1, offset: 6 } });
	type(view, readPlain('new'));
	expect(text()).toEqual(['one1!', '1 new']);
	// The phrase is found only in the numbers of the note, and these can't be replaced.
	replaceAll(view, findAll(view.text, { phrase: '1' }), '2');
	expect(text()).toEqual(['one1!', '1 new']);
});

test('Select All means the text: its notes come along, but are no items of its list', () => {
	const { view, text, run } = open('one<sup>1</sup>\n<sup>1</sup> note');
	run('SelectAll');
	run('DefaultBullet');
	expect(view.text.paragraphs.map(({ list }) => list)).toEqual(['bullets', undefined]);
	// Everything is still selected. An empty paragraph stays, since the note has gone with its
	// number.
	run('Cut');
	expect(text()).toEqual(['']);
	run('Paste');
	expect(text()).toEqual(['one1', '1 note']);
});
