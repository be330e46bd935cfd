/**
 * Formulas as people write them: "=SUM(B2:B13,Ships.D4)". Which cells one names, and where; `Calculator` works them
 * out.
 */

import { columnName } from '../../../src/geometry/sheet/columnName';
import {
	type Address,
	type CellRange,
	isSame,
	isWithin,
	nameOf,
	nameOfRange,
	rangeBetween,
	readName,
} from '../cells/addresses';

/** The cells of a sheet, as far as they can be named. */
const LAST: Address = { column: 1023, row: 1_048_575 };

export function isFormula(text: string): boolean {
	return text.length > 1 && text.startsWith('=');
}

/** Of the cells that a formula names, in turn. */
const colours = ['1f6feb', 'c0392b', '8e44ad', '1e8449', 'ca6f1e', '148f77', 'b03a7a'];

/** Cells, and the sheet that they are on; without one, it is that of the formula. */
interface NamedCells {
	sheet?: string;
	range: CellRange;
}

export interface Reference extends NamedCells {
	colour: string;
	/** Where the name stands in the text. */
	from: number;
	to: number;
}

/** In single quotes a sheet's name may be any. */
const SHEET = String.raw`(?:\$?(?:'((?:[^']|'')+)'|([\p{L}\p{N}_]+))[.!])?`;
/** "B2", "B2:C5", "B:C" and "2:5", each part with or without "$". */
const CELLS = String.raw`(\$?[a-z]{1,3}\$?[1-9]\d{0,6})(?::(\$?[a-z]{1,3}\$?[1-9]\d{0,6}))?`;
const COLUMNS = String.raw`(\$?[a-z]{1,3}):(\$?[a-z]{1,3})`;
const ROWS = String.raw`(\$?[1-9]\d{0,6}):(\$?[1-9]\d{0,6})`;
/** Texts in double quotes are passed over, and so are the names of functions. */
const NAMES = new RegExp(
	String.raw`"[^"]*"?|(?<![\p{L}\p{N}_$.'!])${SHEET}(?:${CELLS}|${COLUMNS}|${ROWS})(?![\p{L}\p{N}_(.!'])`,
	'giu',
);

export function referencesIn(formula: string): Reference[] {
	return isFormula(formula) ? (readLikeLatest(formula) ?? readAnew(formula)) : [];
}

function readAnew(formula: string): Reference[] {
	const references: Reference[] = [];
	const corners: Corner[] = [];
	for (const match of formula.matchAll(NAMES)) {
		const [name, quoted, plain, ...ends] = match;
		const range = readRange(ends.map((end) => end?.replaceAll('$', '')));
		if (!range) continue;
		const sheet = quoted?.replaceAll("''", "'") ?? plain;
		const to = match.index + name.length;
		const [first = '', last] = ends;
		for (const [end, stop] of [
			[first, last === undefined ? to : to - last.length - 1] as const,
			[last, to] as const,
		]) {
			if (!end) continue;
			const [row] = /\d+$/.exec(end)!;
			const { column } = readName(end.replaceAll('$', ''))!;
			corners.push({ reference: references.length, column, from: stop - row.length, to: stop });
		}
		references.push({ sheet, range, colour: '', from: match.index, to });
	}
	if (corners.length && corners.length <= MOST_CORNERS) {
		const starts = [0, ...corners.map(({ to }) => to)];
		const pieces = starts.map((start, i) => formula.slice(start, corners[i]?.from));
		// Whoever asked may change what it gets.
		latest.unshift({ pieces, corners, references: references.map((reference) => moved(reference, 0)) });
		latest.length = Math.min(latest.length, MOST_FORMS);
	}
	return coloured(references);
}

/** Cells have one colour wherever the formula names them. */
function coloured(references: Reference[]): Reference[] {
	let count = 0;
	for (const [i, reference] of references.entries()) {
		const { sheet, range } = reference;
		const same = references.findIndex(
			(other) =>
				other.sheet?.toLowerCase() === sheet?.toLowerCase() &&
				isSame(other.range.first, range.first) &&
				isSame(other.range.last, range.last),
		);
		reference.colour = same < i ? references[same].colour : colours[count++ % colours.length];
	}
	return references;
}

