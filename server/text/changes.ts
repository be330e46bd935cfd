/** Recorded changes: text that was inserted or deleted while they are recorded keeps a mark of that. */

import { tellOfOthers } from '../reports';
import type { TextDocument } from './TextDocument';
import { type Edit, Mark, type Paragraph, type Range, type TextModel } from './TextModel';
import type { TextView } from './TextView';

/** The mode of the right side of a comparison: the text as it is. */
const COMPARISON = 2;

export function markInserted(paragraphs: readonly Paragraph[]): Paragraph[] {
	return paragraphs.map(({ style, runs }) => ({
		style,
		runs: runs.map(({ text, marks }) => ({ text, marks: marks | Mark.inserted })),
	}));
}

/** Removes text, or marks it while changes are recorded. What was only inserted since then goes for good. */
export function erase(text: TextModel, edit: Edit, { from, to }: Range): void {
	if (!text.isTracking) {
		text.remove(edit, from, to);
		return;
	}
	const [first, end] = [{ ...from }, { ...to }];
	for (const [i, { runs }] of text.read(first, end).entries()) {
		const paragraph = first.paragraph + i;
		let offset = i ? 0 : first.offset;
		for (const run of runs) {
			const place = [
				{ paragraph, offset },
				{ paragraph, offset: offset + run.text.length },
			] as const;
			if (run.marks & Mark.inserted) text.remove(edit, ...place);
			else {
				text.format(edit, ...place, Mark.deleted, true);
				offset += run.text.length;
			}
		}
	}
}

/** The text as it is with all changes. */
export function withoutDeleted(paragraphs: readonly Paragraph[]): Paragraph[] {
	return paragraphs.map(({ style, runs }) => ({
		style,
		runs: runs
			.filter(({ marks }) => !(marks & Mark.deleted))
			.map(({ text, marks }) => ({ text, marks: marks & ~Mark.inserted })),
	}));
}

type Reviewer = TextView & { document: TextDocument };

/** What is recorded and shown is the same for everybody in the document. */
export const changeCommands: [name: string, run: (view: Reviewer, args?: unknown) => void][] = [
	[
		'.vyx:TrackChanges',
		({ text }, args) => {
			text.isTracking = isOn(args) ?? !text.isTracking;
		},
	],
	...['.vyx:TrackChangesInThisView', '.vyx:TrackChangesInAllViews'].map(
		(name): [string, (view: Reviewer) => void] => [
			name,
			({ text }) => {
				text.isTracking = true;
			},
		],
	),
	['.vyx:ShowTrackedChanges', ({ document }) => document.showChanges(document.layout.hidesChanges)],
	['.vyx:RedlineRenderMode', compare],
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
