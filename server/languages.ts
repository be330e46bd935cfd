/** The languages that documents can be marked with: each is in one as a whole. */

import { argumentIn } from './messages/arguments';
import type { View } from './View';

export const languageStatus = '.vyx:LanguageStatus';

/** Names that people read, and the codes for them. */
export const languages = [
	'English (USA);en-US',
	'Afrikaans;af-ZA',
	'Albanian;sq-AL',
	'Arabic (Egypt);ar-EG',
	'Basque;eu-ES',
	'Bulgarian;bg-BG',
	'Catalan;ca-ES',
	'Chinese (simplified);zh-CN',
	'Chinese (traditional);zh-TW',
	'Croatian;hr-HR',
	'Czech;cs-CZ',
	'Danish;da-DK',
	'Dutch (Netherlands);nl-NL',
	'English (Australia);en-AU',
	'English (UK);en-GB',
	'Estonian;et-EE',
	'Finnish;fi-FI',
	'French (Canada);fr-CA',
	'French (France);fr-FR',
	'German (Austria);de-AT',
	'German (Germany);de-DE',
	'German (Switzerland);de-CH',
	'Greek;el-GR',
	'Hebrew;he-IL',
	'Hindi;hi-IN',
	'Hungarian;hu-HU',
	'Icelandic;is-IS',
	'Irish;ga-IE',
	'Italian;it-IT',
	'Japanese;ja-JP',
	'Korean;ko-KR',
	'Latvian;lv-LV',
	'Lithuanian;lt-LT',
	'Norwegian (Bokmål);nb-NO',
	'Polish;pl-PL',
	'Portuguese (Brazil);pt-BR',
	'Portuguese (Portugal);pt-PT',
	'Romanian;ro-RO',
	'Serbian;sr-RS',
	'Slovak;sk-SK',
	'Slovenian;sl-SI',
	'Spanish (Mexico);es-MX',
	'Spanish (Spain);es-ES',
	'Swedish (Sweden);sv-SE',
	'Turkish;tr-TR',
	'Ukrainian;uk-UA',
	'Vietnamese;vi-VN',
	'Welsh;cy-GB',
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
