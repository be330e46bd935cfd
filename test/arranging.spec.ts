/** Objects on slides are arranged from the ribbon, by the mouse and by keys alone, while somebody else works there, too. */

import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

declare const app: AppState;
declare const vexa: { RenderGeometrySection: typeof import('../src/selection/objects/page') };

const DECK = 'shapes.slides';
/** Places in shapes of the first slide, in twips, and the ids of these. */
const SHAPES: [number, number][] = [
	[1900, 2900],
	[6700, 2900],
	[1900, 6200],
];
/**
 * In the order of SHAPES: further down, the first place is clicked and the first box is expected
 * to change.
 */
const IDS = [3, 5, 15];
/**
 * Counted from zero, as nth() does below, so it is the eighth slide.
 */
const SLIDE_WITH_VIDEO = 7;

/** All that the page shows, from back to front. */
const pageOf = ({ page }: Person) =>
	page.evaluate(() => {
		const { order, objects } = vexa.RenderGeometrySection.currentPart()!;
		// Objects become strings, so that two states of a page compare with toEqual, and a colour
		// or a text can be searched in the joined list.
		return order.map((id) => JSON.stringify([id, objects.get(id)!.transform, objects.get(id)!.primitives]));
	});

/**
 * Drops the first four numbers of each transform and keeps where the shape lies, x before y. The
 * boxes come in the order of IDS.
 */
const boxesOf = ({ page }: Person) =>
	page.evaluate(
		(ids) => ids.map((id) => vexa.RenderGeometrySection.transformOf(id)!.toArray().slice(4)),
		IDS,
	);

async function pressButton({ page }: Person, id: string): Promise<void> {
	await page.locator(`#${id}-button`).click();
}

// Only Ada's page gets the parameter. Ben's opens without it in both runs, and the results are
// read from his page, so each change has also passed through the server.
for (const parameters of ['', '&vector=false']) {
	test(`several shapes are aligned, grouped, coloured, copied and deleted, and it is all undone${parameters}`, async ({
		page,
		browser,
		server,
	}) => {
		const ada = new Person(page, server);
		await ada.open(DECK, 'Ada', parameters);
		const ben = new Person(await (await browser.newContext()).newPage(), server);
		await ben.open(DECK, 'Ben');
		// pageOf takes for granted that the current part is there, so it may only be called after
		// this.
		await ben.page.waitForFunction(() => app.definitions.objects);
		const before = await pageOf(ben);

		await ada.clickPage(...SHAPES[0]);
		// The button appears once the first shape is selected. The clicks with Shift then add to
		// that selection.
		await page.locator('#shape-align-middle-button').waitFor();
		await page.keyboard.down('Shift');
		for (const place of SHAPES.slice(1)) await ada.clickPage(...place);
		await page.keyboard.up('Shift');
		await pressButton(ada, 'shape-align-middle');
		// A set drops duplicates: the three heights leave one entry only when they are all the
		// same.
		await expect.poll(async () => new Set((await boxesOf(ben)).map(([, y]) => y)).size).toBe(1);
		await pressButton(ada, 'shape-distribute-across');
		await pressButton(ada, 'shape-format-group');
		await pressButton(ada, 'shape-fill-color');
		// Counts how often the colour is named, not the shapes that have it, hence the lower bound
		// in the next check. Without a match the result is null, which counts as 0.
		const colours = async () => (await pageOf(ben)).join().match(/"color":"#729fcf"/gi)?.length ?? 0;
		await expect.poll(colours).toBeGreaterThanOrEqual(IDS.length);
		await pressButton(ada, 'shape-format-ungroup');
		const count = async () => (await pageOf(ben)).length;
		await expect.poll(count).toBe(before.length);

		await ada.press('Control+c', 'Control+v');
		await expect.poll(count).toBe(before.length + IDS.length);
		// Pasting leaves the copies selected, so this takes them away and not the originals. The
		// count alone would not tell the difference, but the comparison with the first state at
		// the end does.
		await ada.press('Delete');
		await expect.poll(count).toBe(before.length);

		await expect
			.poll(async () => {
				// Each try takes one step back and then looks at Ben's page. The test need not
				// know how many steps the buttons have made.
				await ada.press('Control+z');
				return pageOf(ben);
			})
			.toEqual(before);
	});
}

