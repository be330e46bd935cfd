/** Takes the look of one text over to others, which are chosen with the mouse. */

import { argumentIn } from '../../messages/arguments';
import { wordAt } from '../movement';
import { type ParagraphFormat, recordedMarks, wholeFormat } from '../TextModel';
import type { TextView } from '../TextView';
import { marksAtCaret } from '../writing/editing';
import { withOwnOf } from './letterLooks';
import { rowOf } from './paragraphLooks';

export interface Paintbrush {
	marks: number;
	/** Only of whole paragraphs. */
	paragraph?: ParagraphFormat;
	/** Goes on until it is put down. */
	isLasting: boolean;
}

/** Without a selection it takes the look of the whole paragraph. */
export function takeBrush(view: TextView, args?: unknown): void {
	const isLasting = argumentIn(args, 'PersistentCopy') === true;
	// A double click comes as a click too.
	if (view.brush && !isLasting) {
		view.brush = undefined;
		return;
	}
	const { from } = view.selection;
	view.brush = {
		marks: marksAtCaret(view),
		paragraph: view.hasSelection ? undefined : wholeFormat(view.text.paragraphs[from.paragraph]),
		isLasting,
	};
}

/** What is selected, or the word that was clicked, gets the look. */
export function paint(view: TextView): void {
	const { brush, history, text } = view;
	if (!brush) return;
	if (!brush.isLasting) view.brush = undefined;
	if (!view.hasSelection) view.select(wordAt(text, view.caret));
	const { from, to } = view.selection;
	history.close();
	const edit = history.edit('brush');
	const look = brush.paragraph;
	if (look) {
		text.formatParagraphs(edit, from.paragraph, to.paragraph, (paragraph) => ({
			...look,
			...rowOf(paragraph),
		}));
	}
	text.changeMarks(edit, from, to, (marks) => withOwnOf((marks & recordedMarks) | brush.marks, marks));
	history.close();
}
