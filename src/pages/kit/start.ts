/** How each page of ours begins: its texts may be made while its modules load, so it speaks its language before. */

import { loadLanguage } from '../../core/language';
import './look';

/** The `lang` of the page's address, which some write as "undefined". */
export function languageOfPage(otherwise = 'en-US'): string {
	const lang = new URLSearchParams(location.search).get('lang');
	return lang && lang !== 'undefined' ? lang : otherwise;
}

export async function startPage(load: () => Promise<unknown>, language = languageOfPage()): Promise<void> {
	await loadLanguage(language);
	await load();
}
