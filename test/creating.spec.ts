/** New shapes, texts and lines on slides, and words in them. */

import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import type { VectorEntry } from '../src/protocol/vectors/pages';
import { dispatch, expect, Person, test } from './editor';

interface ClientPage {
	app: AppState;
	vexa: {
		Interaction: { modeOn(): unknown };
		RenderGeometrySection: { currentPart(): { objects: Map<number, VectorEntry> } | undefined };
	};
}

/** The place of a point of the slide on the page, from twips. */
const placeOf = (page: Page, x: number, y: number) =>
	page.evaluate(
		([x, y]) => {
			const { app } = window as unknown as ClientPage;
			const [{ origin }] = app.activeDocument.activeLayout.getPanes();
			const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
			const [pX, pY] = [x, y].map((twips) => twips * app.twipsToPixels);
			return [left + (origin[0] + pX) / app.dpiScale, top + (origin[1] + pY) / app.dpiScale] as const;
		},
		[x, y] as const,
	);

async function press(page: Page, from: [number, number], to: [number, number]): Promise<void> {
	await page.mouse.move(...(await placeOf(page, ...from)));
	await page.mouse.down();
	await page.mouse.move(...(await placeOf(page, ...to)), { steps: 3 });
}

/** What the page shows of the objects that were made: their kinds, and the words in them. */
const shown = (page: Page) =>
	page.evaluate(() => {
		const { objects } = (window as unknown as ClientPage).vexa.RenderGeometrySection.currentPart()!;
		const textOf = ({ primitives }: VectorEntry) => /"text":"([^"]+)"/.exec(JSON.stringify(primitives))?.[1];
		return [...objects.values()]
			.filter(({ id, kind }) => id >= 20 && !kind)
			.map((object) => {
				const written = [...objects.values()].find(({ parent }) => parent === object.id);
				return `${object.objectKind} ${textOf(written ?? object) ?? ''}`.trim();
			});
	});

test('shapes and texts are made where people drag them, and written in at once, also while the line drops', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	await page.waitForFunction(() => (window as unknown as ClientPage).app.definitions.objects);
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open('deck.slides', 'Ben', '&vector=false');

	await dispatch(page, '.vyx:BasicShapes.rectangle');
	await press(page, [2000, 5000], [6000, 7500]);
	// Somebody else makes one from tiles, where it comes to the middle of the slide.
	await dispatch(ben.page, '.vyx:BasicShapes.ellipse');
	await expect.poll(() => shown(page)).toEqual(['1']);
	await page.mouse.up();
	await ada.type('First');
	await expect.poll(() => shown(page)).toEqual(['1', '1 First']);

	// The next one while the line is away.
	await dispatch(page, '.vyx:BasicShapes.diamond');
	await press(page, [9000, 5000], [13000, 8000]);
	await page.evaluate(() => (window as unknown as ClientPage).app.socket._connection?.close(4001));
	await page.mouse.up();
	await ada.type('Second');
	await expect.poll(() => shown(page)).toEqual(['1', '1 First', '1 Second']);
	const file = () => server.read('deck.slides');
	await expect.poll(file).toContain('Second');

	// A click with the text tool, and a drag that is called off.
	await dispatch(page, 'inserttextbox');
	await page.mouse.click(...(await placeOf(page, 2000, 4000)));
	await ada.type('A note');
	await dispatch(page, '.vyx:Line');
	await press(page, [8000, 1000], [9000, 2000]);
	await ada.press('Escape');
	await page.mouse.up();
	await expect.poll(file).toContain('A note');
	await expect.poll(() => shown(page)).toEqual(['1', '1 First', '1 Second', '3 A note']);

	// By the keyboard alone.
	await ada.press('Escape');
	await dispatch(page, '.vyx:BasicShapes.rectangle');
	await ada.press('Enter');
	await ada.type('By keys');
	await expect.poll(file).toContain('By keys');
	expect(
		await page.evaluate(() => (window as unknown as ClientPage).vexa.Interaction.modeOn()),
	).toBeUndefined();
	await ada.press('Escape', 'Delete');
	await expect.poll(file).not.toContain('By keys');
});
