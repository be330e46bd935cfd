/*
 * Runs the add-on from `public/extensions/letters` and a tiny second one on a real document
 * server, with the test in the place of the user's page. A test sends a call, answers the script's
 * questions in the order in which they come, and then reads the result of the call. Both tests
 * share one server and its temporary client folder.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { proxyCall, proxyReturn } from '../../src/protocol/extensions';
import { TestClient } from '../TestClient';
import { call, resultOf, TestExtensions } from './TestExtensions';

const folder = 'extensions/letters/';
const letters = new URL(`../../public/${folder}`, import.meta.url);
const hasty = `
function onOpen() { DocumentApp.getActiveDocument().getCursor().insertText('Unasked'); }
`;

let extensions: TestExtensions;

beforeAll(async () => {
	const names = readdirSync(letters, { recursive: true, encoding: 'utf8' });
	// A recursive listing has folders too, which `readFileSync` can't read; names with a dot are
	// taken for files.
	const files = names
		.filter((name) => name.includes('.'))
		.map((name) => [folder + name, readFileSync(new URL(name, letters), 'utf8')]);
	extensions = await TestExtensions.start({
		...Object.fromEntries(files),
		'extensions/index.json': '["letters", "hasty"]',
		'extensions/hasty/_vexa-gas.json': '{ "scripts": ["a.gs"] }',
		'extensions/hasty/a.gs': hasty,
	});
});

afterAll(() => extensions.end());

const addOn = { extensionId: 'letters', kind: 'gas', proxyId: 'gas-1' } as const;
const value = (of: unknown) => ({ __vexaGas: true, value: of });

/** Answers the next question of the script. */
async function answer(client: TestClient, method: string, given: unknown): Promise<unknown[] | undefined> {
	// The script waits until a `proxyReturn` with this `callId` arrives, so a question left
	// unanswered would keep its call from ending.
	const { args, callId } = await client.next(proxyCall, (question) => question.method === method);
	client.send(proxyReturn.write({ callId: String(callId), value: given }));
	return args;
}

test('the sample shows a page, asks a question, fetches something and writes a letter', async () => {
	const client = await TestClient.open(extensions.server.address);
	const menu = await resultOf(client, call(client, '__vexaGasMenu', addOn));
	expect(menu).toEqual(value([{ functionName: 'askForName', caption: 'Write a Letter' }]));

	const asked = call(client, 'askForName', addOn);
	await answer(client, 'userPropGetProperty', { IsPresent: true, Value: 'Ada' });
	// Pages are shown through `tellPage`, which waits for nobody, so the call ends below without
	// an answer to this.
	expect(await client.next(proxyCall)).toEqual({
		proxyId: 'gas-1',
		method: 'showSidebar',
		args: ['sidebar.html', '', { name: 'Ada' }, null, null],
	});
	expect(await resultOf(client, asked)).toEqual(value(null));

	const written = call(client, 'writeLetter', { ...addOn, args: ['Grace'] });
	expect(await answer(client, 'alert', 'YES')).toEqual(['Letters', 'Is Grace a friend of yours?', 'YES_NO']);
	// "À" is two bytes in UTF-8, which `readBase64` writes as `%c3%80` and decodes together; taken
	// byte by byte it would become two characters.
	const body = Buffer.from('{ "friend": "À bientôt" }').toString('base64');
	const fetched = { code: 200, headerNames: [], headerValues: [], body, error: '' };
	const request = await answer(client, 'urlFetch', fetched);
	expect(request).toEqual(['letters/endings.json', 'GET', '', '', false, [], [], true]);
	expect(await answer(client, 'userPropSetProperty', null)).toEqual(['name', 'Grace']);
	expect(await resultOf(client, written)).toEqual(value(true));
	const text = extensions.server.documentAt('samples/welcome.txt').write();
	expect(text).toMatch(/Hello Grace,\W+Thank you for your letter\.\W+À bientôt/);
});

test('an add-on changes nothing while its menu is collected', async () => {
	const client = await TestClient.open(extensions.server.address);
	const menu = call(client, '__vexaGasMenu', { ...addOn, extensionId: 'hasty' });
	// Collecting the menu runs `onOpen`, whose insertion throws, and `resultOf` gives the message
	// of that error.
	expect(await resultOf(client, menu)).toBe('Nobody has asked for it yet');
});
