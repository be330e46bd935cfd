/**
 * The text of a document: paragraphs of formatted runs, which several people edit at once.
 *
 * Nothing is ever taken out. Each piece of text remembers the edits that inserted, removed and formatted it,
 * and whether it shows follows from those that count. Undoing an edit means that it no longer counts, so one
 * person's undo leaves everybody else's work as it is, in whatever order things happened.
 */

/** A place between two characters. */
export interface Position {
	paragraph: number;
	offset: number;
}

/** Bits of a run's format. */
export const Mark = { bold: 1, italic: 2, underline: 4 } as const;

/** The tag that stands for each mark wherever text is written down. */
export const markTags = [
	['b', Mark.bold],
	['i', Mark.italic],
	['u', Mark.underline],
] as const;

export type ParagraphStyle = 'title' | 'heading' | 'text';

export interface Run {
	readonly text: string;
	/** Bits of `Mark`. */
	readonly marks: number;
}

export interface Paragraph {
	readonly style: ParagraphStyle;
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

interface Piece {
	/** A line feed is the break that begins a paragraph. */
	text: string;
	style: ParagraphStyle;
	marks: number;
	inserted: number;
	removed: readonly number[];
	formatted: readonly { edit: number; mark: number; on: boolean }[];
	/** The state at the last `settle`, which works out the next one. */
	shown: boolean;
	shownMarks: number;
}

/** The number of the edit that made the text as it was opened. */
const OPENED = 0;

export class TextModel {
	paragraphs: readonly TextParagraph[] = [];
	/** Positions that stay with the text around them: everybody's carets. */
	readonly followers = new Set<Position>();
	onChange: (change: ParagraphChange) => void = () => {};
	/** Grows with each change. */
	version = 0;
	private readonly undone = new Set<number>();
	private latestEdit = OPENED;

	constructor(paragraphs: readonly Paragraph[]) {
		const opened = paragraphs.length ? paragraphs : [{ style: 'text', runs: [] } as const];
		const pieces = opened.flatMap((paragraph) => piecesOf(paragraph, OPENED));
		this.paragraphs = this.build(pieces).paragraphs;
	}

	get end(): Position {
		const paragraph = this.paragraphs.length - 1;
		return { paragraph, offset: this.paragraphs[paragraph].text.length };
	}

	/** The same place, or the last one before it where the text has become shorter. */
	nearest({ paragraph, offset }: Position): Position {
		if (paragraph >= this.paragraphs.length) return this.end;
		return { paragraph, offset: Math.min(offset, this.paragraphs[paragraph].text.length) };
	}

	/** The number of a new edit. What is done under one number is undone together. */
	newEdit(): number {
		return ++this.latestEdit;
	}

	/** Inserts runs, and between them the breaks of further paragraphs. Gives the place behind. */
	insert(edit: number, at: Position, paragraphs: readonly Paragraph[]): Position {
		const into = this.paragraphs[at.paragraph];
		const index = cut(into.pieces, at.offset);
		const added = paragraphs.flatMap((paragraph, i) => piecesOf(paragraph, edit).slice(i ? 0 : 1));
		into.pieces = into.pieces.slice(0, index).concat(added, into.pieces.slice(index));
		this.settle(at.paragraph, at.paragraph);
		const last = paragraphs.at(-1)?.runs.reduce((length, run) => length + run.text.length, 0) ?? 0;
		return paragraphs.length > 1
			? { paragraph: at.paragraph + paragraphs.length - 1, offset: last }
			: { paragraph: at.paragraph, offset: at.offset + last };
	}

	remove(edit: number, from: Position, to: Position): void {
		for (const piece of this.shownBetween(from, to)) piece.removed = [...piece.removed, edit];
		this.settle(from.paragraph, to.paragraph);
	}

	/** Sets or clears one mark of the text between two places. */
	format(edit: number, from: Position, to: Position, mark: number, on: boolean): void {
		for (const piece of this.shownBetween(from, to)) {
			piece.formatted = [...piece.formatted, { edit, mark, on }];
		}
		this.settle(from.paragraph, to.paragraph);
	}

