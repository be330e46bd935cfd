/** The functions that formulas can use: those that the parser lacks, and how all are described to who types one. */

import FormulaParser, {
	type Argument,
	type CellReference,
	type Context,
	type RangeReference,
	type Value,
} from 'fast-formula-parser';
import texts from 'fast-formula-parser/formulas/functions/text.js';
import type { SheetFunction } from '../../src/protocol/cells';
import * as names from '../../src/protocol/functionNames';
import { DAY, FIRST_DAY } from './days';
import { compareValues, kindOf, meets, sameAs, withoutNoise, writeResult } from './values';

const { FormulaError, FormulaHelpers, Types } = FormulaParser;

// The package's own take an empty cell for an object, and write the noise of numbers.
const { accept, checkFunctionResult } = FormulaHelpers;
// Takes the place of the package's method, so each `FormulaHelpers.accept` below comes here first.
// The package's own was put into `accept` before that, otherwise this one would call itself
// without end. Where several types are allowed, the first one decides.
FormulaHelpers.accept = (param, type, ...more) => {
	const [kind] = [type].flat();
	const value = typeof param === 'object' && param && 'value' in param ? param.value : undefined;
	// 0.1+0.2 becomes "0.3" here, and not "0.30000000000000004".
	if (kind === Types.STRING && typeof value === 'number') return writeResult(value);
	if (value !== null || kind === Types.ARRAY) return accept.call(FormulaHelpers, param, type, ...more);
	if (kind === Types.STRING) return '';
	// An empty cell is 0 where a type other than text is asked for. Without a type it stays null,
	// so that `placeOf` can tell it from a 0.
	return typeof kind === 'number' ? 0 : null;
};
FormulaHelpers.checkFunctionResult = (result) =>
	result === null ? null : checkFunctionResult.call(FormulaHelpers, result);

/**
 * Flattens cells, ranges and plain values into one list, in which the order counts: `match` and
 * SUMPRODUCT go by the index. Empty cells may come as null, so callers that don't want them have
 * to leave them out.
 */
function valuesIn(params: Argument[], type: number | null = null): Value[] {
	const values: Value[] = [];
	FormulaHelpers.flattenParams(params, type, true, (value) => values.push(value));
	return values;
}

/** Texts among the cells don't count, but an error does. */
function numbersIn(params: Argument[]): number[] {
	// The error is thrown from within the filter, so one bad cell makes the whole function fail.
	// Null is no number and drops out with the texts.
	return valuesIn(params, Types.NUMBER).filter((value) => {
		if (value instanceof FormulaError) throw value;
		return typeof value === 'number';
	}) as number[];
}

/** Of conditions. Empty cells and texts don't count. */
function truthsIn(params: Argument[]): boolean[] {
	// Numbers count as conditions, too: 0 is false and all others are true. The empty list makes
	// `flatMap` drop a value.
	const truths = valuesIn(params).flatMap((value) => {
		if (value instanceof FormulaError) throw value;
		return typeof value === 'number' || typeof value === 'boolean' ? Boolean(value) : [];
	});
	// With nothing to judge there is neither true nor false, so AND and OR both end in an error.
	if (!truths.length) throw FormulaError.VALUE;
	return truths;
}

/**
 * Makes a formula function out of one that works on a plain list. The numbers of all arguments go
 * into one new list, which `work` may change as it likes.
 */
const ofNumbers =
	(work: (numbers: number[]) => number) =>
	(...params: Argument[]) =>
		work(numbersIn(params));

/**
 * Cleans the total after each step, measured by the number just added. For 0.3, -0.2 and -0.1 the
 * last step leaves about -2.8e-17, which is below 0.1 * 2 ** -50, and so becomes 0. An empty list
 * gives 0.
 */
