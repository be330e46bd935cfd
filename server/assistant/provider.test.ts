/** A model elsewhere, in whose place a small server answers. */

import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { assistantCancel, assistantRequest, assistantResult } from '../../src/protocol/assistant';
import { viewSetting } from '../../src/protocol/settings';
import { type DocumentServer, startDocumentServer } from '../DocumentServer';
import { TestClient } from '../TestClient';
import { takeProvider } from './provider';

/**
 * Runs a document server against a small HTTP server on the same machine, so that tests see both
 * what a provider receives and what the client gets back. A test that asks through the client sets
 * `respond` first; the hooks start and stop both servers around each test. The key is a fixed
 * text, which lets the tests search results and logs for it.
 */
const KEY = 'sk-secret-4711';

let respond: (request: IncomingMessage, response: ServerResponse) => unknown;
/**
 * Looks up `respond` at each request, so a test can swap the answer while the server listens.
 */
const elsewhere = createServer((request, response) => respond(request, response));
let server: DocumentServer;
let client: TestClient;
let logged: unknown[][];
let address: string;

beforeEach(async () => {
	// This is the array that the spy goes on filling, so `logged` also shows what is written later
	// in the test.
	logged = vi.spyOn(console, 'error').mockImplementation(() => {}).mock.calls;
	// Port 0 lets the system pick a free one, so the address can be read only once the server
	// listens.
	await new Promise<void>((resolve) => elsewhere.listen(0, '127.0.0.1', resolve));
	address = `http://127.0.0.1:${(elsewhere.address() as AddressInfo).port}`;
	// The address ends in a slash that has to be cut before the path is added: the first test
	// expects a single one in `/v1/chat/completions`.
	server = await startDocumentServer({
		port: 0,
		provider: { address: `${address}/v1/`, model: 'large', key: KEY },
	});
	client = await TestClient.connect(server.address);
});

afterEach(async () => {
	await server.stop();
	// close() calls back only when no connection is left, so one that is still open would hold up
	// the hook.
	elsewhere.closeAllConnections();
	await new Promise((resolve) => elsewhere.close(resolve));
});

/**
 * Takes the next result without comparing its id, so questions have to be asked one after the
 * other.
 */
async function ask(content: string, requestId = content) {
	const messages = [{ role: 'user', content } as const];
	const tone = { tone: 'custom', customToneDescription: 'like a pirate', emojify: true };
	client.send(assistantRequest.write({ messages, requestId, docType: 'text', ...tone }));
	return client.next(assistantResult);
}

const completion = (content: unknown) => JSON.stringify({ choices: [{ message: { content } }] });

test('the provider gets the question with how to answer, and its key is nowhere else', async () => {
	client.send('load url=samples/welcome.txt');
	expect(await client.next(viewSetting)).toMatchObject({ aiConfigured: true, aiModelName: 'large' });
	let asked: unknown;
	respond = async (request, response) => {
		const body = JSON.parse(Buffer.concat(await request.toArray()).toString());
		asked = [request.url, request.headers.authorization, body];
		response.end(completion('**Aye**'));
	};
	expect(await ask('Hi')).toEqual({ requestId: 'Hi', success: true, content: '**Aye**' });
	expect(asked).toEqual([
		'/v1/chat/completions',
		`Bearer ${KEY}`,
		{
			model: 'large',
			messages: [
				{ role: 'system', content: expect.stringMatching(/text document.*pirate.*emoji/) },
				{ role: 'user', content: 'Hi' },
			],
		},
	]);

	const paths: (string | undefined)[] = [];
	// Seven of the nine bodies quote the key, so passing any of them on would show in the result.
	// The 307 leads to `/taken`, which would turn up in `paths` if the redirect were followed.
	// `null` is valid JSON but has no choices, and 500 has no code of its own in the map, so it
	// tests the fallback for 500 and above.
	const answers: [code: string, status: number, body: string, headers?: Record<string, string>][] = [
		['apiInvalidKey', 401, `Incorrect key: ${KEY}`],
		['apiKeyPermissions', 403, KEY],
		['apiRateLimited', 429, KEY],
		['apiServerError', 500, KEY],
		['apiServiceUnavailable', 503, KEY],
		['apiError', 307, KEY, { Location: `${address}/taken` }],
		['aiBadResponse', 200, `<p>${KEY}`],
		['aiBadResponse', 200, 'null'],
		['emptyResponse', 200, completion('')],
	];
	for (const [code, status, body, headers] of answers) {
		respond = ({ url }, response) => {
			paths.push(url);
			response.writeHead(status, headers).end(body);
		};
		const result = await ask('Hi', code);
		expect(result).toMatchObject({ success: false, errorCode: code });
		expect(JSON.stringify(result)).not.toContain(KEY);
	}
	// Without a status or a body, fetch itself rejects, which is a different path from the
	// statuses above.
	respond = (request) => request.socket.destroy();
	expect(await ask('Hi', 'gone')).toMatchObject({ errorCode: 'connectionFailed' });
	expect(new Set(paths)).toEqual(new Set(['/v1/chat/completions']));
	// The number of the status is logged, but not what the provider wrote with it.
	expect(logged.flat().join('\n')).toMatch(/status 401/);
	expect(logged.flat().join('\n')).not.toContain(KEY);
});

test('whoever stops ends the request to the provider, too', async () => {
	client.send('load url=samples/welcome.txt');
	// The executor runs at once, so `respond` is set before the question goes out. It never
	// answers: it cancels once the request has arrived, and `close` then comes from the aborted
	// fetch dropping the connection. If cancelling didn't reach the provider, the test would run
	// into its time limit.
	const ended = new Promise<void>((resolve) => {
		respond = (_request, response) => {
			response.once('close', resolve);
			client.send(assistantCancel.write('slow'));
		};
	});
	void ask('Hi', 'slow');
	await ended;
});

test('the stand-in answers as a provider does', async () => {
	// Goes to the document server by plain HTTP, not through a view, and so needs no client.
	const askStandIn = (key: string) =>
		fetch(`${server.address}/browser/dist/ai/v1/chat/completions`, {
			method: 'POST',
			headers: { Authorization: `Bearer ${key}` },
			body: JSON.stringify({ model: 'any', messages: [{ role: 'user', content: 'Hi' }] }),
		});
	expect((await askStandIn('wrong')).status).toBe(401);
	expect(await (await askStandIn('test')).json()).toMatchObject({
		choices: [{ message: { content: expect.stringContaining('Hi') } }],
	});
});

test('the key leaves the variables of the process, and no complaint about it quotes it', () => {
	const variables = { AI_URL: 'https://provider.example/v1', AI_MODEL: 'large', AI_KEY: KEY };
	// takeProvider deletes the key from the object that it gets; the copy keeps `variables` whole
	// for the loop below.
	const given = { ...variables };
	expect(takeProvider(given)).toEqual({ address: variables.AI_URL, model: 'large', key: KEY });
	expect(given).not.toHaveProperty('AI_KEY');
	expect(takeProvider({})).toBeUndefined();
	// Each of these fails at another check: one of the three is missing, the protocol isn't HTTP,
	// or the key has a line break.
	for (const wrong of [{ AI_MODEL: '' }, { AI_URL: 'file:///etc' }, { AI_KEY: `${KEY}\n` }]) {
		// The lookahead, with the `s` flag, rules out the start of the key anywhere in the
		// message, even behind a line break; the rest demands that a variable is named.
		expect(() => takeProvider({ ...variables, ...wrong })).toThrow(/^(?!.*sk-).*AI_/s);
	}
});
