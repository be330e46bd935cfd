/** Objects on slides that the server draws: people take hold of them by the handles that it reports. */

import type { AppState } from '../src/core/app';
import { dispatch, expect, Person, test } from './editor';

/**
 * This only gives the types: the name is looked up in the browser, inside the functions that
 * `page.evaluate` and `waitForFunction` run there.
 */
declare const app: AppState;
declare const vexa: { RenderGeometrySection: typeof import('../src/selection/objects/page') };

/** By their ids on the first slide, with a place in each. */
const SHAPE = 3;
/**
 * The shape spans 900 to 3060 across and 2200 to 3640 down, so this place is well inside it, away
 * from its edges.
 */
const IN_SHAPE = [1900, 2900] as const;
const IN_TURNED = [9060, 6200] as const;

test('objects are moved, sized, turned and bent where the server draws them, while somebody else looks on', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Person(page, server);
	// Ada's page is opened with an added parameter and Ben's without it, and the two are read
	// differently: hers by the selection that is reported, his by the object that his page holds.
	await ada.open('shapes.slides', 'Ada', '&vector=false');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open('shapes.slides', 'Ben');

	/** What the last report says: left, top, width, height and the angle in degrees. */
	const reported = () =>
		page.evaluate(() => {
			// Without a selection the list is empty, so that a poll goes on waiting instead of
			// failing on a missing rectangle.
			const { rectangle, selectionAngle = 0 } = app.definitions.objects?.selection ?? {};
			if (!rectangle) return [];
			const { x1, y1, width, height } = rectangle;
			// The angle comes in hundredths of a degree: 3000 becomes 30.
			return [x1, y1, width, height, Math.round(selectionAngle / 100)];
		});
	const handle = (kind: string) =>
		page.evaluate((kind): [x: number, y: number] => {
			// This throws when there are no handles yet, so whoever asks first waits for the
			// section or for the kind of handle.
			const { handles } = app.definitions.objects!.selection.handlesSection!.set;
			const { point } = handles.find(({ info }) => info.kind === kind)!;
			return [point.x, point.y];
		}, kind);
	const placeForBen = () =>
		ben.page.evaluate((id) => {
			// The last two of the six numbers of the transform are the shift across and down,
			// which is the left top corner of a shape that isn't turned.
			return vexa.RenderGeometrySection.objectOf(id)!.transform!.slice(4);
		}, SHAPE);
	const drag = async (kind: string, across: number, down: number) => {
		// The place is read anew for each drag, as the handles go along with the object.
		const [x, y] = await handle(kind);
		await ada.dragPage([x, y], [x + across, y + down]);
	};

	await ada.clickPage(...IN_SHAPE);
	await expect.poll(reported).toEqual([900, 2200, 2160, 1440, 0]);
	await page.waitForFunction(() => app.definitions.objects!.selection.handlesSection);

	// The line drops while it is carried.
	const [from, to] = await Promise.all([ada.placeOnScreen(...IN_SHAPE), ada.placeOnScreen(2350, 3250)]);
	await page.mouse.move(...from);
	await page.mouse.down();
	await page.mouse.move(...to, { steps: 5 });
	// The connection is closed between taking hold and letting go, so the end of the move has to
	// outlast the loss.
	await page.evaluate(() => app.socket._connection?.close(4001));
	await page.mouse.up();
	// The mouse goes 450 across, from 1900 to 2350, so the left edge should come to about 1350.
	// The bound leaves some room, but can't be met by the old 900.
	await expect.poll(async () => (await reported())[0]).toBeGreaterThan(1200);
	const moved = await reported();
	await expect.poll(placeForBen).toEqual(moved.slice(0, 2));

	// This handle adds to the width, 2160 + 700 = 2860, while left and top have to stay.
	await drag('8', 700, 500);
	await expect.poll(async () => (await reported())[2]).toBeGreaterThan(2700);
	expect((await reported()).slice(0, 2)).toEqual(moved.slice(0, 2));

	// By keys alone: the last field has the angle.
	await ada.press('F4');
	const angle = page.getByRole('spinbutton', { name: 'Angle' });
	await angle.fill('30');
	await ada.press('Tab', 'Escape');
	await expect.poll(async () => (await reported())[4]).toBe(30);
	// One step back for each of the three changes: the turn, the size and the move.
	for (let step = 0; step < 3; step++) await ada.press('Control+z');
	await expect.poll(reported).toEqual([900, 2200, 2160, 1440, 0]);
	await expect.poll(placeForBen).toEqual([900, 2200]);

	// One that is turned keeps its angle when it is sized, and is turned in steps.
	await ada.clickPage(...IN_TURNED);
	await expect.poll(async () => (await reported())[4]).toBe(-20);
	await drag('5', 500, 200);
	await expect.poll(async () => (await reported())[2]).toBeGreaterThan(2500);
	expect((await reported())[4]).toBe(-20);
	await page.keyboard.down('Shift');
	await drag('ShapeRotationHandle', 900, 600);
	await page.keyboard.up('Shift');
	await expect.poll(async () => (await reported())[4]).not.toBe(-20);
	// Steps are counted from the old angle: from -20 to 10 is 30, twice 15. The poll before it
	// matters, as an angle that hasn't changed would pass here, too.
	expect(Math.abs((await reported())[4] + 20) % 15).toBe(0);

	// An arrow is bent, and written in.
	await dispatch(page, '.vyx:ArrowShapes.right-arrow');
	// The arrow is new, and `handle` would throw until its own handle for bending has been
	// reported.
	await page.waitForFunction(() =>
		app.definitions.objects!.selection.handlesSection?.set.handles.some(({ info }) => info.kind === '22'),
	);
	const before = await handle('22');
	await drag('22', 400, 100);
	await expect.poll(() => handle('22')).not.toEqual(before);
	const [x, y, width, height] = await reported();
	await ada.clickPage(x + width / 2, y + height / 2, { clickCount: 2 });
	await expect.poll(() => page.evaluate(() => app.file.textCursor.visible)).toBe(true);
	await ada.type('To the harbour');
	await expect.poll(() => server.read('shapes.slides')).toContain('To the harbour');

	// A picture is cropped, and sized once that has ended.
	await page.evaluate(() => app.map.setPart(3));
	// A click may come before the other slide is shown, so it is repeated until the picture is
	// what is selected. The short time limit inside leaves room for that.
	await expect(async () => {
		await ada.clickPage(1500, 2900);
		await expect.poll(reported, { timeout: 2000 }).toEqual([900, 2200, 2160, 1440, 0]);
	}).toPass();
	await dispatch(page, '.vyx:Crop');
	await page.waitForFunction(() => app.definitions.objects!.selection.handlesSection?.info?.isCropMode);
	// Half of the width of 2160 is cut off, which leaves 1080.
	await drag('5', -1080, 0);
	await expect.poll(async () => (await reported())[2]).toBeLessThan(1200);
	await ada.press('Escape');
	// The same handle crops or sizes, depending on the mode, so the next drag has to wait for the
	// end of this one.
	await page.waitForFunction(() => !app.definitions.objects!.selection.handlesSection!.info!.isCropMode);
	await drag('5', 1080, 0);
	await expect.poll(async () => (await reported())[2]).toBeGreaterThan(2000);
	// Half is still cut off though the picture is wide again. Had the last drag cropped, too, this
	// would have gone back towards 0.
	await expect.poll(() => server.read('shapes.slides')).toMatch(/"cropRight":0\.(49|5)/);
});
