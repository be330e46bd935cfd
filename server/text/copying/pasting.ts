/** Puts what was copied into a text as it was, and leaves the tables there whole. */

import { bringComments } from '../../comments/cutComments';
import { takeInNotes } from '../notes/notes';
import { type Paragraph, type Run, wholeFormat } from '../TextModel';
import type { TextView } from '../TextView';
import { insertParagraphs } from '../wholeParagraphs';
import { markInserted } from '../writing/changes';
import { insert } from '../writing/editing';
import { cellsOf } from './html';

/** One step for Undo. */
export function paste(view: TextView, pasted: readonly Paragraph[]): void {
	view.history.close();
	// What is left of the text and its cells decides where it can go.
	const { hasSelection } = view;
	if (hasSelection) insert(view, [], 'paste');
	const edit = view.history.edit('paste');
	const paragraphs = withWholeRows(takeInNotes(view, pasted));
	const { paragraph } = view.caret;
	const { columns } = view.text.paragraphs[paragraph];
	const isTable = paragraphs.length > 1 && paragraphs.every((row) => row.columns);
	if (isTable && columns && paragraphs[0].columns === columns && !hasSelection) {
		const rows = view.isTracking ? markInserted(paragraphs) : paragraphs;
		insertParagraphs(view.text, view.history.edit('paste'), paragraph + 1, rows);
		const last = paragraph + rows.length;
		view.moveTo({ paragraph: last, offset: view.text.paragraphs[last].text.length });
	} else if (columns) insert(view, fitToCell(view, paragraphs), 'paste');
	else pasteBetween(view, paragraphs);
	bringComments(view, edit);
	view.history.close();
}

/** Who copies from the middle of a row, or up to there, leaves out some of its cells. */
function withWholeRows(paragraphs: readonly Paragraph[]): readonly Paragraph[] {
	if (paragraphs.length === 1) return paragraphs;
	return paragraphs.map((paragraph, at) => {
		const { columns, runs } = paragraph;
		const missing = (columns ?? 0) - cellsOf(runs).length;
		if (missing <= 0) return paragraph;
		const cells = { text: '\t'.repeat(missing), marks: 0 };
		return { ...paragraph, runs: at ? [...runs, cells] : [cells, ...runs] };
	});
}

/** Rows of a table don't flow together with the text around them, and an empty paragraph gives way. */
function pasteBetween(view: TextView, paragraphs: readonly Paragraph[]): void {
	// The caret moves with what comes.
	const { paragraph: first, offset } = view.caret;
	const [around] = view.text.read(view.caret, view.caret);
	const isWhole = paragraphs.length > 1;
	const [beginsAsRow, endsAsRow] = [paragraphs[0], paragraphs.at(-1)!].map(
		({ columns }) => isWhole && columns,
	);
	const isAlone = !view.text.paragraphs[first].text;
	const before = beginsAsRow && offset ? [around] : [];
	insert(view, [...before, ...paragraphs, ...(endsAsRow ? [around] : [])], 'paste');
	if (!isWhole || before.length || !(isAlone || beginsAsRow)) return;
	const edit = view.history.edit('paste');
	view.text.formatParagraphs(edit, first, first, wholeFormat(paragraphs[0]));
}

/** Also where several cells are selected: what comes takes the place of the first one. */
function isInCell({ text, selection: { from, to } }: TextView): boolean {
	return text.paragraphs.slice(from.paragraph, to.paragraph + 1).every(({ columns }) => columns);
}

/** There it is one line, as others would be rows, and tabs would be cells. */
export function fitToCell(view: TextView, paragraphs: readonly Paragraph[]): readonly Paragraph[] {
	if (!isInCell(view)) return paragraphs;
	const runs = paragraphs.flatMap(({ runs }, at): Run[] => [
		...(at ? [{ text: ' ', marks: 0 }] : []),
		...runs.map(({ text, marks }) => ({ text: text.replaceAll('\t', ' '), marks })),
	]);
	return [{ style: 'text', runs }];
}
