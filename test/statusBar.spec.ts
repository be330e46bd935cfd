/** The bar under the document. */

import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, lines, test } from './editor';

/** As the page publishes it. */
declare const app: AppState;

test('the status bar tells of the text, and leaves out what has no room', async ({ open }) => {
	// Thirty lines of seven words make the 210 words below, and they reach onto a second page.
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
	// Typed without a click into the text, so the keyboard has to be back there after the list of
	// languages and the zoom button. 212 words become 213.
	await ada.type(' words.');
	await expect(bar).toContainText('213 words');
	await expect(bar).toContainText('German (Germany)');

	// In twips, 1440 to the inch: the position 1440, 2880 is shown as 1" / 2", and the size 720 by
	// 1440 as 0.5" × 1".
	const box = { minX: 1440, minY: 2880, width: 720, height: 1440 };
	await page.evaluate((box) => app.map.statusBar!.showObjectGeometry(box), box);
	await expect(bar).toContainText('1" / 2"0.5" × 1"');
	await page.evaluate(() => app.map.statusBar!.showObjectGeometry(null));
	// The sign stands only between width and height, so its absence tells that the geometry is
	// gone.
	await expect(bar).not.toContainText('×');

	// In a narrow window the word count gives way, while the page number stays.
	await page.setViewportSize({ width: 420, height: 700 });
	await expect(bar.getByText('213 words')).toBeHidden();
	await expect(bar.getByText('Page 2 of 2')).toBeVisible();

	const areResolvedShown = () =>
		page.evaluate(() => app.map.stateChangeHandler.getItemValue('.vyx:ShowResolvedAnnotations'));
	expect(await areResolvedShown()).toBe('true');
	// Both commands switch something off that was on, and both choices have to outlast the reload.
	await dispatch(page, 'showstatusbar');
	await dispatch(page, '.vyx:ShowResolvedAnnotations');
	await expect(bar).toBeHidden();
	await page.reload();
	await expect(page.locator('#map.initialized')).toBeAttached();
	await expect(bar).toBeHidden();
	// Polled, as the state may arrive only after the page counts as initialized.
	await expect.poll(areResolvedShown).toBe('false');
});
