/** The languages that a text can be marked with. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

test('a language that no menu names is searched for by keys, and the text has it', async ({
	open,
	server,
}) => {
	const ada = await open('one');
	const { page } = ada;
	const language = page.locator('#languagestatus');
	await language.click();
	await page.getByRole('option', { name: 'More...' }).click();
	const dialog = page.getByRole('dialog', { name: 'Language for Selection' });
	// The list is long, so the current language has to be scrolled to when the dialog opens.
	await expect(dialog.getByRole('option', { name: 'English (USA)' })).toBeInViewport();
	await expect(dialog.getByRole('searchbox')).toBeFocused();
	// These are real keys and not a filled field: they arrive only because the search has the
	// focus.
	await ada.type('wel');
	await expect(dialog.getByRole('option')).toHaveCount(1);
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter', 'Enter');
	await expect(language).toHaveText('Welsh');
	// The keyboard is the document's again.
	await ada.type('two ');
	await expect.poll(server.text).toBe('two one');

	// This dialog is opened by its command and confirmed with the button, where the first was
	// finished with Enter.
	await dispatch(page, 'morelanguages-all');
	const forAll = page.getByRole('dialog', { name: 'Language for All Text' });
	await forAll.getByRole('searchbox').fill('swed');
	await expect(forAll.getByRole('option')).toHaveCount(1);
	await forAll.getByRole('button', { name: 'OK' }).click();
	await expect(language).toHaveText('Swedish (Sweden)');
});
