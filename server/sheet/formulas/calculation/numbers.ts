/** Functions that reckon with numbers. */

import FormulaParser, { type Value } from 'fast-formula-parser';
import {
	amountOf,
	dateFrom,
	isClock,
	isDate,
	isTime,
	numberOf,
	Time,
	truthOf,
	withoutNoise,
} from '../values';
import {
	type Given,
	numbersOf,
	type OfLists,
	type OfValues,
	ofNumbers,
	oneOf,
	rowsOf,
	safely,
	valuesOf,
} from './given';

/**
 * Reckons with numbers for two tables: one works on single values, the other on whole blocks of
 * cells. For blocks, `numbersOf` mostly draws out plain numbers, a helper reckons with them, and
 * `likeThem` or `lengthLike` then looks at the original lists again to tell whether the result is
 * a date or a time. What can't be reckoned is thrown as a FormulaError, which callers have to
 * catch. Rounding goes through decimal digits, so that it agrees with what people see.
 */
const { FormulaError } = FormulaParser;

/** Each step loses a little, which is added in the end: thousands of amounts come to their sum to the last cent. */
export function sum(numbers: readonly number[]): number {
	let [total, lost, size] = [0, 0, 0];
	for (const number of numbers) {
		const next = total + number;
		// The smaller of the two loses digits, so the larger is taken off first. With 1e16 and 1,
		// `next` stays 1e16, and (1e16 - 1e16) + 1 keeps the lost 1. The order of these steps
		// matters, though on paper they come to 0.
		lost += Math.abs(total) >= Math.abs(number) ? total - next + number : number - next + total;
		total = next;
		size += Math.abs(number);
	}
	return withoutNoise(total + lost, size);
}

export function mean(numbers: readonly number[]): number {
	// Without this, 0 / 0 would end up as a NUM error.
	if (!numbers.length) throw FormulaError.DIV0;
	return sum(numbers) / numbers.length;
}

/**
 * Step by step rather than with `Math.min(...numbers)`, which fails when there are too many
 * arguments. Starting from the first number keeps 0 from winning over numbers that are all above
 * or all below it. Of none it is 0.
 */
export const least = (numbers: readonly number[]): number =>
	numbers.reduce((a, b) => Math.min(a, b), numbers[0] ?? 0);
export const most = (numbers: readonly number[]): number =>
	numbers.reduce((a, b) => Math.max(a, b), numbers[0] ?? 0);

/**
 * Of no numbers it is 0, not the 1 that the reckoning starts with.
 */
const product = (numbers: readonly number[]) => (numbers.length ? numbers.reduce((a, b) => a * b, 1) : 0);

/**
 * Sorts the array that it is given, so hand it only one that nobody else needs, as `numbersOf`
 * makes.
 */
const ascending = (numbers: number[]) => numbers.sort((a, b) => a - b);

/** `missing` is 1 for a sample, and 0 where the numbers are all that there are. */
const variance = (missing: 0 | 1) => (numbers: readonly number[]) => {
	// A sample needs at least two numbers, otherwise one is enough. This also keeps the divisor
	// above 0.
	if (numbers.length <= missing) throw FormulaError.DIV0;
	const middle = mean(numbers);
	return sum(numbers.map((number) => (number - middle) ** 2)) / (numbers.length - missing);
};

const deviation = (missing: 0 | 1) => (numbers: readonly number[]) => Math.sqrt(variance(missing)(numbers));

/** The number below which such a part of them lies. */
function percentile(list: Given, part: number): number {
	const numbers = ascending(numbersOf([list]));
	if (!numbers.length || part < 0 || part > 1) throw FormulaError.NUM;
	// Places count from 0 and may lie between two numbers: for 1, 2, 3, 4 and a part of 0.5 it is
	// 1.5, which gives 2 + (3 - 2) * 0.5 = 2.5. Noise is removed first, as 100 * 0.07 comes to a
	// bit more than 7 and would reach for the next number.
	const place = asWritten((numbers.length - 1) * part);
	const [below, above] = [numbers[Math.floor(place)], numbers[Math.ceil(place)]];
	return below + (above - below) * (place % 1);
}

