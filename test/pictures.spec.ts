/** Photos in a text: people size them and take them elsewhere, while others write. */

import { createCanvas } from '@napi-rs/canvas';
import type { AppState } from '../src/core/app';
import { expect, test } from './editor';

declare const app: AppState;

/**
 * Makes the photo on the spot and puts it into the text as a data URL, so no picture file is
 * needed.
 */
function draw(): string {
	const canvas = createCanvas(300, 200);
	const context = canvas.getContext('2d');
	context.fillStyle = '#3377cc';
	context.fillRect(0, 0, 300, 200);
	return `<img src="data:image/png;base64,${canvas.toBuffer('image/png').toString('base64')}">`;
}

test('a photo is made smaller, moved and removed while somebody writes above it and the line drops', async ({
	page,
	server,
	open,
	joinToWrite,
}) => {
	/** What the server says while nobody hears it. */
	let held: (() => void)[] | undefined;
	// Stands between the page and the server. What the page sends passes at once. What the server
	// answers is kept back, in its order, while "held" is a list.
	await page.routeWebSocket(/ws/, (client) => {
		const line = client.connectToServer();
		client.onMessage((message) => line.send(message));
		line.onMessage((message) => (held ? held.push(() => client.send(message)) : client.send(message)));
	});
	const ada = await open(`First\nSee ${draw()} here\nLast`);
	const ben = await joinToWrite('Ben');
	/** With "*" for the photo, and its size in points where it has one. */
	const text = async () =>
		(await server.text()).replace(
			/<img src="[^"]*"(?: style="width: ([\d.]+)pt; height: ([\d.]+)pt")?>/g,
			(_, width, height) => (width ? `*${Math.round(width)}x${Math.round(height)}*` : '*'),
		);
	// Gives place and size of the selected photo in twips, or zeros when none is selected. A width
	// of 0 therefore means that nothing is selected.
	const frame = () =>
		page.evaluate(() => {
			const { handlesSection } = app.definitions.objects?.selection ?? {};
			const { minX, minY, width, height } = handlesSection?.frame ?? {
				minX: 0,
				minY: 0,
				width: 0,
				height: 0,
			};
			return [minX, minY, width, height] as const;
		});

	await ada.clickPage(4000, 3000);
	// The photo has 300 by 200 pixels, and a pixel is 15 twips: 4500 by 3000.
	await expect.poll(async () => (await frame()).slice(2)).toEqual([4500, 3000]);
	const [, top] = await frame();
	await ben.press('Control+Home');
	await ben.type('New\n');
	// Ben's line pushes the photo down. The places below are worked out from the frame, so it must
	// have arrived there first.
	await expect.poll(async () => (await frame())[1]).toBeGreaterThan(top);

	// The line drops with the corner on its way.
	const [left, now, width, height] = await frame();
	// The corner goes to 1500 by 1000 twips from the upper left one. At 20 twips to the point that
	// is 75 by 50, and the pattern below allows a little to either side.
	const [from, to] = await Promise.all([
		ada.placeOnScreen(left + width, now + height),
		ada.placeOnScreen(left + 1500, now + 1000),
	]);
	await page.mouse.move(...from);
	await page.mouse.down();
	await page.mouse.move(...to, { steps: 5 });
	// The mouse is released and "it" is typed with no connection. Both have to reach the server
	// once the page is back.
	await page.evaluate(() => app.socket._connection?.close(4001));
	await page.mouse.up();
	await ada.type('it');
	await expect.poll(text).toMatch(/^New\nFirst\nSee \*7[3-7]x(49|5[01])\*it here\nLast$/);

	await expect.poll(async () => (await frame())[2]).toBe(0);
	// Takes hold inside the photo, which is now about 1500 by 1000, and drops it 1600 twips lower,
	// in the next line.
	await ada.dragPage([left + 700, now + 500], [left + 700, now + 2100]);
	await expect.poll(text).toMatch(/^New\nFirst\nSee it here\n.*\*7\dx\d\d\*.*$/);
	await ada.press('Escape');
	await ada.type('!');
	await expect.poll(text).toContain('*!');
	// The first undo takes back the "!", the second the move.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(text).toMatch(/See \*7\dx\d\d\*it here\nLast$/);

	// What was typed has left the photo before the page hears of it.
	await ada.clickPage(left + 700, now + 500);
	await expect.poll(async () => (await frame())[2]).toBeGreaterThan(0);
	// From here on the page knows nothing of the server's answers, so it drags the photo from
	// where it last saw it.
	held = [];
	await ada.type('so ');
	await ada.dragPage([left + 700, now + 500], [left + 700, now + 2100]);
	// Nothing new can come in between, because the loop runs without a pause. The order of the
	// messages is kept.
	for (const hear of held) hear();
	held = undefined;
	await expect.poll(text).toMatch(/See so it here\n.*\*7\dx\d\d\*.*$/);
	await ada.press('Control+z', 'Control+z');
	await expect.poll(text).toMatch(/See \*7\dx\d\d\*it here\nLast$/);

	// A new server knows what is selected.
	await ada.press('Escape');
	await ada.clickPage(left + 700, now + 500);
	await expect.poll(async () => (await frame())[2]).toBeGreaterThan(0);
	await server.stop();
	await server.start();
	// Keys pressed before the connection is back would test the waiting, not whether the selection
	// was kept.
	await page.waitForFunction(() => app.socket.connected() && !app.socket._reconnecting);
	await ada.press('Delete');
	await ada.type('nothing ');
	await expect.poll(text).toBe('New\nFirst\nSee nothing it here\nLast');
});
