/** What the functions of formulas are called in each language, and how they are described to who types one. */

import type { SheetFunction } from '../../../src/protocol/cells';
import * as names from '../../../src/protocol/functionNames';

/**
 * Keyed by the English name just as the record has it, so that `nameIn` finds the names in other
 * languages from there. A Map keeps the last value that it is given for a key: of two records with
 * the same English name, the later one would count.
 */
const records = new Map(
	Object.values(names)
		.flat()
		.map((record) => [record.en, record]),
);

/** By their names in all languages of the client. */
const englishNames = new Map<string, string>();
// Two languages can use one name for different functions. Here the first record that has the name
// keeps it, so the order of the records decides. The loop after this one has to come second,
// because it writes the English names over whatever this one has found for them.
for (const record of Object.values(names).flat()) {
	for (const name of Object.values(record)) {
		// In capitals, as `inEnglish` looks them up, so that "summe" and "SUMME" are the same
		// name. A record may lack the name in some language, and then there is nothing to enter.
		const known = name?.toUpperCase();
		if (known && !englishNames.has(known)) englishNames.set(known, record.en);
	}
}
// What one language calls a function can be another one in English.
for (const { en } of Object.values(names).flat()) englishNames.set(en, en);

/** By their names in one language alone. */
const ownNames = new Map<string, Map<string, string>>();

/**
 * "de-AT", "de_CH" and "DE" all become "de", the key under which a record has its German name. The
 * country makes no difference to what functions are called.
 */
const codeOf = (language: string) => language.slice(0, 2).toLowerCase();

/**
 * Made when a language is first asked for and kept from then on, so going through the records
 * happens once for a code. "de" and "de-AT" share one map. It holds no names of other languages;
 * finding those is left to `inEnglish`.
 */
function ownNamesIn(language: string): Map<string, string> {
	const code = codeOf(language);
	let own = ownNames.get(code);
	if (!own) {
		// The computed key takes the name in just this language out of each record. Where there is
		// none, the empty list makes `flatMap` leave the record out, so that no function is
		// entered under a missing name. For "en" both parts are the same name, and each function
		// leads to itself.
		const pairs = Object.values(names)
			.flat()
			.flatMap(({ en, [code]: name }) => (name ? [[name.toUpperCase(), en] as const] : []));
		// If two functions had the same name within one language, the later one would win here,
		// and the earlier one couldn't be found by that name.
		own = new Map(pairs);
		// An empty map is stored too. It counts as found the next time, so a language without
		// names isn't searched for again.
		ownNames.set(code, own);
	}
	return own;
}

/** Who writes in a language means its own names first. */
export function inEnglish(name: string, language = ''): string {
	// Only for looking it up. A name that nobody knows is given back as it was typed, not in
	// capitals.
	const known = name.toUpperCase();
	// The order matters where a name means one function in the person's language and another one
	// in English: their own meaning comes first. Only then do the names of all languages count, so
	// "SUMME" becomes "SUM" even for somebody who writes in French. `writtenFormula` gives no
	// language, because what it reads is in English already.
	return ownNamesIn(language).get(known) ?? englishNames.get(known) ?? name;
}

/** What a function with this English name is called. */
export function nameIn(language: string, name: string): string {
	// The name must be written as in the records, in capitals if they have it so; that is why
	// `writtenFormula` sends it through `inEnglish` first. An unknown function, or one without a
	// name in this language, keeps the name that was given.
	return records.get(name)?.[codeOf(language)]?.toUpperCase() ?? name;
}

