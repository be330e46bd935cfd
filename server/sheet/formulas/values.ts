/** What formulas count with: how the values of cells are read, written and compared, as people expect it of them. */

import FormulaParser, { type Value } from 'fast-formula-parser';
import { readNumber } from '../../../src/vector/sheets/numbers';
import { dateOf, dayOf, inHalfDays, SECONDS, timeOf, writeDay, writeLength, writeTime } from './days';
import { keptValue, localeOf, written } from './languages';

const { FormulaError } = FormulaParser;

/** A date, with the time if there is one. A text that only looks like one stays as it was written. */
export class Moment {
	/** `days` are counted as in `days.ts`. */
	constructor(
		readonly days: number,
		private readonly text: string,
	) {}

	/** As cells keep it: "2024-05-17", or "2024-05-17 17:15". */
	toString(): string {
		return this.text;
	}
}

/** What a formula makes of times. It counts as a part of a day, and people read "9:30". */
export class Time {
	constructor(
		readonly days: number,
		/** One of a day, as "5:15 PM" is. All others may be lengths. */
		readonly isClock = false,
	) {}

	toString(): string {
		return this.isClock ? inHalfDays(writeTime(this.days)) : writeLength(this.days);
	}
}

/** Of the document whose formula is being worked out. Its texts may have numbers and dates as people there write them. */
let spoken = '';

export function speak(language: string): void {
	spoken = language;
}

/** Of a number or a date as cells keep it. */
export const asSpoken = (text: string): string => written(text, spoken);

const namings = new Map<string, Intl.DateTimeFormat>();

/** Of the month where a pattern has "mmm" or more, and of the day of the week for "ddd". */
export function spokenName(days: number, pattern: string): string {
	const key = `${spoken} ${pattern.toLowerCase()}`;
	let naming = namings.get(key);
	if (!naming) {
		const part = /^m/i.test(pattern) ? 'month' : 'weekday';
		const length = pattern.length === 3 ? 'short' : /^m{5}$/i.test(pattern) ? 'narrow' : 'long';
		naming = new Intl.DateTimeFormat(localeOf(spoken), { timeZone: 'UTC', [part]: length });
		namings.set(key, naming);
	}
	return naming.format(dateOf(days));
}

export function readValue(text: string): Value {
	if (!text.trim()) return text ? text : null;
	const number = readNumber(text);
	if (Number.isFinite(number)) return number;
	const days = momentOf(text);
	if (days !== undefined) return new Moment(days, text);
	return /^(true|false)$/i.test(text) ? text.toLowerCase() === 'true' : text;
}

// --- As numbers

/** The day that a text names, with the time if there is one behind it: "2024-05-17 17:15". */
function momentOf(text: string): number | undefined {
	if (text[10] !== ' ') return dayOf(text);
	const [day, time] = [dayOf(text.slice(0, 10)), timeOf(text.slice(11))];
	return day === undefined || time === undefined ? undefined : day + time;
}

/** What comes to a date shows as one. */
export const isDate = (value: Value): boolean =>
	value instanceof Moment || (typeof value === 'string' && momentOf(inEnglish(value)) !== undefined);

/** What comes to a time shows as one, too. */
export const isTime = (value: Value): value is string | Time =>
	value instanceof Time || (typeof value === 'string' && timeOf(value) !== undefined);

export const isClock = (value: Value): boolean =>
	value instanceof Time ? value.isClock : isTime(value) && /m$/i.test(value);

/** "5/17/2024" and "1,5", where people write so. Most texts are neither. */
const inEnglish = (text: string) => (/\d/.test(text.slice(-3)) ? keptValue(text, spoken) : text);

export function dateFrom(number: number): Value {
	const seconds = Math.round(number * SECONDS);
	const date = writeDay(seconds / SECONDS);
	if (date === undefined) return number;
	const time = writeTime(seconds / SECONDS);
	return new Moment(seconds / SECONDS, time === '00:00' ? date : `${date} ${time}`);
}

/** Of a number, or of a date or a time. */
export function amountOf(value: Value): number | undefined {
	if (typeof value === 'number') return value;
	if (value instanceof Moment || value instanceof Time) return value.days;
	return typeof value === 'string' ? (momentOf(inEnglish(value)) ?? timeOf(value)) : undefined;
}

/** What a value counts as where a number is needed. */
export function numberOf(value: Value): number {
	if (typeof value === 'number') return value;
	if (value instanceof FormulaError) throw value;
	if (value instanceof Moment || value instanceof Time) return value.days;
	if (typeof value !== 'string') return Number(value);
	const number = amountOf(value) ?? readNumber(inEnglish(value));
	if (!Number.isFinite(number)) throw FormulaError.VALUE;
	return number;
}

/** Of a condition. */
export function truthOf(value: Value): boolean {
	return typeof value === 'string' && /^(true|false)$/i.test(value)
		? value.toLowerCase() === 'true'
		: numberOf(value) !== 0;
}

/** Of a number, less than this part is noise. */
const NOISE = 2 ** -50;

