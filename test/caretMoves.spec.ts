/** The caret and the selection follow the hand, however far away the server is, where the page draws the text itself. */

import type { AppState } from '../src/core/app';
import { expect, Person, test } from './editor';

declare const app: AppState;

test('who moves, presses, drags and types before the server answers finds it all as it was meant', async ({
	page,
	server,
}) => {
	// What the server says while nobody hears it.
	let held: (string | Buffer)[] | undefined;
	let hear = () => {};
	let latest = '';
	await page.routeWebSocket(/.*/, (client) => {
		const line = client.connectToServer();
		client.onMessage((message) => {
			latest = String(message);
			line.send(message);
		});
		line.onMessage((message) => (held ? held.push(message) : client.send(message)));
		hear = () => {
			for (const message of held ?? []) client.send(message);
			held = undefined;
		};
	});
	await server.write('The first line of three.\nA second one, which is longer.\nThe last line.');
	const ada = new Person(page, server);
	await ada.open(undefined, 'Ada');
	const answered = () => expect.poll(() => page.evaluate(() => app.socket.outbox.isAnswerDue)).toBe(false);
	/** Of the caret in the text, and of the anchor where text is selected. */
	const place = () =>
		page.evaluate(() => {
			const { logical, anchor } = app.file.textCursor;
			return [logical, anchor]
				.map((place) => place && `${place.paragraph}:${place.index}`)
				.join(' ')
				.trim();
		});
	// The page has asked for other things meanwhile, and waits for the answers.
	await expect
		.poll(async () => {
			await ada.press('Control+Home', 'ArrowRight');
			await answered();
			await ada.press('ArrowLeft');
			return latest;
		})
		.toMatch(/^textcaret/);
	await answered();
	const { x, y, height } = await ada.caret();
	const [first, second] = [y + height / 2, y + height * 2];

	held = [];
	await ada.press('Control+ArrowRight', 'ArrowDown');
	expect(await place()).toBe('1:4');
	await ada.press('Shift+ArrowRight', 'Shift+ArrowRight');
	expect(await place()).toBe('1:6 1:4');
	await ada.press('ArrowLeft');
	await ada.type('X');
	await ada.press('ArrowRight');
	await ada.type('Y');
	expect(await place()).toBe('1:7');
	await page.keyboard.down('Shift');
	await page.mouse.click(x, first);
	await page.keyboard.up('Shift');
	expect(await place()).toBe('0:0 1:7');
	await page.mouse.dblclick(x + 2 * height, first);
	// Until it is known that no third press follows.
	await expect.poll(place).toBe('0:9 0:4');
	// A key doesn't wait for it, and goes on from the word.
	await page.mouse.dblclick(x + 2 * height, first);
	await ada.press('Shift+ArrowRight');
	expect(await place()).toBe('0:10 0:4');
	await ada.type('only ');
	await page.mouse.move(x, second);
	await page.mouse.down();
	await page.mouse.move(x + 2, first, { steps: 3 });
	expect(await place()).toBe('0:0 1:0');
	await page.mouse.up();

	hear();
	await answered();
	expect(await place()).toBe('0:0 1:0');
	await expect
		.poll(server.text)
		.toBe('The only line of three.\nA seXcYond one, which is longer.\nThe last line.');

	// From the end of a long line to that of a shorter one and back, unless something was done there.
	await ada.press('ArrowRight', 'End');
	await expect.poll(place).toBe('1:32');
	await answered();
	await ada.press('ArrowDown', 'ArrowUp');
	expect(await place()).toBe('1:32');
	await ada.press('ArrowDown', 'ArrowLeft', 'ArrowRight', 'ArrowUp');
	expect(await place()).toMatch(/^1:1\d$/);
});

test('who moves and types behind the letters of somebody else stays at the same words', async ({
	page,
	server,
	joinToWrite,
}) => {
	await server.write('Ada writes behind this: ');
	const ada = new Person(page, server);
	await ada.open(undefined, 'Ada');
	const ben = await joinToWrite('Ben');
	await ada.press('Control+End');
	await page.evaluate(() => app.socket.enableMessageDelay(75));
	let isWriting = true;
	const writing = (async () => {
		while (isWriting) {
			await ben.type('b');
			await page.waitForTimeout(60);
		}
	})();
	const place = () => page.evaluate(() => app.file.textCursor.logical?.index);
	await expect.poll(place).toBeGreaterThan(26);
	for (const digit of '0123') {
		await ada.type('()');
		await ada.press('ArrowLeft');
		await ada.type(digit);
		await page.waitForTimeout(200);
		await ada.press('ArrowRight');
	}
	isWriting = false;
	await writing;
	await expect.poll(server.text).toMatch(/^b+Ada writes behind this: \(0\)\(1\)\(2\)\(3\)$/);
});
