/** Objects on slides are sized and turned by their handles, with the mouse and with the keyboard. */

import { TestClient } from '../server/TestClient';
import type { AppState } from '../src/core/app';
import { setObjectTransform } from '../src/protocol/objects/changes';
import { expect, Person, test } from './editor';

declare const app: AppState;

/**
 * A point on the shape, in the document's own units, of which 1440 make an inch.
 */
const SHAPE = [1900, 2900] as const;

test('a shape is sized and turned by mouse and by keys, and all of it is taken back', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	// The objects may come later than the page, and all that follows reads them without a check.
	await page.waitForFunction(() => app.definitions.objects);
	await ada.clickPage(...SHAPE);
	// Gives the six rounded numbers of the transform: the first four hold size and turning, the
	// last two left and top. The one shape has to be selected, or the call fails.
	const shape = () =>
		page.evaluate(() => app.definitions.objects!.selection.theOneSelected()!.transform!.map(Math.round));
	const before = await shape();

	const [x, y] = await ada.handle('8.0.0');
	await ada.dragPage([x, y], [x + 700, y + 900]);
	const sized = await shape();
	expect(sized[0]).toBeGreaterThan(before[0] + 500);
	// Pulling the lower right corner must leave left and top as they were.
	expect(sized.slice(4)).toEqual(before.slice(4));

	const [turningX, turningY] = await ada.handle('turning');
	// `dragPage` moves only the mouse, so Shift has to be pressed before and let go after. With it
	// the shape turns in steps of 15 degrees.
	await page.keyboard.down('Shift');
	await ada.dragPage([turningX, turningY], [turningX + 900, turningY + 300]);
	await page.keyboard.up('Shift');
	// The first two numbers give the direction of the shape's upper side: [5, 0] makes 0 degrees,
	// [5, 5] makes 45 and [0, 5] makes 90. Which way it was turned is dropped.
	const degrees = ([a, b]: number[]) => Math.abs(Math.round((Math.atan2(b, a) * 180) / Math.PI));
	expect(degrees(await shape()) % 15).toBe(0);
	// Needed beside the check above, because 0 % 15 is 0 too and a shape that never turned would
	// pass.
	expect(degrees(await shape())).toBeGreaterThan(0);

	// Along the handles: the keyboard is on the lower right one, then on the one that turns.
	await ada.press('F8', 'Shift+Tab', 'Digit0');
	expect(degrees(await shape())).toBe(0);
	// Waits for unlit and then for lit, so a change is seen whichever of the two it starts with.
	for (const isLit of [false, true])
		await page.waitForFunction(
			(isLit) => app.definitions.objects!.selection.selectionSection!.travel.isLit === isLit,
			isLit,
		);
	await ada.press('Shift+Tab', 'Shift+ArrowDown', 'Escape');
	// With the turning back at 0 the fourth number is the plain height again, so it can be
	// compared with the one from the first drag.
	expect((await shape())[3]).toBe(sized[3] + 567);

	// Four changes were made: sized by mouse, turned by mouse, set straight by key, sized by key.
	for (let step = 0; step < 4; step++) await ada.press('Control+z');
	await expect.poll(shape).toEqual(before);

	// Somebody moves it while she holds its corner: it is sized from where it stands then.
	const ben = await TestClient.open(server.address, 'samples/shapes.slides?username=Ben');
	// The undoing above has brought the shape back to `before`, so these numbers hold for it
	// again.
	const [a, b, c, d, left, top] = before as [number, number, number, number, number, number];
	const corner = await ada.handle('8.0.0');
	const { mouse } = page;
	// The mouse is led step by step here, because Ben's change has to come between pressing and
	// letting go.
	await mouse.move(...(await ada.placeOnScreen(...corner)));
	await mouse.down();
	await mouse.move(...(await ada.placeOnScreen(corner[0] + 200, corner[1] + 200)), { steps: 3 });
	ben.send(setObjectTransform.write({ to: [{ id: 3, transform: [a, b, c, d, left, top + 900] }] }));
	// His move has to arrive while the button is still down, or the case isn't tested.
	await expect.poll(async () => (await shape())[5]).toBe(top + 900);
	await mouse.move(...(await ada.placeOnScreen(corner[0] + 600, corner[1] + 1500)), { steps: 3 });
	await mouse.up();
	await ada.settled();
	// Left and top are Ben's. The pointer ended 1500 below the old corner and the shape had moved
	// down by 900, so it has grown by 1500 - 900 = 600. A precision of -2 allows a difference of
	// less than 50.
	expect((await shape()).slice(4)).toEqual([left, top + 900]);
	expect((await shape())[3]).toBeCloseTo(d + 600, -2);
	ben.leave();

	// At the edge of the view the page goes on below the pointer.
	const onScreen = async () => ada.placeOnScreen(...(await ada.handle('8.0.0')));
	const [x1, y1] = await onScreen();
	await page.keyboard.down('Control');
	// The wheel is turned with the pointer on the corner while Control is held, which zooms in.
	await ada.wheel(-6, { x: x1, y: y1 });
	await page.keyboard.up('Control');
	// Places on the screen are measured next, and they would still shift during the animation.
	await page.waitForFunction(() => app.map.getZoom() > 12 && !app.sectionContainer.isInZoomAnimation());
	const view = (await ada.canvas.boundingBox())!;
	const edge = view.x + view.width - 30;
	const [x2, y2] = await onScreen();
	// Where the document's origin lies on the screen: it goes left when the view goes right.
	const firstPlace = () => ada.placeOnScreen(0, 0);
	const [leftBefore] = await firstPlace();
	await mouse.move(x2, y2);
	await mouse.down();
	await mouse.move(edge, y2, { steps: 5 });
	// The pointer rests near the edge with the button down, so the view has to go on by itself,
	// here by more than 200 pixels.
	await expect.poll(async () => (await firstPlace())[0]).toBeLessThan(leftBefore - 200);
	await mouse.up();
	await ada.settled();
	// In spite of the scrolling the corner has to end up close to the pointer.
	expect(Math.abs((await onScreen())[0] - edge)).toBeLessThan(100);
});