const sum = (numbers: number[]) => numbers.reduce((a, b) => withoutNoise(a + b, b), 0);
const mean = (numbers: number[]) => {
	// Dividing 0 by 0 would give NaN, which is no error that a cell could show.
	if (!numbers.length) throw FormulaError.DIV0;
	return sum(numbers) / numbers.length;
};
/**
 * Sorts the list that it is given, and not a copy. That is harmless for the lists of `numbersIn`,
 * which are made anew for each call. Without the comparison, 10 would come before 9, as texts do.
 */
const ascending = (numbers: number[]) => numbers.sort((a, b) => a - b);

/** `missing` is 1 for a sample, and 0 where the numbers are all that there are. */
function variance(numbers: number[], missing: 0 | 1): number {
	// A sample needs two numbers at least, and a whole group one. For 1, 2 and 3 the squares add
	// up to 2: that makes 2 / 2 = 1 for a sample, and 2 / 3 for all.
	if (numbers.length <= missing) throw FormulaError.DIV0;
	const middle = mean(numbers);
	return sum(numbers.map((number) => (number - middle) ** 2)) / (numbers.length - missing);
}

/**
 * Places count from 1, from the bottom when `way` is 1 and from the top when it is -1. The second
 * largest of 3, 1, 2: sorted they are 1, 2, 3, the index is 1, and 3 - 1 - 1 leads to the 2. A
 * place outside of the list, or between two, finds nothing and is an error.
 */
const atPlace = (numbers: Argument, place: Argument, way: 1 | -1): number => {
	const sorted = ascending(numbersIn([numbers]));
	const index = Number(FormulaHelpers.accept(place, Types.NUMBER)) - 1;
	const found = way > 0 ? sorted[index] : sorted[sorted.length - 1 - index];
	if (found === undefined) throw FormulaError.NUM;
	return found;
};

/** The first place of a value in a row or column; with `order` 1 or -1, of the last one up to it in a sorted list. */
function placeOf(wanted: Argument, values: readonly Value[], order: number): number {
	const value = FormulaHelpers.accept(wanted);
	if (value instanceof FormulaError) throw value;
	// Values of another kind are passed over, so that a heading above numbers does no harm. With
	// `order` 1 those not above the wanted one fit, with -1 those not below it.
	const isUpTo = (other: Value) =>
		kindOf(other) === kindOf(value) && order * compareValues(other, value) <= 0;
	// With an order, the search runs from the end and takes the first that fits: 25 among 10, 20,
	// 30 gives index 1. Nobody checks that the list is sorted. Without an order the values must be
	// the same, and "*" and "?" work as in `sameAs`.
	const place = order ? values.findLastIndex(isUpTo) : values.findIndex(sameAs(value));
	if (place < 0) throw FormulaError.NA;
	return place;
}

function match(wanted: Argument, list: Argument, kind?: Argument): number {
	// Who leaves out the kind gets the search in a list that ascends. Of the kind, just the sign
	// matters: 0 asks for the same value.
	const order = kind ? Number(FormulaHelpers.accept(kind, Types.NUMBER)) : 1;
	return placeOf(wanted, valuesIn([list]), order) + 1;
}

/** Looks for a value in the first line of some cells, and gives what stands at the same place in another one. */
const lookUp =
	(turned: (rows: Value[][], line: number) => readonly Value[]) =>
	(wanted: Argument, range: Argument, line: Argument, sorted?: Argument): Value => {
		// A single cell comes as a bare value, and is treated as a range of one row and one
		// column.
		const rows = Array.isArray(range.value) ? range.value : [[range.value]];
		// Lines count from 1, and fractions are cut off: 2.9 means the second, with index 1.
		// Anything below 1 ends up negative and is refused.
		const index = Math.trunc(Number(FormulaHelpers.accept(line, Types.NUMBER))) - 1;
		if (index < 0) throw FormulaError.VALUE;
		// The last argument is a yes or no, read as 1 or 0. `Math.abs` keeps -1 from asking for a
		// descending list.
		const order = sorted ? Math.abs(Number(FormulaHelpers.accept(sorted, Types.NUMBER))) : 1;
		const found = turned(rows, index)[placeOf(wanted, turned(rows, 0), order)];
		if (found === undefined) throw FormulaError.REF;
		return found;
	};

