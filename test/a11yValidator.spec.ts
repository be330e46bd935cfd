/** What developers have checked from the ribbon finds nothing in what the editor has itself. */

import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { dispatch, expect, test } from './editor';

/** As the page publishes it. */
declare const app: AppState;

/**
 * Gives all the validator's lines, not just the last one, so callers comparing with a list of one
 * line also fail when findings were printed before the verdict.
 */
async function resultOf(page: Page, action: string): Promise<string[]> {
	const printed: string[] = [];
	const listen = (message: { text(): string }) => {
		if (message.text().includes('A11yValidator')) printed.push(message.text());
	};
	// Listening starts before the action is dispatched, or a quick answer would be missed.
	page.on('console', listen);
	// Widgets have their names once all that was queued is built.
	await page.evaluate(() => new Promise<void>((done) => app.layoutingService.onDrain(done)));
	await dispatch(page, action);
	// Either verdict ends the waiting. A failed check thus shows up in the caller's comparison,
	// with its findings, and not as a timeout here.
	await expect.poll(() => printed.at(-1)).toMatch(/passed all checks|accessibility issues/);
	page.off('console', listen);
	return printed;
}

test('the validator finds nothing in the ribbon, the sidebar and dialogs', async ({ page, server }) => {
	await server.write('Some text');
	for (const document of ['notes.txt', 'numbers.csv', 'deck.slides']) {
		await page.goto(server.pageOf(document));
		await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
		// An id such as Insert-tab-label gives Insert, the form selectTab takes.
		const tabs = await page
			.locator('.ui-tab.notebookbar:not(.hidden)')
			.evaluateAll((all) => all.map(({ id }) => id.split('-')[0]));
		for (const tab of tabs.filter((name) => name !== 'File')) {
			await page.evaluate((tab) => app.map.uiManager.notebookbar!.selectTab(tab), tab);
			const result = await resultOf(page, 'validatenotebookbara11y');
			expect(result, `${tab} in ${document}`).toEqual(['A11yValidator: notebookbar passed all checks']);
		}
		await expect(page.getByRole('region', { name: 'Properties' })).toBeVisible();
		const sidebar = await resultOf(page, 'validatesidebara11y');
		expect(sidebar, document).toEqual(['A11yValidator: sidebar passed all checks']);
	}

	// The loop above ends on the slides, and the dialogs are tried in a text document.
	await page.goto(server.pageOf('notes.txt'));
	await expect(page.getByRole('region', { name: 'Properties' })).toBeVisible();
	for (const command of ['.vyx:FontDialog', '.vyx:InsertSection', '.vyx:WidgetTestDialog']) {
		await dispatch(page, command);
		await expect(page.getByRole('dialog')).toBeVisible();
		const result = await resultOf(page, 'validatedialogsa11y');
		expect(result, command).toEqual(['A11yValidator: dialog passed all checks']);
		// Names match by part, so more than one button may fit, and a click on several would fail.
		await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click();
		// The old dialog has to be gone before the next round, whose locator expects a single one
		// and could otherwise take the old for the new.
		await expect(page.getByRole('dialog')).toHaveCount(0);
	}
});
