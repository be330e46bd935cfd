/** How numbers are written in their cells: as amounts, parts of a hundred, dates. The cells keep the plain numbers. */

import { readNumber } from '../../src/vector/sheets/numbers';

export interface NumberFormat {
	kind: 'number' | 'percent' | 'currency' | 'scientific' | 'date' | 'time';
	decimals: number;
	/** Thousands stand apart. */
	isGrouped?: boolean;
}

export const MOST_DECIMALS = 15;

const DAY = 86_400_000;
/** Days are counted from here. */
const FIRST_DAY = Date.UTC(1899, 11, 30);
const ISO_DATE = /^\d{4}-\d\d-\d\d$/;

const dates = new Intl.DateTimeFormat('en-US', { timeZone: 'UTC' });
const times = new Intl.DateTimeFormat('en-US', { timeZone: 'UTC', timeStyle: 'medium' });
const formatters = new Map<string, Intl.NumberFormat>();

const WITH_COMMA = /^([-+]?)(\d{1,3}(?:[.\s]\d{3})+|\d+),(\d+)(\s?[%€$£]?)$/;

/** As cells keep it, what somebody has typed whose language writes "1.234,5" or "1 234,5" for 1234.5. */
export function readDecimalComma(text: string, language: string): string {
	const [, sign, whole, decimals, unit] = WITH_COMMA.exec(text.trim()) ?? [];
	if (!whole || !hasDecimalComma(language)) return text;
	return `${sign}${whole.replace(/\D/g, '')}.${decimals}${unit}`;
}

function hasDecimalComma(language: string): boolean {
	try {
		return new Intl.NumberFormat(language.replaceAll('_', '-') || 'en').format(0.5).includes(',');
	} catch {
		return false;
	}
}

/** The day that a text names as cells keep them, such as "2024-05-17". */
export function dayOf(text: string): number | undefined {
	return ISO_DATE.test(text) ? (Date.parse(text) - FIRST_DAY) / DAY : undefined;
}

export function writeDay(day: number): string | undefined {
	const time = FIRST_DAY + Math.floor(day) * DAY;
	const text = Math.abs(time) < 8.64e15 ? new Date(time).toISOString().slice(0, 10) : '';
	return ISO_DATE.test(text) ? text : undefined;
}

/** Texts that are no numbers stay as they are. */
export function writeNumber(text: string, format: NumberFormat | undefined): string {
	if (!format || !text.trim()) return text;
	const { kind } = format;
	const number = readNumber(text);
	if (kind === 'date' || kind === 'time') {
		const time = ISO_DATE.test(text) ? Date.parse(text) : FIRST_DAY + Math.round(number * DAY);
		const written = kind === 'date' ? dates : times;
		return Math.abs(time) < 8.64e15 ? written.format(time) : text;
	}
	return Number.isFinite(number) ? formatterOf(format).format(number) : text;
}

function formatterOf({ kind, decimals, isGrouped = false }: NumberFormat): Intl.NumberFormat {
	const key = [kind, decimals, isGrouped].join();
	let formatter = formatters.get(key);
	if (!formatter) {
		formatter = new Intl.NumberFormat('en-US', {
			minimumFractionDigits: decimals,
			maximumFractionDigits: decimals,
			useGrouping: isGrouped,
			...(kind === 'scientific' ? { notation: 'scientific' } : {}),
			...(kind === 'percent' ? { style: 'percent' } : {}),
			...(kind === 'currency' ? { style: 'currency', currency: 'USD' } : {}),
		});
		formatters.set(key, formatter);
	}
	return formatter;
}
