/*
 * Puts small markup in the page and checks that text offsets become node positions and back,
 * directly and through the selection.
 */
import { expect, test } from 'vitest';
import { findNodeAtOffset, getFlatSelection, offsetWithin, setCaretRange, setFlatCaret } from './offsets';

function show(markup: string): HTMLElement {
	const root = document.createElement('div');
	root.innerHTML = markup;
	// The page's selection ignores nodes outside the document, so the root must be attached.
	document.body.replaceChildren(root);
	return root;
}

// Target 9 passes both two-letter texts and stops at 4; a line break counts for nothing.
test.each([
	['', 3, 0],
	['<b>ab</b><i>cd</i>', 2, 2],
	['<b>ab</b><i>cd</i>', 3, 3],
	['<b>ab</b><i>cd</i>', 9, 4],
	['ab<br>cd', 3, 3],
])('in "%s", a caret set at %i stands at %i', (markup, target, offset) => {
	const root = show(markup);
	expect(offsetWithin(root, ...findNodeAtOffset(root, target))).toBe(offset);
	setFlatCaret(root, target, target);
	expect(getFlatSelection(root)).toEqual({ start: offset, end: offset });
});

test('what is selected backwards reads forwards, and not at all when it leaves the text', () => {
	const root = show('<b>abc</b><br><i>def</i>');
	const [last] = findNodeAtOffset(root, 5);
	getSelection()!.setBaseAndExtent(last, 2, root.firstChild!.firstChild!, 2);
	expect(getFlatSelection(root)).toEqual({ start: 2, end: 5 });
	// An offset in an element counts child nodes: the two before it hold three characters.
	expect(offsetWithin(root, root, 2)).toBe(3);
	document.body.append('beside');
	setCaretRange(last, 0, document.body.lastChild!, 1);
	expect(getFlatSelection(root)).toBeNull();
});
