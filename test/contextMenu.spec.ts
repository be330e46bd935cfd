/** The menu that opens with the right button, or at the caret. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('the menu for a word corrects it, by mouse and by keyboard, and gives the keyboard back', async ({
	page,
	server,
	open,
}) => {
	const ada = await open('I recieve it\nsee http://example.com/');
	const entry = (name: string | RegExp) => page.getByRole('option', { name });
	await ada.press('Control+ArrowRight');
	const { x, y, height } = await ada.caret();
	await ada.press('Shift+F10');
	const menu = (await page.locator('#jsd-context-menu-dropdown').boundingBox())!;
	// The menu hangs right below the caret: its left edge within 3 pixels of the caret's, its top
	// within 6 of y + height.
	expect([Math.abs(menu.x - x) < 3, Math.abs(menu.y - y - height) < 6]).toEqual([true, true]);
	await expect(entry('receive')).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	// One letter shows two things: the text has the keyboard again, and the caret stands at the
	// end of the corrected word, so "receive" becomes "received".
	await ada.type('d');
	await expect.poll(server.text).toContain('I received it');

	// The two undos take back the letter and then the correction, so the misspelt word is there
	// again for the mouse.
	await ada.press('Control+z', 'Control+z');
	// x and y were measured in front of the word, so this point lies a little inside it.
	await page.mouse.click(x + 10, y + 5, { button: 'right' });
	await expect(entry('receive')).toBeVisible();
	// Safari shows nothing beside an element without a size.
	const place = (await page.locator('#canvas-context-menupos').boundingBox())!;
	expect(Math.min(place.width, place.height)).toBeGreaterThan(0);
	await entry('receive').click();
	await expect.poll(server.text).toContain('I receive it');

	await ada.press('Control+End', 'ContextMenu');
	await entry(/Copy Hyperlink/).click();
	await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('http://example.com/');
});
