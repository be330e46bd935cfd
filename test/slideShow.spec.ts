/** People give a talk from a file, as servers do it that don't describe slides: on the whole screen, and in a window. */

import type { Locator } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { dispatch, expect, Person, test } from './editor';

/** To another page, to the last slide, and one that nobody should follow. */
const LINKS = ['https://a.example/?a=1&b="2"', '#end', 'javascript:alert(1)']
	.map((link, i) => ({ id: i + 3, kind: 'shape', transform: [2000, 0, 0, 2000, 2500 * i, 6000], link }))
	.map((object) => JSON.stringify(object));
/**
 * The slides are First, Second, Hidden and Last, with indexes 0 to 3. The link "#end" leads to the
 * last one by its id, and the objects on the first slide stand side by side, 2500 apart.
 */
const DECK = `# First\nHello\n--- objects\n{"id":2,"kind":"text"}\n${LINKS.join('\n')}
---\n# Second <b>&</b>\n--- hidden\n# Hidden\n--- id=end\n# Last`;

/** The slide that is on, by its text. */
const slide = (show: Locator) => show.contentFrame().locator('[data-number][display="inline"]');

test('a talk begins, leaves hidden slides out, and ends in the text', async ({ page, server }) => {
	await server.write(DECK, 'talk.slides');
	const ada = new Person(page, server);
	// The extra parameter switches the canvas show off, so the slides are shown as elements in a
	// frame and can be found by their text.
	await ada.open('talk.slides', 'Ada', '&canvasslideshow=false');
	const show = page.locator('.tarnel-slideshow');
	const isFull = () => page.evaluate(() => document.fullscreenElement?.className);
	await ada.clickPage(1500, 1000, { clickCount: 2 });
	await ada.settled();
	await ada.press('End');
	await ada.type('!');

	await ada.press('F5');
	// The exclamation mark was typed just before, so the show has to take the text as it is now
	// and not as it was opened.
	await expect(slide(show)).toHaveAttribute('aria-label', 'First!\nHello');
	expect(await isFull()).toBe('tarnel-slideshow');
	const links = slide(show).getByRole('link');
	// The script link is left out, so two of the three are links: the address and the jump to the
	// last slide.
	await expect(links).toHaveCount(2);
	// The route answers in place of the network. It is set on the context because the address
	// opens in a page of its own.
	await page.context().route('https://a.example/**', (route) => route.fulfill({ body: 'There' }));
	const opened = page.waitForEvent('popup');
	await links.first().click();
	await expect((await opened).getByText('There')).toBeVisible();
	// The quotation marks are percent-encoded in the address, while the ampersand stays and still
	// separates the two parameters.
	expect((await opened).url()).toBe('https://a.example/?a=1&b=%222%22');
	await (await opened).close();
	await links.last().click();
	await expect(slide(show)).toHaveAttribute('aria-label', 'Last');
	// Home leads back to the first slide after the jump, so the next steps go through the deck in
	// order. Space then passes from index 1 to 3, over the hidden slide.
	await ada.press('Home');
	await ada.press('ArrowRight');
	await expect(slide(show)).toHaveAttribute('aria-label', 'Second &');
	await ada.press('Space');
	await expect(slide(show)).toHaveAttribute('aria-label', 'Last');
	// F5 must not reload the page during a show. Had it done so, the question mark below would not
	// follow the exclamation mark.
	await ada.press('F5', 'Escape');
	await expect(show).toHaveCount(0);
	// Without a fullscreen element the chain gives undefined, not an empty name.
	expect(await isFull()).toBeUndefined();
	await ada.type('?');
	await expect.poll(() => server.read('talk.slides')).toContain('# First!?');

	// From the slide that is shown, though it is hidden.
	await page.evaluate(() => (window as unknown as { app: AppState }).app.map.setPart(2));
	await ada.press('Shift+F5');
	// Part 2 is the hidden slide, so the show opens at the next one that can be seen, index 3.
	await expect(slide(show)).toHaveAttribute('aria-label', 'Last');
	// By a click behind the last one, too.
	await show.click();
	// The first click goes behind the last slide, and the second one closes the show.
	await show.click();
	await expect(show).toHaveCount(0);

	const opening = page.waitForEvent('popup');
	await dispatch(page, 'present-in-window');
	const other = await opening;
	expect(await other.title()).toBe('Windowed Presentation: talk.slides');
	const shownThere = slide(other.locator('iframe'));
	await expect(shownThere).toHaveAttribute('aria-label', 'First!?\nHello');
	// A second show is asked for while one is running. A dialog says so instead, and the step
	// after it proves that the first show goes on in its window.
	await dispatch(page, 'presentation');
	await page.getByRole('dialog', { name: 'Already presenting' }).getByRole('button', { name: 'OK' }).click();
	await other.keyboard.press('ArrowDown');
	await expect(shownThere).toHaveAttribute('aria-label', 'Second &');
	// The wait for the end of the window is set up before the click that causes it.
	const closing = other.waitForEvent('close');
	await page.getByRole('button', { name: 'Close Presentation' }).click();
	await closing;
	await expect(page.getByText('Presenting in another window')).toHaveCount(0);
});
