/** The tour for who is new to the page. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('newcomers are offered a tour once, and whoever types is left alone', async ({ page, open, server }) => {
	// This runs at each load, the reload below included. It sets the value only where none is
	// kept, so what the page has stored about the tour in the meantime survives.
	await page.addInitScript(() => {
		localStorage.OnboardingTour ??= 'true';
	});
	const ada = await open('');
	const show = page.getByRole('button', { name: 'Show Tour' });
	await expect(show).toBeVisible();
	await ada.type('a');
	await expect.poll(server.text).toBe('a');
	await show.click();
	const tour = page.getByRole('dialog');
	await expect(tour).toHaveAccessibleName('Everything has its tab');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	await expect(tour).toHaveAccessibleName('Read, write or suggest');
	await ada.press('Escape');
	await expect(tour).toBeHidden();
	await ada.type('b');
	await expect.poll(server.text).toBe('ab');

	await page.reload();
	await page.getByRole('tab', { name: 'Help' }).click();
	// The notice would be there by now.
	await expect(show).toHaveCount(1);
	await show.click();
	await expect(tour).toBeVisible();
	await ada.canvas.click();
	await expect(tour).toBeHidden();
	// The click has moved the caret to wherever it hit, so only the letter is looked for and not
	// its place.
	await ada.type('c');
	await expect.poll(server.text).toContain('c');
});
