/** A document is read: it stands on the screen, scrolls, zooms, and fits the window. */

import { dispatch, expect, lines, Person, test } from './editor';

/** The hardest step from paper to ink. Letters that were drawn for another resolution have soft edges. */
const sharpness = (row: number[]) => Math.max(...row.map((grey, x) => grey - (row[x + 1] ?? grey)));

for (const deviceScaleFactor of [1, 2]) {
	test.describe(`at device pixel ratio ${deviceScaleFactor}`, () => {
		test.use({ deviceScaleFactor });

		test.describe('from tiles', () => {
			test.use({ parameters: '&vector=false' });

			test('the pages stand sharp on a grey ground, decoded by a worker', async ({ page, open }) => {
				// Six characters are enough to tell the kinds of message apart: "tile: " and
				// "delta:" are both that long. The listener is there before the document opens, so
				// that the first tiles are caught.
				const received: string[] = [];
				page.on('websocket', (socket) =>
					socket.on('framereceived', ({ payload }) => received.push(String(payload.slice(0, 6)))),
				);
				const ada = await open(lines(60));
				const { y, height } = await ada.caret();
				const { y: top, width } = (await ada.canvas.boundingBox())!;
				// The caret is measured from the top of the window, but `ink` and `pixelRow` count
				// from the top of the canvas.
				const middleOfLine = y + height / 2 - top;
				await expect.poll(() => ada.ink(0, middleOfLine)).toBeGreaterThan(0);

				const row = await ada.pixelRow(middleOfLine);
				// One value for each device pixel: a canvas 800 wide gives 1600 values at a ratio
				// of 2.
				expect(row).toHaveLength(width * deviceScaleFactor);
				// The row begins on the ground beside the page, which is darker than paper; more
				// than half of the row is pure white.
				expect(row[0]).toBeLessThan(240);
				expect(row.filter((grey) => grey === 255).length).toBeGreaterThan(row.length / 2);
				// From white, at 255, the next pixel has to be darker than 55. A soft edge would
				// spread that step over several pixels.
				expect(sharpness(row)).toBeGreaterThan(200);

				// A change to what was already sent should come as a delta, not as a whole new
				// tile.
				await ada.type('!');
				await expect.poll(() => received).toContain('delta:');
				expect(received).toContain('tile: ');
				expect(page.workers()).not.toHaveLength(0);
			});
		});

		test('the text under the pointer stays there when Ctrl and the wheel zoom', async ({ page, open }) => {
			const ada = await open(lines(60));
			await page.mouse.click(400, 400);
			const middle = async () => {
				const { x, y, width, height } = await ada.caret();
				return { x: x + width / 2, y: y + height / 2, height };
			};
			const before = await middle();
			// Each level makes the text 1.2 times as large. A caret that grows from 20 to 35
			// pixels gives 3.07, and rounding takes care of heights in whole pixels.
			const levelsNearer = async () =>
				Math.round(Math.log((await middle()).height / before.height) / Math.log(1.2));
			// Levels count from the start, not from the round before: three notches nearer make 3,
			// and two back from there leave 1.
			for (const [notches, level] of [
				[-3, 3],
				[2, 1],
			]) {
				await page.keyboard.down('Control');
				// The wheel turns exactly over the caret, so the caret's distance from `before`
				// tells how far the text slid away from the pointer.
				await ada.wheel(notches, before);
				await page.keyboard.up('Control');
				await expect.poll(levelsNearer).toBe(level);
				const { x, y } = await middle();
				// Two pixels, as far as a box of whole ones tells them.
				expect(Math.hypot(x - before.x, y - before.y)).toBeLessThan(2.5);
			}
		});
	});
}

test('the wheel scrolls, and what comes into sight is drawn', async ({ page, open }) => {
	const ada = await open(lines(200));
	await page.mouse.click(300, 600);
	const before = await ada.caret();
	await ada.wheel(3, before);
	// The caret stays at its place in the text, so it moves up the screen as far as the view
	// scrolls.
	await expect.poll(async () => (await ada.caret()).y).toBeLessThan(before.y - 200);
	await expect.poll(() => ada.ink(500, 650)).toBeGreaterThan(500);
});

