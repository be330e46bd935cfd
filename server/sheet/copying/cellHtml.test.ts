/*
 * Sends cells through an HTML table and back, and reads tables from other markup as well. What
 * readTable gives, as tab-separated text and merged ranges, is compared with the cells that went
 * in or that the markup shows.
 */
import { expect, test } from 'vitest';
import { writeHtml } from '../../text/copying/html';
import { readStored } from '../../text/files/stored';
import { TextDocument } from '../../text/TextDocument';
import { readTable, withoutNotes, writeTable } from './cellHtml';

// Quotes count as wrapping only when the cell has a tab or a line break in it, so "e" and 5" keep
// theirs as letters.
test.each(['one', 'a\t\t<b>\n\n\t&amp; c', 'a\t"b ""c""\nd"\n5"\t"e"', ''])(
	'cells come back from a table as they were: %j',
	(text) => {
		expect(readTable(writeTable(text))).toEqual({ text, merged: [] });
	},
);

// The places that Sales covers stay empty in the text, yet get no td of their own.
test('merged cells span the places of several', () => {
	const merged = [{ first: { column: 0, row: 0 }, last: { column: 1, row: 1 } }];
	const html = writeTable('Sales\t\ta\n\t\tb\n1\t2\t3', merged);
	expect(html).toContain('<tr><td colspan="2" rowspan="2">Sales</td><td>a</td></tr><tr><td>b</td></tr>');
	expect(readTable(html)).toEqual({ text: 'Sales\t\ta\n\t\tb\n1\t2\t3', merged });
});

test.each([
	['<style>td {}</style><table>\n<tr>\n<th>A <b>B</b>\n C</th>\n<td></td></tr></table>', 'A B C\t'],
	['<p>no table</p>', undefined],
	[
		'<title>no</title><h1>Sales</h1>\n<table><tr><td><p>1</p><p>2</p></td><td>3</td></tr></table><p>So <i>much</i>.</p>end',
		'Sales\n12\t3\nSo much.\nend',
	],
])('%s', (html, text) => {
	expect(readTable(html)?.text).toBe(text);
});

// The 9 rows that b asks for end with the table, at row 1, so d starts a row of its own. The 3
// columns of c stop before column 1, which b still covers, so c isn't merged at all.
test('merged cells end with their table, and before others', () => {
	const table = '<table><tr><td>a</td><td rowspan="9">b</td></tr><tr><td colspan="3">c</td></tr></table>';
	expect(readTable(`${table}<p>d</p>`)).toEqual({
		text: 'a\tb\nc\nd',
		merged: [{ first: { column: 1, row: 0 }, last: { column: 1, row: 1 } }],
	});
});

test('a table from a text comes without its notes', () => {
	const stored = '<p columns=2>Tea\t4.50<sup>1</sup>\n<p columns=2>Milk\t2\n<sup>1</sup> with tax';
	const { text } = new TextDocument('test', readStored(stored), () => 1);
	expect(readTable(withoutNotes(writeHtml(text.paragraphs)))?.text).toBe('Tea\t4.50\nMilk\t2');
});
