/** Functions that only count the cells beside which others meet some conditions, or those that are in sight. */

import FormulaParser, { type Value } from 'fast-formula-parser';
import { isFormula } from '../formulas';
import { meets, numberOf } from '../values';
import {
	type Cells,
	type Given,
	isCells,
	numbersOf,
	type OfCells,
	oneOf,
	type Reader,
	rangeOf,
	rowsOf,
} from './given';
import { least, lengthLike, likeThem, mean, most, sum, totals } from './numbers';

const { FormulaError } = FormulaParser;

/** Values are read as far as the sheet has any: there may be more cells. */
function sizeOf(given: Given | Cells): { height: number; width: number } {
	if (!isCells(given)) return { height: rowsOf(given).length, width: rowsOf(given)[0].length };
	const { from, to } = rangeOf(given);
	return { height: to.row - from.row + 1, width: to.col - from.col + 1 };
}

interface Tested {
	rows: Value[][];
	isMet: (value: Value) => boolean;
}

function testsOf(read: Reader, pairs: readonly (Given | Cells)[]): Tested[] {
	const size = sizeOf(pairs[0]);
	return Array.from({ length: Math.ceil(pairs.length / 2) }, (_, i) => {
		const [cells, condition] = [pairs[2 * i], pairs[2 * i + 1]];
		const { height, width } = sizeOf(cells);
		if (height !== size.height || width !== size.width) throw FormulaError.VALUE;
		return { rows: rowsOf(read(cells)), isMet: meets(oneOf(read(condition))) };
	});
}

/** What stands at the places at which all conditions are met. */
function valuesWhere(read: Reader, wanted: Given | Cells, pairs: readonly (Given | Cells)[]): Value[][] {
	const values: Value[] = [];
	const tests = testsOf(read, [wanted, null, ...pairs]).slice(1);
	for (const [i, row] of rowsOf(read(wanted)).entries()) {
		for (const [j, value] of row.entries()) {
			if (tests.every(({ rows, isMet }) => isMet(rows[i]?.[j] ?? null))) values.push(value);
		}
	}
	return [values];
}

function countWhere(read: Reader, pairs: readonly (Given | Cells)[]): number {
	const tests = testsOf(read, pairs);
	const height = Math.max(...tests.map(({ rows }) => rows.length));
	const width = Math.max(...tests.map(({ rows }) => rows[0]?.length ?? 0));
	let count = 0;
	for (let i = 0; i < height; i++) {
		for (let j = 0; j < width; j++) {
			if (tests.every(({ rows, isMet }) => isMet(rows[i]?.[j] ?? null))) count++;
		}
	}
	if (!tests.every(({ isMet }) => isMet(null))) return count;
	const size = sizeOf(pairs[0]);
	return count + size.height * size.width - height * width;
}

/** From the same first cell, as many as there are others. */
function besides(cells: Given | Cells, wanted: Given | Cells = cells): Given | Cells {
	if (!isCells(wanted)) return wanted;
	const { sheet, from } = rangeOf(wanted);
	const { height, width } = sizeOf(cells);
	return { ref: { sheet, from, to: { row: from.row + height - 1, col: from.col + width - 1 } } };
}

type Like = typeof likeThem;

const where =
	(work: (numbers: number[]) => number, like: Like = lengthLike): OfCells[string] =>
	(read, wanted, ...pairs) => {
		const values = valuesWhere(read, wanted, pairs);
		return like(work(numbersOf([values])), [values]);
	};

/** With the wanted cells behind the condition, or none where they are tested themselves. */
const whereOne =
	(work: (numbers: number[]) => number): OfCells[string] =>
	(read, cells, condition, wanted) =>
		where(work)(read, besides(cells, wanted), cells, condition);

export const ofCells: OfCells = {
	SUMIF: whereOne(sum),
	AVERAGEIF: whereOne(mean),
	COUNTIF: (read, cells, condition) => countWhere(read, [cells, condition]),
	SUMIFS: where(sum),
	AVERAGEIFS: where(mean),
	COUNTIFS: (read, ...pairs) => countWhere(read, pairs),
	MAXIFS: where(most, likeThem),
	MINIFS: where(least, likeThem),
	COUNTBLANK: (read, cells) => countWhere(read, [cells, '']),
	/** Without rows that are filtered out, and without other subtotals. From 101 on, hidden rows are left out, too. */
	SUBTOTAL(read, kind, ...lists) {
		const number = numberOf(oneOf(read(kind)));
		const total = totals[(number % 100) - 1];
		if (!total) throw FormulaError.VALUE;
		return total(...lists.map((cells) => inSight(read, cells, number > 100)));
	},
};

const SUBTOTAL = /\bSUBTOTAL\(/i;

function inSight(read: Reader, cells: Given | Cells, passesHidden: boolean): Value[][] {
	const { sheet, from } = rangeOf(cells);
	return rowsOf(read(cells)).flatMap((values, i) => {
		const row = from.row - 1 + i;
		if (sheet.rows.isFiltered(row) || (passesHidden && sheet.rows.isHidden(row))) return [];
		const isSubtotal = (j: number) => {
			const text = sheet.textAt({ column: from.col - 1 + j, row });
			return isFormula(text) && SUBTOTAL.test(text);
		};
		return [values.map((value, j) => (value !== null && isSubtotal(j) ? null : value))];
	});
}
