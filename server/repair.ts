/** Takes a document back to an earlier step, whoever has made those behind it, or forth again. */

import { FIRST_STEP, type RepairSteps } from '../src/protocol/repair';
import { argumentIn } from './messages/arguments';
import { pictureCharacters } from './text/pictures/pictures';
import type { History } from './undo/History';
import type { View } from './View';

/** More than anybody reads. From the oldest of them one can look on. */
const LONGEST_LIST = 300;

const LONGEST_QUOTE = 30;

const labels: Record<string, string> = {
	typing: 'Typing',
	cell: 'Typing',
	break: 'New paragraph',
	paste: 'Paste',
	picture: 'Picture',
	comment: 'Comment',
	replacement: 'Replacement',
	review: 'Accepted or rejected changes',
	table: 'Table',
	...Object.fromEntries(
		['backspace', 'delete', 'removal', 'cut', 'word', 'clearing'].map((kind) => [kind, 'Deletion']),
	),
	...Object.fromEntries(['axis', 'groups', 'sizes', 'sort'].map((kind) => [kind, 'Columns and rows'])),
	...Object.fromEntries(['format', 'brush', 'borders', 'paragraphs', 'case'].map((kind) => [kind, 'Format'])),
	sheets: 'Sheets',
	slides: 'Slides',
	objects: 'Objects',
};

export function repairSteps({ document }: View): RepairSteps {
	const words = document.wordsOfEdits;
	const steps = document.histories.flatMap(({ userName, history }) =>
		history.steps.map((edit) => ({
			step: edit.number,
			label: labelOf(edit.kind, words.get(edit)),
			user: userName,
			dateTime: edit.at.toISOString(),
			undone: edit.undone === true,
		})),
	);
	return { steps: steps.sort((a, b) => b.step - a.step).slice(0, LONGEST_LIST) };
}

/** "Typing: four words of text" */
function labelOf(kind: string, words = ''): string {
	const text = words.replace(pictureCharacters, '').replace(/\s+/g, ' ').trim();
	const quoted = text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text;
	return [labels[kind] ?? 'Change', quoted].filter(Boolean).join(': ');
}

/** In the order in which the steps were made, as later ones build on earlier ones. */
export function repair(view: View, args: unknown): boolean {
	const target = Number(argumentIn(args, 'Step') ?? Number.NaN);
	if (!(target >= FIRST_STEP)) return false;
	view.history.checkRight();
	const histories = view.document.histories.map(({ history }) => history);
	const last = (history: History<unknown>) => history.nextToUndo ?? FIRST_STEP;
	const next = (history: History<unknown>) => history.nextToRedo ?? Number.POSITIVE_INFINITY;
	for (;;) {
		const newest = histories.reduce((a, b) => (last(b) > last(a) ? b : a));
		if (last(newest) <= target) break;
		newest.undoStep();
	}
	for (;;) {
		const oldest = histories.reduce((a, b) => (next(b) < next(a) ? b : a));
		if (next(oldest) > target) break;
		oldest.redoStep();
	}
	return true;
}
