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
