/**
 * Lists that the backstage keeps in the browser: accounts, templates, favourites. Other windows change them too, so each
 * change begins with the list that is stored by then. A text that is no list isn't ours to replace.
 */

/** Of the cloud accounts in local storage. */
export const CLOUD_ACCOUNTS_KEY = 'druv.cloudAccounts';

/** What is no list counts as an empty one. Throws when the storage can't be read, or holds no JSON. */
export function readList(key: string): unknown[] {
	const stored: unknown = JSON.parse(localStorage.getItem(key) || '[]');
	return Array.isArray(stored) ? stored : [];
}

/** Throws, and changes nothing, when the list can't be read or the new one has no room. */
export function changeList(key: string, change: (all: unknown[]) => unknown[]): void {
	const stored: unknown = JSON.parse(localStorage.getItem(key) || '[]');
	if (!Array.isArray(stored)) throw new TypeError(`${key} holds no list.`);
	localStorage.setItem(key, JSON.stringify(change(stored)));
}

/** `id` of a stored record, whatever else is in it. */
export const hasId = (record: unknown, id: string): record is { id: string } =>
	typeof record === 'object' && record !== null && 'id' in record && record.id === id;

/** Also an element's id. */
export const newId = (): string => `own-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 8)}`;
