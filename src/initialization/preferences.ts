/**
 * The user's preferences, as texts by key; `window.prefs`. They are kept in the browser's local storage, under
 * the same keys. What the user changes also goes to the server, in batches, and the server hands it back at the
 * next load: to this browser, which has it already, and to others.
 */

import type { BrowserSettings, BrowserSettingUpdate } from '../protocol/settings';

/** Milliseconds from the latest change to the sending of all that wait. */
const BATCH_DELAY = 3000;
const THEME = 'darkTheme';

type Value = string | number | boolean;

export class Preferences {
	/** Whether values outlast the page. */
	readonly canPersist: boolean;
	/**
	 * The values that hold in this window. One written here holds without being stored; one deleted here is
	 * read from the storage again.
	 */
	readonly _localStorageCache: Record<string, string> = Object.create(null);
	/** What the server keeps for the user. */
	_userBrowserSetting: BrowserSettings = {};

	/** Changes that the server doesn't know yet. */
	_settingUpdateJSON: BrowserSettings = {};
	_pendingSettingUpdate?: number;
	/** Takes a batch to the server; none before the server has been asked for a document. */
	private _send?: (update: BrowserSettingUpdate) => void;
	private readonly _storage: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

	constructor(storage = browserStorage()) {
		this.canPersist = storage !== undefined;
		this._storage = storage ?? new PageStorage();
	}

	get(key: string): string | undefined;
	get(key: string, absent: string): string;
	get(key: string, absent?: string): string | undefined {
		const own = this._localStorageCache[key] ?? this._storedValue(key);
		// Other windows may change what is stored; this one goes on with what it has begun with.
		if (own !== undefined) this._localStorageCache[key] = own;
		return own ?? this._userBrowserSetting[key] ?? this._getUIDefault(key) ?? absent;
	}

	getBoolean(key: string, absent = false): boolean {
		const value = this.get(key);
		return value === 'true' || (value !== 'false' && absent);
	}

	getNumber(key: string, absent = Number.NaN): number {
		const value = this.get(key);
		return value === undefined ? absent : Number(value);
	}

	set(key: string, value: Value): void {
		this.setMultiple({ [key]: value });
	}

	setMultiple(values: Record<string, Value>): void {
		for (const [key, value] of Object.entries(values)) {
			this._localStorageCache[key] = this._settingUpdateJSON[key] = String(value);
			try {
				this._storage.setItem(key, String(value));
			} catch (error) {
				// The storage is full. This window and the server still know the value.
				console.warn(`The preference "${key}" could not be stored:`, error);
			}
		}
		clearTimeout(this._pendingSettingUpdate);
		const send = () => this._sendBrowserSettingsUpdate(true);
		this._pendingSettingUpdate = window.setTimeout(send, BATCH_DELAY);
	}

	/** The server keeps its own value, which then holds again. */
	remove(key: string): void {
		delete this._localStorageCache[key];
		delete this._settingUpdateJSON[key];
		this._storage.removeItem(key);
	}

	// --- What the host and the server know

	/** The host's default for the key. A host may also ask for the dark theme in the page's address. */
	_getUIDefault(key: string): string | undefined {
		const isAskedFor = key === THEME && window.vexaParams?.get(THEME) === 'true';
		return window.uiDefaults?.[key] ?? (isAskedFor ? 'true' : undefined);
	}

	/** The server's settings of the user have come, at the load of a document. What this browser keeps beats them. */
	takeStoredBrowserSettings(settings: BrowserSettings): void {
		this._userBrowserSetting = settings;
		window.dispatchEvent(new Event('browsersettingchanged'));
	}

	/** The user has saved these on the server, in the settings dialog: they replace what this browser keeps. */
	recordStoredBrowserSettings(settings: Record<string, unknown>): void {
		for (const [key, value] of Object.entries(settings)) {
			this.remove(key);
			this._localStorageCache[key] = this._userBrowserSetting[key] = String(value);
		}
	}

	// --- The batch

	/** Called when the server has been asked for a document, in each session. */
	startSending(send: (update: BrowserSettingUpdate) => void): void {
		this._send = send;
		this.sendPendingBrowserSettingsUpdate();
	}

	sendPendingBrowserSettingsUpdate(): void {
		this._sendBrowserSettingsUpdate(true);
	}

	/** Without a connection the batch waits for the next call. */
	_sendBrowserSettingsUpdate(upload: boolean): void {
		clearTimeout(this._pendingSettingUpdate);
		this._pendingSettingUpdate = undefined;
		const settings = this._settingUpdateJSON;
		if (!this._send || !window.isRawSocketOpen() || !Object.keys(settings).length) return;
		this._send({ settings, upload });
		Object.assign(this._userBrowserSetting, settings);
		this._settingUpdateJSON = {};
	}

	// --- The theme, which follows the system's until somebody chooses one

	prefersDarkOS(): boolean {
		return matchMedia('(prefers-color-scheme: dark)').matches;
	}

	/** The user or the host has chosen. An empty text leaves the choice to the system. */
	hasExplicitDarkModePref(): boolean {
		return !!(this._storedValue(THEME) ?? this._userBrowserSetting[THEME] ?? this._getUIDefault(THEME));
	}

	/** Whether the dark theme applies. The system's holds for this window and isn't stored. */
	seedDarkModeDefault(): boolean {
		if (!this.hasExplicitDarkModePref()) this._localStorageCache[THEME] = String(this.prefersDarkOS());
		// The server's answer may have come after the system's had been taken.
		else if (this._storedValue(THEME) === undefined) delete this._localStorageCache[THEME];
		return this.getBoolean(THEME);
	}

	/** What a new window begins with: the host may want its default there, whatever the user has stored. */
	private _storedValue(key: string): string | undefined {
		const forced = window.savedUIState === false ? this._getUIDefault(key) : undefined;
		return forced ?? this._storage.getItem(key) ?? undefined;
	}
}

/**
 * The host's defaults for the user interface, by the key of the preference: "UITheme=dark;TextShowAISidebar=false"
 * gives "true" for "darkTheme" and "false" for "text.ShowAISidebar".
 */
export function readUIDefaults(list: string): Record<string, string> {
	const defaults: Record<string, string> = {};
	for (const entry of list.split(';')) {
		const [name, value = ''] = entry.split('=', 2).map((part) => part.trim());
		const [, documentType, setting] =
			/^(Text|Spreadsheet|Presentation|Drawing)(ShowAISidebar|ShowAINotebookbar)$/.exec(name) ?? [];
		if (setting) defaults[`${documentType.toLowerCase()}.${setting}`] = value;
		else if (name === 'UITheme' && /^(dark|light)$/.test(value)) defaults[THEME] = String(value === 'dark');
	}
	return defaults;
}

/** Nothing where the page may not store, as in some frames. */
function browserStorage(): Storage | undefined {
	try {
		localStorage.getItem(THEME);
		return localStorage;
	} catch {
		return undefined;
	}
}

/** Keeps values as long as the page lives. */
class PageStorage {
	private readonly _values = new Map<string, string>();

	getItem(key: string): string | null {
		return this._values.get(key) ?? null;
	}

	setItem(key: string, value: string): void {
		this._values.set(key, value);
	}

	removeItem(key: string): void {
		this._values.delete(key);
	}
}