test('lines and connectors go by their ends, and shapes are bent by handles of their own', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	await page.waitForFunction(() => app.definitions.objects);
	const make = async (command: string, x: number, y: number, width: number, height: number) => {
		const values = { X: x, Y: y, Width: width, Height: height };
		await page.evaluate(
			([command, values]) => {
				// Turns ['X', 500] into ['X', { type: 'long', value: 500 }], the form in which the
				// command takes its values.
				const long = ([name, value]: [string, number]) => [name, { type: 'long', value }];
				app.map.sendVyxCommand(command, Object.fromEntries(Object.entries(values).map(long)));
			},
			[command, values] as const,
		);
	};
	await page.evaluate(() => app.map.setPart(6));
	const connector = () =>
		page.evaluate(() => {
			const { theOneSelected } = app.definitions.objects!.selection;
			// The method was taken off its object, so `call` has to give it back its `this`.
			const { tiedToAtEnd } = theOneSelected.call(app.definitions.objects!.selection)!;
			return tiedToAtEnd;
		});
	// Clicking and asking for the handle are repeated together, since the slide may not be there
	// at the first try.
	await expect(async () => {
		await ada.clickPage(4500, 3350);
		await ada.handle('9.0.1');
	}).toPass();
	const tied = await connector();
	const [x, y] = await ada.handle('9.0.1');
	await ada.dragPage([x, y], [x + 500, y + 2500]);
	// Pulled away from its object, the connector's end is tied to nothing; undoing has to tie it
	// again to the same one.
	await expect.poll(connector).toBeUndefined();
	expect(await ada.handle('9.0.1')).toEqual([expect.closeTo(x + 500, -2), expect.closeTo(y + 2500, -2)]);
	await ada.press('Control+z');
	await expect.poll(connector).toBe(tied);

	// A line as long as some whole inches, and then a longer one that way.
	await make('.vyx:Line', 500, 5000, 3000, 1500);
	// The end lies at the right (500 + 3000) and at the top (5000) of the given box, so the line
	// runs upwards from its lower left corner.
	await expect(async () => expect(await ada.handle('9.0.1')).toEqual([3500, 5000])).toPass();
	const start = await ada.handle('9.0.0');
	// Drags the end while a key is held, and returns where it then lies as seen from the start.
	// `start` is read only once, as just the end is moved.
	const dragWith = async (key: string, to: [number, number]) => {
		await page.keyboard.down(key);
		await ada.dragPage(await ada.handle('9.0.1'), to);
		await page.keyboard.up(key);
		await ada.settled();
		const [endX, endY] = await ada.handle('9.0.1');
		return [endX - start[0], endY - start[1]];
	};
	const inches = await dragWith('Control', [5300, 6500]);
	// From 500, 6500 to 5300, 6500 are 4800 units or 3.33 inches; with Control the line becomes 3
	// inches long.
	expect(Math.hypot(...inches) / 1440).toBeCloseTo(3, 2);
	const along = await dragWith('Shift', [6500, 5500]);
	expect(along[0]).toBeGreaterThan(inches[0] + 500);
	// With Shift the line keeps its direction and only its length follows the pointer, so the
	// slope has to be the same as before.
	expect(along[1] / along[0]).toBeCloseTo(inches[1] / inches[0], 2);

	await make('.vyx:BasicShapes.round-rectangle', 6500, 500, 4000, 2000);
	await expect(async () => void (await ada.handle('22.0.0'))).toPass();
	const corner = await ada.handle('22.0.0');
	await ada.dragPage(corner, [corner[0] + 5000, corner[1] + 500]);
	// No rounder than half of its lower side.
	await expect.poll(() => ada.handle('22.0.0')).toEqual([7500, 500]);
	await ada.type('Round');
	await ada.settled();
	expect(await server.read('shapes.slides')).toContain('Round');
});

