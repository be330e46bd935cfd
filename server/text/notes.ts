/** Notes: a raised number in the text, and the same before what it says, at the end of the document. */

import { erase } from './erasing';
import { lookOf, withLook } from './letterLooks';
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

/**
 * The first paragraph of each, which begins with its number. They stand together behind the text. A note may go on in
 * others that are as small.
 */
export function notesIn({ paragraphs }: Text): number[] {
	const notes: number[] = [];
	let noteSize: number | undefined;
	for (let at = paragraphs.length - 1; at >= 0; at--) {
		const [run] = paragraphs[at].runs;
		const size = run ? lookOf(run.marks).size : NOTE_SIZE;
		// The text itself may begin a line with the number of a note.
		if (isNumber(run) && (!notes.length || size === noteSize)) {
			notes.push(at);
			noteSize = size;
		} else if (size !== NOTE_SIZE) break;
	}
	return notes.reverse();
}

/** Before the notes. */
export function endOfText(text: TextModel): Position {
	const [firstNote] = notesIn(text);
	return firstNote
		? { paragraph: firstNote - 1, offset: text.paragraphs[firstNote - 1].text.length }
		: text.end;
}

/** Of one, and no raised number of another kind: what is written behind it is plain. */
export function isNoteNumber(text: Text, run: Run): boolean {
	return isNumber(run) && notesIn(text).some((note) => run.text.endsWith(text.paragraphs[note].runs[0].text));
}

/**
 * Where they stand in the text. Nothing when other raised numbers are among them, or they aren't in order. Some may be
 * missing, or be there twice: somebody has taken back a note of theirs, or put it in again.
 */
function findNumbers({ paragraphs }: Text, notes: readonly number[]): Range[] | undefined {
	const numbers = notes.map((note) => paragraphs[note].runs[0].text);
	const found: Range[] = [];
	for (const [paragraph, { runs }] of paragraphs.slice(0, notes[0]).entries()) {
		let offset = 0;
		for (const run of runs) {
			const end = offset + run.text.length;
			// Those of one place stand together.
			while (isNumber(run) && offset < end) {
				const number = numbers[found.length];
				if (!number || !run.text.startsWith(number, run.text.length - end + offset)) return undefined;
				found.push(rangeIn(paragraph, offset, number.length));
				offset += number.length;
			}
			offset = end;
		}
	}
	return found.length === notes.length ? found : undefined;
}

/** A note, and its number in the text. */
interface Pair {
	number: Range;
	/** Its first paragraph. */
	note: number;
}

/** In the order of their numbers. Nothing when it isn't clear which belong together. */
function pairNotes(text: TextModel): Pair[] | undefined {
	const notes = notesIn(text);
	const ownNumber = (note: number) => text.paragraphs[note].runs[0].text;
	const areDifferent = new Set(notes.map(ownNumber)).size === notes.length;
	// Two have the same number when somebody has just brought one of them back.
	const isPair = ({ number, note }: Pair) =>
		textIn(text, number) === ownNumber(note) &&
		(areDifferent || text.writerAt(number.from) === text.writerAt({ paragraph: note, offset: 0 }));
	const inOrder = findNumbers(text, notes)?.map((number, i) => ({ number, note: notes[i] }));
	if (inOrder?.every(isPair)) return inOrder;
	// It may stand behind another that was put in meanwhile.
	const pairs = text.paragraphs.slice(0, notes[0]).flatMap(({ runs }, paragraph) => {
		let offset = 0;
		return runs.flatMap((run) => {
			const number = rangeIn(paragraph, offset, run.text.length);
			offset += run.text.length;
			const note = isNumber(run) ? notes.find((note) => isPair({ number, note })) : undefined;
			return note === undefined ? [] : [{ number, note }];
		});
	});
	const areClear =
		pairs.length === notes.length && new Set(pairs.map(({ note }) => note)).size === notes.length;
	return areClear ? pairs : undefined;
}

/** Numbers follow from their order in the text. They are nobody's edit, and have to be put right after each. */
export function numberNotes(text: TextModel): void {
	const changes = (pairNotes(text) ?? []).flatMap(({ number, note }, i) => {
		const [before, letters] = [textIn(text, number), String(i + 1)];
		const places = before === letters ? [] : [number, rangeIn(note, 0, before.length)];
		return places.map((range) => ({ range, letters }));
	});
	text.rewrite(changes);
}

/** Puts notes among the others, by their place in the text. Gives the number before theirs, and where they begin. */
function addNotes(
	text: TextModel,
	edit: Edit,
	at: Position,
	added: readonly Paragraph[],
): { before: number; first: number } {
	const notes = notesIn(text);
	const earlier = pairNotes(text)?.filter(({ number }) => comparePositions(number.to, at) <= 0);
	const before = earlier?.length ?? notes.length;
	const last = earlier ? earlier.at(-1)?.note : notes.at(-1);
	const first = notes[last === undefined ? 0 : notes.indexOf(last) + 1] ?? text.paragraphs.length;
	let number = before;
	const numberedNotes = added.map((note) => (isNumber(note.runs[0]) ? numbered(note, ++number) : note));
	insertParagraphs(text, edit, first, numberedNotes);
	return { before, first };
}

