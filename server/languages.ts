/** The languages that documents can be marked with: each is in one as a whole. */

import { argumentIn } from './messages/arguments';
import type { View } from './View';

export const languageStatus = '.vyx:LanguageStatus';

/** Names that people read, and the codes for them. */
export const languages = [
	'English (USA);en-US',
	'English (UK);en-GB',
	'French (France);fr-FR',
	'German (Germany);de-DE',
	'Italian;it-IT',
	'Polish;pl-PL',
	'Spanish (Spain);es-ES',
];

/** What stands in the place of a language. */
const choices = new Map([
	['LANGUAGE_NONE', '[None];'],
	['RESET_LANGUAGES', languages[0]],
]);

/** "Current_German (Germany)" says first what it is for. */
export function setLanguage({ document, history }: View, args: unknown): boolean {
	history.checkRight();
	const name = String(argumentIn(args, 'Language')).replace(/^[^_]*_/, '');
	const language = choices.get(name) ?? languages.find((language) => language.startsWith(`${name};`));
	if (language) document.language = language;
	return language !== undefined;
}
