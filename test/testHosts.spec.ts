/** The pages by which developers frame the editor, with a document whose name would break a careless address. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

/**
 * Nearly every sign in it means something in an address: `#` would cut off the rest, `?` would
 * begin a query, and a bare `%` would begin an escape. It only arrives whole if each page encodes
 * it.
 */
const NAME = 'a b&c#50%?.txt';

test('a document of any name opens in every page that frames the editor', async ({
	page,
	context,
	server,
}) => {
	const folder = `${server.address}/browser/dist/`;
	await page.goto(`${folder}documents.html`);
	await page
		.getByLabel('Upload')
		.setInputFiles({ name: NAME, mimeType: 'text/plain', buffer: Buffer.from('Hello') });
	const row = page.getByRole('row', { name: NAME });
	await expect(row).toContainText('5 bytes');
	expect(await accessibilityFindings(page)).toEqual([]);
	const openFromList = async () => {
		// The wait begins before the click, as the new tab could otherwise open before anybody
		// listens.
		const opened = context.waitForEvent('page');
		await row.getByRole('link').click();
		return opened;
	};

	const host = await openFromList();
	await expect(host).toHaveTitle(NAME);
	const ask = (Values: object) =>
		host.frames()[1].evaluate((Values) => {
			const message = JSON.stringify({ MessageId: 'UI_PickLinkedFile', Values });
			window.parent.postMessage(message, location.origin);
		}, Values);
	// The title holds markup on purpose: the dialog's name has to show the tags as plain text.
	await ask({ Title: '<b>Part</b>', Filters: ['*.txt'] });
	const picker = host.getByRole('dialog', { name: '<b>Part</b> - pick a document of this server' });
	await expect(picker.getByRole('button', { name: 'welcome.txt' })).toBeVisible();
	// Its name ends in `.txt` and so fits the filter, yet the picker doesn't offer it.
	await expect(picker.getByRole('button', { name: NAME })).toHaveCount(0);
	await host.keyboard.press('Escape');
	await expect(picker).toHaveCount(0);
	// A page from elsewhere has no business here.
	await host.evaluate(() => {
		const data = JSON.stringify({ MessageId: 'Doc_Title', Values: { Title: 'Stranger' } });
		// The event is made by hand because a posted message always carries its true origin.
		// Listeners run before `dispatchEvent` returns, so the title below is compared after the
		// message has been dealt with.
		window.dispatchEvent(new MessageEvent('message', { origin: 'https://other.example', data }));
	});
	await expect(host).toHaveTitle(NAME);
	await host.close();

	// From here on the same link in the list opens the example page, which holds the editor in a
	// frame.
	await row.getByRole('button', { name: 'in a frame' }).click();
	const example = await openFromList();
	const editor = example.frameLocator('#frame');
	await expect(editor.locator('#document-name')).toHaveText(NAME);
	await expect(example.getByRole('log')).toContainText('Document_Loaded');
	await example.getByRole('button', { name: 'Hide status bar' }).click();
	await expect(editor.locator('#toolbar-down')).toBeHidden();
	await example.close();

	await page.goto(`${folder}multidocs.html`);
	for (const path of [`/uploads/${NAME}`, '/samples/deck.slides']) {
		await page.getByLabel('Path').fill(path);
		await page.keyboard.press('Enter');
		const shown = page.frameLocator('iframe.opened').locator('#document-name');
		// The path is typed unencoded, and the part behind its last slash has to be the name that
		// the editor shows.
		await expect(shown).toHaveText(path.slice(path.lastIndexOf('/') + 1));
		// Leads back to the form, where the next path is filled in.
		await page.getByRole('link', { name: 'Open document' }).click();
	}
});