test('at the edge, clicks and selections move the page only until their line is whole', async ({
	page,
	open,
}) => {
	// While a line is whole at one edge of the canvas, another must be cut at the other.
	await page.setViewportSize({ width: 900, height: 408 });
	const ada = await open(lines(40));
	const browser = await page.context().newCDPSession(page);
	// All that is in sight then is text.
	await ada.press(...Array(18).fill('ArrowDown'));
	await ada.settled();
	const { y: top, height } = (await ada.canvas.boundingBox())!;
	const bottom = top + height;
	/** From the caret's line to the nearer edge of the canvas. */
	const gap = async () => {
		const caret = await ada.caret();
		// Close to zero when the caret's line just touches an edge, which is how it stands after
		// the page has moved no further than needed.
		return Math.min(Math.abs(caret.y - top), Math.abs(bottom - caret.y - caret.height));
	};
	for (const edge of [bottom - 1, top + 1]) {
		// One pixel inside the edge, where the line may be cut.
		await page.mouse.click(300, edge);
		await expect.poll(gap).toBeLessThan(2);
		// In one go: the longer the mouse is held at the edge, the further it scrolls.
		const way = [
			['mousePressed', 300, top + height / 2],
			['mouseMoved', 350, top + bottom - edge],
			['mouseReleased', 350, top + bottom - edge],
		] as const;
		// `top + bottom - edge` is the opposite edge: on a canvas from 60 to 400, 399 becomes 61.
		// The drag thus goes from the middle to the side where the click was not.
		const left = { button: 'left', buttons: 1, clickCount: 1 } as const;
		// Sent together, without waiting for an answer to each, to keep the time at the edge
		// short.
		await Promise.all(
			way.map(([type, x, y]) => browser.send('Input.dispatchMouseEvent', { type, x, y, ...left })),
		);
		// Wider than after the click, since the page may scroll a little before the release
		// arrives.
		expect(await gap()).toBeLessThan(20);
	}
});

test('300 pages can be turned as fast as the hand goes', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('long.txt');
	await ada.dragScrollBar(1, 0.5);
	const { x, y, width, height } = (await ada.canvas.boundingBox())!;
	// Looks over the whole height of the canvas, and waits until pages are drawn where the scroll
	// bar was let go.
	await expect.poll(() => ada.ink(0, height)).toBeGreaterThan(3000);
	await page.mouse.click(x + width / 2, y + height / 2);
	await ada.press('Control+End');
	await expect.poll(async () => (await ada.caret()).y).toBeGreaterThan(y);
	await ada.type(' The end.');
	await ada.press('Shift+Home');
	// Shift+Home selects back from the caret, so the copy ends with what was just typed.
	expect(await ada.copied()).toMatch(/ The end\.$/);
});

test('a window that grows shows more, with the pages in its middle', async ({ page, open }) => {
	await page.setViewportSize({ width: 900, height: 400 });
	const ada = await open(lines(60));
	await page.setViewportSize({ width: 1400, height: 900 });
	const margins = async () => {
		const row = await ada.pixelRow(10);
		// The first and last white pixels are the edges of the paper. White from 300 to 1099 in a
		// row of 1400 leaves 300 on either side.
		return [row.indexOf(255), row.length - 1 - row.lastIndexOf(255)];
	};
	// Waits until the page has moved for the wider window, before both sides are compared.
	await expect.poll(async () => (await margins())[0]).toBeGreaterThan(200);
	const [left, right] = await margins();
	expect(Math.abs(left - right)).toBeLessThanOrEqual(1);
	// These rows lie below the 400 pixels that the window had at first.
	await expect.poll(() => ada.ink(700, 850)).toBeGreaterThan(500);
});

test("the text stays sharp when the browser's own zoom makes the page larger", async ({ page, open }) => {
	await page.setViewportSize({ width: 1200, height: 800 });
	const ada = await open(lines(60));
	const browser = await page.context().newCDPSession(page);
	// The same 1200 by 800 device pixels, with 1.5 to each CSS pixel: 1200 / 1.5 is 800, and 800 /
	// 1.5 about 533.
	const zoomed = { width: 800, height: 533, deviceScaleFactor: 1.5, mobile: false };
	await browser.send('Emulation.setDeviceMetricsOverride', zoomed);
	// The canvas has to take on the new ratio, 800 times 1.5, or the browser would stretch its
	// picture.
	await expect.poll(async () => (await ada.pixelRow(0)).length).toBe(1200);
	await page.mouse.click(300, 300);
	const { y, height } = await ada.caret();
	const { y: top } = (await ada.canvas.boundingBox())!;
	await expect.poll(async () => sharpness(await ada.pixelRow(y + height / 2 - top))).toBeGreaterThan(200);
});

test('where pages stand side by side, a held key turns them screen by screen, and what is written is in sight', async ({
	server,
	open,
}) => {
	const ada = await open(lines(300));
	await dispatch(ada.page, 'multipageview');
	const frame = (await ada.canvas.boundingBox())!;
	const isInSight = async () => {
		const { y } = await ada.caret();
		return y > frame.y && y < frame.y + frame.height;
	};
	// Down the first page, whose end is below the window.
	for (let line = 0; line < 27; line++) await ada.press('ArrowDown');
	await ada.type('here ');
	expect(await isInSight()).toBe(true);
	await expect.poll(server.text).toContain('here Line 28,');

	const { x, y } = await ada.caret();
	// Pressed in a row like a held key. Three screens further the caret should be at nearly the
	// same place in the window.
	await ada.press('PageDown', 'PageDown', 'PageDown');
	const there = await ada.caret();
	expect(Math.hypot(there.x - x, there.y - y)).toBeLessThan(30);
	await ada.press('PageUp', 'PageUp', 'PageUp');
	await ada.type('again ');
	await expect.poll(server.text).toMatch(/again .*Line 2[789],|Line 2[789],.*again /);
});