function atPlace(list: Given, place: Given, way: 1 | -1): number {
	const [sorted, count] = [ascending(numbersOf([list])), Math.ceil(numberOf(oneOf(place)))];
	// The largest is at the end, so a count of 1 from there is `length - 1`. A count below 1 or
	// beyond the list finds nothing and fails below.
	const found = sorted[way > 0 ? count - 1 : sorted.length - count];
	if (found === undefined) throw FormulaError.NUM;
	return found;
}

/** The commonest one; of several, the first. */
function mode(numbers: readonly number[]): number {
	const counts = new Map<number, number>();
	for (const number of numbers) counts.set(number, (counts.get(number) ?? 0) + 1);
	const highest = most([...counts.values()]);
	// Where no number comes twice, there is no commonest one.
	if (highest < 2) throw FormulaError.NA;
	return numbers.find((number) => counts.get(number) === highest)!;
}

function rank(number: Given, list: Given, order: Given = 0): number {
	const [wanted, numbers] = [numberOf(oneOf(number)), numbersOf([list])];
	if (!numbers.includes(wanted)) throw FormulaError.NA;
	// Without an order the largest number is first. Only those strictly ahead are counted, so
	// equal ones share a rank: among 9, 7, 7, 5 both 7s are second and 5 is fourth.
	const way = numberOf(oneOf(order)) ? 1 : -1;
	return numbers.filter((other) => (other - wanted) * way < 0).length + 1;
}

/** Of conditions. Empty cells and texts don't count. */
function truthsOf(lists: readonly Given[]): boolean[] {
	// What stands in the formula itself has to be a condition, or `truthOf` decides what becomes
	// of it. In cells, numbers count as conditions too, and whatever has no amount is dropped by
	// the empty list.
	const truths = lists.flatMap((list) => {
		if (!Array.isArray(list)) return truthOf(list);
		return list.flat().flatMap((value) => {
			if (value instanceof FormulaError) throw value;
			const truth = typeof value === 'boolean' ? value : amountOf(value);
			return truth === undefined ? [] : Boolean(truth);
		});
	});
	if (!truths.length) throw FormulaError.VALUE;
	return truths;
}

/** With another number of decimals. What people write as 1.005 is a bit less than that for the computer. */
function moveComma(number: number, places: number): number {
	// Fifteen digits drop the noise, and changing the exponent adds none: 1.005 moved by 2 is read
	// from "1.00500000000000e2" as 100.5, while 1.005 * 100 is a bit less and would round down.
	const [digits, exponent = 0] = number.toPrecision(15).split('e');
	return Number(`${digits}e${Number(exponent) + places}`);
}

/** Nobody would write the last digits of 2.9999999999999996. */
const asWritten = (number: number) => moveComma(number, 0);

const toDigits = (round: (number: number) => number) =>
	ofNumbers((number, digits = 0) => {
		const places = Math.trunc(digits);
		// Rounding is done without the sign, so halves go away from 0: -2.5 becomes -3, where
		// `Math.round` alone gives -2. Digits below 0 round before the comma: 1234 with -2 goes by
		// 12.34 and 12 to 1200.
		return Math.sign(number) * moveComma(round(moveComma(Math.abs(number), places)), -places);
	});

const toMultiple = (round: (number: number) => number) =>
	ofNumbers((number, multiple = 1) => {
		if (number > 0 && multiple < 0) throw FormulaError.NUM;
		// A multiple of 0 gives 0 without dividing. Both the quotient and the result are cleared
		// of noise: 0.3 / 0.1 is a bit less than 3 and would be floored to 2, and 3 * 0.1 is a bit
		// more than 0.3.
		return multiple && asWritten(round(asWritten(number / multiple)) * multiple);
	});

function divide(number: number, divisor: number): number {
	if (!divisor) throw FormulaError.DIV0;
	return asWritten(number / divisor);
}

