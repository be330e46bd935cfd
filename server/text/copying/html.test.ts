/*
 * Checks that text survives the ways it travels: as HTML from elsewhere, as our own HTML, as
 * stored text and as plain lines. Results are mostly compared in their stored form, which shows
 * style, format and marks in one string. The first tests read foreign or broken HTML, the later
 * ones write paragraphs and read them back.
 */
import { expect, test } from 'vitest';
import { readStored, writeStored } from '../files/stored';
import { allStyles } from '../looks/paragraphStyles';
import type { Paragraph } from '../TextModel';
import { readHtml, writeHtml, writePlain } from './html';

// A row of a table becomes one paragraph with tabs between its cells. With colspan=2 the first
// cell counts twice, so two tabs follow "one" and the row has 3 columns. In the last case nothing
// but blanks was copied, and they shrink to one instead of vanishing.
test.each([
	['plain <i>it &amp; more</i> ', ['plain <i>it &amp; more</i> ']],
	['<p>one</p>\n<p><br></p>\n<h2>Two</h2>\n', ['one', '', '## Two']],
	['<ul>\n  <li>one\n  <li>two\n</ul>', ['<p list=bullets>one', '<p list=bullets>two']],
	['<table>\n <tr>\n  <td></td>\n  <td><p>one</p></td>\n </tr>\n</table>', ['<p columns=2>\tone']],
	['<table><tr><th colspan=2>one<td>two</table>', ['<p columns=3>one\t\ttwo']],
	['<ol><li>one<ul><li>two</ul></ol>', ['<p list=numbers>one', '<p list=bullets level=1>two']],
	[
		'<b style="font-weight: normal">light <span style="font-weight:700">heavy</span></b>',
		['light <b>heavy</b>'],
	],
	['<html><body>\n<!--StartFragment-->part<!--EndFragment-->\n</body></html>', ['part']],
	['<div style="white-space: pre">  a\n  b</div>', ['  a', '  b']],
	[
		'<blockquote><p>one</p>two</blockquote>three<pre>  a\n  b</pre>',
		['#quotation one', '#quotation two', 'three', '#preformatted   a', '#preformatted   b'],
	],
	['<p class="note">one</p>', ['one']],
	['<style>p{}</style><script>alert(1)</script></b></div>x\u0000y', ['xy']],
	['  \n ', [' ']],
])('pasted %j reads as %j', (html, expected) => {
	expect(writeStored(readHtml(html))).toBe(`${expected.join('\n')}\n`);
});

test('HTML that is nested without end is refused at once', () => {
	expect(() => readHtml('<b>'.repeat(300_000))).toThrow('nested too deeply');
	// Depth is what counts, not the number of tags: these are closed one after the other and stay
	// in one paragraph.
	expect(readHtml('<b>a</b>'.repeat(3000))).toHaveLength(1);
});

test('every style is the same after storing and copying', () => {
	// The text itself begins like the sign of a style, and must come back as text.
	const paragraphs = allStyles.map(
		(style): Paragraph => ({ style, runs: [{ text: '#subtitle #', marks: 0 }] }),
	);
	const stored = writeStored(paragraphs);
	expect(readStored(stored)).toEqual(paragraphs);
	expect(writeStored(readHtml(writeHtml(paragraphs)))).toBe(stored);
});

test('lists, tables and formats are the same after copying', () => {
	const lines = [
		'<p list=numbers>one',
		'<p list=bullets level=1 alignment=right>## two',
		'<p above=100 left=1000 tabs=500,2500>three',
		'<p ground=255 columns=3>\t<b>four</b>\t',
		'<p columns=3>## five\t\t',
		'<p columns=2>\t',
		'',
	];
	const stored = writeStored(readStored(lines.join('\n')));
	// Without this, the comparison below would also pass if the first reading had already lost the
	// tables.
	expect(stored).toContain('columns=3');
	expect(writeStored(readHtml(writeHtml(readStored(stored))))).toBe(stored);
});

test('what was copied pastes as it was, and stored text opens as it was', () => {
	// Text that looks like tags, entities or signs of a style, with double blanks, which survive
	// because writeHtml marks its elements as pre-wrap.
	const paragraphs: Paragraph[] = [
		{ style: 'heading1', runs: [{ text: '# no <b>tag</b> &lt; ', marks: 0 }] },
		{
			style: 'text',
			runs: [
				{ text: '# two  blanks\t', marks: 5 },
				{ text: 'é😀 ', marks: 2 },
			],
		},
		{ style: 'text', runs: [] },
		{ style: 'text', runs: [{ text: '&amp;', marks: 7 }] },
	];
	expect(writeStored(readHtml(writeHtml(paragraphs)))).toBe(writeStored(paragraphs));
	expect(writePlain(readStored(writeStored(paragraphs)))).toBe(writePlain(paragraphs));
	expect(writeStored(readStored(writeStored(paragraphs)))).toBe(writeStored(paragraphs));
});
