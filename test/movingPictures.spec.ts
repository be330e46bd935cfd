/** Pictures that move: on the slide that is edited, and in a show. */

import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import type { PresentationInfo } from '../src/protocol/slides/show';
import { dispatch, expect, Person, test } from './editor';
import { writeGif } from './gif';

declare const app: AppState;

/**
 * The picture travels inside the deck itself, so no second file has to be served.
 */
const addressOf = (gif: Uint8Array) => `data:image/gif;base64,${Buffer.from(gif).toString('base64')}`;

/** Red on the left, then blue on the right: each goes before the other comes. */
const turns = writeGif(8, 8, [
	{ pixels: 0, place: [0, 0, 4, 8], disposal: 2 },
	{ pixels: 2, place: [4, 0, 4, 8], disposal: 2 },
]);
/** The second frame can't be read. */
const damaged = writeGif(8, 8, [{ pixels: 1 }, { pixels: 2 }]);
// Spoils 40 bytes near the end and leaves the last 20 and everything before them. The first frame,
// in colour 1, stays readable, so this picture is expected to be green throughout.
damaged.fill(255, damaged.length - 60, damaged.length - 20);

/**
 * A transform is width, two zeros, height, then left and top. square(1000) thus reaches from 1000
 * to 5000 across and from 3000 to 7000 down.
 */
const square = (x: number) => [4000, 0, 0, 4000, x, 3000];
/**
 * Later entries lie above earlier ones: the yellow bar covers the lowest quarter of the moving
 * picture, from 6000 to 7000.
 */
const objects = [
	{ id: 2, kind: 'picture', transform: square(9000), picture: { file: addressOf(damaged) } },
	{ id: 3, kind: 'picture', transform: square(1000), picture: { file: addressOf(turns) } },
	{
		...{ id: 4, kind: 'shape', shape: 'BasicShapes.rectangle', fill: { color: '#ffff00' } },
		transform: [4000, 0, 0, 1000, 1000, 6000],
	},
];
/**
 * Each object is one line of JSON between the two marks.
 */
const deckOf = (...objects: object[]) => `# Moving
--- objects
${objects.map((object) => JSON.stringify(object)).join('\n')}
---`;
const DECK = deckOf(...objects);

/** In twips of the slide: the left and the right half of the one that moves, what covers it, and the damaged one. */
const places = [
	[1500, 3500],
	[4500, 3500],
	[4500, 6500],
	[11000, 5000],
];
const [WHITE, RED, GREEN, BLUE, YELLOW] = ['#ffffff', '#ff0000', '#00ff00', '#0000ff', '#ffff00'];
/**
 * Joined to strings, as a set can't compare arrays by content. White comes before red because the
 * looks are collected in descending order, and "#ffffff" is greater than "#ff0000".
 */
const looks = [
	[WHITE, BLUE, YELLOW, GREEN],
	[RED, WHITE, YELLOW, GREEN],
].map(String);

/** The browser also tells of files that extensions may lack, and the bars of commands that they don't have. */
function failuresOf(page: Page): string[] {
	// The list is handed out empty and fills while the page runs, so this has to be called before
	// the page is opened.
	const failures: string[] = [];
	page.on('console', (line) => {
		const isOwn = !line.location().url.includes('/extensions/') && !line.text().startsWith('UIManager:');
		if (line.type() === 'error' && isOwn) failures.push(line.text());
	});
	return failures;
}

/** What the places look like in the course of a second, each look once. */
const seen = (page: Page, where = places, inShow = false) =>
	page.evaluate(
		async ([places, inShow]) => {
			// Looks at every frame for a second. The set drops repetitions, and the sorting at the
			// end makes the result independent of the frame at which the second began.
			const looks = new Set<string>();
			const end = performance.now() + 1000;
			while (performance.now() < end) {
				await new Promise(requestAnimationFrame);
				// A show hands out a picture of its own for each frame, which is copied to a fresh
				// canvas to be read and then closed. On the edited slide the canvas of the
				// document is read directly.
				const picture = inShow ? window.compositor.getAnimatedSlide(0)! : undefined;
				const canvas = picture
					? Object.assign(document.createElement('canvas'), { width: picture.width, height: picture.height })
					: document.querySelector<HTMLCanvasElement>('#document-canvas')!;
				const context = canvas.getContext('2d')!;
				if (picture) context.drawImage(picture, 0, 0);
				picture?.close();
				// Twips become pixels of the canvas by scale and offset. The edited slide begins
				// at the origin of its pane, while the picture of a show begins at 0, 0 and is
				// scaled by its width over that of the slide.
				const [{ origin }] = app.activeDocument.activeLayout.getPanes();
				const [left, top] = picture ? [0, 0] : origin;
				const scale = picture ? canvas.width / window.compositor.getDocWidth() : app.twipsToPixels;
				const colors = places.map(([x, y]) => {
					// One pixel for each place, without its opacity. The padding turns a 0 into
					// "00", so that red reads "#ff0000".
					const { data } = context.getImageData(left + x * scale, top + y * scale, 1, 1);
					return `#${[...data.subarray(0, 3)].map((value) => value.toString(16).padStart(2, '0')).join('')}`;
				});
				looks.add(String(colors));
			}
			return [...looks].sort().reverse();
		},
		[where, inShow] as const,
	);

