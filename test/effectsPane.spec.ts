/** Effects are chosen from the ribbon, and put in order, timed and removed beside the slide. */

import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

test('effects are put in order, timed and removed with the keyboard, which never leaves their pane', async ({
	page,
	server,
}) => {
	const square = '"kind":"shape","transform":[2000,0,0,2000,6000,4000]';
	const objects = `--- objects\n{"id":2,"kind":"text"}\n{"id":3,${square},"name":"Sun"}`;
	await server.write(`# One\nText\n${objects}\n--- effects\n{"object":3,"kind":"spin"}`, 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	await page.getByRole('tab', { name: 'Animation' }).click();
	const ribbon = page.locator('#notebookbar');
	await ribbon.getByRole('radio', { name: 'Fly In' }).click();
	await ribbon.getByRole('button', { name: 'Order and Timing' }).click();
	const pane = page.getByRole('region', { name: 'Order and Timing' });
	// The choices of the Start list in the pane are options too. Only the effects have a comma,
	// between their name and their object.
	const effects = pane.getByRole('option').filter({ hasText: ', ' });
	await expect(effects).toHaveText(['1. Spin, Sun', '2. Fly In, Text 2 (One)']);
	expect(await accessibilityFindings(page)).toEqual([]);

	await effects.nth(0).focus();
	await ada.press('ArrowDown');
	await expect(effects.nth(1)).toHaveAttribute('aria-selected', 'true');
	// Tab leads from the list to the button that moves an effect up. The focus stays on it, so the
	// next Enter presses it again.
	await ada.press('Tab', 'Enter');
	await expect(effects).toHaveText(['1. Fly In, Text 2 (One)', '2. Spin, Sun']);
	// It is the first already.
	await ada.press('Enter');
	await pane.getByLabel('Start').selectOption('After Previous');
	// Numbers count the clicks of the show. An effect that follows the previous one needs none, so
	// it loses its number and Spin becomes 1.
	await expect(effects).toHaveText(['Fly In, Text 2 (One)', '1. Spin, Sun']);
	await pane.getByRole('button', { name: 'Remove' }).focus();
	// One Enter more than there are effects: the third must find nothing to remove, not even the
	// slide, which the last line checks.
	await ada.press('Enter', 'Enter', 'Enter');
	await expect(effects).toHaveCount(0);
	await ada.press('Control+z');
	// Spin was removed last, so a single undo brings back only that.
	await expect(effects).toHaveText(['1. Spin, Sun']);
	await expect(page.getByRole('listbox', { name: 'Slides' }).getByRole('option')).toHaveCount(1);
});
