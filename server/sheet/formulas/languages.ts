/**
 * Cells keep numbers, dates and formulas as they are written in English: "1234.5", "2026-12-24", "=SUM(1.5,A1)". Here they
 * become what somebody writes in another language, such as "1.234,5", "24.12.2026" and "=SUMME(1,5;A1)", and back.
 */

import { dayOf, timeOf, writeDay, writeTime } from './days';
import { isFormula } from './formulas';
import { inEnglish, nameIn } from './functions';

interface Customs {
	hasDecimalComma: boolean;
	/** Between thousands. */
	group: string;
	/** "day", "month" and "year", as they follow each other. */
	dateOrder: string[];
	dates: Intl.DateTimeFormat;
}

const known = new Map<string, Customs>();

const isEnglish = (language: string): boolean => !language || /^en\b/i.test(language);

/** The one that `Intl` knows. Its digits are those that cells count with. */
export function localeOf(language: string): string {
	try {
		return `${new Intl.Locale(language.replaceAll('_', '-')).baseName}-u-nu-latn-ca-gregory`;
	} catch {
		return 'en-US';
	}
}

export function customsOf(language: string): Customs {
	let customs = known.get(language);
	if (!customs) {
		const locale = localeOf(language);
		const parts = new Intl.NumberFormat(locale).formatToParts(1_234_567.5);
		const signOf = (type: string) => parts.find((part) => part.type === type)?.value;
		const digits = isEnglish(language) ? 'numeric' : '2-digit';
		const dates = new Intl.DateTimeFormat(locale, {
			timeZone: 'UTC',
			day: digits,
			month: digits,
			year: 'numeric',
		});
		const order = dates.formatToParts(0).map(({ type }) => type as string);
		customs = {
			hasDecimalComma: signOf('decimal') === ',',
			group: signOf('group') === '.' ? '.' : ' ',
			dateOrder: order.filter((type) => type !== 'literal'),
			dates,
		};
		known.set(language, customs);
	}
	return customs;
}

/** Between what goes into a function. */
export function separatorIn(language: string): ';' | ',' {
	return customsOf(language).hasDecimalComma ? ';' : ',';
}

// --- As somebody writes it

/** Of a text that a cell keeps. */
export function written(text: string, language: string): string {
	if (!text) return text;
	if (isFormula(text)) return isEnglish(language) ? text : writtenFormula(text, language);
	const [, date, time] = MOMENT.exec(text) ?? [];
	if (date) return written(date, language) + time;
	const day = dayOf(text);
	const { dates, hasDecimalComma, group } = customsOf(language);
	// Without the marks that say which way it is read.
	if (day !== undefined) return dates.format(Date.parse(writeDay(day)!)).replace(/[\u200e\u200f]/g, '');
	if (isEnglish(language) || !hasDecimalComma || !ENGLISH_NUMBER.test(text)) return text;
	return text.replace(/[.,]/g, (sign) => (sign === '.' ? ',' : group));
}

/** What "=NOW()" comes to. */
const MOMENT = /^(\d{4}-\d\d-\d\d)( \d\d:\d\d(?::\d\d)?)$/;
const ENGLISH_NUMBER = /^\s*[-+]?[€$£]? ?(?:\d{1,3}(?:,\d{3})+|\d+)?(?:\.\d+)?(?:e[-+]?\d+)? ?[%€$£]?\s*$/i;

/** Texts, names of sheets and lists of values stay. */
const KEPT = String.raw`"[^"]*"?|'[^']*'?|\{[^}]*\}`;
const FUNCTION = String.raw`\p{L}[\p{L}\p{N}_.]*(?=\()`;
/** Digits behind these are of a name. */
const NO_NAME = String.raw`(?<![\p{L}\p{N}_$.:!'])`;

/** Alone they may be TRUE or FALSE. */
const WORD = String.raw`${NO_NAME}\p{L}+(?![\p{L}\p{N}_.$:!(])`;

const ENGLISH_PARTS = new RegExp(String.raw`${KEPT}|${FUNCTION}|${WORD}|${NO_NAME}\d*\.\d+|[,;]`, 'gu');

/** In English. Other words stay. */
const isTruth = (word: string) => word === 'TRUE' || word === 'FALSE';

