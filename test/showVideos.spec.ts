/** Videos in shows: on a slide, and behind several. */

import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import type { SlideShowPresenter } from '../src/slideshow/presenter/SlideShowPresenter';
import { dispatch, expect, Person, test } from './editor';
import { recordVideo } from './recordVideo';
import { Writer } from './Writer';

/**
 * Lives in the page; in the test only its type is known.
 */
declare const app: AppState;

/**
 * Gives back a function, which `expect.poll` can call again and again.
 */
const shownOn = (page: Page) => () =>
	page.evaluate(() => {
		const presenter = app.map.slideShowPresenter as SlideShowPresenter | undefined;
		return presenter?._slideShowNavigator.currentSlideIndex;
	});

/**
 * Expects a show to be on, unlike `shownOn`, which gives undefined without one.
 */
const slidesOn = (page: Page) => () =>
	page.evaluate(() => (app.map.slideShowPresenter as SlideShowPresenter)._getSlidesCount());

/** Red, green and blue at a place on the screen. */
async function colorAt(page: Page, x: number, y: number): Promise<number[]> {
	// A screenshot has what the browser really puts on the screen, video included. The page itself
	// then decodes that one pixel.
	const picture = await page.screenshot({ clip: { x, y, width: 1, height: 1 } });
	return page.evaluate(
		async (address) => {
			const image = new Image();
			image.src = address;
			// Without waiting for the decoding, an empty image would be drawn.
			await image.decode();
			const context = new OffscreenCanvas(1, 1).getContext('2d')!;
			context.drawImage(image, 0, 0);
			return [...context.getImageData(0, 0, 1, 1).data.subarray(0, 3)];
		},
		`data:image/png;base64,${picture.toString('base64')}`,
	);
}

/**
 * Leaves room for what video compression does to a colour: 235, 20, 10 is still red.
 */
const isRed = ([red, green, blue]: number[]) => red > 200 && green < 60 && blue < 60;

// Both tests run once for each way of drawing; the parameters are handed on when the deck is
// opened.
for (const parameters of ['', '&vector=false']) {
	const way = parameters ? 'from pictures of the server' : 'from objects';
	test(`a video behind all slides goes on from slide to slide, drawn ${way}`, async ({ page, server }) => {
		await server.write(
			'--- transition=fade duration=1\n# One\n--- transition=fade duration=1\n# Two\n---\n# Three',
			'deck.slides',
		);
		const ada = new Person(page, server);
		await ada.open('deck.slides', 'Ada', parameters);
		await ada.clickPage(1500, 1000);
		const file = await page.evaluate(recordVideo, '#ff0000');
		// The recording comes as a data address, and its bytes are what follows the first comma.
		const content = Buffer.from(file.slice(file.indexOf(',') + 1), 'base64');
		await page.getByRole('tab', { name: 'Design' }).click();
		// The wait has to begin before the click, or the chooser could open unnoticed. It is
		// awaited only afterwards.
		const chosen = page.waitForEvent('filechooser');
		await page.getByRole('button', { name: 'Background Video...' }).click();
		await (await chosen).setFiles({ name: 'sea.webm', mimeType: 'video/webm', buffer: content });
		// The video belongs to the master, so it lies behind every slide. The show starts only
		// when the server has it.
		await expect.poll(() => server.read('deck.slides')).toContain('--- master\n');
		await dispatch(page, 'present-in-window');
		await expect.poll(shownOn(page)).toBe(0);
		const { width, height } = page.viewportSize()!;
		// In the middle near the lower edge, away from the titles, so only the background is seen
		// there.
		const color = () => colorAt(page, width / 2, height - 60);
		await expect.poll(async () => isRed(await color())).toBe(true);
		await ada.press('Space');
		await expect.poll(shownOn(page)).toBe(1);
		// Not polled: the video has to be there when the next slide is, and waiting would hide
		// that it had gone and come back.
		expect(isRed(await color())).toBe(true);
		await ada.press('End');
		await expect.poll(shownOn(page)).toBe(2);
		await expect.poll(async () => isRed(await color())).toBe(true);
	});

	test(`a video on a slide plays by a click, whatever others do, and any other click leads on, drawn ${way}`, async ({
		page,
		server,
	}) => {
		// This deck only provides an open page in which to record; the recording then becomes part
		// of the text of the real one.
		await server.write('# Empty', 'empty.slides');
		const ada = new Person(page, server);
		await ada.open('empty.slides', 'Ada');
		await ada.clickPage(1500, 1000);
		const file = await page.evaluate(recordVideo, '#ff0000');
		// Half as wide and half as high as the slide and set in its middle, which leaves room
		// around it for the other click.
		const video = {
			...{ id: 5, kind: 'media', transform: [7920, 0, 0, 4455, 3960, 2227] },
			media: { file, mimeType: 'video/webm' },
		};
		await server.write(
			`# A video\n--- objects\n{"id":2,"kind":"text"}\n${JSON.stringify(video)}\n---\n# Two`,
			'deck.slides',
		);
		await ada.open('deck.slides', 'Ada', parameters);
		await dispatch(page, 'present-in-window');
		await expect.poll(shownOn(page)).toBe(0);
		const { width, height } = page.viewportSize()!;
		// Within the video, but beside the place that is clicked.
		const color = () => colorAt(page, width / 2 - 100, height / 2);
		// The video doesn't start by itself.
		expect(isRed(await color())).toBe(false);
		await page.mouse.click(width / 2, height / 2);
		await expect.poll(async () => isRed(await color())).toBe(true);
		const isSame = () =>
			page.evaluate(() => {
				const { _slideCompositor, _presentationInfo } = app.map.slideShowPresenter as SlideShowPresenter;
				const { hash, videos } = _presentationInfo!.slides[0];
				const { videoElement } = _slideCompositor!.getVideoRenderer(hash, videos![0])!.info!;
				// The first call finds no mark and leaves one. A later call finds it only on the
				// very same element; a new element would have none and would start the film again.
				const isKnown = videoElement.title === 'known';
				videoElement.title = 'known';
				return isKnown;
			});
		expect(await isSame()).toBe(false);
		const bob = await Writer.join(server.address, 'deck.slides', 'Bob');
		await bob.run('.vyx:InsertPage');
		await expect.poll(slidesOn(page)).toBe(3);
		// Bob's new slide changes the count from two to three but neither the slide on show nor
		// the element that is playing.
		expect([await isSame(), await shownOn(page)()]).toEqual([true, 0]);
		bob.leave();
		// Near the upper right corner, outside the video, where a click means the next slide.
		await page.mouse.click(width - 60, 60);
		await expect.poll(shownOn(page)).toBe(1);
	});
}
