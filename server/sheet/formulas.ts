/** The one formula that this server knows: "=SUM(B2:B13)", in the languages that the client has functions in. */

import { type Address, cellsIn, rangeBetween, readName } from './addresses';

const FAILED = '#NAME?';

export function isFormula(text: string): boolean {
	return text.length > 1 && text.startsWith('=');
}

/** Cells with formulas don't count among those that are summed up. */
export function calculate(sheet: { textAt(at: Address): string; end: Address }, formula: string): string {
	const [, from = '', to = from] = /^=(?:SUM|SUMME|SOMME|SUMA)\((\w+)(?::(\w+))?\)$/i.exec(formula) ?? [];
	const [first, last] = [readName(from), readName(to)];
	if (!first || !last) return FAILED;
	let sum = 0;
	const range = rangeBetween(first, last);
	const end = {
		column: Math.min(range.last.column, sheet.end.column),
		row: Math.min(range.last.row, sheet.end.row),
	};
	for (const at of cellsIn({ first: range.first, last: end })) sum += Number(sheet.textAt(at)) || 0;
	return String(Math.round(sum * 100) / 100);
}
