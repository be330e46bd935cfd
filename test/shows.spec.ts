/** What people do while a presentation is shown live. */

import type { AppState } from '../src/core/app';
import { expect, Person, test } from './editor';

test('a show leads through the slides that it has, and whoever was writing goes on at its end', async ({
	page,
	server,
}) => {
	await server.write('# One\n--- hidden\n# Two\n---\n# Three', 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	await ada.clickPage(1500, 1400);
	await ada.type('A');
	const presenter = (name: 'currentSlideIndex' | 'isAtEnd') =>
		page.evaluate((name) => {
			const { slideShowPresenter } = (window as unknown as { app: AppState }).app.map;
			const shown = slideShowPresenter as unknown as {
				isAtEnd: boolean;
				_slideShowNavigator: { currentSlideIndex?: number };
			};
			return name === 'isAtEnd' ? shown.isAtEnd : shown._slideShowNavigator.currentSlideIndex;
		}, name);
	await page.waitForFunction(() => 'SlideShow' in window);
	await page.evaluate(() =>
		(window as unknown as { app: AppState }).app.map.fire('newpresentinwindow', { startSlideNumber: 0 }),
	);
	const show = page.getByRole('dialog', { name: 'Slide Show' });
	await expect(show).toBeVisible();
	await expect.poll(() => presenter('currentSlideIndex')).toBe(0);
	await ada.press('Space');
	await expect.poll(() => presenter('currentSlideIndex')).toBe(2);
	await ada.press('Space');
	await expect.poll(() => presenter('isAtEnd')).toBe(true);
	await ada.press('Backspace');
	await expect.poll(() => presenter('isAtEnd')).toBe(false);
	await ada.press('Space', 'Space');
	await expect(show).toBeHidden();
	await ada.type('B');
	await expect.poll(() => server.read('deck.slides')).toMatch(/# (AB)?One(AB)?\n/);
});
