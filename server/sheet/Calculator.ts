/**
 * Works out what the formulas of a document come to. A result is kept until a cell changes that it was made of, on
 * whichever sheet.
 */

import FormulaParser, { type CellReference, type RangeReference, type Value } from 'fast-formula-parser';
import { readNumber } from '../../src/vector/sheets/numbers';
import { type Address, type CellRange, cellsIn, isWithin } from './addresses';
import { dayOf, writeDay } from './days';
import { isFormula, referencesIn } from './formulas';
import { functions, inEnglish, LONGEST_TEXT } from './functions';
import type { Sheet } from './Sheet';
import { runWithin } from './timeLimit';

const { FormulaError, FormulaHelpers } = FormulaParser;

// The package's own takes minutes for a long column.
FormulaHelpers.flattenDeep = (values) => values.flat(Number.POSITIVE_INFINITY);

/** What the parser writes otherwise: separators and the names of functions. Texts and lists of values stay. */
const FOREIGN = /"[^"]*"?|\{[^}]*\}|;|\p{L}[\p{L}\p{N}_.]*(?=\()/gu;

/** Of a formula, in letters: the parser takes minutes for a long word. */
const LONGEST = 8192;
/** In milliseconds, for one formula. Those that take for ever are rarely alone: each leaves less time to the next. */
const MOST_TIME = 1000;
const LEAST_TIME = 100;
/** To watch the time costs ten times as much as most formulas do. These never take long, nor do our own functions. */
const quick = new Set(
	(
		'IF IFERROR AND OR NOT ABS INT MOD ROUND ROUNDUP ROUNDDOWN TRUNC SIGN SQRT POWER COUNT ' +
		'LEFT RIGHT MID LEN UPPER LOWER TRIM EXACT CONCATENATE ' +
		'DATE YEAR MONTH DAY TODAY NOW ISBLANK ISERROR ISNUMBER ISTEXT'
	).split(' '),
);
/** Only long formulas take long to read, in letters. */
const SHORT = 200;

/** Rows. */
const LONG = 1000;

interface Cell {
	sheet: Sheet;
	at: Address;
}

interface Result extends Cell {
	value: Value;
	/** Cells that it was made of. */
	reads: { sheet: Sheet; range: CellRange }[];
	/** It would have been made of itself. */
	isCircular: boolean;
}

