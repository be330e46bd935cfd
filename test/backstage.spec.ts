/** The File page of the desktop app, tried in a browser. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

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
	await ada.type('lost ');
	await ada.press('Meta+b', 'Meta+a', 'Delete');
	const ben = await joinToWrite('Ben');
	await ben.type('Our ');
	expect(await accessibilityFindings(page)).toEqual([]);
	for (const [name, content] of [
		['Open', 'Open File from Computer'],
		['Info', 'notes.txt'],
		['Export', 'Markdown (.md)'],
	]) {
		await ada.press('ArrowDown');
		if (name === 'Open') await expect(tab('Open')).toBeFocused();
		await ada.press('Enter');
		await expect(tab(name)).toHaveAttribute('aria-current', 'page');
		await expect(backstage.getByRole('main').getByText(content).first()).toBeVisible();
		expect(await accessibilityFindings(page, '#backstage-view')).toEqual([]);
	}
	const download = page.waitForEvent('download');
	await backstage.getByText('Markdown (.md)').click();
	expect((await download).suggestedFilename()).toBe('notes.md');
	await expect(backstage).toBeHidden();
	await ada.type('own ');
	await ada.settled();
	expect(await server.text()).toMatch(/^(Our own|own Our) draft$/);

	// The start screen leads back to it.
	await page.goto(`${server.address}/browser/dist/vexa.html?app=desktop&starterMode=true`);
	await expect(tab('Home')).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Escape');
	await backstage.getByRole('button', { name: /notes\.txt/ }).focus();
	await ada.press('Enter');
	await expect(page.getByRole('heading', { name: 'notes.txt' })).toBeVisible();
});
