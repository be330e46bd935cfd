/** Functions that read texts, or write them. */

import FormulaParser, { type Value } from 'fast-formula-parser';
import formats from 'fast-formula-parser/ssf/ssf.js';
import {
	amountOf,
	asSpoken,
	LONGEST_PATTERN,
	numberOf,
	partsOf,
	spokenName,
	textOf,
	truthOf,
} from '../values';
import { type OfLists, type OfValues, oneOf, valuesOf } from './given';

/**
 * Takes texts apart, searches them and puts them together for formulas. Values pass through
 * `textOf` or `numberOf` first, and counts and places are checked by `lengthOf` and `startOf`,
 * which throw a FormulaError for those too low. What is joined or repeated is measured against
 * `LONGEST_TEXT` before it is built. TEXT goes its own way: it translates a pattern into one that
 * the formatting package knows, and the result back into the local way of writing.
 */
const { FormulaError } = FormulaParser;

/** That a formula may come to, in letters. */
export const LONGEST_TEXT = 32_767;

function lengthOf(value: Value): number {
	const length = Math.trunc(numberOf(value));
	if (length < 0) throw FormulaError.VALUE;
	return length;
}

/** Places count from 1. */
function startOf(value: Value): number {
	const start = Math.trunc(numberOf(value)) - 1;
	if (start < 0) throw FormulaError.VALUE;
	return start;
}

function join(texts: readonly string[], separator = ''): string {
	const length = texts.reduce((all, text) => all + text.length + separator.length, 0);
	// The sum above has one separator too many, as none follows the last text, so the limit is
	// raised by one as well.
	if (length > LONGEST_TEXT + separator.length) throw FormulaError.VALUE;
	return texts.join(separator);
}

/** Where a text with "*" and "?" in it begins. What comes first is found first: nothing is gained by a later one. */
function find(pattern: string, text: string, start: number): number {
	// A pattern that is too long is searched for letter by letter, with its signs taken as they
	// stand.
	if (!/[*?~]/.test(pattern) || pattern.length > LONGEST_PATTERN) return text.indexOf(pattern, start);
	let [first, at] = [-1, start];
	// Pieces are what stands between the asterisks, and "~*" stays within its piece. Each has to
	// be found after the one before it: "b*d" in "abcd" finds "b" at 1, then "d" from 2 on, and
	// gives 1.
	for (const piece of pattern.match(/(?:~[*?~]|[^*])+/gs) ?? ['']) {
		// `undefined` stands for any letter. Of an escaped part such as "~?" only the last letter
		// is compared.
		const letters = partsOf(piece).map((part) => (part === '?' ? undefined : part.at(-1)));
		const last = text.length - letters.length;
		while (at <= last && letters.some((letter, i) => letter !== undefined && letter !== text[at + i])) at++;
		if (at > last) return -1;
		if (first < 0) first = at;
		at += letters.length;
	}
	// A leading asterisk takes in everything from the start on.
	return pattern.startsWith('*') ? start : first;
}

function placeOf(place: number): number {
	if (place < 0) throw FormulaError.VALUE;
	return place + 1;
}

function replace(text: string, wanted: string, by: string, place?: Value): string {
	// Splitting by an empty text would cut between all letters.
	if (!wanted) return text;
	const parts = text.split(wanted);
	if (place === undefined) return join(parts, by);
	// As many parts as `place` says come before the one that is replaced: in "a-b-c" the second
	// "-" lies between "a-b" and "c". With three parts there is no third "-", and the text stays
	// as it is.
	const before = startOf(place) + 1;
	if (before >= parts.length) return text;
	return join([parts.slice(0, before).join(wanted), parts.slice(before).join(wanted)], by);
}

