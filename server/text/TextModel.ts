/**
 * The text of a document: paragraphs of formatted runs, which several people edit at once.
 *
 * Nothing is taken out that may come back. Each piece of text remembers the edits that inserted, removed and formatted
 * it, and whether it shows follows from those that count. Undoing an edit means that it no longer counts, so one
 * person's undo leaves everybody else's work as it is, in whatever order things happened.
 */

import { type Edit, longAgo } from '../undo/edits';
import type { Indents } from './looks/indents';
import { lookOf, noteOf, withLook } from './looks/letterLooks';
import { lookNames, type ParagraphLook } from './looks/paragraphLooks';
import type { ParagraphStyle } from './looks/paragraphStyles';
import {
	addPiece,
	concerns,
	counts,
	cut,
	fold,
	isOfOneNumber,
	isPartlyFinal,
	joinAlike,
	makePiece,
	type Piece,
	piecesOf,
	placeToWrite,
	plainFormat,
	putPlace,
	unfold,
	withoutFinal,
	writeNumbers,
} from './pieces';
import { replaceItems } from './replaceItems';

/** A place between two characters. */
export interface Position {
	paragraph: number;
	offset: number;
}

export interface Range {
	from: Position;
	to: Position;
}

/** Bits of a run's format; those above them are its look (`letterLooks.ts`). */
export const Mark = {
	bold: 1,
	italic: 2,
	underline: 4,
	/** Text that came or went while changes were recorded. */
	inserted: 8,
	deleted: 16,
	strikeout: 32,
	subscript: 64,
	superscript: 128,
} as const;

/** They stay when text gets another format. */
export const recordedMarks = Mark.inserted | Mark.deleted;

/** The tag that stands for each mark wherever text is written down. */
export const markTags = [
	['b', Mark.bold],
	['i', Mark.italic],
	['u', Mark.underline],
	['s', Mark.strikeout],
	['sub', Mark.subscript],
	['sup', Mark.superscript],
	['ins', Mark.inserted],
	['del', Mark.deleted],
] as const;

export interface Run {
	readonly text: string;
	/** Bits of `Mark`, and a look. */
	readonly marks: number;
}

/** What a paragraph has as a whole. */
export interface ParagraphFormat extends ParagraphLook {
	readonly style: ParagraphStyle;
	/** None for one that fills the room between the margins. */
	readonly indents?: Indents;
	/** The note that it belongs to. No format changes that. */
	readonly note?: number;
}

const formatNames: readonly (keyof ParagraphFormat)[] = ['style', 'indents', ...lookNames];

/** Names also what the paragraph doesn't have, so that it takes the place of any other format. */
export function wholeFormat(format: ParagraphFormat): ParagraphFormat {
	const members = formatNames.map((name) => [name, name === 'startsPage' ? undefined : format[name]]);
	return Object.fromEntries(members);
}

export interface Paragraph extends ParagraphFormat {
	readonly runs: readonly Run[];
}

/** Paragraphs that a change has put in the place of others. */
export interface ParagraphChange {
	first: number;
	removed: number;
	inserted: readonly TextParagraph[];
}

export interface TextParagraph extends Paragraph {
	/** The text of all runs. */
	readonly text: string;
	/** What the runs are made from; the first piece is the break that begins the paragraph. */
	pieces: Piece[];
}

/** What becomes different in paragraphs: the same in all, or something in each. */
export type FormatChange =
	Partial<ParagraphFormat> | ((paragraph: TextParagraph) => Partial<ParagraphFormat>);

/** What a run's marks become, in a paragraph of some style. */
export type MarksChange = (marks: number, style: ParagraphStyle) => number;

