/** Cells on their way over the clipboard: a table, which other programs know too. */

import { Parser } from 'htmlparser2';
import { readRows, writeRows } from './cellRows';

/** Between lines of a cell; other white space counts for little there. */
const BREAK = '\0';

export function writeTable(text: string): string {
	const rows = readRows(text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')).map((row) => {
		const cells = row.map((cell) => `<td>${cell.replaceAll('\n', '<br>')}</td>`);
		return `<tr>${cells.join('')}</tr>`;
	});
	return `<table>${rows.join('')}</table>`;
}

/** Nothing where the HTML has no table. */
export function readTable(html: string): string | undefined {
	const rows: string[][] = [];
	let isInCell = false;
	const add = (text: string) => {
		const cells = rows.at(-1);
		if (isInCell && cells?.length) cells[cells.length - 1] += text;
	};
	const parser = new Parser({
		onopentag(name) {
			if (name === 'tr') rows.push([]);
			if (name === 'br') add(BREAK);
			if (name !== 'td' && name !== 'th') return;
			rows.at(-1)?.push('');
			isInCell = true;
		},
		onclosetag(name) {
			if (name === 'td' || name === 'th') isInCell = false;
		},
		ontext: add,
	});
	parser.end(html);
	const plain = (line: string) => line.replace(/\s+/g, ' ').trim();
	const texts = rows.map((cells) => cells.map((text) => text.split(BREAK).map(plain).join('\n')));
	return texts.length ? writeRows(texts) : undefined;
}
