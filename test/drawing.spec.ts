/** Marking objects on slides with the mouse, and drawing connectors and paths. */

import type { AppState } from '../src/core/app';
import type { VectorEntry } from '../src/protocol/vectors/pages';
import { dispatch, expect, Person, test } from './editor';

type Place = [x: number, y: number];

/**
 * The few globals of the page that the tests read. Callbacks of `evaluate` run in the page, so
 * each casts `window` to this there, and nothing compares it with what the page really publishes.
 */
interface ClientPage {
	app: AppState;
	vexa: {
		GraphicSelection: { selectedObjectIDs: readonly number[] };
		RenderGeometrySection: { currentPart(): { objects: Map<number, VectorEntry> } | undefined };
	};
}

/** Somebody at a slide. Places are twips of it. */
class Artist extends Person {
	async openSlides(document: string, user: string): Promise<void> {
		await this.open(document, user);
		// An undefined part and a size of 0 both keep this waiting, so a slide needs at least one
		// object to count as open.
		await this.page.waitForFunction(
			() => (window as unknown as ClientPage).vexa?.RenderGeometrySection?.currentPart()?.objects.size,
		);
	}

	/**
	 * The pane's origin and the twips are added in canvas pixels, then divided by `dpiScale` for
	 * the CSS pixels of the mouse. With an origin of 100, 0.1 pixels a twip, a scale of 2 and the
	 * canvas 50 from the left, 2000 twips lie at 50 + (100 + 200) / 2 = 200.
	 */
	async moveTo(...place: Place): Promise<void> {
		const [x, y] = await this.page.evaluate((place) => {
			const { app } = window as unknown as ClientPage;
			const [{ origin }] = app.activeDocument.activeLayout.getPanes();
			const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
			const [pX, pY] = place.map((twips) => twips * app.twipsToPixels);
			return [left + (origin[0] + pX) / app.dpiScale, top + (origin[1] + pY) / app.dpiScale] as const;
		}, place);
		// Four moves on the way instead of one jump, so that whatever follows the pointer gets
		// places in between.
		await this.page.mouse.move(x, y, { steps: 4 });
	}

	async click(...place: Place): Promise<void> {
		await this.moveTo(...place);
		await this.page.mouse.down();
		await this.page.mouse.up();
	}

	/** Through all these places, with the keys held at the press. */
	async drag(places: readonly Place[], ...keys: string[]): Promise<void> {
		const { keyboard, mouse } = this.page;
		const [first, ...others] = places;
		await this.moveTo(...first);
		for (const key of keys) await keyboard.down(key);
		await mouse.down();
		// The keys are up again before the first move, so they can only decide what the press
		// begins, not how the drag goes on.
		for (const key of keys) await keyboard.up(key);
		for (const place of others) await this.moveTo(...place);
		await mouse.up();
	}

	selected(): Promise<number[]> {
		return this.page.evaluate(() => [
			...(window as unknown as ClientPage).vexa.GraphicSelection.selectedObjectIDs,
		]);
	}

	objects(): Promise<VectorEntry[]> {
		return this.page.evaluate(() => {
			const { objects } = (window as unknown as ClientPage).vexa.RenderGeometrySection.currentPart()!;
			// Entries with a `kind` and those without a `transform` are left out. The rest keep
			// the order of the map, on which the comparisons of kinds below rely.
			return [...objects.values()].filter(({ kind, transform }) => !kind && transform);
		});
	}
}

test('frames and lassos select what they hold, on the page and in a group', async ({ page, server }) => {
	const ada = new Artist(page, server);
	await ada.openSlides('shapes.slides', 'Ada');
	const firstRow: Place[] = [
		[700, 2020],
		[7900, 3720],
	];
	await ada.drag(firstRow);
	expect(await ada.selected()).toEqual([3, 4, 5]);
	await ada.drag(
		[
			[5520, 1950],
			[10240, 3740],
		],
		'Shift',
	);
	// The second frame holds 5 and 6. With Shift each changes sides: 5 was selected and drops out,
	// 6 comes in, and 3 and 4 stay as they were.
	expect(await ada.selected()).toEqual([3, 4, 6]);
	// It ends by a straight line to its start, and only touches the second object.
	const around: Place[] = [
		[700, 2020],
		[3100, 2020],
		[4300, 2900],
		[3100, 3750],
		[700, 3750],
	];
	await ada.page.keyboard.press('Escape');
	await ada.drag(around, 'Control');
	expect(await ada.selected()).toEqual([3]);

	await ada.drag(firstRow);
	await dispatch(page, '.vyx:FormatGroup');
	// The group takes the place of its three members in the selection, which may take a moment,
	// hence the poll. F3 then steps into it, where 3 is the first to be selected.
	await expect.poll(async () => (await ada.selected()).length).toBe(1);
	await ada.press('F3');
	expect(await ada.selected()).toEqual([3]);
	await ada.drag([
		[5460, 1900],
		[12800, 4000],
	]);
	// This frame also covers where 6 was caught before, from 5520 to 10240 across. Yet 6 is
	// outside the group that has been entered, so only the member 5 is taken.
	expect(await ada.selected()).toEqual([5]);
});

