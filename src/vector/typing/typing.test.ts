/*
 * Checks where carets stand and what typing changes on small pages built by hand, with no server.
 * Runs are wrapped into entries and a PredictionTree, which is asked for carets, or whose page is
 * handed to layOn or TextPrediction. The latter is fed raw messages and answers, and their order
 * is what those tests are about. The measurer is shared and makes every place countable by hand.
 * Tests that type build their own page, as typing swaps entries in its map.
 */
import { expect, test } from 'vitest';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive, Transform } from '../../protocol/vectors/primitives';
import { readInput } from './inputs';
import { layOn, type TypedPage } from './layOn';
import { stepCodePoints } from './letters';
import { PredictionTree } from './PredictionTree';
import { numberInMessage } from './paragraphText';
import { TextMeasurer } from './TextMeasurer';
import { TextPrediction } from './TextPrediction';
import { TextRun } from './TextRun';

/** Each letter is ten wide. */
const measurer = new TextMeasurer(() => 10);
const LINE = 20;

const run = (text: string, start: number, end: number, x: number, line: number, more: object = {}) =>
	({
		type: 'textSimplePortion',
		text,
		textPosition: start,
		textLength: end - start,
		fontSize: 10,
		matrix: [10, 0, 0, 10, x, LINE * (line + 1)],
		paragraph: 0,
		lineAscent: 15,
		lineHeight: LINE,
		textAreaWidth: 100,
		...more,
	}) as RunPrimitive;

function treeOf(...texts: Primitive[][]): PredictionTree {
	// The first list becomes object 2, the one that `placeOf` asks for.
	const entries = texts.map((primitives, at): VectorEntry => ({ id: at + 2, primitives }));
	const objects = new Map(entries.map((entry) => [entry.id, entry]));
	return new PredictionTree({ objects, order: [...objects.keys()] }, measurer);
}

const placeOf = (tree: PredictionTree, paragraph: number, index: number, atEnd?: boolean) => {
	const position = tree.caretIn(2, { paragraph, index, atEnd });
	return position && [position.run.visibleText, position.offset];
};

test('a caret is found by its place in the text, also where lines break', () => {
	const text = 'one two three';
	const date = run('1 May', 0, 5, 60, 1);
	// No run shows the blank at 7, so index 7 can only be the end of the first run and 8 the start
	// of the second. The date shares the paragraph, but its text occurs once against twice for the
	// sentence, so it is left out. Index 99 falls back to the end of the last run.
	const tree = treeOf([run(text, 0, 7, 0, 0), run(text, 8, 13, 0, 1), date]);
	expect(placeOf(tree, 0, 3)).toEqual(['one two', 3]);
	expect(placeOf(tree, 0, 7)).toEqual(['one two', 7]);
	expect(placeOf(tree, 0, 8)).toEqual(['three', 0]);
	expect(placeOf(tree, 0, 99)).toEqual(['three', 5]);
	expect(placeOf(tree, 1, 0)).toBeUndefined();
	// Here no blank is lost at the break: index 3 matches both runs, and only `atEnd` keeps the
	// caret on the first line.
	const broken = treeOf([run('abcdef', 0, 3, 0, 0), run('abcdef', 3, 6, 0, 1)]);
	expect(placeOf(broken, 0, 3, true)).toEqual(['abc', 3]);
	expect(placeOf(broken, 0, 3)).toEqual(['def', 0]);
	// By where it is drawn: the line decides.
	expect(broken.caretAt(30, 6, 24, { paragraph: 0, index: 3 })?.geometry()).toEqual({
		x: 30,
		top: 5,
		height: LINE,
	});
	// Never in a date, nor far from all text.
	expect(tree.caretAt(58, 30, 40)?.run.visibleText).toBe('three');
	expect(tree.caretAt(200, 30, 40)).toBeUndefined();
	// In a text whose first letters no run shows.
	expect(placeOf(treeOf([run('\tab', 1, 3, 30, 0)]), 0, 0)).toBeUndefined();
});

