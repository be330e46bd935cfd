/** The classic bars: menus and a toolbar. */

import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

/** As the page publishes it. */
declare const app: AppState;

// Both tests format through buttons and read the result from the server's text, while the
// accessibility check runs on each state of the bars. The first switches from the tabs to the
// classic bars and folds the menus away; the second needs the selection to outlive a click on a
// button.
test('the toolbar formats, and has the menus while their row is folded away', async ({ open, server }) => {
	const ada = await open('one');
	const { page } = ada;
	await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
	await dispatch(page, 'toggleuimode');
	const toolbar = page.getByRole('toolbar', { name: 'Toolbar' });
	await ada.press('Control+a');
	await toolbar.getByRole('button', { name: 'Bold' }).click();
	await expect.poll(server.text).toBe('<b>one</b>');
	expect(await accessibilityFindings(page)).toEqual([]);

	await page.getByRole('button', { name: 'Hide Menu' }).click();
	await expect(page.getByRole('menubar')).toBeHidden();
	// With the menu bar hidden, this button leads to the same entries, here to the undo that takes
	// the bold away again.
	await toolbar.getByRole('button', { name: 'Menu', exact: true }).click();
	await page.getByRole('option', { name: 'Edit' }).click();
	await page.getByRole('option', { name: 'Undo' }).click();
	await expect.poll(server.text).toBe('one');
	expect(await accessibilityFindings(page)).toEqual([]);

	// Who only reads needs the menus, and gets them back as they were.
	await page.evaluate(() => app.map.setPermission('readonly'));
	await expect(page.getByRole('menubar')).toBeVisible();
	await page.evaluate(() => app.map.setPermission('edit'));
	await expect(page.getByRole('menubar')).toBeHidden();
});

test('a word that is selected with the mouse gets buttons, and the keyboard stays in the text', async ({
	open,
	server,
}) => {
	const ada = await open('Something else');
	const { page } = ada;
	const { x, y, height } = await ada.caret();
	const buttons = page.getByRole('toolbar', { name: 'Selected text' });
	// The caret stands before the first letter, so 20 pixels to its right and half its height down
	// lies within "Something".
	await page.mouse.dblclick(x + 20, y + height / 2);
	await buttons.getByRole('button', { name: 'Bold' }).click();
	await expect.poll(server.text).toBe('<b>Something</b> else');
	expect(await accessibilityFindings(page)).toEqual([]);
	// The letters replace the word, still in bold, only if the click on the button left both
	// selection and keyboard in the text.
	await ada.type('Nothing');
	await expect.poll(server.text).toBe('<b>Nothing</b> else');
	await expect(buttons).toBeHidden();

	// Shortcuts serve those who select with keys.
	await ada.press('Control+a');
	// The buttons are hidden already, so without this wait the next check could pass before they
	// had a chance to come.
	await ada.settled();
	await expect(buttons).toBeHidden();
});
