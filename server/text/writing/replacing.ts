/** Makes one text of another, and leaves what they have in common: whoever writes there stays where they are. */

import type { Edit } from '../../undo/edits';
import { writeFormat, writeStored } from '../files/stored';
import { type Paragraph, type Run, sliceRuns, type TextModel, wholeFormat } from '../TextModel';

export function replaceText(edit: Edit, text: TextModel, paragraphs: readonly Paragraph[]): void {
	const [old, wanted] = [text.paragraphs, paragraphs].map((all) => all.map((each) => writeStored([each])));
	let start = commonStart(old, wanted);
	let end = commonEnd(old.slice(start), wanted.slice(start));
	if (start === old.length && start === wanted.length) return;
	// Breaks come and go with the text of a paragraph beside them.
	if (start + end >= Math.min(old.length, wanted.length)) {
		if (start > 0) start--;
		else end--;
	}
	const last = old.length - end - 1;
	const inserted = paragraphs.slice(start, paragraphs.length - end);
	const [oldFirst, oldLast, newFirst, newLast] = [
		text.paragraphs[start],
		text.paragraphs[last],
		inserted[0],
		inserted.at(-1)!,
	].map(({ runs }) => lettersOf(runs));
	const before = commonStart(oldFirst, newFirst);
	const after = commonEnd(
		oldLast.slice(last === start ? before : 0),
		newLast.slice(inserted.length === 1 ? before : 0),
	);
	const from = { paragraph: start, offset: before };
	text.remove(edit, from, { paragraph: last, offset: oldLast.length - after });
	const added = inserted.map((paragraph, i) => {
		const isLast = i === inserted.length - 1;
		const { length } = isLast ? newLast : lettersOf(paragraph.runs);
		return {
			...paragraph,
			runs: [...sliceRuns(paragraph.runs, i ? 0 : before, length - (isLast ? after : 0))],
		};
	});
	text.insert(edit, from, added);
	const [format, wantedFormat] = [text.paragraphs[start], paragraphs[start]];
	const isSame = format.style === wantedFormat.style && writeFormat(format) === writeFormat(wantedFormat);
	if (!isSame) text.formatParagraphs(edit, start, start, wholeFormat(wantedFormat));
}

/** How many are the same before the first that differs. */
function commonStart(one: readonly string[], other: readonly string[]): number {
	const at = one.findIndex((each, i) => each !== other[i]);
	return at < 0 ? one.length : at;
}

function commonEnd(one: readonly string[], other: readonly string[]): number {
	return commonStart(one.toReversed(), other.toReversed());
}

/** One for each place in the text. Both halves of a character name it whole, so that none is cut. */
function lettersOf(runs: readonly Run[]): string[] {
	return runs.flatMap(({ text, marks }) =>
		Array.from(text).flatMap((letter) => Array.from({ length: letter.length }, () => `${marks} ${letter}`)),
	);
}