/** The name with what goes into it, and what comes out. */
const descriptions = `
ABS(number)  The number without its sign
AND(condition 1; condition 2; …)  TRUE if all conditions are true
AVERAGE(number 1; number 2; …)  The mean of the numbers
AVERAGEIF(range; criterion; mean range)  The mean of the cells that meet a criterion
AVERAGEIFS(mean range; range 1; criterion 1; …)  The mean of the cells that meet all criteria
CEILING(number; multiple)  The number rounded up to a multiple
CHAR(number)  The character with this number
CHOOSE(place; value 1; value 2; …)  The value at a place among some
CLEAN(text)  The text without characters that can't be printed
COLUMN(reference)  The number of a column
COMBIN(number; chosen)  In how many ways some of a number of things can be chosen
CONCAT(text 1; text 2; …)  The texts of all cells joined into one
CONCATENATE(text 1; text 2; …)  The texts joined into one
COS(angle)  The cosine of an angle
COUNT(value 1; value 2; …)  How many of the values are numbers
COUNTA(value 1; value 2; …)  How many cells are not empty
COUNTBLANK(range)  How many cells are empty
COUNTIF(range; criterion)  How many cells meet a criterion
COUNTIFS(range 1; criterion 1; …)  How many cells meet all criteria
DATE(year; month; day)  The number of a date
DATEDIF(start; end; unit)  The days ("D"), months ("M") or years ("Y") between two dates
DATEVALUE(text)  The date that a text names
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
FV(rate; times; payment; present value)  What payments come to in the end
HLOOKUP(wanted; range; row; sorted)  Finds a value in the first row, and gives one below it
HOUR(time)  The hour of a time
IF(condition; then; otherwise)  One value if a condition is true, and another one if not
IFERROR(value; otherwise)  The value, or another one if it is an error
IFNA(value; otherwise)  The value, or another one if it wasn't found
IFS(condition 1; value 1; …)  The value behind the first condition that is true
INDEX(range; row; column)  The cell at a place in a range
INT(number)  The number rounded down to a whole one
IPMT(rate; number; times; present value)  The interest in one payment of a loan
IRR(range; guess)  The rate at which payments out and in are worth the same
ISBLANK(value)  TRUE if the cell is empty
ISERROR(value)  TRUE if the value is an error
ISNA(value)  TRUE if the value wasn't found
ISNUMBER(value)  TRUE if the value is a number
ISOWEEKNUM(date)  The week of the year, as most calendars count
ISTEXT(value)  TRUE if the value is a text
LARGE(range; place)  The largest number, or the one at another place from the top
LEFT(text; number)  The first characters of a text
LEN(text)  The length of a text
LN(number)  The natural logarithm
LOG(number; base)  The logarithm to a base
LOG10(number)  The logarithm to base 10
LOOKUP(wanted; range; result range)  Finds a value in a sorted row or column, and gives one from another
LOWER(text)  The text in small letters
MATCH(wanted; range; kind)  The place of a value in a row or column
MAX(number 1; number 2; …)  The largest of the numbers
MAXIFS(result range; range 1; criterion 1; …)  The largest of the cells that meet all criteria
MEDIAN(number 1; number 2; …)  The number in the middle
MID(text; start; number)  Characters from within a text
MIN(number 1; number 2; …)  The smallest of the numbers
MINIFS(result range; range 1; criterion 1; …)  The smallest of the cells that meet all criteria
MINUTE(time)  The minute of a time
MOD(number; divisor)  What a division leaves
MODE(number 1; number 2; …)  The commonest of the numbers
MONTH(date)  The month of a date
MROUND(number; multiple)  The number rounded to the nearest multiple
NETWORKDAYS(start; end; holidays)  The working days between two dates
NOT(condition)  TRUE if the condition is false
NOW()  The date and the time
NPER(rate; payment; present value)  How many payments a loan takes
NPV(rate; value 1; value 2; …)  What later payments are worth today
ODD(number)  The number rounded up to an odd one
OFFSET(reference; rows; columns; height; width)  Cells that lie some rows and columns away
OR(condition 1; condition 2; …)  TRUE if any condition is true
PERCENTILE(range; part)  The number below which a part of the numbers lies
PI()  The number π
PMT(rate; times; present value)  What is to be paid each time for a loan
POWER(number; exponent)  A number raised to a power
PPMT(rate; number; times; present value)  What one payment takes off a loan
PRODUCT(number 1; number 2; …)  The numbers multiplied
PROPER(text)  The text with a capital for each word
PV(rate; times; payment)  What later payments of the same amount are worth today
QUARTILE(range; quarter)  The number below which one to three quarters of the numbers lie
RADIANS(angle)  An angle in radians
RAND()  A random number between 0 and 1
RANDBETWEEN(lowest; highest)  A random whole number
RANK(number; range; order)  The place of a number among others, from the largest
RATE(times; payment; present value)  The interest rate of a loan
REPLACE(text; start; number; new text)  The text with some characters exchanged
REPT(text; number)  The text several times
RIGHT(text; number)  The last characters of a text
ROUND(number; digits)  The number rounded
ROUNDDOWN(number; digits)  The number rounded towards zero
ROUNDUP(number; digits)  The number rounded away from zero
ROW(reference)  The number of a row
SEARCH(wanted; text; start)  Where a text stands in another one, in capitals or not
SECOND(time)  The second of a time
SIGN(number)  1, 0 or -1, as the number's sign is
SIN(angle)  The sine of an angle
SMALL(range; place)  The smallest number, or the one at another place from the bottom
SQRT(number)  The square root
STDEV(number 1; number 2; …)  The standard deviation of a sample
STDEVP(number 1; number 2; …)  The standard deviation of all numbers
SUBSTITUTE(text; wanted; new text; place)  The text with a part exchanged wherever it stands
SUBTOTAL(kind; range 1; …)  The sum (9), mean (1) or number (2) of the cells that a filter leaves
SUM(number 1; number 2; …)  The sum of the numbers
SUMIF(range; criterion; sum range)  The sum of the cells that meet a criterion
SUMIFS(sum range; range 1; criterion 1; …)  The sum of the cells that meet all criteria
SUMPRODUCT(range 1; range 2; …)  The sum of the products of cells that belong together
SUMSQ(number 1; number 2; …)  The sum of the squares
SWITCH(value; case 1; result 1; …; otherwise)  The result of the case that a value is
TAN(angle)  The tangent of an angle
TEXT(number; format)  A number as a text
TEXTJOIN(separator; without empty; text 1; …)  The texts joined, with a separator between them
TIME(hour; minute; second)  The number of a time
TODAY()  The date of today
TRIM(text)  The text without needless blanks
TRUNC(number; digits)  The number cut off
UPPER(text)  The text in capitals
VALUE(text)  The number that a text names
VAR(number 1; number 2; …)  The variance of a sample
VARP(number 1; number 2; …)  The variance of all numbers
VLOOKUP(wanted; range; column; sorted)  Finds a value in the first column, and gives one beside it
WEEKDAY(date; kind)  The day of the week
WEEKNUM(date; kind)  The week of the year
WORKDAY(date; days; holidays)  The date some working days later
XIRR(range; dates)  The rate at which payments on some dates are worth the same
XLOOKUP(wanted; range; result range; otherwise)  Finds a value in a row or column, and gives one from another
YEAR(date)  The year of a date
`;

