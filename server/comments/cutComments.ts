/** Comments in a text go along with their words when these are cut and pasted elsewhere. */

import { noteOf } from '../text/looks/letterLooks';
import { nextWord, previousWord } from '../text/movement';
import type { TextDocument } from '../text/TextDocument';
import {
	comparePositions,
	type Paragraph,
	type Position,
	type Range,
	rangeIn,
	type TextModel,
	textIn,
} from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { withoutDeleted } from '../text/writing/changes';
import { partsBetween } from '../text/writing/erasing';
import type { Edit } from '../undo/edits';

/** What a comment is about. */
export interface CommentedWords extends Range {
	/** Where that was cut. While changes are recorded it still stands there, and what was pasted may be rejected. */
	readonly before?: CommentedWords;
}

/** Where it is now. */
export function wordsOf(place: CommentedWords): Range {
	const before = place.before && wordsOf(place.before);
	return before && isEmpty(place) && !isEmpty(before) ? before : place;
}

const isEmpty = ({ from, to }: Range) => comparePositions(from, to) === 0;

/** What was cut with comments in it. */
interface Cut {
	readonly text: TextModel;
	/** Where it was, and is again once that is undone or rejected. */
	readonly place: Range;
	readonly letters: string;
	/** Which of the letters each is about. */
	readonly comments: readonly { place: CommentedWords; start: number; end: number }[];
}

/** By what the view has copied. */
const cuts = new WeakMap<readonly Paragraph[], Cut>();

/** Called before the selected text goes, of which the view has a copy. A comment stays with what is left of its words. */
export function rememberComments({ document, text, selection, hasSelection, copied }: TextView): void {
	const { comments, text: own } = document as TextDocument;
	if (text !== own || !hasSelection || !comments.list.length) return;
	const selected = partsBetween(text, selection.from, selection.to).reverse();
	const letters = new Letters(text, [...selected, ...notesWith(copied, text)]);
	const taken = [...new Set(comments.list.map(({ place }) => place))].flatMap((place) => {
		const words = wordsOf(place);
		const { from, to } = isEmpty(words) ? wordBeside(text, words.to) : words;
		const [start, end] = [letters.countBefore(from), letters.countBefore(to)];
		return start < end && end - start === lettersIn(text, from, to).length ? { place, start, end } : [];
	});
	if (taken.length)
		cuts.set(copied, { text, place: text.hold(selection), letters: letters.all, comments: taken });
}

/** Called when an edit has pasted something, perhaps what was cut. Pasted once more, that is a copy without comments. */
export function bringComments({ document, text, copied }: TextView, edit: Edit): void {
	const cut = cuts.get(copied);
	if (cut?.text !== text) return;
	const letters = new Letters(text, text.writtenBy(edit));
	const back = lettersIn(text, cut.place.from, cut.place.to);
	if (letters.all !== cut.letters || (back && cut.letters.startsWith(back))) return;
	for (const { place, start, end } of cut.comments) {
		const now = text.hold({ from: letters.at(start).from, to: letters.at(end - 1).to });
		(document as TextDocument).comments.move(edit, place, { ...now, before: place });
	}
}

/** Those that go with the numbers in a text. */
function notesWith(copied: readonly Paragraph[], { paragraphs }: TextModel): Range[] {
	const notes = new Set(copied[0].note === undefined ? copied.map(({ note }) => note) : []);
	return paragraphs.flatMap(({ note, text }, at) =>
		note !== undefined && notes.has(note) ? rangeIn(at, 0, text.length) : [],
	);
}

/** What a comment is about that was made without a selection. */
function wordBeside(text: TextModel, at: Position): Range {
	return at.offset ? { from: previousWord(text, at), to: at } : { from: at, to: nextWord(text, at) };
}

/** Of some parts of a text, each within a paragraph. */
class Letters {
	readonly all: string;
	private readonly parts: readonly (Range & { start: number })[];

	constructor(
		private readonly text: TextModel,
		parts: readonly Range[],
	) {
		let all = '';
		this.parts = parts.map(({ from, to }) => {
			const start = all.length;
			all += lettersIn(text, from, to);
			return { from, to, start };
		});
		this.all = all;
	}

	countBefore(place: Position): number {
		const part = this.parts.findLast(({ from }) => comparePositions(from, place) <= 0);
		if (!part) return 0;
		const to = comparePositions(part.to, place) < 0 ? part.to : place;
		return part.start + lettersIn(this.text, part.from, to).length;
	}

	at(index: number): Range {
		const part = this.parts.findLast(({ start }) => start <= index)!;
		const letters = [...textIn(this.text, part).matchAll(/\S/g)];
		const { paragraph, offset } = part.from;
		return rangeIn(paragraph, offset + letters[index - part.start].index, 1);
	}
}

/** Without blanks and the numbers of notes, which may be others where the text is pasted. */
function lettersIn(text: TextModel, from: Position, to: Position): string {
	const runs = withoutDeleted(text.read(from, to)).flatMap(({ runs }) => runs);
	return runs.map((run) => (noteOf(run) === undefined ? run.text.replace(/\s/g, '') : '')).join('');
}
