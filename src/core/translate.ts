/** Texts are written in English where they are used; here they find their translation. */

import { englishForm, readPluralRule } from './pluralRule';

/**
 * By the English text. A counted one has both of its English forms as its key, and all forms of its language as its value,
 * with "\0" between them; "\0plural-forms" says which is for which count.
 */
export type TranslationTable = Readonly<Record<string, string>>;

declare global {
	/** That of the page's language, once `loadLanguage` has it; none for English. */
	var LOCALIZATIONS: TranslationTable | undefined;
}

/** The user-interface text in the page's language. */
export function _(text: string): string {
	return translationOf(text) ?? text;
}

/** The text for so many things; "%n" in it stands for their number. */
export function _n(singular: string, plural: string, count: number): string {
	const forms = translationOf(`${singular}\0${plural}`)?.split('\0') ?? [];
	const formOf = readPluralRule(translationOf('\0plural-forms')) ?? englishForm;
	const text = forms[Math.min(formOf(count), forms.length - 1)];
	return (text || (count === 1 ? singular : plural)).replaceAll('%n', String(count));
}

/** A document may name a style "constructor". */
function translationOf(text: string): string | undefined {
	const table = globalThis.LOCALIZATIONS;
	return table && Object.hasOwn(table, text) ? table[text] : undefined;
}
