/*
 * Checks which places a search finds and what replacing them does to format, history and recorded
 * changes. Texts are given and compared in their stored form, so tags show the marks.
 */
import { expect, test } from 'vitest';
import { readStored, writeStored } from './files/stored';
import { findAll } from './search';
import { TextDocument } from './TextDocument';
import { replaceAll } from './writing/editing';

function open(text: string) {
	const document = new TextDocument('test', readStored(text), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	return { text: document.text, view, stored: () => writeStored(document.text.paragraphs).trimEnd() };
}

// The first phrase is in one, stone, One and oneé; the deleted one doesn't count, nor does toné.
// As a whole word only one and One are left, since é is a letter. The dot stands for itself.
test.each([
	['one', {}, 4],
	['One', { matchCase: true }, 1],
	['one', { wholeWords: true }, 2],
	['n.*', {}, 0],
	['', {}, 0],
])('"%s" with %j is there %i times', (phrase, options, count) => {
	const { text } = open('one stone\nOne <del>one</del> toné oneé\n');
	expect(findAll(text, { phrase, ...options })).toHaveLength(count);
});

test('what is replaced keeps its format, is undone in one step, and not found again while changes are recorded', () => {
	const { text, view, stored } = open('a b a <b>a</b>');
	const places = () => findAll(text, { phrase: 'a' });
	replaceAll(view, places(), 'the');
	expect(stored()).toBe('the b the <b>the</b>');
	view.history.undo();
	text.isTracking = true;
	replaceAll(view, places(), 'no');
	expect(stored()).toBe(
		'<del>a</del><ins>no</ins> b <del>a</del><ins>no</ins> <b><del>a</del></b><b><ins>no</ins></b>',
	);
	expect(places()).toEqual([]);
});
