/*
 * Checks that text survives the way through an HTML table, and how other markup is read.
 */
import { expect, test } from 'vitest';
import { readTable, writeTable } from './cellHtml';

test.each(['one', 'a\t\t<b>\n\n\t&amp; c', 'a\t"b ""c""\nd"\n5"\t"e"', ''])(
	'cells come back from a table as they were: %j',
	(text) => {
		expect(readTable(writeTable(text))).toBe(text);
	},
);

// An empty cell still counts, hence the tab at the end.
test.each([
	['<style>td {}</style><table>\n<tr>\n<th>A <b>B</b>\n C</th>\n<td></td></tr></table>', 'A B C\t'],
	['<p>no table</p>', undefined],
])('%s', (html, text) => {
	expect(readTable(html)).toBe(text);
});
