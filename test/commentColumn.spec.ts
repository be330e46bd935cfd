/** Where the cards of comments stand. */

import type { app as clientState } from '../src/core/app';
import { expect, test } from './editor';

/** As the page publishes it. */
declare const app: typeof clientState;

test('comments make room for who writes, stay beside the page, and are faces in a narrow window', async ({
	open,
}) => {
	const ada = await open('First line\nSecond line\n');
	const { page } = ada;
	for (const text of ['About the first', 'About the second']) {
		// Selects a word for the comment to belong to. The end of the loop puts the caret at the
		// start of the second line, so the second comment gets the first word there.
		await ada.press('Control+Shift+ArrowRight');
		await ada.settled();
		await ada.press('Control+Alt+c');
		await expect(page.getByRole('textbox', { name: 'Edit comment' })).toBeFocused();
		await ada.type(text);
		await ada.press('Control+Enter');
		await expect(page.locator('.vexa-annotation-content', { hasText: text })).toBeVisible();
		await ada.press('Control+Home', 'ArrowDown');
	}
	const [first, second] = ['first', 'second'].map((word) =>
		page.locator('.annotation-thread', { hasText: `About the ${word}` }),
	);
	// Measures from the lower edge of the first card to the upper edge of the second, so a
	// negative number would mean that they overlap.
	const gap = async () => {
		const [above, below] = [(await first.boundingBox())!, (await second.boundingBox())!];
		return below.y - above.y - above.height;
	};
	await expect.poll(gap).toBe(12);

	await first.click();
	await page.keyboard.press('Enter');
	await expect(page.getByRole('textbox', { name: 'Reply comment' })).toBeFocused();
	// Each empty line makes the reply box taller. The gap has to return to 12, so the second card
	// moves down by as much as the first one grows.
	for (let line = 0; line < 6; line++) await ada.press('Enter');
	await expect.poll(gap).toBe(12);
	await ada.press('Control+Enter');

	await page.setViewportSize({ width: 700, height: 700 });
	// Reads the text as rendered, which leaves out hidden parts. The name may still be in the
	// card, but it isn't shown.
	await expect(second).not.toContainText('UserA', { useInnerText: true });
	// The collapsed card still leads to its comment: a press on the face opens the content.
	await second.getByRole('button', { name: '1 comment' }).click();
	await expect(second.locator('.vexa-annotation-content')).toBeVisible();
});

test('a new comment stands beside its words, wherever others push them and however many cards there are', async ({
	open,
	join,
}) => {
	const ada = await open('First line\nSecond line');
	const { page } = ada;
	const bob = await join('Bob');
	const box = page.getByRole('textbox', { name: 'Edit comment' });
	/** How far the box lies below the caret. */
	const distance = async () => {
		const [words, card] = [await page.locator('.tarnel-cursor').boundingBox(), await box.boundingBox()];
		// Compared in whole pixels, so that fractions from the layout don't count as a move.
		return Math.round(card!.y - words!.y);
	};
	await ada.press('Control+End');
	await ada.settled();
	await ada.press('Control+Alt+c');
	await expect(box).toBeFocused();
	// Measured while this is the only card. The two situations below have to give the same number.
	const usual = await distance();

	await bob.press('Enter', 'Enter', 'Enter');
	// Bob's empty lines push the words down, and the page learns of it only from the server.
	// Measured earlier, the distance would be the old one and prove nothing.
	await expect.poll(() => page.evaluate(() => app.file.textCursor.rectangle.y1)).toBeGreaterThan(3000);
	await ada.settled();
	expect(await distance()).toBe(usual);
	await ada.press('Escape');

	await bob.page.evaluate(() => {
		// Twenty comments sent from Bob's page fill the column until it has to scroll. The wait
		// below makes sure that this has happened before the new comment is begun.
		const Text = { type: 'string', value: 'One of many' };
		for (let count = 0; count < 20; count++) app.map.sendVyxCommand('.vyx:InsertAnnotation', { Text });
	});
	await expect(page.locator('.annotation-page.scrolls')).toBeAttached();
	await ada.press('Control+Alt+c');
	await expect(box).toBeFocused();
	// The card and the words scroll in different ways now, so the distance may need a moment to
	// become right and is asked for repeatedly.
	await expect.poll(distance).toBe(usual);
});
