/*
 * Runs each plural expression twice over the same counts, through the parser and as plain
 * JavaScript, and wants equal numbers. Malformed expressions must give undefined and not throw.
 */
import { expect, test } from 'vitest';
import { readPluralRule } from './pluralRule';

/**
 * These lie on both sides of the rules' borders: 11 and 21 both end in 1 but differ in n%100, and
 * 1.5 reaches the branches for n % 1 != 0.
 */
const counts = [0, 1, 2, 3, 5, 6, 7, 11, 12, 20, 21, 22, 101, 102, 103, 111, 1.5];

/** The rules of our languages. The operators mean the same in scripts, and so does the order in which they bind. */
test.each([
	'0',
	'n != 1',
	'n > 1',
	'n % 10 != 1 || n % 100 == 11',
	'n==0 ? 0 : n==1 ? 1 : n==2 ? 2 : n%100>=3 && n%100<=10 ? 3 : n%100>=11 ? 4 : 5',
	'(n == 1 && n % 1 == 0) ? 0 : (n >= 2 && n <= 4 && n % 1 == 0) ? 1: (n % 1 != 0 ) ? 2 : 3',
	'(n==0) ? 0 : (n==1) ? 1 : (n==2) ? 2 : (n==3) ? 3 :(n==6) ? 4 : 5',
	'n==1 ? 0 : n==2 ? 1 : (n>2 && n<7) ? 2 :(n>6 && n<11) ? 3 : 4',
	'(n == 1) ? 0 : ((n == 2) ? 1 : ((n > 10 && n % 10 == 0) ? 2 : 3))',
	'(n%10==1 && n%100!=11 ? 0 : n%10>=2 && n%10<=4 && (n%100<10 || n%100>=20) ? 1 : 2)',
	'(n%10==1 && n%100!=11 ? 0 : n%10>=2 && (n%100<10 || n%100>=20) ? 1 : 2)',
	'n==1 ? 0 : (n==0 || (n%100 > 0 && n%100 < 20)) ? 1 : 2',
	'((n==1) ? 0 : (n>=2 && n<=4) ? 1 : 2)',
	'(n==1 ? 0 : (n%10>=2 && n%10<=4) && (n%100<12 || n%100>14) ? 1 : n!=1 && (n%10>=0 && n%10<=1) || (n%10>=5 && n%10<=9) || (n%100>=12 && n%100<=14) ? 2 : 3)',
	'n%100==1 ? 0 : n%100==2 ? 1 : n%100==3 || n%100==4 ? 2 : 3',
	// Of extensions.
	'!!n + 2 * !(n - 3)',
])('%s', (expression) => {
	const rule = readPluralRule(`nplurals=6; plural=${expression};`);
	// The parser's comparisons give 0 or 1, so the booleans of JavaScript are turned into numbers
	// too.
	const meant = new Function('n', `return Number(${expression})`);
	expect(counts.map((count) => rule?.(count))).toEqual(counts.map((count) => meant(count)));
});

// The last one nests so deep that the parser's recursion exhausts the stack; that error is caught
// as well.
test.each(['(n', 'n n', 'n +', 'alert(1)', 'n = 1', '-1', '1.5', '', '('.repeat(1e5)])(
	'no rule: "%s"',
	(expression) => {
		expect(readPluralRule(`nplurals=2; plural=${expression};`)).toBeUndefined();
	},
);
