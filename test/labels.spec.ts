/** All tabs of the ribbon and all menus, as they are on the screen: everything says what it is and can be reached. */

import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { closePanes, dispatch, expect, Person, test } from './editor';

/** Buttons without a name or a picture, and letters that can't be typed, as others are reached before. */
async function faults(page: Page): Promise<string[]> {
	// Buttons, pictures and letters are read in one call, so they all describe the same moment.
	const found = await page.evaluate(() => {
		const visible = <Kind extends Element>(selector: string) =>
			[...document.querySelectorAll<Kind & Element>(selector)].filter((element) => element.checkVisibility());
		// The text counts only where there is no label at all. A label that is present but empty
		// makes the button nameless, whatever it shows.
		const nameless = visible<HTMLElement>('#toolbar-wrapper button').filter(
			(button) => !(button.ariaLabel ?? button.textContent).trim(),
		);
		// The width is also zero while a picture is still loading, which is why callers poll for
		// an empty list instead of asking once.
		const blank = visible<HTMLImageElement>('#toolbar-wrapper img').filter((image) => !image.naturalWidth);
		return {
			buttons: [...nameless, ...blank].map(({ outerHTML }) => outerHTML),
			letters: visible('.accessibility-info-box').map(({ textContent }) => textContent),
		};
	});
	// A letter is out of reach if another tip equals it or begins it: beside "A", nobody gets to
	// "AB".
	const isHidden = (own: string, at: number) =>
		found.letters.some((other, place) => place !== at && own.startsWith(other));
	// Without this, a page that doesn't show its tips yet would have no faults, and a poll would
	// pass too early.
	if (found.letters.length < 2) return ['There is nothing to reach.'];
	return [...found.buttons, ...found.letters.filter(isHidden)];
}

for (const [language, colorScheme] of [
	['en', 'light'],
	['de', 'dark'],
] as const) {
	test(`every tab and menu is named, drawn and reached by letters in "${language}"`, async ({
		page,
		server,
	}) => {
		await server.write('one');
		await page.emulateMedia({ colorScheme });
		await page.addInitScript(closePanes);
		await page.goto(`${server.pageOf('notes.txt')}&lang=${language}`);
		const ada = new Person(page, server);
		const tabs = page.getByRole('tablist').first().getByRole('tab');
		await expect(page.locator('#Home-tab-label')).toBeVisible();
		// The tab's label can't tell whether the rest is ready, so the test also waits for the
		// command bars before it asks for letters.
		await page.waitForFunction(() => (window as unknown as { app: AppState }).app.map.uiManager.commandBars);
		await ada.press('Alt');
		await expect.poll(() => faults(page)).toEqual([]);
		// The letters come from the tabs themselves, as they may differ between languages.
		const letters = await tabs.evaluateAll((tabs) =>
			tabs.filter((tab) => tab.checkVisibility()).map((tab) => (tab as HTMLElement).accessKey),
		);
		expect(letters.length).toBeGreaterThan(8);
		await ada.press('Escape');
		for (const tab of letters) {
			// Spreading the string presses each character by itself: "ab" would become "a" and
			// then "b".
			await ada.press('Alt', ...tab.toLowerCase());
			await expect.poll(() => faults(page), tab).toEqual([]);
			expect(await accessibilityFindings(page, '#toolbar-wrapper'), tab).toEqual([]);
			await ada.press('Escape', 'Escape');
		}

		await dispatch(page, 'toggleuimode');
		const menus = page.getByRole('menubar').locator('> li > a:visible');
		// Listing the menus below doesn't wait for them to appear. Without this check the loop
		// could run over nothing and pass.
		await expect(menus.first()).toBeVisible();
		await ada.press('Alt');
		await expect.poll(() => faults(page)).toEqual([]);
		await ada.press('Escape');
		for (const menu of await menus.all()) {
			await menu.click();
			const entries = page.getByRole('menubar').locator('ul a:not(.separator):visible');
			await expect(entries.first()).toBeVisible();
			// The texts are read once, without waiting, hence the check before that an entry is
			// visible.
			for (const text of await entries.allTextContents()) expect(text.trim()).not.toBe('');
			expect(await accessibilityFindings(page, '#main-menu')).toEqual([]);
			await ada.press('Escape');
		}
	});
}
