/**
 * From one place in a text to the next, as the server goes. What the client has of the text are the runs that show it:
 * where these don't tell for certain, there is no answer, and the server makes the move.
 */

import type { TextPosition } from '../../../core/app';
import { hasRightToLeft } from '../../../vector/typing/letters';
import { paragraphTextRuns } from '../../../vector/typing/paragraphText';
import type { TextRun } from '../../../vector/typing/TextRun';

export type Step = -1 | 1;

/** All runs of an object. A place where a caret was found has them, too. */
export interface KnownText {
	readonly objectRuns: readonly TextRun[];
}

export interface SelectedText {
	anchor: TextPosition;
	caret: TextPosition;
}

/** To make one takes some 5 ms, so each waits for the first step that needs it. */
const segmenters: { [Kind in 'grapheme' | 'word']?: Intl.Segmenter } = {};

function segmentsOf(text: string, granularity: 'grapheme' | 'word'): Intl.Segments {
	segmenters[granularity] ??= new Intl.Segmenter(undefined, { granularity });
	return segmenters[granularity].segment(text);
}

/** Of letters with their accents, flags and the like. */
export function graphemeBoundary(text: string, index: number, step: Step): number | undefined {
	if (step > 0 ? index >= text.length : index <= 0) return undefined;
	const found = segmentsOf(text, 'grapheme').containing(step > 0 ? index : index - 1);
	return found && found.index + (step > 0 ? found.segment.length : 0);
}

/** Below 0 when the first one stands before the other. */
export function compareCarets(a: TextPosition, b: TextPosition): number {
	return Math.sign(a.paragraph - b.paragraph || a.index - b.index);
}

export function stepByCharacter(known: KnownText, from: TextPosition, step: Step): TextPosition | undefined {
	const paragraph = paragraphOf(known, from.paragraph);
	if (!paragraph) return undefined;
	const next = graphemeBoundary(paragraph.text, from.index, step);
	return next === undefined ? stepByParagraph(known, from, step) : paragraph.placeAt(next);
}

export function stepByWord(known: KnownText, from: TextPosition, step: Step): TextPosition | undefined {
	const paragraph = paragraphOf(known, from.paragraph);
	if (!paragraph) return undefined;
	const { text, placeAt } = paragraph;
	const starts = Array.from(segmentsOf(text, 'word'))
		.filter(({ segment }) => segment.trim())
		.map(({ index }) => index);
	if (step > 0) {
		const next = starts.find((start) => start > from.index);
		return next === undefined ? stepByParagraph(known, from, step) : placeAt(next);
	}
	if (from.index === 0) return stepByParagraph(known, from, step);
	return placeAt(starts.findLast((start) => start < from.index) ?? 0);
}

/** To the start of the next one, or to the end of the one before. */
function stepByParagraph(known: KnownText, from: TextPosition, step: Step): TextPosition | undefined {
	const next = paragraphOf(known, from.paragraph + step);
	return next?.placeAt(step > 0 ? 0 : next.text.length);
}

/**
 * Where the server may split words by rules of its own, or by a dictionary: beside signs, and in scripts without blanks.
 */
export const engineSplitCharacters =
	/[!-/:-@[-`{-\u00bf\u00d7\u00f7\u0e00-\u0eff\u1000-\u109f\u1100-\u11ff\u1780-\u17ff\u2000-\u206f\u3000-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uac00-\ud7af\ud800-\udfff]/;

/** The word there, or the blanks between two. */
export function wordAt(
	known: KnownText,
	{ paragraph: number, index }: TextPosition,
): SelectedText | undefined {
	const paragraph = paragraphOf(known, number);
	const word = paragraph && segmentsOf(paragraph.text, 'word').containing(index);
	if (!word) return undefined;
	const { segment, isWordLike } = word;
	if (segment.trim() && (!isWordLike || engineSplitCharacters.test(segment))) return undefined;
	return paragraph.select(word.index, word.index + segment.length);
}

export function paragraphAt(known: KnownText, { paragraph: number }: TextPosition): SelectedText | undefined {
	const paragraph = paragraphOf(known, number);
	return paragraph?.select(0, paragraph.text.length);
}

interface KnownParagraph {
	text: string;
	/** Nothing where no run shows the place, as before a tab at the start. */
	placeAt(index: number): TextPosition | undefined;
	select(from: number, to: number): SelectedText | undefined;
}

/** Nothing where it isn't known, or where its letters don't follow each other from left to right. */
function paragraphOf({ objectRuns }: KnownText, paragraph: number): KnownParagraph | undefined {
	if (objectRuns.some((run) => run.rotated && run.paragraph === paragraph)) return undefined;
	const runs = paragraphTextRuns(objectRuns, paragraph);
	if (!runs.length || hasRightToLeft(runs[0].text)) return undefined;
	const placeAt = (index: number) =>
		runs.some(({ start, end }) => start <= index && index <= end) ? { paragraph, index } : undefined;
	return {
		text: runs[0].text,
		placeAt,
		select(from, to) {
			const [anchor, caret] = [placeAt(from), placeAt(to)];
			return anchor && caret && { anchor, caret };
		},
	};
}
