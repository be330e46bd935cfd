/** Slides and texts that the page draws from what is on them, beside somebody who has them as tiles. */

import type { RenderManager } from '../src/app/tiles/RenderManager';
import type { AppState } from '../src/core/app';
import { dispatch, expect, lines, Person, test } from './editor';

declare const vexa: { RenderManager: typeof RenderManager };

const FROM_TILES = '&vector=false';

// Between its margins the page is half a pixel off then, and moves as soon as one comes or goes beside it.
test.use({ viewport: { width: 1281, height: 720 } });

/** One person writes in its own text, and another one in the shape. */
const SLIDE = `# The lighthouse project
--- objects
{"id":2,"kind":"text"}
{"id":3,"kind":"shape","transform":[6000,0,0,2000,3000,4000],"fill":{"color":"#DDE8CB"},"text":{"paragraphs":["What we want"]}}`;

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
	await server.write(SLIDE, 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	const ben = await join('Ben', FROM_TILES);
	const drawnFrom = ({ page }: Person) => page.evaluate(() => vexa.RenderManager.kind());
	expect([await drawnFrom(ada), await drawnFrom(ben)]).toEqual(['slides', 'tiles']);

	const openShape = () => ben.clickPage(4000, 5000, { clickCount: 2 });
	await Promise.all([ada.clickPage(1500, 1400), openShape()]);
	await ada.press('Control+Home');
	await ben.press('Control+End');
	await Promise.all([ada.type('Before. '), ben.type(' Behind.')]);
	const drop = () =>
		page.evaluate(() => (window as unknown as { app: AppState }).app.socket._connection?.close(4001));
	await Promise.all([drop(), ada.type('Meanwhile. '), ben.type(' Below.')]);
	const slide = () => server.read('deck.slides');
	await expect.poll(slide).toMatch(/Before\. Meanwhile\. .* Behind\. Below\./s);
	await expectSameSlide();

	// A server that has begun anew counts its changes anew, too.
	await server.stop();
	await expect(page.getByText('Reconnecting')).toBeVisible();
	await server.start();
	// Until then nobody can write.
	for (const person of [ada, ben]) await expect(person.page.getByText('Reconnecting')).toBeHidden();
	await openShape();
	await ben.type(' Afterwards.');
	await expect.poll(slide).toContain('Afterwards.');
	await expectSameSlide();

	/** As somebody sees it who comes now. */
	async function expectSameSlide(): Promise<void> {
		// Carets stand on the slides of the others, and frames around what is selected.
		await Promise.all([ada, ben].map((person) => person.press('Escape', 'Escape')));
		// What lies under the pointer is outlined.
		await page.mouse.move(0, 0);
		const eve = await join('Eve');
		await Promise.all([ada.settled(), eve.settled()]);
		await expect.poll(async () => (await ada.picture(0, 700)) === (await eve.picture(0, 700))).toBe(true);
		const [drawn, tiles] = [await ada.ink(0, 700), await ben.ink(0, 700)];
		expect(Math.abs(drawn / tiles - 1)).toBeLessThan(0.05);
		await eve.leave();
	}
});

test('two people write in a text, one of them draws it from its paragraphs', async ({
	page,
	browser,
	server,
}) => {
	await server.write(`# Two writers\n${lines(60)}`);
	const join = async (user: string, parameters?: string) => {
		const person = new Person(await (await browser.newContext()).newPage(), server);
		await person.open(undefined, user, parameters);
		return person;
	};
	const ada = new Person(page, server);
	await ada.open(undefined, 'Ada');
	const ben = await join('Ben', FROM_TILES);
	await ada.press('Control+Home', 'End');
	await ben.press('Control+Home', 'ArrowDown', 'ArrowDown', 'ArrowDown');
	await Promise.all([ada.type(' wrote this'), ben.type('Ben began here. ')]);
	await ada.press('Enter', 'Control+b');
	const drop = () =>
		page.evaluate(() => (window as unknown as { app: AppState }).app.socket._connection?.close(4001));
	await Promise.all([drop(), ada.type('A bold line'), ben.type('And went on. ')]);
	await expect.poll(server.text).toMatch(/wrote this\n.*A bold line.*Ben began here\. And went on\. /s);

	// The two sides of a comparison are tiles. What was written meanwhile shows afterwards.
	await dispatch(page, 'comparechanges');
	await ben.press('Enter');
	await ben.type('While Ada compared. ');
	await dispatch(page, 'comparechanges');
	await ada.press('Control+Home');
	await ada.type('So ');
	await ben.press('Control+Home');
	await expect.poll(server.text).toContain('So Two writers');

	await Promise.all([ada.settled(), ben.settled()]);
	await expect
		.poll(async () => Math.abs((await ada.ink(0, 700)) / (await ben.ink(0, 700)) - 1))
		.toBeLessThan(0.1);
	// Without the carets of others, it is the same picture as for somebody who comes now.
	await ben.leave();
	const alone = (person: Person) => expect.poll(() => person.page.evaluate(countViews)).toBe(1);
	await alone(ada);
	await ada.settled();
	const picture = await ada.picture(0, 700);
	await page.goto('about:blank');
	const eve = await join('Eve');
	await alone(eve);
	await expect.poll(() => eve.picture(0, 700)).toBe(picture);
});

const countViews = () => (window as unknown as { app: AppState }).app.map._viewInfo.size;
