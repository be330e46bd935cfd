/** The languages that menus offer for a text. */

import { app } from '../../core/app';

/** More would make the menus too long. */
const MANY_LANGUAGES = 10;

export function languagesToOffer(): NonNullable<typeof app.languages> {
	const { languages = [], favouriteLanguages } = app;
	if (languages.length <= MANY_LANGUAGES) return languages;
	return languages.filter(({ iso }) => favouriteLanguages.includes(iso));
}

/** "Current_German (Germany)" is for what is selected, "Paragraph_" and "Default_" for more. */
export function languageCommand(choice: string): string {
	return `.vyx:LanguageStatus?Language:string=${encodeURIComponent(choice)}`;
}
