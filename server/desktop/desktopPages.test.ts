/*
 * Asks a running server for what the desktop pages need: templates with pictures, room for drafts,
 * and the size of earlier versions. Each test gets a server of its own, so drafts and versions
 * from one can't disturb another. Answers are checked together with what lies in the storage
 * afterwards.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FILES } from '../page';
import { TestServer } from '../TestServer';

let server: TestServer;

beforeEach(async () => {
	server = await TestServer.start({});
});

afterEach(() => server.end());

const ask = (path: string, options?: RequestInit) => fetch(server.address + FILES + path, options);
const draft = (name: string, body: string, headers = {}) =>
	ask(`/drafts?name=${encodeURIComponent(name)}`, { method: 'POST', body, headers });

test('each template has a file and a picture', async () => {
	const templates: { path: string; preview?: string; type: string }[] = await (
		await ask('/templates/index.json')
	).json();
	// As sets, these say that each type has at least one template and that there is no further
	// type.
	expect(new Set(templates.map(({ type }) => type))).toEqual(new Set(['pennar', 'tavlo', 'slidra', 'sketo']));
	for (const { path, preview } of templates) {
		// Blank ones have their file in the address.
		if (!preview) continue;
		expect((await ask(`/${path}`)).status).toBe(200);
		const picture = new Uint8Array(await (await ask(`/${preview}`)).arrayBuffer());
		// A PNG file begins with a byte that is no letter, followed by these three.
		expect(String.fromCharCode(...picture.slice(1, 4))).toBe('PNG');
	}
	// The first is a broken escape, on which `decodeURIComponent` would throw, and the second
	// would lead out of the folder. Both are just names that no template has.
	for (const path of ['%E0%A4%A', '..%2Fapp.js', 'none.txt']) {
		expect((await ask(`/templates/${path}`)).status).toBe(404);
	}
});

test('a draft never takes the place of another document', async () => {
	const addresses = [];
	// One after the other, since the second name depends on the first draft being there.
	for (const body of ['One', 'Two']) addresses.push(await (await draft('My letter.txt', body)).text());
	expect(addresses).toEqual(['samples/My-letter.txt', 'samples/My-letter-2.txt']);
	expect([server.read('My-letter.txt'), server.read('My-letter-2.txt')]).toEqual(['One', 'Two']);
	// The address has hyphens for spaces, so the title is kept in a file beside the document, with
	// the same number added.
	expect(server.read('My-letter-2.txt.title')).toBe('My letter 2.txt');
	expect(await (await draft('welcome.txt', '')).text()).toBe('samples/welcome-2.txt');
	expect(await (await draft('../../x.txt', '')).text()).toBe('samples/-x.txt');

	expect((await draft('program.exe', '')).status).toBe(415);
	// The type would be accepted here: it is the foreign origin that is refused.
	expect((await draft('a.txt', '', { Origin: 'https://elsewhere.example' })).status).toBe(403);
});

test('earlier versions of all documents can be deleted, and not by other sites', async () => {
	const version = { id: '1', author: 'Ada', dateTime: '2026-01-01', content: 'x'.repeat(2000) };
	writeFileSync(join(server.storage, 'welcome.txt.versions'), JSON.stringify([version]));
	const { versions: listed } = server.documentAt('samples/welcome.txt');
	expect(listed?.describe()).toHaveLength(1);
	// The address says `most=0` even when only the size is asked for. It deletes nothing unless it
	// comes with POST.
	const versions = (options?: RequestInit) => ask('/kept-versions?most=0', options);
	const size = async () => (await versions()).json();
	expect(await size()).toBeGreaterThan(1000);
	const foreign = { method: 'POST', headers: { Origin: 'https://elsewhere.example' } };
	expect((await versions(foreign)).status).toBe(403);
	expect(await size()).toBeGreaterThan(1000);
	expect(await (await versions({ method: 'POST' })).json()).toBe(0);
	// The document was open all along, so its own list must be emptied too, not just what is
	// stored.
	expect(listed?.describe()).toEqual([]);
});