function writtenFormula(formula: string, language: string): string {
	const { hasDecimalComma } = customsOf(language);
	return formula.replace(ENGLISH_PARTS, (part, at: number) => {
		if (/^["'{]/.test(part)) return part;
		if (/^\p{L}/u.test(part)) {
			const isFunction = formula[at + part.length] === '(';
			return isFunction || isTruth(part.toUpperCase()) ? nameIn(language, inEnglish(part)) : part;
		}
		if (/^[,;]/.test(part)) return separatorIn(language);
		return hasDecimalComma ? part.replace(/^\./, '0.').replace('.', ',') : part;
	});
}

// --- As cells keep it

/** Of a text that somebody has written. */
export function kept(text: string, language: string): string {
	if (isFormula(text)) return isEnglish(language) ? text : keptFormula(text, language);
	return keptValue(text, language);
}

export const keptValue = (text: string, language: string): string =>
	readDate(text, language) ?? readMoment(text, language) ?? readNumber(text, language) ?? text;

const OWN_PARTS = new RegExp(
	String.raw`${KEPT}|${FUNCTION}|${WORD}|${NO_NAME}\d+,\d+(?![\p{L}\p{N}_:$]*:)|;`,
	'gu',
);

function keptFormula(formula: string, language: string): string {
	const { hasDecimalComma } = customsOf(language);
	return formula.replace(OWN_PARTS, (part, at: number) => {
		if (/^["'{]/.test(part)) return part;
		if (/^\p{L}/u.test(part)) {
			const english = inEnglish(part, language);
			return formula[at + part.length] === '(' || isTruth(english) ? english : part;
		}
		if (part === ';') return ',';
		return hasDecimalComma ? part.replace(',', '.') : part;
	});
}

/** Files may have formulas that were written in any language, with whatever separators. */
export function formulaInEnglish(formula: string): string {
	return formula.replace(FOREIGN_PARTS, (part) => {
		if (part === ';') return ',';
		return /^["'{]/.test(part) ? part : inEnglish(part);
	});
}

const FOREIGN_PARTS = new RegExp(`${KEPT}|${FUNCTION}|;`, 'gu');

/** Some languages have further signs between the numbers, as in "24. 12. 2026". */
const DATE = /^(\d{1,4})(\. |[./-])(\d{1,2})\2(\d{1,4})\.?$/;

/** English without a country is that of the United States, as the status bar says. */
export function readDate(text: string, language: string): string | undefined {
	const [, first, sign, second, third] = DATE.exec(text.trim()) ?? [];
	if (!first) return undefined;
	const isDotted = isEnglish(language) && sign === '.';
	const order = isDotted ? ['day', 'month', 'year'] : customsOf(language).dateOrder;
	const numbers = [first, second, third];
	const numberOf = (part: string) => numbers[order.indexOf(part)];
	const year = numberOf('year');
	if (year.length !== 4) return undefined;
	const date = [year, ...['month', 'day'].map((part) => numberOf(part).padStart(2, '0'))].join('-');
	return dayOf(date) === undefined ? undefined : date;
}

/** A date with a time behind it. */
function readMoment(text: string, language: string): string | undefined {
	const [, day, clock] = /^(.+) (\d{1,2}:\d.*)$/.exec(text.trim()) ?? [];
	const time = clock ? timeOf(clock) : undefined;
	const date = time !== undefined && time < 1 ? readDate(day, language) : undefined;
	return date && `${date} ${writeTime(time!)}`;
}

const COMMA_NUMBER = /^([-+]?[€$£]? ?)(\d{1,3}(?:[.\s]\d{3})+|\d+)?(?:,(\d+))?((?:e[-+]?\d+)? ?[%€$£]?)$/i;

function readNumber(text: string, language: string): string | undefined {
	if (isEnglish(language)) return undefined;
	const { hasDecimalComma, group } = customsOf(language);
	const [, start, whole = '', decimals, end] = COMMA_NUMBER.exec(text.replace(/\s/g, ' ').trim()) ?? [];
	if (!hasDecimalComma || (!whole && !decimals)) return undefined;
	// "1.234" is more than a thousand only where thousands are written so.
	const isGrouped = /\D/.test(whole);
	if (isGrouped && !decimals && (whole.startsWith('0') || !(group === '.' ? /\./ : /\s/).test(whole))) {
		return undefined;
	}
	if (!isGrouped && !decimals) return undefined;
	return `${start}${whole.replace(/\D/g, '') || '0'}${decimals ? `.${decimals}` : ''}${end}`;
}
