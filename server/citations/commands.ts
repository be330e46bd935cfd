/** Citations come and change by these commands. What they say is the client's. */

import {
	citationsCommand,
	insertCitation,
	readCitation,
	type StoredCitation,
	unlinkCitations,
	updateCitation,
} from '../../src/protocol/citations';
import { readPlain } from '../text/copying/html';
import { insertNote } from '../text/notes/notes';
import type { TextDocument } from '../text/TextDocument';
import type { TextView } from '../text/TextView';
import { insert } from '../text/writing/editing';

/**
 * The cast isn't checked: these commands work only for views whose document is a `TextDocument`.
 */
const citationsOf = ({ document }: TextView) => (document as TextDocument).citations;

export const citationCommands: [name: string, run: (view: TextView, args?: unknown) => unknown][] = [
	[insertCitation, (view, args) => insertNew(view, readCitation(args))],
	[updateCitation, (view, args) => update(view, readCitation(args))],
	[unlinkCitations, (view) => citationsOf(view).unlink()],
];

export const citationValues = [citationsCommand, (view: TextView) => citationsOf(view).list] as const;

function insertNew(view: TextView, citation: StoredCitation): void {
	const { text, history } = view;
	const { paragraph, offset } = view.selection.to;
	// Taken before the note goes in, so that the growth of the paragraph tells how long the note's
	// number is. With the caret at 5 in 10 letters and a number of one character, `behindNumber`
	// is 5 + 11 - 10 = 6.
	const length = text.paragraphs[paragraph].text.length;
	const hasNote = citation.Wrapper && insertNote(view);
	const behindNumber = offset + text.paragraphs[paragraph].text.length - length;
	history.close();
	insert(view, readPlain(citation.Text), 'citation');
	citationsOf(view).add(history.edit('citation'), citation, view.caret);
	history.close();
	// Who has cited something in a note goes on in the text.
	if (hasNote) view.moveTo({ paragraph, offset: behindNumber });
}

/** Several in a row are undone together. False when it isn't there any more. */
function update(view: TextView, citation: StoredCitation): boolean {
	const { text, history } = view;
	const found = citationsOf(view).find(citation.Id);
	if (!found) return false;
	const { from, to } = found.place;
	const edit = history.edit('citation update');
	// The marks of the first old run go to all the new ones, so looks that differed within the old
	// words become one. An empty place gives 0.
	const [{ runs }] = text.read(from, to);
	const marks = runs[0]?.marks ?? 0;
	const paragraphs = readPlain(citation.Text).map((paragraph) => ({
		...paragraph,
		runs: paragraph.runs.map((run) => ({ ...run, marks })),
	}));
	// The new words go in behind the old ones, so nothing before `to` has shifted when the old
	// ones are removed.
	citationsOf(view).add(edit, citation, text.insert(edit, to, paragraphs));
	text.remove(edit, from, to);
	return true;
}
