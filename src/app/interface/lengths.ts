/** How people measure: in inches or in centimetres, after the language of the page. */

import { hasInches as isMeasuredInInches } from '../../protocol/lengths';

/** A format for lengths in inches. */
export function lengthFormat(maximumFractionDigits = 1): (inches: number) => string {
	const { format } = numberFormat(languageOfPage(), maximumFractionDigits);
	const inInches = hasInches();
	return (inches) => (inInches ? `${format(inches)}"` : `${format(inches * 2.54)} cm`);
}

export function hasInches(): boolean {
	return isMeasuredInInches(languageOfPage());
}

function languageOfPage(): string {
	return window.vexaParams.get('lang') || 'en-US';
}

function numberFormat(language: string, maximumFractionDigits: number): Intl.NumberFormat {
	const options = { maximumFractionDigits };
	try {
		return new Intl.NumberFormat(language, options);
	} catch {
		// The page's address may name anything as its language.
		return new Intl.NumberFormat('en', options);
	}
}