test('keys alone lead to a shape of the ribbon, which stays open while somebody else moves things', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(DECK, 'Ben');
	await page.waitForFunction(() => app.definitions.objects);
	await ada.clickPage(...SHAPES[0]);
	await page.locator('#shape-align-middle-button').waitFor();

	const focused = () => page.evaluate(() => document.activeElement?.ariaLabel);
	// Presses the key until the element with this id has the focus, at most 12 times. It looks
	// before each press, so nothing is pressed when the focus is there already, and a failure
	// names the tab that was not reached.
	const goTo = async (key: string, tab: string) => {
		const isThere = () => page.evaluate((tab) => document.activeElement?.id === tab, tab);
		for (let steps = 0; steps < 12 && !(await isThere()); steps++) await ada.press(key);
		expect(await isThere(), tab).toBe(true);
	};
	await goTo('F6', 'Shape-tab-label');
	await goTo('ArrowLeft', 'Insert-tab-label');
	await ada.press('Enter');
	await page.locator('#insert-shapes-button').focus();
	// Enter opens the shapes, and one step to the right and one down lead to the one expected
	// next.
	await ada.press('Enter', 'ArrowRight', 'ArrowDown');
	await expect.poll(focused).toBe('Parallelogram');
	expect(await accessibilityFindings(page)).toEqual([]);

	const [place] = await boxesOf(ada);
	await ben.clickPage(...SHAPES[0]);
	await ben.press('ArrowRight');
	// The move has to arrive at Ada's page first. Only then does the look at the focus tell that
	// an update from somebody else leaves the open list alone.
	await expect.poll(async () => (await boxesOf(ada))[0]).not.toEqual(place);
	expect(await focused()).toBe('Parallelogram');

	// Taken after Ben's move, so that what is added from here on is Ada's.
	const before = await pageOf(ada);
	// The second one makes it where people look, as large as it usually is.
	await ada.press('Enter', 'Enter');
	// No click comes before this: the new shape has to take the text at once.
	await ada.type('Harbour');
	await expect.poll(async () => (await pageOf(ben)).join()).toContain('"text":"Harbour"');
	expect((await pageOf(ben)).length).toBeGreaterThan(before.length);
});

for (const parameters of ['', '&vector=false']) {
	test(`a selected video plays in its place${parameters}`, async ({ page, server }) => {
		const ada = new Person(page, server);
		await ada.open(DECK, 'Ada', parameters);
		await page.evaluate((slide) => app.map.setPart(slide), SLIDE_WITH_VIDEO);
		// Both the slide and its objects have to be there, or the click would land on what was
		// shown before.
		await page.waitForFunction((slide) => app.map.getCurrentPartNumber() === slide, SLIDE_WITH_VIDEO);
		await page.waitForFunction(() => app.definitions.objects);
		await ada.settled();
		await ada.clickPage(2900, 6300);
		const video = page.locator('.media-player video');
		const time = () => video.evaluate((player: HTMLVideoElement) => player.currentTime);
		await video.waitFor({ timeout: 10_000 });
		await video.evaluate((player: HTMLVideoElement) => {
			// A video that reaches its end counts as paused. Without the loop, a short one would
			// fail the check after the drag.
			player.loop = true;
			return player.play();
		});
		await expect.poll(time).toBeGreaterThan(0);
		expect(await accessibilityFindings(page)).toEqual([]);

		// Its picture is the object's: people carry it there, and it plays on.
		const { x } = (await video.boundingBox())!;
		// Goes 1000 twips to the right. The checks are in pixels of the screen, so they ask for a
		// clear move and not for an exact one.
		await ada.dragPage([2900, 6100], [3900, 6100]);
		await expect.poll(async () => (await video.boundingBox())!.x).toBeGreaterThan(x + 20);
		expect(await video.evaluate((player: HTMLVideoElement) => player.paused)).toBe(false);

		// As in Firefox, which keeps presses on a player to itself.
		await video.evaluate((player) => {
			// Runs while the event is still on its way down, so a real press ends at the parent
			// and never reaches the player. Events that a script makes are not trusted and pass.
			const keep = (event: Event) => event.isTrusted && event.stopPropagation();
			for (const type of ['pointerdown', 'mousedown'])
				player.parentElement!.addEventListener(type, keep, true);
		});
		await ada.dragPage([3900, 6100], [2900, 6100]);
		// Back where it began, give or take a few pixels of rounding.
		await expect.poll(async () => Math.abs((await video.boundingBox())!.x - x)).toBeLessThan(5);
		// A click beside the video ends its selection, and the player goes with it.
		await ada.clickPage(400, 400);
		await expect(video).toHaveCount(0);

		// Who only reads has the slides below each other, and can play it too.
		if (parameters) return;
		await ada.open(DECK, 'Ada', '&permission=readonly');
		await page.getByRole('option').nth(SLIDE_WITH_VIDEO).click();
		// A click may come before the chosen slide is in place, so it is repeated. The short
		// timeout inside leaves room for many tries within the 20 seconds.
		await expect(async () => {
			await ada.clickPage(2900, 6300);
			await expect(video).toBeVisible({ timeout: 1000 });
		}).toPass({ timeout: 20_000 });
		await video.evaluate((player: HTMLVideoElement) => player.play());
		await expect.poll(time).toBeGreaterThan(0);
	});
}