/** With another number of decimals. What people write as 1.005 is a bit less than that for the computer. */
function moveComma(number: number, places: number): number {
	// Shifts by rewriting the exponent, since multiplying would bring the noise back: 1.005 * 100
	// is 100.49999999999999, but "1.00500000000000e2" reads as 100.5. Very large and very small
	// numbers already have an exponent in their text, which is added to the shift.
	const [digits, exponent = 0] = number.toPrecision(15).split('e');
	return Number(`${digits}e${Number(exponent) + places}`);
}

const toDigits =
	(round: (number: number) => number) =>
	(number: Argument, digits?: Argument): number => {
		const value = Number(FormulaHelpers.accept(number, Types.NUMBER));
		const places = digits ? Math.trunc(Number(FormulaHelpers.accept(digits, Types.NUMBER))) : 0;
		// Rounds without the sign and puts it back, so that -2.5 becomes -3 just as 2.5 becomes 3,
		// "up" leads away from zero and `Math.floor` towards it. ROUND(1.005; 2) goes by 100.5 and
		// 101 to 1.01. Negative digits work as well: 1234 with -2 goes by 12.34 and 12 to 1200.
		return Math.sign(value) * moveComma(round(moveComma(Math.abs(value), places)), -places);
	};

const toMultiple =
	(round: (number: number) => number) =>
	(number: Argument, multiple?: Argument): number => {
		const value = Number(FormulaHelpers.accept(number, Types.NUMBER));
		const step = multiple ? Number(FormulaHelpers.accept(multiple, Types.NUMBER)) : 1;
		// A positive number has no multiple of a negative step on its own side of zero. Two
		// negative ones are fine: CEILING(-7; -2) rounds 3.5 up to 4 and gives -8.
		if (value > 0 && step < 0) throw FormulaError.NUM;
		// A step of 0 gives 0 instead of a division by it. Moving the comma by 0 places just
		// removes noise: 0.3 / 0.1 is 2.9999999999999996, which FLOOR would otherwise take down to
		// 2.
		return step && round(moveComma(value / step, 0)) * step;
	};

/** That a formula may come to, in letters. */
export const LONGEST_TEXT = 32_767;

/**
 * Keys are the English names, and arguments come with their values already read. A function
 * reports trouble by throwing a `FormulaError`. MIN and MAX go through the list in pairs, because
 * spreading a very long one into `Math.min` can overflow the stack. They and PRODUCT give 0 when
 * there are no numbers.
 */
