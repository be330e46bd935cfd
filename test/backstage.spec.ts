/** The File page of the desktop app, tried in a browser. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

// Goes for the tests that use the open fixture. Those that start on the start screen write the
// address themselves.
test.use({ parameters: '&app=desktop' });

test('by the keyboard alone, File shows documents, and nothing typed there reaches the text', async ({
	page,
	open,
	joinToWrite,
	server,
}) => {
	const ada = await open('draft');
	const backstage = page.locator('#backstage-view');
	const tab = (name: string) => backstage.getByRole('button', { name, exact: true });
	await ada.press('Alt', 'f');
	await expect(tab('Home')).toBeFocused();
	// These keys would write into the text, or select and delete it, if they got past File. The
	// comparison with the server's text further down shows that they did not.
	await ada.type('lost ');
	await ada.press('Meta+b', 'Meta+a', 'Delete');
	const ben = await joinToWrite('Ben');
	// Somebody else writes while File covers the document, and this has to be in the text when Ada
	// comes back.
	await ben.type('Our ');
	expect(await accessibilityFindings(page)).toEqual([]);
	// Each tab with something that its page shows, in the order of the tabs, because one ArrowDown
	// leads from each to the next.
	for (const [name, content] of [
		['New', 'Minutes'],
		['Open', 'Open File from Computer'],
		['Info', 'notes.txt'],
		['Export', 'Markdown (.md)'],
	]) {
		await ada.press('ArrowDown');
		if (name === 'Open') await expect(tab('Open')).toBeFocused();
		// The arrow only moves the focus, and Enter changes the page.
		await ada.press('Enter');
		await expect(tab(name)).toHaveAttribute('aria-current', 'page');
		await expect(backstage.getByRole('main').getByText(content).first()).toBeVisible();
		expect(await accessibilityFindings(page, '#backstage-view')).toEqual([]);
	}
	// The waiting starts before the click, or the download could begin unheard.
	const download = page.waitForEvent('download');
	await backstage.getByText('Markdown (.md)').click();
	expect((await download).suggestedFilename()).toBe('notes.md');
	await expect(backstage).toBeHidden();
	await ada.type('own ');
	await ada.settled();
	// Both write at the start of the text, so either may come first. What was typed in File must
	// be missing, and "draft" must still be there.
	expect(await server.text()).toMatch(/^(Our own|own Our) draft$/);

	// The start screen leads back to it.
	await page.goto(`${server.address}/browser/dist/vexa.html?app=desktop&starterMode=true`);
	await expect(tab('Home')).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// There is no document to go back to, so the start screen stays and its list can still be
	// used.
	await ada.press('Escape');
	await backstage.getByRole('button', { name: /notes\.txt/ }).focus();
	await ada.press('Enter');
	await expect(page.getByRole('heading', { name: 'notes.txt' })).toBeVisible();
});

test('the start screen takes accounts and templates, and documents begin with these', async ({
	page,
	server,
}) => {
	const { keyboard } = page;
	const main = page.locator('#backstage-view').getByRole('main');
	// Fits whichever dialog is open. Where two are open at once, the upper one is asked for by its
	// name.
	const dialog = page.getByRole('dialog');
	await page.goto(`${server.address}/browser/dist/vexa.html?app=desktop&starterMode=true`);
	const tab = (name: string) => page.locator('#backstage-view nav').getByRole('button', { name });

	await tab('Open').click();
	await main.getByRole('button', { name: 'Add Cloud +' }).focus();
	await keyboard.press('Enter');
	await expect(dialog.getByLabel('Server URL')).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// Goes back from the address to the choice of the provider, and Enter opens that list.
	await keyboard.press('Shift+Tab');
	await keyboard.press('Enter');
	await expect(dialog.getByRole('option', { name: 'Acme' })).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// Leads on from Acme to the next option, Other, which later stands before the name of the
	// account. From there Tab passes through the address and the name, and Enter sends the form.
	await keyboard.press('Tab');
	await keyboard.press('Enter');
	await keyboard.press('Tab');
	await keyboard.type(server.address);
	await keyboard.press('Tab');
	await keyboard.type('Work');
	await keyboard.press('Enter');
	await expect(dialog.getByRole('button', { name: 'Open Files' })).toBeFocused();
	// The account exists by now, and Escape only declines to open its files.
	await keyboard.press('Escape');
	await expect(main.getByRole('button', { name: 'Other Work' })).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);

	await tab('Home').click();
	await main.getByRole('button', { name: 'More templates' }).click();
	await expect(main.getByText('Floor plan')).toBeVisible();
	// Some time ahead: the browser has to be told to hand it over.
	const chooser = page.waitForEvent('filechooser');
	await main.getByRole('button', { name: 'Add template' }).focus();
	await keyboard.press('Enter');
	const add = dialog.getByRole('button', { name: 'Add', exact: true });
	// Without a file there is nothing to add.
	await expect(add).toBeDisabled();
	// The focus is on the button that chooses a file, so this brings up the chooser awaited above.
	await keyboard.press('Enter');
	const content = Buffer.from('Come to our party, dear ');
	await (await chooser).setFiles({ name: 'Party.txt', mimeType: 'text/plain', buffer: content });
	// The name is suggested from that of the file, without its ending.
	await expect(dialog.getByLabel('Name')).toHaveValue('Party');
	expect(await accessibilityFindings(page)).toEqual([]);
	await add.click();
	await expect(dialog).toBeHidden();

	await main.getByRole('button', { name: 'Manage' }).click();
	await main.getByRole('button', { name: 'Rename' }).focus();
	await keyboard.press('Enter');
	await expect(dialog.getByLabel('Name')).toBeFocused();
	// The old name is selected.
	await expect.poll(() => page.evaluate(() => getSelection()?.toString())).toBe('Party');
	// Typing replaces the selected name. Were it not selected, the two names would run together.
	await keyboard.type('Invitation');
	await keyboard.press('Enter');
	await expect(dialog).toBeHidden();
	expect(await accessibilityFindings(page)).toEqual([]);

	await main.getByRole('button', { name: 'Back' }).click();
	await main.getByRole('searchbox').focus();
	// The space in front and the capitals must not matter: this still finds Invitation.
	await keyboard.type(' INVIT');
	await expect(main.getByText('Floor plan')).toBeHidden();
	// The kind and the search apply together. The only template that fits the search is a text, so
	// nothing is left.
	await main.getByRole('button', { name: 'Spreadsheet', exact: true }).click();
	await expect(main.getByText('No templates match your search.')).toBeVisible();
	// Lifts the limit to one kind, while the search stays as it was.
	await main.getByRole('button', { name: 'All' }).click();
	await main.getByRole('button', { name: 'Invitation' }).click();
	await expect(page.getByRole('heading', { name: 'Invitation.txt' })).toBeVisible();
	// The heading is there before the editor takes keys, so typing has to wait for this.
	await page.locator('#map.initialized').waitFor();
	await keyboard.press('Meta+End');
	await keyboard.type('Ben');
	// The new document has the content of the template, whose last character is a space, and the
	// typed name follows it.
	await expect.poll(() => server.read('Invitation.txt')).toBe('Come to our party, dear Ben');

	// The open document lies below the address of the account.
	await keyboard.press('Meta+n');
	await tab('Open').click();
	await main.getByRole('button', { name: 'Edit account' }).click();
	// Asks to delete an account that is in use, which is refused with a second dialog above this
	// one.
	await dialog.getByRole('button', { name: 'Delete' }).click();
	await expect(page.getByRole('dialog', { name: 'Account in use' })).toBeVisible();
	await expect(page.getByRole('button', { name: 'OK' })).toBeFocused();
	// Closes the notice only. The dialog of the account is still open below it and can be filled
	// in next.
	await keyboard.press('Enter');
	await dialog.getByLabel('Display name').fill('Home');
	await keyboard.press('Enter');
	// The account has outlived the attempt to delete it, and has its new name.
	await expect(main.getByRole('button', { name: 'Other Home' })).toBeVisible();
});
