/** What shows get from the server: slides put together from its pictures look as it draws them itself. */

import { type Canvas, createCanvas, loadImage } from '@napi-rs/canvas';
import type { Page } from '@playwright/test';
import type { Slide } from '../server/slides/Slide';
import type { SlidesDocument } from '../server/slides/SlidesDocument';
import type { AppState } from '../src/core/app';
import type { PresentationInfo } from '../src/protocol/slides/show';
import { expect, Person, test } from './editor';

/**
 * Green with a yellow quarter at the upper left, so that a picture drawn mirrored, turned or
 * shifted would differ from the right one.
 */
const canvas = createCanvas(64, 36);
const context = canvas.getContext('2d');
context.fillStyle = '#208040';
context.fillRect(0, 0, 64, 36);
context.fillStyle = '#f0c000';
context.fillRect(0, 0, 32, 18);
const photo = canvas.toDataURL();

/**
 * Half transparent, so its colour depends on what has been drawn below it and on how the two are
 * blended. It gets its place where it is used.
 */
const veil = {
	id: 9,
	kind: 'shape',
	shape: 'BasicShapes.ellipse',
	fill: { color: '#c02050', transparency: 0.5 },
};
/** Turns the colours of all that lies below. */
const negative = {
	id: 10,
	kind: 'shape',
	transform: [3000, 0, 0, 3000, 6000, 900],
	primitives: [
		{
			type: 'invert',
			children: [{ type: 'filledRectangle', bounds: [6000, 900, 9000, 3900], color: '#ffffff' }],
		},
	],
};
/**
 * Each object is one line of JSON. The ellipse is 6000 wide and 5000 high, with its corner at
 * 4000, 2500.
 */
const objects = `--- objects
{"id":2,"kind":"text"}
${JSON.stringify({ ...veil, transform: [6000, 0, 0, 5000, 4000, 2500] })}`;
/**
 * The inverting square comes last, since it works on what lies below. It reaches from 900 down to
 * 3900 and the ellipse starts at 2500, so it turns colours of the background and of the ellipse.
 */
const changing = `${objects}
${JSON.stringify(negative)}`;

/**
 * The slides differ in what makes up their layers: footer, objects, a hidden master, a picture as
 * background, a hidden slide and one with nothing on it. Values are percent-encoded because spaces
 * separate the settings.
 */
const DECK = `--- footer=The%20harbour%20office
# Where we stand
The tower is dry again, and the stairs are safe.
${objects}
---
# No text below
--- master=hidden footer=Unseen
# Nothing beside the text
--- background=${photo} footer=On%20a%20photo
# A background of its own
${changing}
--- hidden
# Left out
---`;

/** As a show does: each slide in its turn, and back to the first. */
const composeAll = (page: Page) =>
	page.evaluate(async () => {
		const { app, SlideShow } = window as unknown as { app: AppState } & Window;
		const info = await new Promise<PresentationInfo>((resolve) => {
			// The listener has to be there before the question is sent, or a quick answer would be
			// missed and the promise would never resolve.
			app.map.once('presentationinfo', resolve);
			app.socket.sendMessage('getpresentationinfo');
		});
		// In place of a presenter it gets an object with the one method it asks for, so no show
		// has to be running.
		const compositor = new SlideShow.LayersCompositor({ _checkAlreadyPresenting: () => true });
		compositor.setMetaPresentation(new SlideShow.MetaPresentation(info, () => undefined, {}));
		compositor.onUpdatePresentationInfo();
		const pictures: string[] = [];
		// The first slide comes twice, the second time after all the others, which shows whether
		// what was kept from them spoils it.
		for (const index of [...info.slides.keys(), 0]) {
			// One at a time: the picture of a slide is taken before the next one is fetched.
			await new Promise<void>((resolve) => compositor.fetchAndRun(index, resolve));
			const canvas = document.createElement('canvas');
			[canvas.width, canvas.height] = compositor.getCanvasSize();
			canvas.getContext('2d')!.drawImage(compositor.getSlide(index)!, 0, 0);
			// Only values that can be serialized leave the page, so each canvas is turned into a
			// data address.
			pictures.push(canvas.toDataURL());
		}
		const isOnGpu = !compositor.getLayerRendererContext()!.is2dGl();
		compositor.deleteResources();
		return { pictures, isOnGpu };
	});

const pixelsOf = (canvas: Canvas) =>
	canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height).data;

/** The largest difference of any channel of any pixel. */
async function difference(address: string, slide: Slide): Promise<number> {
	const image = await loadImage(address);
	const [shown, own] = [0, 1].map(() => createCanvas(image.width, image.height));
	shown.getContext('2d').drawImage(image, 0, 0);
	// The server's slide is painted at the size of the picture it is compared with; the scale is
	// pixels for each unit of the slide's width.
	slide.paint(own.getContext('2d'), image.width / slide.width);
	const expected = pixelsOf(own);
	// A single bad channel decides: if one is 120 where 115 is expected and the rest agree, the
	// result is 5.
	return pixelsOf(shown).reduce((most, value, i) => Math.max(most, Math.abs(value - expected[i])), 0);
}

for (const withGpu of [true, false]) {
	const how = withGpu ? 'with a graphics card' : 'without one';
	test(`slides of a show look as the server draws them, ${how}`, async ({ page, server }) => {
		await server.write(DECK, 'deck.slides');
		if (!withGpu) {
			// Runs before the page's own scripts, so the show finds no WebGL 2 when it first asks
			// and has to draw in 2D. Other kinds of context still come from the real method.
			await page.addInitScript(() => {
				const { getContext } = OffscreenCanvas.prototype;
				OffscreenCanvas.prototype.getContext = function (
					this: OffscreenCanvas,
					kind: string,
					...rest: unknown[]
				) {
					return kind === 'webgl2' ? null : getContext.apply(this, [kind, ...rest] as never);
				} as typeof getContext;
			});
		}
		const ada = new Person(page, server);
		await ada.open('deck.slides', 'Ada');
		await page.waitForFunction(() => 'SlideShow' in window);
		const { pictures, isOnGpu } = await composeAll(page);
		// Makes sure that the slides were drawn in the way the title says, and not by falling back
		// unnoticed.
		expect(isOnGpu).toBe(withGpu);
		const { slides } = server.documentAt('deck.slides') as SlidesDocument;
		expect(pictures).toHaveLength(slides.length + 1);
		// There is one picture more than slides; the remainder sends that last one back to the
		// first slide.
		const differences = pictures.map((picture, i) => difference(picture, slides[i % slides.length]));
		// Layers round what one picture rounds once.
		expect(Math.max(...(await Promise.all(differences)))).toBeLessThanOrEqual(2);
	});
}