export const functions: Record<string, (...args: Argument[]) => Value> = {
	SUM: ofNumbers(sum),
	AVERAGE: ofNumbers(mean),
	PRODUCT: ofNumbers((numbers) => (numbers.length ? numbers.reduce((a, b) => a * b, 1) : 0)),
	MIN: ofNumbers((numbers) => numbers.reduce((a, b) => Math.min(a, b), numbers[0] ?? 0)),
	MAX: ofNumbers((numbers) => numbers.reduce((a, b) => Math.max(a, b), numbers[0] ?? 0)),
	MEDIAN: ofNumbers((numbers) => {
		// Four numbers have their middle at 1.5, so those at 1 and 2 are taken and averaged; three
		// have it at 1, and that one stands alone. An empty list gives an empty slice, for which
		// `mean` throws.
		const [sorted, middle] = [ascending(numbers), (numbers.length - 1) / 2];
		return mean(sorted.slice(Math.floor(middle), Math.ceil(middle) + 1));
	}),
	STDEV: ofNumbers((numbers) => Math.sqrt(variance(numbers, 1))),
	STDEVP: ofNumbers((numbers) => Math.sqrt(variance(numbers, 0))),
	VAR: ofNumbers((numbers) => variance(numbers, 1)),
	VARP: ofNumbers((numbers) => variance(numbers, 0)),
	// Errors and empty texts count as filled here, as just null is left out.
	COUNTA: (...params) => valuesIn(params).filter((value) => value !== null).length,
	SMALL: (numbers, place) => atPlace(numbers, place, 1),
	LARGE: (numbers, place) => atPlace(numbers, place, -1),
	MATCH: match,
	VLOOKUP: lookUp((rows, column) => rows.map((row) => row[column])),
	HLOOKUP: lookUp((rows, row) => rows[row] ?? []),
	ROUND: toDigits(Math.round),
	ROUNDUP: toDigits(Math.ceil),
	ROUNDDOWN: toDigits(Math.floor),
	TRUNC: toDigits(Math.floor),
	CEILING: toMultiple(Math.ceil),
	FLOOR: toMultiple(Math.floor),
	// All conditions are read before the answer is given, so an error behind a FALSE still comes
	// through.
	AND: (...params) => !truthsIn(params).includes(false),
	OR: (...params) => truthsIn(params).includes(true),
	// Goes by how a value compares: dates, times and texts that read as such are numbers here, and
	// so no texts for ISTEXT. An error is neither of the two and gives FALSE, and so does a range.
	ISNUMBER: ({ value }) => !Array.isArray(value) && kindOf(value) === 'number',
	ISTEXT: ({ value }) => !Array.isArray(value) && kindOf(value) === 'string',
	SUMPRODUCT(...params) {
		const columns = params.map((param) => valuesIn([param]));
		// Only the number of cells has to agree, not the shape: a row of three goes with a column
		// of three.
		if (columns.some(({ length }) => length !== columns[0].length)) throw FormulaError.VALUE;
		const numberOf = (value: Value) => {
			if (value instanceof FormulaError) throw value;
			return typeof value === 'number' ? value : 0;
		};
		// Multiplies the values at the same index, then adds up: 2, 3 and 4, 5 give 8 + 15 = 23.
		return sum(columns[0].map((_, i) => columns.reduce((all, values) => all * numberOf(values[i]), 1)));
	},
	UPPER: (text) => String(FormulaHelpers.accept(text, Types.STRING)).toUpperCase(),
	// Whatever is no letter ends a word, so "o'neil" becomes "O'Neil". Spreading the match keeps
	// letters whole that take two units in a string.
	PROPER: (text) =>
		String(FormulaHelpers.accept(text, Types.STRING))
			.toLowerCase()
			.replace(/\p{L}+/gu, ([first, ...others]) => first.toUpperCase() + others.join('')),
	// Several blanks within the text become one. Line breaks in there stay, as the pattern has
	// just the blank.
	TRIM: (text) => String(FormulaHelpers.accept(text, Types.STRING)).trim().replace(/ +/g, ' '),
	SEARCH(wanted, text, start) {
		const [part, whole] = [wanted, text].map((each) =>
			String(FormulaHelpers.accept(each, Types.STRING)).toLowerCase(),
		);
		const from = start ? Number(FormulaHelpers.accept(start, Types.NUMBER)) : 1;
		// `indexOf` would take a negative start for 0, so one below 1 is turned into "not found"
		// by hand. Both places count from 1: looking for "b" in "abcb" from 3 starts at index 2,
		// finds index 3 and gives 4.
		const place = from < 1 ? -1 : whole.indexOf(part, from - 1);
		if (place < 0) throw FormulaError.VALUE;
		return place + 1;
	},
	/** A month after the 31st of January is the end of February. */
	EDATE(start, months) {
		const number = Number(FormulaHelpers.accept(start, Types.NUMBER));
		// Days become milliseconds, and a time of day is cut off. All is done in UTC, where each
		// day is equally long, so the division at the end gives a whole number.
		const date = new Date(FIRST_DAY + Math.floor(number) * DAY);
		const day = date.getUTCDate();
		date.setUTCMonth(date.getUTCMonth() + Math.trunc(Number(FormulaHelpers.accept(months, Types.NUMBER))));
		// When the month is too short, the date runs over into the next one: the 31st of February
		// becomes the 2nd or 3rd of March. The changed day tells so, and day 0 is the last one of
		// the month before.
		if (date.getUTCDate() !== day) date.setUTCDate(0);
		return (date.getTime() - FIRST_DAY) / DAY;
	},
	/** The package takes the dots of "dd.mm.yyyy" for decimals, and rounds 1.005 down. */
	TEXT(number, wanted) {
		// A text that names no date or time has nothing to format, and comes back as it is.
		if (typeof number.value === 'string' && kindOf(number.value) === 'string') return number.value;
		const pattern = String(FormulaHelpers.accept(wanted, Types.STRING));
		// Quoted parts and escaped characters are matched first and put back unchanged, so that
		// dots in them are left alone. Other dots are quoted unless a digit's sign follows:
		// "dd.mm.yyyy" becomes dd"."mm"."yyyy, while "0.00" stays.
		const format = pattern.replace(/"[^"]*"|\\.|\.(?![0#?])/g, (part) => (part === '.' ? '"."' : part));
		// Lifts the number by less than a part in 10 ** 15. That is enough to bring 1.005 over the
		// half, so that two decimals show 1.01, and too little to show elsewhere. As a factor it
		// works for negative numbers, too.
		const value = Number(FormulaHelpers.accept(number, Types.NUMBER)) * (1 + 2 ** -51);
		return texts.TEXT({ value }, { value: format });
	},
	REPT(text, count) {
		const part = String(FormulaHelpers.accept(text, Types.STRING));
		const times = Math.trunc(Number(FormulaHelpers.accept(count, Types.NUMBER)));
		// The length is worked out before the text is made, so a huge count costs no memory.
		// `repeat` itself would throw a `RangeError` for a negative one, which is no error of a
		// formula.
		if (times < 0 || part.length * times > LONGEST_TEXT) throw FormulaError.VALUE;
		return part.repeat(times);
	},
};

