/** Cells on their way as plain text: rows on lines, with tabs between the cells. What has either in it stands in quotes. */

const FIELD = /("(?:[^"]|"")*"(?=\t|\r?\n|$)|[^\t\r\n]*)(\t|\r?\n|$)/g;

export function writeRows(rows: readonly (readonly string[])[]): string {
	return rows.map((row) => row.map(writeField).join('\t')).join('\n');
}

function writeField(text: string): string {
	return /[\t\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

export function readRows(text: string): string[][] {
	if (!text.includes('"')) return text.split(/\r\n?|\n/).map((row) => row.split('\t'));
	const rows: string[][] = [[]];
	for (const [, field, end] of text.matchAll(FIELD)) {
		const inner = /^"(.*[\t\n].*)"$/s.exec(field)?.[1].replaceAll('""', '"');
		rows.at(-1)!.push(inner ?? field);
		if (!end) break;
		if (end !== '\t') rows.push([]);
	}
	return rows;
}

/** For a letter or a mail: one cell alone needs no quotes. */
export function withoutQuotes(text: string): string {
	const [[cell, ...others], ...rows] = readRows(text);
	return others.length || rows.length ? text : cell;
}
