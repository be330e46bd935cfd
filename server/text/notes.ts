/** Notes: a raised number in the text, and the same before what it says, at the end of the document. */

import { erase } from './erasing';
import { withLook } from './letterLooks';
import {
	comparePositions,
	type Edit,
	Mark,
	type Paragraph,
	type Position,
	type Range,
	type Run,
	rangeIn,
	type TextModel,
	textIn,
} from './TextModel';
import type { TextView } from './TextView';
import { insertParagraphs, removeParagraphs } from './wholeParagraphs';

/** Points. */
export const NOTE_SIZE = 10;

interface Text {
	readonly paragraphs: readonly Paragraph[];
}

/** Whether a run may be the number of a note. */
export const isNumber = (run?: Run) =>
	run !== undefined && (run.marks & Mark.superscript) !== 0 && /^\d+$/.test(run.text);

/** They stand together behind the text. */
export function countNotes({ paragraphs }: Text): number {
	return paragraphs.length - 1 - paragraphs.findLastIndex(({ runs }) => !isNumber(runs[0]));
}

/** Before the notes. */
export function endOfText(text: TextModel): Position {
	const paragraph = text.paragraphs.length - 1 - countNotes(text);
	return paragraph < 0 ? text.end : { paragraph, offset: text.paragraphs[paragraph].text.length };
}

/** Of one, and no raised number of another kind: what is written behind it is plain. */
export function isNoteNumber(text: Text, run: Run): boolean {
	if (!isNumber(run)) return false;
	const notes = text.paragraphs.slice(text.paragraphs.length - countNotes(text));
	return notes.some(({ runs }) => runs[0].text === run.text);
}

/**
 * Where they stand in the text. Nothing when other raised numbers are among them, or they aren't in order. Some may be
 * missing: somebody has taken back a note of theirs.
 */
function findNumbers({ paragraphs }: Text, count: number): Range[] | undefined {
	const firstNote = paragraphs.length - count;
	const found = paragraphs.slice(0, firstNote).flatMap(({ runs }, paragraph) => {
		let end = 0;
		return runs.flatMap((run) => {
			const { text } = run;
			end += text.length;
			return isNumber(run) ? [{ text, range: rangeIn(paragraph, end - text.length, text.length) }] : [];
		});
	});
	const areInOrder =
		found.length === count && found.every(({ text }, i) => paragraphs[firstNote + i].runs[0].text === text);
	return areInOrder ? found.map(({ range }) => range) : undefined;
}

function renumber(text: TextModel, edit: Edit, { from, to }: Range, number: number): void {
	if (textIn(text, { from, to }) === String(number)) return;
	const [{ runs }] = text.read(from, to);
	text.insert(edit, to, [{ style: 'text', runs: [{ text: String(number), marks: runs[0].marks }] }]);
	text.remove(edit, from, to);
}

/** That of a note itself. */
function ownNumber(text: Text, paragraph: number): Range {
	return rangeIn(paragraph, 0, text.paragraphs[paragraph].runs[0].text.length);
}

/** Has the notes behind a place make room for others: their numbers grow. Gives how many are before it. */
function makeRoom(text: TextModel, edit: Edit, at: Position, notes: readonly Paragraph[]): number {
	const count = countNotes(text);
	const numbers = findNumbers(text, count);
	const before = numbers ? numbers.filter(({ to }) => comparePositions(to, at) <= 0).length : count;
	const firstNote = text.paragraphs.length - count;
	// From the end, as places behind a change move with it.
	const fromEnd = [...(numbers ?? []).entries()].reverse();
	const numberOf = (i: number) => i + 1 + (i < before ? 0 : notes.length);
	for (const [i] of fromEnd) renumber(text, edit, ownNumber(text, firstNote + i), numberOf(i));
	insertParagraphs(
		text,
		edit,
		firstNote + before,
		notes.map((note, i) => numbered(note, before + i + 1)),
	);
	for (const [i, number] of fromEnd) renumber(text, edit, number, numberOf(i));
	return before;
}