/** As the formula has it: cells by their places. Nothing stands for one that was left empty. */
type Unread = Value | Value[][] | { ref: CellReference | RangeReference } | undefined;

/**
 * Brings a single value, a reference and a range into the same form, rows of values, so that
 * callers need no cases. What was left out becomes one empty cell.
 */
function rowsIn(context: Context, cells: Unread): Value[][] {
	const value = cells === null || cells === undefined ? null : context.utils.extractRefValue(cells).val;
	return Array.isArray(value) ? value : [[value]];
}

function valueIn(context: Context, cells: Unread): Value {
	// Of a range, the cell at the top left counts.
	const [[value]] = rowsIn(context, cells);
	if (value instanceof FormulaError) throw value;
	return value;
}

/** Also of those that the sheet has nothing in. */
function countOfEmpty(context: Context, cells: Unread): number {
	const rows = rowsIn(context, cells);
	const filled = rows.flat().filter((value) => value !== null && value !== '').length;
	const { from, to } = ((cells as { ref?: RangeReference } | null)?.ref ?? {}) as Partial<RangeReference>;
	// The size comes from the reference when it is a range, as the rows may hold fewer cells than
	// that: with 10 rows, 2 columns and 3 filled cells, 17 are empty. Errors count as filled.
	const count = from && to ? (to.row + 1 - from.row) * (to.col + 1 - from.col) : rows.flat().length;
	return count - filled;
}

/** The numbers beside the cells that meet a condition. */
function numbersBeside(context: Context, cells: Unread, condition: Unread, wanted: Unread): number[] {
	const [tested, values] = FormulaHelpers.retrieveRanges(context, cells, wanted);
	// Made once, before the loops, so that the condition isn't taken apart again for each cell.
	const isMet = meets(valueIn(context, condition));
	const found: number[] = [];
	for (const [i, row] of tested.entries()) {
		for (let j = 0; j < row.length; j++) {
			if (!isMet(row[j])) continue;
			const value = values[i]?.[j];
			// An error matters only beside a cell that meets the condition; in other places it is
			// passed over. Texts and empty cells there are skipped.
			if (value instanceof FormulaError) throw value;
			if (typeof value === 'number') found.push(value);
		}
	}
	return found;
}

