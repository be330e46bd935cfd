/** What moves on the slides of a show. */

import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Locator } from '@playwright/test';
import { USUAL_SIZE as SLIDE } from '../server/slides/size';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';
import { Writer } from './Writer';

declare const app: AppState;

const size = { width: 1280, height: 720 };
// The window has the proportions of the slide, so the show fills it without bars. `onScreen`
// depends on that.
test.use({ viewport: size, screen: size });

/** The sun comes, and goes to the right. The lamp turns orange when somebody clicks on its switch. */
const DECK = `# One
--- objects
{"id":2,"kind":"text"}
{"id":3,"kind":"shape","name":"<b>Sun</b>","shape":"BasicShapes.rectangle","transform":[2000,0,0,2000,1000,3000],"fill":{"color":"#ff0000"}}
{"id":4,"kind":"shape","name":"Lamp","shape":"BasicShapes.rectangle","transform":[1000,0,0,1000,9000,3000],"fill":{"color":"#0000ff"}}
{"id":5,"kind":"shape","name":"Switch","shape":"BasicShapes.rectangle","transform":[1000,0,0,1000,11000,3000],"fill":{"color":"#00ff00"}}
--- effects
{"object":3,"kind":"appear"}
{"object":3,"kind":"motion","duration":0.3,"path":[{"closed":false,"points":[{"x":0,"y":0},{"x":4000,"y":0}]}]}
{"object":4,"kind":"color","duration":0.3,"start":5}
---
# Two`;

/**
 * Middles of the shapes in `DECK`, in its units. The sun is 2000 wide at (1000, 3000), so its
 * middle is (2000, 4000), and the motion by 4000 takes it to (6000, 4000).
 */
const places = {
	left: [2000, 4000],
	right: [6000, 4000],
	lamp: [9500, 3500],
	switch: [11500, 3500],
} as const;

/**
 * Height is scaled by the widths as well, and no margin is added. This holds only while the slide
 * fills the window.
 */
const onScreen = (place: keyof typeof places) =>
	places[place].map((part) => (part * size.width) / SLIDE.width) as [x: number, y: number];

/** As when the machine has slept. */
const loseGraphicsCard = (canvas: Locator) =>
	canvas.evaluate(async (canvas: HTMLCanvasElement) => {
		// Asking again for the kind of context that a canvas already has returns that same
		// context, so this reaches the one the show draws with.
		const card = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!;
		const isLost = new Promise((lost) => canvas.addEventListener('webglcontextlost', lost));
		card.loseContext();
		await isLost;
		// A context can be restored only after its loss has been handled, so this waits until all
		// listeners of the event have run. Nobody waits for the return here; the polls that follow
		// do.
		setTimeout(() => card.restoreContext());
	});

