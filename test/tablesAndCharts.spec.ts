/** Cells of tables and parts of charts on slides, selected and changed ahead of the server. */

import type { SlidesDocument } from '../server/slides/SlidesDocument';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

declare const app: AppState;

const DECK = 'shapes.slides';
/**
 * Counted from zero, both for `setPart` and in the server's list of slides.
 */
const SLIDE = 7;
/**
 * The upper left corners of the table and the chart on the page. The clicks below are offsets from
 * them.
 */
const TABLE = [900, 2200] as const;
const CHART = [8600, 2200] as const;

test('a column of a table goes, and a bar of a chart is picked', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	await page.waitForFunction(() => app.definitions.objects);
	await page.evaluate((slide) => app.map.setPart(slide), SLIDE);
	const selected = () => page.evaluate(() => app.definitions.objects!.selection.selectedObjectIDs.length);
	const cells = () => page.evaluate(() => app.map._docLayer._cellSelectionArea?.toArray());

	// A click that comes too early selects nothing, so the click itself is repeated and not just
	// the question. The short timeout inside leaves time for further attempts.
	await expect(async () => {
		await ada.clickPage(TABLE[0] + 400, TABLE[1] + 200);
		await expect.poll(selected, { timeout: 2000 }).toBe(1);
	}).toPass();
	const markers = page.locator('.table-select-marker--column');
	await expect(markers).toHaveCount(3);
	await markers.nth(1).click();
	await markers.nth(2).click({ modifiers: ['Shift'] });
	// Position, then width and height. The second column begins at 3000, so the first one is 2100
	// wide, and the two selected columns together measure 4900.
	await expect.poll(cells).toEqual([3000, 2200, 4900, 2600]);
	// Without Shift the selection shrinks to the last column. Otherwise two columns would be
	// deleted and one marker would be left, not two.
	await markers.nth(2).click();
	await dispatch(page, '.vyx:DeleteColumns');
	await expect(markers).toHaveCount(2);

	// Text is selected within a cell, and cells beyond it.
	await ada.clickPage(TABLE[0] + 400, TABLE[1] + 200, { clickCount: 2 });
	await ada.type('x');
	await ada.settled();
	await ada.dragPage([TABLE[0] + 300, TABLE[1] + 200], [TABLE[0] + 3000, TABLE[1] + 1000]);
	// The drag ends at x = 3900, beyond 3000 where the second column begins. So whole cells are
	// selected from the table's left edge, and not the text between the two points.
	await expect.poll(cells).toEqual([900, 2200, 4900, 1300]);

	await ada.clickPage(CHART[0] + 1400, CHART[1] + 2900, { clickCount: 2 });
	// The id of the object whose parts can be picked, undefined while none is open.
	const open = () => page.evaluate(() => app.definitions.objects!.selection.inPlaceObject);
	await expect.poll(open).toBeDefined();
	await ada.clickPage(CHART[0] + 1200, CHART[1] + 2800);
	const bar = await page.evaluate(() => app.definitions.objects!.selection.selectedObjectIDs);
	// What is selected now is a part of the chart, not the chart as a whole.
	expect(bar).not.toEqual([await open()]);
	await ada.press('Tab');
	await expect
		.poll(() => page.evaluate(() => app.definitions.objects!.selection.selectedObjectIDs))
		.not.toEqual(bar);
	// Escape leaves the inside of the chart, which itself stays selected.
	await ada.press('Escape');
	await expect.poll(open).toBeUndefined();
	expect(await selected()).toBe(1);

	// The next word after each button belongs where that has led.
	await page.locator('#chart-diagram-data').click();
	const table = page.locator('#ChartDataDialog');
	await expect(table.getByRole('gridcell', { name: '12', exact: true })).toBeFocused();
	await ada.press('Control+a');
	expect(await page.evaluate(() => String(getSelection()))).toBe('');
	// One number after the other.
	await ada.type('12');
	await ada.press('Enter');
	await ada.type('-7');
	await ada.press('Enter');
	// Enter has moved on to the third row. One step up leads back to Summer, so that the new row
	// comes between Summer and Autumn.
	await ada.press('ArrowUp');
	await table.getByRole('button', { name: 'Insert Row Below' }).click();
	await ada.type('Late summer');
	await ada.press('Tab');
	// Not a number: the field refuses it, stays open and is emptied, so that 9 can be typed
	// straight away.
	await ada.type('many');
	await ada.press('Enter');
	await expect(table.locator('.ui-treeview-inline-edit')).toHaveValue('');
	await ada.type('9');
	await ada.press('Enter');
	expect(await accessibilityFindings(page)).toEqual([]);
	const chart = () => {
		// Read from the server's own document, so this proves that the changes have arrived there
		// and not only on the page.
		const { slides } = server.documentAt(DECK) as SlidesDocument;
		return slides[SLIDE].objects.objects.findLast(({ fields }) => fields.chart)?.fields.chart;
	};
	const labels = ['Spring', 'Summer', 'Late summer', 'Autumn', 'Winter'];
	// Summer's 31 has become -7, and the new row has brought the 9. Arrays have to agree in length
	// too, so a surplus row would fail.
	await expect.poll(chart).toMatchObject({ labels, series: [{ values: [12, -7, 9, 18, 4] }] });
	await table.getByRole('button', { name: 'Close' }).last().click();
	// The -7, the new row, its label and the 9 are four changes. Typing 12 over 12 makes no
	// difference to the values expected here.
	await ada.press('Control+z', 'Control+z', 'Control+z', 'Control+z');
	await expect.poll(chart).toMatchObject({ series: [{ values: [12, 31, 18, 4] }] });
});