export class TextModel {
	paragraphs: readonly TextParagraph[];
	/** Positions that stay with the text around them: everybody's carets. */
	readonly followers = new Set<Position>();
	/** The ends of what `hold` has given. */
	private readonly held = new Set<Position>();
	/** Of the notes whose numbers show in the text. */
	private noteNumbers: ReadonlyMap<number, number> = new Map();
	/** `before` are the paragraphs that were removed. */
	onChange: (change: ParagraphChange, before: readonly TextParagraph[]) => void = () => {};
	/** Whether everybody's changes are recorded: what is deleted then stays, marked as such. */
	isTracking = false;
	/** Grows with each change. */
	version = 0;

	constructor(paragraphs: readonly Paragraph[]) {
		const opened = paragraphs.length ? paragraphs : [{ style: 'text', runs: [] } as const];
		this.paragraphs = opened.map((paragraph) => ({
			...paragraph,
			text: '',
			pieces: piecesOf(paragraph, longAgo),
		}));
		this.settle(0, opened.length - 1);
	}

	get end(): Position {
		const paragraph = this.paragraphs.length - 1;
		return { paragraph, offset: this.paragraphs[paragraph].text.length };
	}

	/** The given place, or the last one before it where the text has become shorter. */
	nearest({ paragraph, offset }: Position): Position {
		if (paragraph >= this.paragraphs.length) return this.end;
		const { text } = this.paragraphs[paragraph];
		// Who hasn't heard of the latest letters may name a place within a picture or an emoji, which are two units long.
		const isWithin = text.codePointAt(offset - 1)! > 0xffff;
		return { paragraph, offset: Math.min(isWithin ? offset - 1 : offset, text.length) };
	}

	/** Gives a range that stays with its text for good: also while that is removed, and back once it is there again. */
	hold({ from, to }: Range): Range {
		const range = { from: { ...from }, to: { ...to } };
		const isPlace = comparePositions(from, to) === 0;
		for (const place of [range.to, range.from]) {
			const { pieces } = this.paragraphs[place.paragraph];
			const piece = makePiece('', plainFormat, 0, {}, place);
			piece.belongsToBefore = isPlace || place === range.to;
			const index = piece.belongsToBefore ? cut(pieces, place.offset) : placeToWrite(pieces, place.offset);
			putPlace(pieces, index, piece);
			this.held.add(place);
		}
		return range;
	}

	/** Inserts runs, and between them the breaks of further paragraphs. Gives the place behind. */
	insert(edit: Edit, at: Position, paragraphs: readonly Paragraph[]): Position {
		const into = this.paragraphs[at.paragraph];
		const index = placeToWrite(into.pieces, at.offset);
		const { note } = into;
		// There are neither tables nor pages in notes.
		const look = note === undefined ? { note } : { note, columns: undefined, startsPage: undefined };
		const fitting = paragraphs.map((paragraph) => ({ ...paragraph, ...look }));
		// The first one goes on in the paragraph that is there.
		const added = fitting.flatMap((paragraph) => piecesOf(paragraph, edit)).slice(1);
		into.pieces = into.pieces.slice(0, index).concat(added, into.pieces.slice(index));
		return this.settle(at.paragraph, at.paragraph) ?? at;
	}

	/** They show once their numbers are in the text. Behind all that is hidden, none of it can come back within them. */
	addNotes(edit: Edit, notes: readonly Paragraph[]): void {
		const last = this.paragraphs.at(-1)!;
		last.pieces = last.pieces.concat(notes.flatMap((note) => piecesOf(note, edit)));
	}

	/** Notes go with their numbers in the text. What a note begins with stays. */
	remove(edit: Edit, from: Position, to: Position): void {
		for (let i = from.paragraph; i <= to.paragraph; i++) {
			const beginsNote = this.paragraphs[i].note !== this.paragraphs[i - 1]?.note;
			const gone = this.shownIn(i, from, to).filter(
				(piece) => !beginsNote || (piece.text !== '\n' && noteOf(piece) === undefined),
			);
			for (const piece of gone) piece.removed = [...piece.removed, edit];
		}
		this.settle(from.paragraph, to.paragraph);
	}

