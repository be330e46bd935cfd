/** The transition in which what two slides have in common moves to its new place. */

import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { AppState } from '../src/core/app';
import type { SlideShowPresenter } from '../src/slideshow/presenter/SlideShowPresenter';
import { dispatch, expect, Person, test } from './editor';

/**
 * Exists in the browser only, so it is used within `page.evaluate`.
 */
declare const app: AppState;

const size = { width: 1280, height: 720 };
test.use({ viewport: size, screen: size });

/**
 * The id, name and word of a box are what can be the same on two slides, while its place and width
 * may differ.
 */
const box = (id: number, x: number, y: number, width: number, color: string, word: string) =>
	JSON.stringify({
		...{ id, name: color, kind: 'shape', shape: 'BasicShapes.rectangle' },
		...{ transform: [width, 0, 0, 1800, x, y], fill: { color }, text: { paragraphs: [word] } },
	});

/**
 * Box 3 is on both slides, moved from 1000 to 9000 and widened from 2000 to 6000. Box 4 is on the
 * first one only, so it can't glide and has to fade.
 */
const DECK = `---
--- objects
{"id":2,"kind":"text"}
${box(3, 1000, 1000, 2000, '#ffcc00', 'Tide')}
${box(4, 1000, 6000, 2000, '#00cc88', 'Ebb')}
--- transition=morph duration=0.5
--- objects
{"id":2,"kind":"text"}
${box(3, 9000, 1000, 6000, '#ffcc00', 'Tide')}
`;

test('what two slides share glides from its old place to the new one, and the rest fades', async ({
	page,
	server,
}) => {
	await server.write(DECK, 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	await dispatch(page, 'present-in-window');
	const shown = () =>
		page.evaluate(() => {
			const presenter = app.map.slideShowPresenter as SlideShowPresenter | undefined;
			// While a transition runs the answer is -1, so polling for a slide number also waits
			// until the movement is over.
			const isMoving = presenter?._slideShowHandler.isTransitionPlaying();
			return isMoving ? -1 : presenter?._slideShowNavigator.currentSlideIndex;
		});
	await expect.poll(shown).toBe(0);

	/** At places in twips. Single moments don't depend on how fast the machine draws. */
	const colorsAt = async (time: number) => {
		const address = await page.evaluate((time) => {
			const presenter = app.map.slideShowPresenter as SlideShowPresenter;
			const { _context: context } = presenter._slideRenderer!;
			// Draws the moment between slides 0 and 1 directly, with 0 as the start and 1 as the
			// end, and reads the canvas in the same call, before another frame can replace it.
			presenter._slideCompositor!.drawMorphFrame(context, 0, 1, time);
			return presenter._slideShowCanvas!.toDataURL();
		}, time);
		const context = createCanvas(size.width, size.height).getContext('2d');
		context.drawImage(await loadImage(address), 0, 0);
		// Three places along the path of the yellow box and one in the green box. Twips are scaled
		// to pixels: 1500 of 15840 is pixel 121 of 1280.
		return [1500, 7000, 14500, 2500].map((x, i) => {
			const y = i < 3 ? 2500 : 7500;
			const { data } = context.getImageData((x * size.width) / 15840, (y * size.height) / 8910, 1, 1);
			return `#${Buffer.from(data.subarray(0, 3)).toString('hex')}`;
		});
	};
	const [white, yellow] = ['#ffffff', '#ffcc00'];
	await expect.poll(() => colorsAt(0)).toEqual([yellow, white, white, '#00cc88']);
	// Halfway, the yellow box starts at 5000 and is 4000 wide, so it covers 7000 but neither 1500
	// nor 14500. Green mixed half with white is 127.5, 229.5, 195.5, and either rounding will do.
	expect(await colorsAt(0.5)).toEqual([white, yellow, white, expect.stringMatching(/^#(7f|80)e[56]c[34]$/)]);
	expect(await colorsAt(1)).toEqual([white, white, yellow, white]);

	await ada.press('Space');
	// The real transition has to run too and come to its end on the second slide.
	await expect.poll(shown).toBe(1);
});
