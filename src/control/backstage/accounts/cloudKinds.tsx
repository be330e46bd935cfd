/** Which cloud services people can choose, what they are called, and the pictures of services and accounts. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import {
	type CloudProviderFile,
	isObject,
	isValidKind,
	otherKind,
	parseProviderFile,
	validate,
} from '../../../protocol/cloudProviders';
import './accounts.css';
import { CloudProviderList } from './providerList';

export interface CloudKindEntry {
	kind: string;
	label: string;
	/** Its picture is in the brand's style sheet. */
	isBrand: boolean;
	logo?: string;
	logoDark?: string;
}

declare global {
	interface Window {
		/** A brand's own services. With such a list no others are on offer. */
		brandCloudProviders?: unknown;
		BackstageCloudKinds?: typeof BackstageCloudKinds;
	}
}

/** By account, in the order of the accounts. */
let providerFiles = new Map<string, CloudProviderFile>();

export const isBranded = (): boolean => Array.isArray(window.brandCloudProviders);

/** Before the first list has come, a kind that isn't on offer can still be one. */
export const isListKnown = (): boolean => isBranded() || cachedList() !== undefined;

/** All that are on offer, in their order. */
export function list(): CloudKindEntry[] {
	const entries = isBranded() ? brandEntries() : publishedEntries();
	return [...entries, { kind: otherKind, label: _('Other'), isBrand: false }];
}

const entryOf = (kind: string): CloudKindEntry | undefined => list().find((entry) => entry.kind === kind);

export const offeredKind = (kind: string): string => entryOf(kind)?.kind ?? otherKind;

/** What a new account begins with. */
export const defaultKind = (): string => list()[0].kind;

export const label = (kind: string): string => entryOf(kind)?.label ?? _('Other');

function cachedList() {
	try {
		return CloudProviderList.cached(localStorage);
	} catch {
		// Some browsers give no storage to the page.
		return undefined;
	}
}

function brandEntries(): CloudKindEntry[] {
	return (window.brandCloudProviders as unknown[]).flatMap((entry) => {
		if (!isObject(entry) || !isValidKind(entry.kind) || entry.kind === otherKind) return [];
		const { kind, label } = entry;
		return [{ kind, label: typeof label === 'string' && label ? label : kind, isBrand: true }];
	});
}

/** The first one of a kind counts. `onLeftOut` hears of others that say something else. */
function publishedEntries(onLeftOut?: (account: string, kind: string) => void): CloudKindEntry[] {
	const published = cachedList() ?? validate(CloudProviderList.builtInList);
	const entries = published?.providers.map(asEntry) ?? [];
	for (const [account, { providers }] of providerFiles) {
		for (const entry of providers.map(asEntry)) {
			const first = entries.find(({ kind }) => kind === entry.kind);
			if (!first) entries.push(entry);
			else if (JSON.stringify(first) !== JSON.stringify(entry)) onLeftOut?.(account, entry.kind);
		}
	}
	return entries;
}

const asEntry = ({ hasSyncClient: _unused, ...provider }: CloudProviderFile['providers'][number]) => ({
	...provider,
	isBrand: false,
});

// --- Pictures

export function icon(kind: string, className: string): HTMLElement {
	const entry = entryOf(kind);
	const brand = entry?.isBrand ? ` backstage-cloud-icon-${kind} backstage-cloud-brand-icon` : '';
	return pictures(`${className} backstage-cloud-icon${brand}`, entry);
}

/** Some servers have a picture of their own. */
export function accountIcon(accountId: string, kind: string, className: string): HTMLElement {
	const server = providerFiles.get(accountId)?.server;
	return server ? pictures(`${className} backstage-cloud-icon`, server) : icon(kind, className);
}

function pictures(className: string, { logo, logoDark }: { logo?: string; logoDark?: string } = {}) {
	return (
		<span class={logo ? `${className} has-logo` : className} aria-hidden="true">
			{logo && <img src={logo} alt="" draggable="false" />}
			{logo && logoDark && <img src={logoDark} alt="" draggable="false" class="backstage-cloud-logo-dark" />}
		</span>
	);
}

// --- New lists

/** `reply` has texts of provider files by account. */
export function replaceProviderFiles(reply: unknown, accountIds: readonly string[]): void {
	const texts = Array.isArray(reply) ? reply : [];
	providerFiles = new Map();
	for (const id of accountIds) {
		const found = texts.find(
			(each) => isObject(each) && each.account === id && typeof each.text === 'string',
		);
		const file = parseProviderFile(found?.text ?? '', (reason) => warn(id, `${reason}, so it is ignored`));
		if (file) providerFiles.set(id, file);
	}
	warnOfLeftOut();
}

function warnOfLeftOut(): void {
	if (isBranded()) return;
	publishedEntries((account, kind) =>
		warn(account, `the list already has the kind ${kind}, so that provider is ignored`),
	);
}

function warn(account: string, text: string): undefined {
	app.console.warn(`Cloud provider file of account ${account}: ${text}`);
}

/** Whether other services are on offer now. */
export async function refreshList(): Promise<boolean> {
	if (isBranded()) return false;
	let storage: Storage;
	try {
		storage = localStorage;
	} catch {
		return false;
	}
	const hasChanged = (await CloudProviderList.refresh(window.fetch.bind(window), storage)) !== undefined;
	if (hasChanged) warnOfLeftOut();
	return hasChanged;
}

export const BackstageCloudKinds = {
	isValidKind,
	list,
	offeredKind,
	defaultKind,
	label,
	isBranded,
	isListKnown,
	icon,
	accountIcon,
	replaceProviderFiles,
	refreshList,
};

window.BackstageCloudKinds = BackstageCloudKinds;
