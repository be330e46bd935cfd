/*
 * Runs the commands for contents, notes, tables and recorded changes on whole documents, and
 * compares the text that results. Each test opens stored text, puts the caret somewhere, runs
 * commands by name or presses keys, and reads all paragraphs, those of the notes included. The
 * steps build on each other: offsets count the numbers that earlier steps have put into the text,
 * and Undo takes back what went before.
 */
import { expect, test } from 'vitest';
import { VYXKey } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { pressKey } from '../messages/typing';
import { changeCommands } from './changes';
import { contentsCommands } from './contents';
import { removeSelection, type } from './editing';
import { readPlain } from './html';
import { insertNote, noteCommands } from './notes';
import type { PageView } from './pageSetup';
import { readStored, writeStored } from './stored';
import { TextDocument } from './TextDocument';
import { tableCommands } from './tables';

const commands = new Map<string, (view: PageView) => unknown>([
	...contentsCommands,
	...noteCommands,
	...tableCommands,
	...changeCommands,
]);

function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined) as PageView;
	return {
		view,
		// Only the first tab of a paragraph is replaced, which is enough for the one between a
		// heading and its page.
		text: () => document.text.paragraphs.map(({ text }) => text.replace('\t', ' … ')),
		stored: () => writeStored(document.text.paragraphs),
		// A name that no list has throws here, so a misspelt command can't pass unnoticed.
		run: (name: string) => commands.get(`.vyx:${name}`)!(view),
	};
}

test('the contents name each heading with its page, also after the text has changed', () => {
	const { view, text, run } = open('# Title\ntext\n## One\n<p startsPage=true>### Two');
	view.moveTo({ paragraph: 1, offset: 4 });
	run('InsertMultiIndex');
	expect(text()).toEqual(['Title', 'text', 'One … 1', 'Two … 2', 'One', 'Two']);
	// Emptied directly in the text and not through the view's history: the two Undos below take
	// back the update and the insertion of the contents, while this heading stays empty.
	view.text.remove({}, { paragraph: 4, offset: 0 }, { paragraph: 4, offset: 3 });
	run('UpdateCurIndex');
	expect(text()).toEqual(['Title', 'text', 'Two … 2', '', 'Two']);
	view.history.undo();
	view.history.undo();
	expect(text()).toEqual(['Title', 'text', '', 'Two']);
});

test('notes are numbered, and stand together at the end', () => {
	const { view, stored, run } = open('one two');
	// The second offset counts the first number: "one1 two" has 8 characters, so 8 is its end.
	for (const offset of [3, 8]) {
		view.moveTo({ paragraph: 0, offset });
		run('InsertFootnote');
	}
	const note = (number: number) =>
		`<font style="font-size: 10pt"><sup>${number}</sup></font><font style="font-size: 10pt"> </font>`;
	expect(stored()).toBe(`one<sup>1</sup> two<sup>2</sup>\n${note(1)}\n${note(2)}\n`);
	// The caret goes into the new note, behind its number and the blank, ready for typing.
	expect(view.caret).toEqual({ paragraph: 2, offset: 2 });
});

test('notes have the numbers of their order, whoever takes back theirs', () => {
	const { view, text, run } = open('one two six');
	// A second person in the same document, whose Undo takes back only their own note.
	const other = (view.document as TextDocument).join({ send() {}, sendBinary() {} }, undefined);
	view.moveTo({ paragraph: 0, offset: 7 });
	run('InsertFootnote');
	// This note is inserted later but stands earlier in the text, so it becomes 1 and the first
	// one turns into 2.
	other.moveTo({ paragraph: 0, offset: 3 });
	insertNote(other);
	expect(text()).toEqual(['one1 two2 six', '1 ', '2 ']);
	view.history.undo();
	expect(text()).toEqual(['one1 two six', '1 ']);
	view.history.redo();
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
		// Gives the second note another paragraph, which must go and come back with it.
		if (offset === 8) pressKey(view, VYXKey.RETURN);
	}
	pressKey(view, VYXKey.END | VYXModifier.CTRL);
	// The end of the text is before the notes, though their paragraphs follow it in the same list.
	expect(view.caret.paragraph).toBe(0);
	const before = stored();
	// Right behind the 2 in "one1 two2 m3". Backspace takes the number and both paragraphs of its
	// note, and the third note becomes 2.
	view.moveTo({ paragraph: 0, offset: 9 });
	pressKey(view, VYXKey.BACKSPACE);
	expect(text()).toEqual(['one1 two m2', '1 note 3', '2 note 11']);
	expect(view.caret).toEqual({ paragraph: 0, offset: 8 });
	view.history.undo();
	expect(stored()).toBe(before);
	// What is cut out may come back elsewhere.
	view.select({ from: { paragraph: 0, offset: 0 }, to: { paragraph: 0, offset: 5 } });
	removeSelection(view, 'cut');
	// The text and four paragraphs of notes: the first note stays although its number was cut.
	expect(text()).toHaveLength(5);
	// They go with a row, and with what was deleted for good.
	const table = open('<p columns=1>a\nb\nc');
	for (const paragraph of [0, 1, 2]) {
		table.view.moveTo({ paragraph, offset: 1 });
		table.run('InsertFootnote');
	}
	table.view.moveTo({ paragraph: 0, offset: 0 });
	table.run('DeleteRows');
	expect(table.text()).toEqual(['b1', 'c2', '1 ', '2 ']);
	table.run('TrackChanges');
	// The first press marks the letter b as deleted and the second its number. The note goes once
	// the changes are accepted.
	pressKey(table.view, VYXKey.DELETE);
	pressKey(table.view, VYXKey.DELETE);
	table.run('AcceptAllTrackedChanges');
	expect(table.text()).toEqual(['', 'c1', '1 ']);
	// It may be no number of a note at all.
	const area = open('m<sup>2</sup>\n<sup>1</sup> a\n<sup>2</sup> b');
	// The raised 2 here is a square, and the lines below only look like notes, so they must stay.
	area.view.moveTo({ paragraph: 0, offset: 2 });
	pressKey(area.view, VYXKey.BACKSPACE);
	expect(area.text()).toEqual(['m', '1 a', '2 b']);
	const carbon = open('m\n<sup>14</sup>C');
	carbon.view.moveTo({ paragraph: 1, offset: 2 });
	pressKey(carbon.view, VYXKey.BACKSPACE);
	// Only the 4 goes: 14 is no number of a note, which would be deleted whole.
	expect(carbon.text()).toEqual(['m', '1C']);
});
