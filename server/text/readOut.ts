/** What screen readers are told: the paragraph with the caret, and the place of caret and selection in it. */

import {
	a11yCaretChanged,
	a11yFocusChanged,
	a11yFocusedParagraph,
	a11yTextSelectionChanged,
	type TextFormat,
} from '../../src/protocol/accessibility';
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
	const end = to.paragraph > index ? content.length : to.offset;
	const place = [position, start, end].join();

	const first = Math.max(0, index - AROUND);
	const before = paragraphs.slice(first, index);
	const after = paragraphs.slice(index + 1, index + 1 + AROUND);
	const texts = JSON.stringify(
		[...before, { style, runs }, ...after].map(({ style, runs }) => [style, runs]),
	);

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
				before: before.map(({ text }) => text),
				beforeLevels: before.map(levelOf),
				beforeRects: before.map((_, i) => rectangleOf(view, first + i)),
				after: after.map(({ text }) => text),
				afterLevels: after.map(levelOf),
				afterRects: after.map((_, i) => rectangleOf(view, index + 1 + i)),
			}),
		);
		if (!answersInput) return;
	} else if (last.place === place && !answersInput) return;
	if (start === end) client.send(a11yCaretChanged.write({ position, inputSequence }));
	else client.send(a11yTextSelectionChanged.write({ start, end, inputSequence }));
}

function levelOf({ style }: Pick<Paragraph, 'style'>): number {
	return style === 'text' ? 0 : style === 'title' ? 1 : 2;
}

function formatsOf(runs: readonly Run[]): TextFormat[] {
	let end = 0;
	return runs.flatMap(({ text, marks }) => {
		const start = end;
		end += text.length;
		const has = (mark: number) => (marks & mark) !== 0 || undefined;
		const format = { bold: has(Mark.bold), italic: has(Mark.italic), underline: has(Mark.underline) };
		return format.bold || format.italic || format.underline ? [{ start, end, ...format }] : [];
	});
}

function rectangleOf({ layout, text }: TextView, paragraph: number): string {
	const [from, to] = [0, text.paragraphs[paragraph].text.length].map((offset) => ({ paragraph, offset }));
	const boxes = [layout.caretAt(from), ...layout.selectionBetween(from, to)];
	const [left, top] = [0, 1].map((side) => Math.min(...boxes.map((box) => box[side])));
	const [right, bottom] = [0, 1].map((side) => Math.max(...boxes.map((box) => box[side] + box[side + 2])));
	return [left, top, right - left, bottom - top].join();
}
