/** Cells on their way over the clipboard: a table, which other programs know too. */

import { escapeMarkup, readMarkup } from '../../markup';
import { readHtml, writeHtml } from '../../text/copying/html';
import { replaceNotes } from '../../text/notes/notePairs';
import { type CellRange, isSame, isWithin } from '../cells/addresses';
import { COLUMNS, ROWS } from '../cells/WrittenCells';
import { readRows, writeRows } from './cellRows';

/** Between lines of a cell; other white space counts for little there. */
const BREAK = '\0';

/** What a cell holds that shows it otherwise. Only sheets read that: "$2.50" may be 2.499. */
const VALUE = 'data-vexa-value';

/** Merged cells go by their places in the table. `values` are the same rows as the cells hold them. */
export function writeTable(text: string, merged: readonly CellRange[] = [], values = text): string {
	const held = readRows(values);
	const rows = readRows(text).map((texts, row) => {
		const cells = texts.map((cell, column) => {
			const range = merged.find((other) => isWithin(other, { column, row }));
			if (range && !isSame(range.first, { column, row })) return '';
			const value = held[row]?.[column] ?? cell;
			const more = value === cell ? '' : ` ${VALUE}="${escapeMarkup(value)}"`;
			const shown = cell.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('\n', '<br>');
			return `<td${range ? spansOf(range) : ''}${more}>${shown}</td>`;
		});
		return `<tr>${cells.join('')}</tr>`;
	});
	return `<table>${rows.join('')}</table>`;
}

function spansOf({ first, last }: CellRange): string {
	return ` colspan="${last.column + 1 - first.column}" rowspan="${last.row + 1 - first.row}"`;
}

/** So many empty places may merged cells of a table have, which a few letters can ask for. */
const MOST_COVERED = 100_000;
/** Each costs time wherever cells are asked for. Further ones stay apart. */
const MOST_MERGED = 1000;

const blocks = /^(address|blockquote|br|caption|div|dd|dt|h[1-6]|hr|li|ol|p|pre|section|table|tr|ul)$/;
const unseen = /^(script|style|title)$/;

/** What was copied from a text. The number of a note would make 4.502 of 4.50, and what it says would overwrite cells below. */
export function withoutNotes(html: string): string {
	if (!html.includes('isNote=')) return html;
	return writeHtml(replaceNotes(readHtml(html), () => []));
}

/** The rows as text, and merged cells by their places there. */
interface ReadTable {
	text: string;
	merged: CellRange[];
}

/** What stands around the table is a cell a paragraph. Nothing where the HTML has no table. */
export function readTable(html: string): ReadTable | undefined {
	const merged: CellRange[] = [];
	const rows: string[][] = [];
	let hasTable = false;
	let isInCell = false;
	let isUnseen = false;
	let around = '';
	const endParagraph = () => {
		if (around.trim()) rows.push([around]);
		around = '';
	};
	/** The last row in each column that a merged cell further up covers. */
	const coveredTo: number[] = [];
	let room = MOST_COVERED;
	/** Where the text goes that comes next. */
	let column = 0;
	/** Whether the text of the cell only shows what it holds. */
	let isHeld = false;
	const openCell = ({ colspan, rowspan, [VALUE]: value }: Record<string, string>) => {
		const cells = rows.at(-1);
		if (!cells) return;
		const row = rows.length - 1;
		while (coveredTo[cells.length] >= row && room-- > 0) cells.push('');
		column = cells.length;
		const [width, height] = [countIn(colspan, COLUMNS), countIn(rowspan, ROWS)];
		const last = { column, row: row + height - 1 };
		for (let i = 0; i < width && (i === 0 || (!(coveredTo[cells.length] >= row) && room-- > 0)); i++) {
			coveredTo[cells.length] = last.row;
			last.column = cells.length;
			cells.push('');
		}
		isHeld = value !== undefined;
		if (isHeld) cells[column] = value;
		const isMerged = last.column > column || last.row > row;
		if (isMerged && merged.length < MOST_MERGED) merged.push({ first: { column, row }, last });
	};
	/** No cell goes on below it, whatever it says. */
	const endTable = () => {
		coveredTo.length = 0;
		for (const { last } of merged) last.row = Math.min(last.row, rows.length - 1);
	};
	const add = (text: string) => {
		const cells = rows.at(-1);
		if (isInCell && cells?.length) cells[column] += isHeld ? '' : text;
		else if (!isUnseen) around += text;
	};
	readMarkup(html, {
		onopentag(name, attributes) {
			if (unseen.test(name)) isUnseen = true;
			if (!isInCell && blocks.test(name)) endParagraph();
			if (name === 'tr') {
				rows.push([]);
				hasTable = true;
			}
			if (isInCell && name === 'br') add(BREAK);
			if (name !== 'td' && name !== 'th') return;
			openCell(attributes);
			isInCell = true;
		},
		onclosetag(name) {
			if (unseen.test(name)) isUnseen = false;
			if (name === 'table' && !isInCell) endTable();
			if (name === 'td' || name === 'th') isInCell = false;
			else if (!isInCell && blocks.test(name)) endParagraph();
		},
		ontext: add,
	});
	endParagraph();
	const plain = (line: string) => line.replace(/\s+/g, ' ').trim();
	const texts = rows.map((cells) => cells.map((text) => text.split(BREAK).map(plain).join('\n')));
	return hasTable ? { text: writeRows(texts), merged } : undefined;
}

function countIn(span: string | undefined, most: number): number {
	const count = Number(span ?? 1);
	return Number.isInteger(count) && count > 0 && count <= most ? count : 1;
}
