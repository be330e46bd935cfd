/*
 * Follows indents through storing, layout and change. The first two tests read a stored line and
 * look at places on the page or at the line written back. The last one changes two selected
 * paragraphs by commands and by the paragraph dialog, and compares the stored text. Its steps
 * build on each other, as they all work on one document.
 */
import { expect, test } from 'vitest';
import { ParagraphDialog } from '../../dialogs/ParagraphDialog';
import { PageLayout } from '../../layout/PageLayout';
import { letterPage } from '../../layout/pages';
import { readStored, writeStored } from '../files/stored';
import { TextDocument } from '../TextDocument';
import { TextModel } from '../TextModel';
import { indentCommands } from './indents';

const { left: margin, right: end } = letterPage.text;

function lay(line: string) {
	const layout = new PageLayout(new TextModel(readStored(line)).paragraphs);
	return { layout, xAt: (offset: number) => layout.caretAt({ paragraph: 0, offset })[0] };
}

test('a paragraph keeps to its indents, its first line to its own, and tabs to their stops', () => {
	const { layout, xAt } = lay(
		`<p left=2540 right=2540 firstLine=-1270 tabs=1270,5080>\ta\tb\tc ${'word '.repeat(60)}`,
	);
	// The left indent of 1440 less the 720 by which the first line hangs out.
	expect(xAt(0)).toBe(margin + 720);
	expect([1, 3, 5].map((offset) => xAt(offset))).toEqual([0, 720, 2880].map((stop) => margin + 1440 + stop));
	const lines = layout.linesBetween(0, 5000);
	expect(lines.length).toBeGreaterThan(2);
	expect(xAt(lines[1].start)).toBe(margin + 1440);
	for (const { end: last } of lines) expect(xAt(last)).toBeLessThanOrEqual(end - 1440);
});

test('indents are stored with the text, and those that make no sense are left out', () => {
	const line = '<p left=1000 firstLine=-500 tabs=500,2500># Title\n';
	expect(writeStored(readStored(line))).toBe(line);
	// The negative indent becomes 0, which isn't written; the stops are sorted and lose the double
	// and the negative one.
	expect(writeStored(readStored('<p left=-5 tabs=9,3,9,-1>a'))).toBe('<p tabs=3,9>a\n');
	expect(writeStored(readStored('<p left=1-2>a'))).toBe('a\n');
	expect(lay('<p left=999999 right=999999>a b').layout.pageCount).toBe(1);
});

test('of several paragraphs only that becomes alike which is set', () => {
	const paragraphs = readStored('<p left=1000 tabs=500>a\n<p left=2000 right=300>b');
	const document = new TextDocument('a.txt', paragraphs, () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	view.language = 'de';
	view.select({ from: { paragraph: 0, offset: 0 }, to: document.text.end });
	// Wraps each value as { value }, the form in which commands get their arguments, and hands
	// back what the command returns.
	const run = (name: string, values: Record<string, unknown>) => {
		const args = Object.entries(values).map(([key, value]) => [key, { value }]);
		return new Map(indentCommands).get(`.vyx:${name}`)!(view, Object.fromEntries(args));
	};
	run('TabStops', { Positions: '700,900' });
	new ParagraphDialog(view).onEvent({
		id: 'field-5',
		cmd: 'value',
		data: '0.4',
		type: 'spinfield',
		windowId: '',
	});
	// Both have the new stops, and 0.4 centimetres became 400 on the right. The left indents
	// weren't named and still differ.
	expect(document.write()).toBe(
		'<p left=1000 right=400 tabs=700,900>a\n<p left=2000 right=400 tabs=700,900>b\n',
	);
	// Number('wide') is NaN, so the command gives up before it formats anything.
	expect(run('TabStops', { Positions: 'wide' })).toBe(false);
	// No positions make an empty list, which is valid and clears the stops.
	run('TabStops', { Positions: '' });
	run('LeftRightParaMargin', { Left: 100, Right: 0, FirstLine: 0 });
	expect(document.write()).toBe('<p left=100>a\n<p left=100>b\n');
});
