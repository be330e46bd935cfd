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

/** The connection breaks, once, with the first message of this kind on its way. */
async function breakAt(page: Page, isReached: (message: string) => boolean): Promise<void> {
	let isBroken = false;
	await page.routeWebSocket(/ws/, (client) => {
		const connection = client.connectToServer();
		client.onMessage((message) => {
			if (isBroken || !isReached(String(message))) connection.send(message);
			else {
				isBroken = true;
				void client.close({ code: 4000 });
			}
		});
	});
}

test('a drop in the middle of a word loses nothing', async ({ page, server, open, join }) => {
	await breakAt(page, (message) => message.includes(' text=p '));
	const ada = await open('\nbelow');
	const bob = await join('Bob');
	await ada.type('Please help');
	await expect(lost(page)).toBeHidden();
	await expect.poll(server.text).toBe('Please help\nbelow');
	await expect(inputMayBeMissing(page)).toBeHidden();

	// It is still the same view, with its undo steps.
	await ada.press('Enter', 'Control+z', 'Control+z');
	await expect.poll(server.text).toBe('Please \nbelow');
	const { y, height } = await ada.caret();
	const below = [y + height, 600] as const;
	await expect.poll(async () => (await ada.picture(...below)) === (await bob.picture(...below))).toBe(true);
});

test('a cut that may have got lost is said, and can be undone', async ({ page, server, open }) => {
	await breakAt(page, (message) => message.startsWith('vyx .vyx:Cut'));
	const ada = await open('first\nsecond');
	await ada.press('Control+a', 'Control+x');
	await expect(inputMayBeMissing(page)).toBeVisible();
	await expect(lost(page)).toBeHidden();
	await page.getByRole('button', { name: 'Dismiss' }).click();
	await expect(inputMayBeMissing(page)).toBeHidden();
	// The selection is as it was.
	await ada.press('Control+x');
	await expect.poll(server.text).toBe('');
	await ada.press('Control+z');
	await expect.poll(server.text).toBe('first\nsecond');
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
