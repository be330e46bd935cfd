/** Names of countries and languages, which nobody has to translate: Node knows them. */

import { languages } from '../../server/languages.ts';
import { countryNames } from '../../src/control/signing/names.ts';

/** Chinese has no name for a country, and neither has Norwegian. */
const otherCodes = new Map([
	['zh-CN', 'zh-Hans'],
	['zh-TW', 'zh-Hant'],
	['nb-NO', 'nb'],
]);

interface Name {
	type: 'region' | 'language';
	code: string;
}

/** By their English names. */
export const names: ReadonlyMap<string, Name> = new Map<string, Name>([
	...[...countryNames].map(([code, name]): [string, Name] => [name, { type: 'region', code }]),
	...languages.map((language): [string, Name] => {
		const [name, tag] = language.split(';');
		const code = otherCodes.get(tag) ?? (name.includes('(') ? tag : tag.split('-')[0]);
		return [name, { type: 'language', code }];
	}),
]);

/** In the language of a table; nothing where Node doesn't know that one. */
export function nameIn(table: string, english: string): string | undefined {
	const { type, code } = names.get(english) ?? {};
	if (!type || !code) return;
	if (table === 'en-GB') return english;
	if (Intl.DisplayNames.supportedLocalesOf(table).length === 0) return;
	const options = { type, fallback: 'none', languageDisplay: 'standard' } as const;
	// "pt" alone is Brazilian there.
	const name = new Intl.DisplayNames(table === 'pt' ? 'pt-PT' : table, options).of(code);
	// In lists they stand alone.
	return name && name[0].toLocaleUpperCase(table) + name.slice(1);
}
