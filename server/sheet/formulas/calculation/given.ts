/** What functions are given, and how they take the numbers and values that they need out of it. */

import FormulaParser, { type CellReference, type RangeReference, type Value } from 'fast-formula-parser';
import { amountOf, numberOf, Time } from '../values';

const { FormulaError } = FormulaParser;

/** Of cells there are rows of values. */
export type Given = Value | Value[][];

export const isError = (value: Value): boolean => value instanceof FormulaError;

/** Cells by their places. */
export interface Cells {
	ref: CellReference | RangeReference;
}

export const isCells = (given: unknown): given is Cells =>
	typeof given === 'object' && given !== null && 'ref' in given;

/** A single cell is a range of one. */
export function rangeOf(given: unknown): RangeReference {
	if (!isCells(given)) throw given instanceof FormulaError ? given : FormulaError.VALUE;
	const { ref } = given;
	return 'from' in ref ? ref : { sheet: ref.sheet, from: ref, to: ref };
}

/** Works on single values. Where cells are given instead, on each of them. */
export type OfValues = Record<string, (...values: Value[]) => Value>;

/** Works on all the values of some cells. What a formula has in their place is taken as it stands. */
export type OfLists = Record<string, (...lists: Given[]) => Given>;

/** Works on cells by their places, or gives such. */
export type OfCells = Record<string, (read: Reader, ...given: (Given | Cells)[]) => Given | Cells>;

/** What is in some cells, as far as the sheet has any content. */
export type Reader = (given: Given | Cells | undefined) => Given;

/** Of a column and a row there may be more than the server can hold, and of long texts. */
const MOST_RESULTS = 2_000_000;
const MOST_LETTERS = 30_000_000;

const heightOf = (given: Given) => (Array.isArray(given) ? given.length : 1);
const widthOf = (given: Given) => (Array.isArray(given) ? (given[0]?.length ?? 1) : 1);

/** A single row or column goes with each of the other's. */
function valueAt(given: Given, row: number, column: number): Value {
	if (!Array.isArray(given)) return given;
	const cells = given.length === 1 ? given[0] : given[row];
	return (cells?.length === 1 ? cells[0] : cells?.[column]) ?? null;
}

/** What becomes of single values. Where some are blocks of cells, of each of these. */
export function forEach(work: (...values: Value[]) => Value, given: readonly Given[]): Given {
	if (!given.some(Array.isArray)) return work(...(given as Value[]));
	const [height, width] = [heightOf, widthOf].map((sizeOf) => Math.max(...given.map(sizeOf)));
	if (height * width > MOST_RESULTS) return FormulaError.VALUE;
	const results: Value[][] = [];
	// There may be very many of them.
	const values = new Array<Value>(given.length);
	let letters = 0;
	for (let row = 0; row < height; row++) {
		const inRow = new Array<Value>(width);
		for (let column = 0; column < width; column++) {
			for (let i = 0; i < given.length; i++) values[i] = valueAt(given[i], row, column);
			const result = work(...values);
			inRow[column] = result;
			if (typeof result === 'string') letters += result.length;
		}
		if (letters > MOST_LETTERS) return FormulaError.VALUE;
		results.push(inRow);
	}
	return results;
}

/** The first, where there are several. */
export function oneOf(given: Given | undefined): Value {
	const value = Array.isArray(given) ? (given[0]?.[0] ?? null) : (given ?? null);
	if (value instanceof FormulaError) throw value;
	return value;
}

export const rowsOf = (given: Given): Value[][] => (Array.isArray(given) ? given : [[given]]);

export function valuesOf(lists: readonly Given[]): Value[] {
	return lists.flatMap((list) => (Array.isArray(list) ? list.flat() : [list]));
}

/** Texts and conditions in cells don't count, but an error does. */
export function numbersOf(lists: readonly Given[]): number[] {
	const numbers: number[] = [];
	for (const list of lists) {
		if (!Array.isArray(list)) {
			numbers.push(numberOf(list));
			continue;
		}
		for (const row of list) {
			for (const value of row) {
				const amount = amountOf(value);
				if (amount !== undefined) numbers.push(amount);
				else if (value instanceof FormulaError) throw value;
			}
		}
	}
	return numbers;
}

/** What fails gives an error like others, which further functions may pass over. */
export function safely<Given extends unknown[], Result>(work: (...given: Given) => Result) {
	return (...given: Given): Result | Value => {
		try {
			const result = work(...given);
			const number = result instanceof Time ? result.days : result;
			return typeof number === 'number' && !Number.isFinite(number) ? FormulaError.NUM : result;
		} catch (error) {
			if (error instanceof FormulaError) return error;
			throw error;
		}
	};
}

/** Of a function that is only given numbers. */
export const ofNumbers =
	(work: (...numbers: number[]) => number) =>
	(...values: Value[]): number =>
		work(...values.map(numberOf));
