/*
 * Checks how the settings handler questions the engine and how saved browser settings take effect.
 * Each test starts with empty local storage and a new test map, whose `sent` and `hostMessages`
 * record outgoing traffic. The first test drives the handler through map events; the others call
 * `applyBrowserSettings` directly and read preferences and the root element.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { documentTypePreferences } from '../../control/shell/documentTypePreferences';
import { modes } from '../../control/shell/modes';
import { theme } from '../../control/shell/theme';
import { app } from '../../core/app';
import type { DocumentView } from '../DocumentView';
import { applyBrowserSettings } from './browserSettings';
import { SettingsHandler } from './SettingsHandler';

let map: DocumentView;
let sent: TestMap['sent'];
let hostMessages: TestMap['hostMessages'];

beforeEach(() => {
	localStorage.clear();
	({ map, sent, hostMessages } = createTestMap());
	// `applyBrowserSettings` ends with `applyViewPreferences`, which has nothing to do here.
	Object.assign(map.uiManager, modes, theme, documentTypePreferences, { applyViewPreferences() {} });
});
afterEach(() => {
	vi.useRealTimers();
	delete document.documentElement.dataset.theme;
});

test('the engine is asked once, and again when it stayed silent or has taken over other settings', async () => {
	vi.useFakeTimers();
	map.addHandler('settings', SettingsHandler);
	const settings = map.settings!;
	settings.enable();
	map.fire('doclayerinit');
	settings.remoteGrammarCheckers.ask();
	expect(sent.splice(0)).toEqual([
		'commandvalues command=.vyx:SentenceCheckingPackages',
		'commandvalues command=.vyx:RemoteGrammarCheckers',
		'commandvalues command=.vyx:TranslationProviders',
	]);
	map.fire('commandvalues', { commandName: '.vyx:SentenceCheckingPackages', commandValues: ['en'] });
	// 5 is no object, so `readRecord` makes it null. It still counts as an answer: the later `ask`
	// sends nothing.
	map.fire('commandvalues', { commandName: '.vyx:TranslationProviders', commandValues: 5 });
	// The grammar checkers haven't answered; after these two seconds their list may be asked
	// again.
	await vi.advanceTimersByTimeAsync(2000);
	await settings.sentenceCheckingPackages.ask();
	await settings.translationProviders.ask();
	expect(sent).toEqual([]);
	settings.remoteGrammarCheckers.ask();
	expect(sent.splice(0)).toEqual(['commandvalues command=.vyx:RemoteGrammarCheckers']);

	// The handler now forgets the checkers and the providers but keeps the sentence packages, so
	// only one of these two lists is asked again.
	map.fire('commandstatechanged', { commandName: '.vyx:Translate', state: 'true' });
	for (const list of [settings.sentenceCheckingPackages, settings.translationProviders]) list.ask();
	expect(sent).toEqual(['commandvalues command=.vyx:TranslationProviders']);
	expect(app.sentenceCheckingPackages).toEqual(['en']);
});

test('saved settings hold at once, and the theme of the system is nobody’s choice', () => {
	const { prefs } = window;
	prefs.set('darkTheme', false);
	vi.spyOn(prefs, 'prefersDarkOS').mockReturnValue(true);
	// The empty theme takes the system's: dark differs from the stored light, so it is applied,
	// but not as an explicit choice.
	applyBrowserSettings(map, { darkTheme: '', compactMode: 'true', 'text.ShowRuler': 'false' });
	expect(document.documentElement.dataset.theme).toBe('dark');
	expect(prefs.hasExplicitDarkModePref()).toBe(false);
	expect(hostMessages).toEqual([{ msgId: 'Action_ChangeUIMode_Resp', args: { Mode: 'classic' } }]);
	expect(prefs.get('text.ShowRuler')).toBe('false');

	applyBrowserSettings(map, { darkTheme: 'false' });
	expect(document.documentElement.dataset.theme).toBe('light');
	expect(prefs.hasExplicitDarkModePref()).toBe(true);
});

test('screen reading that is locked on stays on', () => {
	const saved = { lockAccessibilityOn: 'true', accessibilityState: 'false' };
	window.enableAccessibility = false;
	applyBrowserSettings(map, saved);
	expect(map.screenReading.isLocked).toBe(false);
	window.enableAccessibility = true;
	applyBrowserSettings(map, saved);
	expect(window.prefs.getBoolean('accessibilityState')).toBe(true);
	// Unlocking comes before the choice within one call, so the saved 'false' gets through; while
	// locked it was skipped.
	applyBrowserSettings(map, { ...saved, lockAccessibilityOn: 'false' });
	expect(window.prefs.getBoolean('accessibilityState')).toBe(false);
});