/** What isn't a number is passed over here, even an error. */
function count(lists: readonly Given[]): number {
	const isNumber = (value: Value) => amountOf(value) !== undefined;
	const counts = lists.map((list) => {
		if (Array.isArray(list)) return list.flat().filter(isNumber).length;
		// A text in the formula itself counts if it can be read as a number. Where that fails,
		// `safely` gives an error object instead of throwing, and it counts 0.
		return Number(typeof safely(numberOf)(list) === 'number');
	});
	return sum(counts);
}

/** Of dates it is one, too: no other number among them is as large. */
export function likeThem(result: number, lists: readonly Given[]): Value {
	const dates = valuesOf(lists).flatMap((value) => (isDate(value) ? amountOf(value)! : []));
	// A result before all of the dates is taken for something else, such as the 5 that is the
	// least of 5 and some dates. The mean of days 45000 and 45003 is 45001.5, and becomes day
	// 45001.
	if (dates.some((date) => date <= result)) {
		// Between two days there is no time, unless they have some themselves.
		return dateFrom(dates.every(Number.isInteger) ? Math.floor(result) : result);
	}
	const time = lengthLike(result, lists);
	return time instanceof Time && valuesOf(lists).some(isClock) ? new Time(result, true) : time;
}

/** Of times it is one, too. Numbers below 1 among them may be parts of a day. */
export function lengthLike(result: number, lists: readonly Given[]): number | Time {
	let hasTimes = false;
	for (const list of lists) {
		for (const row of rowsOf(list)) {
			for (const value of row) {
				// Times are asked for first, so one of a day or more still counts as a time. Any
				// other number of 1 or more makes the result a plain one: a time of 0.5 and 3 give
				// 3.5, but 0.5 and 0.25 give a time.
				if (isTime(value)) hasTimes = true;
				else if (typeof value !== 'string' && Math.abs(amountOf(value) ?? 0) >= 1) return result;
			}
		}
	}
	return hasTimes ? new Time(result) : result;
}

const ofDates =
	(work: (numbers: number[]) => number) =>
	(...lists: Given[]) =>
		likeThem(work(numbersOf(lists)), lists);

/**
 * A sum of dates is no date, so only times are kept here.
 */
const ofLengths =
	(work: (numbers: number[]) => number) =>
	(...lists: Given[]) =>
		lengthLike(work(numbersOf(lists)), lists);

const ofAll =
	(work: (numbers: number[]) => number) =>
	(...lists: Given[]) =>
		work(numbersOf(lists));

/** Those that SUBTOTAL knows, by their numbers. */
export const totals: ((...lists: Given[]) => Value)[] = [
	ofDates(mean),
	(...lists) => count(lists),
	(...lists) => valuesOf(lists).filter((value) => value !== null).length,
	ofDates(most),
	ofDates(least),
	ofAll(product),
	ofAll(deviation(1)),
	ofAll(deviation(0)),
	ofLengths(sum),
	ofAll(variance(1)),
	ofAll(variance(0)),
];

/**
 * COUNTA takes its work from `totals` by place, so the order there matters for this table too.
 */
