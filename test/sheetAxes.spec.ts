/** People put columns and rows in and take them out, while others write. */

import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

/**
 * Ada changes rows and columns of a sheet while Ben writes in it, each in a browser session of
 * their own. The stored cells tell whether the content is right, and Ben's page tells which rows
 * are hidden and how wide a column is. Each part begins with the sheet as the one before left it,
 * mostly after an undo.
 */
declare const app: typeof clientState;

const CARGO = 'cargo.csv';
const ROWS = [
	'# Cargo',
	'Goods,Barrels,Price,Ship',
	'Tar,10,5,Aurora',
	'Tea,20,7,Petrel',
	'Coal,30,2,Hesper',
];
/** Where the names of columns and rows are, in the canvas. */
const columnAt = (index: number) => ({ x: 48 + 85 * index + 30, y: 10 });
/**
 * Counted from 0 in the sheet, where the line "# Cargo" takes no row. So `rowAt(1)` is y = 20 + 17
 * + 8 = 45, in the row of "Tar".
 */
const rowAt = (index: number) => ({ x: 20, y: 20 + 17 * index + 8 });

test('columns and rows come and go by mouse and by keyboard, and what others write stays in its cell', async ({
	page,
	server,
	browser,
}) => {
	await server.write(ROWS.join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(CARGO, 'Ben');
	const stored = () => server.readCells(CARGO);
	const menu = page.getByRole('listbox');
	const choose = async (name: string) => {
		await menu.getByRole('option', { name }).click();
		// An open menu could catch the next click that is meant for the canvas.
		await expect(menu).toHaveCount(0);
	};

	await ben.press('ArrowDown', 'ArrowDown');
	// Ben is now in the middle of a word in the cell of "Tea", without Enter.
	await ben.type('Oran');
	await ben.settled();
	await ada.canvas.click({ position: rowAt(1) });
	// Two rows are selected, so two empty ones are put in above "Tar".
	await ada.canvas.click({ position: rowAt(2), modifiers: ['Shift'] });
	await ada.canvas.click({ position: rowAt(1), button: 'right' });
	expect(await accessibilityFindings(page)).toEqual([]);
	await choose('Insert Rows Above');
	await expect.poll(stored).toEqual([...ROWS.slice(0, 2), '', '', ROWS[2], 'Oran,20,7,Petrel', ROWS[4]]);
	// Ben's cell has moved down two rows under his caret, and the rest of the word must still join
	// "Oran". Ada's undo then removes her rows only.
	await ben.type('ges');
	await ben.press('Enter');
	await ben.settled();
	await ada.press('Control+z');
	const written = [...ROWS.slice(0, 3), 'Oranges,20,7,Petrel', ROWS[4]];
	await expect.poll(stored).toEqual(written);

	// The row that is selected has cells in the column too.
	await ada.canvas.click({ position: rowAt(4) });
	// The click on another heading has to replace the row selection by the column, or the wrong
	// cells would be deleted.
	await ada.canvas.click({ position: columnAt(1), button: 'right' });
	await choose('Delete Selected Columns');
	// Drops the second field: "Tar,10,5,Aurora" becomes "Tar,5,Aurora". The line "# Cargo" has no
	// comma and stays whole.
	const withoutBarrels = written.map((row) => row.replace(/^([^,]*),[^,]*/, '$1'));
	await expect.poll(stored).toEqual(withoutBarrels);
	await ada.press('Control+z');
	await expect.poll(stored).toEqual(written);

	// Read on Ben's page, so that it shows what has reached him. Row numbers start at 1, the
	// geometry at 0, and a hidden row has no size.
	const hidden = () =>
		ben.page.evaluate(() => {
			const rows = app.map._docLayer.sheetGeometry!.getRowsGeometry();
			return [1, 2, 3, 4, 5].filter((row) => !rows.getElementData(row - 1)!.size);
		});
	const pick = async (name: string) => {
		await ada.settled();
		await ada.press('Shift+F10');
		const entry = menu.getByRole('option', { name, exact: true });
		await expect(menu.getByRole('option').first()).toBeFocused();
		// Walks down the menu until the wanted entry has the focus. The first entry has to have it
		// before, or an early key might be lost.
		while (!(await entry.evaluate((element) => element === document.activeElement)))
			await ada.press('ArrowDown');
		await ada.press('Enter');
	};
	// One down from the first cell is row 2. The whole row is selected and extended by one, which
	// makes rows 2 and 3.
	await ada.press('Control+Home', 'ArrowDown', 'Shift+Space', 'Shift+ArrowDown');
	await pick('Hide Rows');
	await expect.poll(hidden).toEqual([2, 3]);
	// The selection has to reach across the hidden rows for them to be shown again.
	await ada.press('Shift+Space', 'Shift+ArrowUp');
	await pick('Show Rows');
	await expect.poll(hidden).toEqual([]);
	await ada.press('Control+z');
	await expect.poll(hidden).toEqual([2, 3]);

	await ada.press('Control+Home', 'Control+Space');
	await pick('Column Width...');
	const width = page.getByRole('spinbutton', { name: 'Width' });
	await expect(width).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await width.fill('5');
	await ada.press('Enter');
	const widthOfFirst = () =>
		ben.page.evaluate(() => app.map._docLayer.sheetGeometry!.getColumnsGeometry().getElementData(0)!.size);
	// The 5 entered by Ada arrives on Ben's page as a size of 480.
	await expect.poll(widthOfFirst).toBe(480);
});
