/** People work in a spreadsheet. */

import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

/**
 * Both kinds of reading below, `readCells` and `read`, ask the server for this file, so what they
 * find has already left the browser.
 */
const CARGO = 'cargo.csv';
/** The room that they take beside and above the cells. */
const HEADERS = [49, 20];
/**
 * One entry for each line of the file, since the tests cut it by index: 4 and 5 are empty rows of
 * two columns, and the second sheet starts at 6.
 */
const SHEETS = ['# Cargo', 'Goods,Barrels', 'Tar,10', 'Tea,20', ',', ',', '# Ships', 'Name', 'Aurora'];

test('cells are written, selected and filled, and a drop leads back to the same one', async ({
	page,
	server,
}) => {
	const cells = () => server.readCells(CARGO);
	await server.write(SHEETS.join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const canvas = (await ada.canvas.boundingBox())!;
	// Mouse positions count from the window's corner, so the cells start at the canvas plus its
	// headers.
	const [left, top] = [canvas.x + HEADERS[0], canvas.y + HEADERS[1]];
	/** The middle of a cell, while the sheet is not scrolled and its columns have their usual width. */
	const cell = (column: number, row: number) => [left + 85 * column + 40, top + 17 * row + 8] as const;

	// Columns and rows count from zero: this is A4, the first empty row, at 40 to the right and 17
	// × 3 + 8 = 59 down.
	await page.mouse.click(...cell(0, 3));
	await ada.type('Coal');
	await ada.press('Tab');
	await ada.type('lost');
	// Tab has led to B4, where Escape drops "lost". One up and to the start of the row is A3, so
	// "Salt" replaces "Tea" and leaves its 20 alone.
	await ada.press('Escape', 'ArrowUp', 'Home');
	await ada.type('Salt');
	await ada.press('Enter');
	await expect
		.poll(cells)
		.toEqual(['# Cargo', 'Goods,Barrels', 'Tar,10', 'Salt,20', 'Coal,', ...SHEETS.slice(5)]);

	// The handle of two selected numbers goes on with them.
	await page.mouse.click(...cell(1, 1));
	await ada.press('Shift+ArrowDown');
	await ada.settled();
	// The lower right corner of B2:B3, where the second column ends (170) and the third row ends
	// (51). The selection has to be settled first, or there is no handle to grab.
	await page.mouse.move(left + 85 * 2, top + 17 * 3);
	await page.mouse.down();
	await page.mouse.move(...cell(1, 4), { steps: 4 });
	await page.mouse.up();
	// Dragging down to the fifth row adds two cells. 10 and 20 go on as 30, beside Coal, and 40,
	// in a row that has nothing else.
	const filled = ['Tar,10', 'Salt,20', 'Coal,30', ',40'];
	await expect.poll(async () => (await cells()).slice(2, 6)).toEqual(filled);

	await page.getByRole('tab', { name: 'Ships' }).click();
	// A3 of the second sheet, the first free cell below Aurora. It is chosen before the server
	// stops and not touched again.
	await page.mouse.click(...cell(0, 2));
	await ada.settled();
	await server.stop();
	await expect(page.getByText('The server has been disconnected. Reconnecting...')).toBeVisible();
	await server.start();
	await expect(page.getByText('The server has been disconnected. Reconnecting...')).toBeHidden();
	// There is no click after the reconnection: the word can land below Aurora only if both the
	// sheet and the selected cell are still the same.
	await ada.type('Kittiwake');
	await ada.press('Enter');
	await expect.poll(cells).toEqual(['# Cargo', 'Goods,Barrels', ...filled, ...SHEETS.slice(6), 'Kittiwake']);
});

test('a function is found by its first letters and put into a cell, with the keyboard alone', async ({
	page,
	server,
}) => {
	await server.write(SHEETS.join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	await page.getByRole('tab', { name: 'Formulas' }).click();
	await page.getByRole('button', { name: 'Math & Trig' }).waitFor();
	// From A1 to B4, in the first row below the table.
	await ada.press('ArrowRight', 'ArrowDown', 'ArrowDown', 'ArrowDown');
	await ada.settled();
	// Only given the focus and not clicked, so that the list is opened by the key.
	await page.getByRole('button', { name: 'Math & Trig' }).focus();
	await ada.press('Enter');
	await expect(page.getByRole('option', { name: 'ABS', exact: true })).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.type('sum');
	// Without `exact`, this would match any option whose name contains these letters.
	await expect(page.getByRole('option', { name: 'SUM', exact: true })).toBeFocused();
	await ada.press('Enter');
	// The cell is open for writing with the function already in it, so only the range is typed.
	// Enter adds the closing bracket, as the saved formula shows.
	await expect(page.locator('.tarnel-cursor')).toBeVisible();
	await ada.type('B2:B3');
	await ada.press('Enter');
	await expect.poll(() => server.read(CARGO)).toContain('Tea,20\n,=SUM(B2:B3)\n');
});

test('cells get borders by mouse and by keyboard, and others see them come and go', async ({
	page,
	server,
	browser,
}) => {
	await server.write(SHEETS.join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(CARGO, 'Ben');
	await ben.press('Control+End');
	// Counted after Ben's last key press, so his own cell cursor adds the same to this count and
	// to the later ones.
	const plain = await ben.ink(0, 100);
	// The lines within the cells: around them lies the frame of what Ada has selected.
	const hasLines = async () => (await ben.ink(0, 100)) > plain + 50;
	const button = page.locator('#home-borders button');
	const focused = page.locator(':focus');

	// Selects A2:B3, so there are inner lines as well as outer ones.
	await ada.press('ArrowDown', 'Shift+ArrowRight', 'Shift+ArrowDown');
	await button.click();
	// There is no line to colour yet. Once the cells have borders, the same option can take the
	// focus, as the keyboard part below needs.
	await expect(page.getByRole('option', { name: 'Line color' })).toBeDisabled();
	await page.getByRole('option', { name: 'Outer Borders And All Inner lines' }).click();
	await expect.poll(hasLines).toBe(true);

	await ada.settled();
	await button.focus();
	await ada.press('Enter');
	await expect(focused).toHaveText('No Borders');
	// The option is reached from the end of the list, two places above the last one.
	await ada.press('End', 'ArrowUp', 'ArrowUp');
	await expect(focused).toHaveText('Line color');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('ArrowRight');
	await expect(focused).toHaveText('No fill');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Tab', 'Tab');
	await expect(focused).toHaveAccessibleName('Darkest Grey');
	// Four shades up from the darkest grey is the lightest one, and one to the right is the red
	// beside it.
	await ada.press('ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowRight');
	await expect(focused).toHaveAccessibleName('Lightest Red');
	await ada.press('Enter');
	// Light lines are no ink.
	await expect.poll(hasLines).toBe(false);
	await ada.press('Escape', 'Control+z');
	// The first undo takes back only the colour, so the dark lines return; the second takes back
	// the borders themselves.
	await expect.poll(hasLines).toBe(true);
	await ada.press('Control+z');
	await expect.poll(hasLines).toBe(false);
});

test('a table takes its style from a picture, and loses its stripes, for everybody', async ({
	page,
	server,
	browser,
}) => {
	await server.write(SHEETS.join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const ben = new Person(await browser.newPage(), server);
	await ben.open(CARGO, 'Ben');
	/** The colours of the header and of the first two rows, as Ben sees them behind their texts. */
	const fills = async () => {
		// The middles of the first three rows, 17 apart, below the headers.
		const rows = await Promise.all([8, 25, 42].map((y) => ben.pixelRow(y + HEADERS[1])));
		// 80 is close to the right edge of the first column (85), past its short texts, so the
		// fill is measured and not a letter.
		return rows.map((row) => row[80 + HEADERS[0]]);
	};
	const style = (name: string) => page.getByRole('radio', { name, exact: true });
	// One number for each pixel is enough, as these four differ. Blue (101) and orange (108) are
	// close, so the comparison has to be exact.
	const [WHITE, BLUE, PALE_BLUE, ORANGE] = [255, 0x65, 0xde, 0x6c];

	await page.getByRole('tab', { name: 'Insert', exact: true }).click();
	// Nothing has been selected by hand: from the cell at which the sheet opens, the style spreads
	// over the table around it.
	await style('Medium 2').click();
	await expect.poll(fills).toEqual([BLUE, PALE_BLUE, WHITE]);
	await expect(style('Medium 2')).toBeChecked();
	await page.getByRole('button', { name: 'Banded Rows' }).click();
	await expect.poll(fills).toEqual([BLUE, WHITE, WHITE]);
	expect(await accessibilityFindings(page)).toEqual([]);

	// In a narrow window, with the keyboard alone
	await page.setViewportSize({ width: 500, height: 600 });
	await page.getByRole('button', { name: 'More Options' }).focus();
	await ada.press('Enter');
	// The same style can now be on the page twice, in the ribbon and in what the button has
	// opened; the later one is meant.
	await expect(style('Medium 2').last()).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('ArrowRight', 'Enter');
	// The heading changes its colour and the rows stay white, so the new style keeps the choice to
	// have no stripes.
	await expect.poll(fills).toEqual([ORANGE, WHITE, WHITE]);
	// Three steps back, for the second style, the stripes and the first style.
	await ada.press('Control+z', 'Control+z', 'Control+z');
	await expect.poll(fills).toEqual([WHITE, WHITE, WHITE]);
});