for (const [road, parameters] of [
	['their objects', ''],
	['pictures of the server', '&vector=false'],
]) {
	test(`effects on slides from ${road} are stepped through, on and back, in each show`, async ({
		page,
		server,
	}) => {
		await server.write(DECK, 'deck.slides');
		const ada = new Person(page, server);
		await ada.open('deck.slides', 'Ada', parameters);
		const canvas = page.locator('#slideshow-canvas');
		/** Where the sun is, and the colour of the lamp. */
		const look = async () => {
			const context = createCanvas(size.width, size.height).getContext('2d');
			context.drawImage(await loadImage(await page.screenshot()), 0, 0);
			const colorOf = (place: keyof typeof places) => {
				const [red, green, blue] = context.getImageData(...onScreen(place), 1, 1).data;
				// Each channel is rounded to one hex digit, as 255 / 17 = 15 gives "f" and 238 /
				// 17 = 14 gives "e". Differences of up to 8 from such a value vanish, so slightly
				// different renderings compare equal.
				return `#${[red, green, blue].map((part) => Math.round(part / 17).toString(16)).join('')}`;
			};
			return [colorOf('left'), colorOf('right'), colorOf('lamp')].join(' ');
		};
		// Polls because the effects take 0.3 seconds, and colours on the way there may be seen
		// first.
		const shows = (colors: string) => expect.poll(look).toBe(colors);

		// The second round must begin without the sun and with a blue lamp again, so nothing may
		// stay from the first. `show` is also the switch for what is tried only once: the lost
		// graphics card and the accessibility scan.
		for (let show = 0; show < 2; show++) {
			await dispatch(page, 'present-in-window');
			await shows('#fff #fff #00f');
			await ada.press('Space');
			await shows('#f00 #fff #00f');
			// Where the pictures of the server come late, the name of the slide is said right behind it.
			if (!parameters) await expect(canvas).toHaveText('Animation: Appear, <b>Sun</b>');
			await ada.press('Space');
			await shows('#fff #f00 #00f');
			if (show) await loseGraphicsCard(canvas);
			await shows('#fff #f00 #00f');
			// The colour effect starts by a click on object 5 and not in the sequence that Space
			// steps through.
			await page.mouse.click(...onScreen('switch'));
			await shows('#fff #f00 #e71');
			await ada.press('b');
			await shows('#000 #000 #000');
			// Together the two presses end the black screen and take back the lamp's colour. The
			// next two take back the motion and the appearance of the sun.
			await ada.press('ArrowLeft', 'ArrowLeft');
			await shows('#fff #f00 #00f');
			await ada.press('ArrowLeft', 'ArrowLeft');
			await shows('#fff #fff #00f');
			await ada.press('2', 'Enter');
			await shows('#fff #fff #fff');
			await ada.press('Backspace');
			// Coming back from the second slide shows the first with its sequence done, the sun at
			// the right. The lamp is blue, as its effect waits for a click of its own.
			await shows('#fff #f00 #00f');
			if (show) expect(await accessibilityFindings(page, '#presenter-container')).toEqual([]);
			await ada.press('Escape');
			await expect(canvas).toHaveCount(0);
		}
	});
}

test('points come one by one also while somebody writes in them', async ({ page, server }) => {
	await server.write('--- animation=appear\n# One\na\nb', 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	await dispatch(page, 'present-in-window');
	/** How many lines of text there are beside the blue edge of the slide. */
	const lines = async () => {
		const context = createCanvas(size.width, size.height).getContext('2d');
		context.drawImage(await loadImage(await page.screenshot()), 0, 0);
		// Starts at 40 to leave out the blue edge: any channel below 100 counts as ink, so the
		// edge would fill every row.
		const { data, width, height } = context.getImageData(40, 0, 100, size.height / 2);
		const hasInk = Array.from({ length: height }, (_, row) =>
			data.subarray(row * width * 4, (row + 1) * width * 4).some((part) => part < 100),
		);
		// Counts the rows where ink begins. Rows of none, ink, ink, none, ink make two lines.
		return hasInk.filter((ink, row) => ink && !hasInk[row - 1]).length;
	};
	await expect(page.locator('#slideshow-canvas')).toHaveText(/Last Slide|One/);
	await expect.poll(lines).toBe(1);
	await ada.press('Space');
	await expect.poll(lines).toBe(2);

	const bob = await Writer.join(server.address, 'deck.slides', 'Bob');
	await bob.type('N');
	await bob.press('Control+End');
	await bob.type('\nnew');
	const points = () =>
		page.evaluate(() => {
			const { animations } = app.map.slideShowPresenter!._slideShowHandler;
			return animations?.getAnimatedElementMap().size;
		});
	// Bob's new line makes a third point beside "a" and "b". Only when the running show knows it
	// may the stepping go on, or Space could come too early.
	await expect.poll(points).toBe(3);
	// The title and "a" are still all that is shown after the change: what Bob writes neither
	// reveals a point nor hides one. Each Space then brings one more.
	for (const shown of [2, 3, 4]) {
		await expect.poll(lines).toBe(shown);
		await ada.press('Space');
	}
	bob.leave();
});
