/**
 * What the paragraphs of a `TextModel` are made of: pieces that are cut where people change something, and joined again
 * where nothing tells them apart any more.
 */

import { type Edit, longAgo, splitFinal } from '../undo/edits';
import { noteOf } from './looks/letterLooks';
import type { Paragraph, ParagraphFormat, Position } from './TextModel';

/** A stretch of text that has one history. */
export interface Piece {
	/** A line feed is the break that begins a paragraph, and has its format. */
	text: string;
	format: ParagraphFormat;
	marks: number;
	inserted: Edit;
	removed: readonly Edit[];
	formatted: readonly Format[];
	/** Edits that gave the paragraph of a break another format. */
	reformatted?: readonly { edit: Edit; change: Partial<ParagraphFormat> }[];
	/** The note in which it stands. It shows only while its number does. */
	note?: number;
	/** The state at the last `settle`, which works out the next one. */
	shown: boolean;
	shownMarks: number;
	shownFormat: ParagraphFormat;
	/** Somebody's caret, which stands among the pieces while `settle` sorts them, or a held place, which stays there. */
	follower?: Position;
	/** Of a held place that belongs to the text before it: what is written there comes behind. */
	belongsToBefore?: boolean;
	/** Hidden pieces for which this one stands, so that letters beside them don't cost more the more they are. */
	folded?: readonly Piece[];
}

/** An edit that changed the marks. */
interface Format {
	edit: Edit;
	change(marks: number): number;
}

/** As many hidden pieces in a row become one. */
const FOLDED_TOGETHER = 10;

export const plainFormat: ParagraphFormat = { style: 'text' };

/** Spelt out, as thousands of pieces that are spread from a template take ten times as long to go through. */
export function makePiece(
	text: string,
	format: ParagraphFormat,
	marks: number,
	inserted: Edit,
	follower?: Position,
): Piece {
	return {
		text,
		format,
		marks,
		inserted,
		removed: [],
		formatted: [],
		reformatted: undefined,
		note: undefined,
		shown: false,
		shownMarks: 0,
		shownFormat: format,
		follower,
	};
}

export function piecesOf({ runs, ...format }: Paragraph, inserted: Edit): Piece[] {
	const text = runs.filter(({ text }) => text);
	const pieces = [
		makePiece('\n', format, 0, inserted),
		...text.map(({ text, marks }) => makePiece(text, plainFormat, marks, inserted)),
	];
	if (format.note !== undefined) for (const piece of pieces) piece.note = format.note;
	return pieces;
}

export function fold(pieces: Piece[]): Piece[] {
	if (pieces.length < FOLDED_TOGETHER) return pieces;
	const kept: Piece[] = [];
	/** Where the hidden ones at the end of those begin. */
	let start = 0;
	const foldLast = () => {
		if (kept.length - start < FOLDED_TOGETHER) return;
		const piece = makePiece('', plainFormat, 0, {});
		piece.folded = kept.splice(start);
		kept.push(piece);
	};
	for (const piece of pieces) {
		const isHidden = !piece.shown && !piece.follower;
		if (!isHidden) foldLast();
		kept.push(piece);
		if (!isHidden) start = kept.length;
	}
	foldLast();
	return kept;
}

export function unfold(pieces: readonly Piece[]): Piece[] {
	return pieces.flatMap((piece) => (piece.folded ? unfold(piece.folded) : piece));
}

