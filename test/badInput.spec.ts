/** What the page gets is broken, or the browser lacks something: the document is there all the same. */

import type { Page, WebSocketRoute } from '@playwright/test';
import { expect, lines, type Person, test } from './editor';

/** Lets a test do what it wants with the messages that the server sends. */
async function onServerMessage(
	page: Page,
	handle: (message: string | Buffer, client: WebSocketRoute) => void,
): Promise<void> {
	// The route holds for sockets opened after this call, so it has to be set before the page is
	// opened.
	await page.routeWebSocket(/ws/, (client) => {
		// A handler on the server's side ends the automatic forwarding in that direction: what
		// `handle` doesn't send on never reaches the page. Messages from the page to the server
		// still pass by themselves.
		client.connectToServer().onMessage((message) => handle(message, client));
	});
}

/** What the page logs about trouble. */
function errorsOf(page: Page): string[] {
	// The array is returned while still empty and fills as the page runs, so a test has to call
	// this before it opens the document and read it at the end.
	const errors: string[] = [];
	page.on('console', (line) => line.type() === 'error' && errors.push(line.text()));
	page.on('pageerror', (error) => errors.push(`uncaught: ${error}`));
	return errors;
}

/** Types, and compares the lines below the caret with what somebody sees who has no trouble. */
async function expectSoundDocument(ada: Person, join: () => Promise<Person>): Promise<void> {
	// In a document made by `lines`, the caret lands behind "Line " here. The typing then splits
	// that line: "Line up" stays first, and "the next " goes in front of what was left of it.
	await ada.press('Control+ArrowRight');
	await ada.type('up');
	await ada.press('Enter', 'Home');
	await ada.type('the next ');
	await ada.press('Control+Home');
	// The caret is back in the first line, so a strip that starts at its lower edge leaves it out
	// of both pictures.
	const { y, height } = await ada.caret();
	// Joining comes after the edits: the second person gets the finished text, while the first
	// page had to arrive at it step by step.
	const eve = await join();
	const below = [y + height, 650] as const;
	// Two blank strips would be equal as well, so there has to be enough ink before the comparison
	// means something.
	await expect.poll(() => eve.ink(...below)).toBeGreaterThan(1000);
	await expect.poll(async () => (await ada.picture(...below)) === (await eve.picture(...below))).toBe(true);
}

test('lines that make no sense are logged, and the next ones are handled', async ({ page, open, join }) => {
	const nonsense = [
		'',
		'status: nonsense',
		'statusupdate: {}',
		'statusupdate: {"type":"text","width":"wide","height":null,"viewid":1}',
		'viewinfo: [null]',
		'invalidatecursor: {"viewId":1,"rectangle":',
		'invalidatecursor: {"viewId":1,"rectangle":"here"}',
		'invalidatetiles: part=0 x=left',
		'textselection: 1, 2, x',
		'tile: nviewid=0 part=0 width=256',
		'something: else',
		'jsdialog: {"id":"1","jsontype":"sidebar","type":"container","children":"none"}',
		'jsdialog: {"id":"1","jsontype":"notebookbar","action":"update","control":null}',
		'hrulerupdate: {"margin1":"wide"}',
		'tooltip: {"type":"generaltooltip","rectangle":5}',
		'contextmenu: {"menu":3}',
		'wopi: []',
		Buffer.from([0, 1, 2, 255]),
		Buffer.from('delta: part=0\n\xff\xff', 'latin1'),
	];
	// Counts across the whole test and goes round the list: with 19 entries, the message with
	// index 19 is preceded by the first entry again.
	let next = 0;
	const errors = errorsOf(page);
	await onServerMessage(page, (message, client) => {
		// The nonsense goes ahead of the real message, so each real one is handled directly after
		// something broken.
		client.send(nonsense[next++ % nonsense.length]);
		client.send(message);
	});
	await expectSoundDocument(await open(lines(30)), join);
	// More messages than entries means that each kind of nonsense was sent at least once.
	expect(next).toBeGreaterThan(nonsense.length);
	// Complaints in the console are expected here. Only exceptions that nobody caught carry this
	// prefix.
	expect(errors.filter((error) => error.startsWith('uncaught'))).toEqual([]);
	expect(errors.join()).toContain('nonsense');
	await expect(page.getByRole('button', { name: 'Bold' })).toBeVisible();
});

