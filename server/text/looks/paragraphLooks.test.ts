/*
 * Checks what paragraphs look like, in stored text and on the page. The helper lay ties a text to
 * a layout that follows its changes, and the tests then ask it for carets, lines and labels. One
 * test edits the text step by step, which shows that labels after the edited place are counted
 * again.
 */
import { expect, test } from 'vitest';
import { PageLayout } from '../../layout/PageLayout';
import { letterPage } from '../../layout/pages';
import { readPlain } from '../copying/html';
import { readStored, writeStored } from '../files/stored';
import { TextModel } from '../TextModel';

const { left, right } = letterPage.text;

function lay(stored: string) {
	const text = new TextModel(readStored(stored));
	const layout = new PageLayout(text.paragraphs);
	// Without this the layout would keep the lines from before an edit.
	text.onChange = (change) => layout.update(change);
	const xAt = (paragraph: number, offset: number) => layout.caretAt({ paragraph, offset })[0];
	const lines = () => layout.linesBetween(0, layout.height);
	// Only a paragraph's first line starts at 0, so wrapped lines add no label. A paragraph that
	// is no item counts as "-".
	const labels = () => lines().flatMap(({ label = '-', start }) => (start ? [] : [label]));
	return { text, layout, xAt, lines, labels };
}

test('what a paragraph looks like is stored with it, and what makes no sense is left out', () => {
	const line = '<p left=500 alignment=center list=numbers level=2 lineSpacing=150 startsPage=true># Title\n';
	expect(writeStored(readStored(line))).toBe(line);
	// There is no alignment "up", 99 is deeper than level 8, and a ground can't be below 0, so
	// nothing is left to write.
	expect(writeStored(readStored('<p alignment=up level=99 ground=-1>a'))).toBe('a\n');
});

test('lines stand at either side, in the middle, or fill the room', () => {
	const words = 'word '.repeat(40).trim();
	const { xAt, lines } = lay(
		['right', 'center', 'justify'].map((name) => `<p alignment=${name}>${words}`).join('\n'),
	);
	const [first, , last] = lines();
	expect(xAt(0, first.end)).toBe(right);
	expect(xAt(0, 0)).toBeGreaterThan(left);
	expect(xAt(0, last.start)).toBeGreaterThan(xAt(1, last.start));
	// The room on both sides of the centred last line must agree to within 5, which is what a
	// precision of -1 allows.
	expect(xAt(1, last.start) - left).toBeCloseTo(right - xAt(1, words.length), -1);
	expect([xAt(2, 0), xAt(2, first.end)]).toEqual([left, right]);
	// The last line of a justified paragraph still begins at the left edge.
	expect(xAt(2, last.start)).toBe(left);
});

test('items are numbered by their levels, and anew when one comes or goes', () => {
	const { text, layout, labels, lines } = lay(
		[0, 0, 1, 1, 0].map((level) => `<p list=numbers level=${level}>item`).join('\n') +
			'\ntext\n<p list=numbers>item\n<p list=bullets>item',
	);
	expect(labels()).toEqual(['1.', '2.', 'a)', 'b)', '3.', '-', '1.', '•']);
	// Takes out the break between the first two items, so the old "3." becomes "2.".
	text.remove({}, { paragraph: 0, offset: 4 }, { paragraph: 1, offset: 4 });
	expect(labels()).toEqual(['1.', 'a)', 'b)', '2.', '-', '1.', '•']);
	// The new paragraph after "b)" is no item, so the list ends there and the next item is "1."
	// again. Making the text below an item then joins the items on both sides of it: "1.", "2.",
	// "3.".
	text.insert({}, { paragraph: 2, offset: 4 }, readPlain('\n'));
	text.formatParagraphs({}, 5, 5, { list: 'numbers' });
	expect(labels()).toEqual(['1.', 'a)', 'b)', '-', '1.', '2.', '3.', '•']);
	// The layout that was updated by edits must equal one laid out from nothing.
	expect(lines()).toEqual(new PageLayout(text.paragraphs).linesBetween(0, layout.height));
});

test('a paragraph that begins a page stands on the next one, and lines stand as far apart as they should', () => {
	const { layout } = lay('one\n<p startsPage=true>two\n<p lineSpacing=200>three');
	expect(layout.pageCount).toBe(2);
	const [second, third] = [1, 2].map((paragraph) => layout.caretAt({ paragraph, offset: 0 }));
	expect(layout.pageOf({ paragraph: 1, offset: 0 })).toBe(1);
	// At 200 percent the line needs another 310, which stands above its letters, as the caret
	// itself stays 310 high.
	expect(third[1] - second[1]).toBe(310 + 140 + 310);
	expect(third[3]).toBe(310);
});