/** Those that are told which cells they are given, and not only what is in them. */
export const functionsOfCells: Record<string, (context: Context, ...args: Unread[]) => unknown> = {
	// Reads nothing but the condition. The chosen part is handed on as it came, so a reference
	// stays one, and an error in the other part does no harm.
	IF(context, condition, then, otherwise = false) {
		const value = valueIn(context, condition);
		if (typeof value === 'string') throw FormulaError.VALUE;
		return (value ? then : otherwise) ?? 0;
	},
	SUMIF: (context, cells, condition, wanted) => sum(numbersBeside(context, cells, condition, wanted)),
	// When no cell meets the condition, `mean` gets an empty list and throws, whereas SUMIF gives
	// 0.
	AVERAGEIF: (context, cells, condition, wanted) => mean(numbersBeside(context, cells, condition, wanted)),
	COUNTIF(context, cells, condition) {
		const isMet = meets(valueIn(context, condition));
		// Empty cells are counted all at once if the condition fits them, as "<>Bread" does, and
		// the loop then leaves them out so that none counts twice. "Bread", "Tea" and an empty
		// cell give 1 + 1 = 2.
		let count = isMet(null) ? countOfEmpty(context, cells) : 0;
		for (const row of rowsIn(context, cells)) {
			for (const value of row) if (value !== null && value !== '' && isMet(value)) count++;
		}
		return count;
	},
	COUNTBLANK: countOfEmpty,
	/** On whichever sheet they are. In a single row, the first number is that of the column. */
	INDEX(context, cells, first, second) {
		const { ref } = (cells ?? {}) as { ref?: CellReference | RangeReference };
		// Needs places and not just values, because it gives a reference back. An error in place
		// of the cells is passed on as it is.
		if (!ref) throw cells instanceof FormulaError ? cells : FormulaError.VALUE;
		const { from, to } = 'from' in ref ? ref : { from: ref, to: ref };
		// A number that is left out is read as an empty cell and becomes 0, which stands for the
		// whole row or column.
		const [place, further] = [first, second].map((number) => Math.trunc(Number(valueIn(context, number))));
		const isAlong = second === undefined && from.row === to.row;
		// In a range of one row, a single number is the column; in one of a single column, it is
		// the row, and the column is 1. INDEX(B2:D2; 3) becomes row 1, column 3, which is D2.
		const [row, column] = isAlong
			? [1, place]
			: [place, second === undefined && from.col === to.col ? 1 : further];
		const start = { row: from.row + Math.max(0, row - 1), col: from.col + Math.max(0, column - 1) };
		// Written as a negation so that NaN, which a text leads to, fails as well: no comparison
		// with it is true.
		if (!(row >= 0 && column >= 0 && start.row <= to.row && start.col <= to.col)) throw FormulaError.REF;
		const { sheet } = ref;
		if (row && column) return { ref: { sheet, ...start } };
		// A 0 leaves its direction open up to the end of the range: INDEX(B2:D5; 0; 2) gives
		// C2:C5.
		return {
			ref: { sheet, from: start, to: { row: row ? start.row : to.row, col: column ? start.col : to.col } },
		};
	},
};

const records = new Map(
	Object.values(names)
		.flat()
		.map((record) => [record.en, record]),
);

/** By their names in all languages of the client. */
const englishNames = new Map<string, string>();
// Where two languages share a name for different functions, the first one met keeps it. The loop
// after this one has to come later, since it overwrites such entries with the English names.
for (const record of Object.values(names).flat()) {
	for (const name of Object.values(record)) {
		const known = name?.toUpperCase();
		if (known && !englishNames.has(known)) englishNames.set(known, record.en);
	}
}
// What one language calls a function can be another one in English.
for (const { en } of Object.values(names).flat()) englishNames.set(en, en);

