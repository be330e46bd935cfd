/*
 * Plays both sides of the text input in a real browser: reports of the focused paragraph go in as
 * if the server had sent them, and keys or an input method act on the page. The results are then
 * read in two places, the messages that the map has collected in `sent`, and the paragraph with
 * the browser's own selection. Set-up builds a new map and input for each test and ends by
 * emptying `sent`. Reading the changes empties it too, so a second reading tells only what came
 * later.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { A11yTextInput } from './A11yTextInput';

let map: DocumentView;
let input: A11yTextInput;
/**
 * Must stay the array that the test map returned, so it is emptied in place and never replaced.
 */
let sent: (string | Blob)[];

beforeEach(() => {
	({ map, sent } = createTestMap());
	addTestLayer(map, { _viewFollowsOwnCursor: () => true });
	app.activeDocument = { mouseControl: { flushPendingClick() {} } } as never;
	// `app` outlives a test. From 0, the first input gets number 1, on which the reports with
	// fixed numbers below rely.
	app.file.inputSequence = 0;
	map.setPermission('edit');
	input = new A11yTextInput();
	map._textInput = input;
	map.addLayer(input);
	input.enable();
	input.focus();
	// Comes last, so that messages from enabling and focusing don't count as typing.
	sent.length = 0;
});

/**
 * Without `end` nothing is selected, and the report only places the caret at `start`.
 */
function focusOn(
	content: string,
	start: number,
	end = start,
	paragraph: object = {},
	lines?: number[],
): void {
	const inline = { paragraph, before: {}, after: {} };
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
		{ lines },
	);
}

/**
 * Keeps only numbered inputs and shortens them: typed text is decoded, and a removal with before=1
 * and after=0 becomes "-1 +0". Other messages are dropped, but they leave `sent` as well.
 */
const changes = () =>
	sent
		.splice(0)
		.map(String)
		.filter((line) => / sequence=/.test(line))
		.map((line) =>
			line
				.replace(/^textinput id=0 text=(\S+) sequence=\d+$/, (_, text) => decodeURIComponent(text))
				.replace(/^removetextcontext id=0 before=(\d+) after=(\d+) sequence=\d+$/, '-$1 +$2'),
		);

/** The paragraph with the caret, or what is selected, marked. */
function area(): string {
	// The offsets count within one text node, so this fits only a paragraph that isn't split by
	// lines, formats or pictures.
	const { anchorOffset, focusOffset } = getSelection()!;
	const text = input._paragraph.textContent;
	const marked = [
		text.slice(0, anchorOffset),
		text.slice(anchorOffset, focusOffset),
		text.slice(focusOffset),
	];
	// A collapsed selection has an empty middle, which is left out to give one bar instead of two.
	// The last step cuts off the extra character that the paragraph has at either end: an empty
	// one gives "|".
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
	// `sent` hasn't been read since the two deletions at the end of "aaa", so the next check
	// covers those as well.
	focusOn('', 0);
	await userEvent.keyboard('{Backspace}{Backspace}x');
	expect(changes()).toEqual(['-0 +1', '-0 +1', '-1 +0', '-1 +0', 'x']);
});

test('without reports, what was typed is forgotten when the caret goes elsewhere', async () => {
	await userEvent.keyboard('ab');
	input._emptyArea();
	expect(area()).toBe('|');
	focusOn('one', 1);
	// After a report the same call changes nothing: only text that no report has confirmed is
	// thrown away.
	input._emptyArea();
	expect(area()).toBe('o|ne');
});

test('typing replaces what is selected, and an input method corrects only itself', async () => {
	focusOn('one two', 4, 7);
	expect(area()).toBe('one |two|');
	// Composition goes through the browser's debugging protocol, as plain key presses don't start
	// one.
	await cdp().send('Input.imeSetComposition', { text: 'n', selectionStart: 1, selectionEnd: 1 } as never);
	// It would end the composition.
	focusOn('another', 0);
	await cdp().send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 } as never);
	await cdp().send('Input.insertText', { text: '你' } as never);
	// "two" needs no removal of its own, the typed "n" replaces it. From "n" to "ni" only "i" is
	// sent; the final character shares nothing with "ni", so two letters go first.
	expect([changes(), area()]).toEqual([['n', 'i', '-2 +0', '你'], 'one 你|']);
});