	/**
	 * Lets an edit no longer count, or count again. Gives the place of the change, or nothing when it makes no
	 * difference, as for text that somebody else has removed since.
	 */
	setUndone(edit: number, undone: boolean): Position | undefined {
		if (undone) this.undone.add(edit);
		else this.undone.delete(edit);
		const concerned = (paragraph: TextParagraph) => paragraph.pieces.some((piece) => concerns(piece, edit));
		const first = this.paragraphs.findIndex(concerned);
		return first < 0 ? undefined : this.settle(first, this.paragraphs.findLastIndex(concerned));
	}

	/** A copy of the text between two places. */
	read(from: Position, to: Position): Paragraph[] {
		return this.paragraphs.slice(from.paragraph, to.paragraph + 1).map(({ style, text, runs }, i) => {
			const start = i ? 0 : from.offset;
			const end = from.paragraph + i === to.paragraph ? to.offset : text.length;
			return { style, runs: [...sliceRuns(runs, start, end)] };
		});
	}

	/** The pieces that show between two places, cut out of their neighbours. */
	private shownBetween(from: Position, to: Position): Piece[] {
		const found: Piece[] = [];
		for (let i = from.paragraph; i <= to.paragraph; i++) {
			const { pieces } = this.paragraphs[i];
			const start = i === from.paragraph ? cut(pieces, from.offset) : 0;
			const end = i === to.paragraph ? cut(pieces, to.offset) : pieces.length;
			for (const piece of pieces.slice(start, end)) if (piece.shown) found.push(piece);
		}
		return found;
	}

	/**
	 * Works out anew what shows of these paragraphs after their pieces have changed, and takes the followers
	 * along. Gives the place of the last difference.
	 */
	private settle(first: number, last: number): Position | undefined {
		// Without its break a paragraph continues the one before it.
		while (first > 0 && !this.counts(this.paragraphs[first].pieces[0])) first--;
		const old = this.paragraphs.slice(first, last + 1);
		const carried = [...this.followers]
			.filter(({ paragraph }) => paragraph >= first && paragraph <= last)
			.map((follower) => ({
				follower,
				index: indexOfPosition(old, follower.paragraph - first, follower.offset),
			}));

		const { paragraphs, difference } = this.build(old.flatMap(({ pieces }) => pieces));
		this.paragraphs = this.paragraphs.slice(0, first).concat(paragraphs, this.paragraphs.slice(last + 1));

		const positionAt = (index: number) => {
			const { paragraph, offset } = positionOfIndex(paragraphs, index);
			return { paragraph: first + paragraph, offset };
		};
		for (const follower of this.followers) {
			if (follower.paragraph > last) follower.paragraph += paragraphs.length - old.length;
		}
		for (const { follower, index } of carried) Object.assign(follower, positionAt(index));
		this.version++;
		this.onChange({ first, removed: old.length, inserted: paragraphs });
		return difference === undefined ? undefined : positionAt(difference);
	}

	/** Makes paragraphs from pieces; `difference` is the index behind the last piece that looks different now. */
	private build(pieces: readonly Piece[]): { paragraphs: TextParagraph[]; difference?: number } {
		const paragraphs: TextParagraph[] = [];
		let difference: number | undefined;
		let index = 0;
		let current: Piece[] = [];
		const finish = () => {
			if (current.length) paragraphs.push(makeParagraph(current));
		};
		for (const piece of pieces) {
			const shown = this.counts(piece);
			const marks = this.marksOf(piece);
			index += piece.text.length;
			if (shown !== piece.shown || (shown && marks !== piece.shownMarks)) difference = index;
			piece.shown = shown;
			piece.shownMarks = marks;
			const before = current.at(-1);
			if (shown && piece.text === '\n') {
				finish();
				current = [piece];
			} else if (before && haveSameHistory(before, piece)) before.text += piece.text;
			else current.push(piece);
		}
		finish();
		return { paragraphs, difference };
	}

	private counts({ inserted, removed }: Piece): boolean {
		return !this.undone.has(inserted) && removed.every((edit) => this.undone.has(edit));
	}

