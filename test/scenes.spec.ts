/** What lies in a 3D scene is moved, sized and turned in space. */

import type { AppState } from '../src/core/app';
import { expect, Person, test } from './editor';

/**
 * One ball inside a 3D scene goes through moving, sizing and turning, and is then undone back to
 * its first state. The helpers read the selection, the handles and the ball's transform from the
 * client's state in the page, so each gesture is checked by its numbers. Later steps use the
 * points that earlier ones measured, which makes their order matter.
 */
declare const app: AppState;

const SCENE = 180;
const BALL = 182;

test('a ball in a scene is moved, sized and turned by mouse and by keys, also as the line drops', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	await page.waitForFunction(() => app.definitions.objects);
	await page.evaluate(() => app.map.setPart(8));
	const selected = () => page.evaluate(() => app.definitions.objects!.selection.selectedObjectIDs);
	// Gives the named handles as plain pairs of document coordinates, which can leave the page as
	// data. They have to go through `placeOnScreen` before the mouse can use them.
	const handles = () =>
		page.evaluate(() =>
			Object.fromEntries(
				app.definitions
					.objects!.selection.selectionSection!.handles.filter(({ name }) => name)
					.map(({ name, point }) => [name, [point.x, point.y] as [x: number, y: number]]),
			),
		);
	// Hundredths as whole numbers: 1.234 becomes 123, so tiny differences in the calculation don't
	// matter.
	const ball = () =>
		page.evaluate(() =>
			app.definitions
				.objects!.selection.theOneSelected()!
				.transform3D!.map((value) => Math.round(value * 100)),
		);
	// The click is repeated until the scene is selected. The short inner limit gives up on a click
	// that had no effect after two seconds, instead of using up the whole time.
	await expect(async () => {
		await ada.clickPage(7500, 3800);
		await expect.poll(selected, { timeout: 2000 }).toEqual([SCENE]);
	}).toPass();
	await ada.settled();
	await ada.press('F3', 'Tab');
	await expect.poll(selected).toEqual([BALL]);
	const before = await ball();
	const { turn3d, '8.0.0': corner } = await handles();
	await ada.press('Escape');
	await expect.poll(selected).toEqual([SCENE]);
	await ada.settled();
	await page.mouse.dblclick(...(await ada.placeOnScreen(...turn3d)));
	await expect.poll(selected).toEqual([BALL]);

	// Held beside the handle in its middle.
	const [x, y] = [turn3d[0] + 500, turn3d[1] + 500];
	await page.mouse.move(...(await ada.placeOnScreen(x, y)));
	await page.mouse.down();
	await page.mouse.move(...(await ada.placeOnScreen(x + 600, y)), { steps: 4 });
	// The connection is cut while the button is still held. The move must survive that: the
	// handles stand at the same points once everything has settled again.
	await page.evaluate(() => app.socket._connection?.close(4001));
	await page.mouse.up();
	const moved = await handles();
	// What lies further back goes a little less far.
	for (const [name, [x]] of Object.entries({ turn3d, '8.0.0': corner })) {
		// Pulled by 600, but a little less is accepted because of the depth.
		expect(moved[name][0] - x).toBeGreaterThan(500);
	}
	await ada.settled();
	expect(await handles()).toEqual(moved);

	await ada.dragPage(moved['8.0.0'], [moved['8.0.0'][0] + 500, moved['8.0.0'][1]]);
	const sized = await handles();
	// A precision of -2 allows a difference of less than 50. The pulled corner follows the 500,
	// while the opposite side stays where it was.
	expect(sized['8.0.0'][0]).toBeCloseTo(moved['8.0.0'][0] + 500, -2);
	expect(sized['1.0.0'][0]).toBeCloseTo(moved['1.0.0'][0], -2);

	// The handle in its middle is the last one.
	const upright = await ball();
	await ada.press('F8', 'Shift+Tab', 'Shift+ArrowRight', 'Escape');
	expect(await ball()).not.toEqual(upright);
	// This key sets the turned ball upright again. With a precision of -1 the hundredths may be
	// off by less than 5, which is 0.05 in the transform.
	await ada.press('0');
	expect(await ball()).toEqual(upright.map((value) => expect.closeTo(value, -1)));
	await ada.settled();
	// One undo each for the move, the sizing, the turn and the setting upright.
	for (let step = 0; step < 4; step++) await ada.press('Control+z');
	await expect.poll(ball).toEqual(before);

	await ada.press('Escape');
	await expect.poll(selected).toEqual([SCENE]);
	// The ball is back in its first place, so the point noted at the beginning finds it again.
	await page.mouse.dblclick(...(await ada.placeOnScreen(...turn3d)));
	await expect.poll(selected).toEqual([BALL]);
});
