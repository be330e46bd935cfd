/** How numbers are written in their cells: as amounts, parts of a hundred, dates. The cells keep the plain numbers. */

import { readNumber } from '../../../src/vector/sheets/numbers';
import { DAY, FIRST_DAY } from '../formulas/days';
import { localeOf, written } from '../formulas/languages';
import { amountOf } from '../formulas/values';

export interface NumberFormat {
	kind: 'number' | 'percent' | 'currency' | 'scientific' | 'date' | 'time';
	decimals: number;
	/** Thousands stand apart. */
	isGrouped?: boolean;
}

export const MOST_DECIMALS = 15;

const formatters = new Map<string, Intl.NumberFormat>();
const clocks = new Map<string, Intl.DateTimeFormat>();

/** In the language of the document. Texts that are no numbers stay as they are. */
export function writeNumber(text: string, format: NumberFormat | undefined, language = ''): string {
	if (!text.trim()) return text;
	if (!format) return written(text, language);
	const { kind } = format;
	const number = readNumber(text);
	if (kind === 'date' || kind === 'time') {
		const time = FIRST_DAY + Math.round((amountOf(text) ?? number) * DAY);
		return Math.abs(time) < 8.64e15 ? clockOf(kind, language).format(time) : text;
	}
	return Number.isFinite(number) ? formatterOf(format, language).format(number) : text;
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
	{ kind, decimals, isGrouped = false }: NumberFormat,
	language: string,
): Intl.NumberFormat {
	const key = [kind, decimals, isGrouped, language].join();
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
			...(kind === 'currency' ? { style: 'currency', currency: 'USD' } : {}),
		});
		formatters.set(key, formatter);
	}
	return formatter;
}
