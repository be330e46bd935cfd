/** Which file of the first font has a letter. Clients fetch the files, and draw each run of text in one of them. */

import { createRequire } from 'node:module';

type Range = readonly [first: number, last: number];

/** "U+0000-00FF,U+0131" for each script. */
const written: Record<string, string> = createRequire(import.meta.url)('@fontsource/tinos/unicode.json');

/** In the order in which a canvas looks for a letter. */
export const scripts = [
	'latin',
	'latin-ext',
	'cyrillic',
	'cyrillic-ext',
	'greek',
	'greek-ext',
	'hebrew',
	'vietnamese',
];
const ranges = scripts.map((script): [script: string, ranges: Range[]] => [
	script,
	written[script].split(',').map((range) => {
		const [first, last = first] = range
			.replace('U+', '')
			.split('-')
			.map((digits) => Number.parseInt(digits, 16));
		return [first, last];
	}),
]);

const known = new Map<string, string>();

/** What no file has is drawn as with the first one: in whatever font there is. */
export function scriptOf(character: string): string {
	let script = known.get(character);
	if (!script) {
		const code = character.codePointAt(0)!;
		const has = (range: Range) => range[0] <= code && code <= range[1];
		script = ranges.find(([, all]) => all.some(has))?.[0] ?? scripts[0];
		known.set(character, script);
	}
	return script;
}
