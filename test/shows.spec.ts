/** What people do while a presentation is shown live. */

import type { Page, WebSocketRoute } from '@playwright/test';
import type { AppState } from '../src/core/app';
import type { SlideShowPresenter } from '../src/slideshow/presenter/SlideShowPresenter';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

declare const app: AppState;

/**
 * The dialog is looked up by its role and name each time it is used, so the same call works
 * before, during and after a show.
 */
const screenOf = (page: Page) => page.getByRole('dialog', { name: 'Slide Show' });

/** Its index among all slides, or "end" behind the last one; nothing until the first one shows. */
const shownOn = (page: Page) => () =>
	page.evaluate(() => {
		// The end text is asked for first: while it is up the answer is "end", whatever index the
		// navigator still holds. Without a presenter both chains give undefined. A function comes
		// back instead of a value so that expect.poll can ask again and again.
		const presenter = app.map.slideShowPresenter as SlideShowPresenter | undefined;
		return presenter?._endText ? 'end' : presenter?._slideShowNavigator.currentSlideIndex;
	});

test('a show leads through the slides that it has, and whoever was writing goes on at its end', async ({
	page,
	server,
}) => {
	// A header stands before the slide that it describes: index 0 is One, index 1 the hidden Two,
	// and index 2 Three, which comes in by a wipe. The duration of 60 keeps that wipe running
	// while the next keys are pressed.
	await server.write('# One\n--- hidden\n# Two\n--- transition=wipe duration=60\n# Three', 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	const shown = shownOn(page);
	const theme = () => page.evaluate(() => document.documentElement.dataset.theme);
	const isFull = () => page.evaluate(() => document.fullscreenElement !== null);
	// The page is made dark so that the light theme during the show, and the dark one after it,
	// can be told from a theme that didn't change.
	await dispatch(page, 'toggledarktheme');
	await ada.clickPage(1500, 1000, { clickCount: 2 });
	await ada.settled();
	// The cursor goes behind "One" and an A is written there. The B typed after the show has to
	// follow it, which gives "OneAB" in the file.
	await ada.press('End');
	await ada.type('A');

	await ada.press('F5');
	await expect.poll(shown).toBe(0);
	expect([await isFull(), await theme()]).toEqual([true, 'light']);
	// Not for the text below, nor for the browser.
	await ada.press('x', 'F5', 'Space');
	// Had x or F5 done anything here, the index would differ or the page would have been reloaded.
	// Space alone leads from 0 to 2, past the hidden slide 1.
	await expect.poll(shown).toBe(2);
	// The slide is still on its way: a step back takes it back, and a step on shows it.
	await ada.press('ArrowLeft');
	await expect.poll(shown).toBe(0);
	await ada.press('ArrowRight');
	await expect.poll(shown).toBe(2);
	// Two steps are needed: the first ends the wipe that is still running, the second goes behind
	// the last slide.
	await ada.press('ArrowRight', 'ArrowRight');
	await expect.poll(shown).toBe('end');
	await expect(page.locator('#slideshow-canvas')).toHaveText('Click to exit presentation...');
	// From the end text a step back leads to the last slide, index 2. No wipe has to be cut short
	// this time, so one click reaches the end again and a second one closes the show.
	await ada.press('Backspace');
	await expect.poll(shown).toBe(2);
	expect(await accessibilityFindings(page, '#presenter-container')).toEqual([]);
	await screenOf(page).click();
	await expect.poll(shown).toBe('end');
	await screenOf(page).click();
	await expect(screenOf(page)).toBeHidden();
	expect([await isFull(), await theme()]).toEqual([false, 'dark']);
	// Nothing is clicked before this, so the letter reaches the text only if the focus and the
	// cursor are back where they were.
	await ada.type('B');

	// From the slide that is edited; the browser has a way of its own out of it.
	await page.evaluate(() => app.map.setPart(2));
	// Indexes start at 0, so part 2 is Three, and the show has to begin there and not at the first
	// slide.
	await ada.press('Shift+F5');
	await expect.poll(shown).toBe(2);
	// Fullscreen is awaited because exitFullscreen rejects while no element is fullscreen.
	await expect.poll(isFull).toBe(true);
	await page.evaluate(() => document.exitFullscreen());
	await expect(screenOf(page)).toBeHidden();
	await expect.poll(() => server.read('deck.slides')).toContain('# OneAB\n');

	// Some desktop apps have a window for it.
	await page.evaluate(() => Object.assign(window, { ThisIsTheQtApp: true, origOpen: window.open }));
	// The wait starts before the key is pressed, or a window that opens quickly would be missed.
	const opening = page.waitForEvent('popup');
	await ada.press('F5');
	const other = await opening;
	await expect.poll(shown).toBe(0);
	// The key goes to the new window, but the index is still read in the page that opened it,
	// where the presenter lives.
	await other.keyboard.press('Space');
	await expect.poll(shown).toBe(2);
	await other.close();
	await expect(page.getByText('Presenting in another window')).toBeHidden();
	// With the window closed there is neither an end text nor an index, so the answer is
	// undefined, as it was before the first show.
	expect(await shown()).toBeUndefined();
});

test('a show stays at its slide whatever others do to the slides, and goes on when the line has dropped', async ({
	page,
	context,
	server,
}) => {
	await server.write('# One\n---\n# Two\n---\n# Three\n---\n# Four', 'deck.slides');
	// This holds the latest connection of Ada's page: it is replaced whenever the page connects
	// anew.
	let line: WebSocketRoute | undefined;
	let isDown = false;
	// A route takes hold of sockets that are opened after it is set, so it has to come before the
	// document is opened. It belongs to Ada's page, and Bob's connection stays up throughout.
	await page.routeWebSocket(/ws/, (client) => {
		line = client;
		// While the line is down, new attempts are closed at once, so the page can't reconnect
		// before the keys have been pressed.
		if (isDown) void client.close();
		else client.connectToServer();
	});
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	const bob = new Person(await context.newPage(), server);
	await bob.open('deck.slides', 'Bob');
	// Bob goes to the first slide before the command, so that it changes the deck ahead of the
	// slide that Ada shows.
	const changeFirst = (command: string) =>
		bob.page.evaluate((command) => {
			app.map.setPart(0);
			app.map.sendVyxCommand(command);
		}, command);
	const shown = shownOn(page);
	// Bob's page was opened last and may lie in front of Ada's.
	await page.bringToFront();
	await dispatch(page, 'present-in-window');
	await expect.poll(shown).toBe(0);
	await ada.press('Space');
	await expect.poll(shown).toBe(1);
	await changeFirst('.vyx:InsertPage');
	// The new slide lands between One and Two, which moves Two from index 1 to 2. The show stays
	// with the slide and not with the number, and the deletion then brings it back to 1.
	await expect.poll(shown).toBe(2);
	await changeFirst('.vyx:DeletePage');
	await expect.poll(shown).toBe(1);

	isDown = true;
	// The two steps are taken without a connection, and new attempts are let through after them.
	// From index 1 they have to lead to 3, so neither of them may get lost.
	await line!.close({ code: 4000 });
	await ada.press('Space', 'Space');
	isDown = false;
	await expect.poll(shown).toBe(3);

	await bob.page.evaluate(() =>
		app.map.sendVyxCommand('.vyx:SlideShowSettings?IsEndless:boolean=true&Pause:long=1'),
	);
	// The setting comes from Bob, so its arrival also shows that Ada is connected again. The next
	// step has to wait for it, or it could still lead to the end text.
	await expect
		.poll(() =>
			page.evaluate(() => (app.map.slideShowPresenter as SlideShowPresenter)._presentationInfo?.isEndless),
		)
		.toBe(true);
	// It is there for no longer than the pause.
	const pause = page.waitForFunction(
		(text) => document.querySelector('#slideshow-canvas')?.textContent === text,
		'Pause... ( 1 )',
	);
	// Index 3 is the last slide: the step leads to the pause and from there to index 0. The wait
	// for the pause text has begun already, because the text may be gone before a later look.
	await ada.press('Space');
	await pause;
	await expect.poll(shown).toBe(0);
	await ada.press('Escape');
	await expect(screenOf(page)).toBeHidden();
	// The pause of 1 is written as repeat=1 in the header of the first slide, at the very start of
	// the file.
	await expect.poll(() => server.read('deck.slides')).toMatch(/^--- repeat=1\n/);
});

test('twenty shows leave nothing behind', async ({ page, context, server }) => {
	// Each show ends in the middle of its transition.
	await server.write('# One\n--- transition=fade\n# Two', 'deck.slides');
	// WebGL reports a wrong call by a console message and throws nothing, so the messages are
	// gathered here and compared at the end.
	const misuses: string[] = [];
	page.on('console', (message) => {
		if (message.text().includes('INVALID_OPERATION')) misuses.push(message.text());
	});
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	await page.evaluate(() => {
		// Weak references let the contexts be collected as usual. A plain list would itself keep
		// them alive and spoil the count.
		const made: WeakRef<WebGL2RenderingContext>[] = [];
		let frames = 0;
		// A context can be asked of a canvas in the page or of an offscreen one, so both
		// prototypes are wrapped, and this has to happen before the first show.
		for (const { prototype } of [HTMLCanvasElement, OffscreenCanvas]) {
			const getContext = prototype.getContext as (...asked: unknown[]) => WebGL2RenderingContext;
			prototype.getContext = function (this: object, ...asked: unknown[]) {
				const drawing = getContext.apply(this, asked);
				if (drawing && asked[0] === 'webgl2') made.push(new WeakRef(drawing));
				return drawing;
			} as never;
		}
		const { requestAnimationFrame } = window;
		// Each request is counted and passed on, so animations run as before.
		window.requestAnimationFrame = (run) => {
			frames++;
			return requestAnimationFrame(run);
		};
		Object.assign(window, {
			leftOvers: async () => {
				// The count starts anew and 300 ms pass: a loop that still asks for frames after
				// the shows makes it greater than 0.
				frames = 0;
				await new Promise((passed) => setTimeout(passed, 300));
				// A collected context gives undefined and a lost one gives true, so what counts is
				// a context that is still there and still usable.
				const contexts = made.filter((drawing) => drawing.deref()?.isContextLost() === false).length;
				return { contexts, frames, isWatching: app.timerRegistry.names.includes('slideshowwindowclose') };
			},
		});
	});
	const browser = await context.newCDPSession(page);
	await browser.send('Performance.enable');
	const listeners = async () => {
		// Listeners on objects that nobody reaches any more count until they are collected, so
		// garbage goes first.
		await browser.send('HeapProfiler.collectGarbage');
		const { metrics } = await browser.send('Performance.getMetrics');
		return metrics.find(({ name }) => name === 'JSEventListeners')!.value;
	};
	const show = async () => {
		await dispatch(page, 'present-in-window');
		// The short interval notices the first slide early. Space then starts the fade, and Escape
		// follows at once to end the show in the middle of it.
		await expect.poll(shownOn(page), { intervals: [20] }).toBe(0);
		await ada.press('Space', 'Escape');
	};
	// One show runs before the count is taken, so that what is set up once and kept doesn't look
	// like a leftover.
	await show();
	// Parts of the page that come late have listeners, too.
	let before: number;
	// The block is repeated until two counts a second apart are equal; the last one is what the
	// twenty shows are measured against.
	await expect(async () => {
		before = await listeners();
		await page.waitForTimeout(1000);
		expect(await listeners()).toBe(before);
	}).toPass();
	for (let i = 0; i < 20; i++) await show();
	const leftOvers = () => page.evaluate(() => (window as unknown as { leftOvers(): unknown }).leftOvers());
	expect(await leftOvers()).toEqual({ contexts: 0, frames: 0, isWatching: false });
	expect(misuses).toEqual([]);
	// The count is polled because clearing up may take a moment, and a lower one is fine.
	await expect.poll(listeners).toBeLessThanOrEqual(before!);
});
