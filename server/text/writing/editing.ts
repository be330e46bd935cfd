/** What a view does to the text, whichever key, command or paste asks for it. */

import { isReadLeftward } from '../../layout/visualOrder';
import { isWithinLink, linkOf } from '../fields/links';
import { commonMarks, lookMask, lookOf, withLook, withoutOwn } from '../looks/letterLooks';
import { paragraphStyles } from '../looks/paragraphStyles';
import { crossesNote, leaveNotes } from '../notes/notes';
import {
	comparePositions,
	type FormatChange,
	Mark,
	type MarksChange,
	type Paragraph,
	type Position,
	type Range,
	type TextModel,
} from '../TextModel';
import type { TextView as View } from '../TextView';
import { markInserted } from './changes';
import { crossesCells, erase, placeOfNew } from './erasing';

/** Whoever has just sized a picture and writes on doesn't mean to replace it. */
const takesPlaceOfPicture = new Set(['paste', 'picture', 'cut', 'removal']);

/** Puts text in the place of the selection. Changes of the same kind in a row are undone together. */
export function insert(view: View, paragraphs: readonly Paragraph[], kind: string): void {
	if (!takesPlaceOfPicture.has(kind)) view.pictures?.letGo();
	leaveNotes(view);
	const { text } = view;
	// Replacing a selection begins an edit, to which the letters that follow belong.
	if (view.hasSelection) view.history.close();
	const edit = view.history.edit(kind);
	// The caret and the other end of the selection follow the text.
	const place = placeOfNew(view);
	if (view.hasSelection) erase(view, edit, view.selection);
	const added = view.isTracking ? markInserted(paragraphs) : paragraphs;
	view.setCaret(text.insert(edit, place, added));
}

const LETTER = /\p{L}/u;
/** Chinese and Japanese words have no blanks between them. Input methods begin the next one with other letters. */
const NEXT_WORD = /^\p{scx=Han}\P{scx=Han}/u;

/** Typed text takes the format of the text before it, unless another one was chosen. */
export function type(view: View, paragraphs: readonly Paragraph[]): void {
	const marks = marksAtCaret(view);
	const { paragraphs: before } = view.text;
	const hasLetters = before.length > 1 || LETTER.test(before[0].text);
	const { paragraph, offset } = view.caret;
	const written = before[paragraph].text.slice(offset - 1, offset) + (paragraphs[0].runs[0]?.text ?? '');
	if (view.history.typing && NEXT_WORD.test(written)) view.history.close();
	insert(
		view,
		paragraphs.map((paragraph) => ({
			...paragraph,
			runs: paragraph.runs.map(({ text }) => ({ text, marks })),
		})),
		'typing',
	);
	// The first letter of a text tells from which side it is read.
	if (!hasLetters && isReadLeftward(LETTER.exec(view.text.paragraphs[0].text)?.[0])) {
		view.text.formatParagraphs(view.history.edit('typing'), 0, 0, { isRightToLeft: true });
	}
	// The next word is an edit of its own.
	if (paragraphs.at(-1)?.runs.at(-1)?.text.endsWith(' ')) view.history.close();
}

/** Each place keeps the format of its text. All of it is one step for Undo. */
export function replaceAll(view: View, places: readonly Range[], replacement: string): void {
	const { text, history, isTracking } = view;
	history.close();
	const edit = history.edit('replacement');
	// From the end, as places behind a change move with it.
	for (const { from, to } of places.toReversed()) {
		const runs = [{ text: replacement, marks: withoutOwn(commonFormat(text, from, to)) }];
		const added = [{ style: 'text', runs } as const];
		text.insert(edit, to, isTracking ? markInserted(added) : added);
		erase(view, edit, { from, to });
	}
	history.close();
}

/** What is bold or italic in the text stays so; beyond that it looks as its new place does. */
export function withFormatAtCaret(view: View, paragraphs: readonly Paragraph[]): Paragraph[] {
	const { from } = view.selection;
	const [format] = view.text.read(from, from);
	// What takes the place of a link leads there, too.
	const common = view.hasSelection ? withoutRecorded(formatAtCaret(view)) : marksAtCaret(view);
	return paragraphs.map((paragraph) => {
		// Notes go to the others.
		if (paragraph.note !== undefined) return paragraph;
		const runs = paragraph.runs.map(({ text, marks }) => ({
			text,
			marks: withLook(marks | (common & ~lookMask), { ...lookOf(common), ...lookOf(marks) }),
		}));
		return { ...format, runs };
	});
}

/** `picture` is its character. It may go elsewhere than where its person is by now. */
export function insertPicture(view: View, picture: string, place: Position = view.selection.to): void {
	const { text, history, selection } = view;
	const paragraphs = [{ style: 'text', runs: [{ text: picture, marks: 0 }] }] as const;
	history.close();
	if (comparePositions(place, selection.to) === 0) insert(view, paragraphs, 'picture');
	else text.insert(history.edit('picture'), place, view.isTracking ? markInserted(paragraphs) : paragraphs);
	history.close();
}

