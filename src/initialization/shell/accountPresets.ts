/**
 * The Qt shell keeps the files that come with a cloud account: its list of providers, and its templates. The
 * page fetches what the shell lacks, in the background. Nothing of it reaches the user or the document.
 */

import { app } from '../../core/app';
import { toBase64 } from '../../core/base64';
import type { Bridge, StreamRequest } from '../nativeShell';
import { askShell, messageOf } from './bridge';

/** What one call of the bridge carries. */
export const accountPresetPieceBytes = 92160;
const accountProviderFileMaxBytes = 524288;
const accountPresetMaxBytes = 32 * 1024 * 1024;
const tooLarge = 'the file is larger than the limit';

const lists = [
	{ name: 'shared', stream: 'sharedSettings' },
	{ name: 'user', stream: 'userSettings' },
] as const;

type List = (typeof lists)[number];

interface Group {
	name: string;
	/** In bytes, for each file. */
	limit: number;
	firstOnly?: boolean;
}

const template: Group = { name: 'template', limit: accountPresetMaxBytes };

const accountPresetGroups: Record<List['name'], Group[]> = {
	shared: [{ name: 'cloudproviders', limit: accountProviderFileMaxBytes, firstOnly: true }, template],
	user: [template],
};

interface Entry {
	uri: string;
	/** The version of the file. */
	stamp: string;
}

export interface PresetOperations {
	/** Gives the address to download from. */
	fetchStream(request: StreamRequest): Promise<string>;
	download(address: string, limit: number): Promise<Uint8Array>;
	/** Gives the addresses of the files that the shell lacks. */
	applyList(list: string, group: string, entries: string): Promise<string[]>;
	storePart(list: string, group: string, uri: string, offset: number, piece: string): Promise<boolean>;
	finishFile(list: string, group: string, uri: string, stamp: string): Promise<boolean>;
}

export function _druvSyncAccountPresets(): void {
	const { ThisIsTheQtApp, bridge, collab } = window;
	if (!ThisIsTheQtApp || !bridge?.applyAccountPresetList) return;
	const { applyAccountPresetList, storeAccountPresetPart, finishAccountPresetFile } =
		bridge as Required<Bridge>;
	void syncAccountPresets({
		fetchStream: (request) => collab!.fetchStream(request),
		download,
		async applyList(...values) {
			const answer = await askShell((shell, done) => applyAccountPresetList.call(shell, ...values, done));
			return answer ? JSON.parse(answer) : [];
		},
		storePart: async (...values) =>
			(await askShell((shell, done) => storeAccountPresetPart.call(shell, ...values, done))) === 'true',
		finishFile: async (...values) =>
			(await askShell((shell, done) => finishAccountPresetFile.call(shell, ...values, done))) === 'true',
	});
}

/** Never fails. */
export async function syncAccountPresets(deps: PresetOperations): Promise<void> {
	for (const list of lists) {
		try {
			await syncAccountPresetList(deps, list);
		} catch (failure) {
			app.console.warn(`Account presets: the ${list.name} list failed: ${messageOf(failure)}`);
		}
	}
}

async function syncAccountPresetList(deps: PresetOperations, { name, stream }: List): Promise<void> {
	const bytes = await deps.download(await deps.fetchStream({ stream }), accountPresetMaxBytes);
	const settings: unknown = JSON.parse(new TextDecoder().decode(bytes));
	if (typeof settings !== 'object' || !settings || Array.isArray(settings)) {
		throw new Error('the settings list is not a JSON object');
	}
	for (const group of accountPresetGroups[name]) {
		const entries = readEntries((settings as Record<string, unknown>)[group.name]);
		await syncAccountPresetGroup(deps, name, group, group.firstOnly ? entries.slice(0, 1) : entries);
	}
}

function readEntries(entries: unknown): Entry[] {
	if (!Array.isArray(entries)) return [];
	return entries
		.filter((entry) => typeof entry?.uri === 'string')
		.map(({ uri, stamp }) => ({ uri, stamp: String(stamp ?? '') }));
}

async function syncAccountPresetGroup(
	deps: PresetOperations,
	list: string,
	group: Group,
	entries: Entry[],
): Promise<void> {
	const wanted = await deps.applyList(list, group.name, JSON.stringify(entries));
	for (const entry of entries) {
		if (wanted.includes(entry.uri)) await syncAccountPresetFile(deps, list, group, entry);
	}
}

/** A file that fails doesn't stop the others. */
async function syncAccountPresetFile(
	deps: PresetOperations,
	list: string,
	group: Group,
	entry: Entry,
): Promise<void> {
	const file = `Account presets: a file of the ${list} list`;
	try {
		const request = { stream: 'settingsFile', list, group: group.name, uri: entry.uri } as const;
		const bytes = await deps.download(await deps.fetchStream(request), group.limit);
		// The download knows only the length that the server announced.
		if (bytes.length > group.limit) throw new Error(tooLarge);
		if (!(await storeAccountPresetFile(deps, list, group.name, entry, bytes))) {
			app.console.warn(`${file} was not stored`);
		}
	} catch (failure) {
		app.console.warn(`${file} failed: ${messageOf(failure)}`);
	}
}

/** One piece after another, so that other calls of the bridge come between them. An empty file is one too. */
async function storeAccountPresetFile(
	deps: PresetOperations,
	list: string,
	group: string,
	{ uri, stamp }: Entry,
	bytes: Uint8Array,
): Promise<boolean> {
	let offset = 0;
	do {
		const piece = toBase64(bytes.subarray(offset, offset + accountPresetPieceBytes));
		if (!(await deps.storePart(list, group, uri, offset, piece))) return false;
		offset += accountPresetPieceBytes;
	} while (offset < bytes.length);
	return deps.finishFile(list, group, uri, stamp);
}

async function download(address: string, limit: number): Promise<Uint8Array> {
	const response = await fetch(address);
	if (!response.ok) throw new Error(`HTTP ${response.status}`);
	if (Number(response.headers.get('Content-Length')) > limit) {
		await response.body?.cancel();
		throw new Error(tooLarge);
	}
	return new Uint8Array(await response.arrayBuffer());
}
