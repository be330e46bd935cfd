/** What people reach by the ribbon of slides, whose tabs everybody can use. */

import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

// Most commands here are followed by a single typed character and a look at the stored file. The
// character proves two things at once: that the command was carried out, and that the keyboard
// went back to the text without another click.
test('slides are divided, hidden and given a footer by the ribbon, and written on in between', async ({
	page,
	server,
}) => {
	const DECK = 'talk.slides';
	await server.write('# One\nBody\n---\n# Two', DECK);
	// Nothing has to fold there.
	await page.setViewportSize({ width: 1700, height: 900 });
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	const button = (name: string) => page.getByRole('button', { name, exact: true });
	const openTab = (name: string) => page.getByRole('tab', { name, exact: true }).click();
	const stored = () => server.read(DECK);

	// Nothing is selected in the text, and the slide that was picked in the list isn't meant any more.
	await page.locator('.preview-img').first().click();
	await ada.clickPage(9000, 6500);
	// Cut has nothing to take here. If it still meant the slide picked in the list, "# One" would
	// be gone and the patterns below could not match.
	await button('Cut').click();
	await ada.clickPage(1500, 1000, { clickCount: 2 });
	await ada.settled();
	await ada.press('ArrowDown', 'End');
	await button('Layout').click();
	await button('Title and 2 Content').click();
	await ada.type('!');
	// `[^#]*` can't run past the `#` of the next title, so "Body!" has to belong to the first
	// slide.
	await expect.poll(stored).toMatch(/layout=3\n# One\n[^#]*"Body!"/);
	await button('Hide Slide').click();
	await expect(button('Show Slide')).toBeVisible();
	await ada.type('!');
	// Without the `m` flag `^` is the start of the whole file, so it is the first slide that has
	// to be hidden.
	await expect.poll(stored).toMatch(/^--- hidden [^#]*# One\n[^#]*"Body!!"/);

	await openTab('Insert');
	await button('Header & Footer').click();
	const footer = page.getByRole('dialog', { name: 'Footer' });
	await footer.getByRole('textbox').fill('Spring');
	await ada.press('Enter');
	// The dialog has to be gone before the next key, or the question mark could end up in its
	// field.
	await expect(footer).toHaveCount(0);
	await ada.type('?');
	await expect.poll(stored).toMatch(/footer=Spring [^#]*# One\n[^#]*"Body!!\?"/);

	for (const name of ['Design', 'Slide Show', 'Review', 'View', 'Insert', 'Home']) {
		await openTab(name);
		// The tab's name is passed along so that a failure tells which tab it was.
		expect(await accessibilityFindings(page, '#toolbar-wrapper'), name).toEqual([]);
	}
	await openTab('Design');
	await button('Slide Master').click();
	await expect(button('Close Master View')).toBeVisible();
	expect(await accessibilityFindings(page, '#toolbar-wrapper'), 'Master').toEqual([]);
	await button('Close Master View').click();
	await expect(page.getByRole('tab', { name: 'Master', exact: true })).toBeHidden();
});