function numbered(note: Paragraph, number: number): Paragraph {
	const [first, ...says] = note.runs;
	return { ...note, runs: [{ ...first, text: String(number) }, ...says] };
}

/** What is pasted may end with notes. They go to the others, and the rest with their new numbers is given back. */
export function takeInNotes(view: TextView, pasted: readonly Paragraph[]): readonly Paragraph[] {
	const { text } = view;
	const count = countNotes({ paragraphs: pasted });
	const isInNotes = view.caret.paragraph >= text.paragraphs.length - countNotes(text);
	if (!count || isInNotes || !findNumbers({ paragraphs: pasted }, count)) return pasted;
	let latest = makeRoom(text, view.history.edit('paste'), view.caret, pasted.slice(-count));
	return pasted.slice(0, -count).map((paragraph) => ({
		...paragraph,
		runs: paragraph.runs.map((run) => (isNumber(run) ? { ...run, text: String(++latest) } : run)),
	}));
}

/** The caret goes to the note. Those behind it get the next numbers. */
export function insertNote(view: TextView): void {
	const { text, history } = view;
	const at = view.selection.to;
	const small = withLook(0, { size: NOTE_SIZE });
	const runs = [
		{ text: '', marks: small | Mark.superscript },
		{ text: ' ', marks: small },
	];
	history.close();
	const edit = history.edit('note');
	const { isRightToLeft } = text.paragraphs[at.paragraph];
	const before = makeRoom(text, edit, at, [{ style: 'text', runs, isRightToLeft }]);
	text.insert(edit, at, [{ style: 'text', runs: [{ text: String(before + 1), marks: Mark.superscript }] }]);
	history.close();
	const paragraph = text.paragraphs.length - countNotes(text) + before;
	view.moveTo({ paragraph, offset: text.paragraphs[paragraph].text.length });
}

/** A number that is selected, also a part of it, goes with its note. While changes are recorded both stay. */
export function eraseWithNotes(view: TextView, edit: Edit): void {
	const { text, selection } = view;
	const [from, to] = [{ ...selection.from }, { ...selection.to }];
	const mayHaveNumber =
		!view.isTracking && text.read(from, to).some(({ runs }) => runs.some((run) => isNumber(run)));
	const count = mayHaveNumber ? countNotes(text) : 0;
	const isInText = count > 0 && to.paragraph < text.paragraphs.length - count;
	const numbers = (isInText && findNumbers(text, count)) || [];
	const isGone = (number: Range) =>
		comparePositions(number.from, to) < 0 && comparePositions(from, number.to) < 0;
	const gone = numbers.filter(isGone);
	if (gone.length) {
		removeNotes(text, edit, numbers, numbers.map(isGone));
		if (comparePositions(gone[0].from, from) < 0) Object.assign(from, gone[0].from);
		if (comparePositions(gone.at(-1)!.to, to) > 0) Object.assign(to, gone.at(-1)!.to);
	}
	erase(view, edit, { from, to });
}

/** Those that are left are numbered anew; the numbers of the others are still in the text. */
function removeNotes(text: TextModel, edit: Edit, numbers: readonly Range[], isGone: boolean[]): void {
	const firstNote = text.paragraphs.length - numbers.length;
	let next = 0;
	const newNumbers = isGone.map((gone) => (gone ? undefined : ++next));
	// From the end, as places behind a change move with it.
	for (const [i, number] of [...newNumbers.entries()].reverse()) {
		const note = firstNote + i;
		if (!number) removeParagraphs(text, edit, note, note);
		else renumber(text, edit, ownNumber(text, note), number);
	}
	for (const [i, number] of [...newNumbers.entries()].reverse()) {
		if (number) renumber(text, edit, numbers[i], number);
	}
}

export const noteCommands: [name: string, run: (view: TextView) => void][] = [
	['.vyx:InsertFootnote', insertNote],
	['.vyx:InsertEndnote', insertNote],
];
