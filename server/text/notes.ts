/** Notes: a raised number in the text, and the same before what it says, at the end of the document. */

import { withLook } from './letterLooks';
import { Mark, type Paragraph, type TextModel } from './TextModel';
import type { TextView } from './TextView';
import { insertParagraphs } from './wholeParagraphs';

/** Points. */
const SIZE = 10;

/** They stand together behind the text. */
function countNotes({ paragraphs }: TextModel): number {
	const isNote = ({ runs: [first] }: Paragraph) =>
		first !== undefined && (first.marks & Mark.superscript) !== 0 && /^\d+$/.test(first.text);
	return paragraphs.length - 1 - paragraphs.findLastIndex((paragraph) => !isNote(paragraph));
}

/** The caret goes to the note. */
export function insertNote(view: TextView): void {
	const { text, history } = view;
	const number = String(countNotes(text) + 1);
	const raised = { text: number, marks: Mark.superscript };
	const small = withLook(0, { size: SIZE });
	const note: Paragraph = {
		style: 'text',
		runs: [
			{ text: number, marks: small | Mark.superscript },
			{ text: ' ', marks: small },
		],
	};
	history.close();
	const edit = history.edit('note');
	insertParagraphs(text, edit, text.paragraphs.length, [note]);
	text.insert(edit, view.selection.to, [{ style: 'text', runs: [raised] }]);
	history.close();
	view.moveTo(text.end);
}

export const noteCommands: [name: string, run: (view: TextView) => void][] = [
	['.vyx:InsertFootnote', insertNote],
	['.vyx:InsertEndnote', insertNote],
];
