/** Pictures on slides are cropped where they lie. */

import { TestClient } from '../server/TestClient';
import type { AppState } from '../src/core/app';
import { setObjectTransform } from '../src/protocol/objects/changes';
import { setClientPart } from '../src/protocol/parts';
import { expect, Person, test } from './editor';

/**
 * A global of the page. Only the functions given to page.evaluate and page.waitForFunction may use
 * it, as they run in the browser.
 */
declare const app: AppState;

type Place = [x: number, y: number];

/**
 * The id under which Ben moves the picture. It has to be the object that Ada's click selects, or
 * the wait for its new place never ends.
 */
const TURNED = 62;

test('a turned picture is cropped by mouse and by keys, while somebody moves it and the line drops', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	await page.waitForFunction(() => app.definitions.objects);
	await page.evaluate(() => app.map.setPart(3));
	// Throws while no object is selected. Shares become whole percents, and adding 0 turns a
	// rounded -0 into 0, which toEqual tells apart.
	const picture = () =>
		page.evaluate(() => {
			const { cropLeft = 0, cropTop = 0, transform } = app.definitions.objects!.selection.theOneSelected()!;
			const crop = [cropLeft, cropTop].map((share) => Math.round(share * 100) + 0);
			return { crop, transform: transform!.map(Math.round) };
		});
	// The click is repeated until something is selected, since the slide may not be there yet at
	// the first one.
	await expect(async () => {
		await ada.clickPage(11500, 2900);
		await picture();
	}).toPass();
	const before = await picture();

	await page.evaluate(() => app.map.sendVyxCommand('.vyx:Crop'));
	const [corner, middle] = [await ada.handle('crop1'), await ada.handle('cropMove')];
	// Halfway from a corner to the middle is a quarter of each side, so about 25 percent goes at
	// the left and the top. closeTo with -1 digits allows less than 5 either way.
	const halfway: Place = [(corner[0] + middle[0]) / 2, (corner[1] + middle[1]) / 2];
	await ada.dragPage(corner, halfway);
	const cropped = await picture();
	expect(cropped.crop).toEqual([expect.closeTo(25, -1), expect.closeTo(25, -1)]);
	await ada.settled();
	expect(await picture()).toEqual(cropped);

	// Somebody moves it in the middle of a drag, and the line drops: what is cropped is the picture, wherever it is.
	const part = await page.evaluate(() => app.map._docLayer.getSelectedPart());
	const ben = await TestClient.open(server.address, 'samples/shapes.slides?username=Ben');
	const { mouse } = page;
	await mouse.move(...(await ada.placeOnScreen(...(await ada.handle('crop8')))));
	await mouse.down();
	await mouse.move(...(await ada.placeOnScreen(...middle)), { steps: 4 });
	ben.send(setClientPart.write({ part }));
	const [a, b, c, d, x, y] = cropped.transform;
	ben.send(setObjectTransform.write({ to: [{ id: TURNED, transform: [a, b, c, d, x - 600, y + 900] }] }));
	// Ada's page must have the move before the line is closed, or the drag would end without
	// having met it.
	await expect.poll(async () => (await picture()).transform[4]).toBe(x - 600);
	ben.leave();
	await page.evaluate(() => app.socket._connection?.close(4001));
	await mouse.up();
	await ada.settled();
	const moved = await picture();
	// This drag takes from the other side: the left and top shares stay, the place is the one Ben
	// gave, and only the width factor shrinks.
	expect(moved.crop).toEqual(cropped.crop);
	expect(moved.transform.slice(4)).toEqual([x - 600, y + 900]);
	expect(moved.transform[0]).toBeLessThan(a);

	// Over the graphic, by the handle in the middle; 0 shows all of it again.
	await ada.press('F8', 'Shift+Tab', 'Shift+Tab', 'ArrowLeft', 'Escape');
	expect((await picture()).crop[0]).toBeLessThan(cropped.crop[0]);
	await ada.press('0');
	expect(await picture()).toMatchObject({ crop: [0, 0] });
	// It may have to be sized next.
	await ada.press('Escape');
	await ada.handle('8.0.0');
	// One undo for each crop: two drags, ArrowLeft and 0. Only the crop is compared, as Ben has
	// moved the picture meanwhile.
	for (let step = 0; step < 4; step++) await ada.press('Control+z');
	await expect.poll(async () => (await picture()).crop).toEqual(before.crop);
});