/** 0.3-0.2-0.1 comes to nothing. */
export function withoutNoise(result: number, of: number): number {
	return Math.abs(result) <= Math.abs(of) * NOISE ? 0 : result;
}

// --- As texts

/** The last digits of a fraction are only noise. */
export function writeResult(number: number): string {
	const isSmall = Math.abs(number) < 1e-4;
	return String(Number(isSmall ? number.toPrecision(12) : Number(number.toPrecision(15)).toFixed(10)));
}

/** As a part of a text. */
export function textOf(value: Value): string {
	if (typeof value === 'string') return value;
	if (typeof value === 'number') return asSpoken(writeResult(value));
	if (value instanceof Moment) return asSpoken(String(value));
	if (value instanceof FormulaError) throw value;
	return String(value ?? '').toUpperCase();
}

// --- Compared

const comparable = (value: Value) =>
	typeof value === 'string' ? (amountOf(value) ?? value.toLowerCase()) : (amountOf(value) ?? value);

/** An empty cell is like nothing of the other's kind. */
const emptyLike = (other: Value) => (typeof other === 'string' ? '' : typeof other === 'boolean' ? false : 0);

const kinds = ['number', 'string', 'boolean'];

/** Below 0 when the first comes first, and 0 when they are the same: for people, "Tea" and "tea" are. */
export function compareValues(a: Value, b: Value): number {
	let [first, second] = [comparable(a), comparable(b)];
	first ??= emptyLike(second);
	second ??= emptyLike(first);
	if (typeof first === 'number' && typeof second === 'number') return withoutNoise(first - second, first);
	if (typeof first !== typeof second) return kinds.indexOf(typeof first) - kinds.indexOf(typeof second);
	return first < second ? -1 : Number(first > second);
}

const signs: Record<string, (order: number) => boolean> = {
	'=': (order) => order === 0,
	'<>': (order) => order !== 0,
	'<': (order) => order < 0,
	'>': (order) => order > 0,
	'<=': (order) => order <= 0,
	'>=': (order) => order >= 0,
};

/** Nothing for signs that don't compare. */
export function compareBy(sign: string, a: Value, b: Value): boolean | undefined {
	return signs[sign]?.(compareValues(a, b));
}

/** What a value is compared as. Nothing for empty cells and errors. */
export function kindOf(value: Value): 'number' | 'string' | 'boolean' | undefined {
	if (value === null || value instanceof FormulaError) return undefined;
	return typeof comparable(value) as 'number' | 'string' | 'boolean';
}

/** In letters: longer ones would keep the server busy. */
export const LONGEST_PATTERN = 255;

/** Which values are the same as one that is looked for. That may have "*" and "?" in it. */
export function sameAs(wanted: Value): (value: Value) => boolean {
	const sought = comparable(wanted);
	// There may be very many of them.
	if (typeof sought === 'number') {
		return (value) => {
			const amount = amountOf(value);
			return amount !== undefined && (amount === sought || withoutNoise(amount - sought, sought) === 0);
		};
	}
	if (typeof sought !== 'string') return (value) => value === sought;
	if (sought.length <= LONGEST_PATTERN && /[*?]/.test(sought))
		return (value) => typeof value === 'string' && fits(value.toLowerCase(), sought);
	return (value) =>
		typeof value === 'string' && value.length === sought.length && value.toLowerCase() === sought;
}

/** Of a condition such as 5, ">5", "<>Bread" or "B*": which values meet it. */
export function meets(condition: Value): (value: Value) => boolean {
	const isText = typeof condition === 'string';
	const [, sign = '=', text = ''] = isText ? /^(<>|<=|>=|<|>|=)?(.*)$/s.exec(condition)! : [];
	const wanted = isText ? readValue(inEnglish(text)) : (condition ?? 0);
	const isWanted = wanted === null ? (value: Value) => value === null || value === '' : sameAs(wanted);
	if (sign === '=') return isWanted;
	if (sign === '<>') return (value) => !isWanted(value);
	const kind = kindOf(wanted);
	const amount = kind === 'number' ? amountOf(wanted)! : undefined;
	const isSo = signs[sign];
	// There may be very many of them.
	if (amount === undefined) return (value) => kindOf(value) === kind && isSo(compareValues(value, wanted));
	return (value) => {
		const other = amountOf(value);
		return other !== undefined && isSo(withoutNoise(other - amount, amount));
	};
}

/** "*" stands for any letters, "?" for one. Behind "~" they are themselves. */
export const partsOf = (pattern: string): string[] => pattern.match(/~[*?~]|./gs) ?? [];

function fits(text: string, pattern: string): boolean {
	const parts = partsOf(pattern);
	let [at, next, star, from] = [0, 0, -1, 0];
	while (at < text.length) {
		if (parts[next] === '*') [star, from] = [next++, at];
		else if (parts[next] === '?' || parts[next]?.at(-1) === text[at]) [at, next] = [at + 1, next + 1];
		else if (star >= 0) [at, next] = [++from, star + 1];
		else return false;
	}
	return parts.slice(next).every((part) => part === '*');
}
