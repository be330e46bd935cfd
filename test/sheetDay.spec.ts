/** A working day of two people in a spreadsheet of 100,000 rows: what it has stays together from one step to the next. */

import type { Page } from '@playwright/test';
import { writeLongSheet } from '../server/sheet/files/longSheet';
import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

/**
 * This only gives the type: the functions passed to page.evaluate run in the browser, where app is
 * a global of the page. They can't reach variables of the test, so whatever they need goes in as
 * an argument.
 */
declare const app: typeof clientState;

const CARGO = 'cargo.csv';

const rowsOf = (page: Page) =>
	page.evaluate(() => app.map._docLayer.sheetGeometry!.getRowsGeometry().getViewElementRange());
/** Whether people see the row, which counts from 1 as its name does. */
const sees = async (page: Page, row: number) => {
	const { start, end } = await rowsOf(page);
	// The range counts rows from 0 and leaves out its end, while row counts from 1. With start
	// 89,980 and end 90,010, the rows named 89,981 to 90,010 are in sight.
	return start < row && row <= end;
};
/** The middle of a cell on the page. */
const middleOf = (page: Page, column: number, row: number) =>
	page.evaluate(
		([column, row]) => {
			// The geometry counts from 0, so the row loses one here; callers already give the
			// column from 0, so H90000 is 7 and 90,000.
			const { v1X, v1Y, pWidth, pHeight } = app.map._docLayer.sheetGeometry!.getCellSimpleRectangle(
				column,
				row - 1,
			);
			const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
			return [left + v1X + pWidth / 2, top + v1Y + pHeight / 2] as const;
		},
		[column, row],
	);