/** Cuts the pieces of a paragraph at an offset of the text that shows, and gives the index behind the cut. */
export function cut(pieces: Piece[], offset: number): number {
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

/** Cuts the pieces for new text at an offset. It goes behind the ends of what is held there, and the number of a note. */
export function placeToWrite(pieces: Piece[], offset: number): number {
	let index = cut(pieces, offset);
	const isBeforeText = (piece: Piece) =>
		piece.belongsToBefore || (piece.note !== undefined && noteOf(piece) !== undefined);
	while (pieces[index] && (isBeforeText(pieces[index]) || isOfOneNumber(pieces, index))) index++;
	return index;
}

/** Whether the number of a note goes on with a piece. */
export function isOfOneNumber(pieces: readonly Piece[], index: number): boolean {
	const note = pieces[index] && noteOf(pieces[index]);
	return note !== undefined && index > 0 && noteOf(pieces[index - 1]) === note;
}

/** Adds somebody's place, which goes with the text before it. */
export function putPlace(pieces: Piece[], index: number, place: Piece): void {
	place.note = pieces[index - 1].note;
	pieces.splice(index, 0, place);
}

export function writeNumbers(pieces: Piece[], numbers: ReadonlyMap<number, number>): Piece[] {
	const written = new Set<string>();
	for (const piece of pieces) {
		const number = numbers.get(noteOf(piece) ?? -1);
		if (number === undefined || !counts(piece)) continue;
		const letters = piece.note === undefined ? String(number) : noteBeginning(number);
		// It is in several pieces once a part of it has another format.
		piece.text = written.has(letters) ? '' : letters;
		written.add(letters);
	}
	return pieces.filter(({ text, follower, folded }) => text || follower || folded);
}

/** The blank is part of it. */
export const noteBeginning = (number: number | string) => `${number} `;

export function counts({ inserted, removed }: Piece): boolean {
	return !inserted.undone && removed.every((edit) => edit.undone);
}

export function concerns(piece: Piece, edit: Edit): boolean {
	const { inserted, removed, formatted, reformatted = [], folded = [] } = piece;
	const isOfEdit = (change: { edit: Edit }) => change.edit === edit;
	return (
		inserted === edit ||
		removed.includes(edit) ||
		formatted.some(isOfEdit) ||
		reformatted.some(isOfEdit) ||
		folded.some((hidden) => concerns(hidden, edit))
	);
}

export function isPartlyFinal({
	inserted,
	removed,
	formatted,
	reformatted = [],
	folded = [],
}: Piece): boolean {
	const isOfFinal = ({ edit }: { edit: Edit }) => edit.isFinal;
	return (
		(inserted !== longAgo && inserted.isFinal) ||
		removed.some(({ isFinal }) => isFinal) ||
		formatted.some(isOfFinal) ||
		reformatted.some(isOfFinal) ||
		folded.some(isPartlyFinal)
	);
}

/** What has gone for good is left out, and what has come for good is as if it had always been so. */
export function withoutFinal(pieces: readonly Piece[]): Piece[] {
	const kept = pieces.filter(({ follower, inserted, removed }) => {
		const isGone =
			(inserted.isFinal && inserted.undone) || removed.some((edit) => edit.isFinal && !edit.undone);
		return follower || !isGone;
	});
	for (const piece of kept) {
		if (piece.inserted.isFinal) piece.inserted = longAgo;
		piece.removed = piece.removed.filter(({ isFinal }) => !isFinal);
		const [formats, laterFormats] = splitFinal(piece.formatted);
		piece.marks = formats.reduce((marks, { change }) => change(marks), piece.marks);
		piece.formatted = laterFormats;
		if (!piece.reformatted) continue;
		const [changes, laterChanges] = splitFinal(piece.reformatted);
		piece.format = Object.assign({}, piece.format, ...changes.map(({ change }) => change));
		piece.reformatted = laterChanges.length ? laterChanges : undefined;
	}
	return kept;
}

export function joinAlike(pieces: readonly Piece[]): Piece[] {
	const joined: Piece[] = [];
	for (const piece of pieces) addPiece(joined, piece);
	return joined;
}

export function addPiece(pieces: Piece[], piece: Piece): void {
	const before = pieces.at(-1);
	if (before && haveSameHistory(before, piece)) before.text += piece.text;
	else pieces.push(piece);
}

/** Such neighbours show and hide together for good, and can be one piece. */
function haveSameHistory(a: Piece, b: Piece): boolean {
	return (
		a.inserted === b.inserted &&
		a.marks === b.marks &&
		a.note === b.note &&
		a.text !== '\n' &&
		b.text !== '\n' &&
		areAlike(a.removed, b.removed) &&
		areAlike(a.formatted, b.formatted)
	);
}

function areAlike(a: readonly unknown[], b: readonly unknown[]): boolean {
	return a.length === b.length && a.every((item, i) => item === b[i]);
}
