/** Objects on slides are sized and turned by their handles, with the mouse and with the keyboard. */

import type { AppState } from '../src/core/app';
import { expect, Person, test } from './editor';

declare const app: AppState;

const SHAPE = [1900, 2900] as const;

test('a shape is sized and turned by mouse and by keys, and all of it is taken back', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	await page.waitForFunction(() => app.definitions.objects);
	await ada.clickPage(...SHAPE);
	const handle = (name: string) =>
		page.evaluate((name): [x: number, y: number] => {
			const { handles } = app.definitions.objects!.selection.selectionSection!;
			const { point } = handles.find((each) => each.name === name)!;
			return [point.x, point.y];
		}, name);
	const shape = () =>
		page.evaluate(() => app.definitions.objects!.selection.theOneSelected()!.transform!.map(Math.round));
	const before = await shape();

	const [x, y] = await handle('8.0.0');
	await ada.dragPage([x, y], [x + 700, y + 900]);
	const sized = await shape();
	expect(sized[0]).toBeGreaterThan(before[0] + 500);
	expect(sized.slice(4)).toEqual(before.slice(4));

	const [turningX, turningY] = await handle('turning');
	await page.keyboard.down('Shift');
	await ada.dragPage([turningX, turningY], [turningX + 900, turningY + 300]);
	await page.keyboard.up('Shift');
	const degrees = ([a, b]: number[]) => Math.abs(Math.round((Math.atan2(b, a) * 180) / Math.PI));
	expect(degrees(await shape()) % 15).toBe(0);
	expect(degrees(await shape())).toBeGreaterThan(0);

	// Along the handles: the keyboard is on the lower right one, then on the one that turns.
	await ada.press('F8', 'Shift+Tab', 'Digit0');
	expect(degrees(await shape())).toBe(0);
	await ada.press('Shift+Tab', 'Shift+ArrowDown', 'Escape');
	expect((await shape())[3]).toBe(sized[3] + 567);

	for (let step = 0; step < 4; step++) await ada.press('Control+z');
	await expect.poll(shape).toEqual(before);
});
