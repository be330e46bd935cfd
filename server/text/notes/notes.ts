/**
 * Notes: a raised number in the text, and the same before what it says, at the end of the document. `TextModel` keeps
 * both together, and counts them.
 */

import { lookMask, noteOf, withLook, withOwnOf, withoutOwn } from '../looks/letterLooks';
import { noteBeginning } from '../pieces';
import type { TextDocument } from '../TextDocument';
import { Mark, type Paragraph, type Position, type Range, type Run, type TextModel } from '../TextModel';
import type { TextView } from '../TextView';
import { markInserted, withoutDeleted } from '../writing/changes';
import { NOTE_SIZE, nextNote, replaceNotes, splitNotes, withoutNotes } from './notePairs';

/** Before the notes. */
export function endOfText({ paragraphs }: TextModel): Position {
	const paragraph = paragraphs.findLastIndex(({ note }) => note === undefined);
	return { paragraph, offset: paragraphs[paragraph].text.length };
}

export function isInNote({ text, selection }: TextView): boolean {
	return text.paragraphs[selection.to.paragraph].note !== undefined;
}

/** Whether what a note begins with is between two places: it goes only with its number in the text. */
export function crossesNote({ paragraphs }: TextModel, { from, to }: Range): boolean {
	const { note, runs } = paragraphs[to.paragraph];
	if (note === undefined || !runs[0] || noteOf(runs[0]) === undefined) return false;
	return from.paragraph < to.paragraph || from.offset < runs[0].text.length;
}

/** Who replaces a selection that reaches from the text into the notes means the text: it ends there then. */
export function leaveNotes({ text, selection: { from, to } }: TextView): void {
	const [begins, ends] = [from, to].map(({ paragraph }) => text.paragraphs[paragraph].note !== undefined);
	if (ends && !begins) Object.assign(to, endOfText(text));
}

/** What is selected, without what was deleted, and whole notes for the numbers in it. */
export function selectedWithNotes({ text, selection: { from, to } }: TextView): Paragraph[] {
	const selected = withoutDeleted(text.read(from, to));
	const written = selected.filter(({ note }) => note === undefined);
	const numbers = new Set(
		written.flatMap(({ runs }) => runs.map(noteOf)).filter((note) => note !== undefined),
	);
	if (!numbers.size) return written.length ? written : selected;
	const notes = text.read({ paragraph: endOfText(text).paragraph + 1, offset: 0 }, text.end);
	return [...written, ...withoutDeleted(notes).filter(({ note }) => numbers.has(note!))];
}

/** Where there can be no notes, what they say stands in brackets behind the words. */
export function withNotesInLine(paragraphs: readonly Paragraph[]): readonly Paragraph[] {
	return replaceNotes(paragraphs, inBrackets);
}

/** One line, which looks as the words before it do. What is bold in the note stays so, and its links. */
function inBrackets(note: readonly Paragraph[], before: Run = { text: '', marks: 0 }): Run[] {
	const lines = note
		.map(({ runs }) => runs.filter((run) => noteOf(run) === undefined))
		.filter((runs) => runs.some(({ text }) => text.trim()));
	if (!lines.length) return [];
	const plain = (text: string): Run => ({ text, marks: 0 });
	const says = lines.flatMap((runs, at) => (at ? [plain(' '), ...runs] : runs));
	const look = withoutOwn(before.marks) & ~(Mark.superscript | Mark.subscript);
	const opening = /\S$/.test(before.text) ? ' (' : '(';
	return [plain(opening), ...says, plain(')')].map(({ text, marks }) => ({
		text,
		marks: withOwnOf(look | (marks & ~lookMask), marks),
	}));
}

/**
 * What is pasted may end with notes. They go to the others, and the text with their numbers is given back. Notes have
 * none of their own, and all in them is small.
 */
export function takeInNotes(view: TextView, pasted: readonly Paragraph[]): readonly Paragraph[] {
	if (isInNote(view)) {
		const small = ({ text, marks }: Run) => ({ text, marks: withLook(marks, { size: NOTE_SIZE }) });
		return withNotesInLine(pasted)
			.map(withoutNotes)
			.map((paragraph) => ({ ...paragraph, columns: undefined, runs: paragraph.runs.map(small) }));
	}
	// On slides and in windows there are none.
	if ((view.document as TextDocument).text !== view.text) return withNotesInLine(pasted).map(withoutNotes);
	const { text, notes } = splitNotes(pasted);
	if (notes.length) view.text.addNotes(view.history.edit('paste'), notes);
	return text;
}

/** The caret goes to the note. False within one. */
export function insertNote(view: TextView): boolean {
	const { text, history } = view;
	if (isInNote(view)) return false;
	const at = view.selection.to;
	const id = nextNote();
	const marks = withLook(Mark.superscript, { note: id });
	const { isRightToLeft } = text.paragraphs[at.paragraph];
	const number = { text: noteBeginning(0), marks: withLook(marks, { size: NOTE_SIZE }) };
	history.close();
	const edit = history.edit('note');
	text.addNotes(edit, [{ style: 'text', isRightToLeft, note: id, runs: [number] }]);
	const inText = [{ style: 'text', runs: [{ text: '0', marks }] } as const];
	text.insert(edit, at, view.isTracking ? markInserted(inText) : inText);
	history.close();
	const paragraph = text.paragraphs.findLastIndex(({ note }) => note === id);
	view.moveTo({ paragraph, offset: text.paragraphs[paragraph].text.length });
	return true;
}

export const noteCommands: [name: string, run: (view: TextView) => boolean][] = [
	['.vyx:InsertFootnote', insertNote],
	['.vyx:InsertEndnote', insertNote],
];

/** Notes have neither notes nor tables in them. */
export function noteStates({ note }: Paragraph): [name: string, state: string][] {
	return ['InsertFootnote', 'InsertEndnote', 'InsertTable'].map((name) => [
		`.vyx:${name}`,
		note === undefined ? 'enabled' : 'disabled',
	]);
}
