/**
 * What the conditions of a sheet come to in each cell. The values that are compared with each other are read once, and
 * then those that change: no cell that is drawn looks through all of them.
 */

import { readNumber } from '../../../../src/vector/sheets/numbers';
import { type Address, type CellRange, cellsIn } from '../../cells/addresses';
import { COLUMNS } from '../../cells/WrittenCells';
import { dayOf } from '../../formulas/days';
import type { Sheet } from '../../Sheet';
import { type Condition, type Rule, RuleNumber } from './Condition';
import { setsOfSigns } from './signs';

/** Numbers, and other texts for those who look for the same ones. */
type Value = number | string;

/** What follows from all cells of a condition. */
interface Ends {
	/** The least and the greatest number, or the one that a rule draws its line at. */
	low: number;
	high: number;
	/** Texts that are there more than once. */
	repeated?: ReadonlySet<string>;
}

interface Compared {
	condition: Condition;
	/** The corners of all of its cells. */
	first: Address;
	last: Address;
	values: Map<number, Value>;
	ends?: Ends;
	/** Values have changed since they were found. */
	isOutdated: boolean;
}

export interface ConditionalLook {
	/** Behind the text. */
	fill?: number;
	/** From one part of the cell's width to another. */
	bar?: { from: number; to: number; colour: number; isFading: boolean };
	/** Its place in the set: 0 for the greatest values. */
	sign?: { set: number; place: number };
}

/** Milliseconds for which values are read at a time: a hundred thousand formulas take seconds. */
const SLICE = 50;
/** In which others are served. */
const PAUSE = 20;
const FEW_ROWS = 60;

export class Conditions {
	private compared = new Map<number, Compared>();
	/** The formats that these are from. */
	private formats: unknown;
	private isStale = true;
	/** Cells whose values have to be read, perhaps again. */
	private unread: Iterator<Address>[] = [];
	private timer?: NodeJS.Timeout;
	/** Told of the corners of cells that look different, when that took a while. */
	onLateChange: (cells: Address[]) => void = () => {};

	constructor(private readonly sheet: Sheet) {}

	/** Those of the sheet, each with the corners of its cells. */
	get all(): readonly Pick<Compared, 'condition' | 'first' | 'last'>[] {
		this.settle();
		return [...this.compared.values()];
	}

	/** Nothing for texts and errors. */
	lookAt(at: Address): ConditionalLook | undefined {
		const { formats } = this.sheet;
		const { conditions } = formats.hasConditions ? formats.at(at) : {};
		if (!conditions?.length) return undefined;
		const value = readValue(this.sheet.settledAt(at));
		if (value === undefined) return undefined;
		if (this.isStale) this.settle();
		const look: ConditionalLook = {};
		let ruled: number | undefined;
		for (const condition of conditions) {
			const compared = this.compared.get(condition.id);
			if (!compared) continue;
			if (condition.kind === 'rule') {
				if (holds(condition, value, () => endsOf(compared))) ruled = condition.colour;
				continue;
			}
			if (typeof value !== 'number') continue;
			const { low, high } = endsOf(compared);
			const part = high > low ? limit((value - low) / (high - low)) : 1;
			if (condition.kind === 'scale') look.fill = between(condition.colours, part);
			else if (condition.kind === 'signs') {
				const { set } = condition;
				const count = setsOfSigns[set].shapes.length;
				look.sign = { set, place: count - 1 - Math.min(count - 1, Math.floor(part * count)) };
			} else {
				// They begin at zero, wherever that is among the values.
				const [least, most] = [Math.min(0, low), Math.max(0, high)];
				const [zero, end] = [0, value].map((each) => limit((each - least) / (most - least || 1)));
				const { colour, isFading } = condition;
				look.bar = { from: Math.min(zero, end), to: Math.max(zero, end), colour, isFading };
			}
		}
		if (ruled !== undefined) look.fill = ruled;
		return look;
	}

	/** Any cell may be another one now, or have another result. */
	noteSheet(): void {
		this.isStale = true;
	}

