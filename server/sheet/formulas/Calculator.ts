/**
 * Works out what the formulas of a document come to. A result is kept until a cell changes that it was made of, on
 * whichever sheet.
 */

import FormulaParser, { type Value } from 'fast-formula-parser';
import type { Axis, Order } from '../axes/Axis';
import { type Address, type CellRange, isWithin, onlyCell } from '../cells/addresses';
import type { Sheet } from '../Sheet';
import { ChangedCells, MOST_CELLS, numberOf } from './ChangedCells';
import { ownFunctions } from './calculation/functions';
import { LONGEST_TEXT } from './calculation/texts';
import {
	type CellSource,
	type Operand,
	operandName,
	type ReadFormula,
	readFormula,
	workOut,
} from './FormulaReader';
import { isFormula, referencesIn } from './formulas';
import { runWithin } from './timeLimit';
import { readValue, speak, Time, writeResult } from './values';

const { FormulaError } = FormulaParser;

/** Of a formula, in letters: the parser takes minutes for a long word. */
const LONGEST = 8192;
/** In milliseconds, for one formula. Those that take for ever are rarely alone: each leaves less time to the next. */
const MOST_TIME = 1000;
const LEAST_TIME = 100;
/** To watch the time costs ten times as much as most formulas do. These never take long, nor do our own functions. */
const quick = new Set('ROW ROWS COLUMN COLUMNS TRUE FALSE PI EXP LN LOG LOG10 CHAR CODE CLEAN'.split(' '));
/** Only long formulas take long to read, in letters. */
const SHORT = 200;

/** Formulas that one needs, while others need it. With more there is no time to see how far the circle goes. */
const MOST_IN_CIRCLE = 1000;

/** Rows. */
const LONG = 1000;
/** That are kept. */
const MOST_LONG = 100;
/** Of their cells. With more it is as well to read them all again. */
const MOST_CHANGED = 100_000;

/** Many cells that formulas are made of: they are read once, and then those that change. */
interface LongRange {
	sheet: Sheet;
	range: CellRange;
	values: Value[][];
	changed: Address[];
}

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
	/** That it was made with. */
	functions: readonly string[];
}

/** A formula on the way to its result. */
interface Open {
	cell: Cell;
	key: number;
	place: number;
	/** The place of the first one that it needs in the end. */
	first: number;
	isLeft: boolean;
}

/** Says what the corners of a range are called now. False when some of its cells have gone, or others have come. */
type Follower = (first: Address, last: Address) => boolean;

export class Calculator {
	/** In which results show. Unknown until somebody has opened the document. */
	language?: string;
	/** In the order in which they were worked out: what a result was made of stands before it. */
	private readonly results = new Map<number, Result>();
	/** Each sheet has numbers of its own for its cells. */
	private readonly firstKeys = new Map<Sheet, number>();
	/** Of the formula that is being worked out: what it has read, and which formulas have to be worked out first. */
	private reads: Result['reads'] = [];
	private missing: Cell[] = [];
	private functions: readonly string[] = [];
	/** Sums are often made of the same columns. */
	private readonly longRanges = new Map<string, LongRange>();
	private timeLimit = MOST_TIME;
	private readonly source: CellSource = {
		onCell: ({ sheet, row, col, operand }) =>
			this.readCell(sheet, operand?.range ?? onlyCell({ column: col - 1, row: row - 1 })),
		onRange: ({ sheet, from, to }) =>
			this.read(sheet, {
				first: { column: from.col - 1, row: from.row - 1 },
				last: { column: to.col - 1, row: to.row - 1 },
			}),
	};

	constructor(private readonly getSheets: () => readonly Sheet[]) {}

	/** What a cell with a formula comes to. */
	shownAt(sheet: Sheet, at: Address): string {
		const { value } = this.resultAt({ sheet, at });
		if (value instanceof FormulaError) return value.name;
		if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE';
		if (typeof value === 'number') return writeResult(value);
		return value instanceof Time ? writeResult(value.days) : String(value ?? '0');
	}

