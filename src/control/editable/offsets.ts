/**
 * Between the places that the server names in a text, counted in UTF-16 units from its beginning, and those of the
 * page, a node and an offset in it. Only text counts: no line breaks, and nothing that styles add.
 */

import type { FlatSelection, TextRun } from '../../protocol/dialogs/runs';

type Position = [node: Node, offset: number];

/** What is selected on the page, if all of it lies in the root. */
export function getFlatSelection(root: HTMLElement): FlatSelection | null {
	const selection = root.ownerDocument.getSelection();
	if (!selection?.rangeCount) return null;
	const { startContainer, startOffset, endContainer, endOffset } = selection.getRangeAt(0);
	if (!root.contains(startContainer) || !root.contains(endContainer)) return null;
	return {
		start: offsetWithin(root, startContainer, startOffset),
		end: offsetWithin(root, endContainer, endOffset),
	};
}

/** Between two text nodes it is the end of the first, and beyond the text that of the last. */
export function findNodeAtOffset(root: HTMLElement, target: number): Position {
	const texts = root.ownerDocument.createTreeWalker(root, NodeFilter.SHOW_TEXT);
	let last: Position = [root, 0];
	let rest = target;
	while (texts.nextNode()) {
		const text = texts.currentNode as Text;
		if (rest <= text.length) return [text, rest];
		rest -= text.length;
		last = [text, text.length];
	}
	return last;
}

export function offsetWithin(root: HTMLElement, node: Node, offset: number): number {
	const before = root.ownerDocument.createRange();
	before.setStart(root, 0);
	before.setEnd(node, offset);
	return before.toString().length;
}

/** Browsers give the focus to the field in which this selects. */
export function setCaretRange(startNode: Node, startOffset: number, endNode: Node, endOffset: number): void {
	startNode.ownerDocument?.getSelection()?.setBaseAndExtent(startNode, startOffset, endNode, endOffset);
}

export function setFlatCaret(root: HTMLElement, start: number, end: number): void {
	setCaretRange(...findNodeAtOffset(root, start), ...findNodeAtOffset(root, end));
}

/** The elements of a text: one for each run that covers some of it, or the plain text where there are no runs. */
export function drawRuns<Run extends TextRun>(
	text: string,
	runs: Run[] | undefined,
	draw: (run: Run, text: string) => HTMLElement,
): (HTMLElement | string)[] {
	if (!runs?.length) return [text];
	return runs.flatMap((run) => {
		const covered = text.slice(run.start, run.end);
		return covered ? [draw(run, covered)] : [];
	});
}
