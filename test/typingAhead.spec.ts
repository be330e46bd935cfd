/** Letters that show before the server has heard of them, where the page draws documents from what is on them. */

import type { AppState } from '../src/core/app';
import { expect, Person, test } from './editor';

declare const app: AppState;

const TEXT = `Title
${'One two <b>three four</b> <font style="background-color: #ffee00">five</font>, and some more words. '.repeat(3)}
<p alignment=center>The middle
I:\t5\tin all`;

for (const document of ['notes.txt', 'deck.slides']) {
	test(`what is typed in ${document} shows at once, where the server then puts it`, async ({
		page,
		server,
	}) => {
		// What the server says while nobody hears it.
		let held: (string | Buffer)[] | undefined;
		let hear = () => {};
		await page.routeWebSocket(/.*/, (client) => {
			const line = client.connectToServer();
			line.onMessage((message) => (held ? held.push(message) : client.send(message)));
			hear = () => {
				for (const message of held ?? []) client.send(message);
				held = undefined;
			};
		});
		await server.write(TEXT, document);
		const ada = new Person(page, server);
		await ada.open(document, 'Ada');
		const { x, y, width, height } = (await ada.canvas.boundingBox())!;
		await page.mouse.click(x + width / 2, y + height / 2);
		const keyboard = await page.context().newCDPSession(page);
		const answered = () => expect.poll(() => page.evaluate(() => app.socket.outbox.isAnswerDue)).toBe(false);
		/** How many pixels are clearly others than the last time. Letters may stand a quarter of a pixel further on. */
		const changes = async () => {
			for (let frame = 0; frame < 2; frame++) await page.evaluate(() => new Promise(requestAnimationFrame));
			return ada.canvas.evaluate((canvas: HTMLCanvasElement & { lastSeen?: Uint8ClampedArray }) => {
				const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, 500);
				const before = canvas.lastSeen ?? data;
				canvas.lastSeen = data;
				return data.filter((value, at) => Math.abs(value - before[at]) > 100).length;
			});
		};
		const places = [
			// Within bold words in the first of two lines, at the end of a centered one, and before a tab.
			['ArrowDown', 'Home', ...Array(3).fill('Control+ArrowRight')],
			['Control+End', 'ArrowUp', 'End'],
			['Control+End', 'Home', 'ArrowRight'],
		];
		for (const keys of places) {
			await ada.press('Control+Home', ...keys);
			await answered();
			await changes();
			held = [];
			await ada.type('Ax');
			await ada.press('Backspace');
			for (const text of ['d', 'dá']) {
				const end = text.length;
				await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end });
			}
			await keyboard.send('Input.insertText', { text: 'da' });
			expect(await changes()).toBeGreaterThan(50);
			hear();
			await answered();
			expect(await changes()).toBe(0);
		}
	});
}