test('reports from before the newest input wait for those that know it', async () => {
	focusOn('one', 3);
	await userEvent.keyboard('ab');
	// "a" was input 1 and "b" input 2. This report knows only the first, so taking its text would
	// lose the "b".
	input.onAccessibilityCaretChanged(4, 1);
	focusOn('onea', 4);
	expect(area()).toBe('oneab|');
	// The capital letter shows that the server's text is taken, once the caret's report names
	// input 2.
	focusOn('Oneab', 5);
	input.onAccessibilityCaretChanged(5, 2);
	expect(area()).toBe('Oneab|');

	input._inputsAhead = [5, 6, 8].map((sequence) => ({ sequence, step: 1 }));
	app.file.inputSequence = 9;
	// All three are newer than 4 and stay in order; 7, which the list lacks, follows them. After 8
	// nothing is left.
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
	// The second range begins inside the first, so it is passed over whole, and its text stays
	// plain.
	expect(ranges([2, 5], [4, 8])).toEqual([
		['#text', '01'],
		['SPAN', '234'],
		['#text', '56789'],
	]);
	// Ranges that reach beyond the text are cut to it: -3 becomes 0, and 20 becomes 10.
	expect(ranges([-3, 2], [8, 20])).toEqual([
		['SPAN', '01'],
		['#text', '234567'],
		['SPAN', '89'],
	]);

	const comment = { id: '7', anchor: 4, end: 5 };
	// The text has five characters, so 4 to 5 is just the placeholder. An end of 6 lies outside,
	// and a position that something else occupies gives no anchor either.
	expect(input._createCommentAnchor('text\ufffc', comment, [])?.dataset.commentAnchor).toBe('7');
	expect(input._createCommentAnchor('text\ufffc', { ...comment, end: 6 }, [])).toBeNull();
	expect(input._createCommentAnchor('text\ufffc', comment, [{ position: 4 }])).toBeNull();

	const posted = vi.fn();
	addTestLayer(map, { _postMouseEvent: posted });
	input._jumpToContextParagraph('1000,2000,5000,400');
	input._jumpToContextParagraph('1000,2000,5000,100');
	// The click lands 1 inside the left edge. It is 120 below the top of the tall paragraph, but
	// only 50, half the height, in the one that is 100 high.
	expect(posted.mock.calls.map(([type, x, y]) => [type, x, y])).toEqual([
		['buttondown', 1001, 2120],
		['buttonup', 1001, 2120],
		['buttondown', 1001, 2050],
		['buttonup', 1001, 2050],
	]);
});

test('the lines are those of the document, and the caret stands in one of them', async () => {
	const heightOf = () => input._paragraph.getClientRects()[0].height;
	focusOn('one two three', 4);
	const lineHeight = heightOf();
	focusOn('one two three', 4, 4, {}, [4, 8]);
	expect(heightOf()).toBe(3 * lineHeight);
	const { anchorNode, anchorOffset } = getSelection()!;
	// Offset 4 is both the end of the first line and the start of the second; the caret must take
	// the second.
	expect([anchorNode?.textContent, anchorOffset]).toEqual(['two ', 0]);
	await userEvent.keyboard('{ArrowRight}x');
	expect(input._paragraph.textContent.trim()).toBe('one txwo three');
});

test('the caret goes around a picture that is only anchored in the text, and stays there in the document', () => {
	const press = (direction: -1 | 1, repeat = false) => {
		const event = new KeyboardEvent('keydown', { repeat });
		input._textArea.dispatchEvent(event);
		return input.stepOverAnchoredImage(direction, event);
	};
	focusOn('one two', 3, 3, { images: [{ position: 3, name: 'Harbour' }] });
	expect(input._paragraph.querySelector('[role=img]')?.ariaLabel).toBe('Harbour');
	// The caret starts before the picture, so going left isn't held up. A repeated key doesn't
	// stop there, a fresh one to the right does once, and the way back mirrors this.
	expect([press(-1), press(1, true), press(1), press(1), press(-1), press(-1)]).toEqual([
		false,
		false,
		true,
		false,
		true,
		false,
	]);
	focusOn('one two', 0, 3, { images: [{ position: 3 }] });
	expect(press(1)).toBe(false);
});

test('beside a picture that stands in the text, and in its place, people write as elsewhere', async () => {
	// One character, but two UTF-16 units, hence the end at 4. The caret first stands right behind
	// it, then the picture itself is selected.
	const picture = '\u{100000}';
	const images = [{ position: 2, end: 4, name: 'Harbour' }];
	for (const start of [4, 2]) {
		focusOn(`a ${picture} b`, start, 4, { images });
		await userEvent.keyboard('x');
		expect(changes()).toEqual(['x']);
	}
});

