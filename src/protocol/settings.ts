/** What the server keeps of a user from one document to the next. */

import { excerpt, jsonForm, MessageError, type MessageForm } from './forms';

/** ← The user's settings as they are stored, ahead of the document's first status. */
export const browserSetting = jsonForm<Record<string, string>>('browsersetting:');

export interface BrowserSettingUpdate {
	settings: Record<string, string>;
	/** False holds for this session only. */
	upload: boolean;
}

/** → The user has changed these. */
export const browserSettingUpdate: MessageForm<BrowserSettingUpdate> = {
	prefix: 'browsersetting',
	write: ({ settings, upload }) =>
		`browsersetting action=update ${upload ? '' : 'upload=false '}json=${JSON.stringify(settings)}`,
	read(line) {
		const [, options, json] =
			/^browsersetting action=update (upload=false )?json=([\s\S]*)$/.exec(line) ?? [];
		try {
			return { settings: JSON.parse(json), upload: !options };
		} catch {
			throw new MessageError(`Unreadable settings in: ${excerpt(line)}`);
		}
	},
};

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