test('when the server has lost what was typed, the caret goes back to where it was', () => {
	const page = treeOf([run('abc', 0, 3, 0, 0)]).data as TypedPage;
	const prediction = new TextPrediction({ measurer, pageOf: () => page });
	const caret = { object: 2, paragraph: 0, index: 1 };
	prediction.caretAnswered({ inputSequence: 0, caret });
	for (const text of ['x', 'y']) prediction.sent(`textinput id=0 text=${text} sequence=1`);
	expect(prediction.typedCaret).toMatchObject({ index: 3 });
	// Both letters had moved the caret from 1 to 3; what comes back is the caret of the last
	// answer, and only once.
	expect(prediction.forget()).toEqual(caret);
	expect(prediction.typedCaret).toBeUndefined();
	expect(prediction.forget()).toBeUndefined();
});

test('once the server has handled a command the caret is known, and can be put where letters show at once', () => {
	const page = treeOf([run('abc', 0, 3, 0, 0)]).data as TypedPage;
	const prediction = new TextPrediction({ measurer, pageOf: () => page });
	prediction.caretAnswered({ inputSequence: 0, caret: { object: 2, paragraph: 0, index: 1 } });
	// A command carries no sequence number, so no answer can name it. Here `allHandled` makes the
	// caret known again.
	prediction.sent('vyx .vyx:Bold');
	expect(prediction.isCaretKnown).toBe(false);
	prediction.allHandled();
	expect(prediction.isCaretKnown).toBe(true);
	// It will be bold.
	expect(prediction.sent('textinput id=0 text=x sequence=1')).toBe(false);
	expect(prediction.isCaretKnown).toBe(false);
	prediction.caretAnswered({ inputSequence: 1, caret: { object: 2, paragraph: 0, index: 2 } });

	prediction.sent('vyx .vyx:SidebarShow');
	prediction.allHandled();
	// Unlike after the first command, the caret is put somewhere before the letter is typed, and
	// the letter shows at once.
	prediction.sent('textcaret object=2 paragraph=0 index=3 sequence=2');
	expect(prediction.sent('textinput id=0 text=y sequence=3')).toBe(true);
});

test('between the page that Enter has changed and the news of the caret nobody knows where that is', () => {
	const page = treeOf([run('abc', 0, 3, 0, 0)]).data as TypedPage;
	const prediction = new TextPrediction({ measurer, pageOf: () => page });
	prediction.sent('key type=input char=13 key=1280 sequence=1');
	expect(prediction.isCaretKnown).toBe(false);
	const answer = { inputSequence: 1, caret: { object: 2, paragraph: 1, index: 0 } };
	prediction.pageAnswered(page, answer, () => {});
	// The page's answer already names the caret in paragraph 1, but it counts only when
	// `caretAnswered` brings it.
	expect(prediction.isCaretKnown).toBe(false);
	prediction.caretAnswered(answer);
	expect(prediction.isCaretKnown).toBe(true);
});

test('what is typed over a selection takes the place of all of it, with a blank that no run shows', () => {
	const text = 'one two  three';
	const page = treeOf([run(text, 0, 7, 0, 0), run(text, 9, 14, 0, 1)]).data as TypedPage;
	const anchor = { paragraph: 0, index: 4 };
	// The selection from 4 to 8 is "two" and the first of two blanks, neither of which a run
	// shows. Four characters go before the caret, which moves to 4, and the "x" takes it to 5.
	const caret = { object: 2, paragraph: 0, index: 8, anchor };
	const laid = layOn(() => page, caret, [{ kind: 'text', text: 'x' }], { measurer });
	expect(laid).toMatchObject({ count: 1, caret: { index: 5 } });
	// Read from the map again, because layOn has put an edited copy in the place of the entry.
	const { primitives = [] } = page.objects.get(2)!;
	expect(TextRun.collect(primitives)[0].text).toBe('one x three');
});