test('two people freeze, write, resize, hide, fold, sum up and rename far down, and go on after a drop', async ({
	page,
	browser,
	server,
}) => {
	test.slow();
	await server.write(writeLongSheet(), CARGO);
	const ada = new Person(page, server);
	const ben = new Person(await browser.newPage(), server);
	await Promise.all([ada.open(CARGO, 'Ada'), ben.open(CARGO, 'Ben')]);
	const address = page.getByLabel('Name Box');
	const content = page.locator('#sc_input_window');
	const tab = (person: Person, name: string) => person.page.getByRole('tab', { name, exact: true });
	// Moves Ada alone. It returns once the box shows the new address and her page has settled, so
	// that the next keys and commands apply to these cells.
	const goTo = async (cells: string) => {
		await address.fill(cells);
		await ada.press('Enter');
		await expect(address).toHaveValue(cells);
		await ada.settled();
	};

	// The freeze command carries no position and goes by the cell cursor, so the step down has to
	// be settled before it.
	await ada.press('ArrowDown');
	await ada.settled();
	await dispatch(page, '.vyx:FreezePanes');
	await goTo('B90000');
	// Two steps in and two out end at the first level. The level is read before each command, as a
	// later reading could already be the new one and the wait for a change would never end.
	for (const zoom of ['zoomin', 'zoomin', 'zoomout', 'zoomout']) {
		const level = await page.evaluate(() => app.map.getZoom());
		await dispatch(page, zoom);
		await expect.poll(() => page.evaluate(() => app.map.getZoom())).not.toBe(level);
		await expect.poll(() => sees(page, 90_000)).toBe(true);
	}
	// Ben takes most of what lies above out of sight, and brings it back.
	const place = ben.page.getByLabel('Name Box');
	// Rows 9 to 60,000 all lie above row 90,000, and row 100, whose height is measured below, is
	// among them.
	await place.fill('A9:A60000');
	await ben.press('Enter');
	await expect(place).toHaveValue('A9:A60000');
	// Index 99 is row 100, which has size 0 while it is hidden. It is read in Ada's page, so the
	// poll also waits for Ben's command to reach her.
	const heightAbove = () =>
		page.evaluate(() => app.map._docLayer.sheetGeometry!.getRowsGeometry().getElementData(99)!.size);
	for (const [command, isHidden] of [
		['.vyx:HideRow', true],
		['.vyx:Undo', false],
	] as const) {
		await dispatch(ben.page, command);
		await expect.poll(async () => (await heightAbove()) === 0).toBe(isHidden);
		// Checked at once and not polled: when the heights above change, her view has to keep its
		// row, and a poll would forgive a view that finds its way back later.
		expect(await sees(page, 90_000)).toBe(true);
	}
	await ada.type('Mermaid');
	// Enter leaves for B90001, so the arrow goes back to the written cell, which is then copied
	// one row down.
	await ada.press('Enter');
	await ada.press('ArrowUp');
	await expect(content).toContainText('Mermaid');
	await ada.press('Control+c', 'ArrowDown', 'Control+v');
	await expect(address).toHaveValue('B90001');
	await expect(content).toContainText('Mermaid');

	// The width has a dialog, where typing takes the place of the old one.
	await ada.press('Control+Space');
	await expect(address).toHaveValue('B1:B1048576');
	await ada.press('Shift+F10');
	await page.getByRole('option', { name: 'Column Width...', exact: true }).click();
	await expect(page.getByRole('spinbutton', { name: 'Width' })).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.type('1.5');
	await ada.press('Enter');
	// Index 1 is column B, seen from Ben's page, so the new width has to travel from Ada to him.
	const width = () =>
		ben.page.evaluate(() => app.map._docLayer.sheetGeometry!.getColumnsGeometry().getElementData(1)!.size);
	// 1.5 inches at 96 pixels each make 144.
	await expect.poll(width).toBe(144);

	await goTo('B89990:B89993');
	await ada.press('Control+9');
	await goTo('B89996:B89998');
	await dispatch(page, '.vyx:Group');
	const levels = () =>
		page.evaluate(() => app.map._docLayer.sheetGeometry!.getRowsGeometry().getGroupLevels());
	// The fold acts on a group, so the group has to be there first.
	await expect.poll(levels).toBe(1);
	await dispatch(page, 'foldgroup');
	const hidden = () =>
		ben.page.evaluate(() => {
			const rows = app.map._docLayer.sheetGeometry!.getRowsGeometry();
			return Array.from({ length: 12 }, (_, i) => 89_988 + i).filter(
				(row) => !rows.getElementData(row - 1)!.size,
			);
		});
	// Two causes add up: rows 89,990 to 89,993 were hidden by the key, and 89,996 to 89,998 by the
	// fold. The two rows between them keep their height.
	await expect.poll(hidden).toEqual([89_990, 89_991, 89_992, 89_993, 89_996, 89_997, 89_998]);

	// 54 barrels, and a ship that counts for nothing
	await page.mouse.click(...(await middleOf(page, 7, 90_000)));
	// While the formula is open, a press on a cell puts in its reference instead of leaving the
	// cell. Here that gives D90000, and A3 of the other sheet.
	await ada.type('=SUM(');
	await page.mouse.click(...(await middleOf(page, 3, 90_000)));
	await ada.type(',');
	await tab(ada, 'Ships').click();
	await page.mouse.click(...(await middleOf(page, 0, 3)));
	await ada.press('Enter');
	// Enter ends the formula where it began, on Cargo, and not on the sheet that supplied the last
	// reference.
	await expect(tab(ada, 'Cargo')).toHaveAttribute('aria-selected', 'true');
	await expect(address).toHaveValue('H90001');

	// The new name is still being typed when Ben puts a sheet in front, which shifts the place of
	// this tab. Ada sees Sheet1 before she presses Enter, so the name has to follow the sheet and
	// not its old position.
	await tab(ada, 'Ships').dblclick();
	await ada.type('Fleet');
	await tab(ben, 'Cargo').click({ button: 'right' });
	await ben.page.getByRole('option', { name: 'Insert Sheet Before' }).click();
	await expect(tab(ada, 'Sheet1')).toBeVisible();
	await ada.press('Enter');
	await expect(tab(ben, 'Fleet')).toBeVisible();
	// Ada is on Fleet here. The zoom changes while Cargo is out of sight, and row 90,000 has to be
	// in view when she returns.
	await dispatch(page, 'zoomin');
	await tab(ada, 'Cargo').click();
	await expect.poll(() => sees(page, 90_000)).toBe(true);

	// The server opens the document anew, with the sheets in their new order.
	await tab(ada, 'Fleet').click();
	// This is B4, beside Good Intent. It is settled before the server stops, and the words typed
	// after the reconnection have to land there.
	await page.mouse.click(...(await middleOf(page, 1, 4)));
	await ada.settled();
	await server.stop();
	await expect(page.getByText('The server has been disconnected. Reconnecting...')).toBeVisible();
	await server.start();
	await expect(page.getByText('The server has been disconnected. Reconnecting...')).toBeHidden();
	await ada.type('At sea');
	await ada.press('Enter');
	await ada.settled();
	const lines = await server.readCells(CARGO);
	// Two lines come before the first row of Cargo, one of Sheet1 and the heading of Cargo, so row
	// 90,000 is at index 90,001. Its formula names Fleet, although it was written when the sheet
	// was called Ships.
	expect(lines.slice(90_001, 90_003)).toEqual([
		'89999,Mermaid,Nails,54,12,648,,"=SUM(D90000,Fleet.A3)"',
		'90000,Mermaid,Rope,1,25,25',
	]);
	expect(lines.slice(-9, -3)).toEqual([
		'# Fleet',
		'Ship',
		'Aurora',
		'Kittiwake',
		'Good Intent,At sea',
		'Marigold',
	]);
	expect(await accessibilityFindings(page)).toEqual([]);
});
