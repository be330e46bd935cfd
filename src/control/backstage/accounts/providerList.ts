/** The list of cloud services that the maker publishes. The browser keeps the last one that came. */

import { app } from '../../../core/app';
import * as providers from '../../../protocol/cloudProviders';
import builtInList from './builtInProviders.json';

const { fileKind, parseRemote, validate } = providers;

export const cacheKey = 'druv.cloudProviderList';

export function cached(storage: Pick<Storage, 'getItem'>): providers.CloudProviders | undefined {
	try {
		return validate(JSON.parse(storage.getItem(cacheKey) ?? 'null'));
	} catch {
		return undefined;
	}
}

/** Gives the new list when there is one. What goes wrong is logged, and the old one stays. */
export async function refresh(
	fetch: typeof window.fetch,
	storage: Pick<Storage, 'getItem' | 'setItem'>,
): Promise<providers.CloudProviders | undefined> {
	const fail = (reason: string) => {
		app.console.warn(`Cloud provider list: ${reason}, so the stored list stays`);
		return undefined;
	};
	const address = remoteUrl();
	let text: string;
	try {
		const answer = await fetch(address, { cache: 'no-cache' });
		if (!answer.ok) return fail(`${address} answered with HTTP status ${answer.status}`);
		text = await answer.text();
	} catch {
		return fail(`a network error stopped the download of ${address}`);
	}
	const list = parseRemote(text, fail);
	if (!list) return undefined;
	const stored = JSON.stringify({ kind: fileKind, providers: list.providers });
	try {
		if (storage.getItem(cacheKey) === stored) return undefined;
		storage.setItem(cacheKey, stored);
	} catch {
		return fail('the browser storage refused the list');
	}
	return list;
}

const remoteUrl = (): string => `${window.packageHost}/downloads/cloudproviders.json`;

export const CloudProviderList = {
	...providers,
	/** As it was published when this client was made. */
	builtInList: builtInList as unknown,
	cacheKey,
	cached,
	refresh,
	get remoteUrl() {
		return remoteUrl();
	},
};

declare global {
	interface Window {
		CloudProviderList?: typeof CloudProviderList;
	}
}

window.CloudProviderList = CloudProviderList;