	/** Whether an edit has written all of a text. */
	isWrittenBy(edit: Edit, from: Position, to: Position): boolean {
		return (
			from.paragraph === to.paragraph &&
			this.shownIn(from.paragraph, from, to).every(({ inserted }) => inserted === edit)
		);
	}

	/** What shows of the text that an edit has written, in the order of the text. */
	writtenBy(edit: Edit): Range[] {
		return this.paragraphs.flatMap(({ pieces: [, ...pieces] }, paragraph) => {
			let offset = 0;
			return pieces.flatMap(({ shown, text, inserted }) => {
				if (!shown) return [];
				offset += text.length;
				return inserted === edit ? rangeIn(paragraph, offset - text.length, text.length) : [];
			});
		});
	}

	/** Sets or clears marks of the text between two places. */
	format(edit: Edit, from: Position, to: Position, mark: number, on: boolean): void {
		this.changeMarks(edit, from, to, (marks) => (on ? marks | mark : marks & ~mark));
	}

	changeMarks(edit: Edit, from: Position, to: Position, change: MarksChange): void {
		for (let i = from.paragraph; i <= to.paragraph; i++) {
			const { style } = this.paragraphs[i];
			const format = { edit, change: (marks: number) => change(marks, style) };
			for (const piece of this.shownIn(i, from, to)) piece.formatted = [...piece.formatted, format];
		}
		this.settle(from.paragraph, to.paragraph);
	}

	formatParagraphs(edit: Edit, first: number, last: number, change: FormatChange): void {
		for (const paragraph of this.paragraphs.slice(first, last + 1)) {
			const [begin] = paragraph.pieces;
			begin.reformatted = [
				...(begin.reformatted ?? []),
				{ edit, change: typeof change === 'function' ? change(paragraph) : change },
			];
		}
		this.settle(first, last);
	}

	/**
	 * Lets an edit no longer count, or count again. Gives the place of the change, or nothing when it makes no
	 * difference, as for text that somebody else has removed since.
	 */
	setUndone(edit: Edit, undone: boolean): Position | undefined {
		edit.undone = undone;
		for (const paragraph of this.paragraphs) {
			if (paragraph.pieces.some((piece) => piece.folded && concerns(piece, edit)))
				paragraph.pieces = unfold(paragraph.pieces);
		}
		const settleWhere = (isMeant: (piece: Piece) => boolean) => {
			const isConcerned = ({ pieces }: TextParagraph) =>
				pieces.some((piece) => isMeant(piece) && concerns(piece, edit));
			const first = this.paragraphs.findIndex(isConcerned);
			return first < 0 ? undefined : this.settle(first, this.paragraphs.findLastIndex(isConcerned));
		};
		// Between a note and its number may be the whole text. Who takes back both is there.
		const inNotes = settleWhere(({ note }) => note !== undefined);
		return settleWhere(({ note }) => note === undefined) ?? inNotes;
	}

	/** Some edits have become final. Without this, each letter would cost more the more were written before it. */
	forgetFinal(): void {
		for (const paragraph of this.paragraphs) {
			if (paragraph.pieces.some(isPartlyFinal)) {
				paragraph.pieces = fold(joinAlike(withoutFinal(unfold(paragraph.pieces))));
			}
		}
	}

	/** What each edit has written here, or else removed. */
	get wordsOfEdits(): Map<Edit, string> {
		const [written, removed] = [new Map<Edit, string>(), new Map<Edit, string>()];
		for (const { text, inserted, removed: removals } of this.paragraphs.flatMap(({ pieces }) =>
			unfold(pieces),
		)) {
			written.set(inserted, (written.get(inserted) ?? '') + text);
			for (const edit of removals) removed.set(edit, (removed.get(edit) ?? '') + text);
		}
		return new Map([...removed, ...written]);
	}

