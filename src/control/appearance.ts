/** Theme and layout of the page. There are no bars yet that would look different. */

import { app } from '../core/app';
import type { UIManager } from './UIManager';

export type UIMode = 'classic' | 'notebookbar';

export const appearance = {
	getCurrentMode(this: UIManager): UIMode {
		if (window.mode.isSmallScreenDevice()) return 'classic';
		const isClassic = window.prefs.getBoolean('compactMode', window.userInterfaceMode === 'classic');
		return isClassic ? 'classic' : 'notebookbar';
	},

	onChangeUIMode(this: UIManager, { mode, force }: { mode: string; force?: boolean }): void {
		if (mode !== 'classic' && mode !== 'notebookbar') return;
		if (window.mode.isSmallScreenDevice() || (mode === this.getCurrentMode() && !force)) return;
		app.map.fire('postMessage', { msgId: 'Action_ChangeUIMode_Resp', args: { Mode: mode } });
		window.prefs.set('compactMode', mode === 'classic');
	},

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

	/** Shows and hides what the user has chosen for this type of document. */
	applyViewPreferences(this: UIManager, _barsAreNew: boolean): void {},
};
