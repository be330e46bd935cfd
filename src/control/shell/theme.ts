/** Light and dark: the page's own, and that of the document in it. */

import { app } from '../../core/app';
import type { UIManager } from './UIManager';

export const theme = {
	/** The theme that the user or the host has chosen, else the system's. */
	initDarkModeFromSettings(this: UIManager): void {
		const dark = window.prefs.seedDarkModeDefault();
		if (dark !== (document.documentElement.dataset.theme === 'dark')) this.applyDarkMode(dark, false);
	},

	/** Without `persist` only this window changes. */
	applyDarkMode(this: UIManager, dark: boolean, persist: boolean): void {
		if (persist) window.prefs.set('darkTheme', dark);
		else window.prefs._localStorageCache.darkTheme = String(dark);
		document.documentElement.dataset.theme = dark ? 'dark' : 'light';
		app.map.fire('darkmodechanged');
		app.map.fire('themechanged');
	},

	toggleDarkMode(this: UIManager): void {
		this.applyDarkMode(!window.prefs.getBoolean('darkTheme'), true);
	},

	/** Whether the document is shown light on dark. It never is yet. */
	isBackgroundDark(): boolean {
		return false;
	},
};
