/** Sheets that the page draws itself from blocks of their cells. */

import type { AppState } from '../src/core/app';
import { dispatch, expect, Person, test } from './editor';

const SHEET = 'numbers.csv';

/** What is below the first rows. */
const cells = ({ page }: Person) => page.screenshot({ clip: { x: 0, y: 220, width: 1200, height: 400 } });

test('two people write in a sheet, one of them draws it from its cells, and the line drops meanwhile', async ({
	page,
	browser,
	server,
}) => {
	const join = async (user: string, parameters?: string) => {
		const person = new Person(await (await browser.newContext()).newPage(), server);
		await person.open(SHEET, user, parameters);
		return person;
	};
	const ada = new Person(page, server);
	await ada.open(SHEET, 'Ada');
	const ben = await join('Ben', '&vector=false');
	const go = async ({ page }: Person, cell: string) => {
		await page.getByLabel('Name Box').fill(cell);
		await page.keyboard.press('Enter');
	};

	await Promise.all([go(ada, 'B17'), go(ben, 'A5')]);
	await Promise.all([ada.type('=SUM(B2:B4)'), dispatch(ben.page, '.vyx:InsertRows')]);
	await ada.press('Enter');
	const drop = () =>
		page.evaluate(() => (window as unknown as { app: AppState }).app.socket._connection?.close(4001));
	await ben.type('Between');
	await Promise.all([drop(), ada.type('Meanwhile, over all that is beside it'), ben.press('Enter')]);
	await ada.press('Enter');
	await dispatch(ben.page, '.vyx:Bold');
	const sheet = () => server.read(SHEET);
	await expect.poll(sheet).toMatch(/\nBetween.*\n,=SUM\(B2:B4\).*\n,"?Meanwhile, over/s);
	await expectSameSheet();

	// A server that has begun anew counts its changes anew, too.
	await server.stop();
	for (const { page } of [ada, ben]) await expect(page.getByText('Reconnecting')).toBeVisible();
	await server.start();
	for (const { page } of [ada, ben]) await expect(page.getByText('Reconnecting')).toBeHidden();
	await go(ben, 'D9');
	await ben.type('Afterwards');
	await ben.press('Enter');
	await expect.poll(sheet).toContain('Afterwards');
	await expectSameSheet();

	/** As somebody sees it who comes now. */
	async function expectSameSheet(): Promise<void> {
		// The cursors of all stand in the first row.
		await Promise.all([go(ada, 'A1'), go(ben, 'A1')]);
		const eve = await join('Eve');
		await Promise.all([ada.settled(), ben.settled(), eve.settled()]);
		await expect.poll(async () => (await cells(ada)).equals(await cells(eve))).toBe(true);
		const [drawn, tiles] = [await ada.ink(60, 400), await ben.ink(60, 400)];
		// Browsers draw small letters darker than the server.
		expect(drawn / tiles).toBeGreaterThan(1);
		expect(drawn / tiles).toBeLessThan(2.2);
		await eve.leave();
	}
});
