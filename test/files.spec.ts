/** Files that go into a document, and files that are made of it. */

import { readFile } from 'node:fs/promises';
import { createCanvas } from '@napi-rs/canvas';
import type { Page } from '@playwright/test';
import { dispatch, expect, test } from './editor';

/**
 * The name is made of the colour, as in black.png, and the whole picture of 200 by 100 has that
 * one colour.
 */
function draw(colour: string) {
	const canvas = createCanvas(200, 100);
	const context = canvas.getContext('2d');
	context.fillStyle = colour;
	context.fillRect(0, 0, 200, 100);
	return { name: `${colour}.png`, mimeType: 'image/png', buffer: canvas.toBuffer('image/png') };
}

async function insert(page: Page, colour: string): Promise<void> {
	// Waiting for the chooser begins before the command that brings it, so that it can't be
	// missed.
	const chooser = page.waitForEvent('filechooser');
	await dispatch(page, 'localgraphic');
	await (await chooser).setFiles(draw(colour));
}

test('a picture from disk is there for everybody, and goes from one tab to another', async ({
	page,
	open,
	join,
	server,
}) => {
	const ada = await open('Look: ');
	const bob = await join('Bob');
	await ada.press('End');
	await insert(page, 'black');
	// Bob does nothing for it. The picture alone has 200 × 100 = 20,000 pixels, which the bound
	// stays below.
	await expect.poll(() => bob.ink(0, 600)).toBeGreaterThan(15_000);
	await expect.poll(server.text).toMatch(/^Look: <img src="data:image\/png;base64,[\w+/=]+">$/);

	// A picture counts as one letter, so a single step back selects it.
	await ada.press('Shift+ArrowLeft', 'Control+c', 'End', 'Control+v');
	// Two pictures cut the text into three pieces.
	await expect.poll(async () => (await server.text()).split('<img').length).toBe(3);
	// The first step takes back the pasted picture, the second the one from disk.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(server.text).toBe('Look: ');
});

test('the document is downloaded as text and PDF, and printed', async ({ page, open }) => {
	await open('<b>One</b>\ntwo');
	const download = async (action: string) => {
		const [file] = await Promise.all([page.waitForEvent('download'), dispatch(page, action)]);
		// Read as Latin-1, each byte becomes one letter, so the bytes of a PDF can be compared as
		// well as plain text.
		return `${file.suggestedFilename()}: ${await readFile(await file.path(), 'latin1')}`;
	};
	expect(await download('downloadas-txt')).toBe('notes.txt: One\ntwo');
	expect(await download('exportdirectpdf')).toMatch(/^notes\.pdf: %PDF/);

	await dispatch(page, 'print');
	const printed = page.locator('iframe[title="Print dialog"]');
	await expect(printed).toBeAttached();
	expect(await printed.evaluate(async (frame: HTMLIFrameElement) => (await fetch(frame.src)).text())).toMatch(
		/^%PDF/,
	);
});

test('uploads that overlap, and end while the connection is down, all arrive', async ({
	page,
	open,
	server,
}) => {
	// While this is set, each new connection is closed at once, so trying again doesn't help the
	// page.
	let isDown = false;
	let cut = () => {};
	await page.routeWebSocket(/ws/, (client) => {
		if (isDown) void client.close();
		else {
			client.connectToServer();
			// Set anew for each connection, so it closes the latest one.
			cut = () => void client.close();
		}
	});
	const finish: (() => Promise<void>)[] = [];
	await page.route('**/insertfile', async (route) => {
		// The server gets the file straight away. Only its answer is held back, until the test
		// calls the function that is kept in `finish`.
		const answer = await route.fetch();
		finish.push(() => route.fulfill({ response: answer }));
	});
	await open('');
	await insert(page, 'black');
	await insert(page, 'white');
	await expect.poll(() => finish).toHaveLength(2);
	await expect(page.getByText('Uploading...')).toBeVisible();
	// The order is turned round: the answer that came in last is handed out first, and one upload
	// is still open afterwards.
	await finish[1]();
	await expect.poll(server.text).toMatch(/^<img[^<]+$/);
	await expect(page.getByText('Uploading...')).toBeVisible();

	// Set before the cut, or the page could be back before the second upload has ended.
	isDown = true;
	cut();
	const lost = page.getByText('The server has been disconnected. Reconnecting...');
	await expect(lost).toBeVisible();
	// This answer reaches the page while it has no connection, so the picture can't go into the
	// document yet. It has to be kept until there is one.
	await finish[0]();
	await expect(page.getByText('Uploading...')).toBeHidden();
	isDown = false;
	await expect(lost).toBeHidden();
	await expect.poll(server.text).toMatch(/^<img[^<]+<img[^<]+$/);
});
