/** The translation tables in l10n/, and what each form of a counted text is for. */

import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { readPluralRule } from '../../src/core/pluralRule.ts';
import type { TranslationTable } from '../../src/core/translate.ts';
import { root, type Text } from './findTexts.ts';
import { inBritishEnglish, pluralRules } from './languages.ts';
import { nameIn } from './names.ts';

const RULE = '\0plural-forms';
const folder = join(root, 'l10n');

/** The texts of the client, those of its help, or what the document server says. */
export type Kind = 'client' | 'help' | 'server';

export interface Form {
	/** Its place among the forms of its text; nothing for a text that has only one. */
	at?: number;
	/** The first counts that it serves. */
	counts: number[];
}

/** Until a language is whole, its table lies where the page doesn't find it. */
export function fileOf(code: string, kind: Kind = 'client'): string {
	const name = kind === 'client' ? `${code}.json` : `${kind}/${code}.json`;
	const finished = join(folder, name);
	return existsSync(finished) || code === 'en-GB' ? finished : join(folder, 'begun', name);
}

export function readTable(code: string, kind?: Kind): Map<string, string> {
	const file = fileOf(code, kind);
	return new Map(existsSync(file) ? Object.entries<string>(JSON.parse(readFileSync(file, 'utf8'))) : []);
}

export function codesOfTables(): string[] {
	const files = [folder, join(folder, 'begun')].flatMap((path) =>
		existsSync(path) ? readdirSync(path) : [],
	);
	return files
		.filter((name) => name.endsWith('.json'))
		.map((name) => name.replace('.json', ''))
		.sort();
}

/** Only what the client looks up, with all that nobody has to write. */
export function writeTable(
	code: string,
	texts: Text[],
	table: ReadonlyMap<string, string>,
	kind?: Kind,
): void {
	const entries = new Map([[RULE, pluralRules[code]]]);
	for (const { key } of texts) {
		// Dots that stand apart from their word don't begin a line by themselves.
		const translation = (table.get(key) ?? writtenByItself(code, key))?.replace(/ (?=…|\.\.\.)/g, '\u00a0');
		if (!translation) continue;
		entries.set(key, translation);
		// Who asks for a counted text without a count gets its first form.
		const [singular, plural] = key.split('\0');
		if (plural) entries.set(singular, translation.split('\0')[0]);
	}
	const sorted: TranslationTable = Object.fromEntries([...entries].sort(([a], [b]) => (a < b ? -1 : 1)));
	const file = fileOf(code, kind);
	mkdirSync(dirname(file), { recursive: true });
	writeFileSync(file, `${JSON.stringify(sorted, null, '\t')}\n`);
}

export function writtenByItself(code: string, key: string): string | undefined {
	return nameIn(code, key) ?? (code === 'en-GB' ? inBritishEnglish(key) : undefined);
}

/** Those that some count has. Polish has one more, and nobody sees it. */
export function formsOf(code: string, { key }: Text): Form[] {
	if (!key.includes('\0')) return [{ counts: [] }];
	const rule = readPluralRule(pluralRules[code])!;
	const counts: number[][] = [];
	// Czech has a form for fractions alone.
	for (const count of [...Array(1000).keys(), 1.5]) {
		const form = rule(count);
		counts[form] ??= [];
		if (count % 1 === 0 || counts[form].length === 0) counts[form].push(count);
	}
	return counts.length === 1 ? [{ counts: counts[0] }] : counts.map((counts, at) => ({ at, counts }));
}

/** The entry of a text; that of a counted one has as many forms as the language's rule speaks of. */
export function joinForms(code: string, key: string, forms: string[]): string {
	if (!key.includes('\0')) return forms[0];
	const wanted = Number(/nplurals=(\d)/.exec(pluralRules[code])?.[1]);
	return Array.from({ length: wanted }, (_, at) => forms[at] ?? forms.at(-1)).join('\0');
}