test('polygons, curves and free lines are drawn point by point, also while the line drops', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Artist(page, server);
	await ada.openSlides('deck.slides', 'Ada');
	const ben = new Artist(await (await browser.newContext()).newPage(), server);
	await ben.openSlides('deck.slides', 'Ben');
	const kinds = async (artist: Artist) => (await artist.objects()).map(({ objectKind }) => objectKind);
	const before = await kinds(ada);

	await dispatch(page, '.vyx:Polygon');
	await ada.click(2000, 4000);
	await ada.click(5000, 4000);
	// What is typed elsewhere leaves the points alone.
	await page.getByRole('textbox', { name: 'Document name' }).click();
	// The name ends as it began, since Backspace takes away the "s". It is the telling key here:
	// with the keys on the slide it would take back a point, as it does two clicks further on.
	await ada.press('End', 's', 'Backspace');
	await ada.click(5000, 6500);
	await ada.click(3000, 7500);
	await ada.press('Backspace');
	// Closes the socket under the page while the polygon is half drawn. The last point and the
	// text are put in after that, and still have to reach Ben and the server.
	await page.evaluate(() => (window as unknown as ClientPage).app.socket._connection?.close(4001));
	await ada.moveTo(2000, 6500);
	// The second press carries a click count of 2, which makes it a double click. It ends the
	// polygon at this place and must not add the same point twice.
	for (const clickCount of [1, 2]) {
		await page.mouse.down({ clickCount });
		await page.mouse.up({ clickCount });
	}
	const [polygon] = await ada.selected();
	await ada.type('Sail');
	await expect.poll(() => kinds(ben)).toEqual([...before, 1]);
	await expect.poll(() => server.read('deck.slides')).toContain('Sail');
	const made = (await ben.objects()).find(({ id }) => id === polygon)!;
	// Splitting at each "L" gives one piece a point. Five were placed, Backspace took back (3000,
	// 7500), and four remain: (2000, 4000), (5000, 4000), (5000, 6500) and (2000, 6500).
	expect(/"path":"(.*?)"/.exec(JSON.stringify(made.primitives))![1].split('L')).toHaveLength(4);

	await ada.press('Escape', 'Escape');
	await dispatch(page, '.vyx:Bezier_Unfilled');
	await ada.drag([
		[7000, 4000],
		[8000, 3500],
	]);
	await ada.click(9500, 6000);
	await ada.press('Enter');
	await dispatch(page, '.vyx:Freeline_Unfilled');
	// About one full wave in 20 places, from (11000, 5000) to x = 11000 + 19 * 150 = 13850, with y
	// between 4200 and 5800.
	const wave = Array.from(
		{ length: 20 },
		(_, at): Place => [11000 + at * 150, 5000 + 800 * Math.sin(at / 3)],
	);
	await ada.drag(wave);
	await ada.press('Enter');
	await expect.poll(() => kinds(ben)).toEqual([...before, 1, 2, 2]);
	// What Ada draws is selected for her alone, though it appears at Ben's too.
	expect(await ben.selected()).toEqual([]);
	// Each was one step.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(() => kinds(ben)).toEqual([...before, 1]);
});

test('connectors take hold of objects, follow them, and are one step for undo', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Artist(page, server);
	await ada.openSlides('deck.slides', 'Ada');
	const ben = new Artist(await (await browser.newContext()).newPage(), server);
	await ben.openSlides('deck.slides', 'Ben');
	for (const [command, from, to] of [
		['BasicShapes.rectangle', [1500, 4500], [4000, 6500]],
		['BasicShapes.ellipse', [9000, 5500], [11500, 7500]],
	] as [string, Place, Place][]) {
		await dispatch(page, `.vyx:${command}`);
		await ada.drag([from, to]);
	}
	const [ellipse] = await ada.selected();
	// Counts on ids being given one after the other, and on the ellipse being drawn last, which
	// leaves it selected. Another order in the loop above would swap the two.
	const rectangle = ellipse - 1;

	// Beside the right edge of the one, and the top of the other.
	await dispatch(page, '.vyx:ConnectorArrowEnd');
	// The middle of the rectangle's right edge is (4000, 5500) and the top of the ellipse (10250,
	// 5500). Press and release miss them by 50 and 60 twips at most, so the ends have to be drawn
	// to them.
	await ada.moveTo(4050, 5450);
	await page.mouse.down();
	await ada.moveTo(7000, 5000);
	await page.evaluate(() => (window as unknown as ClientPage).app.socket._connection?.close(4001));
	await ada.moveTo(10200, 5560);
	await page.mouse.up();
	const [connector] = await ada.selected();
	const connectorOf = async (artist: Artist) => (await artist.objects()).find(({ id }) => id === connector);
	// Read at once and not polled: the page itself must have tied both ends by the time the button
	// is up, even with the line just dropped.
	const drawnHere = await connectorOf(ada);
	expect(drawnHere).toMatchObject({ tiedToAtStart: rectangle, tiedToAtEnd: ellipse });

	// The server has it run in the same way, and it follows what Ben moves.
	await expect.poll(() => connectorOf(ben)).toMatchObject({ transform: drawnHere!.transform });
	await ben.drag([
		[10250, 6500],
		[12250, 4800],
	]);
	const moved = await connectorOf(ben);
	// Ben moves the ellipse by 2000 to the right, and the connector's end with it, while its start
	// stays at the rectangle. So its width, the first number of the transform, grows by about
	// 2000, and 1900 leaves some room.
	expect(moved!.transform![0]).toBeGreaterThan(drawnHere!.transform![0] + 1900);
	await expect.poll(async () => (await connectorOf(ada))!.transform).toEqual(moved!.transform);
	expect(await ada.selected()).toEqual([connector]);

	// Ben's move came later than the connector, but Ada's undo takes back her own last step. Line
	// and ties go together, and both shapes stay.
	await ada.press('Control+z');
	await expect.poll(() => connectorOf(ben)).toBeUndefined();
	expect((await ben.objects()).map(({ id }) => id)).toEqual(expect.arrayContaining([rectangle, ellipse]));
});
