/** How numbers are written in the language of the user interface; `app.localeService`. */

import { app } from '../core/app';
import { Browser } from '../dom/Browser';

export class LocaleService {
	/** Empty when nobody knows. */
	getDecimalSeparator(): string {
		return partOfNumber('decimal');
	}

	getMinusSign(): string {
		return partOfNumber('minusSign');
	}
}

/** The language of the user interface, such as "pt-BR". The address of the page can ask for anything. */
export function interfaceLanguage(): string {
	return (app.UI.language.fromURL || Browser.lang).replaceAll('_', '-');
}

/** By language. Fields ask for them with each letter, and browsers take their time to find out. */
const numbers = new Map<string, Intl.NumberFormatPart[]>();

function partOfNumber(wanted: 'decimal' | 'minusSign'): string {
	const language = interfaceLanguage();
	try {
		const parts = numbers.get(language) ?? new Intl.NumberFormat(language).formatToParts(-1.5);
		numbers.set(language, parts);
		const sign = parts.find(({ type }) => type === wanted)?.value ?? '';
		// Languages that are written from the right put invisible marks before it.
		return sign.replace(/\p{Cf}/gu, '');
	} catch {
		return '';
	}
}
