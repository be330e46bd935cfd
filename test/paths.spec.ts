/** Lines, shapes and the ways of animations are bent point by point, with the mouse and with the keyboard. */

import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

declare const app: AppState;

type Place = [x: number, y: number];

/** The handles of points and weights: their names, and where they stand, in hundreds of twips. */
const pointsOf = ({ page }: Person) =>
	page.evaluate(() => {
		const { handles = [] } = app.definitions.objects!.selection.selectionSection ?? {};
		return handles
			.filter(({ name }) => /^(motion \d )?(9|10)\./.test(name))
			.map(({ name, point }) => `${name} ${Math.round(point.x / 100)},${Math.round(point.y / 100)}`);
	});

async function open(person: Person, user: string): Promise<void> {
	await person.open('deck.slides', user);
	await person.page.waitForFunction(() => app.definitions.objects);
}

test('the points of a line are moved, bent, added and deleted, and two people do so at a time', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Person(page, server);
	await open(ada, 'Ada');
	await page.getByRole('tab', { name: 'Insert' }).click();
	await page.locator('#insert-curves').click();
	await page.getByLabel('Polygon', { exact: true }).click();
	const corners: Place[] = [
		[2000, 7000],
		[5000, 5000],
		[8000, 7000],
		[11000, 5000],
	];
	for (const corner of corners) await ada.clickPage(...corner);
	await ada.press('Enter');
	await page.locator('#shape-edit-points button').click();
	const drawn = ['9.0.0 20,70', '9.0.1 50,50', '9.0.2 80,70', '9.0.3 110,50'];
	await expect.poll(() => pointsOf(ada)).toEqual(drawn);

	// A corner goes elsewhere, and the edge behind it becomes a curve.
	await ada.dragPage([5000, 5000], [5000, 4000]);
	await ada.clickPage(5000, 4000);
	const menu = page.locator('#path-point-menu-dropdown');
	await expect(menu.getByText('Corner Point')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	await menu.getByText('To Curve').click();
	const weight = await ada.handle('10.0.1.ahead');
	await ada.dragPage(weight, [7000, 3000]);
	await expect.poll(() => pointsOf(ada)).toContain('10.0.1.ahead 70,30');

	// Somebody else takes the first point away while Ada puts one in.
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await open(ben, 'Ben');
	await ben.clickPage(9500, 6000);
	await dispatch(ben.page, 'showpathpoints');
	await dispatch(page, 'insertpathpoint');
	const [from, to] = [await ada.placeOnScreen(9500, 6000), await ada.placeOnScreen(10000, 7000)];
	await page.mouse.move(...from);
	await page.mouse.down();
	await page.mouse.move(...to, { steps: 3 });
	await ben.press('F8', 'Delete');
	await expect.poll(() => pointsOf(ada)).not.toContain('9.0.0 20,70');
	await page.mouse.up();
	const changed = ['9.0.0 50,40', '10.0.0.ahead 70,30', '9.0.1 80,70', '10.0.1.behind 70,60'];
	const both = [...changed, '9.0.2 100,70', '9.0.3 110,50'];
	for (const person of [ada, ben]) await expect.poll(() => pointsOf(person)).toEqual(both);

	// The keyboard is on the new point. It deletes that, and not the line.
	await ada.press('Escape', 'ArrowLeft', 'Shift+ArrowUp', 'Delete');
	await expect.poll(() => pointsOf(ben)).toEqual([...changed, '9.0.2 110,50']);
	await dispatch(page, 'closepath');
	await expect.poll(() => server.read('deck.slides')).toContain('"closed":true');
	// She takes back all that she has done since the line was drawn. What Ben did stays.
	for (let step = 0; step < 8; step++) await ada.press('Control+z');
	await expect.poll(() => pointsOf(ben)).toEqual(['9.0.0 50,50', '9.0.1 80,70', '9.0.2 110,50']);

	// What she has pressed stays the same point, whatever Ben takes away before she moves it.
	await page.mouse.move(...(await ada.placeOnScreen(8000, 7000)));
	await page.mouse.down();
	await ben.press('Escape', 'F8', 'Delete');
	await expect.poll(() => pointsOf(ada)).toEqual(['9.0.0 80,70', '9.0.1 110,50']);
	await page.mouse.move(...(await ada.placeOnScreen(8000, 6000)), { steps: 3 });
	await page.mouse.up();
	const moved = ['9.0.0 80,60', '9.0.1 110,50'];
	for (const person of [ada, ben]) await expect.poll(() => pointsOf(person)).toEqual(moved);
});

