/*
 * Drives the handlers of mouse and caret messages with encoded lines, as a client would send them,
 * and checks what is selected and where the caret stands. Before each test a document of two
 * paragraphs is made anew and one view joins it, through a client that only records the lines it
 * is sent. Mouse events take their coordinates from the document's own layout, so the tests can
 * speak of paragraphs and offsets. Some tests also change the text between two messages, through a
 * second view or the typing handlers, to see that places follow.
 */
import { beforeEach, expect, test } from 'vitest';
import { invalidateCursor } from '../../src/protocol/cursors';
import { key, mouse, textCaret, textInput } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { readPlain, writePlain } from '../text/copying/html';
import { TextDocument } from '../text/TextDocument';
import type { Position } from '../text/TextModel';
import type { TextView as View } from '../text/TextView';
import { pointer } from './pointer';
import { typing } from './typing';

const sent: string[] = [];
const client = { send: (line: string) => sent.push(line), sendBinary() {} };
let document: TextDocument;
let view: View;

beforeEach(() => {
	sent.length = 0;
	document = new TextDocument('test', readPlain('one two three\nfour five six'), () => 1);
	view = document.join(client, undefined);
});

/** The mouse over the character behind an offset. */
function point(type: string, paragraph: number, offset: number, more = {}): void {
	// The step of one to the right and down moves the point off the caret's edge and onto the
	// character. `more` is spread last, so that a test can override the count, the buttons or the
	// modifier.
	const at: Position = { paragraph, offset };
	const [x, y] = document.layout.caretAt(at);
	const event = { type, x: x + 1, y: y + 1, count: 1, buttons: 1, modifier: 0, ...more };
	// Relies on the mouse handler being the first entry of `pointer`.
	pointer[0].handle(view, mouse.write(event), new Uint8Array());
}

const selected = () => writePlain(document.text.read(view.selection.from, view.selection.to));

// The drag runs from offset 5, inside "two", to offset 2, inside "four". One click keeps these
// exact offsets, two widen both ends to words, three to paragraphs.
test.each([
	[1, 'wo three\nfo'],
	[2, 'two three\nfour'],
	[3, 'one two three\nfour five six'],
])('a drag after %i clicks selects by its unit, to either side', (count, expected) => {
	point('buttondown', 0, 5, { count });
	point('move', 1, 2);
	expect(selected()).toBe(expected);
	point('buttonup', 1, 2);
	// With no button held a move only hovers, so the selection must survive it.
	point('move', 0, 0, { buttons: 0 });
	expect(selected()).toBe(expected);

	point('buttondown', 1, 2, { count });
	point('move', 0, 5);
	expect(selected()).toBe(expected);
});

test('Shift extends the selection, and the right button leaves it when it is pressed inside', () => {
	point('buttondown', 0, 4);
	point('buttondown', 1, 4, { modifier: 4096 });
	expect(selected()).toBe('two three\nfour');
	point('buttondown', 1, 1, { buttons: 4 });
	expect(selected()).toBe('two three\nfour');
	point('move', 0, 0, { buttons: 4 });
	// Offset 6 lies behind the selection's end at offset 4, so this press moves the caret and
	// drops the selection.
	point('buttondown', 1, 6, { buttons: 4 });
	expect(view.caret).toEqual({ paragraph: 1, offset: 6 });
	expect(view.hasSelection).toBe(false);
});

test('a drag goes on when somebody else removes the text where it began', () => {
	point('buttondown', 1, 12);
	// Leaves just "one". The drag began in a paragraph that is gone, so its start has to follow to
	// offset 3, and dragging to offset 1 then selects "ne".
	document.text.remove({}, { paragraph: 0, offset: 3 }, document.text.end);
	point('move', 0, 1);
	expect(selected()).toBe('ne');
});

