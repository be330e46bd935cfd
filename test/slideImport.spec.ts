/** Slides come from another presentation, and follow it. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';
import { Writer } from './Writer';

const SOURCE = 'reports.slides';

test('slides of another presentation are picked by keys and by the mouse, come in linked, and are brought up to date', async ({
	page,
	server,
}) => {
	// The talk has two slides and the source three. The counts further down build on that: 4 after
	// two are inserted, 5 after the whole source is linked.
	await server.write('# Hello\n---\n# Goodbye', 'talk.slides');
	await server.write('--- name=March\n# Spring\n---\n# Summer\n---\n# Autumn', SOURCE);
	// More files in the list make the search matter: without it, a tab from the field would not
	// have to reach the source.
	for (let i = 0; i < 8; i++) await server.write('# Nothing', `deck-${i}.slides`);
	const ada = new Person(page, server);
	await ada.open('talk.slides', 'Ada');
	const list = page.locator('#slide-sorter');
	// Options that are hidden don't count as slides of the list.
	const slides = list.getByRole('option').filter({ visible: true });
	const pane = page.getByRole('region', { name: 'Import slides' });
	// The name matches in part, so the button with the actions for the same file fits too, and the
	// first one is taken.
	const source = pane.getByRole('button', { name: SOURCE }).first();

	await dispatch(page, 'importslides');
	await expect(pane.getByRole('button', { name: 'deck-0.slides' }).first()).toBeVisible();
	// F6 goes from area to area. It is pressed until the focus is inside the pane, so the test
	// doesn't depend on how many areas lie before it.
	while (!(await pane.evaluate((element) => element.contains(document.activeElement)))) await ada.press('F6');
	// The capitals show that the search doesn't mind the case: the file is written in small
	// letters.
	await ada.type('REPORTS');
	await ada.press('Tab');
	await expect(source).toBeFocused();
	await ada.press('Enter');
	await expect(pane.getByRole('option')).toHaveCount(3);
	// End picks the third slide and Shift with the arrow adds the second, so Summer and Autumn are
	// chosen and the button speaks of 2 slides.
	await ada.press('Tab', 'Tab', 'Tab', 'End', 'Shift+ArrowUp');
	await pane.getByRole('button', { name: 'Options' }).click();
	await pane.getByRole('checkbox', { name: 'Stay linked' }).check();
	expect(await accessibilityFindings(page)).toEqual([]);
	await pane.getByRole('button', { name: 'Insert 2 slides' }).press('Enter');
	await expect(slides).toHaveCount(4);
	await expect(page.getByText('2 slides inserted')).toBeVisible();
	// With the slides inserted the button names no number any more, but it is still the same place
	// for the keyboard.
	await expect(pane.getByRole('button', { name: 'Insert slides' })).toBeFocused();
	const written = () => server.read('talk.slides');
	// The focus is on a button of the pane, yet the letters have to land in the slide that came in
	// last, at the end of "Autumn".
	await ada.type('-time');
	await expect.poll(written).toContain('Autumn-time');

	// Ben writes in the source and not in the talk, so "rain" can get into the talk by the link
	// alone. The update waits until the pane says that the source has changed.
	const ben = await Writer.join(server.address, SOURCE, 'Ben');
	await ben.press('End');
	await ben.type(' rain');
	ben.leave();
	await expect(pane.getByText('changed')).toBeVisible();
	await dispatch(page, 'updateslidelinks');
	await expect.poll(written).toContain('rain');

	await pane.getByRole('button', { name: `Actions for ${SOURCE}` }).click();
	await page.getByText('Link whole presentation').click();
	// Two of the three source slides are in already, so one more comes: 4 becomes 5.
	await expect(slides).toHaveCount(5);
	await pane.getByRole('button', { name: 'Close slide import' }).click();
	await slides.nth(3).click();
	await expect(page.locator('.slide-link-panel').getByRole('option')).toHaveCount(3);
	expect(await accessibilityFindings(page)).toEqual([]);
});
