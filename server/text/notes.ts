/** Notes: a raised number in the text, and the same before what it says, at the end of the document. */

import { withLook } from './letterLooks';
import {
	comparePositions,
	Mark,
	type Paragraph,
	type Range,
	type Run,
	rangeIn,
	type TextModel,
} from './TextModel';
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

/** Of one, and no raised number of another kind: what is written behind it is plain. */
export function isNoteNumber(model: TextModel, { text, marks }: Run): boolean {
	return (marks & Mark.superscript) !== 0 && /^\d+$/.test(text) && Number(text) <= countNotes(model);
}

/** Where they stand in the text. Nothing when other raised numbers are among them, or they aren't in order. */
function findNumbers({ paragraphs }: TextModel, count: number): Range[] | undefined {
	const found = paragraphs.slice(0, paragraphs.length - count).flatMap(({ runs }, paragraph) => {
		let end = 0;
		return runs.flatMap(({ text, marks }) => {
			end += text.length;
			const isNumber = (marks & Mark.superscript) !== 0 && /^\d+$/.test(text);
			return isNumber ? [{ text, range: rangeIn(paragraph, end - text.length, text.length) }] : [];
		});
	});
	const areInOrder = found.length === count && found.every(({ text }, i) => text === String(i + 1));
	return areInOrder ? found.map(({ range }) => range) : undefined;
}

/** The caret goes to the note. Those behind it get the next numbers. */
export function insertNote(view: TextView): void {
	const { text, history } = view;
	const at = view.selection.to;
	const count = countNotes(text);
	const numbers = findNumbers(text, count);
	const before = numbers ? numbers.filter(({ to }) => comparePositions(to, at) <= 0).length : count;
	const small = withLook(0, { size: SIZE });
	const raised = (number: number, marks = 0) => ({ text: String(number), marks: marks | Mark.superscript });
	const note: Paragraph = { style: 'text', runs: [raised(before + 1, small), { text: ' ', marks: small }] };
	const firstNote = text.paragraphs.length - count;
	history.close();
	const edit = history.edit('note');
	const renumber = ({ from, to }: Range, number: number, marks?: number) => {
		text.insert(edit, to, [{ style: 'text', runs: [raised(number, marks)] }]);
		text.remove(edit, from, to);
	};
	// From the end, as places behind a change move with it.
	for (let i = count; i > before; i--)
		renumber(rangeIn(firstNote + i - 1, 0, String(i).length), i + 1, small);
	insertParagraphs(text, edit, firstNote + before, [note]);
	for (let i = count; i > before; i--) renumber(numbers![i - 1], i + 1);
	text.insert(edit, at, [{ style: 'text', runs: [raised(before + 1)] }]);
	history.close();
	const paragraph = firstNote + before;
	view.moveTo({ paragraph, offset: text.paragraphs[paragraph].text.length });
}

export const noteCommands: [name: string, run: (view: TextView) => void][] = [
	['.vyx:InsertFootnote', insertNote],
	['.vyx:InsertEndnote', insertNote],
];
