/** Rows and columns of a long sheet stay in place while people work far below. */

import { writeLongSheet } from '../server/sheet/files/longSheet';
import type { app as clientState } from '../src/core/app';
import { dispatch, expect, Person, test } from './editor';

/**
 * A global of the browser page: the name has a type here but no value in the test's own process,
 * so it may be used only inside functions handed to `page.evaluate`.
 */
declare const app: typeof clientState;

const CARGO = 'cargo.csv';

test('the first row stays in place at row 90,000, for everybody, and shows at once what is written there', async ({
	page,
	browser,
	server,
}) => {
	await server.write(writeLongSheet(), CARGO);
	const ada = new Person(page, server);
	const ben = new Person(await browser.newPage({ viewport: { width: 500, height: 500 } }), server);
	await ada.open(CARGO, 'Ada');
	await ben.open(CARGO, 'Ben');
	const { x, y } = (await ada.canvas.boundingBox())!;
	/** Past the headers, to a place in the cells. */
	const at = (right: number, down: number) => [x + 49 + right, y + 20 + down] as const;
	const address = page.getByLabel('Name Box');
	const split = ({ page }: Person) =>
		page.evaluate(() => {
			// The two numbers leave the page as a plain array, which `toEqual` can compare with a
			// literal.
			const { x, y } = app.map.getSplitPanesContext()!.getSplitPos();
			return [x, y];
		});
	const firstRow = () => page.evaluate(() => app.map._docLayer.sheetGeometry!.getViewRowRange().start);

	// From A1 this leads to C2. Freezing there holds what lies above and to the left: two columns
	// of 85, which makes 170, and one row of 17.
	await ada.press('ArrowDown', 'ArrowRight', 'ArrowRight');
	await ada.settled();
	await dispatch(page, '.vyx:FreezePanes');
	await expect.poll(() => split(ada)).toEqual([170, 17]);
	await expect.poll(() => split(ben)).toEqual([170, 17]);

	await address.fill('D90000');
	await ada.press('Enter');
	await expect.poll(firstRow).toBeGreaterThan(89_900);
	const before = await firstRow();
	// Two steps in and two out end at the zoom they began with. Each waits for the level to
	// change, so that the next one doesn't compare with a level that is about to go.
	for (const zoom of ['zoomin', 'zoomin', 'zoomout', 'zoomout']) {
		const level = await page.evaluate(() => app.map.getZoom());
		await dispatch(page, zoom);
		await expect.poll(() => page.evaluate(() => app.map.getZoom())).not.toBe(level);
	}
	expect(Math.abs((await firstRow()) - before)).toBeLessThan(2);

	// 200 to the right is past the two frozen columns (170), and 8 down is still within the frozen
	// row (17), hence C1. The rows far below must not scroll for it.
	await page.mouse.click(...at(200, 8));
	await expect(address).toHaveValue('C1');
	expect(Math.abs((await firstRow()) - before)).toBeLessThan(2);
	await page.mouse.move(...at(100, 100));
	await page.mouse.down();
	// From the second column (85 to 170) to the fourth (255 to 340), across the split: B to D,
	// with the five-digit rows of the lower part.
	await page.mouse.move(...at(300, 150), { steps: 5 });
	await page.mouse.up();
	await expect(address).toHaveValue(/^B\d{5}:D\d{5}$/);

	const heading = await ada.picture(20, 37);
	await ben.press('ArrowRight');
	await ben.type('Vessel');
	await expect.poll(() => ada.picture(20, 37)).not.toBe(heading);

	// Ben's window has no room for five columns.
	await page.mouse.move(...at(170, 300));
	await page.mouse.down();
	// 430 is just past the fifth column, and the split snaps to its edge at 5 × 85 = 425.
	await page.mouse.move(...at(430, 300), { steps: 5 });
	await page.mouse.up();
	await expect.poll(() => split(ben)).toEqual([340, 17]);
	await ben.page.setViewportSize({ width: 400, height: 400 });
	// What is shared is the wish for five columns; a narrow window shows fewer for itself. Ben has
	// four at 500 wide, three at 400, and the five again at 1000, while Ada keeps hers throughout.
	await expect.poll(() => split(ben)).toEqual([255, 17]);
	await ben.page.setViewportSize({ width: 1000, height: 400 });
	await expect.poll(() => split(ben)).toEqual([425, 17]);
	expect(await split(ada)).toEqual([425, 17]);
});