	private marksOf({ marks, formatted }: Piece): number {
		for (const { edit, mark, on } of formatted) {
			if (!this.undone.has(edit)) marks = on ? marks | mark : marks & ~mark;
		}
		return marks;
	}
}

export function comparePositions(a: Position, b: Position): number {
	return a.paragraph - b.paragraph || a.offset - b.offset;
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

/** Spelt out, as thousands of pieces that are spread from a template take ten times as long to go through. */
function makePiece(text: string, style: ParagraphStyle, marks: number, inserted: number): Piece {
	return { text, style, marks, inserted, removed: [], formatted: [], shown: false, shownMarks: 0 };
}

function piecesOf({ style, runs }: Paragraph, inserted: number): Piece[] {
	const text = runs
		.filter(({ text }) => text)
		.map(({ text, marks }) => makePiece(text, style, marks, inserted));
	return [makePiece('\n', style, 0, inserted), ...text];
}

function makeParagraph(pieces: Piece[]): TextParagraph {
	const runs: { text: string; marks: number }[] = [];
	for (const { shown, text, shownMarks } of pieces.slice(1)) {
		if (!shown) continue;
		const before = runs.at(-1);
		if (before?.marks === shownMarks) before.text += text;
		else runs.push({ text, marks: shownMarks });
	}
	return { style: pieces[0].style, runs, text: runs.map(({ text }) => text).join(''), pieces };
}

/** Cuts the pieces of a paragraph at an offset of the text that shows, and gives the index behind the cut. */
function cut(pieces: Piece[], offset: number): number {
	let index = 1;
	for (let i = 1; offset > 0; i++) {
		const piece = pieces[i];
		if (!piece.shown) continue;
		if (piece.text.length > offset) {
			pieces.splice(i + 1, 0, { ...piece, text: piece.text.slice(offset) });
			piece.text = piece.text.slice(0, offset);
		}
		offset -= piece.text.length;
		index = i + 1;
	}
	return index;
}

function concerns({ inserted, removed, formatted }: Piece, edit: number): boolean {
	return inserted === edit || removed.includes(edit) || formatted.some((format) => format.edit === edit);
}

/** Such neighbours show and hide together for good, and can be one piece. */
function haveSameHistory(a: Piece, b: Piece): boolean {
	return (
		a.inserted === b.inserted &&
		a.marks === b.marks &&
		a.text !== '\n' &&
		b.text !== '\n' &&
		a.removed.length === b.removed.length &&
		a.removed.every((edit, i) => edit === b.removed[i]) &&
		a.formatted.length === b.formatted.length &&
		a.formatted.every(({ edit, mark, on }, i) => {
			const other = b.formatted[i];
			return edit === other.edit && mark === other.mark && on === other.on;
		})
	);
}

/** A position as the number of characters before it, counting also those that don't show. */
function indexOfPosition(paragraphs: readonly TextParagraph[], paragraph: number, offset: number): number {
	let index = 0;
	for (const { pieces } of paragraphs.slice(0, paragraph)) index += lengthOf(pieces);
	const { pieces } = paragraphs[paragraph];
	index += 1;
	for (let i = 1; offset > 0; i++) {
		const { shown, text } = pieces[i];
		index += shown ? Math.min(offset, text.length) : text.length;
		if (shown) offset -= Math.min(offset, text.length);
	}
	return index;
}

function positionOfIndex(paragraphs: readonly TextParagraph[], index: number): Position {
	let paragraph = 0;
	while (paragraph < paragraphs.length - 1 && index > lengthOf(paragraphs[paragraph].pieces)) {
		index -= lengthOf(paragraphs[paragraph].pieces);
		paragraph++;
	}
	let offset = 0;
	let at = 1;
	for (const { shown, text } of paragraphs[paragraph].pieces.slice(1)) {
		if (at >= index) break;
		if (shown) offset += Math.min(text.length, index - at);
		at += text.length;
	}
	return { paragraph, offset };
}

function lengthOf(pieces: readonly Piece[]): number {
	return pieces.reduce((length, { text }) => length + text.length, 0);
}
