/** Cells on their way over the clipboard: a table, which other programs know too. Their texts are in rows, with tabs. */

import { Parser } from 'htmlparser2';

export function writeTable(text: string): string {
	const rows = text
		.replaceAll('&', '&amp;')
		.replaceAll('<', '&lt;')
		.split('\n')
		.map((row) => `<tr><td>${row.replaceAll('\t', '</td><td>')}</td></tr>`);
	return `<table>${rows.join('')}</table>`;
}

/** Nothing where the HTML has no table. */
export function readTable(html: string): string | undefined {
	const rows: string[][] = [];
	let isInCell = false;
	const parser = new Parser({
		onopentag(name) {
			if (name === 'tr') rows.push([]);
			if (name !== 'td' && name !== 'th') return;
			rows.at(-1)?.push('');
			isInCell = true;
		},
		onclosetag(name) {
			if (name === 'td' || name === 'th') isInCell = false;
		},
		ontext(text) {
			const cells = rows.at(-1);
			if (isInCell && cells?.length) cells[cells.length - 1] += text;
		},
	});
	parser.end(html);
	const lines = rows.map((cells) => cells.map((text) => text.replace(/\s+/g, ' ').trim()).join('\t'));
	return lines.length ? lines.join('\n') : undefined;
}