	/** "9:30", where the result is a time. */
	timeAt(sheet: Sheet, at: Address): string | undefined {
		const { value } = this.resultAt({ sheet, at });
		return value instanceof Time ? String(value) : undefined;
	}

	/** Texts that a formula has put together stay as they are, whatever they look like. */
	isTextAt(sheet: Sheet, at: Address): boolean {
		return typeof this.resultAt({ sheet, at }).value === 'string';
	}

	errorAt(sheet: Sheet, at: Address): string | undefined {
		const { value } = this.resultAt({ sheet, at });
		return value instanceof FormulaError ? value.name : undefined;
	}

	/** Forgets what was made of cells that have changed, and gives the formulas that may show something else now. */
	forget(sheet: Sheet, ranges: readonly CellRange[]): Map<Sheet, CellRange[]> {
		const formulas = new Map<Sheet, CellRange[]>();
		if (!this.results.size && !this.longRanges.size) return formulas;
		const changed = new Map([[sheet, new ChangedCells(ranges)]]);
		const isTouched = ({ sheet, range }: Result['reads'][0]) => changed.get(sheet)?.touches(range);
		for (const [key, { sheet, at, reads, isCircular }] of this.results) {
			if (!changed.get(sheet)?.has(at) && !isCircular && !reads.some(isTouched)) continue;
			this.results.delete(key);
			if (!changed.has(sheet)) changed.set(sheet, new ChangedCells([]));
			changed.get(sheet)!.add(at);
			if (!formulas.has(sheet)) formulas.set(sheet, []);
			formulas.get(sheet)!.push(onlyCell(at));
		}
		for (const [key, { sheet, range, changed: stale }] of this.longRanges) {
			for (const at of changed.get(sheet)?.in(range) ?? []) {
				stale.push(at);
				if (stale.length <= MOST_CHANGED) continue;
				// Nobody seems to ask for it any more.
				this.longRanges.delete(key);
				break;
			}
		}
		return formulas;
	}

	/**
	 * Columns or rows are about to be put in or taken out. Gives what is called afterwards: it takes the results along with
	 * their cells, and gives the sheets that have formulas. Only what is made of other cells then is worked out again.
	 */
	stayAtCells(): () => Set<Sheet> {
		const sheets = new Set(Array.from(this.results.values(), ({ sheet }) => sheet));
		const followers = new Map<Sheet, Follower>();
		const followerOf = (sheet: Sheet) => {
			const follower = followers.get(sheet) ?? followerFor(sheet);
			followers.set(sheet, follower);
			return follower;
		};
		for (const { sheet, reads } of this.results.values()) {
			followerOf(sheet);
			for (const read of reads) followerOf(read.sheet);
		}
		return () => {
			const results = [...this.results.values()];
			this.results.clear();
			this.longRanges.clear();
			const lost = new Map<Sheet, CellRange[]>();
			for (const result of results) {
				const { sheet, at, reads } = result;
				if (!followerOf(sheet)(at, at)) continue;
				this.results.set(this.keyOf(result), result);
				// The circle may have led through what has gone.
				let isLost = result.isCircular || result.functions.some((name) => aboutPlaces.has(name));
				for (const { sheet, range } of reads) {
					if (!followerOf(sheet)(range.first, range.last)) isLost = true;
				}
				if (!isLost) continue;
				if (!lost.has(sheet)) lost.set(sheet, []);
				lost.get(sheet)!.push(onlyCell(at));
			}
			for (const [sheet, cells] of lost) this.forget(sheet, cells);
			return sheets;
		};
	}

