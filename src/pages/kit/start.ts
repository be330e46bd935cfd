/** How each page of ours begins: its texts may be made while its modules load, so it speaks its language before. */

import { loadLanguage } from '../../core/language';
import './look';

/** The `lang` of the page's address, which some write as "undefined". */
export function languageOfPage(): string {
	const lang = new URLSearchParams(location.search).get('lang');
	return lang && lang !== 'undefined' ? lang : 'en-US';
}

export async function startPage(load: () => Promise<unknown>): Promise<void> {
	await loadLanguage(languageOfPage());
	await load();
}
