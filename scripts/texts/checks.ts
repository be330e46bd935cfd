/** What is wrong with a translation, and what deserves a look. */

import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root, type Text } from './findTexts.ts';
import { mixedWord, strangeLetter } from './languages.ts';
import { names } from './names.ts';
import type { Form } from './tables.ts';

const placeholders = /%\d|%n|%[A-Z]{2,}%?|\{\w+\}/g;
const tags = /<[^>]+>/g;

/** Why a translation can't be taken. `english` is the text, or the form of it that speaks of several. */
export function faultIn(
	code: string,
	english: string,
	translation: string,
	{ counts }: Form,
): string | undefined {
	if (!translation.trim()) return 'it is empty';
	const found = (text: string) => (text.match(placeholders) ?? []).sort();
	const wanted = found(english);
	const given = found(translation);
	// Where the form is for one count only, it may say that in words.
	const mayLack = counts.length === 1 ? ['%n'] : [];
	const lost = without(wanted, [...given, ...mayLack]);
	if (lost.length > 0)
		return `it lacks ${lost.join(' ')}${lost.includes('%n') ? `, and is for ${listCounts(counts)}` : ''}`;
	const added = without(given, wanted);
	if (added.length > 0) return `it has ${added.join(' ')}, which nobody fills in`;
	if (String(english.match(tags)) !== String(translation.match(tags))) return 'its tags are others';
	const words = translation.replace(placeholders, ' ').replace(tags, ' ');
	const strange = strangeLetter(code, words);
	if (strange && !english.includes(strange)) return `the language has no "${strange}"`;
	const mixed = mixedWord(words);
	if (mixed) return `"${mixed}" has letters of two alphabets`;
}

/** What the help calls otherwise than the interface, where people look for it. */
export function otherName(
	names: ReadonlyMap<string, string>,
	english: string,
	translation: string,
): string | undefined {
	for (const [, name] of english.matchAll(/<span class="ui">([^<]+)</g)) {
		const shown = names.get(name) ?? names.get(`${name}...`)?.replace(/(\.\.\.|…+)$/, '');
		if (shown && !translation.includes(`<span class="ui">${shown}<`)) return `"${name}" is called "${shown}"`;
	}
}

function without(texts: string[], taken: string[]): string[] {
	const left = [...taken];
	return texts.filter((text) => {
		const at = left.indexOf(text);
		if (at >= 0) left.splice(at, 1);
		return at < 0;
	});
}

/** "1, 21, 31 …" */
export function listCounts(counts: number[]): string {
	return `${counts.slice(0, 3).join(', ')}${counts.length > 3 ? ' …' : ''}`;
}

/** By the English word, what it is called in the language; several words with " / " between them. */
function readTerms(code: string): [string, string][] {
	const file = join(root, 'l10n/terms', `${code}.json`);
	return existsSync(file) ? Object.entries(JSON.parse(readFileSync(file, 'utf8')).terms ?? {}) : [];
}

/** What may be right and often isn't: a line for each, with the text's number. */
export function listForALook(code: string, texts: Text[], table: ReadonlyMap<string, string>): string[] {
	const looks: string[] = [];
	const inFiles = new Map<string, string>();
	// "Slide Show" before "Slide", which is no word of it.
	const terms = readTerms(code).sort(([a], [b]) => b.length - a.length);
	texts.forEach(({ key, places }, at) => {
		const translation = table.get(key);
		if (!translation || names.has(key)) return;
		const look = (why: string) =>
			looks.push(`${at + 1} ${key.split('\0')[0]} → ${translation.split('\0')[0]}: ${why}`);
		const isLabel = places.some((place) => /^\w*(Tabs?|Menus?|Items)\.ts/.test(place));
		if (isLabel && translation.length > 12 && translation.length > 1.5 * key.length) look('long');
		if (translation === key && /\p{L}+ \p{L}+ \p{L}+/u.test(key)) look('still English');
		if (/(\.\.\.|…)$/.test(key) && !/(\.\.\.|…+)$/.test(translation))
			look('it opens a dialog, and ends in dots');
		let rest = key;
		for (const [english, settled] of terms) {
			const others = rest.replace(new RegExp(`\\b${english}s?\\b`, 'gi'), '');
			if (others === rest) continue;
			rest = others;
			// The end of a word changes with its place in a sentence.
			const stems = settled
				.split(' / ')
				.map((word) => word.slice(0, Math.max(3, Math.ceil(word.length * 0.6))));
			const has = (stem: string) => withoutMarks(translation).includes(withoutMarks(stem));
			if (!stems.some(has)) look(`"${english}" was settled to be "${settled}"`);
		}
		const files = [...new Set(places.map((place) => place.split(':')[0]))];
		const placeIn = (file: string) => `${file}\n${plain(translation)}`;
		const other = files
			.map((file) => inFiles.get(placeIn(file)))
			.find((text) => text && plain(text) !== plain(key));
		if (other) look(`reads like "${other}" in the same place`);
		for (const file of files) inFiles.set(placeIn(file), key);
	});
	return looks;
}

/** The same for "Format Cells..." and "Format cells", and for one thing and several. */
function plain(text: string): string {
	return text
		.toLowerCase()
		.replace('&', 'and')
		.replace(/[^\p{L}\p{N}%{}]/gu, '')
		.replace(/s$/, '');
}

/** "blatter" for "Blätter". */
function withoutMarks(text: string): string {
	return text.toLowerCase().normalize('NFD').replace(/\p{M}/gu, '');
}
