/** Puts whole paragraphs into a text and takes them out. Those around them keep their formats. */

import type { Edit } from '../undo/edits';
import { type Paragraph, type Position, type TextModel, wholeFormat } from './TextModel';

const start: Position = { paragraph: 0, offset: 0 };

/** `at` is the place of the first one. */
export function insertParagraphs(
	text: TextModel,
	edit: Edit,
	at: number,
	paragraphs: readonly Paragraph[],
): void {
	const goesOn: Paragraph = { style: 'text', runs: [] };
	if (at > 0) text.insert(edit, endOf(text, at - 1), [goesOn, ...paragraphs]);
	else {
		text.insert(edit, start, [...paragraphs, ...text.read(start, start)]);
		text.formatParagraphs(edit, 0, 0, wholeFormat(paragraphs[0]));
	}
}

export function removeParagraphs(text: TextModel, edit: Edit, first: number, last: number): void {
	if (first > 0) text.remove(edit, endOf(text, first - 1), endOf(text, last));
	else {
		const next = text.paragraphs[last + 1];
		text.remove(edit, start, next ? { paragraph: last + 1, offset: 0 } : text.end);
		text.formatParagraphs(edit, 0, 0, wholeFormat(next ?? { style: 'text' }));
	}
}

function endOf({ paragraphs }: TextModel, paragraph: number): Position {
	return { paragraph, offset: paragraphs[paragraph].text.length };
}