test('a text may have several entries, and what is turned takes no caret', () => {
	const entry = (id: number, paragraph: number): VectorEntry => {
		return { id, parent: 2, primitives: [run('ab', 0, 2, 0, paragraph, { paragraph })] };
	};
	// No entry has the id 2: both are found by their parent, and paragraph 1 is in entry 6.
	const objects = new Map([5, 6].map((id, at) => [id, entry(id, at)]));
	const page = { objects, order: [5, 6] };
	expect(placeOf(new PredictionTree(page, measurer), 1, 2)).toEqual(['ab', 2]);
	const turned: Transform = { type: 'transform', matrix: [0, 1, -1, 0, 30, LINE * 1], children: [] };
	// Line -1 gives a baseline of 0, so the turned "b" begins at 30, 20, on the baseline of "a".
	// Even index 1 in the upright "a" then gives no caret.
	const beside = { ...turned, children: [run('b', 0, 1, 0, -1, { paragraph: 1 })] };
	expect(placeOf(treeOf([run('a', 0, 1, 0, 0), beside]), 0, 1)).toBeUndefined();
});

test('letters stand where the server has put them, and new ones are as wide as they', () => {
	// The emoji takes two units, the second with no width. Letters of 20 against the measured 10
	// give a scale of 2, which the blank of 90 doesn't sway.
	const [wide] = TextRun.collect([run('a😀 b', 0, 5, 0, 0, { advances: [20, 20, 0, 90, 20] })]);
	expect(wide.characterPositions(measurer)).toEqual([0, 20, 40, 40, 130, 150]);
	expect(measurer.serverScale(wide)).toBe(2);
	wide.spliceAdvances(1, 3, [7]);
	expect(wide.primitive.advances).toEqual([20, 7, 90, 20]);
	// Three advances don't cover four letters, so all are measured: 4 × 10 = 40.
	const [partly] = TextRun.collect([run('abcd', 0, 4, 0, 0, { advances: [1, 2, 3] })]);
	expect([partly.width(measurer), measurer.serverScale(partly)]).toEqual([40, 1]);
	// One step back from 3 would land at 2, inside the emoji, and goes on to 1. Nine steps forward
	// stop at the limit.
	expect([stepCodePoints('a😀b', 3, 1, 0), stepCodePoints('a😀b', 0, 9, 4)]).toEqual([1, 4]);
	// A blank must not pass for a number, though `Number(' ')` is 0.
	expect(['0', ' ', '12a', undefined, 5].map(numberInMessage)).toEqual([
		0,
		undefined,
		undefined,
		undefined,
		5,
	]);
});

test.each([
	['textinput id=0 text=a%20b sequence=7', { kind: 'text', text: 'a b', sequence: 7 }],
	['textinput id=4 text=a sequence=7', undefined],
	[
		'removetextcontext id=0 before=1 after=0 sequence=8',
		{ kind: 'remove', before: 1, after: 0, sequence: 8 },
	],
	['textcaret object=2 paragraph=1 index=3 sequence=9', { kind: 'caret', sequence: 9 }],
	['key type=input char=13 key=1280 sequence=10\n', { kind: 'other', sequence: 10 }],
	['key type=up char=13 key=1280 sequence=11\n', undefined],
	['mouse type=move x=1 y=1 count=1 buttons=0 modifier=0', undefined],
	['vyx .vyx:Bold', { kind: 'other', sequence: undefined }],
	['commandvalues command=.vyx:Fonts', undefined],
	['dialogevent -10 {"id":"styles","cmd":"render_entry","data":"1;96;96","type":"iconview"}', undefined],
	['dialogevent -10 {"id":"bold","cmd":"click","data":"","type":"button"}', { kind: 'other' }],
])('%s is taken for what it does in the text', (message, input) => {
	// Only the properties listed are compared, so the row for `textcaret` doesn't check the caret
	// itself. Where nothing is expected, `undefined` is compared as it is.
	expect(readInput(message)).toEqual(input && expect.objectContaining(input));
});