/** By their names in one language alone. */
const ownNames = new Map<string, Map<string, string>>();

/**
 * Regions share the names of their language: "pt-BR" becomes "pt".
 */
const codeOf = (language: string) => language.slice(0, 2).toLowerCase();

/**
 * Built when a language is first asked for, and kept from then on under its two letters. Functions
 * without a name in that language are left out, and `inEnglish` finds them in the common map.
 */
function ownNamesIn(language: string): Map<string, string> {
	const code = codeOf(language);
	let own = ownNames.get(code);
	if (!own) {
		const pairs = Object.values(names)
			.flat()
			.flatMap(({ en, [code]: name }) => (name ? [[name.toUpperCase(), en] as const] : []));
		own = new Map(pairs);
		ownNames.set(code, own);
	}
	return own;
}

/** Who writes in a language means its own names first. */
export function inEnglish(name: string, language = ''): string {
	const known = name.toUpperCase();
	// An unknown name comes back just as it was typed, not in capitals.
	return ownNamesIn(language).get(known) ?? englishNames.get(known) ?? name;
}

/** What a function with this English name is called. */
export function nameIn(language: string, name: string): string {
	// `name` has to be in capitals, as the keys are. Without a translation the English name is
	// used.
	return records.get(name)?.[codeOf(language)]?.toUpperCase() ?? name;
}

