/** Breaks paragraphs into lines. Lengths are twips; across, they are measured from the left end of the lines. */

import { type ParagraphStyle, sliceRuns, type TextParagraph } from '../text/TextModel';
import { ASCENT, DESCENT, widthOf } from './fonts';

export const LINE_WIDTH = 9360;
const TAB = 720;
/** Letters may reach this far out of the rectangle of their line. */
export const OVERHANG = 60;

export interface StyleMetrics {
	size: number;
	/** Marks that the style adds to the text's own. */
	marks: number;
	lineHeight: number;
	/** Room above and below the paragraph; none above at the top of a page. */
	above: number;
	below: number;
}

const styles: Record<ParagraphStyle, StyleMetrics> = {
	title: { size: 560, marks: 1, lineHeight: 680, above: 0, below: 280 },
	heading: { size: 320, marks: 1, lineHeight: 400, above: 240, below: 80 },
	text: { size: 240, marks: 0, lineHeight: 310, above: 0, below: 140 },
};

export interface Line {
	/** The offsets of its text in the paragraph. */
	start: number;
	end: number;
	/** Where it stands in the document, once it is on a page. */
	top: number;
}

/** A paragraph in its lines. */
export interface Block {
	paragraph: TextParagraph;
	metrics: StyleMetrics;
	lines: Line[];
}

export function breakIntoLines(paragraph: TextParagraph): Block {
	const metrics = styles[paragraph.style];
	const lines: Line[] = [];
	let start = 0;
	let offset = 0;
	let x = 0;
	/** The last place where the line may end, and how far the text before it reaches. */
	let possibleEnd = { offset: 0, x: 0 };
	for (const { text, marks } of paragraph.runs) {
		for (const character of text) {
			const isBlank = character === ' ' || character === '\t';
			const before = { offset, x };
			x = advance(x, character, marks, metrics);
			// Blanks at the end of a line hang over the margin.
			if (x > LINE_WIDTH && !isBlank && offset > start) {
				const end = possibleEnd.offset > start ? possibleEnd : before;
				lines.push({ start, end: end.offset, top: 0 });
				start = end.offset;
				x -= end.x;
			}
			offset += character.length;
			if (isBlank || '-–—'.includes(character)) possibleEnd = { offset, x };
		}
	}
	lines.push({ start, end: offset, top: 0 });
	return { paragraph, metrics, lines };
}

/** Where the pen is behind a character. */
function advance(x: number, character: string, marks: number, metrics: StyleMetrics): number {
	if (character === '\t') return (Math.floor(x / TAB) + 1) * TAB;
	return x + widthOf(character, marks | metrics.marks, metrics.size);
}

export interface Letter {
	character: string;
	marks: number;
	/** Where the letter begins and ends. */
	left: number;
	right: number;
}

/** The letters of a line, up to an offset of the paragraph. */
export function* lettersOf(
	{ paragraph, metrics }: Block,
	{ start, end }: Line,
	until = end,
): Generator<Letter> {
	let left = 0;
	for (const { text, marks } of sliceRuns(paragraph.runs, start, until)) {
		for (const character of text) {
			const right = advance(left, character, marks, metrics);
			yield { character, marks, left, right };
			left = right;
		}
	}
}

/** How far the text of a line reaches, up to an offset of the paragraph. */
export function reachOf(block: Block, line: Line, until = line.end): number {
	let reach = 0;
	for (const { right } of lettersOf(block, line, until)) reach = right;
	return reach;
}

/** The last place for a caret in a line. Behind it, where the text goes on, stands the start of the next line. */
export function lastOffset(block: Block, line: Line): number {
	if (line === block.lines.at(-1)) return line.end;
	const last = [...lettersOf(block, line)].at(-1)!;
	return line.end - last.character.length;
}

/** The offset whose place in the line is nearest to x. */
export function offsetAt(block: Block, line: Line, x: number): number {
	let offset = line.start;
	for (const { character, left, right } of lettersOf(block, line, lastOffset(block, line))) {
		if (x < (left + right) / 2) break;
		offset += character.length;
	}
	return offset;
}

/** How far below the top of a line its letters stand. */
export function baselineOf({ lineHeight, size }: StyleMetrics): number {
	return (lineHeight - (ASCENT + DESCENT) * size) / 2 + ASCENT * size;
}
