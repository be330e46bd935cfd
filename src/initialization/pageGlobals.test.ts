/*
 * Tries out the globals that `setPageGlobals` puts on `window`. `fill` takes the hidden input out
 * of the real template, writes values over its placeholders, adds it to the body and sets the
 * globals from it; the tests then read or call them there. Since `window` outlives a test, the
 * cleanup takes the input away and sets the globals anew.
 */
import { afterEach, expect, test, vi } from 'vitest';
import template from '../../vexa.html?raw';
import { setPageGlobals } from './pageGlobals';

// `setPageGlobals` runs last, when the input is gone, so that it can't read the finished test's
// values again. It doesn't set the app's flag and function or the socket, so these are cleared by
// hand.
afterEach(() => {
	vi.restoreAllMocks();
	document.getElementById('initial-variables')?.remove();
	Object.assign(window, { ThisIsAnApp: undefined, postMobileError: undefined, socket: undefined });
	setPageGlobals();
});

/** The page's globals, with the template's placeholders filled in. */
function fill(values: Record<string, string>): void {
	const input = /<input type="hidden"[^>]*>/.exec(template)![0];
	// A name without a value keeps its `%NAME%`, which stands for a placeholder that nobody
	// filled.
	const filled = input.replace(/%(\w+)%/g, (placeholder, name) => values[name] ?? placeholder);
	document.body.insertAdjacentHTML('beforeend', filled);
	setPageGlobals();
}

test('the template gives the globals their values, and a placeholder that nobody filled means nothing', () => {
	fill({
		ACCESS_TOKEN_TTL: '5',
		SHOW_AI_SIDEBAR: 'true',
		ENABLE_DEBUG: 'false',
		AI_FIRST_USE_NOTICE: 'false',
		LOGO_URL: 'none',
		UI_DEFAULTS: 'UITheme=light',
		LANG_PARAM: 'pt-BR',
		EXTRA_EXPORT_FORMATS: 'slidra_png slidra_svg',
	});
	expect(window).toMatchObject({
		accessTokenTTL: '5',
		showAISidebar: true,
		enableDebug: false,
		aiFirstUseNotice: false,
		logoURL: 'none',
		uiDefaults: { darkTheme: 'false' },
		langParamLocale: { language: 'pt' },
		extraExportFormats: ['slidra_png', 'slidra_svg'],

		host: '',
		savedUIState: undefined,
		tileSize: 256,
		minSavedMessageTimeoutSecs: 0,
	});
});

test('every global of the template has its place there', () => {
	// The spy notes names as the reader passes them, while `getAttributeNames` gives them in lower
	// case. The sorted lists must be equal, so an attribute that is never read, or is read twice,
	// fails too.
	const attributes = vi.spyOn(Element.prototype, 'getAttribute');
	fill({});
	const asked = attributes.mock.calls.map(([name]) => name).filter((name) => name.startsWith('data-'));
	const present = document.getElementById('initial-variables')!.getAttributeNames();
	expect(asked.toSorted()).toEqual(present.filter((name) => name.startsWith('data-')).toSorted());
});

test('addresses of the server carry its root once, and the document escaped', () => {
	Object.assign(window, { host: 'wss://a.example', serviceRoot: '/root' });
	const download = window.makeHttpUrlWopiSrc('/vexa/', 'http://h/a b?c', '/download/1', 'attachment=0');
	expect(download).toBe('https://a.example/root/vexa/http%3A%2F%2Fh%2Fa%20b%3Fc/download/1?attachment=0');
	expect(window.makeWsUrl(download)).toBe(download);
	expect(window.makeWsUrl('http://other.example/a?b=1')).toBe('https://a.example/root/a?b=1');
});

test('a decorated function is the same each time, and another for another one', () => {
	const context = { name: 'c' };
	const decorate = (fn: () => string) =>
		function (this: unknown) {
			return fn.call(this) + fn.call(this);
		};
	function name(this: typeof context) {
		return this.name;
	}
	const decorated = window.memo.decorator(decorate, context)(name);
	// `bind` has fixed `this` to the context, so even a call with undefined gives "c" twice.
	expect(decorated.call(undefined)).toBe('cc');
	expect(window.memo.decorator(decorate, context)(name)).toBe(decorated);
	// A missing context counts as 0 in the memo's key, which makes this another entry.
	expect(window.memo.decorator(decorate)(name)).not.toBe(decorated);
	expect(window.memo.decorator(decorate, context)(() => '')).not.toBe(decorated);
});

test.each([
	['rgb(16, 16, 16)', '#101010'],
	['rgba(0, 95, 204, 0.5)', '#005fcc'],
	['auto', ''],
])('the focus ring in %s is %j', (outlineColor, hex) => {
	vi.spyOn(window, 'getComputedStyle').mockReturnValue({ outlineColor } as CSSStyleDeclaration);
	// Only the first three numbers count: 0, 95 and 204 become 00, 5f and cc, and the alpha is
	// dropped. In "auto" there are none.
	expect(window.getFocusRingColor()).toBe(hex);
});

test('log lines take the first open way to the server', () => {
	// `logServer` has to swallow this rejection, since its callers get no promise to catch it on.
	const post = vi.spyOn(window, 'fetch').mockRejectedValue(new Error('offline'));
	window.vexaLogging = 'page';
	window.logServer('ERROR a');
	const [address, { body }] = post.mock.calls[0] as [string, RequestInit];
	expect([address, body]).toEqual([new URL('browser-logging', location.href).pathname, 'page ERROR a']);

	const send = vi.fn();
	window.socket = { readyState: WebSocket.OPEN, send } as unknown as WebSocket;
	window.logServer('ERROR b');
	window.postMobileError = vi.fn();
	// The socket is still open here, but the app comes before it.
	window.ThisIsAnApp = true;
	window.logServer('ERROR c');
	expect([send.mock.calls, vi.mocked(window.postMobileError).mock.calls]).toEqual([
		[['ERROR b']],
		[['ERROR c']],
	]);
	expect(post).toHaveBeenCalledTimes(1);
});
