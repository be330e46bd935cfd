/** People fold the groups of a sheet. */

import type { app } from '../src/core/app';
import { expect, Person, test } from './editor';

const SHEET = 'groups.csv';

test('groups of rows are folded by mouse, by keyboard and by another person', async ({
	page,
	server,
	browser,
}) => {
	const rows = Array.from({ length: 20 }, (_, row) => `Row ${row + 1}`);
	await server.write(['# One', ...rows].join('\n'), SHEET);
	const ada = new Person(page, server);
	await ada.open(SHEET, 'Ada');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(SHEET, 'Ben');
	const run = (action: string) =>
		page.evaluate((name) => (window as unknown as { app: typeof app }).app.dispatcher.dispatch(name), action);
	/** The rows in sight that have no height. */
	const folded = (person: Person) =>
		person.page.evaluate(() => {
			const rows = (
				window as unknown as { app: typeof app }
			).app.map._docLayer.sheetGeometry!.getRowsGeometry();
			return Array.from({ length: 20 }, (_, row) => row + 1).filter(
				(row) => !rows.getElementData(row - 1)!.size,
			);
		});

	// One step down and four with Shift select rows 2 to 6. They are settled first, since the
	// command groups whatever is selected.
	await ada.press('ArrowDown', 'Shift+ArrowDown', 'Shift+ArrowDown', 'Shift+ArrowDown', 'Shift+ArrowDown');
	await ada.settled();
	await run('.vyx:Group');
	// The plain arrow drops the selection and goes on from row 2, so rows 3 and 4 become a group
	// within the first.
	await ada.press('ArrowDown', 'Shift+ArrowDown');
	await ada.settled();
	await run('.vyx:Group');
	const levels = () =>
		page.evaluate(() => {
			const { sheetGeometry } = (window as unknown as { app: typeof app }).app.map._docLayer;
			return sheetGeometry!.getRowsGeometry().getGroupLevels();
		});
	await expect.poll(levels).toBe(2);
	// The cursor is in both groups, and the inner one is folded.
	await run('foldgroup');
	await expect.poll(() => folded(ben)).toEqual([3, 4]);
	await ada.press('Control+z');
	await expect.poll(() => folded(ben)).toEqual([]);

	// The number of the outer level, beside the corner of the headers.
	const { x, y } = (await ben.canvas.boundingBox())!;
	await ben.page.mouse.click(x + 7, y + 9);
	// Ben folds the whole outer group, and Ada's page has to follow.
	await expect.poll(() => folded(ada)).toEqual([2, 3, 4, 5, 6]);
	await run('opengroup');
	// Opening the outer group leaves the inner one folded, so rows 3 and 4 remain out of sight.
	await expect.poll(() => folded(ben)).toEqual([3, 4]);
});