// --- Formulas of one form, which differ only in the rows that they name, as those do that fill a column

/** A cell that is named alone, or at an end of a range. */
interface Corner {
	reference: number;
	column: number;
	/** Where the number of its row stands. */
	from: number;
	to: number;
}

interface Form {
	/** What stands around the numbers of rows. */
	pieces: readonly string[];
	corners: readonly Corner[];
	references: readonly Reference[];
}

/** Of the formulas that were read last: the next one is likely to be like one of them. */
const latest: Form[] = [];
const MOST_FORMS = 8;
const MOST_CORNERS = 20;

function readLikeLatest(formula: string): Reference[] | undefined {
	for (const form of latest) {
		const references = readLike(form, formula);
		if (references) return references;
	}
	return undefined;
}

/** Nothing when it has another form. */
function readLike({ pieces, corners, references }: Form, formula: string): Reference[] | undefined {
	if (!formula.startsWith(pieces[0])) return undefined;
	const read: Reference[] = [];
	let at = pieces[0].length;
	/** By how many letters the names stand further on. */
	let shift = 0;
	for (const [i, { reference, column, to }] of corners.entries()) {
		const start = at;
		let number = 0;
		for (let digit = digitAt(formula, at); digit >= 0 && digit <= 9; digit = digitAt(formula, ++at)) {
			number = number * 10 + digit;
		}
		const isRow = number > 0 && number <= LAST.row + 1 && digitAt(formula, start) > 0;
		if (!isRow || !formula.startsWith(pieces[i + 1], at)) return undefined;
		const cell = { column, row: number - 1 };
		while (read.length < reference) read.push(moved(references[read.length], shift));
		shift = at - to;
		if (read.length > reference) {
			const before = read[reference];
			before.range = rangeBetween(before.range.first, cell);
			before.to = references[reference].to + shift;
		} else {
			const { sheet, from, to } = references[reference];
			const before = start - corners[i].from;
			read.push({
				sheet,
				range: { first: cell, last: cell },
				colour: '',
				from: from + before,
				to: to + shift,
			});
		}
		at += pieces[i + 1].length;
	}
	if (at !== formula.length) return undefined;
	while (read.length < references.length) read.push(moved(references[read.length], shift));
	return coloured(read);
}

const digitAt = (text: string, index: number) => text.charCodeAt(index) - 48;

const moved = (reference: Reference, by: number): Reference => ({
	...reference,
	range: { first: { ...reference.range.first }, last: { ...reference.range.last } },
	from: reference.from + by,
	to: reference.to + by,
});

function readRange(ends: string[]): CellRange | undefined {
	const [first, last = first, firstColumn, lastColumn, firstRow, lastRow] = ends;
	const corners = first
		? [first, last]
		: firstColumn
			? [`${firstColumn}1`, `${lastColumn}${LAST.row + 1}`]
			: firstRow
				? [`A${firstRow}`, `${nameOf(LAST).replace(/\d+/, '')}${lastRow}`]
				: [];
	const [from, to] = corners.map(readName);
	if (!from || !to) return undefined;
	const range = rangeBetween(from, to);
	return isWithin({ first: { column: 0, row: 0 }, last: LAST }, range.last) ? range : undefined;
}

/** Nothing unless the text is a name of cells, and that alone. */
export function readReference(text: string): NamedCells | undefined {
	const [reference] = referencesIn(`=${text}`);
	return reference?.from === 1 && reference.to === text.length + 1 ? reference : undefined;
}

/** As a formula names them: whole columns and rows have short names. */
export function writeReference({ sheet, range }: NamedCells): string {
	const { first, last } = range;
	const [from, to] = [first, last].map(nameOf);
	let cells = nameOfRange(range);
	if (first.row === 0 && last.row === LAST.row) {
		cells = [from, to].map((name) => name.replace(/\d+/, '')).join(':');
	} else if (first.column === 0 && last.column === LAST.column) cells = `${first.row + 1}:${last.row + 1}`;
	return sheet === undefined ? cells : `${quoteSheet(sheet)}.${cells}`;
}

