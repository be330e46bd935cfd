/** The languages that menus offer for a text. */

import { app } from '../../core/app';

/** More would make the menus too long. */
const MANY_LANGUAGES = 10;

/** Sorted by the names that the user sees. Browsers take long to learn how, so it isn't done before somebody looks. */
export function languagesToOffer(): NonNullable<typeof app.languages> {
	const { languages = [], favouriteLanguages } = app;
	const isShort = languages.length <= MANY_LANGUAGES;
	const offered = languages.filter(({ iso }) => isShort || favouriteLanguages.includes(iso));
	const { compare } = new Intl.Collator(String.locale);
	return offered.sort((a, b) => compare(a.translated, b.translated));
}

/** "Current_German (Germany)" is for what is selected, "Paragraph_" and "Default_" for more. */
export function languageCommand(choice: string): string {
	return `.vyx:LanguageStatus?Language:string=${encodeURIComponent(choice)}`;
}
