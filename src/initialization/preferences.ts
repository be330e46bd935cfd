/**
 * The user's preferences; `window.prefs`. They are kept in the browser, and the server stores them with the
 * user's account: changes reach it in batches, and at the next load it hands them back.
 */

import { browserSettingUpdate } from '../protocol/settings';

type Texts = Record<string, string>;

/** Milliseconds in which further changes join a batch. */
const BATCH_TIME = 3000;

export class Preferences {
	/** Whether values outlast the page. */
	readonly canPersist = canStore();

	/** Values of this window. One that is written here counts at once; one that is deleted is read again. */
	readonly _localStorageCache: Texts = Object.create(null);
	/** What the server has stored for the user. */
	_userBrowserSetting: Texts = {};
	/** Changes that the server doesn't know yet. */
	_settingUpdateJSON: Texts = {};
	_pendingSettingUpdate?: ReturnType<typeof setTimeout>;
	/** The theme is the system's, and nobody's choice. */
	private _themeIsSeeded = false;

	get(key: string): string | undefined;
	get(key: string, absent: string): string;
	get(key: string, absent?: string): string | undefined {
		const hostDefault = this._getUIDefault(key);
		return (
			this._localStorageCache[key] ??
			(window.savedUIState ? undefined : hostDefault) ??
			this._stored(key) ??
			(Object.hasOwn(this._userBrowserSetting, key) ? this._userBrowserSetting[key] : undefined) ??
			hostDefault ??
			absent
		);
	}

	getBoolean(key: string, absent = false): boolean {
		const value = this.get(key);
		return value === undefined ? absent : value === 'true';
	}

	getNumber(key: string, absent = Number.NaN): number {
		const value = this.get(key);
		return value === undefined ? absent : Number(value);
	}

	set(key: string, value: string | number | boolean): void {
		this.setMultiple({ [key]: value });
	}

	setMultiple(values: Record<string, string | number | boolean>): void {
		for (const [key, value] of Object.entries(values)) {
			this._keep(key, String(value));
			this._settingUpdateJSON[key] = String(value);
		}
		clearTimeout(this._pendingSettingUpdate);
		this._pendingSettingUpdate = setTimeout(() => this._sendBrowserSettingsUpdate(true), BATCH_TIME);
	}

	remove(key: string): void {
		delete this._localStorageCache[key];
		delete this._settingUpdateJSON[key];
		if (this.canPersist) localStorage.removeItem(key);
	}

	/** The settings as the server has stored them, at each load. What was chosen in this browser stays. */
	takeStoredBrowserSettings(settings: unknown): void {
		this._userBrowserSetting = textsOf(settings);
		window.dispatchEvent(new Event('browsersettingchanged'));
	}

	/** The settings dialog has stored these: they hold here too. */
	recordStoredBrowserSettings(settings: unknown): void {
		const texts = textsOf(settings);
		Object.assign(this._userBrowserSetting, texts);
		for (const [key, value] of Object.entries(texts)) this._keep(key, value);
	}

	sendPendingBrowserSettingsUpdate(): void {
		this._sendBrowserSettingsUpdate(true);
	}

	/** What can't be sent now waits for the next time. `upload` has the server store it with the account. */
	_sendBrowserSettingsUpdate(upload: boolean): void {
		clearTimeout(this._pendingSettingUpdate);
		this._pendingSettingUpdate = undefined;
		const { socket } = window;
		if (socket?.readyState !== WebSocket.OPEN || !Object.keys(this._settingUpdateJSON).length) return;
		socket.send(browserSettingUpdate.write({ settings: this._settingUpdateJSON, upload }));
		this._settingUpdateJSON = {};
	}

	// --- The theme

	prefersDarkOS(): boolean {
		return matchMedia('(prefers-color-scheme: dark)').matches;
	}

	/** The user or the host has chosen a theme. */
	hasExplicitDarkModePref(): boolean {
		return !this._themeIsSeeded && this.get('darkTheme') !== undefined;
	}

	/** Whether the page is dark: as chosen, else as the system is. That isn't stored, as it may change. */
	seedDarkModeDefault(): boolean {
		if (!this.hasExplicitDarkModePref()) {
			this._themeIsSeeded = true;
			this._localStorageCache.darkTheme = String(this.prefersDarkOS());
		}
		return this.getBoolean('darkTheme');
	}

	/** What the page that frames the editor wants as long as the user has chosen nothing. */
	_getUIDefault(key: string): string | undefined {
		const name = key === 'darkTheme' ? 'theme' : key;
		for (const pair of window.uiDefaults?.split(';') ?? []) {
			const at = pair.indexOf('=');
			if (at < 0 || pair.slice(0, at).trim() !== name) continue;
			const value = pair.slice(at + 1).trim();
			return name === 'theme' ? String(value === 'dark') : value;
		}
		return undefined;
	}

	private _keep(key: string, value: string): void {
		if (key === 'darkTheme') this._themeIsSeeded = false;
		this._localStorageCache[key] = value;
		try {
			if (this.canPersist) localStorage.setItem(key, value);
		} catch {
			// The storage is full: the value holds for this window, and the server may still keep it.
		}
	}

	private _stored(key: string): string | undefined {
		return this.canPersist ? (localStorage.getItem(key) ?? undefined) : undefined;
	}
}

/** A frame may be refused the storage that its page has. */
function canStore(): boolean {
	try {
		localStorage.setItem('vexa-probe', '');
		localStorage.removeItem('vexa-probe');
		return true;
	} catch {
		return false;
	}
}

function textsOf(settings: unknown): Texts {
	if (typeof settings !== 'object' || settings === null || Array.isArray(settings)) {
		throw new Error('Settings that are no record');
	}
	return Object.fromEntries(Object.entries(settings).map(([key, value]) => [key, String(value)]));
}
