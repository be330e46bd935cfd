/**
 * The form in which spreadsheets are stored: comma-separated values. A line with "# " and a name begins a sheet. What
 * it has beside its texts stands below that as JSON, in a line for each matter such as "#{…}". A cell that looks like one
 * is quoted.
 */

import { log } from '../../log';
import type { StoredObject } from '../../objects/fields';
import { keptValue } from '../formulas/languages';

export interface StoredSheet {
	name: string;
	rows: string[][];
	more?: StoredBesides;
}

/** Nobody needs it to read the cells. Those who know a matter check what a file has of it. */
export interface StoredBesides {
	objects?: readonly StoredObject[];
	[matter: string]: unknown;
}

const HEADING = /^# (.*)$/;
const BESIDES = '#{';
/** Other programs quote a cell with a quote in it. */
const WRITTEN_HERE = '#{"';

/** Programs put semicolons between cells where numbers have a comma: "17.05.2026;Rent;-820,00". */
const isWithSemicolons = (file: string) => /^(?!#)[^,;\r\n]*;[^,\r\n]*(?:[\r\n]|$)/.test(file);
/** Such files don't say in which language they were written. Their numbers and dates are read as in this one. */
const COMMA_LANGUAGE = 'de';
const COMMA_NUMBER = /(?:^|[;"])[-+\d. ]*\d,\d{1,2}(?!\d)/m;

export function readCsv(stored: string): StoredSheet[] {
	const sheets: StoredSheet[] = [];
	// Some begin with a mark that tells how their letters are coded.
	const file = stored.replace(/^\ufeff/, '');
	const separator = isWithSemicolons(file) ? ';' : ',';
	const hasCommaNumbers = separator === ';' && COMMA_NUMBER.test(file);
	for (const line of linesOf(file, separator)) {
		const name = HEADING.exec(line)?.[1];
		if (name !== undefined || !sheets.length) sheets.push({ name: name ?? 'Sheet1', rows: [] });
		const sheet = sheets.at(-1)!;
		if (name !== undefined) continue;
		const more = line.startsWith(BESIDES) ? readBesides(line) : undefined;
		if (more) sheet.more = { ...sheet.more, ...more };
		else if (!line.startsWith(WRITTEN_HERE)) {
			const texts = readLine(line, separator);
			sheet.rows.push(hasCommaNumbers ? texts.map((text) => keptValue(text, COMMA_LANGUAGE)) : texts);
		}
	}
	return sheets.length ? sheets : [{ name: 'Sheet1', rows: [] }];
}

/** Nothing for what is damaged, or where somebody has put in a row that only begins like that. */
function readBesides(line: string): StoredBesides | undefined {
	try {
		return JSON.parse(line.slice(1));
	} catch {
		log(`Not understood in a stored sheet: ${line.slice(0, 100)}`);
		return undefined;
	}
}

/** The lines of matters in which nothing has changed since they were last written. */
const written = new WeakMap<object, string>();
/** The lines of rows that stood below each other when they were last written, by the first of them. */
const blocks = new WeakMap<readonly string[], { rows: readonly (readonly string[])[]; lines: string }>();
const MOST_IN_BLOCK = 500;

export function writeCsv(sheets: Iterable<StoredSheet>): string {
	const lines: string[] = [];
	for (const { name, rows, more } of sheets) {
		lines.push(`# ${name}`);
		for (const [matter, stored] of Object.entries(more ?? {})) {
			if (stored === undefined) continue;
			const known = typeof stored === 'object' && stored ? stored : {};
			const line = written.get(known) ?? `#${JSON.stringify({ [matter]: stored })}`;
			written.set(known, line);
			lines.push(line);
		}
		for (let row = 0; row < rows.length; ) {
			const known = blocks.get(rows[row]);
			const isThere = known?.rows.every((each, i) => each === rows[row + i]);
			const block = isThere ? known! : writeBlock(rows, row);
			lines.push(block.lines);
			row += block.rows.length;
		}
	}
	return `${lines.join('\n')}\n`;
}

/** It ends where one begins that is known: most of a long sheet is, also when rows have come or gone. */
function writeBlock(rows: readonly string[][], first: number) {
	let end = first + 1;
	while (end < rows.length && end < first + MOST_IN_BLOCK && !blocks.has(rows[end])) end++;
	const own = rows.slice(first, end);
	const block = { rows: own, lines: own.map((row) => row.map(writeCell).join(',')).join('\n') };
	blocks.set(rows[first], block);
	return block;
}

/** Cells in quotes may hold line feeds. */
function linesOf(file: string, separator: string): string[] {
	const lines = file.replace(/\r?\n$/, '').split(/\r?\n/);
	if (!file.includes('"')) return lines;
	const whole: string[] = [];
	let isOpen = false;
	for (const line of lines) {
		if (isOpen) whole[whole.length - 1] += `\n${line}`;
		else whole.push(line);
		if (!isOpen && line.startsWith(BESIDES)) continue;
		if (line.includes('"')) isOpen = endsInQuotes(line, isOpen, separator);
	}
	return whole;
}

/** Those in a cell that doesn't begin with any stand for inches. */
function endsInQuotes(line: string, isOpen: boolean, separator: string): boolean {
	let [isQuoted, isStart, beginsWithThem] = [isOpen, !isOpen, isOpen];
	for (const character of line) {
		if (isStart) beginsWithThem = character === '"';
		if (beginsWithThem && character === '"') isQuoted = !isQuoted;
		isStart = !isQuoted && character === separator;
	}
	return isQuoted;
}

function readLine(line: string, separator: string): string[] {
	return line.includes('"') ? splitFields(line, separator) : line.split(separator);
}

/** A field in quotes may hold separators, and quotes that are doubled. */
export function splitFields(line: string, separators: string): string[] {
	const fields = [''];
	let isQuoted = false;
	for (const character of line) {
		const field = fields.at(-1)!;
		if (character === '"' && (!field || field.startsWith('"'))) isQuoted = !isQuoted;
		if (!isQuoted && separators.includes(character)) fields.push('');
		else fields[fields.length - 1] += character;
	}
	return fields.map((field) => /^"(.*)"$/s.exec(field)?.[1].replaceAll('""', '"') ?? field);
}

function writeCell(text: string): string {
	return /^#|[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}
