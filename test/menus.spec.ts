/** Menus that one widget fills, also those that no bar shows yet. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

/** As the page publishes it. */
declare const JSDialog: {
	MenuDefinitions: Map<string, object[]>;
	OpenDropdown(id: string, parent: Element | null, entries?: object[]): void;
};

test('nobody is shut out of menus with widgets in them', async ({ open }) => {
	const ada = await open('text');
	const { page } = ada;
	// The query inside the page doesn't wait, so without this an early call would hand over null
	// as the parent.
	await page.locator('#home-undo').waitFor();
	for (const name of ['MenuPageSizesTavlo', 'NewSlideLayoutMenu', 'ChangeSlideLayoutMenu', 'FormatMenu']) {
		await page.evaluate((name) => {
			JSDialog.OpenDropdown(name, document.querySelector('#home-undo'), JSDialog.MenuDefinitions.get(name));
		}, name);
		// The focus has to land inside the menu before it is examined. The name goes along as the
		// message, so that a failure tells which of the four menus it was.
		await expect(page.getByRole('dialog').locator(':focus'), name).toBeVisible();
		expect(await accessibilityFindings(page), name).toEqual([]);
		await ada.press('Escape');
		// The locator fits any dialog, so one that is still closing would be taken for the menu of
		// the next round.
		await expect(page.getByRole('dialog')).toBeHidden();
	}
});