export function breakParagraph(view: View): void {
	leaveNotes(view);
	const to = placeOfNew(view);
	const { text, list } = view.text.paragraphs[to.paragraph];
	// An empty item ends its list.
	if (list && !text && !view.hasSelection) {
		formatParagraphs(view, { list: undefined, level: undefined });
		return;
	}
	const [format] = view.text.read(to, to);
	const next: Paragraph = { ...format, startsPage: undefined, isContents: undefined };
	const endsThere = paragraphStyles[format.style].isOneLine && to.offset === text.length;
	const marks = marksAtCaret(view);
	view.history.close();
	// A heading is one line; what follows it is text.
	insert(view, [format, endsThere ? { ...next, style: 'text' } : next], 'break');
	view.history.close();
	// Whoever writes bold goes on so in the next line, which has no letters yet to go by.
	if (marks && !endsThere && !view.text.paragraphs[view.caret.paragraph].text) view.chosenMarks = marks;
}

/** What follows begins a page. In a table that is the row of the caret. */
export function breakPage(view: View): void {
	leaveNotes(view);
	const to = placeOfNew(view);
	if (view.text.paragraphs[to.paragraph].columns) {
		view.history.close();
		const edit = view.history.edit('break');
		view.text.formatParagraphs(edit, to.paragraph, to.paragraph, { startsPage: true });
		view.history.close();
		return;
	}
	const [format] = view.text.read(to, to);
	view.history.close();
	insert(view, [format, { ...format, startsPage: true }], 'break');
	view.history.close();
}

/** Before a paragraph there may stand more than the text above it: that goes first. */
export function removeBefore(view: View, place: Position): void {
	const { list, startsPage } = view.text.paragraphs[view.caret.paragraph];
	const isAtStart = !view.hasSelection && view.caret.offset === 0;
	if (isAtStart && list) formatParagraphs(view, { list: undefined, level: undefined });
	else if (isAtStart && startsPage) formatParagraphs(view, { startsPage: undefined });
	else removeTo(view, place, 'backspace');
}

/** Deletes from the caret to a place, or exactly the selection when there is one. */
export function removeTo(view: View, place: Position, kind: string): void {
	if (view.hasSelection) removeSelection(view);
	else if (comparePositions(view.caret, place) !== 0) {
		const [from, to] = [view.caret, place].sort(comparePositions);
		if (crossesCells(view.text, { from, to }) || crossesNote(view.text, { from, to })) return;
		const { typing } = view.history;
		const isCorrection = typing !== undefined && view.text.isWrittenBy(typing, from, to);
		view.setCaret(place, true);
		erase(view, view.history.edit(kind, isCorrection), view.selection);
		// What is only marked as deleted still stands there.
		view.setCaret(view.caret);
	}
}

export function removeSelection(view: View, kind = 'removal'): void {
	if (!view.hasSelection) return;
	insert(view, [], kind);
	view.history.close();
}

/** Sets a mark, or clears it where all of the selection has it. Several at once are one step for Undo. */
export function toggleMark(view: View, mark: number): void {
	const common = marksAtCaret(view);
	if (mark) changeMarks(view, (marks) => (marks | (mark & ~common)) & ~(mark & common));
}

/** For the selected text, or for what is typed next. */
export function changeMarks(view: View, change: MarksChange): void {
	if (!view.hasSelection) {
		const { style } = view.text.paragraphs[view.caret.paragraph];
		view.chosenMarks = change(marksAtCaret(view), style);
		return;
	}
	const { from, to } = view.selection;
	view.history.close();
	view.text.changeMarks(view.history.edit('format'), from, to, change);
	view.history.close();
}

/** For all paragraphs that the selection touches. */
export function formatParagraphs(view: View, change: FormatChange): void {
	const { from, to } = view.selection;
	view.history.close();
	view.text.formatParagraphs(view.history.edit('paragraphs'), from.paragraph, to.paragraph, change);
	view.history.close();
}

/** The marks that all of the selection has, or those that typed text gets. */
export function marksAtCaret(view: View): number {
	const format = withoutRecorded(formatAtCaret(view));
	// Who writes beside the number of a note means it plain.
	const marks = withoutOwn(lookOf(format).note === undefined ? format : format & ~Mark.superscript);
	const goesOn = linkOf(marks) === undefined || isWithinLink(view.text, view.selection.to);
	return goesOn ? marks : withLook(marks, { link: undefined });
}

const withoutRecorded = (marks: number) => marks & ~(Mark.inserted | Mark.deleted);

function formatAtCaret(view: View): number {
	const { text } = view;
	if (view.chosenMarks !== undefined) return view.chosenMarks;
	const { from, to } = view.selection;
	if (view.hasSelection) return commonFormat(text, from, to);
	const { runs } = text.paragraphs[from.paragraph];
	let offset = 0;
	const before = runs.find((run) => {
		offset += run.text.length;
		return offset >= from.offset;
	});
	if (!before) return 0;
	return before.marks;
}

function commonFormat(text: TextModel, from: Position, to: Position): number {
	const runs = text.read(from, to).flatMap((paragraph) => paragraph.runs);
	return runs.length ? runs.map(({ marks }) => marks).reduce(commonMarks) : 0;
}
