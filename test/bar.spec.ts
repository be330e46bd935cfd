/** The bar above the document. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('a press in the bar formats the text and leaves the keyboard there', async ({ server, open }) => {
	const ada = await open('one two');
	const button = (name: string) => ada.page.getByRole('button', { name, exact: true });
	await ada.press('Control+Shift+ArrowRight');
	await button('Bold').click();
	await expect(button('Bold')).toHaveAttribute('aria-pressed', 'true');
	await button('Cut').click();
	await ada.press('End');
	await button('Paste').click();
	await expect.poll(server.text).toBe('two<b>one </b>');
	await ada.type('!');
	await expect.poll(server.text).toBe('two<b>one !</b>');
	await button('Undo').click();
	await expect.poll(server.text).toBe('two<b>one </b>');
	expect(await accessibilityFindings(ada.page)).toEqual([]);
});

test('a word takes a colour, and the next one the same with one press', async ({ server, open, join }) => {
	const ada = await open('one two three');
	const ben = await join('Ben');
	const before = await ben.picture(0, 300);
	const color = ada.page.locator('#home-color');
	await ada.press('Control+Shift+ArrowRight');
	await color.locator('.arrowbackground').click();
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	const red = ada.page.getByRole('radio', { name: 'Plain Red' });
	// With the keys, from the automatic colour on
	await ada.press('Tab', 'Tab', 'ArrowRight');
	await red.focus();
	await ada.press('Enter');
	await expect(red).toBeHidden();
	await expect.poll(server.text).toBe('<font color="#e53935">one </font>two three');
	await expect.poll(() => ben.picture(0, 300)).not.toBe(before);

	await ada.press('ArrowRight', 'Control+Shift+ArrowRight');
	await color.getByRole('button').click();
	await expect.poll(server.text).toBe('<font color="#e53935">one two </font>three');
	await ada.press('Control+z', 'Control+z');
	await expect.poll(server.text).toBe('one two three');
});
