/*
 * Follows preferences through the places that can hold them: the window's cache, the local
 * storage, the server's settings and the host's defaults. Each test gets an empty storage, a
 * socket that is no more than a ready state, and a `Preferences` that may send at once. What it
 * sends is written as protocol text into `sent`. The clock is fake, so a batch leaves only when a
 * test moves the time or sends it directly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type BrowserSettingUpdate, browserSettingUpdate } from '../protocol/settings';
import { setPageGlobals } from './pageGlobals';
import { Preferences, readUIDefaults } from './preferences';

let sent: string[];
let prefs: Preferences;

beforeEach(() => {
	vi.useFakeTimers();
	// Has to come before `startSending`, which tries to send at once and for that calls
	// `window.isRawSocketOpen`.
	setPageGlobals();
	localStorage.clear();
	sent = [];
	connect(WebSocket.OPEN);
	prefs = new Preferences();
	prefs.startSending(send);
});

afterEach(() => {
	vi.useRealTimers();
	window.socket = undefined;
	localStorage.clear();
});

const send = (update: BrowserSettingUpdate) => void sent.push(browserSettingUpdate.write(update));

function connect(readyState: number): void {
	window.socket = { readyState } as WebSocket;
}

test('this browser comes before the server, the server before the host, the host before the caller', () => {
	// "SavedUIState" is no default of a preference and is dropped. "blue" is neither dark nor
	// light, so the earlier "dark" stands.
	window.uiDefaults = readUIDefaults('UITheme=dark; TextShowAISidebar=false;SavedUIState=true;UITheme=blue');
	expect(window.uiDefaults).toEqual({ darkTheme: 'true', 'text.ShowAISidebar': 'false' });
	expect(prefs.get('darkTheme', 'x')).toBe('true');
	prefs.takeStoredBrowserSettings({ darkTheme: 'false', zoom: '5' });
	expect(prefs.getBoolean('darkTheme')).toBe(false);
	prefs.set('zoom', 7);
	expect([prefs.getNumber('zoom'), prefs.getNumber('none'), prefs.getNumber('none', 3)]).toEqual([7, NaN, 3]);
	expect([prefs.get('none'), prefs.getBoolean('none', true), prefs.getBoolean('zoom')]).toEqual([
		undefined,
		true,
		false,
	]);
	// The batch with 7 is still waiting, and `remove` takes the key out of it too. Had it been
	// sent, 7 would have become the server's value in place of 5.
	prefs.remove('zoom');
	expect(prefs.get('zoom')).toBe('5');
});

test('the host may want its defaults ahead of what is stored, but not of what the user does now', () => {
	localStorage.setItem('darkTheme', 'false');
	window.uiDefaults = { darkTheme: 'true' };
	window.savedUIState = false;
	expect(prefs.getBoolean('darkTheme')).toBe(true);
	prefs.set('darkTheme', false);
	// `set` wrote "false" into the cache, which is read before the host's default. A new
	// `Preferences` has an empty cache, so there the default wins again, even over the stored
	// "false".
	expect([prefs.getBoolean('darkTheme'), prefs.seedDarkModeDefault()]).toEqual([false, false]);
	expect(new Preferences().getBoolean('darkTheme')).toBe(true);
});

test('a window goes on with what it has read, until it is told to read again', () => {
	localStorage.setItem('a', '1');
	prefs.get('a');
	localStorage.setItem('a', '2');
	expect(prefs.get('a')).toBe('1');
	delete prefs._localStorageCache.a;
	expect(prefs.get('a')).toBe('2');
});

test('changes go to the server together, and wait for a connection with a document', () => {
	// This one has no `send` yet: its timer runs out, but the change stays in the batch until
	// `startSending`.
	prefs = new Preferences();
	prefs.set('a', 'ä"');
	vi.runAllTimers();
	expect(sent).toEqual([]);
	prefs.startSending(send);
	expect(sent.splice(0)).toEqual(['browsersetting action=update json={"a":"ä\\""}']);

	prefs.set('a', true);
	prefs.set('b', 1.5);
	prefs.setMultiple({ c: 'x' });
	vi.advanceTimersByTime(500);
	expect(sent).toEqual([]);
	// The timer now fires without a connection, which must not lose the batch. The first call
	// after that sends all three changes, and the second finds nothing left.
	connect(WebSocket.CLOSED);
	vi.runAllTimers();
	connect(WebSocket.OPEN);
	prefs._sendBrowserSettingsUpdate(false);
	prefs.sendPendingBrowserSettingsUpdate();
	expect(sent).toEqual(['browsersetting action=update upload=false json={"a":"true","b":"1.5","c":"x"}']);
});

test('the theme follows the system until somebody chooses one, also when the choice comes late', () => {
	vi.spyOn(prefs, 'prefersDarkOS').mockReturnValue(true);
	expect([prefs.seedDarkModeDefault(), prefs.getBoolean('darkTheme')]).toEqual([true, true]);
	// The system's theme is only in the cache, where `hasExplicitDarkModePref` doesn't look, so it
	// never passes for a choice.
	expect([prefs.hasExplicitDarkModePref(), localStorage.getItem('darkTheme')]).toEqual([false, null]);
	prefs.takeStoredBrowserSettings({ darkTheme: 'false' });
	expect([prefs.hasExplicitDarkModePref(), prefs.seedDarkModeDefault()]).toEqual([true, false]);
	// The empty text hides any default of the host, yet counts as no choice, so the system's dark
	// theme returns.
	prefs.recordStoredBrowserSettings({ darkTheme: '' });
	expect([prefs.hasExplicitDarkModePref(), prefs.seedDarkModeDefault()]).toEqual([false, true]);
});

test('what the settings dialog has saved replaces what this browser keeps and was about to send', () => {
	prefs.set('smartZoom', true);
	prefs.recordStoredBrowserSettings({ smartZoom: false });
	// The fallback is true, so false can only come from the saved value.
	expect(prefs.getBoolean('smartZoom', true)).toBe(false);
	prefs.sendPendingBrowserSettingsUpdate();
	expect([sent, localStorage.getItem('smartZoom')]).toEqual([[], null]);
});

test('without a storage, and with a full one, preferences live as long as the page', () => {
	// The storage is looked up only while a `Preferences` is constructed, so the getter can be
	// restored right after that.
	const forbidden = vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
		throw new DOMException('The operation is insecure.');
	});
	const homeless = new Preferences();
	forbidden.mockRestore();
	homeless.set('darkTheme', true);
	// Without its cache entry the value has to come from the storage that lives in the page.
	delete homeless._localStorageCache.darkTheme;
	expect([homeless.canPersist, homeless.getBoolean('darkTheme')]).toEqual([false, true]);

	const warn = vi.spyOn(console, 'warn').mockReturnValue();
	// So long a text exceeds the storage's quota and `setItem` throws; the value is then read from
	// the cache.
	prefs.set('large', 'x'.repeat(6_000_000));
	expect(prefs.get('large')).toHaveLength(6_000_000);
	expect(warn).toHaveBeenCalledTimes(1);
});