/** The package takes the dots of "dd.mm.yyyy" for decimals, and knows no "TT.MM.JJJJ" or "jj/mm/aaaa". */
function written(amount: number, pattern: string): string {
	const isLatin = /aa/i.test(pattern);
	const hasComma = asSpoken('0.5') === '0,5';
	// "#.##0,00" where people write so. They may have "0.00" from elsewhere.
	const isOwn = hasComma && /[#0],0+(?![#0.,])|\.##0/.test(pattern);
	const english = isOwn ? pattern.replace(/[.,]/g, (sign) => (sign === '.' ? ',' : '.')) : pattern;
	// Quoted and escaped parts are matched first, so that letters in them stay. "j" is a year
	// unless the pattern has "aa": "TT.MM.JJJJ" gets days and years from "t" and "j", "jj/mm/aaaa"
	// from "j" and "a".
	const format = english.replace(/"[^"]*"|\\.|\.(?![0#?])|aa+|j+|t+/gi, (part) => {
		if (part === '.') return '"."';
		if (/^["\\]/.test(part)) return part;
		return (/^a|^j/i.test(part) && isLatin === /^a/i.test(part) ? 'y' : 'd').repeat(part.length);
	});
	try {
		// Names of days and months are put in as quoted texts, which the package copies instead of
		// using its own.
		const named = format.replace(/"[^"]*"|\\.|d{3,}|m{3,}/gi, (part) =>
			/^["\\]/.test(part) ? part : `"${spokenName(amount, part)}"`,
		);
		// It rounds 1.005 down.
		const text = formats.format(named, amount * (1 + 2 ** -51));
		return hasComma && /[#0]/.test(pattern) ? text.replace(/\d[\d,]*(?:\.\d+)?/g, asSpoken) : text;
	} catch {
		throw FormulaError.VALUE;
	}
}

export const ofValues: OfValues = {
	LEN: (text) => textOf(text).length,
	LEFT: (text, count = 1) => textOf(text).slice(0, lengthOf(count)),
	RIGHT(text, count = 1) {
		const letters = textOf(text);
		// `slice(-count)` would give the whole text for a count of 0. A count beyond the length
		// must not go below 0, or `slice` would count from the end.
		return letters.slice(Math.max(0, letters.length - lengthOf(count)));
	},
	MID: (text, start, count) => textOf(text).slice(startOf(start), startOf(start) + lengthOf(count)),
	UPPER: (text) => textOf(text).toUpperCase(),
	LOWER: (text) => textOf(text).toLowerCase(),
	PROPER: (text) =>
		textOf(text)
			.toLowerCase()
			.replace(/\p{L}+/gu, ([first, ...others]) => first.toUpperCase() + others.join('')),
	// Only spaces are removed, not tabs or line breaks.
	TRIM: (text) =>
		textOf(text)
			.replace(/^ +| +$/g, '')
			.replace(/ +/g, ' '),
	EXACT: (a, b) => textOf(a) === textOf(b),
	FIND: (wanted, text, start = 1) => placeOf(textOf(text).indexOf(textOf(wanted), startOf(start))),
	SEARCH: (wanted, text, start = 1) =>
		placeOf(find(textOf(wanted).toLowerCase(), textOf(text).toLowerCase(), startOf(start))),
	SUBSTITUTE: (text, wanted, by, place) => replace(textOf(text), textOf(wanted), textOf(by), place),
	REPLACE(text, start, count, by) {
		const letters = textOf(text);
		const from = startOf(start);
		return join([letters.slice(0, from), textOf(by), letters.slice(from + lengthOf(count))]);
	},
	REPT(text, count) {
		const [part, times] = [textOf(text), lengthOf(count)];
		// Checked beforehand, so that a huge text is never built.
		if (part.length * times > LONGEST_TEXT) throw FormulaError.VALUE;
		return part.repeat(times);
	},
	VALUE: numberOf,
	T: (value) => (typeof value === 'string' ? value : ''),
	TEXT(value, pattern) {
		// An empty cell is written as 0. A text without an amount comes back as it is, and its
		// pattern isn't looked at.
		const amount = amountOf(value ?? 0);
		return amount === undefined ? textOf(value) : written(amount, textOf(pattern));
	},
	CONCATENATE: (...texts) => join(texts.map(textOf)),
};

export const ofLists: OfLists = {
	CONCAT: (...lists) => join(valuesOf(lists).map(textOf)),
	TEXTJOIN(separator, passesEmpty, ...lists) {
		const texts = valuesOf(lists).map(textOf);
		// Empty texts are dropped before joining, so they leave no doubled separators.
		const wanted = truthOf(oneOf(passesEmpty)) ? texts.filter(Boolean) : texts;
		return join(wanted, textOf(oneOf(separator)));
	},
};