	/**
	 * These cells have other values or formats. Gives the corners of others that look different because of that. Where
	 * nobody looks, nothing is worked out, and it gives all that could.
	 */
	noteCells(changed: readonly CellRange[], isSeen: boolean): Address[] {
		const { formats } = this.sheet;
		if (!formats.hasConditions) return [];
		if (!isSeen) {
			this.isStale = true;
			const compared = [...this.compared.values()].filter(({ condition }) => isCompared(condition));
			return compared.flatMap(({ first, last }) => [first, last]);
		}
		if (this.isStale || this.formats !== formats.blocks) this.begin();
		else this.unread.push(writtenCells(this.sheet, changed));
		const corners = this.goOn(Date.now() + SLICE);
		const rows = corners.map(({ row }) => row);
		if (Math.max(...rows) - Math.min(...rows) <= FEW_ROWS) return corners;
		// Clients ask anew for so many rows. What was written shows before that.
		this.tellLater(corners);
		return [];
	}

	/** For who needs all colours as they will be. */
	finish(): void {
		this.settle();
		const changed = this.goOn(Number.POSITIVE_INFINITY);
		if (changed.length) this.onLateChange(changed);
	}

	private settle(): void {
		const { formats } = this.sheet;
		if (!formats.hasConditions || (!this.isStale && this.formats === formats.blocks)) return;
		this.begin();
		const changed = this.goOn(Date.now() + SLICE);
		// Somebody is drawing cells at the moment.
		this.tellLater(changed);
	}

	private tellLater(changed: Address[]): void {
		if (changed.length) setTimeout(() => this.onLateChange(changed), PAUSE).unref();
	}

	/** Until all values are read, the colours are made of the ends that there were. */
	private begin(): void {
		const { blocks } = this.sheet.formats;
		const before = this.compared;
		this.isStale = false;
		this.formats = blocks;
		this.compared = new Map();
		const read: CellRange[] = [];
		for (const { value: format, blocks: ranges } of blocks) {
			const conditions = format.conditions ?? [];
			for (const condition of conditions) {
				const compared = this.comparedFor(condition, ranges[0]);
				for (const { first, last } of ranges) {
					compared.first = corner(Math.min, compared.first, first);
					compared.last = corner(Math.max, compared.last, last);
				}
			}
			if (conditions.some(isCompared)) for (const range of ranges) read.push(range);
		}
		for (const compared of this.compared.values()) {
			const known = before.get(compared.condition.id);
			if (known && JSON.stringify(known.condition) === JSON.stringify(compared.condition))
				compared.ends = known.ends;
		}
		this.unread = [writtenCells(this.sheet, read)];
	}

	/** Reads values until then, and later the rest. Gives the corners of what looks different once all are read. */
	private goOn(until: number): Address[] {
		clearTimeout(this.timer);
		for (let count = 1; this.unread.length; count++) {
			const { value: at, done } = this.unread[0].next();
			if (done) this.unread.shift();
			else this.read(at);
			if (count % 16 || Date.now() < until) continue;
			this.timer = setTimeout(() => {
				const changed = this.goOn(Date.now() + SLICE);
				if (changed.length) this.onLateChange(changed);
			}, PAUSE).unref();
			return [];
		}
		return [...this.compared.values()].flatMap((compared) => {
			if (!compared.isOutdated) return [];
			const { first, last, ends } = compared;
			compared.isOutdated = false;
			// Nobody has needed them yet.
			if (!ends) return [];
			compared.ends = findEnds(compared);
			return isSameEnds(ends, compared.ends) ? [] : [first, last];
		});
	}

	private read(at: Address): void {
		const value = readValue(this.sheet.settledAt(at));
		for (const { id } of this.sheet.formats.at(at).conditions ?? []) {
			const compared = this.compared.get(id);
			if (!compared || !isCompared(compared.condition)) continue;
			put(compared.values, at, value);
			compared.isOutdated = true;
		}
	}

	private comparedFor(condition: Condition, { first, last }: Pick<Compared, 'first' | 'last'>): Compared {
		let compared = this.compared.get(condition.id);
		if (!compared) {
			compared = { condition, first, last, values: new Map(), isOutdated: true };
			this.compared.set(condition.id, compared);
		}
		return compared;
	}
}

/** The ends may be older than the value. */
const limit = (part: number) => Math.min(1, Math.max(0, part));

/** As far as there are any. */
function* writtenCells({ end }: Sheet, ranges: readonly CellRange[]): Generator<Address> {
	for (const { first, last } of ranges) {
		const [column, row] = [Math.min(last.column, end.column), Math.min(last.row, end.row)];
		yield* cellsIn({ first, last: { column, row } });
	}
}

const corner = (pick: (...numbers: number[]) => number, a: Address, b: Address): Address => ({
	column: pick(a.column, b.column),
	row: pick(a.row, b.row),
});

