/** Shows that draw their slides from the objects on them. */

import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Page } from '@playwright/test';
import type { Slide } from '../server/slides/Slide';
import type { SlidesDocument } from '../server/slides/SlidesDocument';
import type { AppState } from '../src/core/app';
import type { SlideShowPresenter } from '../src/slideshow/presenter/SlideShowPresenter';
import { dispatch, expect, Person, test } from './editor';
import { Writer } from './Writer';

/**
 * Stands for the global of the page, within `page.evaluate` only.
 */
declare const app: AppState;

/**
 * The show fills the window, so a screenshot and the server's drawing have the same 1280 × 720
 * pixels and can be compared one by one.
 */
const size = { width: 1280, height: 720 };
test.use({ viewport: size, screen: size });

/** Of the show that is on: the slide that it shows, and how many it knows of. */
const stateOf = (page: Page) =>
	page.evaluate(() => {
		// Both values are undefined while no show is on, which polling takes as "not yet".
		const presenter = app.map.slideShowPresenter as SlideShowPresenter | undefined;
		return [presenter?._slideShowNavigator.currentSlideIndex, presenter?._getSlidesCount()];
	});

/** The part of the pixels in which the screen isn't what the server draws, beyond what letters differ by. */
async function difference(page: Page, slide: Slide): Promise<number> {
	const { width, height } = size;
	const [shown, own] = [0, 1].map(() => createCanvas(width, height).getContext('2d'));
	// The navigation of the show isn't part of a slide, and the server doesn't draw it.
	const style = '.slideshow-nav-container { display: none !important }';
	shown.drawImage(await loadImage(await page.screenshot({ style })), 0, 0);
	slide.paint(own, width / slide.width);
	const [one, other] = [shown, own].map((context) => context.getImageData(0, 0, width, height).data);
	let different = 0;
	// Four bytes for each pixel, of which the alpha is left out. One channel that is off by more
	// than 64 is enough: 200 against 130 counts, 200 against 140 doesn't.
	for (let i = 0; i < one.length; i += 4) {
		if ([0, 1, 2].some((channel) => Math.abs(one[i + channel] - other[i + channel]) > 64)) different++;
	}
	return different / (width * height);
}

test('slides look as the server draws them, also while somebody changes them', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	// The server's own document and not a copy of its text, so `looksRight` compares with the
	// slides as they are after Bob's changes.
	const document = server.documentAt('shapes.slides') as SlidesDocument;
	const looksRight = async (index: number) => {
		// The show must know of the right number of slides before the picture is worth comparing.
		await expect.poll(() => stateOf(page)).toEqual([index, document.slides.length]);
		const slide = document.slides[index];
		// A film shows its first picture, where the server draws a sign.
		const hasFilm = slide.objects.objects.some(({ fields }) => fields.kind === 'media');
		// 0.001 of 1280 × 720 is some 920 pixels.
		await expect.poll(() => difference(page, slide)).toBeLessThan(hasFilm ? 0.07 : 0.001);
	};
	await dispatch(page, 'present-in-window');
	for (const index of document.slides.keys()) {
		await looksRight(index);
		await ada.press('Space');
	}
	// The last Space has led on from the last slide, and Home has to find the way back from there.
	await ada.press('Home');
	await looksRight(0);
	const framesAtRest = await page.evaluate(async () => {
		let frames = 0;
		app.map.on('newslideshowframe', () => frames++);
		await new Promise((passed) => setTimeout(passed, 300));
		return frames;
	});
	// A show with nothing moving must not keep drawing.
	expect(framesAtRest).toBe(0);

	const bob = await Writer.join(server.address, 'shapes.slides', 'Bob');
	await bob.type(' galore');
	// Bob writes at the end of the first title, on the slide that Ada is showing.
	expect(document.slides[0].text.paragraphs[0].text).toBe('Fills galore');
	await looksRight(0);
	await bob.run('.vyx:InsertPage');
	// The new slide goes in behind the one on show: the count grows and Ada's place stays.
	await expect.poll(() => stateOf(page)).toEqual([0, document.slides.length]);
	await ada.press('Space');
	await looksRight(1);
	await ada.press('Space');
	await looksRight(2);
	await bob.run('.vyx:DeletePage');
	// Bob deletes the slide he has added. Ada was on the third slide, which is now the second, so
	// her number falls from 2 to 1 while she keeps looking at the same slide.
	await looksRight(1);
	await ada.press('Backspace');
	await looksRight(0);
	bob.leave();
});
