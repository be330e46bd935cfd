/** A document is written: every key does what a typist expects, once and in order, however fast they come. */

import { createServer } from 'node:http';
import { expect, lines, test } from './editor';

// Input goes in through the browser's keyboard and mouse, and what comes of it is mostly read from
// the server's text, so a letter that is lost, doubled or out of order on the way shows in the
// result. Places to click are reckoned from where the caret stands. The text is polled, as the
// server hears of a key later than the page. The last test puts the editor into a frame of another
// page and stops its server meanwhile.
test('letters, Enter, Backspace, Delete, arrows, Home and End', async ({ page, server, open }) => {
	const ada = await open('one two three');
	const start = await ada.caret();
	await page.mouse.click(start.x + 300, start.y + start.height / 2);
	const end = await ada.caret();
	expect(end.y).toBe(start.y);
	expect(end.x).toBeGreaterThan(start.x);
	await expect(page.locator('.tarnel-cursor')).toHaveCSS('animation-name', /blink/);

	await ada.type(' four');
	await ada.press('Enter');
	await ada.type('fivve');
	// From the end of "fivve", one step left and Backspace take out the second "v". Home and Enter
	// then push "five" down, and ArrowUp goes to the empty line left above it.
	await ada.press('ArrowLeft', 'Backspace', 'Home', 'Enter', 'ArrowUp');
	await ada.type('between');
	await ada.press('ArrowUp', 'Home', 'Delete', 'Delete', 'Delete');
	await ada.type('1');
	// The line is "1 two three four" now. The caret jumps to before "two", deletes it with its
	// space, and at the end deletes "four", which leaves "1 three " with its space.
	await ada.press('Control+ArrowRight', 'Control+Delete', 'End', 'Control+Backspace');
	await expect.poll(server.text).toBe('1 three \nbetween\nfive');
});

test('what is selected is replaced, made bold, cut, copied and pasted', async ({ page, server, open }) => {
	const ada = await open('first second third\nlast line');
	await ada.press('Control+ArrowRight');
	const { x, y, height } = await ada.caret();
	const inSecond = { x: x + 10, y: y + height / 2 };

	await page.mouse.dblclick(inSecond.x, inSecond.y);
	expect(await ada.copied()).toBe('second');
	await ada.press('Control+b');
	await expect.poll(server.text).toBe('first <b>second</b> third\nlast line');
	await ada.type('2nd');
	await expect.poll(server.text).toBe('first <b>2nd</b> third\nlast line');

	// From the word's start to below the page's edge: all that follows.
	await page.mouse.move(x + 1, inSecond.y);
	// One pixel right of the caret is still nearest to the start of "2nd", so the selection leaves
	// "first " alone.
	await page.mouse.down();
	await page.mouse.move(x + 200, inSecond.y + 20);
	await page.mouse.move(x + 600, 2000);
	await page.mouse.up();
	// The button is up: this selects nothing.
	await page.mouse.move(x + 30, y + 200);
	// Only "first " is left after the cut. What was cut goes in before it, and Enter parts the
	// two, so the last line comes first.
	await ada.press('Control+x', 'Home', 'Control+v', 'Enter');
	await expect.poll(server.text).toBe('<b>2nd</b> third\nlast line\nfirst ');
});

test('undo takes back step by step, and redo brings back', async ({ server, open }) => {
	const ada = await open('');
	await ada.type('one two ');
	await ada.press('Enter');
	await ada.type('three');
	// One step takes back "three" as a whole. The next two take back the line break and "two ", so
	// words typed in one go are still separate steps.
	await ada.press('Control+z');
	await expect.poll(server.text).toBe('one two \n');
	await ada.press('Control+z', 'Control+z');
	await expect.poll(server.text).toBe('one ');
	await ada.press('Control+y', 'Control+y');
	await ada.type('2');
	await expect.poll(server.text).toBe('one two \n2');
});

test('who has scrolled away sees what a key does', async ({ page, server, open }) => {
	const ada = await open(lines(100));
	const caret = page.locator('.tarnel-cursor');
	for (const key of ['Delete', 'Control+z', 'Control+Home', 'x']) {
		await ada.dragScrollBar(1);
		await expect(caret).toBeHidden();
		await ada.press(key);
		await expect(caret).toBeVisible();
	}
	await expect.poll(async () => (await server.text()).slice(0, 7)).toBe('xLine 1');
});