function put(values: Compared['values'], { column, row }: Address, value: Value | undefined): void {
	const key = row * COLUMNS + column;
	if (value === undefined) values.delete(key);
	else values.set(key, value);
}

const ERROR = /^#(N\/A|NAME\?|(DIV\/0|NULL|NUM|REF|VALUE)!)$/;

/** Dates count by their days. */
function readValue(text: string): Value | undefined {
	if (!text.trim() || ERROR.test(text)) return undefined;
	const number = dayOf(text) ?? readNumber(text);
	return Number.isNaN(number) ? text.trim().toLowerCase() : number;
}

/** With the other cells. Most rules look at each by itself. */
function isCompared(condition: Condition): boolean {
	if (condition.kind !== 'rule') return true;
	return condition.rule >= RuleNumber.duplicate && condition.rule <= RuleNumber.belowAverage;
}

function isSameEnds(a: Ends, b: Ends): boolean {
	if (!Object.is(a.low, b.low) || !Object.is(a.high, b.high)) return false;
	if (!a.repeated || !b.repeated) return a.repeated === b.repeated;
	return a.repeated.size === b.repeated.size && [...a.repeated].every((text) => b.repeated!.has(text));
}

function endsOf(compared: Compared): Ends {
	compared.ends ??= findEnds(compared);
	return compared.ends;
}

function findEnds({ condition, values }: Compared): Ends {
	if (condition.kind === 'rule' && condition.rule === RuleNumber.duplicate) {
		const [once, repeated] = [new Set<string>(), new Set<string>()];
		for (const value of values.values()) (once.has(String(value)) ? repeated : once).add(String(value));
		return { low: 0, high: 0, repeated };
	}
	let [low, high, sum, count] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY, 0, 0];
	for (const value of values.values()) {
		if (typeof value !== 'number') continue;
		if (value < low) low = value;
		if (value > high) high = value;
		sum += value;
		count++;
	}
	if (condition.kind !== 'rule' || !count) return { low, high };
	const line = lineOf(condition, values, sum / count, count);
	return { low: line, high: line };
}

/** The value from which on a rule holds. */
function lineOf({ rule, values: [given] }: Rule, values: Compared['values'], average: number, count: number) {
	const { top, bottom, topPercent, bottomPercent } = RuleNumber;
	if (rule !== top && rule !== bottom && rule !== topPercent && rule !== bottomPercent) return average;
	const isPart = rule === topPercent || rule === bottomPercent;
	const wanted = Math.floor(isPart ? (count * Number(given)) / 100 : Number(given));
	const place = Math.min(count, Math.max(1, wanted)) - 1;
	const sorted = Float64Array.from([...values.values()].filter((value) => typeof value === 'number')).sort();
	return rule === top || rule === topPercent ? sorted[count - 1 - place] : sorted[place];
}

function holds({ rule, values }: Rule, value: Value, ends: () => Ends): boolean {
	if (rule === RuleNumber.duplicate) return ends().repeated!.has(String(value));
	const [given, other] = values.map(readValue);
	if (rule === RuleNumber.equal) return value === given;
	if (rule === RuleNumber.containing) return String(value).includes(String(given));
	if (typeof value !== 'number') return false;
	switch (rule) {
		case RuleNumber.less:
			return value < (given as number);
		case RuleNumber.greater:
			return value > (given as number);
		case RuleNumber.between:
			return (
				value >= Math.min(given as number, other as number) &&
				value <= Math.max(given as number, other as number)
			);
		case RuleNumber.top:
		case RuleNumber.topPercent:
			return value >= ends().low;
		case RuleNumber.bottom:
		case RuleNumber.bottomPercent:
			return value <= ends().low;
		case RuleNumber.aboveAverage:
			return value > ends().low;
		case RuleNumber.belowAverage:
			return value < ends().low;
	}
}

/** The colour at a part of the way through several. */
function between(colours: readonly number[], part: number): number {
	const place = part * (colours.length - 1);
	const index = Math.min(colours.length - 2, Math.floor(place));
	const [from, to] = [colours[index], colours[index + 1]];
	return [16, 8, 0].reduce((mixed, shift) => {
		const [a, b] = [(from >> shift) & 0xff, (to >> shift) & 0xff];
		return mixed | (Math.round(a + (b - a) * (place - index)) << shift);
	}, 0);
}