test('points for connectors are put on a shape, moved and deleted', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	await page.waitForFunction(() => app.definitions.objects);
	await ada.clickPage(...SHAPE);
	await page.getByRole('button', { name: 'Entry Points' }).click();
	const points = () =>
		page.evaluate(() => {
			// A shape without points has no list at all, so an empty one takes its place.
			const { gluePoints = [] } = app.definitions.objects!.selection.theOneSelected()!;
			return gluePoints.map(({ id, x, wayOut }) => [id, x, wayOut]);
		});
	const addAt = async (x: number) => {
		await ada.clickPage(x, 3400, { button: 'right' });
		await page.getByText('Add Point').click();
	};
	await addAt(900 + 540);
	await addAt(900 + 1080);
	// Places are kept as parts of the shape's width, counted from its left side at 900: 540 makes
	// 0.25 and 1080 makes 0.5, so the shape is 2160 wide.
	await expect.poll(points).toEqual([
		[1, expect.closeTo(0.25, 2), undefined],
		[2, expect.closeTo(0.5, 2), undefined],
	]);

	const [x, y] = await ada.handle('GluePoint.2');
	await ada.dragPage([x, y], [x + 5000, y]);
	// The keyboard is on the point that was dragged.
	await ada.press('Shift+Tab', 'Enter', 'ArrowDown', 'Enter');
	// The first point got its way out from the menu. The second was pulled 5000 to the right, more
	// than twice the shape's width, and stops at 1, the right edge.
	await expect.poll(points).toEqual([
		[1, expect.closeTo(0.25, 2), 'right'],
		[2, 1, undefined],
	]);
	await ada.press('Escape');
	// The menu that she opens next is there before the answer, and stays.
	await page.evaluate(() => {
		// Both calls are made in one go, so no answer of the server can come between the deleting
		// and the menu.
		const { selectionSection: section } = app.definitions.objects!.selection;
		section!.deleteThePointByKey();
		section!.opensAMenuAt({ x: 1900, y: 3400 });
	});
	await expect.poll(points).toEqual([[2, 1, undefined]]);
	await expect(page.getByText('Add Point')).toBeVisible();

	// Delete takes the point that was dragged, and not the shape.
	await ada.press('Escape');
	// Handles are named by the point's id and not by its position in the list, so this one is
	// still number 2.
	const last = await ada.handle('GluePoint.2');
	await ada.dragPage(last, [last[0] - 600, last[1]]);
	await ada.press('Delete');
	// This also shows that the shape is still there: without a selected one `points` would throw
	// instead of giving an empty list.
	await expect.poll(points).toEqual([]);
});
