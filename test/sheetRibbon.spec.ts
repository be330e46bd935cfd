/** A sheet gets its looks from the ribbon, whose tabs everybody can use. */

import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

const CARGO = 'cargo.csv';
/** The room that they take beside and above the cells. */
const HEADERS = [49, 20];

test('a table is coloured, its amounts are written, sorted and kept below their heading, for everybody', async ({
	page,
	server,
	browser,
}) => {
	await server.write(['# Cargo', 'Goods,Price', 'Tar,1200', 'Tea,3', 'Coal,20'].join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const ben = new Person(await browser.newPage(), server);
	await ben.open(CARGO, 'Ben');
	const button = (name: string) => page.getByRole('button', { name, exact: true });
	/** Behind the first heading, as Ben sees it under the colour of what Ada has selected. */
	const redOfHeading = async () => (await ben.pixelRow(HEADERS[1] + 8))[HEADERS[0] + 80];

	await ada.press('Shift+ArrowRight');
	await page.locator('#home-background-color .arrowbackground').click();
	await page.getByLabel('Dark Blue', { exact: true }).click();
	await expect.poll(redOfHeading).toBeLessThan(150);

	// By letters: to the tab, and there to the amounts.
	await ada.press('ArrowDown', 'ArrowRight');
	await expect(button('Currency')).toHaveAttribute('aria-pressed', 'false');
	await ada.press('Alt', 'h', 'n', 'c');
	await expect(button('Currency')).toHaveAttribute('aria-pressed', 'true');
	await button('Sort Ascending').click();
	const sorted = ['# Cargo', 'Goods,Price', 'Tea,3', 'Coal,20', 'Tar,1200'];
	await expect.poll(() => server.readCells(CARGO)).toEqual(sorted);

	for (const name of ['Insert', 'Page Layout', 'Formulas', 'Data', 'Review', 'View']) {
		await page.getByRole('tab', { name, exact: true }).click();
		expect(await accessibilityFindings(page, '#toolbar-wrapper'), name).toEqual([]);
	}
	await button('Freeze First Row').click();
	await expect(button('Freeze Panes')).toHaveAttribute('aria-pressed', 'true');
});
