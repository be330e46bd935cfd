/** The selected text for the browser's clipboard, and what is pasted from there. */

import { MessageError } from '../../src/protocol/forms';
import { getTextSelection, pasteHeader, textSelectionContent } from '../../src/protocol/input';
import { bringComments } from '../comments/cutComments';
import { likeReplaced } from '../text/copying/answers';
import { readHtml, readPlain, writeHtml, writePlain } from '../text/copying/html';
import { markdownToHtml, writeMarkdown } from '../text/copying/markdown';
import { fitToCell, paste } from '../text/copying/pasting';
import { endOfText, selectedWithNotes, withNotesInLine } from '../text/notes/notes';
import { characterFor } from '../text/pictures/pictures';
import type { Paragraph } from '../text/TextModel';
import type { TextView as View } from '../text/TextView';
import { insertPicture, type, withFormatAtCaret } from '../text/writing/editing';
import { on } from './handler';

export const clipboard = [on(getTextSelection, sendSelectedText), on(pasteHeader, pasteIntoText)];

/**
 * Answers with one entry for each text format asked for, under the very name it was asked by,
 * parameters included. The general "text/" has to be tested last, as HTML and Markdown begin with
 * it too. Formats that aren't text are left out.
 */
export function sendSelectedText(view: View, { mimetype }: ReturnType<typeof getTextSelection.read>): void {
	const selected = view.hasSelection ? selectedWithNotes(view) : [];
	const content: Record<string, string> = {};
	for (const format of mimetype.split(',')) {
		if (format.startsWith('text/html')) content[format] = selected.length ? writeHtml(selected) : '';
		else if (format.startsWith('text/markdown')) content[format] = writeMarkdown(selected);
		else if (format.startsWith('text/')) content[format] = writePlain(withNotesInLine(selected));
	}
	view.client.send(textSelectionContent.write(content));
}

export function pasteIntoText(
	view: View,
	{ mimetype, merge }: ReturnType<typeof pasteHeader.read>,
	payload: Uint8Array,
): void {
	// Anything but text is taken for a picture, and its bytes decide whether it is one; the type
	// it was sent with only goes into the message.
	if (!mimetype.startsWith('text/')) {
		const picture = characterFor(payload);
		if (!picture) throw new MessageError(`Nothing that can be pasted: ${mimetype}`);
		insertPicture(view, picture);
		return;
	}
	const sent = new TextDecoder().decode(payload);
	const isMarkdown = mimetype.startsWith('text/markdown');
	const text = isMarkdown ? markdownToHtml(sent) : sent;
	// Markdown has become HTML by now and is read as such. It counts as both, so below it must be
	// asked for before HTML.
	const isHtml = isMarkdown || mimetype.startsWith('text/html');
	const pasted = isHtml ? readHtml(text) : readPlain(text);
	// Nothing to paste leaves the selection as it is, instead of replacing it with nothing.
	if (!text || !pasted.length) return;
	if (isMarkdown) pasteAnswer(view, pasted);
	else if (isHtml) paste(view, merge ? withFormatAtCaret(view, pasted) : pasted);
	else {
		// Plain text is written as if it were typed, after it has been fitted to the cell. The
		// edit that comes of it is handed on for the comments.
		const edit = view.history.together('typing', () => type(view, fitToCell(view, pasted)));
		bringComments(view, edit);
	}
}

/** Of the assistant. It may come while no caret shows. */
function pasteAnswer(view: View, pasted: readonly Paragraph[]): void {
	view.pictures?.letGo();
	if (!view.isWriting) {
		pasteBehind(view, pasted);
		return;
	}
	if (!view.hasSelection) {
		paste(view, pasted);
		return;
	}
	leaveLastBreaks(view);
	// Read only now, as the step before may have moved the end. What is to be replaced is also
	// read before `paste` removes it.
	const { from, to } = view.selection;
	paste(view, likeReplaced(pasted, view.text.read(from, to)));
}

/** Answers end without any: the paragraph behind those that were selected as a whole stays by itself. */
function leaveLastBreaks(view: View): void {
	const { from, to } = view.selection;
	let { paragraph, offset } = to;
	// With a selection from the start of paragraph 2 to the start of paragraph 4, the end moves to
	// the end of paragraph 3. If that one is empty, its length is 0 and the end moves on to
	// paragraph 2, but never to one before the start.
	while (offset === 0 && paragraph > from.paragraph) {
		offset = view.text.paragraphs[--paragraph].text.length;
	}
	view.select({ from: { ...from }, to: { paragraph, offset } });
}

/** It follows the text that is there. */
function pasteBehind(view: View, pasted: readonly Paragraph[]): void {
	const { paragraphs } = view.text;
	const end = endOfText(view.text);
	view.moveTo(end);
	// An empty paragraph goes ahead where the last one has text, so that the answer doesn't run on
	// in it. An empty last paragraph is filled instead.
	paste(view, paragraphs[end.paragraph].text ? [{ style: 'text', runs: [] }, ...pasted] : pasted);
}
