/** Sources are cited from a library, and the bibliography follows. */

import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

/** As the page publishes it. */
declare const app: typeof clientState;

test('a paper gets citations and a bibliography, in another style when that is wanted', async ({
	page,
	open,
	joinToWrite,
	server,
}) => {
	// Listening starts before the document is opened, so that the check at the end covers the
	// requests made while loading, too.
	const addresses: string[] = [];
	page.on('request', (request) => addresses.push(request.url()));
	const ada = await open('As said ');
	await page.waitForFunction(() => app.map.zotero);
	// Citations are stored with markup around them. Without the tags, only what a reader sees is
	// compared.
	const text = () => server.text().then((stored) => stored.replace(/<[^>]*>/g, ''));

	await ada.press('End');
	await dispatch(page, 'zoteroaddeditcitation');
	const picker = page.getByRole('dialog', { name: 'Add Citation' });
	const search = picker.getByRole('searchbox');
	// More than one page of the library is there.
	await expect(picker.getByRole('row')).toHaveCount(70);
	await expect(search).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// Typed without a click, as the search field already has the focus.
	await ada.type('Lovelace');
	// The filter leaves out rows that are present but hidden, so this counts what the search
	// leaves to be seen.
	await expect(picker.getByRole('row').filter({ visible: true })).toHaveCount(1);
	await picker.getByRole('checkbox', { name: /Analytical Engine/ }).check();
	// A second search replaces the first. The source ticked before has to stay chosen although its
	// row no longer matches.
	await search.fill('Boole');
	await picker.getByRole('checkbox', { name: /Laws of Thought/ }).check();
	await picker.getByRole('button', { name: 'Add' }).press('Enter');
	// Boole comes first although Lovelace was chosen first: the order follows the names and not
	// the clicks.
	await expect.poll(text).toBe('As said (Boole, 1854; Lovelace, 1843)');

	await ada.press('Enter');
	await dispatch(page, 'zoteroaddeditbibliography');
	await expect.poll(text).toMatch(/1843\)\nBoole, G\. \(1854\).*\nLovelace, A\. \(1843\)/);

	// Somebody else writes in front of it meanwhile.
	const ben = await joinToWrite('Ben');
	// Four more characters at the start move the citations and the bibliography, so changing the
	// style has to find them at their new places.
	await ben.press('Control+Home');
	await ben.type('So. ');
	await dispatch(page, 'zoterosetdocprefs');
	const preferences = page.getByRole('dialog', { name: 'Citation Preferences' });
	await expect(preferences.getByRole('combobox')).toBeDisabled();
	expect(await accessibilityFindings(page)).toEqual([]);
	await preferences.getByRole('option', { name: 'Modern Language Association' }).click();
	await preferences.getByRole('button', { name: 'OK' }).press('Enter');
	// The new style drops the years in the text and writes out the first names in the
	// bibliography, so both were made anew.
	await expect
		.poll(text)
		.toMatch(/^So\. As said \(Boole; Lovelace\)\nBoole, George\. An .*\nLovelace, Ada\. Notes/);

	// A single undo brings back the citations and the bibliography together. Ben's words are not
	// undone with them, so the old text is only contained in the whole.
	await ada.press('Control+z');
	await expect.poll(text).toContain('As said (Boole, 1854; Lovelace, 1843)\nBoole, G. (1854)');
	const key = await page.evaluate(() => app.map.zotero!.apiKey);
	expect(addresses.filter((address) => address.includes(key))).toEqual([]);
});

test('a library that refuses the key or makes no sense leaves the document as it is', async ({
	page,
	open,
}) => {
	const errors: string[] = [];
	page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
	await open('As said ');
	// Waits for the user's id and not merely for the object, as the library is asked for right
	// after this.
	await page.waitForFunction(() => app.map.zotero?.userID);
	const notice = page.getByText('Your library of sources could not be reached.');
	// A refusal, and then a success whose `items` is a string and no list. Each route serves one
	// request, so the next round meets its own answer.
	for (const answer of [{ status: 403 }, { json: { items: '<b>' } }]) {
		await page.route('**/items/top*', (route) => route.fulfill(answer), { times: 1 });
		await dispatch(page, 'zoteroaddeditcitation');
		await expect(notice).toBeVisible();
		// The notice is closed so that the next round can't take the old one for its own.
		await page.evaluate(() => app.map.uiManager.closeSnackbar());
	}
	// One entry is null and gives no row. The other has a null creator, a number as its date and
	// markup in its title, which has to appear as plain letters.
	await page.route('**/items/top*', (route) =>
		route.fulfill({ json: [null, { key: 'A', data: { title: '<img src=x>', creators: [null], date: 7 } }] }),
	);
	await dispatch(page, 'zoteroaddeditcitation');
	await expect(page.getByRole('dialog').getByRole('row')).toHaveText('<img src=x>7');
	const key = await page.evaluate(() => app.map.zotero!.apiKey);
	// One error for each of the first two answers. The odd list above is usable in part and adds
	// none.
	expect(errors.filter((error) => error.startsWith('zotero:'))).toHaveLength(2);
	expect(errors.join()).not.toContain(key);
});
