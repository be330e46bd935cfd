/** The window of who presents, beside the show. */

import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

/**
 * Exists only in the browser, so it can be used only within functions given to `evaluate`.
 */
declare const app: AppState;

test('who presents has the notes and the next slide in a window of their own, and leads on from there', async ({
	page,
	context,
	server,
}) => {
	// Four slides, of which the second is hidden, so the show counts three. The notes look like a
	// tag and must still appear as they were written.
	await server.write(
		'# One\n--- notes\nSay <hello>\n--- hidden\n# Two\n---\n# Three\n---\n# Four',
		'deck.slides',
	);
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	// Counts hidden slides too, unlike the headings in the console: from "One" at 0 the next is
	// "Three" at 2.
	const shown = () => page.evaluate(() => app.map.slideShowPresenter?._slideShowNavigator.currentSlideIndex);
	await page.getByRole('tab', { name: 'Slide Show' }).click();
	await page.getByRole('checkbox', { name: 'Presenter Console' }).click();
	// Waited for before the key is pressed, since the window could otherwise open before anybody
	// listens.
	let opening = page.waitForEvent('popup');
	await ada.press('F5');
	let speaker = await opening;
	await expect(speaker.getByRole('heading', { name: 'Slide 1 of 3' })).toBeVisible();
	await expect.poll(() => page.evaluate(() => document.fullscreenElement !== null)).toBe(true);
	await expect(speaker.getByText('Say <hello>')).toBeVisible();
	await expect(speaker.locator('#next-slide')).toHaveAttribute('src', /^data:image/);
	expect(await accessibilityFindings(speaker)).toEqual([]);

	// Pressed in the console, but checked in the window with the show.
	await speaker.keyboard.press('PageDown');
	await expect.poll(shown).toBe(2);
	const bob = new Person(await context.newPage(), server);
	await bob.open('deck.slides', 'Bob');
	await bob.page.evaluate(() => {
		// Part 3 is "Four", the slide announced as next. Deleting it while "Three" is shown must
		// change the console at once.
		app.map.setPart(3);
		app.map.sendVyxCommand('.vyx:DeletePage');
	});
	await expect(speaker.getByRole('heading', { name: 'No more slides' })).toBeVisible();
	await bob.page.evaluate(() => app.map.sendVyxCommand('.vyx:BottomPaneSlidra'));
	await bob.page.getByRole('textbox', { name: 'Notes' }).click();
	await bob.type('Five minutes left');
	await expect(speaker.getByText('Five minutes left')).toBeVisible();
	await speaker.getByRole('button', { name: 'Next' }).click();
	await expect(speaker.getByRole('heading', { name: 'End of the presentation' })).toBeVisible();
	await speaker.getByRole('button', { name: 'Previous' }).click();
	// "One" and "Three" are left, as "Two" is hidden and "Four" is deleted. Going back from the
	// end leads to the last slide, not to the one before it.
	await expect(speaker.getByRole('heading', { name: 'Slide 2 of 2' })).toBeVisible();

	// The show goes on without it, and has its own buttons again.
	await speaker.close();
	await page.bringToFront();
	await page.getByRole('button', { name: 'Previous' }).click();
	await expect.poll(shown).toBe(0);
	await ada.press('Escape');

	opening = page.waitForEvent('popup');
	await ada.press('F5');
	speaker = await opening;
	// As Firefox does for each new window.
	await page.evaluate(() => document.exitFullscreen());
	// Losing the full screen must not end the show.
	await expect.poll(shown).toBe(0);
	await page.bringToFront();
	// One click does two things: it leads on past the hidden slide, and it brings back the full
	// screen, which browsers grant only when somebody acts.
	await page.mouse.click(300, 300);
	await expect.poll(shown).toBe(2);
	await expect.poll(() => page.evaluate(() => document.fullscreenElement !== null)).toBe(true);
	const closing = speaker.waitForEvent('close');
	await page.bringToFront();
	// Ending the show has to close the console with it.
	await ada.press('Escape');
	await closing;
});
