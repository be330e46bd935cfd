/** The connection to the server is lost and comes back. */

import type { Page } from '@playwright/test';
import { expect, lines, test } from './editor';

const lost = (page: Page) => page.getByText('The server has been disconnected. Reconnecting...');
const inputMayBeMissing = (page: Page) => page.getByText('The connection was lost while you were typing.');

test('the page waits for its server, and goes on in the same place', async ({ page, server, open }) => {
	const ada = await open(lines(100));
	await ada.dragScrollBar(0.5);
	await page.mouse.click(400, 300);
	await ada.type('before');
	const caret = await ada.caret();

	await server.stop();
	await expect(lost(page)).toBeVisible();
	await ada.type('meanwhile');
	await ada.press('Control+a', 'Delete');
	await page.mouse.click(500, 500);

	await server.start();
	await expect(lost(page)).toBeHidden();
	expect(await ada.caret()).toEqual(caret);
	await ada.type(' after');
	await expect.poll(server.text).toContain('before after');
	expect((await server.text()).split('\n')).toHaveLength(100);
	// Everything had been answered.
	await expect(inputMayBeMissing(page)).toBeHidden();
});

test('a drop in the middle of a word is said, and doubles nothing', async ({ page, server, open }) => {
	// The connection breaks with the letter "p" on its way.
	await page.routeWebSocket(/ws/, (client) => {
		const connection = client.connectToServer();
		client.onMessage((message) => {
			if (String(message).includes(' text=p ')) void client.close();
			else connection.send(message);
		});
	});
	const ada = await open('');
	await ada.type('Please help');
	await expect(inputMayBeMissing(page)).toBeVisible();
	await expect(lost(page)).toBeHidden();
	await page.getByRole('button', { name: 'Dismiss' }).click();
	await expect(inputMayBeMissing(page)).toBeHidden();
	await ada.press('End');
	await ada.type('lo');
	await expect.poll(server.text).toBe('Please hello');
});

test('a page that the Back button brings back connects again', async ({ page, server, open, join }) => {
	const ada = await open('first\nsecond');
	const bob = await join('Bob');
	await ada.type('the ');
	const { y, height } = await ada.caret();
	const turn = (type: string) =>
		page.evaluate((type) => window.dispatchEvent(new PageTransitionEvent(type, { persisted: true })), type);
	await turn('pagehide');
	await bob.press('ArrowDown', 'End');
	await bob.type(' has changed');
	await bob.press('Control+Home');
	await bob.settled();

	await turn('pageshow');
	await expect(lost(page)).toBeHidden();
	const below = [y + height, 600] as const;
	await expect.poll(async () => (await ada.picture(...below)) === (await bob.picture(...below))).toBe(true);
	await ada.type('very ');
	await expect.poll(server.text).toBe('the very first\nsecond has changed');
});