	/** A copy of the text between two places. */
	read(from: Position, to: Position): Paragraph[] {
		return this.paragraphs.slice(from.paragraph, to.paragraph + 1).map(({ text, runs, pieces }, i) => {
			const start = i ? 0 : from.offset;
			const end = from.paragraph + i === to.paragraph ? to.offset : text.length;
			return { ...pieces[0].shownFormat, runs: [...sliceRuns(runs, start, end)] };
		});
	}

	/** The pieces of a paragraph that show between two places, cut out of their neighbours. Numbers of notes are whole. */
	private shownIn(paragraph: number, from: Position, to: Position): Piece[] {
		const { pieces } = this.paragraphs[paragraph];
		let start = paragraph === from.paragraph ? cut(pieces, from.offset) : 0;
		let end = paragraph === to.paragraph ? cut(pieces, to.offset) : pieces.length;
		while (start < end && isOfOneNumber(pieces, start)) start--;
		while (start < end && isOfOneNumber(pieces, end)) end++;
		return pieces.slice(start, end).filter(({ shown }) => shown);
	}

	/**
	 * Works out anew what shows of these paragraphs after their pieces have changed, and takes the followers
	 * along. Gives the place behind the last difference. `arrange` changes the pieces, among which the followers stand by
	 * then.
	 */
	private settle(first: number, last: number, arrange?: (pieces: Piece[]) => Piece[]): Position | undefined {
		// Without its break a paragraph continues the one before it.
		while (first > 0 && !this.shows(this.paragraphs[first].pieces[0])) first--;
		const old = this.paragraphs.slice(first, last + 1);
		const behind = [...this.followers, ...this.held].filter(({ paragraph }) => paragraph > last);
		for (const follower of this.followers) {
			const pieces = old[follower.paragraph - first]?.pieces;
			if (pieces) putPlace(pieces, cut(pieces, follower.offset), makePiece('', plainFormat, 0, {}, follower));
		}

		const paragraphs: TextParagraph[] = [];
		let current: Piece[] = [];
		let offset = 0;
		const here = () => ({ paragraph: first + paragraphs.length, offset });
		let difference: Position | undefined;
		let hasOtherNotes = false;
		const pieces = old.flatMap(({ pieces }) => pieces);
		for (const piece of arrange?.(pieces) ?? pieces) {
			if (piece.follower) {
				Object.assign(piece.follower, here());
				if (this.held.has(piece.follower)) current.push(piece);
				continue;
			}
			if (piece.folded) {
				current.push(piece);
				continue;
			}
			const shown = this.shows(piece);
			const marks = marksOf(piece);
			const format = formatOf(piece);
			if (shown && piece.text === '\n') {
				if (current.length) paragraphs.push(makeParagraph(current));
				current = [];
				offset = 0;
			} else if (shown) offset += piece.text.length;
			const looksDifferent = marks !== piece.shownMarks || !isSameFormat(format, piece.shownFormat);
			if (shown !== piece.shown || (shown && looksDifferent)) difference = here();
			if (shown !== piece.shown && noteOf(piece) !== undefined) hasOtherNotes = true;
			piece.shown = shown;
			piece.shownMarks = marks;
			piece.shownFormat = format;
			addPiece(current, piece);
		}
		paragraphs.push(makeParagraph(current));

		for (const follower of behind) follower.paragraph += paragraphs.length - old.length;
		// What is only arranged follows from a change that has just made a new list.
		const list = arrange ? (this.paragraphs as TextParagraph[]) : this.paragraphs.slice();
		this.paragraphs = replaceItems(list, first, old.length, paragraphs);
		this.version++;
		this.onChange({ first, removed: old.length, inserted: paragraphs }, old);
		if (hasOtherNotes) {
			if (difference) this.followers.add(difference);
			this.numberNotes();
			if (difference) this.followers.delete(difference);
		}
		return difference;
	}

	private shows(piece: Piece): boolean {
		return counts(piece) && (piece.note === undefined || this.noteNumbers.has(piece.note));
	}