	/** Formulas about the rows of a sheet that are in sight, by their own sheets. */
	subtotalsOf(sheet: Sheet): Map<Sheet, Address[]> {
		const found = new Map<Sheet, Address[]>();
		for (const { sheet: home, at, reads, functions } of this.results.values()) {
			if (!functions.includes('SUBTOTAL') || !reads.some((read) => read.sheet === sheet)) continue;
			found.set(home, [...(found.get(home) ?? []), at]);
		}
		return found;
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
	 * long chains of them need no deep calls. Those that need each other, in a circle, all come to an error.
	 */
	private resultAt(cell: Cell): Result {
		const known = this.results.get(this.keyOf(cell));
		if (known) return known;
		const waiting = [cell];
		/** Those that have been looked at and have no result yet, in this order. */
		const open: Open[] = [];
		const begun = new Map<number, Open>();
		while (waiting.length) {
			const next = waiting.at(-1)!;
			const key = this.keyOf(next);
			let at = begun.get(key);
			if (this.results.has(key) || at?.isLeft) {
				waiting.pop();
				continue;
			}
			const value = this.evaluate(next);
			if (!at) {
				at = { cell: next, key, place: open.length, first: open.length, isLeft: false };
				begun.set(key, at);
				open.push(at);
			}
			const others = this.missing.filter((needed) => !begun.has(this.keyOf(needed)));
			const isEndless = others.length > MOST_IN_CIRCLE && others.length < this.missing.length;
			if (others.length && !isEndless) {
				// Those that come first on their sheet are rarely made of the others.
				for (const needed of others.reverse()) waiting.push(needed);
				continue;
			}
			if (!isEndless) {
				for (const needed of this.missing) {
					at.first = Math.min(at.first, begun.get(this.keyOf(needed))!.first);
				}
			}
			at.isLeft = true;
			// It needs one that needs it: that one will tell how far the circle goes.
			if (at.first < at.place) continue;
			const circle = open.splice(at.place);
			for (const { key } of circle) begun.delete(key);
			if (!this.missing.length) this.keep(next, value);
			else for (const { cell } of circle) this.keep(cell, FormulaError.REF, true);
		}
		return this.results.get(this.keyOf(cell))!;
	}

	private keep({ sheet, at }: Cell, value: Value, isCircular = false): void {
		this.results.set(this.keyOf({ sheet, at }), {
			sheet,
			// It will move with its cell.
			at: { ...at },
			value,
			// What grows is kept with room to grow. A circle is forgotten with any change.
			reads: isCircular ? [] : this.reads.slice(),
			isCircular,
			functions: this.functions,
		});
	}

	private evaluate(cell: Cell): Value {
		this.reads = [];
		this.missing = [];
		const text = cell.sheet.textAt(cell.at);
		if (text.length > LONGEST) return FormulaError.VALUE;
		const { formula, operands } = this.take(text, cell.sheet);
		// That takes its time, and comes to an end.
		for (const { sheet, range } of operands) {
			if (!sheet || !isLong(range)) continue;
			// It is circular. Thousands of those may stand below each other, and none needs to read all others.
			if (sheet === cell.sheet && isWithin(range, cell.at)) this.missing.push(cell);
			else this.read(sheet, range);
		}
		if (this.missing.length) return null;
		this.reads = [];
		if (formula.length > SHORT)
			return this.finishInTime(() => this.workOut(readFormula(formula), operands, cell));
		const read = readFormula(formula);
		const work = () => this.workOut(read, operands, cell);
		const isSoonDone = read.functions.every((name) => quick.has(name) || ownFunctions.has(name));
		return isSoonDone ? work() : this.finishInTime(work);
	}

	private workOut(formula: ReadFormula, operands: readonly Operand[], { sheet, at }: Cell): Value {
		const place = { sheet, row: at.row + 1, col: at.column + 1 };
		this.functions = formula.functions;
		speak(this.language ?? '');
		const value = workOut(formula, operands, place, this.source);
		return typeof value === 'string' && value.length > LONGEST_TEXT ? FormulaError.VALUE : value;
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

	/** The formula as it is read, and apart from it the cells that it names. */
	private take(text: string, home: Sheet): { formula: string; operands: Operand[] } {
		let formula = '';
		let end = 1;
		const operands = referencesIn(text).map(({ sheet: name, range, from, to }, index): Operand => {
			formula += text.slice(end, from) + operandName(index);
			end = to;
			return { sheet: name === undefined ? home : this.sheetNamed(name), range };
		});
		return { formula: formula + text.slice(end), operands };
	}

	private keyOf({ sheet, at }: Cell): number {
		let first = this.firstKeys.get(sheet);
		if (first === undefined) {
			first = this.firstKeys.size * MOST_CELLS;
			this.firstKeys.set(sheet, first);
		}
		return first + numberOf(at);
	}

	private sheetNamed(name: string): Sheet | undefined {
		const known = name.toLowerCase();
		return this.getSheets().find((sheet) => sheet.name.toLowerCase() === known);
	}

	/** Most formulas read some single cells: nothing is made for these. */
	private readCell(sheet: Sheet, range: CellRange): Value {
		if (!this.reads.some((other) => other.range === range)) this.reads.push({ sheet, range });
		return this.valueAt({ sheet, at: range.first });
	}

	private read(sheet: Sheet, range: CellRange): Value[][] {
		this.reads.push({ sheet, range });
		const { first, last } = range;
		const end = {
			column: Math.max(first.column, Math.min(last.column, sheet.end.column)),
			row: Math.max(first.row, Math.min(last.row, sheet.end.row)),
		};
		const inUse = { first, last: end };
		return isLong(inUse) ? this.readLong(sheet, inUse) : this.readOnce(sheet, inUse);
	}

	private readOnce(sheet: Sheet, { first, last }: CellRange): Value[][] {
		const values: Value[][] = [];
		for (let { row } = first; row <= last.row; row++) {
			const inRow = new Array<Value>(last.column + 1 - first.column);
			for (let { column } = first; column <= last.column; column++) {
				inRow[column - first.column] = this.valueAt({ sheet, at: { column, row } });
			}
			values.push(inRow);
		}
		return values;
	}

	private readLong(sheet: Sheet, range: CellRange): Value[][] {
		const key = `${this.keyOf({ sheet, at: range.first })} ${numberOf(range.last)}`;
		let known = this.longRanges.get(key);
		if (!known) {
			const missing = this.missing.length;
			known = { sheet, range, values: this.readOnce(sheet, range), changed: [] };
			known.changed = this.missing.slice(missing).map(({ at }) => at);
			if (this.longRanges.size >= MOST_LONG) this.longRanges.delete(this.longRanges.keys().next().value!);
			this.longRanges.set(key, known);
			return known.values;
		}
		const { changed, values } = known;
		known.changed = [];
		for (const at of changed) {
			const missing = this.missing.length;
			values[at.row - range.first.row][at.column - range.first.column] = this.valueAt({ sheet, at });
			if (this.missing.length > missing) known.changed.push(at);
		}
		return values;
	}

	private valueAt(cell: Cell): Value {
		const text = cell.sheet.textAt(cell.at);
		if (!isFormula(text)) return readValue(text);
		const known = this.results.get(this.keyOf(cell));
		if (!known) this.missing.push(cell);
		return known?.value ?? null;
	}
}

/** These don't only look at what is in the cells that they are given: they change with the places of these. */
const aboutPlaces = new Set('ROW ROWS COLUMN COLUMNS INDEX AREAS ADDRESS OFFSET INDIRECT'.split(' '));

function followerFor({ columns, rows }: Sheet): Follower {
	const before = { columns: columns.order, rows: rows.order };
	return (first, last) =>
		follow('column', columns, before.columns, first, last) && follow('row', rows, before.rows, first, last);
}

/** There are hundreds of thousands of them: nothing new is made for each. */
function follow(along: keyof Address, axis: Axis, before: Order, first: Address, last: Address): boolean {
	if (before === axis.order) return true;
	const [from, to] = [first[along], last[along]];
	// What reaches to the end of the sheet loses there what is put in before.
	if (to >= axis.count - 1 || axis.isGoneSince(before, from) || axis.isGoneSince(before, to)) return false;
	first[along] = axis.indexSince(before, from);
	if (last !== first) last[along] = axis.indexSince(before, to);
	return last[along] - first[along] === to - from;
}

const isLong = ({ first, last }: CellRange) => last.row - first.row >= LONG;
