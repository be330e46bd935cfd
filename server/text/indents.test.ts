/*
 * Checks indents and tab stops on their way from a stored line to the page, and back into a line.
 * Lengths in the line are hundredths of a millimetre, and the page has its own unit: 2540 in the
 * line is 1440 there.
 */
import { expect, test } from 'vitest';
import { PageLayout } from '../layout/PageLayout';
import { letterPage } from '../layout/pages';
import { readStored, writeStored } from './stored';
import { TextModel } from './TextModel';

const { left: margin, right: end } = letterPage.text;

function lay(line: string) {
	const layout = new PageLayout(new TextModel(readStored(line)).paragraphs);
	return { layout, xAt: (offset: number) => layout.caretAt({ paragraph: 0, offset })[0] };
}

test('a paragraph keeps to its indents, its first line to its own, and tabs to their stops', () => {
	const { layout, xAt } = lay(
		`<p left=2540 right=2540 firstLine=-1270 tabs=1270,5080>\ta\tb\tc ${'word '.repeat(60)}`,
	);
	expect(xAt(0)).toBe(margin + 720);
	// The letters behind the three tabs. The first line begins left of the indent, so its first
	// tab stops at the indent itself; the stops at 1270 and 5080 count from there.
	expect([1, 3, 5].map((offset) => xAt(offset))).toEqual([0, 720, 2880].map((stop) => margin + 1440 + stop));
	const lines = layout.linesBetween(0, 5000);
	expect(lines.length).toBeGreaterThan(2);
	expect(xAt(lines[1].start)).toBe(margin + 1440);
	for (const { end: last } of lines) expect(xAt(last)).toBeLessThanOrEqual(end - 1440);
});

test('indents are stored with the text, and those that make no sense are left out', () => {
	const line = '<p left=1000 firstLine=-500 tabs=500,2500># Title\n';
	expect(writeStored(readStored(line))).toBe(line);
	expect(writeStored(readStored('<p left=-5 tabs=9,3,9,-1>a'))).toBe('<p tabs=3,9>a\n');
	// "1-2" is no number, and the whole set of indents goes with it.
	expect(writeStored(readStored('<p left=1-2>a'))).toBe('a\n');
	expect(lay('<p left=999999 right=999999>a b').layout.pageCount).toBe(1);
});
