/** The bar under the document. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, lines, test } from './editor';

test('the status bar tells of the text, and leaves out what has no room', async ({ open }) => {
	const ada = await open(lines(30));
	const { page } = ada;
	const bar = page.getByRole('contentinfo', { name: 'Status Bar' });
	await expect(bar).toContainText('Page 1 of 2');
	await expect(bar).toContainText('210 words');
	await ada.press('Control+End');
	await ada.type(' Two more');
	await expect(bar).toContainText('Page 2 of 2');
	await expect(bar).toContainText('212 words');

	await bar.getByRole('button', { name: 'English (USA)' }).click();
	expect(await accessibilityFindings(page)).toEqual([]);
	await page.getByRole('option', { name: 'German (Germany)' }).click();
	await bar.getByRole('button', { name: 'Zoom In' }).click();
	await ada.type(' words.');
	await expect(bar).toContainText('213 words');
	await expect(bar).toContainText('German (Germany)');

	await page.setViewportSize({ width: 420, height: 700 });
	await expect(bar.getByText('213 words')).toBeHidden();
	await expect(bar.getByText('Page 2 of 2')).toBeVisible();

	await dispatch(page, 'showstatusbar');
	await expect(bar).toBeHidden();
	await page.reload();
	await expect(page.locator('#map.initialized')).toBeAttached();
	await expect(bar).toBeHidden();
});
