/*
 * Drives the admin console of a running server as a browser would: over HTTP for the login, then
 * over a WebSocket for everything else. Each test has a server of its own, started before it and
 * ended after it. The path is the same nearly everywhere: a login yields a cookie, the cookie
 * opens the socket, and each line sent there is paired with the next message that comes back.
 * Ordinary clients edit documents beside it, and the stored file shows what became of their text.
 */
import { mkdirSync, rmdirSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import {
	CONSOLE_PATH,
	closeDocument,
	consoleSettings,
	openDocuments,
	series,
	setSettings,
	subscribe,
} from '../../src/protocol/console';
import { textInput } from '../../src/protocol/input';
import { error, load, status } from '../../src/protocol/session';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

let server: TestServer;

beforeEach(async () => {
	server = await TestServer.start();
});

afterEach(() => server.end());

const login = (password: string) =>
	fetch(server.console.page, {
		headers: { Authorization: `Basic ${Buffer.from(`admin:${password}`).toString('base64')}` },
	});

async function connect(cookie = ''): Promise<WebSocket> {
	const socket = new WebSocket(server.address.replace('http', 'ws') + CONSOLE_PATH, { headers: { cookie } });
	await new Promise((resolve, reject) => {
		socket.on('open', resolve);
		socket.on('error', reject);
	});
	return socket;
}

/**
 * The listener is there before the line is sent, so a quick answer isn't missed. Whatever message
 * comes next counts as the answer: two calls at the same time would both get the first one.
 */
const ask = (socket: WebSocket, line: string) =>
	new Promise<string>((resolve) => {
		socket.once('message', (data) => resolve(String(data)));
		socket.send(line);
	});

test('only who knows the password sees or does anything', async () => {
	// These requests carry no password, so they are refused without starting the pause that a
	// wrong one causes.
	for (const folder of ['/admin/', '//admin/', '/%61dmin/']) {
		expect((await fetch(server.console.page.replace('/admin/', folder))).status).toBe(401);
	}
	expect((await login('wrong')).status).toBe(401);
	// Who guesses has to wait between two tries, and so has everybody else.
	const { password } = server.console;
	// Even the right password gets 429 here, as the wrong one just before has closed the login for
	// 500 milliseconds.
	expect((await login(password)).status).toBe(429);
	// A try that gets 429 doesn't lengthen the pause, so repeated tries get through in the end.
	await vi.waitFor(async () => expect((await login(password)).ok).toBe(true), { timeout: 5000 });
	await expect(connect()).rejects.toThrow();
	await expect(connect('vexa-console=guess')).rejects.toThrow();
});

test('a document that is closed for its people keeps what they have typed', async () => {
	const answer = await login(server.console.password);
	const socket = await connect(answer.headers.get('set-cookie')!.split(';')[0]);
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/welcome.txt?username=Ada' }));
	await client.next(status);

	// The figure is in units of 1024 bytes, and the first one is taken as soon as the statistics
	// are constructed.
	expect(series.mem_stats.read(await ask(socket, 'mem_stats'))[0]).toBeGreaterThan(1000);
	const [document] = openDocuments.read(await ask(socket, 'documents'));
	expect(document).toMatchObject({ name: 'welcome.txt', users: ['Ada'] });
	// The answer is awaited only after the typing, so that closing and text are on their way
	// together.
	const closed = ask(socket, closeDocument.write(`id=${document.id}`));
	client.input(textInput, { id: '0', text: 'On its way' });
	expect(openDocuments.read(await closed)).toEqual([]);
	expect(await client.next(error)).toMatchObject({ kind: 'closedbyadmin' });
	await client.next(error);
	expect(server.read('welcome.txt')).toContain('On its way');
	socket.close();
});

test('a document that cannot be stored stays, also for who comes next', async () => {
	const answer = await login(server.console.password);
	const socket = await connect(answer.headers.get('set-cookie')!.split(';')[0]);
	const open = async (text: string) => {
		const client = await TestClient.connect(server.address);
		client.send(load.write({ url: 'samples/welcome.txt?username=Ada' }));
		await client.next(status);
		client.input(textInput, { id: '0', text });
		return client;
	};
	// There is no way to write the file.
	mkdirSync(join(server.storage, 'welcome.txt.new'));
	const client = await open('Erstens');
	await ask(socket, closeDocument.write('id=welcome.txt'));
	for (let i = 0; i < 2; i++) await client.next(error);
	await open('Zweitens');
	// With the folder gone the file can be written again, and the restart has to bring both texts
	// into it.
	rmdirSync(join(server.storage, 'welcome.txt.new'));
	await server.restart();
	for (const text of ['Erstens', 'Zweitens']) expect(server.read('welcome.txt')).toContain(text);
	socket.close();
});

test('another pace of measuring holds from now on, however long the last one was', async () => {
	const answer = await login(server.console.password);
	const socket = await connect(answer.headers.get('set-cookie')!.split(';')[0]);
	const setInterval = (text: string) => ask(socket, setSettings.write({ mem_stats_interval: text }));
	// The value is cut to 2 ** 31 - 1, which is nearly 25 days. Without a new timer, the next
	// measurement would be that far off.
	expect(consoleSettings.read(await setInterval('9999999999')).mem_stats_interval).toBe('2147483647');
	await setInterval('200');
	const measured = ask(socket, subscribe.write('mem_stats'));
	// The third argument is what the promise resolves with. Two seconds are ten intervals of 200.
	const late = new Promise((resolve) => setTimeout(resolve, 2000, 'late'));
	expect(await Promise.race([measured, late])).not.toBe('late');
	socket.close();
});

test('the end of the server waits for what is on its way', async () => {
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: 'samples/welcome.txt?username=Ada' }));
	await client.next(status);
	client.input(textInput, { id: '0', text: 'Last words' });
	// Nothing is awaited between typing and restart, so the text may not even have been handled
	// yet.
	await server.restart();
	expect(server.read('welcome.txt')).toContain('Last words');
});