/** What stays when the formula is copied: "B2" becomes "$B$2", then "B$2", "$B2", and "B2" again. */
export function withNextAnchors(reference: string): string {
	const [, sheet = '', cells] = /^(.*[.!])?(.+)$/s.exec(reference)!;
	const [isColumnFixed, isRowFixed] = [/^\$[a-z]/i.test(cells), /^[^:]*\$\d/.test(cells)];
	const beforeColumn = isColumnFixed ? '' : '$';
	const beforeRow = isColumnFixed === isRowFixed ? '$' : '';
	return (
		sheet +
		cells
			.replace(/\$?([a-z]+)/gi, (_, letters) => beforeColumn + letters)
			.replace(/\$?(\d+)/g, (_, digits) => beforeRow + digits)
	);
}

/** As it reads in another cell, so many columns and rows away. What would lie outside the sheet is an error. */
export function movedFormula(
	formula: string,
	columns: number,
	rows: number,
	isMoved: (reference: Reference) => boolean = () => true,
): string {
	let text = formula;
	for (const reference of referencesIn(formula).filter(isMoved).reverse()) {
		const { from, to } = reference;
		const [, sheet = '', cells] = /^(.*[.!])?(.+)$/s.exec(formula.slice(from, to))!;
		let isOutside = false;
		const moved = cells
			.replace(/(\$?)([a-z]+)/gi, (name, isFixed, letters) => {
				if (isFixed) return name;
				const column = readName(`${letters}1`)!.column + columns;
				isOutside ||= column < 0;
				return columnName(Math.max(0, column));
			})
			.replace(/(\$?)(\d+)/g, (name, isFixed, digits) => {
				if (isFixed) return name;
				const row = Number(digits) + rows;
				isOutside ||= row < 1;
				return String(row);
			});
		text = text.slice(0, from) + (isOutside ? '#REF!' : sheet + moved) + text.slice(to);
	}
	return text;
}

/** As it reads so many rows away in a table, between two columns. What it names beside the table stays where it is. */
export function formulaInRow(formula: string, rows: number, first: number, last: number): string {
	return movedFormula(
		formula,
		0,
		rows,
		({ sheet, range }) => sheet === undefined && range.first.column <= last && range.last.column >= first,
	);
}

/** A formula that names cells of a sheet, which is called otherwise now. */
export function withRenamedSheet(formula: string, before: string, now: string): string {
	return withSheets(formula, (sheet) => (sheet.toLowerCase() === before.toLowerCase() ? now : undefined));
}

/** The formula with other names of sheets, where `nameFor` gives one. */
export function withSheets(
	formula: string,
	nameFor: (sheet: string, index: number) => string | undefined,
): string {
	let text = formula;
	for (const [index, { sheet, from, to }] of [...referencesIn(formula).entries()].reverse()) {
		const now = sheet === undefined ? undefined : nameFor(sheet, index);
		if (now === undefined) continue;
		const reference = formula.slice(from, to).replace(/^.*(?=[.!])/s, () => quoteSheet(now));
		text = text.slice(0, from) + reference + text.slice(to);
	}
	return text;
}

/** The same cells, on the sheet of that name, or on the formula's own. */
export function onSheet(reference: string, sheet?: string): string {
	const cells = reference.replace(/^.*[.!]/s, '');
	return sheet === undefined ? cells : `${quoteSheet(sheet)}.${cells}`;
}

function quoteSheet(name: string): string {
	return /^\p{L}[\p{L}\p{N}_]*$/u.test(name) ? name : `'${name.replaceAll("'", "''")}'`;
}

/** With the brackets closed that are still open at the end. */
export function completed(formula: string): string {
	if (!isFormula(formula)) return formula;
	let open = 0;
	for (const [sign] of formula.matchAll(/"[^"]*"?|'[^']*'?|[()]/g)) {
		if (sign === '(') open++;
		else if (sign === ')') open--;
	}
	return formula + ')'.repeat(Math.max(0, open));
}
