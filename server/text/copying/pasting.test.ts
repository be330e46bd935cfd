/*
 * Pastes stored paragraphs at a caret in a real document and compares the whole text afterwards,
 * then once more after a single undo. That one undo is enough because paste closes the history
 * before and after its work, even where it inserts, formats and renumbers notes.
 */
import { expect, test } from 'vitest';
import { readStored, writeStored } from '../files/stored';
import { TextDocument } from '../TextDocument';
import { paste } from './pasting';

const table = '<p columns=2>a\tb\n<p columns=2>c\td';

// Each case gives a name, the stored text, the caret's paragraph and offset, what is pasted and
// the result. In results a bar parts paragraphs, an angle bracket stands for a tab and a number in
// square brackets for a note. Notes are numbered by their place: two that are pasted behind the
// first become 2 and 3, and the old 2 becomes 4.
test.each([
	[
		'a list in an empty line',
		'\nlast',
		0,
		0,
		'<p list=bullets>a\n<p list=bullets>b',
		'<p list=bullets>a|<p list=bullets>b|last',
	],
	['two lines in a sentence', '# one two', 0, 4, 'a\nb', '# one a|btwo'],
	['a table in an empty line', '', 0, 0, table, '<p columns=2>a>b|<p columns=2>c>d|'],
	['a table in a sentence', '## one two', 0, 4, table, '## one |<p columns=2>a>b|<p columns=2>c>d|## two'],
	['a table before a heading', '## one', 0, 0, table, '<p columns=2>a>b|<p columns=2>c>d|## one'],
	[
		'rows in a table',
		'<p columns=2>x\ty\nlast',
		0,
		1,
		table,
		'<p columns=2>x>y|<p columns=2>a>b|<p columns=2>c>d|last',
	],
	[
		'notes before others',
		'one<sup>1</sup> two<sup>2</sup>\n<sup>1</sup> a\n<sup>2</sup> b',
		0,
		4,
		' x<sup>1</sup> y<sup>2</sup>\n<sup>1</sup> c\n<sup>2</sup> d',
		'one[1] x[2] y[3] two[4]|[1 ]a|[2 ]c|[3 ]d|[4 ]b',
	],
	['notes in a text without', 'one\nlast', 0, 3, ' x<sup>1</sup>\n<sup>1</sup> c', 'one x[1]|last|[1 ]c'],
	[
		'words with a note from a cell',
		'one\nlast',
		0,
		3,
		'<p columns=2> x<sup>1</sup>\n<sup>1</sup> c',
		'one x[1]|last|[1 ]c',
	],
	['two lines in a cell', '<p columns=2>x\ty', 0, 1, 'a\tb\nc', '<p columns=2>xa b c>y'],
])('%s', (_, stored, paragraph, offset, pasted, expected) => {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	// The last line break is cut off before the others turn into bars, or each result would end in
	// one more.
	const text = () =>
		writeStored(document.text.paragraphs)
			.slice(0, -1)
			.replaceAll('\n', '|')
			.replaceAll('\t', '>')
			.replace(/(?:<p isNote=true>)?<font class="note"><sup>(.*?)<.sup><.font>/g, '[$1]');
	const before = text();
	view.moveTo({ paragraph, offset });
	paste(view, readStored(pasted));
	expect(text()).toBe(expected);
	view.history.undo();
	expect(text()).toBe(before);
});

test('rows that are pasted one after the other stand in that order', () => {
	const document = new TextDocument('test', readStored('<p columns=2>x\ty\nlast'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	// The caret isn't moved between the two: paste leaves it at the end of its last row, so the
	// next rows go below c and d instead of below x and y.
	for (const rows of [table, '<p columns=2>1\t2\n<p columns=2>3\t4']) paste(view, readStored(rows));
	expect(document.text.paragraphs.map(({ text }) => text)).toEqual([
		'x\ty',
		'a\tb',
		'c\td',
		'1\t2',
		'3\t4',
		'last',
	]);
});