test('clients put the caret into the text themselves, and hear where it is', () => {
	const handler = pointer.find(({ word }) => word === 'textcaret')!;
	const answerTo = (fields: object) => {
		// Emptied first, so that the caret found below can only come from this message.
		sent.length = 0;
		handler.handle(view, textCaret.write({ object: 2, paragraph: 0, index: 0, ...fields }), new Uint8Array());
		return invalidateCursor.read(sent.findLast((line) => line.startsWith(invalidateCursor.prefix))!);
	};
	const place = { object: 2, paragraph: 1, index: 4 };
	expect(answerTo({ ...place, anchorparagraph: 0, anchorindex: 8, sequence: 1 })).toMatchObject({
		...place,
		anchorParagraph: 0,
		anchorIndex: 8,
		inputSequence: 1,
	});
	expect(selected()).toBe('three\nfour');
	// What makes no sense, or is about another text, leaves the caret where it is.
	for (const wrong of [{ object: 7 }, { paragraph: -1 }, { index: 0.5 }]) {
		expect(answerTo({ ...wrong, sequence: 2 })).toMatchObject({ ...place, inputSequence: 2 });
	}
	// Places beyond the text are drawn back to its end: the last paragraph is 1, and "four five
	// six" has 13 characters.
	expect(answerTo({ paragraph: 9, index: 99, sequence: 3 })).toMatchObject({ paragraph: 1, index: 13 });
});

test('places are meant by what the client has seen of the text, and by what it has written since', () => {
	const bob = document.join(client, undefined);
	const handle = (who: View, line: string) => {
		const handler = [...typing, ...pointer].find(({ word }) => line.startsWith(`${word} `))!;
		handler.handle(who, line, new Uint8Array());
	};
	const write = (who: View, text: string) => handle(who, textInput.write({ id: '0', text }));
	// Taken before anybody types and used by `putCaret` unless a call overrides it, so her later
	// places refer to this state of the text.
	const { version } = document.drawnPage('t1', 0, view)!;
	const putCaret = (index: number, more = {}) =>
		handle(view, textCaret.write({ object: 2, paragraph: 1, index, version, ...more }));

	view.moveTo({ paragraph: 1, offset: 5 });
	write(view, 'AB');
	bob.moveTo({ paragraph: 1, offset: 4 });
	write(bob, '!!!');
	write(view, 'CD');
	handle(bob, key.write({ type: 'input', char: 13, key: VYXKey.RETURN }));
	write(bob, 'then ');
	// She sees "four ABCDfive six", and selects "six".
	putCaret(17, { anchorparagraph: 1, anchorindex: 14 });
	// Bob's "!!!", his paragraph break and "then " are unknown to her, so her offsets 14 to 17
	// must be carried over into paragraph 2. Her own "ABCD" is already counted in them.
	expect([selected(), view.caret.paragraph]).toEqual(['six', 2]);
	putCaret(2);
	expect(view.caret).toEqual({ paragraph: 1, offset: 2 });

	bob.moveTo({ paragraph: 1, offset: 0 });
	handle(bob, key.write({ type: 'input', char: 13, key: VYXKey.RETURN }));
	putCaret(0);
	// The old version makes paragraph 1 mean the one with "four", which Bob's break has pushed
	// down to 2. With the current version, the same numbers below mean the new empty paragraph.
	expect(view.caret).toEqual({ paragraph: 2, offset: 0 });
	const now = document.drawnPage('t1', 0, view)!.version;
	putCaret(0, { version: now });
	expect(view.caret).toEqual({ paragraph: 1, offset: 0 });
});

test('a caret that is put into an emoji stands before it', () => {
	document = new TextDocument('test', readPlain('a😀b'), () => 1);
	view = document.join(client, undefined);
	// The emoji takes two UTF-16 units, offsets 1 and 2, so index 2 falls between its halves. The
	// caret has to go back to 1, or the typed "x" would split the pair.
	const caret = textCaret.write({ object: document.objectId, paragraph: 0, index: 2 });
	pointer.find(({ word }) => word === textCaret.prefix)!.handle(view, caret, new Uint8Array());
	typing[0].handle(view, textInput.write({ id: '0', text: 'x' }), new Uint8Array());
	expect(document.write()).toBe('ax😀b\n');
});
