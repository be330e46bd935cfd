/** Slides that the page draws from their objects, where its address asks for that. */

import type { AppState } from '../src/core/app';
import { expect, Person, test } from './editor';

const FROM_OBJECTS = '&vector=true';

test('two people write on a slide, one of them draws it from its objects, and the line drops meanwhile', async ({
	page,
	browser,
	server,
}) => {
	const join = async (user: string, parameters?: string) => {
		const person = new Person(await (await browser.newContext()).newPage(), server);
		await person.open('deck.slides', user, parameters);
		return person;
	};
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada', FROM_OBJECTS);
	const ben = await join('Ben');
	const drawsFromObjects = ({ page }: Person) =>
		page.evaluate(() => 'SlidraVectorManager' in (window as unknown as { vexa: object }).vexa);
	expect([await drawsFromObjects(ada), await drawsFromObjects(ben)]).toEqual([true, false]);

	const clickInText = async ({ page, canvas }: Person) => {
		const { x, y, width, height } = (await canvas.boundingBox())!;
		await page.mouse.click(x + width / 2, y + height / 2);
	};
	await Promise.all([ada, ben].map(clickInText));
	await ada.press('Control+Home');
	await ben.press('Control+End');
	await Promise.all([ada.type('Before. '), ben.type(' Behind.')]);
	const drop = () =>
		page.evaluate(() => (window as unknown as { app: AppState }).app.socket._connection?.close(4001));
	await Promise.all([drop(), ada.type('Meanwhile. '), ben.type(' Below.')]);
	const slide = async () => (await server.read('deck.slides')).split('\n---')[0];
	await expect.poll(slide).toMatch(/Before\. Meanwhile\. .* Behind\. Below\./s);
	await expectSameSlide();

	// A server that has begun anew counts its changes anew, too.
	await server.stop();
	await expect(page.getByText('Reconnecting')).toBeVisible();
	await server.start();
	await expect(page.getByText('Reconnecting')).toBeHidden();
	await clickInText(ben);
	await ben.type(' Afterwards.');
	await expect.poll(slide).toContain('Afterwards.');
	await expectSameSlide();

	/** As somebody sees it who comes now. */
	async function expectSameSlide(): Promise<void> {
		// Carets stand on the slides of the others.
		await Promise.all([ada.press('Escape'), ben.press('Escape')]);
		const eve = await join('Eve', FROM_OBJECTS);
		await Promise.all([ada.settled(), eve.settled()]);
		await expect.poll(async () => (await ada.picture(0, 700)) === (await eve.picture(0, 700))).toBe(true);
		const [drawn, tiles] = [await ada.ink(0, 700), await ben.ink(0, 700)];
		expect(Math.abs(drawn / tiles - 1)).toBeLessThan(0.05);
		await eve.page.context().close();
	}
});
