/** Deletes text. Tables keep their shape: their cells are emptied, and their rows go only as a whole. */

import type { Edit } from '../../undo/edits';
import { comparePositions, Mark, type Position, type Range, rangeIn, type TextModel } from '../TextModel';
import type { TextView } from '../TextView';
import { removeParagraphs } from '../wholeParagraphs';

/** Removes text, or marks it while changes are recorded. What was only inserted since then goes for good. */
export function erase({ text, isTracking }: TextView, edit: Edit, range: Range): void {
	// The given places may be somebody's caret, which moves meanwhile.
	const [from, to] = [{ ...range.from }, { ...range.to }];
	if (isTracking) for (const part of partsBetween(text, from, to)) markDeleted(text, edit, part);
	else if (crossesCells(text, { from, to })) removeAcrossCells(text, edit, from, to);
	else text.remove(edit, from, to);
}

/** Whether there is the border of a table's cell between two places. */
export function crossesCells({ paragraphs }: TextModel, { from, to }: Range): boolean {
	const [first, last] = [paragraphs[from.paragraph], paragraphs[to.paragraph]];
	if (first !== last) return Boolean(first.columns || last.columns);
	return first.columns !== undefined && first.text.slice(from.offset, to.offset).includes('\t');
}

/** Where new text takes the place of a selection: not behind the last of several cells. */
export function placeOfNew({ text, selection }: TextView): Position {
	const { from, to } = selection;
	return text.paragraphs[to.paragraph].columns && crossesCells(text, selection) ? from : to;
}

/** The cells of a row, as text within a paragraph. */
export function cellsOf({ paragraphs }: TextModel, row: number): Range[] {
	let offset = 0;
	return paragraphs[row].text.split('\t').map((cell) => {
		const range = rangeIn(row, offset, cell.length);
		offset += cell.length + 1;
		return range;
	});
}

/** The text between two places without what separates paragraphs and cells, from the end. */
export function partsBetween(text: TextModel, from: Position, to: Position): Range[] {
	const parts: Range[] = [];
	for (let at = from.paragraph; at <= to.paragraph; at++) {
		const { columns, text: written } = text.paragraphs[at];
		for (const part of columns ? cellsOf(text, at) : [rangeIn(at, 0, written.length)]) {
			const [start, end] = [
				comparePositions(part.from, from) < 0 ? from : part.from,
				comparePositions(part.to, to) > 0 ? to : part.to,
			];
			if (comparePositions(start, end) < 0) parts.push({ from: start, to: end });
		}
	}
	return parts.reverse();
}

/** `part` lies within a paragraph. */
function markDeleted(text: TextModel, edit: Edit, { from, to }: Range): void {
	let { offset } = from;
	for (const run of text.read(from, to)[0].runs) {
		const { from: start, to: end } = rangeIn(from.paragraph, offset, run.text.length);
		if (run.marks & Mark.inserted) text.remove(edit, start, end);
		else {
			text.format(edit, start, end, Mark.deleted, true);
			offset += run.text.length;
		}
	}
}

function removeAcrossCells(text: TextModel, edit: Edit, from: Position, to: Position): void {
	const { paragraphs } = text;
	const empty = (from: Position, to: Position) => {
		for (const part of partsBetween(text, from, to)) text.remove(edit, part.from, part.to);
	};
	const touched = paragraphs.slice(from.paragraph, to.paragraph + 1);
	if (touched.every(({ columns }) => columns)) {
		empty(from, to);
		return;
	}
	// Who selects more than the table means whole rows, but for those where the selection begins or ends within.
	const [begin, end] = [from.paragraph, to.paragraph];
	const goesFirst = touched[0].columns && from.offset === 0;
	const goesLast = touched.at(-1)!.columns && to.offset === touched.at(-1)!.text.length;
	if (!goesLast) empty({ paragraph: end, offset: 0 }, to);
	const [first, last] = [goesFirst ? begin : begin + 1, goesLast ? end : end - 1];
	if (first <= last) removeParagraphs(text, edit, first, last);
	if (!goesFirst) empty(from, { paragraph: begin, offset: paragraphs[begin].text.length });
}
