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

function partOfNumber(wanted: 'decimal' | 'minusSign'): string {
	const language = (app.UI.language.fromURL || Browser.lang).replaceAll('_', '-');
	try {
		const parts = new Intl.NumberFormat(language).formatToParts(-1.5);
		const sign = parts.find(({ type }) => type === wanted)?.value ?? '';
		// Languages that are written from the right put invisible marks before it.
		return sign.replace(/\p{Cf}/gu, '');
	} catch {
		// The address of the page can ask for anything.
		return '';
	}
}
