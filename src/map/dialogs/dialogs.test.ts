/*
 * Tests the welcome page and the request for feedback on a test map with empty local storage. The
 * welcome tests put real frames into the page and follow them from loading through messages to
 * closing, or replace the dialog with a spy where only the decision to show it matters. Outcomes
 * are read from the frames, the preferences, the map's focus and the messages sent. By default no
 * slideshow is detected, so the welcome is a framed page.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { DocumentView } from '../DocumentView';
import { FeedbackHandler } from './FeedbackHandler';
import { WelcomeHandler } from './WelcomeHandler';

let map: DocumentView;
let sent: TestMap['sent'];
let notices: string[];

beforeEach(() => {
	localStorage.clear();
	({ map, sent, notices } = createTestMap({ feedbackTimeout: 1000 }));
	Object.assign(app.socket, { RUZServer: { Version: '2.0', Hash: 'abc', Options: '' } });
	window.detect = () => false;
	window.features = {} as typeof window.features;
});
afterEach(() => {
	vi.useRealTimers();
});

/** A page that has nothing to say. */
const SILENT_PAGE = '/framed.css';

/**
 * The result is a static list, so it has to be queried again after each change.
 */
const frames = () => document.querySelectorAll('iframe');

function createWelcome(url: string): WelcomeHandler {
	map.addHandler('welcome', WelcomeHandler);
	const welcome = map.welcome!;
	// The address is fixed when the handler is constructed, so it is replaced before anything
	// loads.
	Object.assign(welcome, { _url: url });
	welcome.enable();
	return welcome;
}

test('a page gets its texts and shows; the keyboard is its own until it closes', async () => {
	const welcome = createWelcome('/welcome/welcome.html');
	// As a plain replacement string, `$&` would insert the matched placeholder and give
	// "{vexaversion}3"; the text must arrive unchanged.
	window.vexawsdVersion = '$&3';
	const closed = vi.fn();
	map.on('welcomeclosed', closed);
	welcome.showWelcomeDialog();
	await expect.poll(() => map.editorHasFocus()).toBe(false);
	const [frame] = frames();
	expect(frame.contentDocument?.querySelector('h1')?.textContent).toBe('Welcome to version $&3');
	expect(document.activeElement).toBe(frame);

	// The dialog listens on the frame's document, so a key dispatched on the body has to bubble to
	// get there.
	frame.contentDocument?.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
	expect(map.editorHasFocus()).toBe(true);
	expect(frames()).toHaveLength(0);
	expect(closed).toHaveBeenCalledOnce();
	// It wasn't the page that closed.
	expect(welcome.shouldWelcome()).toBe(true);
});

test('a page that never asks to be shown is tried four times, and then stays away for the day', async () => {
	// Only timeouts and the date are faked; frames still load in real time.
	vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
	const welcome = createWelcome(SILENT_PAGE);
	const loads: unknown[] = [];
	const count = () => {
		const [frame] = frames();
		// Each attempt makes a new frame, so one that is still there in the next round isn't
		// counted twice.
		if (frame && frame !== loads.at(-1)) loads.push(frame);
		return loads.length;
	};
	welcome.showWelcomeDialog();
	// Ends once the handler has stored today as disabled. Its three retries follow the first load,
	// which makes four frames.
	while (welcome.shouldWelcome()) {
		count();
		await vi.advanceTimersByTimeAsync(10_000);
		// Pages load and messages arrive in their own time.
		await new Promise((resolve) => {
			const { port1, port2 } = new MessageChannel();
			port1.onmessage = resolve;
			port2.postMessage('');
		});
	}
	expect(loads).toHaveLength(4);
	expect(frames()).toHaveLength(0);
	expect(welcome.isOpen()).toBe(false);
	// A day later the stored date no longer matches: `shouldWelcome` removes both disabling
	// preferences and finds the version still unseen.
	vi.setSystemTime(Date.now() + 86_400_000);
	expect(welcome.shouldWelcome()).toBe(true);
	expect(window.prefs.get('RUZWelcomeDisabled')).toBeUndefined();
});

test('only the page itself is heard', async () => {
	const welcome = createWelcome(SILENT_PAGE);
	await welcome.showWelcomeDialog();
	const [frame] = frames();
	const stranger = document.createElement('iframe');
	document.body.append(stranger);
	const data = JSON.stringify({ MessageId: 'welcome-show' });
	// Dispatching is synchronous, so each expectation can follow at once. Source and origin must
	// both fit: the first two messages each get one of them wrong.
	const hear = (source: Window | null, origin = location.origin) =>
		window.dispatchEvent(new MessageEvent('message', { source, origin, data }));
	hear(stranger.contentWindow);
	hear(frame.contentWindow, 'https://elsewhere.example');
	expect(map._iframeDialog).toBeUndefined();
	hear(frame.contentWindow);
	expect(map._iframeDialog).toBeDefined();
	welcome.close();
});

test('the welcome comes by itself once for each version, and to no guest', () => {
	window.autoShowWelcome = true;
	const welcome = createWelcome(SILENT_PAGE);
	const show = vi.spyOn(welcome, 'showWelcomeDialog').mockResolvedValue();
	map._docLayer = { _viewId: 3 } as typeof map._docLayer;
	const me = { id: 3, userextrainfo: { is_guest: true } } as unknown as ReturnType<typeof map._viewInfo.get>;
	map._viewInfo.set(3, me!);
	map.fire('updateviewslist');
	expect(show).not.toHaveBeenCalled();
	// Without an entry for the view, the user no longer counts as a guest.
	map._viewInfo.clear();
	map.fire('updateviewslist');
	expect(show).toHaveBeenCalledOnce();
	welcome.onMessage({ MessageId: 'welcome-close' });
	map.fire('updateviewslist');
	expect(show).toHaveBeenCalledOnce();

	// The desktop apps have a presentation.
	window.detect = () => true;
	// The stored version is 2.0, so 2.1 is new again. The slideshow marks it as seen on sending,
	// and the second event sends nothing.
	app.socket.RUZServer.Version = '2.1';
	window.autoShowWelcome = false;
	map.fire('updateviewslist');
	map.fire('updateviewslist');
	expect(sent).toEqual(['WELCOME auto']);
});

// `asked` is in days: after 4 it is too soon to ask again, after 5.01 it isn't. The count has to
// reach 15.
test.each([
	{ count: 14, asked: undefined, prompts: 0 },
	{ count: 15, asked: undefined, prompts: 1 },
	{ count: 15, asked: 4, prompts: 0 },
	{ count: 15, asked: 5.01, prompts: 1 },
	{ count: 15, asked: undefined, viewId: 1, prompts: 0 },
	{ count: 15, asked: undefined, enabled: false, prompts: 0 },
])('feedback is asked for: %o', ({ count, asked, viewId = 0, enabled = true, prompts }) => {
	vi.useFakeTimers();
	const { prefs } = window;
	prefs.setMultiple({ RUZFeedbackCount: count, RUZFeedbackEnabled: enabled });
	if (asked) prefs.set('RUZFeedbackLaterDate', Date.now() - asked * 86_400_000);
	window.autoShowFeedback = true;
	map.addHandler('feedback', FeedbackHandler);
	map.feedback!.enable();
	map._docLayer = { _viewId: viewId } as typeof map._docLayer;
	// Others come and go.
	map.fire('updateviewslist');
	map.fire('updateviewslist');
	// As long as the `feedbackTimeout` that the test map was given.
	vi.advanceTimersByTime(1000);
	expect(notices).toHaveLength(prompts);
	if (prompts) expect(prefs.getNumber('RUZFeedbackCount')).toBe(0);
});
