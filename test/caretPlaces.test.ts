/** Where the page takes the caret by itself, the server would have taken it, too. */

import { expect, test } from 'vitest';
import { drawnText } from '../server/layout/primitives';
import { readPlain } from '../server/text/copying/html';
import { readStored } from '../server/text/files/stored';
import { nextCharacter, nextWordStart, previousCharacter, previousWord } from '../server/text/movement';
import { TextDocument } from '../server/text/TextDocument';
import { comparePositions, type Paragraph, type Position } from '../server/text/TextModel';
import { ObjectText } from '../src/app/vector/carets/ObjectText';
import { paragraphAt, stepByCharacter, stepByWord, wordAt } from '../src/app/vector/carets/textSteps';
import type { TextPosition } from '../src/core/app';
import { TextMeasurer } from '../src/vector/typing/TextMeasurer';

/**
 * The page calls the place within a paragraph `index`, the server calls it `offset`. An unknown
 * place stays undefined, so that tests can tell it from a wrong one.
 */
const toPosition = (place?: TextPosition): Position | undefined =>
	place && { paragraph: place.paragraph, offset: place.index };

function write(...paragraphs: string[]) {
	return open(readPlain(paragraphs.join('\n')));
}

function open(content: Paragraph[]) {
	// Both sides start from one layout: the server's own methods are asked on `layout`, and
	// `known` is built from the primitives drawn from it. With no shift and a scale of 1, their
	// coordinates can be compared directly.
	const { text, layout } = new TextDocument('notes.txt', content, () => 1);
	const primitives = [drawnText(layout, { left: 0, top: 0, scale: 1 })];
	const known = ObjectText.collect([{ entry: { id: 2, primitives } }], new TextMeasurer(() => 0))!;
	const places = text.paragraphs.flatMap(({ text }, paragraph) =>
		Array.from({ length: text.length + 1 }, (_, index) => ({ paragraph, index })),
	);
	return { text, layout, known, places };
}

/**
 * The second paragraph has 376 characters, to have places in long text, and the empty one has to
 * be crossed by steps and lines as well.
 */
const plain = [
	'A title',
	'Words of many lengths, and a few more of them. '.repeat(8),
	'A tab\tbetween, and é, and 3 more.',
	'',
	'Behind an empty one.',
];

test('a press leads to the same place, and so do Up and Down; the caret shows there', () => {
	const { layout, known, places } = write(...plain);
	for (const place of places) {
		const position = toPosition(place)!;
		const [x, y, , height] = layout.caretAt(position);
		const { x: ownX, ...own } = known.geometryOf(place)!;
		// The upper edge and the height have to match exactly. Only the horizontal place may
		// differ, by less than 2.
		expect(own).toEqual({ top: y, height });
		expect(Math.abs(ownX - x)).toBeLessThan(2);
		// Presses beside the caret and on it, at half its height. The places have to be exactly
		// the same, so the tolerance above must not lead to a neighbouring character.
		for (const at of [x - 50, x, x + 50]) {
			expect(toPosition(known.caretAtPoint(at, y + height / 2))).toEqual(
				layout.positionAt(at, y + height / 2),
			);
		}
		for (const step of [-1, 1] as const) {
			const next = toPosition(known.caretOnNextLine(known.runAt(place)!, x, step));
			const expected = layout.positionInNextLine(position, x, step);
			// Where the page knows no further line it gives nothing. The server has to stay at the
			// old position there, which is what the fallback stands for.
			expect(next ?? position).toEqual(expected);
		}
	}
});

test('Up and Down in a table lead to the same place or wait for the server', () => {
	// The tabs separate three cells: a short one, one with 96 characters and an empty one. Two
	// such rows follow each other, so steps lead from row to row as well as into and out of the
	// table.
	const row = `<p columns=3>One cell\t${'with many words '.repeat(6)}\t`;
	const { layout, known, places } = open(readStored(['before', row, row, 'behind'].join('\n')));
	for (const place of places) {
		const position = toPosition(place)!;
		const [x] = layout.caretAt(position);
		for (const step of [-1, 1] as const) {
			const next = toPosition(known.caretOnNextLine(known.runAt(place)!, x, step));
			// Having no answer is allowed in a table, a wrong answer isn't.
			if (next) expect(next).toEqual(layout.positionInNextLine(position, x, step));
		}
	}
});

test('steps lead to the same place, where one is known', () => {
	const { text, known, places } = write(...plain, 'A family 👩‍👩‍👧, a flag 🇫🇷 and 😀.', '\tA tab first.');
	// Each row pairs a step of the page with its direction and the server's function that it has
	// to agree with. The emoji consist of several UTF-16 units, so some of the places tried lie
	// inside one.
	const steps = [
		[stepByCharacter, -1, previousCharacter],
		[stepByCharacter, 1, nextCharacter],
		[stepByWord, -1, previousWord],
		[stepByWord, 1, nextWordStart],
	] as const;
	// Only where the server arrives at the very start or end of the text may the page give no
	// answer. Anywhere else a missing answer fails the comparison below.
	const unknown = [{ paragraph: 0, offset: 0 }, text.end];
	for (const place of places) {
		for (const [step, direction, ofServer] of steps) {
			const expected = ofServer(text, toPosition(place)!);
			const next = toPosition(step(known, place, direction));
			if (next || !unknown.some((end) => comparePositions(end, expected) === 0))
				expect(next).toEqual(expected);
		}
	}
});

test('two presses select a word or blanks, three a paragraph, where the server has no rules of its own', () => {
	const { known } = write('Two  words, 学校 end');
	const word = (index: number) => {
		const selected = wordAt(known, { paragraph: 0, index });
		return selected && [selected.anchor.index, selected.caret.index];
	};
	// Index 1 lies in "Two" (0 to 3), 4 in the two blanks (3 to 5), 7 in "words" without its comma
	// (5 to 10) and 17 in "end" (15 to 18). The comma at 10, the Chinese characters at 13 and the
	// end of the text at 18 are left to the server.
	expect([1, 4, 7, 10, 13, 17, 18].map(word)).toEqual([
		[0, 3],
		[3, 5],
		[5, 10],
		undefined,
		undefined,
		[15, 18],
		undefined,
	]);
	const paragraph = { anchor: { paragraph: 0, index: 0 }, caret: { paragraph: 0, index: 18 } };
	expect(paragraphAt(known, { paragraph: 0, index: 4 })).toEqual(paragraph);
	// The text has a single paragraph, so index 1 names none.
	expect(paragraphAt(known, { paragraph: 1, index: 0 })).toBeUndefined();
	// A selection made backwards has its anchor behind the caret and still covers the same area.
	expect(known.selectionRectangles(paragraph.anchor, paragraph.caret)).toEqual(
		known.selectionRectangles(paragraph.caret, paragraph.anchor),
	);
});
