/** Several people write in one document. */

import type { AppState } from '../src/core/app';
import { expect, lines, Person, test } from './editor';

/** As the page publishes it. */
declare const app: AppState;

// The name over a caret goes after three seconds, which is too soon to be seen on a busy machine.
test.beforeEach(({ page }) =>
	page.addInitScript(() => {
		const { setTimeout } = window;
		const longer = (run: () => void, delay = 0) => setTimeout(run, delay === 3000 ? 300_000 : delay);
		Object.assign(window, { setTimeout: longer });
	}),
);

test('each sees the caret of the other with its name, and what is typed', async ({ open, join }) => {
	const ada = await open('Shopping list\n\n');
	const bob = await join('Bob <b>');
	await bob.press('ArrowDown');
	await bob.type('milk');
	const caret = await bob.caret();
	const bobAtAda = ada.page.getByText('Bob <b>', { exact: true });
	await expect
		.poll(async () => {
			const { x, y, height } = (await bobAtAda.boundingBox())!;
			return Math.hypot(x - caret.x, y + height - caret.y);
		})
		.toBeLessThan(5);
	await ada.press('Control+End');
	await ada.type('and bread');
	await bob.leave();
	await expect(bobAtAda).toBeHidden();

	// Who has got the lines letter by letter sees them as somebody who comes now. Both carets stand above.
	await ada.press('Control+Home');
	const eve = await join('Eve');
	const { y, height } = await ada.caret();
	const below = [y + height, 600] as const;
	await expect.poll(() => ada.ink(...below)).toBeGreaterThan(100);
	await expect.poll(async () => (await ada.picture(...below)) === (await eve.picture(...below))).toBe(true);
});

test('both type at the same time, and both end with the same text', async ({ open, join, server }) => {
	const ada = await open('\n');
	const bob = await join('Bob');
	await bob.press('ArrowDown');
	await bob.settled();
	const sentence = 'Nobody has to wait for anybody here. ';
	await Promise.all([ada.type(sentence.repeat(4)), bob.type(sentence.repeat(4))]);
	await expect.poll(server.text).toBe(`${sentence.repeat(4)}\n${sentence.repeat(4)}`);

	// In the same place, too, every letter arrives, and each undoes only what is their own.
	await Promise.all([ada.press('Control+Home'), bob.press('Control+Home')]);
	await Promise.all([ada.settled(), bob.settled()]);
	await Promise.all([ada.type('a'.repeat(50)), bob.type('b'.repeat(50))]);
	const mixed = async () => (await server.text()).slice(0, 100).split('').sort().join('');
	await expect.poll(mixed).toBe('a'.repeat(50) + 'b'.repeat(50));
	await ada.press('Control+z');
	await expect.poll(async () => (await server.text()).slice(0, 51)).toBe(`${'b'.repeat(50)}N`);
});

test('who writes in a field of the page keeps the keyboard while others write', async ({
	open,
	joinToWrite,
	server,
}) => {
	const ada = await open('one\ntwo');
	const bob = await joinToWrite('Bob');
	await ada.press('ArrowDown');
	const { x } = await ada.caret();
	await ada.page.evaluate(() =>
		document.getElementById('toolbar-wrapper')!.append(document.createElement('input')),
	);
	const field = ada.page.locator('#toolbar-wrapper input:not([id])');
	await field.click();
	await ada.type('half ');
	await bob.press('Enter');
	await bob.type('zero, ');
	const bobAtAda = ada.page.getByText('Bob', { exact: true });
	await expect.poll(async () => (await bobAtAda.boundingBox())?.x).toBeGreaterThan(x + 20);
	await ada.type('whole');
	await expect(field).toHaveValue('half whole');

	await ada.canvas.click();
	await ada.type('!');
	await expect.poll(server.text).toBe('\nzero, one\ntwo!');
});

test('nobody is moved away from what they read', async ({ open, join }) => {
	// Three pages, the last one nearly full.
	const bob = await open(lines(85));
	const ada = await join('Ada');
	const adaAtBob = bob.page.getByText('Ada', { exact: true });
	await bob.press('End');
	await bob.dragScrollBar(1);
	// The name goes with the next picture. Until then it would be taken for the one at the document's end.
	await expect(adaAtBob).toBeHidden();
	await ada.press('Control+End');
	await expect(adaAtBob).toBeVisible();
	const place = await adaAtBob.boundingBox();

	// Bob reads the last page while his caret is on the first one, where Ada's typing moves it.
	await ada.press('Control+Home');
	await ada.type('Bob, read on! ');
	await expect(adaAtBob).toBeHidden();
	await ada.press('Control+End');
	await expect(adaAtBob).toBeVisible();
	expect(await adaAtBob.boundingBox()).toEqual(place);

	// With his caret in sight he stays at his line when it moves down.
	await bob.dragScrollBar(0.5);
	await bob.page.mouse.click(400, 300);
	const { y } = await bob.caret();
	await ada.press('Control+Home', 'Enter', 'Enter', 'Enter');
	await ada.settled();
	await bob.type('!');
	expect((await bob.caret()).y).toBe(y);

	// Her lines may be on his page before he hears where his caret is now.
	for (let wait = 0; wait < 40; wait += 5) {
		await ada.press('Enter');
		await bob.page.waitForTimeout(wait);
		await bob.type('.');
	}
	await ada.settled();
	expect((await bob.caret()).y).toBe(y);

	// Also while his letters are on their way.
	await bob.page.evaluate(() => app.socket.enableMessageDelay(100));
	for (const letter of 'on and on') {
		await bob.type(letter);
		await ada.press('Enter');
	}
	expect((await bob.caret()).y).toBe(y);
});

test('in a sheet, the cell of another person stays marked when it is zoomed, and nobody is taken along', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Person(page, server);
	const bob = new Person(await (await browser.newContext()).newPage(), server);
	await ada.open('numbers.csv', 'Ada');
	await bob.open('numbers.csv', 'Bob');
	await bob.press('ArrowRight', 'ArrowDown', 'ArrowDown', 'ArrowDown');
	const name = page.getByText('Bob', { exact: true });
	await expect(name).toBeVisible();
	const before = (await name.boundingBox())!;
	const { x, y } = (await ada.canvas.boundingBox())!;
	await page.mouse.move(x, y);
	await page.keyboard.down('Control');
	await page.mouse.wheel(0, -120);
	await page.keyboard.up('Control');
	await expect.poll(async () => (await name.boundingBox())!.x).toBeGreaterThan(before.x * 1.1);

	// He goes far down, and she sees the same cells as before.
	for (let i = 0; i < 5; i++) await bob.press('PageDown');
	await expect(name).toBeHidden();
	await bob.press('Control+Home', 'ArrowRight', 'ArrowDown', 'ArrowDown', 'ArrowDown');
	await expect(name).toBeVisible();
	expect((await name.boundingBox())!.y).toBeLessThan(before.y * 1.5);
});
