/** Where people read from right to left, the first column of a sheet stands at the right. */

import { expect, Person, test } from './editor';

const BOOK = 'book.csv';

test('a sheet is turned for everybody, and people go on in its cells with the mouse and the keys', async ({
	page,
	browser,
	server,
}) => {
	await server.write('# Book\nGoods,Price\nTar,1200', BOOK);
	const ada = new Person(page, server);
	const ben = new Person(await browser.newPage(), server);
	await ada.open(BOOK, 'Ada');
	await ben.open(BOOK, 'Ben', '&vector=false');
	/** Presses a cell by its distance from the right edge of the cells. */
	const press = async ({ canvas, page }: Person, fromRight: number, down: number) => {
		const { x, y, width } = (await canvas.boundingBox())!;
		// The 49 and 20 pixels step over the names of rows and columns. With columns 85 wide and
		// rows 17 high, 130 and 25 hit B2, while 40 and 42 hit A3.
		await page.mouse.click(x + width - 49 - fromRight, y + 20 + down);
	};
	const turn = page.getByRole('button', { name: 'Right-to-Left', exact: true });
	await page.getByRole('tab', { name: 'Page Layout', exact: true }).click();
	await turn.click();
	await expect(turn).toHaveAttribute('aria-pressed', 'true');

	for (const person of [ada, ben]) {
		const address = person.page.getByLabel('Name Box');
		// Ben's page learns of the turn later than Ada's, and until then the press hits another
		// cell. So press and check are repeated together, with a short wait inside.
		await expect(async () => {
			await press(person, 130, 25);
			await expect(address).toHaveValue('B2', { timeout: 2000 });
		}).toPass();
		await press(person, 40, 42);
		await expect(address).toHaveValue('A3');
	}
	await ada.type('Tea');
	// B lies to the left of A now, so this key leads from A3 to B3.
	await ada.press('ArrowLeft');
	await ada.type('3');
	await ada.press('Enter');
	// Only the view is turned: the stored cells still begin with column A.
	await expect.poll(() => server.readCells(BOOK)).toEqual(['# Book', 'Goods,Price', 'Tar,1200', 'Tea,3']);

	await turn.click();
	await expect(turn).toHaveAttribute('aria-pressed', 'false');
	// The last turn was back to left-to-right, so its undo turns the sheet again.
	await ada.press('Control+z');
	await expect(turn).toHaveAttribute('aria-pressed', 'true');
});
