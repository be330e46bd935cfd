/*
 * Filters the list of paragraphs by typed digits while a second person adds a paragraph, then
 * follows the one match into the text and writes there.
 */
import { dispatch, expect, lines, test } from './editor';

test('somebody finds a paragraph by its words and goes there, while another writes', async ({
	server,
	open,
	joinToWrite,
}) => {
	const anna = await open(lines(400));
	const ben = await joinToWrite('Ben');
	const { page } = anna;
	await dispatch(page, '.vyx:GoToParagraphDialog');
	const search = page.getByRole('searchbox');
	await expect(search).toBeFocused();
	await page.keyboard.type('39');
	// The new paragraph doesn't match "39", so it joins the list hidden, and the search keeps its
	// text and focus.
	await ben.type('new\n');
	await expect(page.getByRole('option', { name: 'new', includeHidden: true })).toBeAttached();
	await expect(search).toHaveValue('39');
	await expect(search).toBeFocused();
	await page.keyboard.type('9');
	await expect(page.getByRole('option')).toHaveCount(1);

	await page.keyboard.press('Enter');
	const found = page.getByRole('option', { selected: true });
	await expect(found).toBeFocused();
	await page.keyboard.press('Escape');
	await anna.type('here ');
	await expect.poll(server.text).toContain('\nhere Line 399, ');
});
