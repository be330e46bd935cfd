/** The one formula that this server knows: "=SUM(B2:B13,D4)", in the languages that the client has functions in. */

import { type Address, type CellRange, cellsIn, nameOfRange, rangeBetween, readName } from './addresses';

const FAILED = '#NAME?';

export function isFormula(text: string): boolean {
	return text.length > 1 && text.startsWith('=');
}

/** Of the cells that a formula names, in turn. */
const colours = ['1f6feb', 'c0392b', '8e44ad', '1e8449', 'ca6f1e', '148f77', 'b03a7a'];

/** Cells that a formula names. */
export interface Reference {
	range: CellRange;
	/** The same cells have the same one wherever the formula names them. */
	colour: string;
	/** Where the name stands in the text. */
	from: number;
	to: number;
}

/** Texts in quotes are passed over, and so are the names of functions. */
const NAMES = /"[^"]*"?|(?<![\w$.])(\$?[a-z]{1,3}\$?\d+)(?::(\$?[a-z]{1,3}\$?\d+))?(?![\w(.])/gi;

export function referencesIn(formula: string): Reference[] {
	if (!isFormula(formula)) return [];
	const known: string[] = [];
	return Array.from(formula.matchAll(NAMES)).flatMap(({ 0: name, 1: first, 2: last = first, index }) => {
		const ends = [first, last].map((end) => readName(end?.replaceAll('$', '') ?? ''));
		if (!ends[0] || !ends[1]) return [];
		const range = rangeBetween(ends[0], ends[1]);
		const cells = nameOfRange(range);
		if (!known.includes(cells)) known.push(cells);
		const colour = colours[known.indexOf(cells) % colours.length];
		return { range, colour, from: index, to: index + name.length };
	});
}

/** Cells with formulas don't count among those that are summed up. */
export function calculate(sheet: { textAt(at: Address): string; end: Address }, formula: string): string {
	const names = /^=(?:SUM|SUMME|SOMME|SUMA)\(([^()]*)\)$/i.exec(formula)?.[1].split(/[,;]/) ?? [];
	const ranges = referencesIn(formula).map(({ range }) => range);
	if (!names.length || ranges.length !== names.length) return FAILED;
	let sum = 0;
	for (const { first, last } of ranges) {
		const column = Math.min(last.column, sheet.end.column);
		const row = Math.min(last.row, sheet.end.row);
		for (const at of cellsIn({ first, last: { column, row } })) sum += Number(sheet.textAt(at)) || 0;
	}
	return String(Math.round(sum * 100) / 100);
}
