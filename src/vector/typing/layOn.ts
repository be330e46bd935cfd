/**
 * The one rule by which texts, slides and cells show what this view has typed since the server's last answer. Each input
 * is laid on from where the one before has left the caret, so others may write in the same text. The first one that can't
 * be shown ends it: what is behind it waits for the next answer.
 */

import type { VectorEntry } from '../../protocol/vectors/pages';
import { type CaretPosition, canPredictText } from './CaretPosition';
import { applyPredictedChange, canDelete, deletedChange, selectedAround, typedChange } from './edits';
import type { Input, TextCaret } from './inputs';
import { hasRightToLeft } from './letters';
import { copyToEdit, PredictionTree, type TextPage, textEntriesOf, textRunsOf } from './PredictionTree';
import type { TextMeasurer } from './TextMeasurer';

/** Entries that are written in make room for others, again with each input, until `takeBack` brings them back. */
export interface TypedPage extends TextPage {
	readonly objects: Map<number, VectorEntry>;
}

export interface Laid {
	/** Behind the last input that shows. */
	caret?: TextCaret;
	/** How many there are up to the last one that shows. */
	count: number;
}

export interface Typing {
	readonly measurer: TextMeasurer;
	/** Who writes. */
	readonly viewId?: number;
	/** Changes are recorded: what is deleted stays there, and looks different. */
	readonly keepsDeleted?: boolean;
}

/** `from` is where the caret was at the last answer, and `pageOf` finds the page on which a caret stands. */
export function layOn(
	pageOf: (caret: TextCaret) => TypedPage | undefined,
	from: TextCaret | undefined,
	inputs: readonly Input[],
	typing: Typing,
): Laid {
	let caret = from;
	let count = 0;
	for (const [at, input] of inputs.entries()) {
		// Something that only the server can do: what follows it can be shown from where another text is opened.
		if (count < at && !(input.kind === 'caret' && input.opens)) continue;
		const next = layInput(pageOf, caret, input, typing);
		if (!next) continue;
		caret = next;
		input.hasShown = true;
		count = at + 1;
	}
	return { caret, count };
}

/** Gives the caret behind it; nothing when it can't be shown. */
function layInput(
	pageOf: (caret: TextCaret) => TypedPage | undefined,
	caret: TextCaret | undefined,
	input: Input,
	{ measurer, viewId, keepsDeleted }: Typing,
): TextCaret | undefined {
	if (input.kind === 'caret') return input.caret;
	if (input.kind === 'other' || !caret) return undefined;
	const { object, paragraph, anchor } = caret;
	const isSelecting = anchor && (anchor.paragraph !== paragraph || anchor.index !== caret.index);
	if (isSelecting && anchor.paragraph !== paragraph) return undefined;
	const page = pageOf(caret);
	if (!page) return undefined;

	const found = new PredictionTree(page, measurer, false, viewId).caretIn(object, caret);
	if (!found) return undefined;
	// Others may have removed text since the caret was put there.
	const index = Math.min(caret.index, found.run.text.length);
	const between = found.run.text.slice(found.index, index);
	// It stands behind a tab or letters that no run shows.
	if (found.index > index || !(input.hasShown ? blanksAndTabs : onlyBlanks).test(between)) return undefined;
	const place = { run: found.run, index };
	const selected = isSelecting ? selectedAround(place, anchor) : undefined;
	const change =
		input.kind === 'text'
			? typedChange(input.text, selected)
			: deletedChange(input.before, input.after, selected);
	const { text, deleteBefore = 0, deleteAfter = 0 } = change;
	if (text !== undefined && (!canPredictText(text) || hasRightToLeft(text))) return undefined;
	const deletes = deleteBefore > 0 || deleteAfter > 0;
	if (deletes && (keepsDeleted || !canDelete(place, deleteBefore, deleteAfter))) return undefined;

	takeOver(page, textEntriesOf(page, object, viewId), paragraph);
	const tree = new PredictionTree(page, measurer, hasTextBelow(found), viewId);
	if (between) tree.caretIn(object, caret)?.append(between);
	// Others may have pushed what is behind the caret to the next line: what a key takes from this one stays away.
	const isAtLineEnd = between !== '' || (input.hasShown && deleteBefore > 0);
	const position = tree.caretIn(object, isAtLineEnd ? { paragraph, index, atEnd: true } : caret);
	const applied =
		position && applyPredictedChange(tree, position, { paragraph, index }, change, input.hasShown);
	if (!applied) return undefined;
	return { object, paragraph, index: index + applied.indexShift, atEnd: applied.position.atEnd };
}

/** At the end of a line they hang over the margin, and no run shows them. */
const onlyBlanks = /^ *$/;
/** Only the server knows how wide a tab is there. Until its answer, what has shown before stands behind a blank. */
const blanksAndTabs = /^[ \t]*$/;

/** Only the server knows how far down it has to go for another line. */
function hasTextBelow({ run, objectRuns }: CaretPosition): boolean {
	const own = objectRuns.filter(({ paragraph }) => paragraph === run.paragraph);
	const bottom = Math.max(...own.map(({ baseline }) => baseline));
	return objectRuns.some(({ paragraph, baseline }) => paragraph !== run.paragraph && baseline > bottom);
}

/** What the server has sent, by the entries that stand in its place. */
const sent = new WeakMap<VectorEntry, VectorEntry>();

/** Whether it isn't as the server has sent it: what was typed may reach out of its box. */
export const isTypedIn = (entry: VectorEntry): boolean => sent.has(entry);

/** Whoever draws the page sees by its entries what has changed. */
function takeOver({ objects }: TypedPage, entries: readonly VectorEntry[], paragraph: number): void {
	for (const entry of entries) {
		if (!textRunsOf(entry).some((run) => run.paragraph === paragraph)) continue;
		const own = copyToEdit(entry);
		sent.set(own, sent.get(entry) ?? entry);
		objects.set(entry.id, own);
	}
}

/** The page is as the server has sent it. */
export function takeBack({ objects }: TypedPage): void {
	for (const [id, entry] of objects) {
		const before = sent.get(entry);
		if (before) objects.set(id, before);
	}
}
