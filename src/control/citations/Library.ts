/** The library in which people keep their sources: a service elsewhere, which knows them by their key. */

import { app } from '../../core/app';

export interface LibraryItem {
	key: string;
	data: {
		title?: string;
		creators?: { firstName?: string; lastName?: string; name?: string }[];
		date?: string;
		/** Of a note, as markup. */
		note?: string;
	};
	/** As markup, in the style that was asked for. */
	citation?: string;
	bib?: string;
}

export interface LibraryAnswer {
	content: unknown;
	/** How many items there are, over all pages. */
	total: number;
}

/** The service's own address, unless the deployment has another one. */
const serviceAddress = () => window.zoteroUrl || 'https://api.zotero.org';

export class Library {
	private readonly cache = new Map<string, Promise<LibraryAnswer>>();

	/** `path` begins below the service's address. The key goes in a header: addresses end up in logs. */
	ask(path: string, apiKey: string, useCache: boolean): Promise<LibraryAnswer> {
		const known = useCache && this.cache.get(path);
		if (known) return known;
		const answer = request(serviceAddress() + path, apiKey);
		this.cache.set(path, answer);
		// The next call tries again.
		answer.catch(() => this.cache.delete(path));
		return answer;
	}
}

async function request(address: string, apiKey: string): Promise<LibraryAnswer> {
	const headers = { 'Zotero-API-Key': apiKey, 'Zotero-API-Version': '3' };
	// Wherever else it leads, the key isn't for there.
	const response = await fetch(address, { headers, redirect: 'error', referrerPolicy: 'no-referrer' });
	if (!response.ok) throw new Error(`The library has answered with the status ${response.status}`);
	return { content: await response.json(), total: Number(response.headers.get('Total-Results')) };
}

/** What isn't an item is left out. */
export function readItems(content: unknown): LibraryItem[] {
	if (!Array.isArray(content)) throw new Error('The library has answered with something else than items');
	const items = content.filter((item) => typeof item?.key === 'string' && item.data instanceof Object);
	if (items.length < content.length) app.console.warn('Passed over unreadable items of the library');
	return items;
}

/** What people would read of it. */
export function textOf(markup: unknown): string {
	const { body } = new DOMParser().parseFromString(String(markup ?? ''), 'text/html');
	return body.textContent.replace(/\s+/g, ' ').trim();
}

export function creatorsOf({ data: { creators } }: LibraryItem): string {
	if (!Array.isArray(creators)) return '';
	return creators.map((creator) => creator?.lastName ?? creator?.name ?? '').join(', ');
}
