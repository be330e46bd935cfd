/** Who leaves the page finds it dimmed, and goes on where they stopped. */

import type { Page, WebSocketRoute } from '@playwright/test';
import { closePanes, expect, Person, type Server, test } from './editor';

const dimmed = (page: Page) => page.getByText('Idle document - please click to reload and resume editing');

/** The page dims three seconds after the last key. */
async function openBriefly(page: Page, server: Server, text: string): Promise<Person> {
	await server.write(text);
	await page.addInitScript(closePanes);
	await page.goto(`${server.pageOf('notes.txt')}&idletimeout=3`);
	await expect(page.locator('#map.initialized')).toBeAttached();
	return new Person(page, server);
}

test('a letter brings the page back with what others have written, though the connection dropped', async ({
	page,
	server,
	join,
}) => {
	let line: WebSocketRoute | undefined;
	await page.routeWebSocket(/ws/, (client) => {
		line = client;
		client.connectToServer();
	});
	const ada = await openBriefly(page, server, 'first\nsecond');
	const start = (await ada.caret()).x;
	const pressEnd = async () => {
		await ada.press('End');
		return (await ada.caret()).x;
	};
	// A busy machine may have dimmed the page by now: the first key then only brings it back.
	await expect.poll(pressEnd).toBeGreaterThan(start);
	await expect(dimmed(page)).toBeVisible();

	const bob = await join('Bob');
	await bob.press('Control+End');
	await bob.type(' by Bob');
	await bob.press('Control+Home');
	await bob.settled();
	await line!.close({ code: 4000 });
	const { y, height } = await ada.caret();
	const top = y + height - (await ada.canvas.boundingBox())!.y;
	const secondLine = (person: Person) => person.ink(top, top + height);
	await ada.type('X and on');
	await expect(dimmed(page)).toBeHidden();
	await expect.poll(server.text).toBe('firstX and on\nsecond by Bob');
	await expect.poll(() => secondLine(ada), { timeout: 3000 }).toBe(await secondLine(bob));
});
