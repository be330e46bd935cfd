/*
 * Drives a joined view of a fresh document with typing, deletions and keys, then compares the
 * stored text. The first test walks back through undo and forward again, the second breaks a
 * paragraph over a selection, and the third works beside letters that are marked as deleted but
 * hidden.
 */
import { expect, test } from 'vitest';
import { VYXKey } from '../../../src/protocol/keys';
import { pressKey, removeAround } from '../../messages/typing';
import { readPlain } from '../copying/html';
import { TextDocument } from '../TextDocument';
import { breakParagraph, type } from './editing';

/** A digit takes as many letters away. */
test.each([
	['an input method writes a word anew', 'にh1ほn1ん3日本g1ご1語', ['日本', '']],
	['a slip', 'one hellp1o', ['one ', '']],
	['nothing follows', 'hello1', ['hello', '']],
	['a whole word goes by and by', 'one111two', ['', 'one', '']],
	['older letters go too', 'one a2b', ['one', 'one a', 'one ']],
])('Undo after letters that were taken back: %s', (_, keys, expected) => {
	const document = new TextDocument('test', readPlain(''), () => 1);
	const { text } = document;
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	for (const key of keys) {
		if (/\d/.test(key)) removeAround(view, { before: Number(key), after: 0 });
		else type(view, readPlain(key));
	}
	const written = text.paragraphs[0].text;
	// Each entry of `expected` is the text after one more undo. `one a2b` leaves `oneb`: the first
	// undo takes back `b`, the second the removal of the blank and `a`, the third `a` itself.
	const texts = expected.map(() => {
		view.history.undo();
		return text.paragraphs[0].text;
	});
	expect(texts).toEqual(expected);
	while (view.history.redo());
	expect(text.paragraphs[0].text).toBe(written);
});

test('Enter in the place of a selection that ends in an empty item replaces it', () => {
	const lines = [
		{ style: 'text', runs: [{ text: 'one', marks: 0 }] } as const,
		{ style: 'text', list: 'bullets', runs: [] } as const,
	];
	const document = new TextDocument('test', lines, () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	view.select({ from: { paragraph: 0, offset: 1 }, to: document.text.end });
	breakParagraph(view);
	type(view, readPlain('x'));
	expect(document.text.paragraphs.map(({ text }) => text)).toEqual(['o', 'x']);
});

test('keys pass over deleted letters that nobody sees', () => {
	const document = new TextDocument('test', readPlain('one two three'), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	view.recordsAlone = true;
	view.select({ from: { paragraph: 0, offset: 4 }, to: { paragraph: 0, offset: 8 } });
	removeAround(view, { before: 1, after: 0 });
	view.recordsAlone = false;
	document.showChanges(false);
	const stored = () => document.text.paragraphs[0].text;
	view.moveTo({ paragraph: 0, offset: 9 });
	for (const key of [VYXKey.BACKSPACE, VYXKey.BACKSPACE]) pressKey(view, key);
	// The first Backspace takes the `t` before offset 9. The second passes over the four hidden
	// letters of `two ` and takes the blank before them, so the caret ends at 3.
	expect([stored(), view.caret.offset]).toEqual(['onetwo hree', 3]);
	pressKey(view, VYXKey.RIGHT);
	type(view, readPlain('T'));
	pressKey(view, VYXKey.LEFT);
	pressKey(view, VYXKey.LEFT);
	// RIGHT went past the hidden letters and `h`, so `T` came after `h`. Two steps left lead back
	// before `h`, which goes here.
	removeAround(view, { before: 0, after: 1 });
	expect(stored()).toBe('onetwo Tree');
});