function numbered(note: Paragraph, number: number): Paragraph {
	const [first, ...says] = note.runs;
	return { ...note, runs: [{ ...first, text: String(number) }, ...says] };
}

/** The last paragraph may begin with a raised number of another kind. */
function isInNotes(text: TextModel, { paragraph }: Position): boolean {
	return paragraph >= notesIn(text)[0] && pairNotes(text) !== undefined;
}

/** Whether the number with which a note begins is between two places, or the note's own beginning. */
export function hasOwnNumber(text: TextModel, { from, to }: Range): boolean {
	const [number] = text.paragraphs[to.paragraph].runs;
	const isWithin = from.paragraph < to.paragraph || from.offset < (number?.text.length ?? 0);
	return isWithin && isNumber(number) && isInNotes(text, to);
}

/** Before its number a note has no text: who writes there, or over the whole line, means what it says. */
export function leaveOutNumber({ text, selection: { from, to } }: TextView): void {
	const { paragraph, offset } = from;
	const [number] = text.paragraphs[paragraph].runs;
	const isAtNumber = to.paragraph === paragraph && isNumber(number) && offset < number.text.length;
	if (!isAtNumber || !isInNotes(text, from)) return;
	const start = text.nearest({ paragraph, offset: number.text.length + 1 });
	if (comparePositions(to, start) < 0) Object.assign(to, start);
	Object.assign(from, start);
}

/**
 * What is pasted may end with notes. They go to the others, and the rest with their numbers is given back. In a note
 * all is as small as that.
 */
export function takeInNotes(view: TextView, pasted: readonly Paragraph[]): readonly Paragraph[] {
	const { text } = view;
	if (isInNotes(text, view.caret)) {
		const small = ({ text, marks }: Run) => ({ text, marks: withLook(marks, { size: NOTE_SIZE }) });
		return pasted.map((paragraph) => ({ ...paragraph, runs: paragraph.runs.map(small) }));
	}
	const notes = notesIn({ paragraphs: pasted });
	if (!notes[0] || !findNumbers({ paragraphs: pasted }, notes)) return pasted;
	const { before } = addNotes(text, view.history.edit('paste'), view.caret, pasted.slice(notes[0]));
	let latest = 0;
	const renumber = (written: string) => {
		let numbers = '';
		for (let at = 0; at < written.length; latest++) {
			at += pasted[notes[latest]].runs[0].text.length;
			numbers += before + latest + 1;
		}
		return numbers;
	};
	return pasted.slice(0, notes[0]).map((paragraph) => ({
		...paragraph,
		runs: paragraph.runs.map((run) => (isNumber(run) ? { ...run, text: renumber(run.text) } : run)),
	}));
}

/** The caret goes to the note. Those behind it get the next numbers. False within a note, which has none of its own. */
export function insertNote(view: TextView): boolean {
	const { text, history } = view;
	const at = view.selection.to;
	if (isInNotes(text, at)) return false;
	const small = withLook(0, { size: NOTE_SIZE });
	const runs = [
		{ text: '0', marks: small | Mark.superscript },
		{ text: ' ', marks: small },
	];
	history.close();
	const edit = history.edit('note');
	const { isRightToLeft } = text.paragraphs[at.paragraph];
	const { before, first } = addNotes(text, edit, at, [{ style: 'text', runs, isRightToLeft }]);
	text.insert(edit, at, [{ style: 'text', runs: [{ text: String(before + 1), marks: Mark.superscript }] }]);
	numberNotes(text);
	history.close();
	view.moveTo({ paragraph: first, offset: text.paragraphs[first].text.length });
	return true;
}

/** A number that is selected, also a part of it, goes with its note. While changes are recorded both stay. */
export function eraseWithNotes(view: TextView, edit: Edit): void {
	const { text, selection } = view;
	const [from, to] = [{ ...selection.from }, { ...selection.to }];
	const gone = view.isTracking ? [] : removeNotes(text, edit, { from, to });
	if (gone.length) {
		if (comparePositions(gone[0].from, from) < 0) Object.assign(from, gone[0].from);
		if (comparePositions(gone.at(-1)!.to, to) > 0) Object.assign(to, gone.at(-1)!.to);
	}
	erase(view, edit, { from, to });
	if (gone.length) numberNotes(text);
}

/** Those whose numbers are in a text that is about to go. Gives where these are. */
export function removeNotes(text: TextModel, edit: Edit, { from, to }: Range): Range[] {
	const mayHaveNumber = text.read(from, to).some(({ runs }) => runs.some((run) => isNumber(run)));
	if (!mayHaveNumber) return [];
	const notes = notesIn(text);
	const gone = (to.paragraph < notes[0] ? (pairNotes(text) ?? []) : []).filter(
		({ number }) => comparePositions(number.from, to) < 0 && comparePositions(from, number.to) < 0,
	);
	for (const note of gone.map(({ note }) => note).sort((a, b) => b - a)) {
		removeParagraphs(text, edit, note, (notes[notes.indexOf(note) + 1] ?? text.paragraphs.length) - 1);
	}
	return gone.map(({ number }) => number);
}

export const noteCommands: [name: string, run: (view: TextView) => boolean][] = [
	['.vyx:InsertFootnote', insertNote],
	['.vyx:InsertEndnote', insertNote],
];
