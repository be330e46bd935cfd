/** What is selected in a rich text: as the engine names it, and as the page has it. */

import type { EditEngineSelection } from '../../../protocol/dialogs/richTexts';
import { findNodeAtOffset, offsetWithin } from '../offsets';
import { PARAGRAPH_CLASS } from './paragraphs';

/** The page's mark for what is selected in a field without the focus. */
const HIGHLIGHT = 'editengine-menu-selection';
const MARKED_CLASS = 'ui-editengine-selection-marked';

export const caretAtStart: EditEngineSelection = { startPara: 0, startIndex: 0, endPara: 0, endIndex: 0 };

export function isSameSelection(a: EditEngineSelection, b: EditEngineSelection): boolean {
	return (
		a.startPara === b.startPara &&
		a.startIndex === b.startIndex &&
		a.endPara === b.endPara &&
		a.endIndex === b.endIndex
	);
}

function paragraphsOf(field: HTMLElement): HTMLElement[] {
	return [...field.querySelectorAll<HTMLElement>(`.${PARAGRAPH_CLASS}`)];
}

/** The range of the page's selection, if all of it lies in the field. */
export function selectedRange(field: HTMLElement): Range | undefined {
	const selection = field.ownerDocument.getSelection();
	const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined;
	return range && field.contains(range.commonAncestorContainer) ? range : undefined;
}

/** Nothing where an end lies in no paragraph. */
export function readRange(field: HTMLElement, range: AbstractRange): EditEngineSelection | undefined {
	const paragraphs = paragraphsOf(field);
	const [startPara, endPara] = [range.startContainer, range.endContainer].map((node) =>
		paragraphs.findIndex((paragraph) => paragraph.contains(node)),
	);
	if (startPara < 0 || endPara < 0) return undefined;
	return {
		startPara,
		startIndex: offsetWithin(paragraphs[startPara], range.startContainer, range.startOffset),
		endPara,
		endIndex: offsetWithin(paragraphs[endPara], range.endContainer, range.endOffset),
	};
}

/** What lies beyond the text stands for its end. */
export function rangeOf(field: HTMLElement, selection: EditEngineSelection): Range | undefined {
	const paragraphs = paragraphsOf(field);
	if (!paragraphs.length) return undefined;
	const place = (paragraph: number, index: number) =>
		findNodeAtOffset(paragraphs[Math.max(0, Math.min(paragraph, paragraphs.length - 1))], index);
	const range = field.ownerDocument.createRange();
	range.setStart(...place(selection.startPara, selection.startIndex));
	range.setEnd(...place(selection.endPara, selection.endIndex));
	return range;
}

/** Browsers show a selection only where the focus is. There is one such mark on the page. */
export function highlight(field: HTMLElement, selection?: EditEngineSelection): void {
	if (!('highlights' in CSS)) return;
	const range = selection && rangeOf(field, selection);
	const isMarked = range !== undefined && !range.collapsed;
	if (isMarked) CSS.highlights.set(HIGHLIGHT, new Highlight(range));
	else CSS.highlights.delete(HIGHLIGHT);
	field.classList.toggle(MARKED_CLASS, isMarked);
}

/** No further than it takes. */
export function scrollCaretIntoView(field: HTMLElement): void {
	const { focusNode, focusOffset } = field.ownerDocument.getSelection() ?? {};
	if (!focusNode) return;
	const caret = field.ownerDocument.createRange();
	caret.setStart(focusNode, focusOffset!);
	let box = caret.getBoundingClientRect();
	// In an empty paragraph it has none.
	if (!box.height) {
		const around = focusNode instanceof Element ? focusNode : focusNode.parentElement;
		if (!around) return;
		box = around.getBoundingClientRect();
	}
	const { top, bottom } = field.getBoundingClientRect();
	if (box.top < top) field.scrollTop -= top - box.top;
	else if (box.bottom > bottom) field.scrollTop += box.bottom - bottom;
}
