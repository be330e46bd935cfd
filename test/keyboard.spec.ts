/** Nobody needs the mouse: a text, a sheet and a presentation are written and walked through with the keys. */

import type { AppState } from '../src/core/app';
import { expect, Person, test } from './editor';

/** As the page publishes it. */
declare const app: AppState;

test('everything is done with the keyboard alone', async ({ server, open }) => {
	const ada = await open('');
	await ada.press('Control+b');
	await ada.type('Minutes');
	// Bold is switched off before the new line, which would otherwise begin in bold.
	await ada.press('Control+b', 'Enter');
	await ada.type('All were here but nobody spoke');
	// Each of the two strokes selects a word backwards, "spoke" and then "nobody ", so "All were
	// here but " is left for the name.
	await ada.press('Control+Shift+ArrowLeft', 'Control+Shift+ArrowLeft', 'Delete');
	await ada.type('Ben.');
	await ada.press('Home', 'Control+Shift+ArrowRight', 'Control+i', 'Control+Home', 'Shift+End', 'Control+u');
	await expect.poll(server.text).toBe('<b><u>Minutes</u></b>\n<i>All </i>were here but Ben.');

	await ada.open('numbers.csv');
	// From A1 the arrows lead to B2, and Tab goes on to C2. Enter then returns to the column where
	// the row was begun, B3, so that ArrowUp and Shift+ArrowRight select B2 and C2, the two cells
	// just filled.
	await ada.press('Control+Home', 'ArrowDown', 'ArrowRight');
	await ada.type('12');
	await ada.press('Tab');
	await ada.type('a b');
	await ada.press('Enter', 'ArrowUp', 'Shift+ArrowRight');
	expect(await ada.copied()).toBe('12\ta b');

	await ada.open('deck.slides');
	// The list of slides has the keys until Escape leads to the slide.
	await ada.press('PageDown', 'ArrowDown', 'PageUp', 'Escape', 'Control+a');
	expect(await ada.copied()).toMatch(/^Where we stand/);
	await ada.press('Escape', 'End', 'Control+m');
	await ada.type('One slide more');
	// Leaving the new slide and coming back shows that it stands behind the one that was last.
	await ada.press('Escape', 'PageUp', 'PageDown', 'Control+a');
	expect(await ada.copied()).toBe('One slide more');
});

test('who only reads a deck goes from slide to slide with the keys', async ({ page, server }) => {
	await page.goto(`${server.pageOf('deck.slides')}&permission=readonly`);
	await expect(page.locator('#map.initialized')).toBeAttached();
	const reader = new Person(page, server);
	const slide = () => page.evaluate(() => app.map.getCurrentPartNumber());
	// Slides count from zero, and each key starts where the one before it ended, so the order
	// matters: 0, 1, 2, 1, then End to 4, the fifth and last.
	for (const [key, expected] of [
		['PageDown', 1],
		['PageDown', 2],
		['ArrowUp', 1],
		['End', 4],
		['PageUp', 3],
		['Home', 0],
	] as const) {
		await reader.press(key);
		await expect.poll(slide).toBe(expected);
	}
});
