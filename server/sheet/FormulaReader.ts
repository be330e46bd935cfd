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
import * as names from '../../src/protocol/functionNames';
import { type CellRange, isSame } from './addresses';
import { functions, functionsOfCells } from './functions';
import { formulaInEnglish } from './languages';
import type { Sheet } from './Sheet';
import { compareBy, withoutNoise, writeValue } from './values';

const { FormulaError } = FormulaParser;

/** Who knows what cells hold. */
export interface CellSource {
	onCell(reference: CellReference): Value;
	onRange(reference: RangeReference): Value[][];
	/** Whether there are dates in cells that have been read. */
	hasDates(operand: Operand): boolean;
}

/** Cells that a formula names. Without a sheet, that has gone. */
export interface Operand {
	sheet?: Sheet;
	range: CellRange;
}

const engine = new FormulaParser({
	functions,
	functionsNeedContext: functionsOfCells,
	onCell: (reference) => source.onCell(reference),
	onRange: (reference) => source.onRange(reference),
});
engine.funsNeedContextAndNoDataRetrieve.push(...Object.keys(functionsOfCells));
const { utils } = engine;

const valuesOf = (operand: unknown): Value | Value[][] =>
	operand === null ? null : utils.extractRefValue(operand).val;

/** Of a column and a row there may be more than the server can hold. */
const MOST_RESULTS = 2_000_000;

/** What a sign makes of two values. Where one is a block of cells, of each of them. */
function applyInfix(a: Value | Value[][], infix: string, b: Value | Value[][]): Value | Value[][] {
	if (Array.isArray(a) || Array.isArray(b)) {
		const [height, width] = [Math.max(heightOf(a), heightOf(b)), Math.max(widthOf(a), widthOf(b))];
		if (height * width > MOST_RESULTS) return FormulaError.VALUE;
		return Array.from({ length: height }, (_, row) =>
			Array.from(
				{ length: width },
				(_, column) => applyInfix(cellIn(a, row, column), infix, cellIn(b, row, column)) as Value,
			),
		);
	}
	if (a instanceof FormulaError) return a;
	if (b instanceof FormulaError) return b;
	if (infix === '&') return writeValue(a) + writeValue(b);
	const isSo = compareBy(infix, a, b);
	if (isSo !== undefined) return isSo;
	const result = utils.applyInfix(a ?? 0, infix, b ?? 0) as Value;
	const isSum = (infix === '+' || infix === '-') && typeof result === 'number' && typeof a === 'number';
	return isSum ? withoutNoise(result, a) : result;
}

const heightOf = (block: Value | Value[][]) => (Array.isArray(block) ? block.length : 1);
const widthOf = (block: Value | Value[][]) => (Array.isArray(block) ? (block[0]?.length ?? 1) : 1);

/** A single row or column goes with each of the other's. */
function cellIn(block: Value | Value[][], row: number, column: number): Value {
	if (!Array.isArray(block)) return block;
	const cells = block.length === 1 ? block[0] : block[row];
	return (cells?.length === 1 ? cells[0] : cells?.[column]) ?? null;
}

/** Of the formula that is being worked out. */
let source: CellSource;
let operands: readonly Operand[] = [];

/** In the place of the names of cells, by their order. No sheet has rows so far down. */
const FIRST_OPERAND = 9_000_000;
export const operandName = (index: number): string => `ZZZ${FIRST_OPERAND + index}`;

function referenceTo(index: number): unknown {
	const operand = operands[index];
	const { sheet, range } = operand;
	if (!sheet) return FormulaError.REF;
	const { first, last } = range;
	if (isSame(first, last)) return { ref: { sheet, row: first.row + 1, col: first.column + 1, operand } };
	const [from, to] = [first, last].map(({ column, row }) => ({ row: row + 1, col: column + 1 }));
	return { ref: { sheet, from, to } };
}

/** A part of a formula. */
interface Part {
	work(): unknown;
	/** Whether its number, once it is worked out, is that of a day. */
	isDay(): boolean;
}

const never = () => false;
const part = (work: Part['work'], isDay: Part['isDay'] = never): Part => ({ work, isDay });
const constant = (value: unknown) => part(() => value);
const now = (parts: readonly Part[]) => parts.map(({ work }) => work());

/** What functions give days, of whatever, and where some of their values may be one. The first of some is a condition. */
const days = new Set(['TODAY', 'DATE', 'EDATE', 'EOMONTH', 'WORKDAY']);
const daysOfDays = new Map([
	...['MAX', 'MIN', 'MEDIAN', 'AVERAGE', 'LARGE', 'SMALL', 'IFERROR'].map((name) => [name, 0] as const),
	['IF', 1],
]);

