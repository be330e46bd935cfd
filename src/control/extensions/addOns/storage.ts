/** What add-ons keep in this browser: properties, which stay, and a cache, which gives way to all else. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';

/** Characters of all entries of all add-ons, with their keys. */
const CACHE_BUDGET = 1_000_000;
const CACHE = 'gas-cache:';

const found = (value: string | null) => ({ IsPresent: value !== null, Value: value ?? '' });

export function userPropertiesOf(extensionId: string) {
	const prefix = `gas-user-props:${extensionId}:`;
	const names = () => keysWith(prefix).map((key) => key.slice(prefix.length));
	const remove = (name: unknown) => localStorage.removeItem(`${prefix}${name}`);
	return {
		userPropGetProperty: (name: unknown) => found(localStorage.getItem(`${prefix}${name}`)),
		userPropSetProperty: (name: unknown, value: unknown) => keep(`${prefix}${name}`, String(value)),
		userPropDeleteProperty: remove,
		userPropGetKeys: names,
		userPropDeleteAll() {
			for (const name of names()) remove(name);
		},
	};
}

/** In a full storage the caches make room. Whoever loses something all the same is told. */
function keep(key: string, value: string): void {
	const caches = keysWith(CACHE).sort((a, b) => expiryOf(a) - expiryOf(b));
	while (!write(key, value)) {
		const next = caches.shift();
		if (next === undefined) {
			app.map.uiManager.showSnackbar(
				_('The storage of this browser is full. What the extension wanted to keep is lost.'),
			);
			throw new Error('The storage is full');
		}
		localStorage.removeItem(next);
	}
}

export function cacheOf(extensionId: string) {
	const keyOf = (scope: unknown, key: unknown) => `${CACHE}${extensionId}:${scope}:${key}`;
	return {
		cacheGet(scope: unknown, key: unknown) {
			const storageKey = keyOf(scope, key);
			if (expiryOf(storageKey) > Date.now()) return found(String(read(storageKey)?.v));
			localStorage.removeItem(storageKey);
			return found(null);
		},
		cachePut(scope: unknown, key: unknown, value: unknown, seconds: unknown) {
			const exp = Date.now() + Math.max(0, Number(seconds)) * 1000;
			storeGasCacheEntry(keyOf(scope, key), JSON.stringify({ v: String(value), exp }));
		},
		cacheRemove: (scope: unknown, key: unknown) => localStorage.removeItem(keyOf(scope, key)),
	};
}

/** What ends first makes room. An entry that fits nowhere isn't kept, nor is its old value. */
function storeGasCacheEntry(storageKey: string, text: string): void {
	const sizeOf = (key: string) => key.length + (localStorage.getItem(key)?.length ?? 0);
	const live = keysWith(CACHE)
		.filter((key) => key !== storageKey)
		.sort((a, b) => expiryOf(a) - expiryOf(b));
	while (live.length && !(expiryOf(live[0]) > Date.now())) localStorage.removeItem(live.shift()!);
	const size = storageKey.length + text.length;
	let used = live.reduce((sum, key) => sum + sizeOf(key), 0);
	while (used + size > CACHE_BUDGET || !write(storageKey, text)) {
		const next = live.shift();
		if (next === undefined) {
			localStorage.removeItem(storageKey);
			return;
		}
		used -= sizeOf(next);
		localStorage.removeItem(next);
	}
}

function write(key: string, value: string): boolean {
	try {
		localStorage.setItem(key, value);
		return true;
	} catch {
		return false;
	}
}

/** What can't be read has ended. */
function expiryOf(key: string): number {
	const { exp } = read(key) ?? {};
	return typeof exp === 'number' ? exp : 0;
}

function read(key: string): { v?: unknown; exp?: unknown } | null {
	try {
		return JSON.parse(localStorage.getItem(key) ?? 'null');
	} catch {
		return null;
	}
}

const keysWith = (prefix: string) => Object.keys(localStorage).filter((key) => key.startsWith(prefix));
