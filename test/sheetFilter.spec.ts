/** People filter the expenses of a household, on a slow line, and find the filter again later. */

import type { Page } from '@playwright/test';
import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

declare const app: typeof clientState;

const BOOK = 'book.csv';
/**
 * The first line names the sheet, so the headings are row 1, Rent is row 3, Fun is row 5 and the
 * sum is row 6.
 */
const ROWS = [
	'# Book',
	'Day,Expense,Euro',
	'1,Food,10',
	'2,Rent,500',
	'3,Food,20',
	'4,Fun,7',
	'All,,=SUM(C2:C5)',
];

/** Milliseconds each way. */
const DELAY = 50;

/**
 * A filtered row has size 0. The names 1 to 7 reach one row beyond the sum, so a filter that took
 * in too much would show up as well.
 */
const hidden = (page: Page) =>
	page.evaluate(() => {
		const rows = app.map._docLayer.sheetGeometry!.getRowsGeometry();
		return [1, 2, 3, 4, 5, 6, 7].filter((row) => !rows.getElementData(row - 1)!.size);
	});

/** The arrow is in the lower right corner. */
const arrowAt = (page: Page, column: number, row: number) =>
	page.evaluate(
		([column, row]) => {
			const cell = app.map._docLayer.sheetGeometry!.getCellSimpleRectangle(column, row - 1);
			const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
			return [left + cell.v1X + cell.pWidth - 9, top + cell.v1Y + cell.pHeight - 9] as const;
		},
		[column, row],
	);

test('two people filter a book, undo it, and have it again after a new start', async ({
	page,
	server,
	browser,
}) => {
	// The route has to be in place before Ada opens the book, as it catches only sockets made
	// afterwards. It belongs to her page, so Ben's line is not slowed; one equal delay keeps her
	// messages in order.
	await page.routeWebSocket(/ws/, (client) => {
		const line = client.connectToServer();
		client.onMessage((message) => void setTimeout(() => line.send(message), DELAY));
		line.onMessage((message) => void setTimeout(() => client.send(message), DELAY));
	});
	await server.write(ROWS.join('\n'), BOOK);
	const ada = new Person(page, server);
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await Promise.all([ada.open(BOOK, 'Ada'), ben.open(BOOK, 'Ben', '&vector=false')]);

	await page.getByRole('tab', { name: 'Data', exact: true }).click();
	const button = page.getByRole('button', { name: 'AutoFilter', exact: true });
	await button.click();
	await expect(button).toHaveAttribute('aria-pressed', 'true');
	await page.mouse.click(...(await arrowAt(page, 1, 1)));
	const popup = page.getByRole('dialog', { name: 'AutoFilter' });
	// Food stands twice in the column but is listed once, which leaves Food, Rent and Fun.
	await expect(popup.getByRole('checkbox')).toHaveCount(3);
	expect(await accessibilityFindings(page)).toEqual([]);
	await popup.getByRole('button', { name: 'None' }).click();
	await expect(popup.getByRole('checkbox', { checked: true })).toHaveCount(0);
	await popup.getByRole('row', { name: 'Food' }).getByRole('checkbox').check();
	await popup.getByRole('button', { name: 'OK' }).click();
	await expect(popup).toHaveCount(0);
	// With only Food ticked, Rent in row 3 and Fun in row 5 go. The sum in row 6 stays.
	for (const person of [ada, ben]) await expect.poll(() => hidden(person.page)).toEqual([3, 5]);

	// Who types on does so in the cell with the arrow.
	await ada.press('ArrowDown', 'ArrowDown');
	await ada.type('Bread');
	await ada.press('Enter');
	await expect.poll(() => server.read(BOOK)).toContain('3,Bread,20');
	// The first undo takes back Bread and the second the filter. One redo then brings back the
	// filter alone.
	await ada.press('Control+z', 'Control+z');
	for (const person of [ada, ben]) await expect.poll(() => hidden(person.page)).toEqual([]);
	await ada.press('Control+y');
	await expect.poll(() => hidden(ben.page)).toEqual([3, 5]);

	await server.stop();
	await server.start();
	for (const person of [ada, ben]) {
		await expect(person.page.getByText('Reconnecting')).toBeHidden();
		await person.settled();
	}
	await expect.poll(() => hidden(ben.page)).toEqual([3, 5]);
	await ben.page.mouse.click(...(await arrowAt(ben.page, 1, 1)));
	const other = ben.page.getByRole('dialog', { name: 'AutoFilter' });
	// The hidden rows alone would not prove that the choice itself was kept, so the tick is looked
	// at too.
	await expect(other.getByRole('row', { name: 'Rent' }).getByRole('checkbox')).not.toBeChecked();
	// A press beside it leaves everything as it is.
	await ben.page.mouse.click(600, 600);
	await expect(other).toHaveCount(0);
	expect(await hidden(ben.page)).toEqual([3, 5]);

	await ben.press('Alt+ArrowDown');
	await expect(other.locator(':focus')).toBeVisible();
	// One step down from the focused entry is Fun. Its tick brings back row 5, and Rent in row 3
	// is the one row still hidden.
	await ben.press('ArrowDown', 'Space');
	await other.getByRole('button', { name: 'OK' }).click();
	for (const person of [ada, ben]) await expect.poll(() => hidden(person.page)).toEqual([3]);
});