test('what stands at the caret is said when the caret comes there', () => {
	const says = (position: number) => {
		input.onAccessibilityCaretChanged(position, 0);
		return input._textArea.ariaDescription;
	};
	focusOn('see https://x.org \ufffc', 0, 0, {
		links: [{ start: 4, end: 17 }],
		comments: [{ id: '7', anchor: 18, end: 19 }],
	});
	input.setA11yComments([{ id: '7', author: 'Ada', text: 'Why?', anchorPos: undefined }]);
	// The link covers 4 to 16. It is named on arrival at 4 and not again at 5; 17 is already
	// behind it.
	expect([0, 4, 5, 17, 18].map(says)).toEqual([null, 'Link', null, null, 'Comment: Ada, Why?']);
	expect(input._paragraph.querySelector('[data-comment-anchor]')?.ariaLabel).toBe('Comment: Ada, Why?');
});

test('cells, objects and tables are named', () => {
	const said = () => input._announcements.lastElementChild?.textContent;
	const select = (...report: [cell: boolean, action: string, name: string, text: string]) => {
		input.onAccessibilitySelectionChanged(...report, undefined);
		return said();
	};
	expect(select(true, 'create', 'B3', '1240')).toBe('1240 B3');
	expect(select(true, 'add', 'B3:B5', '455')).toBe('455 B3:B5 selected');
	expect(select(false, 'create', 'Harbour', '')).toBe('Harbour selected');
	expect(select(false, 'remove', 'Harbour', '')).toBe('Harbour not selected');
	input.onAccessibilityFocusedCellChanged(1, [{ rows: 4, columns: 3 }], 1, 0, 2, 1, 'Tar');
	// Rows and columns are reported from 0 and spoken from 1: row 1 with a span of 2 becomes "Row
	// 2–3".
	expect(said()).toBe('Out of table, Table with 4 rows and 3 columns, Row 2–3, column 1, Tar');

	input.onAccessibilityEditingInSelectionState(true, true, 'B3', '1240');
	focusOn('1240', 4);
	expect([said(), area()]).toEqual(['Editing B3, 1240', '1240|']);
	input.onAccessibilityEditingInSelectionState(true, false, 'B3', '1240');
	expect(area()).toBe('|');
});

test('the headings of the whole text surround the paragraph, and are asked for once it rests', () => {
	vi.useFakeTimers();
	addTestLayer(map);
	const requests = () => sent.filter((line) => line === 'commandvalues command=.vyx:Headings').length;
	for (let i = 0; i < 3; i++) {
		vi.advanceTimersByTime(100);
		input._requestHeadings();
	}
	// Each request restarts the wait of 250 ms, so three of them, 100 ms apart, lead to a single
	// message after the last.
	vi.advanceTimersByTime(249);
	expect(requests()).toBe(0);
	vi.advanceTimersByTime(1);
	expect([requests(), input._headingsPending]).toEqual([1, 1]);

	const paragraph = (text: string, y: number) => ({ text, level: 0, rectangle: `0,${y},10,10` });
	input._setNeighbours([paragraph('before', 200)], [paragraph('after', 400)]);
	const headings = [100, 200, 300, 500].map((y) => ({ ...paragraph(`at ${y}`, y), level: 1 }));
	input.setA11yHeadings({ headings });
	const around = [...input._textArea.children].filter((element) => element !== input._paragraph);
	// The neighbours reach from 200 to 400. Headings at 200 and 300 fall within that and are left
	// out, so nothing is read twice.
	expect(around.map(({ textContent }) => textContent)).toEqual(['at 100', 'before', 'after', 'at 500']);
	vi.useRealTimers();
});

test('headings are asked for again when the line has lost the answer', () => {
	vi.useFakeTimers();
	addTestLayer(map);
	input._requestHeadings();
	vi.advanceTimersByTime(250);
	// The first answer can't come any more. It must not be waited for, or the single answer below
	// would be taken for an outdated one.
	map.fire('statusindicator', { statusType: 'reconnected' });
	vi.advanceTimersByTime(250);
	expect(sent.filter((line) => line === 'commandvalues command=.vyx:Headings')).toHaveLength(2);
	const headings = [{ text: 'Harbour', level: 1, rectangle: '0,100,10,10' }];
	input.setA11yHeadings({ headings });
	expect(input._headings).toEqual(headings);
	vi.useRealTimers();
});
