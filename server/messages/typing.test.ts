/*
 * Presses keys in small documents and compares the text that results. Each row of the table starts
 * from the same two paragraphs, sends its keys as messages through the handler, and then types a
 * bar to show where the caret ended up. The last test calls `pressKey` directly and compares the
 * stored form instead, because plain text would not show bold or italic.
 */
import { expect, test } from 'vitest';
import { key } from '../../src/protocol/input';
import { VYXKey as K } from '../../src/protocol/keys';
import { VYXModifier } from '../../src/protocol/modifiers';
import { readPlain, writePlain } from '../text/copying/html';
import { readStored, writeStored } from '../text/files/stored';
import { TextDocument } from '../text/TextDocument';
import { type } from '../text/writing/editing';
import { pressKey, typing } from './typing';

const { SHIFT, CTRL } = VYXModifier;
/**
 * `typing` holds handlers for several messages; this picks the one for keys, so the rows also
 * cover how the message is read.
 */
const handler = typing.find(({ word }) => word === key.prefix)!;

/** A bar stands for the caret: it is typed at the end, in the place of what is selected. */
test.each<[string, number[], string]>([
	['arrows', [K.RIGHT, K.RIGHT, K.DOWN, K.LEFT], 'one two three\nf|our 😀 five'],
	['down in the last line', [K.DOWN, K.DOWN, K.DOWN], 'one two three\n|four 😀 five'],
	['from the end of a paragraph to the next', [K.END, K.RIGHT], 'one two three\n|four 😀 five'],
	['from the start of a paragraph to the one before', [K.DOWN, K.LEFT], 'one two three|\nfour 😀 five'],
	['words', [K.RIGHT | CTRL, K.RIGHT | CTRL, K.LEFT | CTRL], 'one |two three\nfour 😀 five'],
	['the ends of the text', [K.END | CTRL, K.HOME], 'one two three\n|four 😀 five'],
	['a page down', [K.PAGEDOWN, K.END], 'one two three\nfour 😀 five|'],
	['selecting words', [K.RIGHT | CTRL | SHIFT, K.RIGHT | CTRL | SHIFT], '|three\nfour 😀 five'],
	['selecting to the end', [K.RIGHT, K.END | CTRL | SHIFT], 'o|'],
	['an arrow ends a selection at its side', [K.END | SHIFT, K.LEFT], '|one two three\nfour 😀 five'],
	['everything', [K.A | CTRL], '|'],
	['Enter', [K.RIGHT | CTRL, K.RETURN], 'one \n|two three\nfour 😀 five'],
	['Backspace joins paragraphs', [K.DOWN, K.BACKSPACE], 'one two three|four 😀 five'],
	['Delete joins them too', [K.END, K.DELETE], 'one two three|four 😀 five'],
	['Backspace at the very start', [K.BACKSPACE, K.BACKSPACE | CTRL], '|one two three\nfour 😀 five'],
	['Delete at the very end', [K.END | CTRL, K.DELETE, K.DELETE | CTRL], 'one two three\nfour 😀 five|'],
	['a selection goes as a whole', [K.RIGHT | CTRL | SHIFT, K.DELETE], '|two three\nfour 😀 five'],
	['words go as a whole', [K.END, K.BACKSPACE | CTRL, K.BACKSPACE | CTRL], 'one |\nfour 😀 five'],
	[
		'half a character never stays',
		[K.END | CTRL, K.LEFT | CTRL, K.BACKSPACE, K.BACKSPACE],
		'one two three\nfour |five',
	],
])('%s', (_, codes, expected) => {
	let number = 0;
	const document = new TextDocument('test', readPlain('one two three\nfour 😀 five'), () => ++number);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	for (const code of codes) {
		handler.handle(view, key.write({ type: 'input', char: 0, key: code }), new Uint8Array());
	}
	// Typing replaces a selection, so the bar also shows what was selected: after Right and
	// Ctrl+Shift+End only "o|" is left.
	type(view, readPlain('|'));
	expect(writePlain(document.text.paragraphs)).toBe(expected);
});

test('who writes bold goes on so behind Enter, but not behind a heading', () => {
	const write = (stored: string) => {
		const document = new TextDocument('test', readStored(stored), () => 1);
		const view = document.join({ send() {}, sendBinary() {} }, undefined);
		// The second Enter leaves an empty paragraph between the two texts, so the look has to
		// outlast a paragraph without any characters.
		for (const code of [K.END, K.RETURN, K.RETURN]) pressKey(view, code);
		type(view, readPlain('next'));
		return writeStored(document.text.paragraphs).trimEnd();
	};
	// Bold is carried through the empty paragraph to "next". Behind the heading, neither its level
	// nor its italics go on.
	expect(write('<b>one</b>')).toBe('<b>one</b>\n\n<b>next</b>');
	expect(write('# <i>one</i>')).toBe('# <i>one</i>\n\nnext');
});
