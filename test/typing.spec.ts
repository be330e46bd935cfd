import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { expect, type Page, test } from '@playwright/test';
import { type DocumentServer, startDocumentServer } from '../server/DocumentServer';

let server: DocumentServer;

test.beforeEach(async () => {
	server = await startDocumentServer({ port: 0 });
});
test.afterEach(() => server.stop());

async function open(page: Page): Promise<void> {
	await page.goto(server.welcomePage);
	await page.locator('#map.initialized').waitFor({ state: 'attached' });
}

/** The text as the server keeps it, without the signs for its formats. */
const storedText = async () =>
	(await readFile(join(server.storage, 'welcome.txt'), 'utf8').catch(() => ''))
		.replace(/^#+ |<[^>]*>/gm, '')
		.trim();

test('whatever is typed arrives once and in order, however fast', async ({ page }) => {
	await open(page);
	await page.keyboard.press('Control+a');
	const sentence = 'The quick brown fox jumps over the lazy dog, again and again. ';
	await page.keyboard.type(sentence.repeat(3));
	await page.keyboard.type('mistake');
	for (let i = 0; i < 7; i++) await page.keyboard.press('Backspace');
	await page.keyboard.press('Enter');
	await page.keyboard.type('one two');
	await page.keyboard.press('Home');
	await page.keyboard.type('zero ');
	await page.keyboard.press('Control+ArrowRight');
	await page.keyboard.press('Delete');
	await page.keyboard.type('T');
	await expect.poll(storedText).toBe(`${sentence.repeat(3)}\nzero one Two`);
});

test('what is typed right after a double click or a drag takes the place of the selection', async ({
	page,
}) => {
	await open(page);
	await page.keyboard.press('Control+a');
	await page.keyboard.type('first second third');
	await page.keyboard.press('Enter');
	await expect.poll(storedText).toBe('first second third');
	const caret = await page.locator('.tarnel-cursor').boundingBox();
	expect(caret).not.toBeNull();
	// The caret stands in the second line: the first word lies right above it.
	const { x, y, height } = caret!;
	await page.mouse.dblclick(x + 5, y - height / 2);
	await page.keyboard.type('1st');
	await expect.poll(storedText).toBe('1st second third');

	const { x: left, y: top, width, height: bottom } = (await page.locator('#document-canvas').boundingBox())!;
	await page.mouse.move(x + 5, y - height / 2);
	await page.mouse.down();
	await page.mouse.move(left + width / 2, top + bottom + 50, { steps: 3 });
	await page.mouse.up();
	await page.keyboard.type('gone');
	await expect.poll(storedText).toMatch(/^1?gone$/);
});

test('a click into a framed document gives it the keyboard', async ({ page }) => {
	const host = createServer((_, response) => {
		const frame = `<iframe src="${server.welcomePage}" width="900" height="500"></iframe>`;
		response.setHeader('Content-Type', 'text/html').end(`<input autofocus>${frame}`);
	}).listen(0);
	try {
		await page.goto(`http://127.0.0.1:${(host.address() as { port: number }).port}`);
		const frame = page.frameLocator('iframe');
		await frame.locator('#map.initialized').waitFor({ state: 'attached' });
		await page.getByRole('textbox').first().click();
		await page.keyboard.type('outside');
		await frame.locator('#document-canvas').click();
		await page.keyboard.type('inside');
		await expect.poll(storedText).toContain('inside');
		expect(await page.getByRole('textbox').first().inputValue()).toBe('outside');
	} finally {
		host.close();
	}
});
