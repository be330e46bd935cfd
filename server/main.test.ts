/** The server as `npm start` runs it. */

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import { invalidateCursor } from '../src/protocol/cursors';
import { getTextSelection, textInput, textSelectionContent, vyx } from '../src/protocol/input';
import { ping, pong } from '../src/protocol/session';
import { CLEANUP } from '../src/protocol/slides/cleanup';
import { startDocumentServer } from './DocumentServer';
import { TestClient } from './TestClient';

function start(port: number) {
	// Started by Node itself, without `npm start` between, so that signals and the exit code are
	// the server's own. It is killed at the end even if the test has failed, or it would run on.
	const server = spawn(
		process.execPath,
		['--import', 'tsx', fileURLToPath(new URL('main.ts', import.meta.url))],
		{ env: { ...process.env, PORT: String(port) } },
	);
	onTestFinished(() => void server.kill('SIGKILL'));
	return server;
}

// Busy machines take half a minute to begin a process.
test('a taken port is said in one line, and Ctrl+C loses nothing that was typed', async () => {
	// Port 0 lets the system choose a free port. Its number is known only once the server listens,
	// hence the wait before `address()` is read.
	const other = createServer().listen(0, '127.0.0.1');
	await once(other, 'listening');
	onTestFinished(() => void other.close());
	// Both at once: a process takes long to begin on a busy machine.
	const [running, refused] = [start(0), start((other.address() as AddressInfo).port)];
	// All three waits begin together. If they came one after another, the refused process could
	// complain and exit before anybody listened for it.
	const [[output], [complaint], [code]] = await Promise.all([
		once(running.stdout, 'data'),
		once(refused.stderr, 'data'),
		once(refused, 'exit'),
	]);
	expect(String(complaint)).toMatch(/^Port \d+ is taken.*\n$/);
	expect(code).toBe(1);
	// The whole match is the address and the group is the port, which the second server below
	// takes over.
	const [address, port] = /http:\/\/localhost:(\d+)/.exec(String(output))!;

	const client = await TestClient.open(address, 'samples/long.txt');
	const sequence = client.input(textInput, { id: '0', text: 'Just typed. ' });
	// The cursor that answers this very input shows that the text has arrived in the document.
	// Only then may the signal come.
	await client.next(invalidateCursor, ({ inputSequence }) => inputSequence === sequence);
	// The terminal sends it to the server and to `npm start`, which hands it on.
	const ended = once(running, 'exit');
	// The second signal follows after a few milliseconds, to come while the first is still being
	// handled. Code 0 without a signal means that the server ended by itself and wasn't cut off.
	running.kill('SIGINT');
	await new Promise((resolve) => setTimeout(resolve, 3));
	running.kill('SIGINT');
	expect(await ended).toEqual([0, null]);

	// A new server has only what was stored to go by, so the typed words must have reached the
	// disk before the first one ended.
	const again = await startDocumentServer({ port: Number(port) });
	try {
		const reader = await TestClient.open(again.address, 'samples/long.txt');
		reader.send(vyx.write({ command: '.vyx:SelectAll' }));
		reader.send(getTextSelection.write({ mimetype: 'text/plain' }));
		expect((await reader.next(textSelectionContent))['text/plain']).toMatch(/^Just typed\. /);
	} finally {
		await again.stop();
		// Otherwise the changed text would stay on the disk after the test.
		rmSync(again.storage, { recursive: true });
	}
}, 180_000);

test('an answer that fails later on ends nothing', async () => {
	const running = start(0);
	const [output] = await once(running.stdout, 'data');
	const client = await TestClient.open(
		/http:\/\/localhost:\d+/.exec(String(output))![0],
		'samples/shapes.slides',
	);
	const value = JSON.stringify({ request: 1, action: 'scan', options: { resolution: 'any' } });
	client.send(vyx.write({ command: CLEANUP, arguments: { DataJson: { value } } }));
	// The line comes from the handler of unhandled rejections in main.ts. Without such a handler
	// Node would end the process, and the ping below would get no answer.
	expect(String((await once(running.stderr, 'data'))[0])).toMatch(/^Failed to finish an answer/);
	client.send(ping);
	await client.next(pong);
});