/** The name with what goes into it, and what comes out. */
const descriptions = `
ABS(number)  The number without its sign
AND(condition 1; condition 2; …)  TRUE if all conditions are true
AVERAGE(number 1; number 2; …)  The mean of the numbers
AVERAGEIF(range; criterion; mean range)  The mean of the cells that meet a criterion
CEILING(number; multiple)  The number rounded up to a multiple
CHAR(number)  The character with this number
CLEAN(text)  The text without characters that can't be printed
COLUMN(reference)  The number of a column
COMBIN(number; chosen)  In how many ways some of a number of things can be chosen
CONCATENATE(text 1; text 2; …)  The texts joined into one
COS(angle)  The cosine of an angle
COUNT(value 1; value 2; …)  How many of the values are numbers
COUNTA(value 1; value 2; …)  How many cells are not empty
COUNTBLANK(range)  How many cells are empty
COUNTIF(range; criterion)  How many cells meet a criterion
DATE(year; month; day)  The number of a date
DAY(date)  The day of a date
DAYS(end; start)  The days between two dates
DEGREES(angle)  An angle in degrees
EDATE(date; months)  The date some months later
EOMONTH(date; months)  The last day of the month some months later
EVEN(number)  The number rounded up to an even one
EXACT(text 1; text 2)  TRUE if two texts are the same to the letter
EXP(number)  The number e, raised to a power
FACT(number)  The factorial of a number
FIND(wanted; text; start)  Where a text stands in another one
FLOOR(number; multiple)  The number rounded down to a multiple
HLOOKUP(wanted; range; row; sorted)  Finds a value in the first row, and gives one below it
HOUR(time)  The hour of a time
IF(condition; then; otherwise)  One value if a condition is true, and another one if not
IFERROR(value; otherwise)  The value, or another one if it is an error
INDEX(range; row; column)  The cell at a place in a range
INT(number)  The number rounded down to a whole one
ISBLANK(value)  TRUE if the cell is empty
ISERROR(value)  TRUE if the value is an error
ISNUMBER(value)  TRUE if the value is a number
ISTEXT(value)  TRUE if the value is a text
LARGE(range; place)  The largest number, or the one at another place from the top
LEFT(text; number)  The first characters of a text
LEN(text)  The length of a text
LN(number)  The natural logarithm
LOG(number; base)  The logarithm to a base
LOG10(number)  The logarithm to base 10
LOWER(text)  The text in small letters
MATCH(wanted; range; kind)  The place of a value in a row or column
MAX(number 1; number 2; …)  The largest of the numbers
MEDIAN(number 1; number 2; …)  The number in the middle
MID(text; start; number)  Characters from within a text
MIN(number 1; number 2; …)  The smallest of the numbers
MINUTE(time)  The minute of a time
MOD(number; divisor)  What a division leaves
MONTH(date)  The month of a date
NETWORKDAYS(start; end)  The working days between two dates
NOT(condition)  TRUE if the condition is false
NOW()  The date and the time
ODD(number)  The number rounded up to an odd one
OR(condition 1; condition 2; …)  TRUE if any condition is true
PI()  The number π
POWER(number; exponent)  A number raised to a power
PRODUCT(number 1; number 2; …)  The numbers multiplied
PROPER(text)  The text with a capital for each word
RADIANS(angle)  An angle in radians
RAND()  A random number between 0 and 1
RANDBETWEEN(lowest; highest)  A random whole number
REPLACE(text; start; number; new text)  The text with some characters exchanged
REPT(text; number)  The text several times
RIGHT(text; number)  The last characters of a text
ROUND(number; digits)  The number rounded
ROUNDDOWN(number; digits)  The number rounded towards zero
ROUNDUP(number; digits)  The number rounded away from zero
ROW(reference)  The number of a row
SEARCH(wanted; text; start)  Where a text stands in another one, in capitals or not
SIGN(number)  1, 0 or -1, as the number's sign is
SIN(angle)  The sine of an angle
SMALL(range; place)  The smallest number, or the one at another place from the bottom
SQRT(number)  The square root
STDEV(number 1; number 2; …)  The standard deviation of a sample
STDEVP(number 1; number 2; …)  The standard deviation of all numbers
SUM(number 1; number 2; …)  The sum of the numbers
SUMIF(range; criterion; sum range)  The sum of the cells that meet a criterion
SUMPRODUCT(range 1; range 2; …)  The sum of the products of cells that belong together
SUMSQ(number 1; number 2; …)  The sum of the squares
TAN(angle)  The tangent of an angle
TEXT(number; format)  A number as a text
TIME(hour; minute; second)  The number of a time
TODAY()  The date of today
TRIM(text)  The text without needless blanks
TRUNC(number; digits)  The number cut off
UPPER(text)  The text in capitals
VAR(number 1; number 2; …)  The variance of a sample
VARP(number 1; number 2; …)  The variance of all numbers
VLOOKUP(wanted; range; column; sorted)  Finds a value in the first column, and gives one beside it
WEEKDAY(date; kind)  The day of the week
YEAR(date)  The year of a date
`;

export const functionList: SheetFunction[] = descriptions
	.trim()
	.split('\n')
	.map((line) => {
		// Two blanks part the signature from its description, so neither may have two in a row:
		// what follows a second pair would be lost.
		const [signature, description] = line.split('  ');
		return { signature, description };
	});

/**
 * Finds small letters only, two at least, and ends on a letter: "number 1; number 2" gives
 * "number" twice, and the names of functions are left alone. It may be shared despite its "g",
 * since `match` and `replace` start from the beginning each time; `test` and `exec` would not.
 */
const ARGUMENT = /[a-z][a-z ]*[a-z]/g;

/** What goes into them, without the numbers of those that there are several of. */
export const argumentNames: string[] = [
	...new Set(functionList.flatMap(({ signature }) => signature.match(ARGUMENT) ?? [])),
];

/** As `nameOf` calls them. `say` translates what goes into them. */
export function describeFunctions(
	say: (name: string) => string,
	nameOf = (name: string) => name,
): SheetFunction[] {
	return functionList.map(({ signature, description }) => {
		const [name, names] = signature.split('(');
		// The bracket that `split` took away is put back, and the closing one is still in `names`.
		// `replace` also hands the position and the whole text to `say`, which should therefore
		// use its first argument alone. The description isn't translated here.
		return { signature: `${nameOf(name)}(${names.replace(ARGUMENT, say)}`, description };
	});
}
