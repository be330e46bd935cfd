/** Where the settings are kept: each request says whose they are. */

import type { BrowserSettings, ViewSettings } from '../../protocol/settings';
import type { PageVariables } from './SharedSettingsPage';

/** A file of one kind that comes along to every document. */
export interface SharedFile {
	uri: string;
	stamp: string;
}

export type SharedFiles = Partial<Record<string, SharedFile[]>>;

export class SettingsServer {
	/** The addresses of the operations. */
	readonly endpoints: Record<
		'uploadSettings' | 'fetchSharedConfig' | 'deleteSharedConfig' | 'fetchSettingFile' | 'fetchModels',
		string
	>;

	constructor(private readonly variables: PageVariables) {
		const root = `${variables.serviceRoot}/browser/dist`;
		this.endpoints = {
			uploadSettings: `${root}/upload-settings`,
			fetchSharedConfig: `${root}/fetch-settings-config`,
			deleteSharedConfig: `${root}/delete-settings-config`,
			fetchSettingFile: `${root}/fetch-settings-file`,
			fetchModels: `${root}/fetch-models`,
		};
	}

	/** Fails when the server does, or refuses. */
	async ask(
		operation: keyof SettingsServer['endpoints'],
		fields: Record<string, string | Blob> = {},
	): Promise<Response> {
		const answer = await this.request(operation, fields);
		if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
		return answer;
	}

	/** For whoever tells people what a status means. */
	request(
		operation: keyof SettingsServer['endpoints'],
		fields: Record<string, string | Blob> = {},
	): Promise<Response> {
		const { accessToken, wopiSettingBaseUrl } = this.variables;
		const body = new FormData();
		body.set('access_token', accessToken);
		body.set('wopi_setting_base_url', wopiSettingBaseUrl);
		for (const [name, value] of Object.entries(fields)) body.set(name, value);
		return fetch(this.endpoints[operation], { method: 'POST', body });
	}

	async files(): Promise<SharedFiles> {
		return (await this.ask('fetchSharedConfig')).json();
	}

	async read(uri: string): Promise<Blob> {
		return (await this.ask('fetchSettingFile', { uri })).blob();
	}

	async browserSettings(): Promise<BrowserSettings> {
		return (await this.ask('fetchSettingFile', { uri: 'browser' })).json();
	}

	/** Without the keys, of which it says only whether there are any. */
	async viewSettings(): Promise<ViewSettings> {
		return (await this.ask('fetchSettingFile', { uri: 'view' })).json();
	}
}
