/**
 * Reads what a formula is made of once, and works it out as often as it is asked. Formulas that differ only in the cells
 * that they name are one: a column of 100,000 of them is read once.
 */

import FormulaParser, {
	type CellReference,
	type Place,
	type RangeReference,
	type Value,
} from 'fast-formula-parser';
import lexing from 'fast-formula-parser/grammar/lexing.js';
import parsing from 'fast-formula-parser/grammar/parsing.js';
import * as names from '../../../src/protocol/functionNames';
import { type CellRange, isSame } from '../cells/addresses';
import type { Sheet } from '../Sheet';
import { ownFunctions } from './calculation/functions';
import {
	type Cells,
	forEach,
	type Given,
	isCells,
	oneOf,
	type Reader,
	rangeOf,
	rowsOf,
	safely,
} from './calculation/given';
import { inEnglish } from './functions';
import { formulaInEnglish } from './languages';
import {
	compareBy,
	dateFrom,
	isClock,
	isDate,
	isTime,
	Moment,
	numberOf,
	Time,
	textOf,
	withoutNoise,
} from './values';

const { FormulaError, FormulaHelpers, Types } = FormulaParser;

// The package's functions take empty cells for objects, and know no dates in texts.
const { accept } = FormulaHelpers;
FormulaHelpers.acceptNumber = (value) => numberOf(oneOf(value));
FormulaHelpers.accept = (given, type, ...more) => {
	const isEmpty = typeof given === 'object' && given && 'value' in given && given.value === null;
	if (!isEmpty) return accept.call(FormulaHelpers, given, type, ...more);
	const [kind] = [type].flat();
	return kind === Types.STRING ? '' : typeof kind === 'number' ? 0 : null;
};
// Its own takes minutes for a long column.
FormulaHelpers.flattenDeep = (values) => values.flat(Number.POSITIVE_INFINITY);

/** Who knows what cells hold. */
export interface CellSource {
	onCell(reference: CellReference): Value;
	onRange(reference: RangeReference): Value[][];
}

/** Cells that a formula names. Without a sheet, that has gone. */
export interface Operand {
	sheet?: Sheet;
	range: CellRange;
}

/** The package knows only texts, numbers and conditions. */
function plain<Given>(value: Given | Moment | Time): Given | string | number {
	if (value instanceof Time) return value.days;
	return value instanceof Moment ? String(value) : value;
}

/** Has the functions that we don't. */
const engine = new FormulaParser({
	onCell: (reference) => plain(source.onCell(reference)),
	onRange: (reference) => source.onRange(reference).map((row) => row.map(plain)),
});

const valuesIn: Reader = (given = null) => {
	if (!isCells(given)) return given;
	return 'from' in given.ref ? source.onRange(given.ref) : source.onCell(given.ref);
};

/** What a sign makes of two values. */
function applySign(sign: string, a: Value, b: Value): Value {
	if (a instanceof FormulaError) return a;
	if (b instanceof FormulaError) return b;
	if (sign === '&') return textOf(a) + textOf(b);
	const isSo = compareBy(sign, a, b);
	if (isSo !== undefined) return isSo;
	const [first, second] = [numberOf(a), numberOf(b)];
	if (sign === '+' || sign === '-') {
		const result = withoutNoise(sign === '+' ? first + second : first - second, first);
		if (typeof a === 'number' && typeof b === 'number') return result;
		// Between two days there is a number.
		const [isFirst, isSecond] = [isDate(a), isDate(b)];
		if (isFirst || isSecond) {
			return isFirst !== isSecond && (isFirst || sign === '+') ? dateFrom(result) : result;
		}
		// Half an hour after "5:15 PM" is "5:45 PM". What is taken off may be when something began.
		return isTime(a) || isTime(b) ? new Time(result, sign === '+' && isClock(a) !== isClock(b)) : result;
	}
	if (sign === '*') return first * second;
	if (sign === '^') return first ** second;
	return second ? first / second : FormulaError.DIV0;
}

/** Of the formula that is being worked out. */
let source: CellSource;
let operands: readonly Operand[] = [];

/** In the place of the names of cells, by their order. No sheet has rows so far down. */
const FIRST_OPERAND = 9_000_000;
export const operandName = (index: number): string => `ZZZ${FIRST_OPERAND + index}`;

function cellsNamed(index: number): Given | Cells {
	const operand = operands[index];
	const { sheet, range } = operand;
	if (!sheet) return FormulaError.REF;
	const { first, last } = range;
	if (isSame(first, last)) return { ref: { sheet, row: first.row + 1, col: first.column + 1, operand } };
	const [from, to] = [first, last].map(({ column, row }) => ({ row: row + 1, col: column + 1 }));
	return { ref: { sheet, from, to } };
}

/** Gives what a part of a formula comes to. */
type Part = () => Given | Cells;

const constant =
	(value: Given): Part =>
	() =>
		value;

/** Of each of its values, where a part has several. */
function eachOf(work: (...values: Value[]) => Value, ...parts: Part[]): Part {
	const each = safely(work);
	return () =>
		forEach(
			each,
			parts.map((part) => valuesIn(part())),
		);
}

