/*
 * Asks a running server for files of extensions over HTTP and checks status, policy and text. Both
 * tests share one set of client files: extension `a` for everybody, and `b` in the folder of the
 * preset `acme`.
 */
import { request } from 'node:http';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestExtensions } from './TestExtensions';

let extensions: TestExtensions;

beforeAll(async () => {
	const files = {
		'vexa.html': '<input data-preset-config-id="%PRESET_CONFIG_ID%">',
		'extensions/index.json': '["a"]',
		'extensions/vexa.js': 'kit',
		'extensions/a/panel.html': 'panel',
		'preset/acme/extensions/b/manifest.json': '{}',
	};
	extensions = await TestExtensions.start(files, 'acme');
});

afterAll(() => extensions.end());

/** As the path stands: `fetch` would tidy it. */
function get(path: string): Promise<{ status?: number; policy?: string | string[]; text: string }> {
	return new Promise((resolve, reject) => {
		request({ port: extensions.server.port, path: `/browser/dist/${path}` }, async (response) => {
			let text = '';
			for await (const chunk of response) text += chunk;
			resolve({ status: response.statusCode, policy: response.headers['content-security-policy'], text });
		})
			.on('error', reject)
			.end();
	});
}

// `filePathOf` brings each spelling to `/extensions/a/panel.html`: `%65` becomes `e`, doubled
// slashes and `./` vanish, and the query is cut off.
test.each([
	'extensions/a/panel.html',
	'/extensions/a/panel.html',
	'./extensions//a/panel.html',
	'%65xtensions/a/panel.html',
	'extensions/a/panel.html?lang=de',
])('the page of an extension is shut off from the editor: %s', async (path) => {
	expect(await get(path)).toEqual({ status: 200, policy: expect.stringMatching(/^sandbox /), text: 'panel' });
});

test('what extensions share is in the folder of an administrator too, and nothing else is', async () => {
	expect((await get('vexa.html')).text).toContain('"acme"');
	// The preset's folder has no `vexa.js`; a path without a slash falls back to
	// `/extensions/vexa.js`.
	expect(await get('preset/acme/extensions/vexa.js')).toMatchObject({ status: 200, text: 'kit' });
	expect((await get('preset/acme/extensions/b/manifest.json')).status).toBe(200);
	// `index.json` is kept from that fallback by its name, the paths in `a` by their slash; the
	// last one comes down to `/preset/vexa.html`, where nothing lies.
	for (const missing of ['index.json', 'a/panel.html', 'a/panel', '..%2f..%2fvexa.html']) {
		expect((await get(`preset/acme/extensions/${missing}`)).status, missing).toBe(404);
	}
	// With `extensions: []`, sirv doesn't try `panel.html` for `panel`.
	expect((await get('extensions/a/panel')).status).toBe(404);
});
