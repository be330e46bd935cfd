/** Where letters stand in a line of a text that is read from the right, or from both sides. */

import makeBidi, { type EmbeddingLevels } from 'bidi-js';
import { widthOf } from './fonts';
import type { Letter } from './lines';

const bidi = makeBidi();
const LEFTWARD = /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufeff]/;

/** How deep each letter of a paragraph stands in text of the other direction; odd levels are read from the right. */
export type Levels = EmbeddingLevels['levels'];

export function isReadLeftward(letter = ''): boolean {
	return LEFTWARD.test(letter);
}

/** None where all is read from the left. */
export function levelsOf(text: string, isRightToLeft = false): Levels | undefined {
	if (!isRightToLeft && !LEFTWARD.test(text)) return undefined;
	return bidi.getEmbeddingLevels(text, isRightToLeft ? 'rtl' : 'ltr').levels;
}

/** Puts each letter where it is read; their order in the text stays. */
export function placeAsRead(
	letters: readonly Letter[],
	levels: Levels,
	isRightToLeft = false,
	/** Whether blanks at the end stand over the margin, on the left too. */
	hangs = true,
): Letter[] {
	const base = isRightToLeft ? 1 : 0;
	const behindWords = letters.findLastIndex(({ character }) => character !== ' ') + 1;
	const levelAt = letters.map(({ offset }, i) => (i < behindWords ? (levels[offset] ?? base) : base));
	const order = letters.map((_, i) => i);
	for (let level = Math.max(base, ...levelAt); level > 0; level--) {
		for (let start = 0; start < order.length; start++) {
			let end = start;
			while (end < order.length && levelAt[order[end]] >= level) end++;
			if (end - start > 1) order.splice(start, end - start, ...order.slice(start, end).reverse());
			start = Math.max(start, end);
		}
	}
	let x = letters[0]?.left ?? 0;
	if (isRightToLeft && hangs) for (const { left, right } of letters.slice(behindWords)) x -= right - left;
	const placed: Letter[] = [];
	for (const i of order) {
		const width = letters[i].right - letters[i].left;
		placed[i] = { ...letters[i], left: x, right: x + width, goesLeft: levelAt[i] % 2 === 1 };
		x += width;
	}
	return placed;
}

/** Of a text that is one line by itself: its first letter tells from which side it is read. */
export function lineAsRead(letters: Letter[]): Letter[] {
	const text = letters.map(({ character }) => character).join('');
	if (!LEFTWARD.test(text)) return letters;
	const { levels, paragraphs } = bidi.getEmbeddingLevels(text);
	return placeAsRead(letters, levels, paragraphs[0].level === 1, false);
}

const JOINING = /[\u0620-\u064a\u066e-\u06d3\u06fa-\u06ff]/;
/** They join only with the letter before them. */
const ENDING =
	/[\u0622-\u0625\u0627\u0629\u062f-\u0632\u0648\u0649\u0671-\u0673\u0675-\u0677\u0688-\u0699\u06c0\u06c3-\u06cb\u06cd\u06cf\u06d2\u06d3\u06d5]/;
const ALONE = '\u0621';
/** A stroke that only joins the letters beside it. */
const JOINER = '\u0640';

/** Each character, and what to measure: Arabic letters stand between joiners where they join, as they are narrower there. */
export function* shapesOf(text: string): Generator<[character: string, shape: string]> {
	if (!JOINING.test(text)) {
		for (const character of text) yield [character, character];
		return;
	}
	const letters = [...text];
	const joins = (letter: string | undefined) =>
		letter !== undefined && letter !== ALONE && JOINING.test(letter);
	for (const [i, letter] of letters.entries()) {
		const before = joins(letter) && joins(letters[i - 1]) && !ENDING.test(letters[i - 1]);
		const after = joins(letter) && !ENDING.test(letter) && joins(letters[i + 1]);
		yield [letter, `${before ? JOINER : ''}${letter}${after ? JOINER : ''}`];
	}
}

/** Without the joiners beside it. */
export function widthOfShape(shape: string, marks: number, size: number): number {
	const width = widthOf(shape, marks, size);
	const joiners = shape.includes(JOINER) ? shape.length - 1 : 0;
	return joiners ? width - joiners * widthOf(JOINER, marks, size) : width;
}
