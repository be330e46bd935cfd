/** What a person has set that counts in every document: their words, their assistant, how documents behave. */

import {
	readVersionSettings,
	VERSION_SETTINGS,
	type VersionSettings,
} from '../../src/protocol/versionSettings';
import { allowsHost } from '../assistant/allowedHosts';
import type { Provider } from '../assistant/provider';
import type { UserSettings } from './UserSettings';
import type { Words } from './words';

/** The first line of a book says when its words are mistakes. */
export function wordsOf(user: string, { files }: UserSettings): Words {
	const [known, wrong] = [new Set<string>(), new Set<string>()];
	for (const { uri } of files.list(user).wordbook ?? []) {
		const lines = (files.read(user, uri)?.toString() ?? '')
			.split('\n')
			.map((line) => line.trim().toLowerCase());
		const isOfExceptions = lines[0] === 'exceptions';
		for (const word of lines.slice(Number(isOfExceptions))) {
			if (word) (isOfExceptions ? wrong : known).add(word);
		}
	}
	return { known, wrong };
}

/** Nothing as long as it isn't whole, or the server may not call it. */
export function providerOf(user: string, { view }: UserSettings): Provider | undefined {
	const { aiProviderURL: address, aiProviderModel: model } = view.of(user);
	const key = view.secretOf(user, 'aiProviderAPIKey');
	if (typeof address !== 'string' || typeof model !== 'string' || !model || !key) return undefined;
	return allowsHost(address) ? { address, model, key } : undefined;
}

type DocumentSettings = Partial<Record<string, Record<string, boolean>>>;

export const documentSettingsOf = (user: string, settings: UserSettings) =>
	readOwnFile<DocumentSettings>(user, settings, 'documentsettings.json');

export const versionSettingsOf = (user: string, settings: UserSettings) =>
	readVersionSettings(readOwnFile<Partial<VersionSettings>>(user, settings, VERSION_SETTINGS));

/** That the settings page has written. */
function readOwnFile<Content extends object>(
	user: string,
	{ files }: UserSettings,
	name: string,
): Content | Record<string, never> {
	const file = files.list(user).xcu?.find(({ uri }) => decodeURIComponent(uri) === `xcu/${name}`);
	try {
		return JSON.parse(files.read(user, file?.uri ?? '')?.toString() ?? '{}') ?? {};
	} catch {
		return {};
	}
}
