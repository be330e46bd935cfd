/** What the server keeps of a user from one document to the next. */

import { sentAs } from './delivery';
import { excerpt, jsonForm, MessageError, type MessageForm, payloadOf, readJson } from './forms';

/** Texts by the key of the preference, such as "darkTheme" or "text.ShowSidebar". */
export type BrowserSettings = Record<string, string>;

/** ← The user's settings as they are stored, ahead of the document's first status. */
export const browserSetting: MessageForm<BrowserSettings> = {
	prefix: 'browsersetting:',
	write: (settings) => `browsersetting: ${JSON.stringify(settings)}`,
	read: (line) => readBrowserSettings(payloadOf(line, 'browsersetting:')),
};

export interface BrowserSettingUpdate {
	settings: BrowserSettings;
	/** False holds for this session only. */
	upload: boolean;
}

/** → The user has changed these. */
export const browserSettingUpdate = sentAs<MessageForm<BrowserSettingUpdate>>('request', {
	prefix: 'browsersetting',
	write: ({ settings, upload }) =>
		`browsersetting action=update ${upload ? '' : 'upload=false '}json=${JSON.stringify(settings)}`,
	read(line) {
		const [, only, json] = /^browsersetting action=update (upload=false )?json=(.*)$/s.exec(line) ?? [];
		return { settings: readBrowserSettings(json), upload: !only };
	},
});

export function readBrowserSettings(json = ''): BrowserSettings {
	const settings = readJson(json, 'browsersetting');
	const isRecord = typeof settings === 'object' && settings !== null && !Array.isArray(settings);
	if (!isRecord || !Object.values(settings as object).every((value) => typeof value === 'string')) {
		throw new MessageError(`Browser settings that are no texts by key: ${excerpt(json)}`);
	}
	return settings as BrowserSettings;
}

/** → The engine's own settings have changed in the store, and are to be read again. */
export const reloadConfig = 'reloadconfig';

/** What the server keeps for the user beside the browser's settings. */
export interface ViewSettings {
	presentationViewMode?: string;
	aiConfigured?: boolean;
	aiModelName?: string;
	aiEthicalRating?: string;
	/** Seconds. */
	aiRequestTimeout?: string;
	zoteroAPIKey?: string;
	[name: string]: unknown;
}

/** ← They hold keys, which no log may show. */
export const viewSetting = jsonForm<ViewSettings>('viewsetting:');

/** → The user has changed them. */
export const updateViewSettings = jsonForm<ViewSettings>('updateviewsettings');
