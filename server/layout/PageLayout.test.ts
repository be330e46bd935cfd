/*
 * Checks the page layout against real text rather than against a table of coordinates: lines stay
 * inside the margins, and points and places in the text convert into each other. A text model
 * hands each change to the layout through `onChange`, so the layout has to exist before the
 * handler is set and the text is edited. The strongest check compares a layout that followed
 * changes with one built afresh from the same paragraphs.
 */
import { expect, test } from 'vitest';
import { readPlain } from '../text/copying/html';
import { readStored } from '../text/files/stored';
import { type Position, TextModel } from '../text/TextModel';
import type { Area } from './changedArea';
import { PageLayout } from './PageLayout';
import { letterPage } from './pages';

/**
 * 45 characters with the space at the end, which keeps repeated sentences apart; a `PARAGRAPH` has
 * 225.
 */
const WORDS = 'The quick brown fox jumps over the lazy dog. ';
/** Three lines, of which the last is short. */
const PARAGRAPH = WORDS.repeat(5);

function lay(paragraphs: number) {
	const text = new TextModel(readPlain(Array(paragraphs).fill(PARAGRAPH).join('\n')));
	const layout = new PageLayout(text.paragraphs);
	let changed: Area | undefined;
	text.onChange = (change) => {
		changed = layout.update(change);
	};
	// `changed` is set while the text is being changed, and keeps its last value if no update
	// runs.
	const insert = (at: Position, typed: string) => {
		text.insert({}, at, readPlain(typed));
		return changed;
	};
	return { text, layout, insert };
}

const lines = (layout: PageLayout) => layout.linesBetween(0, layout.height);
/**
 * The margins are 1440 twips at the top and bottom, measured from each page's own top because gaps
 * lie between pages.
 */
const isOnPage = (layout: PageLayout, y: number, height: number) =>
	layout.pages.some(([, top, , pageHeight]) => y >= top + 1440 && y + height <= top + pageHeight - 1440);

test('lines fill the width, and a page takes only those that fit', () => {
	const { layout } = lay(40);
	expect(layout.pageCount).toBe(4);
	let last = 0;
	for (const { top, metrics } of lines(layout)) {
		expect(isOnPage(layout, top, metrics.lineHeight)).toBe(true);
		expect(top).toBeGreaterThan(last);
		last = top;
	}
	const [x] = layout.caretAt(layout.endsOfLineAt({ paragraph: 0, offset: 0 }).end);
	expect(x).toBeGreaterThan(letterPage.text.right - 1000);
	expect(x).toBeLessThanOrEqual(letterPage.text.right);
});

test('a row that is higher than a page goes on on the next ones, with lines around all of it', () => {
	const row = `<p columns=2>short\t${WORDS.repeat(100)}`;
	const text = new TextModel(readStored([PARAGRAPH, row, '<p columns=2>a\tb', 'behind'].join('\n')));
	const layout = new PageLayout(text.paragraphs);
	text.onChange = (change) => layout.update(change);
	const isSound = () => {
		expect(lines(layout).every(({ top, height }) => isOnPage(layout, top, height))).toBe(true);
		const frames = lines(layout).flatMap(({ cell }) => cell?.frame ?? []);
		expect(frames.every(({ top, bottom }) => isOnPage(layout, top, bottom - top))).toBe(true);
		// Just the first line of a row on each page carries a frame. The long row thus has one a
		// page and the short row behind it one more: 4 on 3 pages.
		expect(frames).toHaveLength(layout.pageCount + 1);
		const [before, behind] = [1, 2].map((paragraph) => layout.caretAt({ paragraph, offset: 0 })[1]);
		expect(layout.pageAt(before)).toBe(0);
		expect(behind).toBeGreaterThan(frames.at(-2)!.top);
	};
	expect(layout.pageCount).toBe(3);
	isSound();
	text.insert({}, { paragraph: 0, offset: 0 }, readPlain(PARAGRAPH));
	isSound();
	expect(lines(layout)).toEqual(lines(new PageLayout(text.paragraphs)));
	const end = { paragraph: 1, offset: text.paragraphs[1].text.length - 3 };
	const [x, y, , height] = layout.caretAt(end);
	// Lines of a row share one band, so the column has to be found from `x` before the line is
	// found from `y`.
	expect(layout.positionAt(x, y + height / 2)).toEqual(end);
});

test('after any change the text stands as if it were laid out anew', () => {
	const { text, layout, insert } = lay(40);
	insert({ paragraph: 3, offset: 10 }, 'more and more words, '.repeat(20));
	insert({ paragraph: 0, offset: 0 }, 'a\n\nb');
	// The two line breaks before have pushed the lengthened paragraph from 3 to 5, so this cuts
	// into it and joins it with a later one.
	text.remove({}, { paragraph: 5, offset: 3 }, { paragraph: 9, offset: 12 });
	const fresh = new PageLayout(text.paragraphs);
	expect(lines(layout)).toEqual(lines(fresh));
	expect(layout.pages).toEqual(fresh.pages);
});

test('a letter changes its line from there on, a new line all that it moves', () => {
	const { layout, insert } = lay(40);
	const end = { paragraph: 2, offset: PARAGRAPH.length };
	const [x, top, , height] = layout.caretAt(end);
	const letter = insert(end, 'x')!;
	expect(letter.left).toBeGreaterThan(x - 100);
	expect(letter.right).toBeLessThan(x + 300);
	expect(letter.top).toBeGreaterThan(top - 100);
	expect(letter.bottom).toBeLessThan(top + height + 100);

	// `end` now lies before the typed "x", which moves to a paragraph of its own and pushes down
	// everything behind it.
	const newLine = insert(end, '\n')!;
	expect(newLine.left).toBeLessThanOrEqual(letterPage.text.left);
	expect(newLine.bottom).toBeGreaterThanOrEqual(lines(layout).at(-1)!.top);
	// Had no update run, the area of the line break would come back here.
	expect(insert({ paragraph: 0, offset: 0 }, '')).toBeUndefined();
});

test('a caret is found again where it stands', () => {
	const { layout } = lay(12);
	for (let offset = 0; offset <= PARAGRAPH.length; offset += 7) {
		const [x, y, , height] = layout.caretAt({ paragraph: 11, offset });
		expect(layout.positionAt(x, y + height / 2)).toEqual({ paragraph: 11, offset });
	}
	// Points outside the pages lead to the first and the last place.
	expect(layout.positionAt(-100, -100)).toEqual({ paragraph: 0, offset: 0 });
	expect(layout.positionAt(1e9, 1e9)).toEqual({ paragraph: 11, offset: PARAGRAPH.length });
});

test('a selection over pages has one rectangle for the middle of each', () => {
	const { layout } = lay(40);
	const rectangles = layout.selectionBetween({ paragraph: 0, offset: 5 }, { paragraph: 39, offset: 5 });
	// One each for the first and last line, and one a page between them: 6 on 4 pages.
	expect(rectangles).toHaveLength(2 + layout.pageCount);
	for (const [x, y, width, height] of rectangles) {
		expect(isOnPage(layout, y, height)).toBe(true);
		expect(x).toBeGreaterThanOrEqual(letterPage.text.left);
		expect(x + width).toBeLessThanOrEqual(letterPage.text.right);
	}
});