test('a slow connection loses nothing', async ({ page, open, join, server }) => {
	await page.routeWebSocket(/ws/, (client) => {
		const connection = client.connectToServer();
		// Handlers on both sides replace the automatic forwarding, and each direction waits 100
		// ms, so a question and its answer take at least 200 ms. Equal delays keep the messages in
		// their order.
		connection.onMessage((message) => void setTimeout(() => client.send(message), 100));
		client.onMessage((message) => void setTimeout(() => connection.send(message), 100));
	});
	const ada = await open(lines(30));
	await expectSoundDocument(ada, join);
	// The caret is still at the start of the document, so this copies "Line up" and pastes it into
	// a new line below. With the "!" the line at index 1 becomes "Line up!".
	await ada.press('Shift+End', 'Control+c', 'End', 'Enter', 'Control+v');
	await ada.type('!');
	await expect.poll(async () => (await server.text()).split('\n')[1]).toBe('Line up!');
});

test.describe('where documents come as tiles', () => {
	test.use({ parameters: '&vector=false' });

	test('a tile with broken bytes is logged and asked for again', async ({ page, open, join }) => {
		const errors = errorsOf(page);
		let tiles = 0;
		await onServerMessage(page, (message, client) => {
			// The bytes behind the first line break (10) are the payload. Without a line break
			// `indexOf` gives -1, the sum is 0, and the message passes unchanged, as text does.
			const payload = typeof message === 'string' ? 0 : message.indexOf(10) + 1;
			// The counter comes last in the condition, so it counts only binary messages with a
			// payload. Every third of them is damaged, and the others arrive whole.
			if (typeof message !== 'string' && payload && ++tiles % 3 === 0) {
				// In turn the head, the content, and the end that is missing.
				const at = payload + (tiles % 9);
				// The third tile has the byte at offset 3 inverted, the sixth is cut off after 36
				// bytes of payload, the ninth has its very first byte inverted, and the twelfth
				// ends after 33 bytes.
				if (tiles % 2) message[at] ^= 255;
				else message = message.subarray(0, at + 30);
			}
			client.send(message);
		});
		await expectSoundDocument(await open(lines(30)), join);
		// Without this the test would also pass if no damage had been noticed, as the next check
		// accepts an empty list.
		expect(errors.length).toBeGreaterThan(0);
		expect(errors.filter((error) => !/^The tile .* can't be decoded/.test(error))).toEqual([]);
	});

	test('without workers the page decodes the tiles', async ({ page, open, join }) => {
		// Init scripts run before the scripts of the page, so the page finds no `Worker` from the
		// start. This has to come before `open`.
		await page.addInitScript(() => {
			Reflect.deleteProperty(window, 'Worker');
		});
		await expectSoundDocument(await open(lines(30)), join);
		expect(page.workers()).toEqual([]);
	});

	test('the page also decodes the tiles when its workers fail to load', async ({ page, open, join }) => {
		// Here the constructor exists but the script can't be fetched, so the page learns of the
		// failure only after it has created a worker.
		await page.route(/tileWorker/, (route) => route.abort());
		await expectSoundDocument(await open(lines(30)), join);
		expect(page.workers()).toEqual([]);
	});

	test('the page also decodes the tiles when its workers may not run WebAssembly', async ({
		page,
		open,
		join,
	}) => {
		await page.route(/tileWorker/, async (route) => {
			const response = await route.fetch();
			// A worker loaded over the network is bound by the policy of its own response.
			// `script-src 'self'` lets the script run but forbids it to compile WebAssembly, so
			// the failure comes later than in the test before. The other headers stay as they
			// were.
			const headers = { ...response.headers(), 'content-security-policy': "script-src 'self'" };
			await route.fulfill({ response, headers });
		});
		await expectSoundDocument(await open(lines(30)), join);
		expect(page.workers()).toEqual([]);
	});
});
