/**
 * What the conditions of a sheet come to in each cell. The values that are compared with each other are read once, and
 * then those that change: no cell that is drawn looks through all of them.
 */

import { readNumber } from '../../../src/vector/sheets/numbers';
import type { Address } from '../addresses';
import { dayOf } from '../days';
import type { Sheet } from '../Sheet';
import { COLUMNS } from '../WrittenCells';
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
}

export interface ConditionalLook {
	/** Behind the text. */
	fill?: number;
	/** From one part of the cell's width to another. */
	bar?: { from: number; to: number; colour: number; isFading: boolean };
	/** Its place in the set: 0 for the greatest values. */
	sign?: { set: number; place: number };
}

export class Conditions {
	private compared = new Map<number, Compared>();
	/** The formats that these are from. */
	private formats: unknown;
	private isStale = true;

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
			const part = high > low ? (value - low) / (high - low) : 1;
			if (condition.kind === 'scale') look.fill = between(condition.colours, part);
			else if (condition.kind === 'signs') {
				const { set } = condition;
				const count = setsOfSigns[set].shapes.length;
				look.sign = { set, place: count - 1 - Math.min(count - 1, Math.floor(part * count)) };
			} else {
				// They begin at zero, wherever that is among the values.
				const [least, most] = [Math.min(0, low), Math.max(0, high)];
				const [zero, end] = [0, value].map((each) => (each - least) / (most - least || 1));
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
	noteCells(cells: readonly Address[], isSeen: boolean): Address[] {
		const { formats } = this.sheet;
		if (!formats.hasConditions) return [];
		const before = [...this.compared.values()].filter(({ condition }) => isCompared(condition));
		const known = before.map((compared) => [compared, compared.ends] as const);
		if (!isSeen) {
			this.isStale = true;
			return before.flatMap(({ first, last }) => [first, last]);
		}
		if (this.isStale || this.formats !== formats.blocks) {
			this.isStale = true;
			this.settle();
		} else {
			for (const at of cells) {
				for (const { id } of formats.at(at).conditions ?? []) {
					const compared = this.compared.get(id);
					if (!compared || !isCompared(compared.condition)) continue;
					put(compared.values, at, readValue(this.sheet.settledAt(at)));
					compared.ends = undefined;
				}
			}
		}
		return known.flatMap(([{ condition, first, last }, ends]) => {
			const now = this.compared.get(condition.id);
			// Nobody has needed them yet.
			if (!now || !ends || isSameEnds(ends, endsOf(now))) return [];
			return [first, last, now.first, now.last];
		});
	}

	private settle(): void {
		const { formats, end } = this.sheet;
		if (!formats.hasConditions) return;
		const { blocks } = formats;
		if (!this.isStale && blocks === this.formats) return;
		this.isStale = false;
		this.formats = blocks;
		this.compared = new Map();
		for (const { value: format, blocks: ranges } of blocks) {
			const compared = (format.conditions ?? []).map((condition) => this.comparedFor(condition, ranges[0]));
			if (!compared.length) continue;
			for (const { first, last } of ranges) {
				for (const each of compared) {
					each.first = corner(Math.min, each.first, first);
					each.last = corner(Math.max, each.last, last);
				}
			}
			const reading = compared.filter(({ condition }) => isCompared(condition));
			if (!reading.length) continue;
			for (const { first, last } of ranges) {
				for (let { row } = first; row <= Math.min(last.row, end.row); row++) {
					for (let { column } = first; column <= Math.min(last.column, end.column); column++) {
						const at = { column, row };
						const value = readValue(this.sheet.settledAt(at));
						if (value !== undefined) for (const { values } of reading) put(values, at, value);
					}
				}
			}
		}
	}

	private comparedFor(condition: Condition, { first, last }: Pick<Compared, 'first' | 'last'>): Compared {
		let compared = this.compared.get(condition.id);
		if (!compared) {
			compared = { condition, first, last, values: new Map() };
			this.compared.set(condition.id, compared);
		}
		return compared;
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
