/** What screen readers are told: the paragraph with the caret, and the place of caret and selection in it. */

import {
	a11yCaretChanged,
	a11yFocusChanged,
	a11yFocusedParagraph,
	a11yTextSelectionChanged,
	type Heading,
	type TextFormat,
} from '../../src/protocol/accessibility';
import { webAddresses } from './fields/links';
import { paragraphStyles } from './looks/paragraphStyles';
import { pictureCharacters } from './pictures/pictures';
import { Mark, type Paragraph, type Run } from './TextModel';
import type { TextView } from './TextView';

/** How many paragraphs on each side can be read on. */
const AROUND = 3;

/** The answer to input names its number even where nothing has changed. */
export function tellOfParagraph(view: TextView, answersInput: boolean): void {
	const { client, told, inputSequence, caret, selection } = view;
	const { paragraph: index, offset: position } = caret;
	const { paragraphs } = view.text;
	const { text: content, style, runs } = paragraphs[index];
	const { from, to } = selection;
	// Of a selection that goes on elsewhere, the part in this paragraph.
	const start = from.paragraph < index ? 0 : from.offset;
	// A selection from offset 4 here into the next paragraph, in 10 characters of text, gives 4 to
	// 10.
	const end = to.paragraph > index ? content.length : to.offset;
	const place = [position, start, end].join();

	// Near the beginning there are fewer than three before: for index 1 this is 0, and one
	// paragraph is sent. The rectangles below count from here too.
	const first = Math.max(0, index - AROUND);
	const before = paragraphs.slice(first, index);
	const after = paragraphs.slice(index + 1, index + 1 + AROUND);
	// Compared by value, so that another look of a run counts as a change just as other letters
	// do, in the neighbours as well.
	const texts = JSON.stringify(
		[...before, { style, runs }, ...after].map(({ style, runs }) => [style, runs]),
	);

	// Has to be read before the next line replaces it; without one, nothing has been told yet and
	// the first form is sent.
	const last = told.paragraph;
	told.paragraph = { index, texts, place };
	if (last?.index !== index || last.texts !== texts) {
		const form = last ? a11yFocusChanged : a11yFocusedParagraph;
		client.send(
			form.write({
				content,
				position,
				start,
				end,
				headingLevel: levelOf({ style }),
				formats: formatsOf(runs),
				changes: stretchesOf(runs).filter(({ marks }) => marks & (Mark.inserted | Mark.deleted)),
				links: matchesIn(content, webAddresses),
				images: matchesIn(content, pictureCharacters).map(({ start: position, end }) => ({ position, end })),
				area: { lines: linesOf(view) },
				before: before.map(({ text }) => text),
				beforeLevels: before.map(levelOf),
				beforeRects: before.map((_, i) => rectangleOf(view, first + i)),
				after: after.map(({ text }) => text),
				afterLevels: after.map(levelOf),
				afterRects: after.map((_, i) => rectangleOf(view, index + 1 + i)),
			}),
		);
		// The paragraph was sent with its caret and selection, but without the number of the
		// input, which only the messages below carry.
		if (!answersInput) return;
	} else if (last.place === place && !answersInput) return;
	if (start === end) client.send(a11yCaretChanged.write({ position, inputSequence }));
	else client.send(a11yTextSelectionChanged.write({ start, end, inputSequence }));
}

/**
 * Zero counts as no heading in `headingsOf`.
 */
function levelOf({ style }: Pick<Paragraph, 'style'>): number {
	return paragraphStyles[style].level;
}

function formatsOf(runs: readonly Run[]): TextFormat[] {
	return stretchesOf(runs).flatMap(({ start, end, marks }) => {
		const has = (mark: number) => (marks & mark) !== 0 || undefined;
		const format = { bold: has(Mark.bold), italic: has(Mark.italic), underline: has(Mark.underline) };
		return format.bold || format.italic || format.underline ? [{ start, end, ...format }] : [];
	});
}

/**
 * Offsets add up over the runs: "ab" and "cde" give 0 to 2 and 2 to 5.
 */
function stretchesOf(runs: readonly Run[]): { start: number; end: number; marks: number }[] {
	let end = 0;
	return runs.map(({ text, marks }) => {
		const start = end;
		end += text.length;
		return { start, end, marks };
	});
}

/**
 * The pattern needs its g flag, or `matchAll` throws. It works on a copy of the pattern, so a
 * shared one keeps its `lastIndex`. A picture is two UTF-16 units long, so its end is its start
 * plus 2.
 */
function matchesIn(text: string, pattern: RegExp): { start: number; end: number }[] {
	return Array.from(text.matchAll(pattern), ({ 0: match, index }) => ({
		start: index,
		end: index + match.length,
	}));
}

/** Where the lines of the paragraph with the caret begin, but for the first one. */
function linesOf({ layout, text, caret: { paragraph } }: TextView): number[] {
	const { length } = text.paragraphs[paragraph].text;
	const starts: number[] = [];
	for (let offset = 0; ; ) {
		const { end } = layout.endsOfLineAt({ paragraph, offset });
		// One past the end of this line, to be answered with the line that follows.
		const next = layout.endsOfLineAt({ paragraph, offset: end.offset + 1 }).start;
		// The last condition makes sure that each round gets further; a line that began no later
		// would keep the loop going forever.
		if (end.offset >= length || next.paragraph !== paragraph || next.offset <= offset) return starts;
		offset = next.offset;
		starts.push(offset);
	}
}

export function headingsOf(view: TextView): { headings: Heading[] } {
	// Filtered within `flatMap`, so that the index is still that of the paragraph in the whole
	// text, which its rectangle needs.
	const headings = view.text.paragraphs.flatMap(({ text, style }, index) =>
		levelOf({ style }) ? [{ text, level: levelOf({ style }), rectangle: rectangleOf(view, index) }] : [],
	);
	return { headings };
}

function rectangleOf({ layout, text }: TextView, paragraph: number): string {
	const [from, to] = [0, text.paragraphs[paragraph].text.length].map((offset) => ({ paragraph, offset }));
	// The box of the caret keeps the list from being empty, when the smallest of no numbers would
	// be Infinity.
	const boxes = [layout.caretAt(from), ...layout.selectionBetween(from, to)];
	const [left, top] = [0, 1].map((side) => Math.min(...boxes.map((box) => box[side])));
	// The third and fourth numbers of a box are its sizes: 10,20,0,15 and 10,20,200,30 reach to
	// 210 and 50, and give "10,20,200,30".
	const [right, bottom] = [0, 1].map((side) => Math.max(...boxes.map((box) => box[side] + box[side + 2])));
	return [left, top, right - left, bottom - top].join();
}
