/** Words are found and replaced while other people write. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('words are found and replaced with the keyboard alone, while somebody else writes', async ({
	server,
	open,
	joinToWrite,
}) => {
	// Four places match at first: "tea" twice, "Tea", as case doesn't count, and the middle of
	// "steam".
	const ada = await open('tea and <b>tea</b>\nno Tea, but steam');
	const ben = await joinToWrite('Ben');
	await ada.press('Control+h');
	const dialog = ada.page.getByRole('dialog', { name: 'Find and Replace' });
	const term = dialog.getByRole('combobox', { name: 'Find' });
	await expect(term).toBeFocused();
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	await ada.type('tea');
	await ada.press('Enter');
	await expect(dialog).toContainText('1 of 4');
	// Everything moves by five letters, and the search still has to go on from the first result to
	// the second.
	await ben.type('More ');
	await ada.press('Enter');
	await expect(dialog).toContainText('2 of 4');
	// Backwards from 2 to 1, and round to 4.
	await ada.press('Shift+Enter', 'Shift+Enter');
	await expect(dialog).toContainText('4 of 4');
	await expect(term).toBeFocused();
	// Forwards from 4 it goes round to 1, and then to 2.
	await ada.press('Enter', 'Enter');
	await expect(dialog).toContainText('2 of 4');

	await ada.press('Tab');
	await ada.type('milk');
	await ada.press('Enter');
	// The bold word was replaced and stays bold. Three results are left, and the next one, "Tea",
	// is now the second.
	await expect(dialog).toContainText('2 of 3');
	await ben.type('and more ');
	await expect.poll(server.text).toBe('More and more tea and <b>milk</b>\nno Tea, but steam');

	await ada.press('Tab', 'Tab', 'Enter');
	await expect(dialog.getByRole('checkbox', { name: 'Whole words only' })).toBeChecked();
	await dialog.getByRole('button', { name: 'Replace All' }).focus();
	await ada.press('Enter');
	// Whole words leave out "steam", so two remain.
	await expect(dialog).toContainText('Replaced: 2');
	await expect.poll(server.text).toBe('More and more milk and <b>milk</b>\nno milk, but steam');
	await ada.press('Escape');
	await expect(dialog).toBeHidden();
	// One step takes back both replacements, but neither the single one before them nor Ben's
	// words.
	await ada.press('Control+z');
	await expect.poll(server.text).toBe('More and more tea and <b>milk</b>\nno Tea, but steam');
});
