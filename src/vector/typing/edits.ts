/** What a key does to the text at the caret: it deletes characters, puts some there, or both where text is selected. */

import type { CaretPosition } from './CaretPosition';
import { stepCodePoints } from './letters';
import type { PredictionTree } from './PredictionTree';
import type { ParagraphCaret } from './paragraphText';

export interface TextChange {
	text?: string;
	/** Characters on both sides of the caret. */
	deleteBefore?: number;
	deleteAfter?: number;
}

/** In the whole text of the run's paragraph: also behind a blank that no run shows, as at the end of a line. */
export type TextPlace = Pick<CaretPosition, 'run' | 'index'>;

/** The selected characters on both sides of the caret: it stands at one end of them. */
export interface SelectionAround {
	before: number;
	after: number;
}

export interface AppliedChange {
	/** How far the caret has moved in the paragraph, in UTF-16 units. */
	indexShift: number;
	/** How far the caret has moved to the right on the page. */
	caretShift: number;
	/** Where the text was inserted, or else where the change was made. */
	position: CaretPosition;
	/** As much of it as shows. */
	change: TextChange;
}

/** The anchor is in the caret's paragraph. */
export function selectedAround({ run: { text }, index }: TextPlace, anchor: ParagraphCaret): SelectionAround {
	const count = (from: number, to: number) => [...text.slice(from, to)].length;
	return { before: count(anchor.index, index), after: count(index, anchor.index) };
}

export function typedChange(text: string, selected?: SelectionAround): TextChange {
	return selected ? { text, deleteBefore: selected.before, deleteAfter: selected.after } : { text };
}

/** What is selected goes, and is the first character that the key takes. */
export function deletedChange(before: number, after: number, selected?: SelectionAround): TextChange {
	if (!selected) return { deleteBefore: before, deleteAfter: after };
	const [restBefore, restAfter] = before > 0 ? [before - 1, after] : [before, Math.max(0, after - 1)];
	return { deleteBefore: restBefore + selected.before, deleteAfter: restAfter + selected.after };
}

/** Nothing when nothing has changed. `stays` is for text that has shown before: it does so also where it has no room. */
export function applyPredictedChange(
	tree: PredictionTree,
	position: CaretPosition,
	logical: ParagraphCaret | undefined,
	{ text, deleteBefore = 0, deleteAfter = 0 }: TextChange,
	stays = false,
): AppliedChange | undefined {
	let deletion: AppliedChange | undefined;
	let place: CaretPosition | undefined = position;
	if (deleteBefore > 0 || deleteAfter > 0) {
		const { removed, removedBefore, caretShift } = position.delete(deleteBefore, deleteAfter);
		if (!removed) return undefined;
		const indexShift = -removedBefore;
		deletion = { indexShift, caretShift, position, change: { deleteBefore, deleteAfter } };
		// The lines may have been broken again.
		const { objectId } = position;
		const { paragraph, index = 0 } = logical ?? {};
		place =
			paragraph === undefined || objectId === undefined
				? undefined
				: tree.caretIn(objectId, { paragraph, index: Math.max(0, index + indexShift) });
	}
	if (!text || !place) return deletion;
	const { advance, caretShift } = place.insert(text, stays);
	if (!(advance > 0)) return deletion;
	return {
		indexShift: (deletion?.indexShift ?? 0) + text.length,
		caretShift: (deletion?.caretShift ?? 0) + caretShift,
		position: place,
		change: { text, ...deletion?.change },
	};
}

/** Whether the paragraph has so many characters on both sides, which are deleted one by one. */
export function canDelete({ run, index }: TextPlace, before: number, after: number): boolean {
	const { text } = run;
	const from = stepCodePoints(text, index, before, 0);
	const to = stepCodePoints(text, index, after, text.length);
	const isThere =
		[...text.slice(from, index)].length === before && [...text.slice(index, to)].length === after;
	return isThere && !takesRoom.test(text.slice(from, to)) && !belongsBefore.test(text.slice(to));
}

/** What stands behind a tab or a picture goes elsewhere without it. */
const takesRoom = /[\t\p{Co}]/u;
/** Accents and the like go with their letters. */
const belongsBefore = /^(\u200d|[\p{M}\p{RI}\p{Emoji_Modifier}])/u;