	/**
	 * Notes come in the order of their numbers in the text, and are counted by it. That is nobody's edit: it follows from
	 * what shows.
	 */
	private numberNotes(): void {
		const numbers = new Map<number, number>();
		const renumbered: number[] = [];
		const end = this.paragraphs.findLastIndex(({ note }) => note === undefined);
		for (let at = 0; at <= end; at++) {
			for (const { text, marks } of this.paragraphs[at].runs) {
				const { note } = lookOf(marks);
				if (note === undefined) continue;
				const number = numbers.get(note) ?? numbers.size + 1;
				numbers.set(note, number);
				if (text !== String(number) && renumbered.at(-1) !== at) renumbered.push(at);
			}
		}
		this.noteNumbers = numbers;
		const renumber = (pieces: Piece[]) => writeNumbers(pieces, numbers);
		for (const at of renumbered) this.settle(at, at, renumber);
		const placeOf = ({ note }: Piece) => (note === undefined ? 0 : (numbers.get(note) ?? numbers.size + 1));
		this.settle(end, this.paragraphs.length - 1, (pieces) =>
			renumber(unfold(pieces).sort((a, b) => placeOf(a) - placeOf(b))),
		);
	}
}

export function comparePositions(a: Position, b: Position): number {
	return a.paragraph - b.paragraph || a.offset - b.offset;
}

/** A stretch of one paragraph. */
export function rangeIn(paragraph: number, offset: number, length: number): Range {
	return { from: { paragraph, offset }, to: { paragraph, offset: offset + length } };
}

/** Of one paragraph. */
export function textIn({ paragraphs }: Pick<TextModel, 'paragraphs'>, { from, to }: Range): string {
	return paragraphs[from.paragraph].text.slice(from.offset, to.offset);
}

export function isBetween(from: Position, place: Position, to: Position): boolean {
	return comparePositions(from, place) <= 0 && comparePositions(place, to) <= 0;
}

/** The runs between two offsets, cut to them. */
export function* sliceRuns(runs: readonly Run[], start: number, end: number): Generator<Run> {
	let at = 0;
	for (const { text, marks } of runs) {
		if (at >= end) return;
		const part = text.slice(Math.max(0, start - at), end - at);
		if (part && at + text.length > start) yield { text: part, marks };
		at += text.length;
	}
}

function makeParagraph(pieces: Piece[]): TextParagraph {
	const runs: { text: string; marks: number }[] = [];
	for (const { shown, text, shownMarks } of pieces.slice(1)) {
		if (!shown) continue;
		const before = runs.at(-1);
		if (before?.marks === shownMarks) before.text += text;
		else runs.push({ text, marks: shownMarks });
	}
	const text = runs.map(({ text }) => text).join('');
	const format = pieces[0].shownFormat;
	return {
		...format,
		columns: format.columns && columnsOf(text, format.columns),
		runs,
		text,
		pieces: fold(pieces),
	};
}

/** A row may lose cells with the table of somebody else, who takes that back. With its last border it is no row. */
function columnsOf(row: string, columns: number): number | undefined {
	const cells = row.split('\t').length;
	return cells > 1 || columns === 1 ? cells : undefined;
}

function marksOf({ marks, formatted, note: around }: Piece): number {
	const { note } = lookOf(marks);
	for (const { edit, change } of formatted) if (!edit.undone) marks = change(marks);
	if (note === undefined) return marks;
	// The number of a note stays one, whatever it looks like.
	const raised = (withLook(marks, { note }) & ~Mark.subscript) | Mark.superscript;
	return around === undefined ? raised : raised & ~recordedMarks;
}

function formatOf({ format, reformatted }: Piece): ParagraphFormat {
	if (!reformatted) return format;
	const counting = reformatted.filter(({ edit }) => !edit.undone);
	return Object.assign({}, format, ...counting.map(({ change }) => change));
}

function isSameFormat(a: ParagraphFormat, b: ParagraphFormat): boolean {
	return a === b || formatNames.every((name) => a[name] === b[name]);
}
