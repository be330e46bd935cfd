/** Functions of dates and times, which are numbers of days here. */

import FormulaParser, { type Value } from 'fast-formula-parser';
import packaged from 'fast-formula-parser/formulas/functions/date.js';
import { DAY, dateOf, FIRST_DAY, monthsLater, SECONDS } from '../days';
import { amountOf, dateFrom, numberOf, Time, textOf, truthOf } from '../values';
import { type Given, numbersOf, type OfLists, type OfValues, oneOf } from './given';

const { FormulaError } = FormulaParser;

/** Of a day. */
const MINUTES = 1440;

/** The last year has four digits. */
const LAST_DAY = 2_958_465;

function checked(day: number): number {
	if (!(day >= 0 && day <= LAST_DAY)) throw FormulaError.NUM;
	return day;
}

const wholeDay = (value: Value) => checked(Math.floor(numberOf(value)));

/** Months count from 0, and may lie before or behind the year. */
const dayIn = (year: number, month: number, day: number) =>
	checked((Date.UTC(year, month, day) - FIRST_DAY) / DAY);

/** The year, the month and the day. */
function partsOf(value: Value): [year: number, month: number, day: number] {
	const date = dateOf(wholeDay(value));
	return [date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()];
}

/** Since midnight. */
const secondsOf = (value: Value) => Math.round((numberOf(value) % 1) * SECONDS) % SECONDS;

/** 0 is a Sunday. */
const weekdayOf = (day: number) => (day + 6) % 7;

/** `first` is the weekday with which weeks begin. */
const daysSince = (first: number, day: number) => (weekdayOf(day) - first + 7) % 7;

/** By their numbers: 1 has weeks from Sunday on, 2 from Monday, and 11 to 17 from Monday to Sunday. */
const firstWeekdayOf = (kind: number) => (kind === 1 || kind === 2 ? kind - 1 : (kind - 10) % 7);

/** The first week of a year is that with its first Thursday. */
function isoWeekOf(day: number): number {
	const thursday = day - daysSince(1, day) + 3;
	return Math.floor((thursday - dayIn(dateOf(thursday).getUTCFullYear(), 0, 1)) / 7) + 1;
}

/** Whole months between two days. */
function monthsBetween(start: number, end: number): number {
	const [[year, month, day], [lastYear, lastMonth, lastDay]] = [partsOf(start), partsOf(end)];
	return (lastYear - year) * 12 + lastMonth - month - Number(lastDay < day);
}

function difference(start: Value, end: Value, unit: Value): number {
	const [first, last] = [wholeDay(start), wholeDay(end)];
	if (first > last) throw FormulaError.NUM;
	const months = monthsBetween(first, last);
	const units: Record<string, number> = {
		D: last - first,
		M: months,
		Y: Math.floor(months / 12),
		YM: months % 12,
		MD: last - monthsLater(first, months),
		YD: last - monthsLater(first, months - (months % 12)),
	};
	return units[textOf(unit).toUpperCase()] ?? FormulaError.NUM;
}

// --- Years of 360 days

function isEndOfFebruary(day: number): boolean {
	const next = dateOf(day + 1);
	return next.getUTCMonth() === 2 && next.getUTCDate() === 1;
}

/**
 * As if each month had 30 days. In Europe, every 31st counts as the 30th. In America, a start on the last day of February
 * does so too, and an end on the 31st only when the start is a 30th.
 */
function daysOf360(start: number, end: number, isEuropean = false): number {
	const [[year, month, day], [lastYear, lastMonth, lastDay]] = [partsOf(start), partsOf(end)];
	const first = !isEuropean && isEndOfFebruary(start) ? 30 : Math.min(day, 30);
	const last = isEuropean || first === 30 ? Math.min(lastDay, 30) : lastDay;
	return (lastYear - year) * 360 + (lastMonth - month) * 30 + last - first;
}

function yearsBetween(start: Value, end: Value, basis: Value = 0): number {
	const [first, last] = [wholeDay(start), wholeDay(end)].sort((a, b) => a - b);
	const kind = Math.trunc(numberOf(basis));
	// The others know nothing of the end of February.
	if (kind) return packaged.YEARFRAC(first, last, kind);
	if (isEndOfFebruary(first) && isEndOfFebruary(last)) return partsOf(last)[0] - partsOf(first)[0];
	return daysOf360(first, last) / 360;
}

// --- Working days

const isWorkday = (day: number) => daysSince(1, day) < 5;

/** From Monday, the 1st of January 1900, up to a day. */
const workdaysUpTo = (day: number) => Math.floor((day - 2) / 7) * 5 + Math.min(5, daysSince(1, day) + 1);