test('the way of an animation lies on the slide, and is taken hold of there', async ({ page, server }) => {
	const ada = new Person(page, server);
	await open(ada, 'Ada');
	await page.evaluate(() => {
		const place = { X: 1000, Y: 4000, Width: 2000, Height: 1000 };
		const long = ([name, value]: [string, number]) => [name, { type: 'long', value }];
		app.map.sendVyxCommand('.vyx:BasicShapes.rectangle', Object.fromEntries(Object.entries(place).map(long)));
	});
	await expect
		.poll(() => page.evaluate(() => app.definitions.objects!.selection.theOneSelected()?.x))
		.toBeDefined();
	const kind = { Kind: { type: 'string', value: 'polygon' } };
	await page.evaluate((kind) => app.map.sendVyxCommand('.vyx:DrawMotionPath', kind), kind);
	await page.waitForFunction(() => app.definitions.objects!.Interaction.modeOn());
	for (const place of [
		[2000, 4500],
		[6000, 7000],
		[10000, 5000],
	] as Place[])
		await ada.clickPage(...place);
	await ada.press('Enter');
	const drawn = ['motion 0 9.0.0 20,45', 'motion 0 9.0.1 60,70', 'motion 0 9.0.2 100,50'];
	await expect.poll(() => pointsOf(ada)).toEqual(drawn);

	await ada.dragPage([8000, 6000], [8000, 6500]);
	const lower = ['motion 0 9.0.0 20,50', 'motion 0 9.0.1 60,75', 'motion 0 9.0.2 100,55'];
	expect(await pointsOf(ada)).toEqual(lower);
	await ada.press('Control+z');
	await expect.poll(() => pointsOf(ada)).toEqual(drawn);
	// It begins in the middle of the shape, where the mouse still carries that. The keyboard leads to the point.
	await ada.dragPage([2000, 4500], [2500, 5000]);
	const carried = ['motion 0 9.0.0 25,50', 'motion 0 9.0.1 65,74', 'motion 0 9.0.2 105,54'];
	expect(await pointsOf(ada)).toEqual(carried);
	await ada.press('F8', 'Shift+Tab', 'Shift+Tab', 'Shift+Tab');
	await ada.dragPage([2500, 5000], [2500, 4500]);
	expect(await pointsOf(ada)).toEqual(['motion 0 9.0.0 25,45', ...carried.slice(1)]);
	await ada.settled();
	await ada.press('Escape', 'Control+z', 'Control+z');
	await expect.poll(() => pointsOf(ada)).toEqual(drawn);
	await ada.dragPage([8000, 6000], [8000, 6500]);
	expect(await pointsOf(ada)).toEqual(lower);
	await ada.clickPage(8000, 6500);
	await page.locator('#motion-path-menu-dropdown').getByText('Close Path').click();
	// Faster than the answers come.
	await ada.dragPage([6000, 7500], [6000, 7000]);
	await ada.press('ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowUp');
	expect((await pointsOf(ada))[1]).toBe('motion 0 9.0.1 60,68');
	await ada.settled();
	expect((await pointsOf(ada))[1]).toBe('motion 0 9.0.1 60,68');
	await ada.press('Delete', 'Delete');
	await expect.poll(() => pointsOf(ada)).toHaveLength(2);
	for (let step = 0; step < 8; step++) await ada.press('Control+z');
	await expect.poll(() => pointsOf(ada)).toEqual(drawn);
});
