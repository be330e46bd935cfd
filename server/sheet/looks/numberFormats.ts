/** How numbers are written in their cells: as amounts, parts of a hundred, dates. The cells keep the plain numbers. */

import countryToCurrency, { type Countries } from 'country-to-currency';
import { readNumber } from '../../../src/vector/sheets/numbers';
import { DAY, FIRST_DAY } from '../formulas/days';
import { localeOf, written } from '../formulas/languages';
import { amountOf } from '../formulas/values';

export interface NumberFormat {
	kind: 'number' | 'percent' | 'currency' | 'scientific' | 'date' | 'time';
	decimals: number;
	/** Thousands stand apart. */
	isGrouped?: boolean;
	/** By its code. It stays, whoever opens the document first; without one it is the dollar. */
	currency?: string;
}

/** What people pay with who speak a language. */
export function currencyIn(language: string): string | undefined {
	// Portuguese without a country is that of Portugal: Brazil has texts of its own.
	const { region } = new Intl.Locale(localeOf(language === 'pt' ? 'pt-PT' : language)).maximize();
	return countryToCurrency[region as Countries];
}

export const MOST_DECIMALS = 15;

const formatters = new Map<string, Intl.NumberFormat>();
const clocks = new Map<string, Intl.DateTimeFormat>();

/** In a language, such as that of the document. Texts that are no numbers stay as they are, and dates are dates. */
export function writeNumber(text: string, format: NumberFormat | undefined, language = ''): string {
	if (!text.trim()) return text;
	if (!format) return written(text, language);
	const { kind } = format;
	const number = readNumber(text);
	if (kind === 'date' || kind === 'time') {
		const time = FIRST_DAY + Math.round((amountOf(text) ?? number) * DAY);
		return Math.abs(time) < 8.64e15 ? clockOf(kind, language).format(time) : text;
	}
	return Number.isFinite(number) ? formatterOf(format, language).format(number) : written(text, language);
}

function clockOf(kind: 'date' | 'time', language: string): Intl.DateTimeFormat {
	const key = `${kind} ${language}`;
	let clock = clocks.get(key);
	if (!clock) {
		const timeStyle = kind === 'time' ? ('medium' as const) : undefined;
		clock = new Intl.DateTimeFormat(localeOf(language), { timeZone: 'UTC', timeStyle });
		clocks.set(key, clock);
	}
	return clock;
}

function formatterOf(
	{ kind, decimals, isGrouped = false, currency = 'USD' }: NumberFormat,
	language: string,
): Intl.NumberFormat {
	const key = [kind, decimals, isGrouped, currency, language].join();
	let formatter = formatters.get(key);
	if (!formatter) {
		formatter = new Intl.NumberFormat(localeOf(language), {
			minimumFractionDigits: decimals,
			maximumFractionDigits: decimals,
			useGrouping: isGrouped,
			// What is left of a loan in the end isn't "-$0.00".
			signDisplay: 'negative',
			...(kind === 'scientific' ? { notation: 'scientific' } : {}),
			...(kind === 'percent' ? { style: 'percent' } : {}),
			...(kind === 'currency' ? { style: 'currency', currency } : {}),
		});
		formatters.set(key, formatter);
	}
	return formatter;
}

// --- Written in cells for percents

const percents = new Intl.NumberFormat('en', {
	style: 'percent',
	useGrouping: false,
	maximumSignificantDigits: 15,
});
const readPlain = (text: string) => (/[%€$£]/.test(text) ? Number.NaN : readNumber(text));

/** What people find in one when they go on writing there: "5%" for 0.05. */
export function inPercent(text: string): string {
	const number = readPlain(text);
	return Number.isFinite(number) ? percents.format(number) : text;
}

/** What they mean by a number there: 0.05 by "5", as by "5%". */
export function fromPercent(text: string): string {
	const number = readPlain(text.trim().replace(/%$/, ''));
	return Number.isFinite(number) ? String(Number((number / 100).toPrecision(15))) : text;
}
