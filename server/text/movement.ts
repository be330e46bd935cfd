/** From one place in a text to the next: characters and words as people see them. */

import { noteOf } from './looks/letterLooks';
import { Mark, type Paragraph, type Position, type Range, type TextModel } from './TextModel';
import type { TextView } from './TextView';

const characters = new Intl.Segmenter(undefined, { granularity: 'grapheme' });
const words = new Intl.Segmenter(undefined, { granularity: 'word' });

export function nextCharacter(text: TextModel, { paragraph, offset }: Position): Position {
	const current = text.paragraphs[paragraph].text;
	if (offset === current.length) return startOfNext(text, paragraph);
	return { paragraph, offset: characterEnd(current, offset) };
}

export function previousCharacter(text: TextModel, { paragraph, offset }: Position): Position {
	if (offset === 0) return endOfPrevious(text, paragraph);
	return { paragraph, offset: characterStart(text.paragraphs[paragraph].text, offset) };
}

/**
 * While changes are hidden, nobody sees the deleted letters: a key is never meant for them. The caret goes over those ahead
 * of it.
 */
export function passHidden(view: TextView, step: typeof nextCharacter | typeof previousCharacter): void {
	const { text, caret, layout } = view;
	let place: Position = caret;
	while (layout.hidesChanges) {
		const next = step(text, place);
		const [from, to] = next.offset < place.offset ? [next, place] : [place, next];
		if (next.paragraph !== place.paragraph || from.offset === to.offset) break;
		if (!text.read(from, to)[0].runs.every(({ marks }) => marks & Mark.deleted)) break;
		place = next;
	}
	if (place !== caret) view.moveTo(place, view.hasSelection);
}

/** Behind the character at a place of a text. */
export function characterEnd(text: string, offset: number): number {
	const character = characters.segment(text).containing(offset);
	return character ? character.index + character.segment.length : text.length;
}

/** Before the character that ends at a place of a text. */
export function characterStart(text: string, offset: number): number {
	return characters.segment(text).containing(offset - 1)?.index ?? 0;
}

/** The number of a note is no part of the word before it. */
function wordsOf({ runs }: Paragraph): string {
	return runs
		.map((run) => (noteOf(run) === undefined ? run.text : run.text.replace(/\d/g, '\ufffc')))
		.join('');
}

/** The start of the next word, or the end of the paragraph. */
export function nextWord(text: TextModel, { paragraph, offset }: Position): Position {
	const current = wordsOf(text.paragraphs[paragraph]);
	if (offset === current.length) return startOfNext(text, paragraph);
	for (const { index, segment } of words.segment(current)) {
		if (index > offset && segment.trim()) return { paragraph, offset: index };
	}
	return { paragraph, offset: current.length };
}

/** Where a caret goes from word to word. Behind the last word, it goes on to the next paragraph. */
export function nextWordStart(text: TextModel, from: Position): Position {
	const next = nextWord(text, from);
	const isBehindLastWord =
		next.paragraph === from.paragraph && next.offset === text.paragraphs[next.paragraph].text.length;
	return isBehindLastWord ? startOfNext(text, next.paragraph) : next;
}

export function previousWord(text: TextModel, { paragraph, offset }: Position): Position {
	if (offset === 0) return endOfPrevious(text, paragraph);
	let start = 0;
	for (const { index, segment } of words.segment(wordsOf(text.paragraphs[paragraph]))) {
		if (index >= offset) break;
		if (segment.trim()) start = index;
	}
	return { paragraph, offset: start };
}

/** The word at a place, or the blanks between two. */
export function wordAt(text: TextModel, { paragraph, offset }: Position): Range {
	const current = wordsOf(text.paragraphs[paragraph]);
	const word = words.segment(current).containing(Math.min(offset, current.length - 1));
	const index = word?.index ?? 0;
	return {
		from: { paragraph, offset: index },
		to: { paragraph, offset: index + (word?.segment.length ?? 0) },
	};
}

export function paragraphAt(text: TextModel, { paragraph }: Position): Range {
	return {
		from: { paragraph, offset: 0 },
		to: { paragraph, offset: text.paragraphs[paragraph].text.length },
	};
}

function startOfNext(text: TextModel, paragraph: number): Position {
	return paragraph + 1 < text.paragraphs.length ? { paragraph: paragraph + 1, offset: 0 } : text.end;
}

function endOfPrevious(text: TextModel, paragraph: number): Position {
	if (paragraph === 0) return { paragraph: 0, offset: 0 };
	return { paragraph: paragraph - 1, offset: text.paragraphs[paragraph - 1].text.length };
}
