/** Cells on their way over the clipboard: a table, which other programs know too. */

import { readMarkup } from '../markup';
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

const blocks = /^(address|blockquote|br|caption|div|dd|dt|h[1-6]|hr|li|ol|p|pre|section|table|tr|ul)$/;
const unseen = /^(script|style|title)$/;

/** What stands around the table is a cell a paragraph. Nothing where the HTML has no table. */
export function readTable(html: string): string | undefined {
	const rows: string[][] = [];
	let hasTable = false;
	let isInCell = false;
	let isUnseen = false;
	let around = '';
	const endParagraph = () => {
		if (around.trim()) rows.push([around]);
		around = '';
	};
	const add = (text: string) => {
		const cells = rows.at(-1);
		if (isInCell && cells?.length) cells[cells.length - 1] += text;
		else if (!isUnseen) around += text;
	};
	readMarkup(html, {
		onopentag(name) {
			if (unseen.test(name)) isUnseen = true;
			if (!isInCell && blocks.test(name)) endParagraph();
			if (name === 'tr') {
				rows.push([]);
				hasTable = true;
			}
			if (isInCell && name === 'br') add(BREAK);
			if (name !== 'td' && name !== 'th') return;
			rows.at(-1)?.push('');
			isInCell = true;
		},
		onclosetag(name) {
			if (unseen.test(name)) isUnseen = false;
			if (name === 'td' || name === 'th') isInCell = false;
			else if (!isInCell && blocks.test(name)) endParagraph();
		},
		ontext: add,
	});
	endParagraph();
	const plain = (line: string) => line.replace(/\s+/g, ' ').trim();
	const texts = rows.map((cells) => cells.map((text) => text.split(BREAK).map(plain).join('\n')));
	return hasTable ? writeRows(texts) : undefined;
}
