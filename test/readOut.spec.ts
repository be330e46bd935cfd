/** A document is written with a screen reader: it finds the paragraph and the caret where the focus is. */

import { expect, test } from './editor';

test('the focused text is the paragraph with the caret, and is written in like any other', async ({
	page,
	server,
	open,
}) => {
	await page.addInitScript(() => localStorage.setItem('accessibilityState', 'true'));
	const ada = await open('Hello\nsecond line');
	const area = page.getByRole('textbox', { name: 'Document text' });
	const paragraph = area.locator('> :not([contenteditable])');
	await expect(paragraph).toHaveText('Hello');
	await expect(area.getByRole('paragraph')).toHaveText(['Hello', 'second line']);
	await page.locator('#document-canvas').click({ position: { x: 300, y: 300 } });
	await ada.press('Control+Home', 'ArrowRight', 'ArrowRight');
	await ada.type('y');
	await ada.press('ArrowLeft', 'ArrowLeft', 'Delete');
	await ada.type('a');
	await expect(paragraph).toHaveText('Hayllo');
	await ada.press('ArrowDown', 'End');
	await expect(paragraph).toHaveText('second line');
	await ada.type('s');
	await ada.press('Enter');
	await ada.type('third');
	await expect(paragraph).toHaveText('third');
	await ada.press('Home', 'ArrowLeft', 'Backspace');
	await ada.type('!');
	await expect(paragraph).toHaveText('second line!');

	// As screen readers do it
	await area.getByRole('paragraph').filter({ hasText: 'third' }).dispatchEvent('click');
	await expect(paragraph).toHaveText('third');
	await expect.poll(server.text).toBe('Hayllo\nsecond line!\nthird');
});
