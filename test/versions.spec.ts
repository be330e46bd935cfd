/** Earlier versions of a document, beside the one of now. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

// Two saves make two versions beside the one from opening. The middle one is opened from the
// dialog by keyboard, and typing into both windows shows that only the document itself changes.
test('what was there before the latest saves opens in a window of its own, to be read', async ({
	page,
	open,
	server,
}) => {
	const ada = await open('draft');
	for (const word of ['second ', 'third ']) {
		await ada.type(word);
		await ada.press('Control+s');
		await expect(page.locator('#document-last-saved')).toHaveText(/Saved|Last saved/);
	}
	await dispatch(page, 'rev-history');
	const dialog = page.getByRole('dialog', { name: 'Version History' });
	// How it was opened is one, too.
	await expect(dialog.getByRole('row', { name: /20\d\d/ })).toHaveCount(3);
	expect(await accessibilityFindings(page)).toEqual([]);
	// One row down is version 2, saved after the first word: "second draft" has 2 words and 12
	// characters.
	await ada.press('ArrowDown');
	await expect(dialog.locator('.selected')).toHaveCount(1);
	// The wait begins before Enter is pressed, else the new window could open unnoticed.
	const [copy] = await Promise.all([page.waitForEvent('popup'), ada.press('Enter')]);
	await expect(dialog).toBeHidden();

	await expect(copy.getByRole('heading', { name: 'notes.txt (version 2)' })).toBeVisible();
	await expect(copy.getByText('2 words, 12 characters')).toBeVisible();
	await copy.keyboard.type('changed');
	expect(await copy.evaluate(() => window.opener)).toBeNull();
	await ada.type('now ');
	await expect.poll(server.text).toBe('second third now draft');
});