/** The functions of the formula that is being read. */
let called: string[] = [];

/** Takes the place of what works formulas out while they are read. */
const reading = {
	applyPrefix(prefixes: string[], value: Part): Part {
		const isTurned = prefixes.includes('-');
		const turn = (each: Value) =>
			prefixes.reduce((number, prefix) => utils.applyPrefix([prefix], number ?? 0) as Value, each);
		return part(
			() => {
				const known = valuesOf(value.work());
				return Array.isArray(known) ? known.map((row) => row.map(turn)) : turn(known);
			},
			isTurned ? never : value.isDay,
		);
	},
	applyPostfix: (value: Part, postfix: string) =>
		part(() => utils.applyPostfix(valuesOf(value.work()) ?? 0, postfix)),
	applyInfix: (a: Part, infix: string, b: Part) =>
		part(
			() => applyInfix(valuesOf(a.work()), infix, valuesOf(b.work())),
			// Between two days there is a number.
			() => (infix === '+' && a.isDay() !== b.isDay()) || (infix === '-' && a.isDay() && !b.isDay()),
		),
	applyIntersect: (parts: Part[]) => part(() => utils.applyIntersect(now(parts))),
	applyUnion: (parts: Part[]) => part(() => utils.applyUnion(now(parts))),
	applyRange: (parts: Part[]) => part(() => utils.applyRange(now(parts))),
	parseCellAddress(name: string): Part {
		const index = Number(/\d+$/.exec(name)![0]) - FIRST_OPERAND;
		if (index < 0) return constant(FormulaError.REF);
		return part(
			() => referenceTo(index),
			() => source.hasDates(operands[index]),
		);
	},
	parseCol: () => constant(FormulaError.NAME),
	getVariable: () => constant(FormulaError.NAME),
	toArray: (rows: Part[][]) => part(() => rows.map(now)),
	toNumber: (text: string) => constant(utils.toNumber(text)),
	toString: (text: string) => constant(utils.toString(text)),
	toBoolean: (text: string) => constant(utils.toBoolean(text)),
	toError: (text: string) => constant(utils.toError(text)),
	isFormulaError: never,
	callFunction(written: string, parts: (Part | null)[]): Part {
		const name = written.toUpperCase();
		called.push(name);
		const first = daysOfDays.get(name);
		return part(
			() =>
				engine.callFunction(
					name,
					parts.map((value) => (value ? value.work() : null)),
				),
			() => days.has(name) || (first !== undefined && parts.slice(first).some((value) => value?.isDay())),
		);
	},
};

const grammar = new parsing.Parser(reading, reading);

export interface ReadFormula {
	/** The functions that it calls, in English. */
	functions: readonly string[];
	whole: Part;
}

/** Formulas that differ in more than their cells. */
const MOST_KNOWN = 10_000;
const known = new Map<string, ReadFormula>();

/** The package only reads 0.5, and people write .5, too. Texts stay. */
const BARE_FRACTIONS = /"[^"]*"|(?<![\p{L}\p{N}_.])\.\d/gu;

/** With `operandName` for the cells that it names. What makes no sense comes to an error. */
export function readFormula(formula: string): ReadFormula {
	let read = known.get(formula);
	if (!read) {
		called = [];
		const whole = parse(
			formulaInEnglish(formula).replace(BARE_FRACTIONS, (text) => text.replace(/^\./, '0.')),
		);
		read = { functions: called, whole };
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
	{ whole }: ReadFormula,
	named: readonly Operand[],
	place: Place,
	cells: CellSource,
): { value: Value; isDay: boolean } {
	source = cells;
	operands = named;
	engine.position = place;
	try {
		const result = whole.work();
		const value = result === null ? null : engine.checkFormulaResult(result);
		return { value, isDay: typeof value === 'number' && whole.isDay() };
	} catch (error) {
		// The functions fail over some values themselves.
		return { value: error instanceof FormulaError ? error : FormulaError.ERROR(String(error)), isDay: false };
	}
}

/** Clients know more functions than can be worked out here: the package has only the names of some. */
export const missingFunctions: string = (() => {
	// They are tried with numbers, which have no length.
	const known = new Set([...engine.supportedFunctions(), 'LEN']);
	// That would need the network.
	known.delete('WEBSERVICE');
	const all = Object.values(names).flatMap((records) => records.map(({ en }) => en));
	return all.filter((name) => !known.has(name)).join(' ');
})();