test('nothing is lost or doubled by the fastest hands', async ({ page, server, open }) => {
	const ada = await open('one\ntwo\nthree');
	const top = await ada.caret();
	await ada.press('ArrowDown');
	const { x, y, height } = await ada.caret();
	// Gives the middle of a line, counted from 0, as long as no line above it wraps.
	const line = (index: number) => top.y + height / 2 + index * (y - top.y);
	const sentence = 'the quick brown fox jumps over the lazy dog, again and again. ';

	await page.mouse.click(x + 400, line(0));
	await ada.type(` ${sentence.repeat(4)}`);
	await ada.press('Backspace');
	// The first line needs more room now; the others have moved down.
	const last = (await ada.caret()).y - top.y;
	// The wrapped first line has pushed "two" down by as much as the caret moved, so that is added
	// to its old place.
	await page.mouse.dblclick(x + 5, line(1) + last);
	await ada.type(`2 ${sentence.repeat(2)}mistake`);
	// Undo takes back the last word, "mistake", and no more. The sentence typed after Enter is
	// then deleted key by key, which leaves the empty line in the result.
	await ada.press('Control+z', 'Enter');
	await ada.type(sentence);
	for (let i = 0; i < sentence.length; i++) await page.keyboard.press('Backspace');
	await page.mouse.dblclick(x + 5, line(1) + last);
	await ada.type('II');
	await expect
		.poll(server.text)
		.toBe(`one ${sentence.repeat(4).trimEnd()}\nII ${sentence.repeat(2)}\n\nthree`);
});

test('input methods compose, correct and cancel', async ({ page, server, open }) => {
	const ada = await open('Name: ');
	await ada.press('End');
	// Playwright's keyboard cannot leave a composition open, so this goes through the DevTools
	// protocol, which only Chromium browsers speak.
	const keyboard = await page.context().newCDPSession(page);
	const compose = (text: string) =>
		keyboard.send('Input.imeSetComposition', {
			text,
			selectionStart: text.length,
			selectionEnd: text.length,
		});
	// Each text takes the place of the one before, and only the insertion that follows makes it
	// final.
	for (const text of ['k', 'か', 'かn', 'かんじ', '漢字']) await compose(text);
	await keyboard.send('Input.insertText', { text: '漢字' });
	await compose('ni');
	// An empty composition cancels, so nothing of "ni" may stay.
	await compose('');
	await ada.type(' e');
	await compose('´');
	await keyboard.send('Input.insertText', { text: 'é' });
	await page.keyboard.insertText('👩‍👩‍👧!');
	// The caret steps over "!", and one Backspace must take the whole family, which is three emoji
	// joined by invisible characters.
	await ada.press('ArrowLeft', 'Backspace');
	await expect.poll(server.text).toBe('Name: 漢字 eé!');
});

test('a framed document takes the keyboard with a click, and not by itself', async ({ page, server }) => {
	await server.write('');
	// Port 0 lets the system pick a free one.
	const host = createServer((_, response) => {
		const frame = `<iframe src="${server.pageOf('notes.txt')}" width="900" height="500"></iframe>`;
		response.setHeader('Content-Type', 'text/html').end(`<input autofocus>${frame}`);
	}).listen(0);
	try {
		await page.goto(`http://127.0.0.1:${(host.address() as { port: number }).port}`);
		const frame = page.frameLocator('iframe');
		await expect(frame.locator('#map.initialized')).toBeAttached();
		const field = page.getByRole('textbox').first();
		await field.click();
		await page.keyboard.type('out');
		await server.stop();
		const lost = frame.getByText('The server has been disconnected.');
		await expect(lost).toBeVisible();
		// The field gets "out", "si" and "de" before, during and after the loss of the server.
		// Were the frame to take the keyboard at any of these points, "outside" would have a gap.
		await page.keyboard.type('si');
		await server.start();
		await expect(lost).toBeHidden();
		await page.keyboard.type('de');
		await frame.locator('#document-canvas').click();
		await page.keyboard.type('inside');
		await expect.poll(server.text).toBe('inside');
		await expect(field).toHaveValue('outside');
	} finally {
		host.close();
	}
});
