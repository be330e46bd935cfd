/** How a row of texts goes on when people fill in the cells beyond it. */

import { dateOf, dayOf, inHalfDays, monthsLater, timeOf, writeDay, writeTime } from '../formulas/days';
import { localeOf } from '../formulas/languages';

/** What stands at a place, counted from the first text. There are places before it, too. */
type Series = (place: number) => string;

/** Nothing for what is repeated, such as a number alone. */
export function seriesOf(texts: readonly string[], language: string): Series | undefined {
	return (
		numbersFrom(texts) ??
		daysFrom(texts) ??
		timesFrom(texts) ??
		namesFrom(texts, language) ??
		numberedFrom(texts)
	);
}

/** What each is more than the one before; one alone goes on by `alone`. Nothing when they grow unevenly. */
function stepIn(values: readonly number[], alone?: number): number | undefined {
	const step = values.length > 1 ? values[1] - values[0] : alone;
	if (step === undefined) return undefined;
	return values.every((value, i) => Math.abs(value - values[0] - i * step) < 1e-9) ? step : undefined;
}

function numbersFrom(texts: readonly string[]): Series | undefined {
	const numbers = texts.map((text) => Number(text || Number.NaN));
	const step = stepIn(numbers);
	return step === undefined ? undefined : (place) => String(Number((numbers[0] + place * step).toFixed(9)));
}

function daysFrom(texts: readonly string[]): Series | undefined {
	const days = texts.map((text) => dayOf(text) ?? Number.NaN);
	const step = stepIn(days, 1);
	const dates = days.map(dateOf);
	const [first] = dates;
	const months = stepIn(dates.map((date) => date.getUTCFullYear() * 12 + date.getUTCMonth()));
	// The first of each month, whatever its length.
	if (months && dates.every((date) => date.getUTCDate() === first.getUTCDate())) {
		return (place) => writeDay(monthsLater(days[0], place * months)) ?? texts[0];
	}
	return step === undefined ? undefined : (place) => writeDay(days[0] + place * step) ?? texts[0];
}

/** Those of a day, which begin again at midnight. */
function timesFrom(texts: readonly string[]): Series | undefined {
	const times = texts.map((text) => timeOf(text) ?? Number.NaN);
	const step = stepIn(times);
	if (step === undefined || times.some((time) => time >= 1)) return undefined;
	return (place) => inClockOf(texts[0], writeTime(times[0] + place * step));
}

/** "5:15 PM" and "9:30" where people write so. */
function inClockOf(model: string, time: string): string {
	if (/m$/i.test(model)) return inHalfDays(time);
	return /^0\d/.test(model) ? time : time.replace(/^0/, '');
}

/** Months and days of the week begin again behind the last. */
function namesFrom(texts: readonly string[], language: string): Series | undefined {
	for (const names of namesIn(language)) {
		const { length } = names;
		const turned = (place: number) => ((place % length) + length) % length;
		const places = texts.map((text) => names.findIndex((name) => isSameName(name, text)));
		if (places.includes(-1)) continue;
		const ahead = places.map((place, i) => (i ? turned(place - places[i - 1]) : 0));
		let sum = 0;
		const step = stepIn(
			ahead.map((each) => (sum += each)),
			1,
		);
		if (step !== undefined) return (place) => inCaseOf(texts[0], names[turned(places[0] + place * step)]);
	}
	return undefined;
}

const isSameName = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();

function inCaseOf(model: string, name: string): string {
	const capitals = name.toUpperCase();
	if (model === model.toUpperCase() && model !== model.toLowerCase()) return capitals;
	const start = model.charAt(0);
	return (start === start.toUpperCase() ? capitals : name.toLowerCase()).charAt(0) + name.slice(1);
}

const known = new Map<string, string[][]>();

/** Those of the language, and the English ones, which many files have. */
function namesIn(language: string): string[][] {
	let lists = known.get(language);
	if (!lists) {
		const locales = [localeOf(language), 'en-US'];
		lists = locales.flatMap((locale) =>
			(['long', 'short'] as const).flatMap((length) => {
				const months = new Intl.DateTimeFormat(locale, { timeZone: 'UTC', month: length });
				const weekdays = new Intl.DateTimeFormat(locale, { timeZone: 'UTC', weekday: length });
				return [
					Array.from({ length: 12 }, (_, month) => months.format(Date.UTC(2024, month))),
					Array.from({ length: 7 }, (_, day) => weekdays.format(Date.UTC(2024, 0, 1 + day))),
				];
			}),
		);
		known.set(language, lists);
	}
	return lists;
}

/** "Item 1", "Item 2"; or "A007". */
function numberedFrom(texts: readonly string[]): Series | undefined {
	const ends = texts.map((text) => text.search(/\d{1,15}$/));
	const start = texts[0].slice(0, ends[0]);
	const areAlike = texts.every((text, i) => ends[i] > 0 && text.slice(0, ends[i]) === start);
	if (!areAlike || !/\p{L}/u.test(start)) return undefined;
	const numbers = texts.map((text) => text.slice(start.length));
	const step = stepIn(numbers.map(Number), 1);
	const width = numbers[0].startsWith('0') ? numbers[0].length : 0;
	return step === undefined
		? undefined
		: (place) => start + String(Math.abs(Number(numbers[0]) + place * step)).padStart(width, '0');
}
