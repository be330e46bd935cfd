/** People comment on cells, and on spots of a slide. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

const CARGO = 'cargo.csv';
const DECK = 'talk.slides';

test('the comment of a cell shows where the pointer rests, goes with its row, and is there once', async ({
	page,
	browser,
	server,
}) => {
	// “# Cargo” takes up no row of the sheet, so “Goods,Barrels” is row 0 and the 10 of the tar is
	// in column 1, row 1.
	await server.write('# Cargo\nGoods,Barrels\nTar,10\nTea,20', CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const bob = new Person(await browser.newPage(), server);
	await bob.open(CARGO, 'Bob');
	const { x, y } = (await ada.canvas.boundingBox())!;
	/** The middle of a cell. */
	const cell = (column: number, row: number) => [x + 49 + 85 * column + 40, y + 20 + 17 * row + 8] as const;
	const [adasCard, bobsCard] = [ada, bob].map((person) => person.page.getByRole('article'));

	// With column 1 and row 1 the sum is x + 49 + 85 + 40 = x + 174 and y + 20 + 17 + 8 = y + 45.
	await page.mouse.click(...cell(1, 1));
	await ada.settled();
	await ada.press('Control+Alt+c');
	await expect(page.getByRole('textbox', { name: 'Edit comment' })).toBeFocused();
	await ada.type('Really');
	// Others put in a row above, while she writes.
	await dispatch(bob.page, '.vyx:InsertRows');
	// The row has moved from 1 to 2 under the open box. The rest of the words must still join
	// “Really” in the same comment, which is why Bob looks for it in row 2.
	await ada.type(' ten?');
	await ada.press('Control+Enter');
	await expect(adasCard).toBeHidden();

	await expect(async () => {
		// Where the pointer rests already, a comment that has only just come doesn't show.
		await bob.page.mouse.move(...cell(1, 4));
		await bob.page.mouse.move(...cell(1, 2));
		// The short timeout ends a vain try early, so that toPass can move the pointer away and
		// back once more.
		await expect(bobsCard).toContainText('Really ten?', { timeout: 2000 });
	}).toPass();
	expect(await accessibilityFindings(bob.page, '.vexa-annotation')).toEqual([]);
	// It stays for whoever reads it.
	await bobsCard.hover();
	// A double click, as for selecting a word, must not make the card go away.
	await bobsCard.getByText('Really ten?').dblclick();
	await expect(bobsCard).toBeVisible();
	await bob.page.mouse.move(...cell(0, 8));
	await expect(bobsCard).toBeHidden();

	await ada.press('Control+Alt+c');
	// The cell has its comment already, so the same keys open that one and don't begin a second.
	await expect(page.getByRole('textbox', { name: 'Edit comment' })).toHaveText('Really ten?');
	await ada.press('Escape', 'Control+z');
	// The pointer has to rest on the cell again; elsewhere the card would be hidden even if the
	// comment were still there.
	await bob.page.mouse.move(...cell(1, 2));
	await ada.settled();
	await expect(bobsCard).toBeHidden();
});

test('a marker stands for a comment on a slide, and takes it to another place', async ({
	page,
	browser,
	server,
}) => {
	await server.write('# One\nWords\n---\n# Two', DECK);
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	const bob = new Person(await browser.newPage(), server);
	await bob.open(DECK, 'Bob');
	const markerOf = ({ page }: Person) => page.locator('.annotation-marker');

	await ada.press('Control+Alt+c');
	await ada.type('Which words?');
	await ada.press('Control+Enter');
	// Taken before the drag, as the origin for every later measurement in Bob's window.
	const before = (await markerOf(bob).boundingBox())!;
	await page.mouse.move(before.x + 10, before.y + 10);
	await page.mouse.down();
	// The marker is held 10 pixels inside its corner, so going to +210 and +110 moves it by 200
	// and 100. The steps send moves in between, as a hand would.
	await page.mouse.move(before.x + 210, before.y + 110, { steps: 4 });
	await page.mouse.up();
	// Measured at Bob's, so a move counts only once it has reached others. Rounding evens out
	// fractions of a pixel.
	const place = async () => {
		const { x, y } = (await markerOf(bob).boundingBox())!;
		return [Math.round(x - before.x), Math.round(y - before.y)];
	};
	await expect.poll(place).toEqual([200, 100]);
	await ada.press('Control+z');
	// Undo takes back the move alone: the marker is still there, at its first place.
	await expect.poll(place).toEqual([0, 0]);

	await ada.press('PageDown');
	await expect(markerOf(ada)).toBeHidden();
	await expect(page.getByRole('article')).toBeHidden();
	// Ada has turned to the second slide, but Bob's view stays on the first.
	await expect(markerOf(bob)).toBeVisible();
});