/** What gives a day. */
const DAYS = /\b(?:TODAY|DATE)\(/gi;
const ONLY_DAY = /^=\s*(?:TODAY|DATE)\([^()]*\)$/i;

export class Calculator {
	/** In which results show. Unknown until somebody has opened the document. */
	language?: string;
	/** In the order in which they were worked out: what a result was made of stands before it. */
	private readonly results = new Map<string, Result>();
	/** Of the formula that is being worked out: what it has read, and which formulas have to be worked out first. */
	private reads: Result['reads'] = [];
	private missing: Cell[] = [];
	/** Sums are often made of the same columns. Until any cell changes. */
	private readonly longRanges = new Map<string, { values: Value[][]; dates: number }>();
	private dates = 0;
	private countsDays = false;
	private timeLimit = MOST_TIME;
	private readonly parser = new FormulaParser({
		functions,
		onCell: ({ sheet, row, col }: CellReference) => {
			const at = { column: col - 1, row: row - 1 };
			return this.read(this.sheetAt(sheet), { first: at, last: at })[0][0];
		},
		onRange: ({ sheet, from, to }: RangeReference) =>
			this.read(this.sheetAt(sheet), {
				first: { column: from.col - 1, row: from.row - 1 },
				last: { column: to.col - 1, row: to.row - 1 },
			}),
	});

	constructor(private readonly getSheets: () => readonly Sheet[]) {}

	/** What a cell with a formula shows. */
	shownAt(sheet: Sheet, at: Address): string {
		const { value } = this.resultAt({ sheet, at });
		if (value instanceof FormulaError) return value.name;
		if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE';
		// The last digits of a fraction are only noise.
		return typeof value === 'number' ? String(Number(value.toPrecision(12))) : (value ?? '0');
	}

	errorAt(sheet: Sheet, at: Address): string | undefined {
		const { value } = this.resultAt({ sheet, at });
		return value instanceof FormulaError ? value.name : undefined;
	}

	/** Forgets what was made of cells that have changed, and gives the formulas that may show something else now. */
	forget(sheet: Sheet, cells: readonly Address[]): Map<Sheet, Address[]> {
		this.longRanges.clear();
		const changed = new Map([[sheet, new Map(cells.map((at) => [numberOf(at), at]))]]);
		const formulas = new Map<Sheet, Address[]>();
		const isTouched = ({ sheet, range }: Result['reads'][0]) => {
			const there = changed.get(sheet);
			if (!there) return false;
			const { first, last } = range;
			const size = (last.column - first.column + 1) * (last.row - first.row + 1);
			if (size > there.size) return [...there.values()].some((at) => isWithin(range, at));
			for (const at of cellsIn(range)) if (there.has(numberOf(at))) return true;
			return false;
		};
		for (const [key, { sheet, at, reads, isCircular }] of this.results) {
			const isOwn = changed.get(sheet)?.has(numberOf(at));
			if (!isOwn && !isCircular && !reads.some(isTouched)) continue;
			this.results.delete(key);
			if (!changed.has(sheet)) changed.set(sheet, new Map());
			changed.get(sheet)!.set(numberOf(at), at);
			if (!formulas.has(sheet)) formulas.set(sheet, []);
			formulas.get(sheet)!.push(at);
		}
		return formulas;
	}

	/** Gives the sheets that have formulas. */
	forgetAll(): Set<Sheet> {
		const sheets = new Set(Array.from(this.results.values(), ({ sheet }) => sheet));
		this.results.clear();
		this.longRanges.clear();
		return sheets;
	}

	/**
	 * The parser can't be called while it works. So a formula that needs others is left until those are there, and
	 * long chains of them need no deep calls.
	 */
	private resultAt(cell: Cell): Result {
		const known = this.results.get(keyOf(cell));
		if (known) return known;
		const waiting = [cell];
		const begun = new Set<string>();
		while (waiting.length) {
			const next = waiting.at(-1)!;
			const key = keyOf(next);
			if (this.results.has(key)) {
				waiting.pop();
				continue;
			}
			begun.add(key);
			const value = this.evaluate(next);
			const isCircular = this.missing.some((needed) => begun.has(keyOf(needed)));
			if (this.missing.length && !isCircular) {
				for (const needed of this.missing) waiting.push(needed);
				continue;
			}
			begun.delete(key);
			const result = { ...next, value: isCircular ? FormulaError.REF : value, reads: this.reads, isCircular };
			this.results.set(key, result);
		}
		return this.results.get(keyOf(cell))!;
	}

	/** Cells keep dates as texts. Where a formula fails with these, it gets their days, as "=A1+7" and "=B1-A1" do. */
	private evaluate(cell: Cell): Value {
		this.dates = 0;
		const value = this.evaluateOnce(cell);
		const isDay = typeof value === 'number' && ONLY_DAY.test(cell.sheet.textAt(cell.at));
		if (isDay) return writeDay(value) ?? value;
		const hasFailed = value instanceof FormulaError && value.name === FormulaError.VALUE.name;
		if (!hasFailed || !this.dates || this.missing.length) return value;
		this.countsDays = true;
		this.dates = 0;
		const result = this.evaluateOnce(cell);
		this.countsDays = false;
		const days = this.dates + (formulaInEnglish(cell.sheet.textAt(cell.at)).match(DAYS)?.length ?? 0);
		// Between two of them there is a number of days.
		return typeof result === 'number' && days % 2 ? (writeDay(result) ?? result) : result;
	}

	private evaluateOnce({ sheet, at }: Cell): Value {
		this.reads = [];
		this.missing = [];
		if (sheet.textAt(at).length > LONGEST) return FormulaError.VALUE;
		const place = { sheet: this.nameOf(sheet), row: at.row + 1, col: at.column + 1 };
		try {
			const formula = this.translate(sheet.textAt(at));
			const work = () => this.parser.parse(formula, place);
			const value = isSoonDone(formula) ? work() : this.finishInTime(work);
			return typeof value === 'string' && value.length > LONGEST_TEXT ? FormulaError.VALUE : value;
		} catch (error) {
			// What a function has thrown comes wrapped up.
			const { details } = error as InstanceType<typeof FormulaError>;
			if (details instanceof FormulaError) return details;
			// The parser fails over some texts itself.
			return error instanceof FormulaError ? error : FormulaError.NAME;
		}
	}

	private finishInTime(work: () => Value): Value {
		const limit = this.timeLimit;
		this.timeLimit = Math.max(LEAST_TIME, limit / 2);
		return runWithin(
			limit,
			() => {
				const value = work();
				this.timeLimit = MOST_TIME;
				return value;
			},
			FormulaError.VALUE,
		);
	}

	/** Into the language of the parser. */
	private translate(formula: string): string {
		let text = '';
		let end = 1;
		const add = (until: number) => {
			text += formulaInEnglish(formula.slice(end, until));
		};
		for (const { sheet, from, to } of referencesIn(formula)) {
			if (sheet === undefined) continue;
			add(from);
			const named = this.getSheets().find(({ name }) => name.toLowerCase() === sheet.toLowerCase());
			const cells = /[^.!]*$/.exec(formula.slice(from, to))![0];
			text += named ? `${this.nameOf(named)}!${cells}` : '#REF!';
			end = to;
		}
		add(formula.length);
		return text;
	}

	/** Whatever people call it. */
	private nameOf(sheet: Sheet): string {
		return `Sheet${this.getSheets().indexOf(sheet)}`;
	}

	private sheetAt(name: string): Sheet {
		return this.getSheets()[Number(name.replace('Sheet', ''))];
	}

	private read(sheet: Sheet, range: CellRange): Value[][] {
		this.reads.push({ sheet, range });
		const { first, last } = range;
		const end = {
			column: Math.max(first.column, Math.min(last.column, sheet.end.column)),
			row: Math.max(first.row, Math.min(last.row, sheet.end.row)),
		};
		const isLong = end.row - first.row >= LONG && !this.countsDays;
		const key = `${keyOf({ sheet, at: first })} ${numberOf(end)}`;
		const known = isLong ? this.longRanges.get(key) : undefined;
		if (known) {
			this.dates += known.dates;
			return known.values;
		}
		const [missing, dates] = [this.missing.length, this.dates];
		const values = Array.from({ length: end.row - first.row + 1 }, (_, row) =>
			Array.from({ length: end.column - first.column + 1 }, (_, column) =>
				this.valueAt({ sheet, at: { column: first.column + column, row: first.row + row } }),
			),
		);
		if (isLong && this.missing.length === missing)
			this.longRanges.set(key, { values, dates: this.dates - dates });
		return values;
	}

	private valueAt(cell: Cell): Value {
		const text = cell.sheet.textAt(cell.at);
		if (!isFormula(text)) return this.withDays(readValue(text));
		const known = this.results.get(keyOf(cell));
		if (!known) this.missing.push(cell);
		return this.withDays(known?.value ?? null);
	}

	private withDays(value: Value): Value {
		const day = typeof value === 'string' ? dayOf(value) : undefined;
		if (day === undefined) return value;
		this.dates++;
		return this.countsDays ? day : value;
	}
}

/** With the separators and the names of functions there. */
export function formulaInEnglish(formula: string): string {
	return formula.replace(FOREIGN, (part) => {
		if (part === ';') return ',';
		return /^["{]/.test(part) ? part : inEnglish(part);
	});
}

function isSoonDone(formula: string): boolean {
	if (formula.length > SHORT) return false;
	const names = Array.from(formula.matchAll(/[\w.]+(?=\()/g), ([name]) => name.toUpperCase());
	return names.every((name) => quick.has(name) || Object.hasOwn(functions, name));
}

function readValue(text: string): Value {
	if (!text.trim()) return text ? text : null;
	const number = readNumber(text);
	if (Number.isFinite(number)) return number;
	return /^(true|false)$/i.test(text) ? text.toLowerCase() === 'true' : text;
}

function keyOf({ sheet, at }: Cell): string {
	return `${sheet.hash} ${numberOf(at)}`;
}

/** No sheet has so many columns. */
function numberOf({ column, row }: Address): number {
	return row * 0x4000 + column;
}
