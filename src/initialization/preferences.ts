/** The user's preferences. None are kept yet, so every reader gets its default. */

export interface Preferences {
	get(key: string): string | undefined;
	get(key: string, absent: string): string;
	getBoolean(key: string, absent?: boolean): boolean;
	/** Whether values outlast the page. */
	readonly canPersist: boolean;
	/** Sends changes that wait to be stored on the server. */
	sendPendingBrowserSettingsUpdate(): void;
}

export const prefs: Preferences = {
	get: (_key: string, absent?: string) => absent as string,
	getBoolean: (_key, absent = false) => absent,
	canPersist: false,
	sendPendingBrowserSettingsUpdate() {},
};
