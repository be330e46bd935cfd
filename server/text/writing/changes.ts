/** Recorded changes: text that was inserted or deleted while they are recorded keeps a mark of that. */

import { argumentIn } from '../../messages/arguments';
import { tellOfOthers } from '../../reports';
import type { TextDocument } from '../TextDocument';
import {
	comparePositions,
	isBetween,
	Mark,
	type Paragraph,
	type Range,
	rangeIn,
	type TextModel,
} from '../TextModel';
import type { TextView } from '../TextView';

/** The mode of the right side of a comparison: the text as it is. */
const COMPARISON = 2;

const cellsAndBorders = /\t|[^\t]+/g;

/** But for the borders of cells, which are no text that could be taken back. */
export function markInserted(paragraphs: readonly Paragraph[]): Paragraph[] {
	return paragraphs.map((paragraph) => ({
		...paragraph,
		runs: paragraph.runs.flatMap(({ text, marks }) => {
			const parts = (paragraph.columns && text.match(cellsAndBorders)) || [text];
			const isBorder = (part: string) => paragraph.columns && part === '\t';
			return parts.map((text) => ({ text, marks: isBorder(text) ? marks : marks | Mark.inserted }));
		}),
	}));
}

/** The text as it is with all changes. */
export function withoutDeleted(paragraphs: readonly Paragraph[]): Paragraph[] {
	return paragraphs.map(({ runs, ...format }) => ({
		...format,
		runs: runs
			.filter(({ marks }) => !(marks & Mark.deleted))
			.map(({ text, marks }) => ({ text, marks: marks & ~Mark.inserted })),
	}));
}

/** A stretch of text that was inserted or deleted while changes were recorded. */
export interface Change extends Range {
	marks: number;
}

/** In the order of the text. */
export function changesIn({ paragraphs }: TextModel): Change[] {
	const changes: Change[] = [];
	for (const [paragraph, { runs }] of paragraphs.entries()) {
		let offset = 0;
		let before: Change | undefined;
		for (const { text, marks: all } of runs) {
			const marks = all & (Mark.inserted | Mark.deleted);
			const range = rangeIn(paragraph, offset, text.length);
			offset += text.length;
			// Parts of it may be bold.
			if (before?.marks === marks) before.to = range.to;
			else {
				before = { ...range, marks };
				if (marks) changes.push(before);
			}
		}
	}
	return changes;
}

/** What goes is what was deleted, or when the changes are rejected, what was inserted. */
function resolve(view: TextView, changes: Change[], accept: boolean): void {
	if (!changes.length) return;
	view.history.close();
	const edit = view.history.edit('review');
	// From the end, as places behind a change move with it.
	for (const { from, to, marks } of changes.toReversed()) {
		if (marks & (accept ? Mark.deleted : Mark.inserted)) view.text.remove(edit, from, to);
		else view.text.format(edit, from, to, marks, false);
	}
	view.history.close();
}

/** Resolves the changes that are selected, or the one around the caret. */
function resolveHere(view: TextView, accept: boolean): void {
	const { from, to } = view.selection;
	const touched = changesIn(view.text).filter((change) =>
		view.hasSelection
			? comparePositions(change.from, to) < 0 && comparePositions(from, change.to) < 0
			: isBetween(change.from, from, change.to),
	);
	resolve(view, touched, accept);
}

/** The change of this number. Without one, what is here. */
function resolveOne(view: Reviewer, args: unknown, command: string): void {
	const index = argumentIn(args, command);
	const accept = command === 'AcceptTrackedChange';
	if (index === undefined) resolveHere(view, accept);
	else resolve(view, [view.document.recorded.find(Number(index)) ?? []].flat(), accept);
}

function resolveAndGoOn(view: TextView, accept: boolean): void {
	resolveHere(view, accept);
	if (!selectNext(view)) view.moveTo(view.selection.to);
}

/** False when there is none behind the caret. */
function selectNext(view: TextView): boolean {
	const next = changesIn(view.text).find((change) => comparePositions(view.selection.to, change.to) < 0);
	if (next) view.select(next);
	return next !== undefined;
}

function selectPrevious(view: TextView): void {
	const previous = changesIn(view.text).findLast(
		({ from }) => comparePositions(from, view.selection.from) < 0,
	);
	if (previous) view.select(previous);
}

type Reviewer = TextView & { document: TextDocument };

/** Which changes there are and whether they show is the same for everybody. Each view can also record by itself. */
export const changeCommands: [name: string, run: (view: Reviewer, args?: unknown) => void][] = [
	[
		'.vyx:TrackChanges',
		(view, args) => {
			view.history.checkRight();
			view.text.isTracking = isOn(args) ?? !view.isTracking;
			view.recordsAlone = false;
		},
	],
	[
		'.vyx:TrackChangesInThisView',
		(view) => {
			view.history.checkRight();
			view.recordsAlone = true;
		},
	],
	[
		'.vyx:TrackChangesInAllViews',
		({ text, history }) => {
			history.checkRight();
			text.isTracking = true;
		},
	],
	['.vyx:ShowTrackedChanges', ({ document }) => document.showChanges(document.layout.hidesChanges)],
	['.vyx:RedlineRenderMode', compare],
	['.vyx:AcceptTrackedChange', (view, args) => resolveOne(view, args, 'AcceptTrackedChange')],
	['.vyx:RejectTrackedChange', (view, args) => resolveOne(view, args, 'RejectTrackedChange')],
	[
		'.vyx:CommentChangeTracking',
		({ document, history }, args) => {
			history.checkRight();
			const [index, comment] = ['ChangeTrackingId', 'Text'].map((name) => argumentIn(args, name));
			document.recorded.comment(Number(index), String(comment ?? ''));
		},
	],
	[
		'.vyx:NextTrackedChange',
		(view) => {
			selectNext(view);
		},
	],
	['.vyx:PreviousTrackedChange', selectPrevious],
	['.vyx:AcceptTrackedChangeToNext', (view) => resolveAndGoOn(view, true)],
	['.vyx:RejectTrackedChangeToNext', (view) => resolveAndGoOn(view, false)],
	['.vyx:AcceptAllTrackedChanges', (view) => resolve(view, changesIn(view.text), true)],
	['.vyx:RejectAllTrackedChanges', (view) => resolve(view, changesIn(view.text), false)],
];

/** Goes over to the text without and with the changes side by side, or back. */
function compare(view: Reviewer): void {
	view.mode = view.mode ? 0 : COMPARISON;
	if (view.mode) view.document.showChanges(true);
	// The others stand in the tiles of another mode.
	tellOfOthers(view);
}

function isOn(args: unknown): boolean | undefined {
	const { value } = (args as { TrackChanges?: { value?: unknown } } | undefined)?.TrackChanges ?? {};
	return value === undefined ? undefined : String(value) === 'true';
}
