/** The panes beside the document: people open, use and leave them, while others write. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

test('the sidebar formats the text, and is there again after a reload', async ({ server, open }) => {
	const ada = await open('one\ntwo');
	const { page } = ada;
	const sidebar = page.getByRole('region', { name: 'Properties' });
	await page.getByRole('button', { name: 'Sidebar' }).click();
	await expect(sidebar).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Shift+End');
	await sidebar.getByRole('button', { name: 'Bold' }).click();
	await expect.poll(server.text).toBe('<b>one</b>\ntwo');
	// The keyboard is still the document's.
	await ada.type('new');
	await expect.poll(server.text).toBe('<b>new</b>\ntwo');
	await sidebar.getByLabel('Style').selectOption('Heading 1');
	await expect.poll(server.text).toBe('## <b>new</b>\ntwo');

	await dispatch(page, '.vyx:SidebarDeck.StyleListDeck');
	const styles = page.getByRole('region', { name: 'Styles' });
	await expect(styles).toBeVisible();
	await page.reload();
	await expect(styles).toBeVisible();
	await styles.getByRole('button', { name: 'Close' }).click();
	await expect(styles).toBeHidden();
	await page.reload();
	await expect(page.getByRole('button', { name: 'Sidebar' })).toBeVisible();
	await expect(styles).toBeHidden();
});

test('headings lead through the text, by mouse and by keys, while somebody else writes', async ({
	server,
	open,
	join,
}) => {
	const ada = await open('# First\na\n## Inner\nb\n# Last\nc');
	const ben = await join('Ben');
	const { page } = ada;
	await page.getByRole('button', { name: 'Navigator' }).click();
	const headings = page.getByRole('tree', { name: 'Headings' });
	const heading = (name: string) => headings.getByRole('treeitem', { name });
	await heading('Last').click();
	await ada.press('End');
	await ada.type('!');
	await expect(heading('Last!')).toBeVisible();
	await ben.press('End');
	await ben.type(' of all');
	await expect(heading('First of all')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);

	await heading('Last!').focus();
	await ada.press('ArrowUp', 'Enter', 'End');
	await ada.type('?');
	await expect.poll(server.text).toBe('# First of all\na\n## Inner?\nb\n# Last!\nc');
	await page.reload();
	await expect(heading('Inner?')).toBeVisible();
});

test('a word is found with the keyboard alone, and people write on there', async ({ server, open, join }) => {
	const ada = await open('tea and tea\nno tea');
	const ben = await join('Ben');
	const { page } = ada;
	await ada.press('Control+f');
	// The field is there at once: nothing of this goes into the text.
	await ada.type('tea');
	const pane = page.getByRole('region', { name: 'Navigator' });
	await expect(pane).toContainText('1 of 3');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	await expect(pane).toContainText('2 of 3');
	await ben.type('More tea, ');
	await expect(pane).toContainText('3 of 4');
	await ada.press('Shift+Enter');
	await expect(pane).toContainText('2 of 4');
	await ada.press('Escape');
	await expect(pane).toBeHidden();
	await ada.press('ArrowRight');
	await ada.type('!');
	await expect.poll(server.text).toBe('More tea, tea! and tea\nno tea');
});
