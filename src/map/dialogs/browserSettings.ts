/** Puts the settings that the user has just saved into force. Those of zoom and scrolling wait for the next document. */

import type { DocumentView } from '../DocumentView';

/** "text.ShowRuler" holds for one type of documents. */
const ofDocumentType = /^(text|spreadsheet|presentation|drawing)\./;

export function applyBrowserSettings(map: DocumentView, settings: Record<string, unknown>): void {
	const { prefs } = window;
	const { uiManager } = map;
	// What is stored next replaces both.
	const wasDark = prefs.getBoolean('darkTheme');
	const previousLayout = uiManager.getCurrentMode();
	prefs.recordStoredBrowserSettings(settings);
	const toggles = Object.entries(settings).filter(([key]) => ofDocumentType.test(key));
	prefs.setMultiple(Object.fromEntries(toggles.map(([key, value]) => [key, String(value)])));

	// The layout first: its bars are built anew, and look at the preferences.
	const { compactMode, darkTheme, lockAccessibilityOn, accessibilityState } = settings;
	const layout = compactMode === 'true' ? 'classic' : 'notebookbar';
	const changesLayout = compactMode !== undefined && layout !== previousLayout;
	if (changesLayout) uiManager.onChangeUIMode({ mode: layout, force: true });

	if (darkTheme !== undefined) {
		// Empty: the theme is the system's, and nothing to store.
		const dark = darkTheme === '' ? prefs.seedDarkModeDefault() : darkTheme === 'true';
		if (dark !== wasDark) uiManager.applyDarkMode(dark, darkTheme !== '');
	}

	if (window.enableAccessibility) {
		if (lockAccessibilityOn === 'true') map.screenReading.lock();
		else if (lockAccessibilityOn !== undefined) map.screenReading.unlock();
		if (accessibilityState !== undefined && !map.screenReading.isLocked) {
			map.screenReading.choose(accessibilityState === 'true');
		}
	}
	uiManager.applyViewPreferences();
}
