/** Which language a page speaks. Every page of ours begins with it, as texts may be made while its modules load. */

import { console } from './console';
import { tableCodeOf } from './tableCode';
import type { TranslationTable } from './translate';

declare global {
	interface StringConstructor {
		/** The page's language as `Intl` takes it, such as "pt-BR"; none on an English page, where dates follow the browser. */
		locale?: string;
	}
}

type Tables = Readonly<Record<string, () => Promise<TranslationTable>>>;

const finished: Tables = import.meta.glob<TranslationTable>('../../l10n/*.json', { import: 'default' });
/** Half a language is shown only to those who write it. */
const begun: Tables = import.meta.env.VITE_BEGUN_LANGUAGES
	? import.meta.glob<TranslationTable>('../../l10n/begun/*.json', { import: 'default' })
	: {};
const tables = new Map(
	Object.entries({ ...begun, ...finished }).map(([path, load]) => [/([\w-]+)\.json$/.exec(path)?.[1], load]),
);

const writtenFromTheRight = new Set(['ar', 'he']);

/**
 * Has the page speak the language, as far as there is one of that name; else English. Whatever translates is imported
 * only once this is done.
 */
export async function loadLanguage(tag: string): Promise<void> {
	const code = tableCodeOf(tag);
	const load = tables.get(code);
	if (!load) return;
	const root = document.documentElement;
	String.locale = localeOf(tag);
	root.lang = String.locale;
	// At once, so that nothing changes its side later.
	if (writtenFromTheRight.has(code)) root.dir = 'rtl';
	try {
		globalThis.LOCALIZATIONS = await load();
	} catch (error) {
		console.error(`The texts in "${code}" can't be had`, error);
		String.locale = undefined;
		root.lang = 'en';
		root.removeAttribute('dir');
	}
}

/** Servers also write "pt_BR", which `Intl` refuses, and the address of a page may ask for anything. */
function localeOf(tag: string): string {
	try {
		return Intl.getCanonicalLocales(tag.replaceAll('_', '-'))[0] ?? 'en';
	} catch {
		return 'en';
	}
}
