/** What screen readers are told: the paragraph with the caret, and the place of caret and selection in it. */

import {
	a11yCaretChanged,
	a11yFocusChanged,
	a11yFocusedParagraph,
	a11yTextSelectionChanged,
} from '../../src/protocol/accessibility';
import type { TextView } from './TextView';

/** The answer to input names its number even where nothing has changed. */
export function tellOfParagraph(view: TextView, answersInput: boolean): void {
	const { client, told, inputSequence, caret, selection } = view;
	const { paragraph: index, offset: position } = caret;
	const { text: content, style } = view.text.paragraphs[index];
	const { from, to } = selection;
	// Of a selection that goes on elsewhere, the part in this paragraph.
	const start = from.paragraph < index ? 0 : from.offset;
	const end = to.paragraph > index ? content.length : to.offset;
	const place = [position, start, end].join();

	const before = told.paragraph;
	told.paragraph = { index, content, place };
	if (before?.index !== index || before.content !== content) {
		const form = before ? a11yFocusChanged : a11yFocusedParagraph;
		const headingLevel = style === 'heading' ? 1 : 0;
		client.send(form.write({ content, position, start, end, headingLevel }));
		if (!answersInput) return;
	} else if (before.place === place && !answersInput) return;
	if (start === end) client.send(a11yCaretChanged.write({ position, inputSequence }));
	else client.send(a11yTextSelectionChanged.write({ start, end, inputSequence }));
}
