/** Going back to an earlier step of the document, whoever has made those behind it. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

// Ada's words are settled before Ben writes, so the history holds them as an earlier step than his
// "BAD ". The second of the three rows leads back to "one two ", which drops only what Ben added.
// Text typed afterwards builds on that step, and the list opened again marks one row as taken
// back.
test('somebody takes the document back to a step, goes on writing, and opens the list again', async ({
	open,
	join,
	server,
}) => {
	const ada = await open('one');
	const ben = await join('Ben');
	const { page } = ada;
	const repair = page.getByRole('button', { name: 'Repair' });
	await ada.press('End');
	await ada.type(' two ');
	await ada.settled();
	await ben.type('BAD ');
	await expect.poll(server.text).toBe('BAD one two ');

	await page.getByRole('tab', { name: 'File' }).click();
	await repair.click();
	const rows = page.getByRole('row').filter({ hasText: 'Typing' });
	await expect(rows).toHaveCount(3);
	expect(await accessibilityFindings(page)).toEqual([]);
	await rows.nth(1).click();
	await page.getByRole('button', { name: 'Go to This Step' }).click();
	await expect.poll(server.text).toBe('one two ');
	await ada.type('three');
	await expect.poll(server.text).toBe('one two three');

	await repair.click();
	await expect(rows.filter({ hasText: 'taken back' })).toHaveCount(1);
	await ada.press('Escape');
	// The list has to be gone before the next key, or "!" might not reach the document.
	await expect(rows).toHaveCount(0);
	await ada.type('!');
	await expect.poll(server.text).toBe('one two three!');
});
