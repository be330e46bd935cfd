/** What sets the languages apart that the client speaks, beside English. */

/** Some share their rule for counts. */
const one = 'nplurals=1; plural=0;';
const notOne = 'nplurals=2; plural=n != 1;';
const aboveOne = 'nplurals=2; plural=n > 1;';
const slavic =
	'nplurals=3; plural=(n%10==1 && n%100!=11 ? 0 : n%10>=2 && n%10<=4 && (n%100<10 || n%100>=20) ? 1 : 2);';

/** For each table the rule by which counted texts have their form. */
export const pluralRules: Readonly<Record<string, string>> = {
	ar: 'nplurals=6; plural=n==0 ? 0 : n==1 ? 1 : n==2 ? 2 : n%100>=3 && n%100<=10 ? 3 : n%100>=11 ? 4 : 5;',
	bg: notOne,
	ca: notOne,
	cs: 'nplurals=4; plural=(n == 1 && n % 1 == 0) ? 0 : (n >= 2 && n <= 4 && n % 1 == 0) ? 1: (n % 1 != 0 ) ? 2 : 3;',
	cy: 'nplurals=6; plural=(n==0) ? 0 : (n==1) ? 1 : (n==2) ? 2 : (n==3) ? 3 :(n==6) ? 4 : 5;',
	da: notOne,
	de: notOne,
	el: notOne,
	'en-GB': notOne,
	eo: notOne,
	es: notOne,
	eu: notOne,
	fi: notOne,
	fr: aboveOne,
	ga: 'nplurals=5; plural=n==1 ? 0 : n==2 ? 1 : (n>2 && n<7) ? 2 :(n>6 && n<11) ? 3 : 4;',
	gl: notOne,
	he: 'nplurals=4; plural=(n == 1) ? 0 : ((n == 2) ? 1 : ((n > 10 && n % 10 == 0) ? 2 : 3));',
	hr: slavic,
	hu: notOne,
	hy: aboveOne,
	id: one,
	is: 'nplurals=2; plural=n % 10 != 1 || n % 100 == 11;',
	it: notOne,
	ja: one,
	kk: notOne,
	ko: one,
	lo: one,
	lt: 'nplurals=3; plural=(n%10==1 && n%100!=11 ? 0 : n%10>=2 && (n%100<10 || n%100>=20) ? 1 : 2);',
	nb: notOne,
	nl: notOne,
	nn: notOne,
	oc: aboveOne,
	pl: 'nplurals=4; plural=(n==1 ? 0 : (n%10>=2 && n%10<=4) && (n%100<12 || n%100>14) ? 1 : n!=1 && (n%10>=0 && n%10<=1) || (n%10>=5 && n%10<=9) || (n%100>=12 && n%100<=14) ? 2 : 3);',
	pt: aboveOne,
	'pt-BR': aboveOne,
	ro: 'nplurals=3; plural=n==1 ? 0 : (n==0 || (n%100 > 0 && n%100 < 20)) ? 1 : 2;',
	ru: slavic,
	sk: 'nplurals=3; plural=((n==1) ? 0 : (n>=2 && n<=4) ? 1 : 2);',
	sl: 'nplurals=4; plural=n%100==1 ? 0 : n%100==2 ? 1 : n%100==3 || n%100==4 ? 2 : 3;',
	sq: notOne,
	sv: notOne,
	tr: aboveOne,
	uk: slavic,
	vi: one,
	'zh-CN': one,
	'zh-TW': one,
};

/** The letters of those that aren't written in Latin ones, as Unicode calls them. */
const scripts: Readonly<Record<string, string[]>> = {
	ar: ['Arabic'],
	bg: ['Cyrillic'],
	el: ['Greek'],
	he: ['Hebrew'],
	hy: ['Armenian'],
	ja: ['Hiragana', 'Katakana', 'Han'],
	kk: ['Cyrillic'],
	ko: ['Hangul'],
	lo: ['Lao'],
	ru: ['Cyrillic'],
	uk: ['Cyrillic'],
	'zh-CN': ['Han'],
	'zh-TW': ['Han'],
};

/** Finds a letter that the language doesn't have. Names such as PDF have Latin ones everywhere. */
export function strangeLetter(table: string, text: string): string | undefined {
	const own = (scripts[table] ?? []).map((name) => `\\p{scx=${name}}`).join('');
	return new RegExp(`(?=\\p{L})[^\\p{scx=Latin}\\p{scx=Common}${own}]`, 'u').exec(text)?.[0];
}

/** A word with letters of two alphabets that look alike, such as a Latin "a" in a Russian one. */
export function mixedWord(text: string): string | undefined {
	const words = text.match(/\p{L}+/gu) ?? [];
	const alike = /[\p{sc=Cyrillic}\p{sc=Greek}]/u;
	return words.find((word) => alike.test(word) && /\p{sc=Latin}/u.test(word));
}

/** What British people spell in another way. Words that end or go on otherwise are meant too. */
const british: [RegExp, string][] = [
	[/(col|behavi|fav|neighb|hon|lab|flav|hum|harb)or(?!at)/gi, '$1our'],
	[/\b(?!size|resize|prize|seize|capsize)(\w+)iz(?=e|ing|ation)/gi, '$1is'],
	[/(analy|paraly|cataly)z/gi, '$1s'],
	[/(cent)er(?=ed|ing)/gi, '$1r'],
	[/\b(cent|lit|fib|(?:kilo|centi|milli)?met)er(?=s?\b)/gi, '$1re'],
	[/(dial|catal)og(?!u)/gi, '$1ogue'],
	[/gray/g, 'grey'],
	[/Gray/g, 'Grey'],
	[/(cancel|label|travel|model|signal)(?=ed|ing)/gi, '$1l'],
	[/(licen|defen|offen)se\b/gi, '$1ce'],
];

export function inBritishEnglish(text: string): string {
	// Not in placeholders, tags and addresses.
	return text
		.split(/(\{\w+\}|<[^>]*>|https?:\S+|\b[\w-]+\.[a-z]{2,4}\b)/)
		.map((part, at) => (at % 2 ? part : british.reduce((text, [from, to]) => text.replace(from, to), part)))
		.join('');
}