/**
 * One entry for each line, in the order of the text above. Without `trim`, the line breaks at its
 * start and end would become two entries without a name.
 */
export const functionList: SheetFunction[] = descriptions
	.trim()
	.split('\n')
	.map((line) => {
		// Two blanks end the signature, while single ones may stand within it, as in
		// "AVERAGEIF(range; criterion; mean range)". A line with one blank there would have no
		// description, and further double blanks would cut the description short.
		const [signature, description] = line.split('  ');
		return { signature, description };
	});

/**
 * Small letters with blanks between them, at least two characters long. In "SUMIFS(sum range;
 * range 1; criterion 1; …)" it finds "sum range", "range" and "criterion": names in capitals,
 * digits and "…" are passed over. "PI()" has no match at all, hence the empty list in
 * `argumentNames`. What is found here is also what `say` has to translate, so both use the same
 * expression.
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
	// Makes new entries and leaves `functionList` in English, so that it can be described in one
	// language after another. Descriptions are passed on untranslated.
	return functionList.map(({ signature, description }) => {
		// A signature has a single "(", so this gives the function's name and the rest with its
		// closing bracket. The local `names` hides the imported records here.
		const [name, names] = signature.split('(');
		// "COUNTIF(range; criterion)" becomes "ZÄHLENWENN(Bereich; …" in German: `nameOf` changes
		// what is before the bracket, `say` each match behind it. Numbers, semicolons and "…" stay
		// where they are. `replace` also hands the position and the whole text to `say`, which
		// should therefore heed only its first argument.
		return { signature: `${nameOf(name)}(${names.replace(ARGUMENT, say)}`, description };
	});
}
