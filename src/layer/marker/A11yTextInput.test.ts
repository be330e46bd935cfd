import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { A11yTextInput } from './A11yTextInput';

let map: DocumentView;
let input: A11yTextInput;
let sent: (string | Blob)[];

beforeEach(() => {
	({ map, sent } = createTestMap());
	addTestLayer(map, { _viewFollowsOwnCursor: () => true });
	app.activeDocument = { mouseControl: { flushPendingClick() {} } } as never;
	app.file.inputSequence = 0;
	map.setPermission('edit');
	input = new A11yTextInput();
	map._textInput = input;
	map.addLayer(input);
	input.enable();
	input.focus();
	sent.length = 0;
});

function focusOn(content: string, start: number, end = start): void {
	const inline = { paragraph: {}, before: {}, after: {} };
	input.setA11yFocusedParagraph(
		content,
		start,
		start,
		end,
		[],
		[],
		[],
		[],
		0,
		[],
		[],
		inline,
		undefined,
		undefined,
		undefined,
	);
}

const changes = () =>
	sent.splice(0).map((line) =>
		String(line)
			.replace(/^textinput id=0 text=(\S+) sequence=\d+$/, (_, text) => decodeURIComponent(text))
			.replace(/^removetextcontext id=0 before=(\d+) after=(\d+) sequence=\d+$/, '-$1 +$2'),
	);

/** The paragraph with the caret, or what is selected, marked. */
function area(): string {
	const { anchorOffset, focusOffset } = getSelection()!;
	const text = input._paragraph.textContent;
	const marked = [
		text.slice(0, anchorOffset),
		text.slice(anchorOffset, focusOffset),
		text.slice(focusOffset),
	];
	return marked
		.filter((part, i) => i !== 1 || part)
		.join('|')
		.slice(1, -1);
}

test('what is typed and deleted in the paragraph is what the document gets', async () => {
	focusOn('aaa', 1);
	expect(area()).toBe('a|aa');
	await userEvent.keyboard('a{ArrowRight}b{Backspace}{Delete}');
	expect([changes(), area()]).toEqual([['a', 'b', '-1 +0', '-0 +1'], 'aaa|']);
	// At its ends there is always something left to take.
	await userEvent.keyboard('{Delete}{Delete}');
	focusOn('', 0);
	await userEvent.keyboard('{Backspace}{Backspace}x');
	expect(changes()).toEqual(['-0 +1', '-0 +1', '-1 +0', '-1 +0', 'x']);
});

test('without reports, what was typed is forgotten when the caret goes elsewhere', async () => {
	await userEvent.keyboard('ab');
	input._emptyArea();
	expect(area()).toBe('|');
	focusOn('one', 1);
	input._emptyArea();
	expect(area()).toBe('o|ne');
});

test('typing replaces what is selected, and an input method corrects only itself', async () => {
	focusOn('one two', 4, 7);
	expect(area()).toBe('one |two|');
	await cdp().send('Input.imeSetComposition', { text: 'n', selectionStart: 1, selectionEnd: 1 } as never);
	// It would end the composition.
	focusOn('another', 0);
	await cdp().send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 } as never);
	await cdp().send('Input.insertText', { text: '你' } as never);
	expect([changes(), area()]).toEqual([['n', 'i', '-2 +0', '你'], 'one 你|']);
});

test('reports from before the newest input wait for those that know it', async () => {
	focusOn('one', 3);
	await userEvent.keyboard('ab');
	input.onAccessibilityCaretChanged(4, 1);
	focusOn('onea', 4);
	expect(area()).toBe('oneab|');
	focusOn('Oneab', 5);
	input.onAccessibilityCaretChanged(5, 2);
	expect(area()).toBe('Oneab|');

	input._inputsAhead = [5, 6, 8].map((sequence) => ({ sequence, step: 1 }));
	app.file.inputSequence = 9;
	expect(input._takeInputsAfter(4).map(({ sequence }) => sequence)).toEqual([5, 6, 8, 7]);
	expect(input._takeInputsAfter(8)).toEqual([]);
});

test('formats and comments are part of the paragraph, and others around it can be gone to', () => {
	const written = (nodes: Node[]) => nodes.map((node) => [node.nodeName, node.textContent]);
	const ranges = (...pairs: [number, number][]) =>
		written(
			input._createFormatNodes(
				'0123456789',
				0,
				10,
				pairs.map(([start, end]) => ({ start, end })),
			),
		);
	expect(ranges([2, 5], [4, 8])).toEqual([
		['#text', '01'],
		['SPAN', '234'],
		['#text', '56789'],
	]);
	expect(ranges([-3, 2], [8, 20])).toEqual([
		['SPAN', '01'],
		['#text', '234567'],
		['SPAN', '89'],
	]);

	const comment = { id: '7', anchor: 4, end: 5 };
	expect(input._createCommentAnchor('text\ufffc', comment, [])?.dataset.commentAnchor).toBe('7');
	expect(input._createCommentAnchor('text\ufffc', { ...comment, end: 6 }, [])).toBeNull();
	expect(input._createCommentAnchor('text\ufffc', comment, [{ position: 4 }])).toBeNull();

	const posted = vi.fn();
	addTestLayer(map, { _postMouseEvent: posted });
	input._jumpToContextParagraph('1000,2000,5000,400');
	input._jumpToContextParagraph('1000,2000,5000,100');
	expect(posted.mock.calls.map(([type, x, y]) => [type, x, y])).toEqual([
		['buttondown', 1001, 2120],
		['buttonup', 1001, 2120],
		['buttondown', 1001, 2050],
		['buttonup', 1001, 2050],
	]);
});