export const ofLists: OfLists = {
	SUM: ofLengths(sum),
	AVERAGE: ofDates(mean),
	PRODUCT: ofAll(product),
	SUMSQ: ofAll((numbers) => sum(numbers.map((number) => number ** 2))),
	MIN: ofDates(least),
	MAX: ofDates(most),
	MEDIAN: ofDates((numbers) => percentile([numbers], 0.5)),
	MODE: ofDates(mode),
	'MODE.SNGL': ofDates(mode),
	STDEV: ofAll(deviation(1)),
	'STDEV.S': ofAll(deviation(1)),
	STDEVP: ofAll(deviation(0)),
	'STDEV.P': ofAll(deviation(0)),
	VAR: ofAll(variance(1)),
	'VAR.S': ofAll(variance(1)),
	VARP: ofAll(variance(0)),
	'VAR.P': ofAll(variance(0)),
	COUNT: (...lists) => count(lists),
	COUNTA: totals[2],
	// Only the list decides on the kind of result. A place of 2 among the values would turn times
	// into plain numbers.
	SMALL: (list, place) => likeThem(atPlace(list, place, 1), [list]),
	LARGE: (list, place) => likeThem(atPlace(list, place, -1), [list]),
	RANK: rank,
	'RANK.EQ': rank,
	PERCENTILE: (list, part) => percentile(list, numberOf(oneOf(part))),
	'PERCENTILE.INC': (list, part) => percentile(list, numberOf(oneOf(part))),
	// Quarter 1 is a part of 0.25, and 2.9 is cut to 2. Beyond 0 to 4 the part is out of range,
	// and `percentile` fails.
	QUARTILE: (list, quarter) => percentile(list, Math.trunc(numberOf(oneOf(quarter))) / 4),
	'QUARTILE.INC': (list, quarter) => percentile(list, Math.trunc(numberOf(oneOf(quarter))) / 4),
	// All conditions are gathered before any is judged, so an error in a later cell wins over an
	// earlier false.
	AND: (...lists) => !truthsOf(lists).includes(false),
	OR: (...lists) => truthsOf(lists).includes(true),
	XOR: (...lists) => truthsOf(lists).filter(Boolean).length % 2 === 1,
	SUMPRODUCT(...lists) {
		const columns = lists.map((list) => valuesOf([list]));
		// Blocks are laid out row by row, and their lengths have to agree, as values are paired by
		// place: 2, 3 and 4, 5 give 2 * 4 + 3 * 5 = 23.
		if (columns.some(({ length }) => length !== columns[0].length)) throw FormulaError.VALUE;
		const amountIn = (value: Value) => {
			if (value instanceof FormulaError) throw value;
			return amountOf(value) ?? 0;
		};
		return sum(columns[0].map((_, i) => columns.reduce((all, values) => all * amountIn(values[i]), 1)));
	},
};

/** Of a time it is one, too: MOD(B1-A1,1) is how long a night shift lasts. */
const ofTimes = (work: (...values: Value[]) => number): OfValues[string] => {
	return (...values) => {
		const result = work(...values);
		// The first value alone decides, and whether it is a time of day is kept as well.
		return isTime(values[0]) ? new Time(result, isClock(values[0])) : result;
	};
};

/**
 * INT goes down, but TRUNC goes towards 0, as `toDigits` sets the sign aside: -2.5 gives -3 and
 * -2. MOD floors its quotient, so from 22:00 to 6:00, about -0.667 of a day, it gives -0.667 + 1,
 * or 8 hours.
 */
export const ofValues: OfValues = {
	ABS: ofTimes(ofNumbers(Math.abs)),
	SIGN: ofNumbers(Math.sign),
	SQRT: ofNumbers(Math.sqrt),
	POWER: ofNumbers((number, exponent) => number ** exponent),
	INT: ofNumbers((number) => Math.floor(asWritten(number))),
	MOD: ofTimes(
		ofNumbers((number, divisor) =>
			withoutNoise(number - divisor * Math.floor(divide(number, divisor)), number),
		),
	),
	QUOTIENT: ofNumbers((number, divisor) => Math.trunc(divide(number, divisor))),
	ROUND: toDigits(Math.round),
	ROUNDUP: toDigits(Math.ceil),
	ROUNDDOWN: toDigits(Math.floor),
	TRUNC: toDigits(Math.floor),
	CEILING: ofTimes(toMultiple(Math.ceil)),
	FLOOR: ofTimes(toMultiple(Math.floor)),
	MROUND: ofTimes(toMultiple((number) => Math.sign(number) * Math.round(Math.abs(number)))),
	NOT: (condition) => !truthOf(condition),
	// The remainder of -3 is -1, hence `Math.abs`.
	ISODD: (number) => Math.abs(Math.trunc(numberOf(number)) % 2) === 1,
	N: (value) => amountOf(value) ?? Number(value === true),
};
