/** Finds out which note belongs to which number, in a text that was opened or copied. */

import { lookOf, noteOf, UNPAIRED, withLook } from '../looks/letterLooks';
import { noteBeginning } from '../pieces';
import { Mark, type Paragraph, type Run } from '../TextModel';

/** Points. */
export const NOTE_SIZE = 10;

const withNote = ({ text, marks }: Run, note?: number): Run => ({ text, marks: withLook(marks, { note }) });

/** Each note and its number in the text get an id of their own. Whatever has no partner is text like any other. */
export function splitNotes(paragraphs: readonly Paragraph[]): { text: Paragraph[]; notes: Paragraph[] } {
	const marked = paragraphs.some(({ note }) => note !== undefined) ? paragraphs : markNotes(paragraphs);
	const written = marked.filter(({ note }) => note === undefined);
	const idsOf = new Map<string, number[]>();
	for (const { note, runs } of marked) {
		if (note === undefined || !runs[0] || noteOf(runs[0]) === undefined) continue;
		const number = runs[0].text.trim();
		idsOf.set(number, [...(idsOf.get(number) ?? []), nextNote()]);
	}
	const found = new Map<string, number[]>();
	const text = written.map((paragraph) => {
		if (paragraph.runs.every((run) => noteOf(run) === undefined)) return paragraph;
		const runs = paragraph.runs.map((run) => {
			if (noteOf(run) === undefined) return run;
			const id = idsOf.get(run.text)?.shift();
			if (id !== undefined) found.set(run.text, [...(found.get(run.text) ?? []), id]);
			return withNote(run, id);
		});
		return { ...paragraph, runs };
	});
	const notes: Paragraph[] = [];
	let note: number | undefined;
	for (const paragraph of marked) {
		if (paragraph.note === undefined) continue;
		const [number, ...says] = paragraph.runs;
		const begins = number !== undefined && noteOf(number) !== undefined;
		if (begins) note = found.get(number.text.trim())?.shift();
		if (note === undefined) text.push(withoutNotes(paragraph));
		else if (begins) notes.push({ ...paragraph, note, runs: [beginning(number, note), ...says] });
		else notes.push({ ...paragraph, note });
	}
	return { text, notes };
}

/** For who has no notes. `instead` gives what takes the place of a number, from what its note says and the text before. */
export function replaceNotes(
	paragraphs: readonly Paragraph[],
	instead: (note: readonly Paragraph[], before?: Run) => readonly Run[],
): readonly Paragraph[] {
	// Who has raised numbers by hand goes on with these.
	if (paragraphs.every(({ note }) => note === undefined)) return paragraphs;
	const { text, notes } = splitNotes(paragraphs);
	return text.map((paragraph) => {
		const runs: Run[] = [];
		for (const run of paragraph.runs) {
			const id = noteOf(run);
			const says = notes.filter(({ note }) => note === id);
			runs.push(...(id === undefined ? [run] : instead(says, runs.at(-1))));
		}
		return { ...paragraph, runs };
	});
}

let latestNote = UNPAIRED;
/** The id of a new one. */
export const nextNote = () => ++latestNote;

function beginning(number: Run, note: number): Run {
	const { marks } = withNote(number, note);
	return { text: noteBeginning(number.text.trim()), marks };
}

export function withoutNotes(paragraph: Paragraph): Paragraph {
	return { ...paragraph, note: undefined, runs: paragraph.runs.map((run) => withNote(run)) };
}

const isRaisedNumber = (run?: Run): run is Run =>
	run !== undefined && (run.marks & Mark.superscript) !== 0 && /^\d+$/.test(run.text);

/**
 * In texts from elsewhere, and in those that were stored when notes had no mark, they are the last paragraphs that begin
 * with a raised number which is also in the text. They may go on in others that are as small.
 */
function markNotes(paragraphs: readonly Paragraph[]): readonly Paragraph[] {
	const notes: number[] = [];
	let noteSize: number | undefined;
	for (let at = paragraphs.length - 1; at >= 0; at--) {
		const [run, next] = paragraphs[at].runs;
		const size = run ? lookOf(run.marks).size : NOTE_SIZE;
		// As in ¹⁴C.
		const isOfWord = /^\S/.test(next?.text ?? '');
		// The text itself may begin a line with the number of a note.
		if (isRaisedNumber(run) && !isOfWord && (!notes.length || size === noteSize)) {
			notes.unshift(at);
			noteSize = size;
		} else if (size !== NOTE_SIZE) break;
	}
	if (!notes[0]) return paragraphs;
	const missing = notes.map((at) => paragraphs[at].runs[0].text);
	const written = paragraphs.slice(0, notes[0]);
	const raised = written.flatMap(({ runs }) => runs.filter(isRaisedNumber));
	const text = written.map((paragraph) => {
		if (!paragraph.runs.some(isRaisedNumber)) return paragraph;
		const runs = paragraph.runs.flatMap((run, at, runs) => {
			if (!isRaisedNumber(run)) return run;
			raised.shift();
			// As in m², while there is another one.
			const isArea = /(?<!\p{L})[cdkm]?m$/u.test(runs[at - 1]?.text ?? '');
			if (isArea && raised.some(({ text }) => text === run.text)) return run;
			const numbers = takeNumbers(missing, run.text);
			return numbers ? numbers.map((text) => withNote({ ...run, text }, UNPAIRED)) : run;
		});
		return { ...paragraph, runs };
	});
	// Who has written raised numbers by hand may not have meant notes.
	if (missing.length && noteSize !== NOTE_SIZE) return paragraphs;
	const marked = paragraphs.slice(notes[0]).map((paragraph, at) => {
		const [number, next, ...others] = paragraph.runs;
		if (!notes.includes(notes[0] + at)) return { ...paragraph, note: UNPAIRED };
		// The blank behind the number is part of it.
		const says = next ? [{ ...next, text: next.text.replace(/^ /, '') }, ...others] : [];
		return { ...paragraph, note: UNPAIRED, runs: [withNote(number, UNPAIRED), ...says] };
	});
	return [...text, ...marked];
}

/** "12" are the next two numbers, or else one of the others. */
function takeNumbers(missing: string[], written: string): string[] | undefined {
	let [count, length] = [0, 0];
	while (count < missing.length && length < written.length && written.startsWith(missing[count], length)) {
		length += missing[count++].length;
	}
	if (length === written.length) return missing.splice(0, count);
	const at = missing.indexOf(written);
	return at < 0 ? undefined : missing.splice(at, 1);
}