/**
 * The test of the show puts its compositor here, where the function above finds it.
 */
declare global {
	interface Window {
		compositor: InstanceType<Window['SlideShow']['LayersCompositor' | 'VectorCompositor']>;
	}
}

test('a picture moves on the slide that is edited, below what covers it, until it is deleted', async ({
	page,
	server,
}) => {
	await server.write(DECK, 'deck.slides');
	const failures = failuresOf(page);
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	// Exactly these two looks: a frame with both halves, or with neither, would add a third and
	// fail.
	await expect.poll(() => seen(page)).toEqual(looks);
	// One line and no more, although the picture has been on the screen for a second or longer: a
	// failure repeated at each turn would add others.
	expect(failures).toEqual([expect.stringContaining('GifFrameSource.decode failed:')]);
	await ada.clickPage(1500, 3500);
	await ada.press('Delete');
	await expect.poll(() => seen(page)).toEqual([String([WHITE, WHITE, YELLOW, GREEN])]);
	// The picture has to move again after the undo, and at another scale, which is read anew for
	// each frame.
	await ada.press('Control+z');
	await dispatch(page, 'zoomin');
	await expect.poll(() => seen(page)).toEqual(looks);
	// Away from the slide, the timer that turns the frames must not go on.
	await page.evaluate(() => app.map.setPart(1));
	await expect.poll(() => page.evaluate(() => app.timerRegistry.names)).not.toContain('gifframe');
});

test('pictures that lie over each other show through each other', async ({ page, server }) => {
	const [damaged, moving, cover] = objects;
	// The left half over the right half of the other one.
	const small = { ...moving, id: 5, transform: [2000, 0, 0, 2000, 3500, 3300] };
	await server.write(deckOf(damaged, moving, cover, small), 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	// The small picture spans 3500 to 5500, its halves meeting at 4500, and the large one ends at
	// 5000. On red, the first two places show the left halves and the third is bare. On blue, the
	// first is bare, the second shows the large one's blue through the small one's empty left
	// half, and the third is the small one's own blue.
	const pictures = [
		[1500, 4000],
		[3700, 4000],
		[5300, 4000],
	];
	await expect
		.poll(() => seen(page, pictures))
		.toEqual([...[String([WHITE, BLUE, BLUE]), String([RED, RED, WHITE])]]);
});

test('a picture moves on a slide that comes as tiles', async ({ page, server }) => {
	await server.write(DECK, 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada', '&vector=false');
	// The tiles keep the first frame.
	await expect.poll(async () => (await seen(page)).length).toBe(2);
	await ada.clickPage(1500, 3500);
	await ada.press('Delete');
	// Here the first frame is also part of the tiles, so white at both places means that these
	// were renewed as well.
	await expect.poll(() => seen(page)).toEqual([String([WHITE, WHITE, YELLOW, GREEN])]);
});

// The last row goes without the graphics card too, as it expects false for it.
for (const [how, withGpu, fromObjects] of [
	['with a graphics card', true, false],
	['without one', false, false],
	['drawn from its objects', false, true],
] as const) {
	test(`a picture moves in a show, ${how}`, async ({ page, server }) => {
		await server.write(DECK, 'deck.slides');
		// Has to be in place before the page is opened, since the script runs ahead of the page's
		// own.
		if (!withGpu)
			await page.addInitScript(() => void Reflect.deleteProperty(window, 'WebGL2RenderingContext'));
		const ada = new Person(page, server);
		await ada.open('deck.slides', 'Ada');
		await page.waitForFunction(() => 'SlideShow' in window);
		const isOnGpu = await page.evaluate(async (fromObjects) => {
			const { LayersCompositor, VectorCompositor, MetaPresentation } = window.SlideShow;
			const Compositor = fromObjects ? VectorCompositor : LayersCompositor;
			// Listens before it asks, so the answer can't be missed.
			const info = await new Promise<PresentationInfo>((resolve) => {
				app.map.once('presentationinfo', resolve);
				app.socket.sendMessage('getpresentationinfo');
			});
			const compositor = new Compositor({ _checkAlreadyPresenting: () => true });
			window.compositor = compositor;
			compositor.setMetaPresentation(new MetaPresentation(info, () => undefined, {}));
			compositor.onUpdatePresentationInfo();
			// The slide has to be fetched before its transition is reported as over.
			await new Promise<void>((resolve) => compositor.fetchAndRun(0, resolve));
			compositor.notifyTransitionEnd(info.slides[0].hash);
			// Without a renderer context the comparison is with undefined and gives false, which
			// counts as not drawn by the graphics card.
			return compositor.getLayerRendererContext()?.is2dGl() === false;
		}, fromObjects);
		expect(isOnGpu).toBe(withGpu);
		await expect.poll(() => seen(page, places, true)).toEqual(looks);
	});
}