/** All cells around some: "A1:INDEX(A:A,5)". */
const cellsAround = safely((parts: readonly (Given | Cells)[]): Given | Cells => {
	const ranges = parts.map(rangeOf);
	const ends = ranges.flatMap(({ from, to }) => [from, to]);
	const [rows, columns] = [ends.map(({ row }) => row), ends.map(({ col }) => col)];
	return {
		ref: {
			sheet: ranges[0].sheet,
			from: { row: Math.min(...rows), col: Math.min(...columns) },
			to: { row: Math.max(...rows), col: Math.max(...columns) },
		},
	};
});

/** The functions of the formula that is being read. */
let called: string[] = [];

const words: Record<string, boolean> = { TRUE: true, FALSE: false };

/** Takes the place of what works formulas out while they are read. */
const reading = {
	applyPrefix: (prefixes: string[], value: Part): Part =>
		prefixes.includes('-')
			? eachOf((each) => prefixes.reduce((all, sign) => (sign === '-' ? -all : all), numberOf(each)), value)
			: value,
	applyPostfix: (value: Part): Part => eachOf((each) => numberOf(each) / 100, value),
	applyInfix: (a: Part, sign: string, b: Part): Part =>
		eachOf((first, second) => applySign(sign, first, second), a, b),
	applyIntersect:
		(parts: Part[]): Part =>
		() =>
			engine.utils.applyIntersect(parts.map((part) => part())) as Cells,
	applyUnion:
		(parts: Part[]): Part =>
		() => [parts.flatMap((part) => rowsOf(valuesIn(part())).flat())],
	applyRange:
		(parts: Part[]): Part =>
		() =>
			cellsAround(parts.map((part) => part())),
	parseCellAddress(name: string): Part {
		const index = Number(/\d+$/.exec(name)![0]) - FIRST_OPERAND;
		return index < 0 ? constant(FormulaError.REF) : () => cellsNamed(index);
	},
	parseCol: () => constant(FormulaError.NAME),
	/** "WAHR" is TRUE in German. */
	getVariable: (name: string) => constant(words[inEnglish(name)] ?? FormulaError.NAME),
	toArray:
		(rows: Part[][]): Part =>
		() =>
			rows.map((row) => row.map((part) => part() as Value)),
	toNumber: (text: string) => constant(Number(text)),
	toString: (text: string) => constant(text.slice(1, -1).replaceAll('""', '"')),
	toBoolean: (text: string) => constant(words[text.toUpperCase()]),
	toError: (text: string) => constant(engine.utils.toError(text)),
	isFormulaError: () => false,
	callFunction(written: string, parts: (Part | null)[]): Part {
		const name = written.toUpperCase();
		called.push(name);
		const given = () => parts.map((part) => part?.() ?? null);
		const work = ownFunctions.get(name);
		return work
			? () => work(valuesIn, given())
			: () => engine.callFunction(name, given().map(plain)) as Given | Cells;
	},
};

const grammar = new parsing.Parser(reading, reading);

export interface ReadFormula {
	/** The functions that it calls, in English. */
	functions: readonly string[];
	workOut: Part;
}

/** Formulas that differ in more than their cells. */
const MOST_KNOWN = 10_000;
const known = new Map<string, ReadFormula>();

/** The package only reads 0.5 and 1E+3, and people write .5 and 1e3, too. Texts stay. */
const NUMBERS = /"[^"]*"|(?<![\p{L}\p{N}_.])(?:\d+\.?\d*e[+-]?\d+|\.\d+(?:e[+-]?\d+)?)/giu;

function writtenNumber(text: string): string {
	if (text.startsWith('"')) return text;
	return text.replace(/^\./, '0.').replace(/e(?=\d)/i, 'e+');
}

/** With `operandName` for the cells that it names. What makes no sense comes to an error. */
export function readFormula(formula: string): ReadFormula {
	let read = known.get(formula);
	if (!read) {
		called = [];
		const workOut = parse(formulaInEnglish(formula).replace(NUMBERS, writtenNumber));
		read = { functions: called, workOut };
		if (known.size >= MOST_KNOWN) known.clear();
		known.set(formula, read);
	}
	return read;
}

function parse(formula: string): Part {
	try {
		grammar.input = lexing.lex(formula).tokens;
		const whole = grammar.formulaWithBinaryOp() as Part | undefined;
		const [error] = grammar.errors;
		return whole && !error ? whole : constant(FormulaError.ERROR(error?.message ?? ''));
	} catch (error) {
		return constant(FormulaError.ERROR(String(error)));
	}
}

/** Only one at a time: `cells` mustn't work out others when it is asked for a value. */
export function workOut(
	formula: ReadFormula,
	named: readonly Operand[],
	place: Place,
	cells: CellSource,
): Value {
	source = cells;
	operands = named;
	engine.position = place;
	try {
		return safely(() => oneOf(valuesIn(formula.workOut())))();
	} catch (error) {
		// The functions of the package fail over some values themselves.
		return FormulaError.ERROR(String(error));
	}
}

/** Clients know more functions than can be worked out here: the package has only the names of some. */
export const missingFunctions: string = (() => {
	const known = new Set([...engine.supportedFunctions(), ...ownFunctions.keys()]);
	// That would need the network.
	known.delete('WEBSERVICE');
	const all = Object.values(names).flatMap((records) => records.map(({ en }) => en));
	return all.filter((name) => !known.has(name)).join(' ');
})();