/** Only those on which people would have worked. */
function holidaysIn(list: Given): number[] {
	const days = list === null ? [] : numbersOf([list]).map(Math.floor);
	return [...new Set(days)].filter(isWorkday);
}

function workdaysBetween(start: Value, end: Value, list: Given): number {
	const [first, last] = [wholeDay(start), wholeDay(end)].sort((a, b) => a - b);
	const free = holidaysIn(list).filter((day) => day >= first && day <= last).length;
	const count = workdaysUpTo(last) - workdaysUpTo(first - 1) - free;
	return numberOf(start) > numberOf(end) ? -count : count;
}

function workdaysLater(start: Value, count: number, list: Given): number {
	const [first, way, holidays] = [wholeDay(start), Math.sign(count), holidaysIn(list)];
	const isPassed = (day: number, end: number) => (day - first) * way > 0 && (end - day) * way >= 0;
	/** Without holidays. */
	const stepped = (steps: number) => {
		// The one from which whole weeks lead to others.
		let day = first;
		while (!isWorkday(day)) day -= way;
		day += Math.trunc(steps / 5) * 7;
		for (let left = Math.abs(steps % 5); left > 0; ) {
			day += way;
			if (isWorkday(day)) left--;
		}
		return day;
	};
	if (!way) return first;
	let [end, free] = [stepped(count), 0];
	for (;;) {
		const passed = holidays.filter((day) => isPassed(day, end)).length;
		if (passed === free) return wholeDay(end);
		free = passed;
		end = stepped(count + way * free);
	}
}

/** Where the server stands. */
function now(): number {
	const time = new Date();
	return (time.getTime() - time.getTimezoneOffset() * 60_000 - FIRST_DAY) / DAY;
}

export const ofValues: OfValues = {
	TODAY: () => dateFrom(Math.floor(now())),
	NOW: () => dateFrom(Math.floor(now() * MINUTES) / MINUTES),
	DATE(...parts) {
		const [year, month, day] = parts.map((part) => Math.trunc(numberOf(part)));
		return dateFrom(dayIn(year + (year < 1900 ? 1900 : 0), month - 1, day));
	},
	YEAR: (date) => partsOf(date)[0],
	MONTH: (date) => partsOf(date)[1] + 1,
	DAY: (date) => partsOf(date)[2],
	TIME(...parts) {
		const [hours, minutes, seconds] = parts.map(numberOf);
		return new Time((((hours * 60 + minutes) * 60 + seconds) / SECONDS) % 1);
	},
	HOUR: (time) => Math.floor(secondsOf(time) / 3600),
	MINUTE: (time) => Math.floor(secondsOf(time) / 60) % 60,
	SECOND: (time) => secondsOf(time) % 60,
	DATEVALUE(text) {
		const day = typeof text === 'number' ? undefined : amountOf(text);
		if (day === undefined) throw FormulaError.VALUE;
		return dateFrom(Math.floor(day));
	},
	DAYS: (end, start) => wholeDay(end) - wholeDay(start),
	DAYS360: (start, end, isEuropean = false) => daysOf360(wholeDay(start), wholeDay(end), truthOf(isEuropean)),
	YEARFRAC: yearsBetween,
	DATEDIF: difference,
	EDATE: (start, months) => dateFrom(checked(monthsLater(wholeDay(start), Math.trunc(numberOf(months))))),
	EOMONTH(start, months) {
		const [year, month] = partsOf(start);
		return dateFrom(dayIn(year, month + Math.trunc(numberOf(months)) + 1, 0));
	},
	WEEKDAY(date, kind = 1) {
		const number = numberOf(kind);
		// The third kind counts from 0 on Mondays.
		return number === 3
			? daysSince(1, wholeDay(date))
			: daysSince(firstWeekdayOf(number), wholeDay(date)) + 1;
	},
	WEEKNUM(date, kind = 1) {
		const [day, number] = [wholeDay(date), numberOf(kind)];
		if (number === 21) return isoWeekOf(day);
		const newYear = dayIn(partsOf(day)[0], 0, 1);
		return Math.floor((day - newYear + daysSince(firstWeekdayOf(number), newYear)) / 7) + 1;
	},
	ISOWEEKNUM: (date) => isoWeekOf(wholeDay(date)),
};

export const ofLists: OfLists = {
	NETWORKDAYS: (start, end, holidays = null) => workdaysBetween(oneOf(start), oneOf(end), holidays),
	WORKDAY: (start, days, holidays = null) =>
		dateFrom(workdaysLater(oneOf(start), Math.trunc(numberOf(oneOf(days))), holidays)),
};
