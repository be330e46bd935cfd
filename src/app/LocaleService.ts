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

function partOfNumber(wanted: 'decimal' | 'minusSign'): string {
	try {
		const parts = new Intl.NumberFormat(interfaceLanguage()).formatToParts(-1.5);
		const sign = parts.find(({ type }) => type === wanted)?.value ?? '';
		// Languages that are written from the right put invisible marks before it.
		return sign.replace(/\p{Cf}/gu, '');
	} catch {
		return '';
	}
}
