/** The forms of the bars above the document, and the switch between viewing, editing and reviewing. */

import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import type { DocumentType } from '../src/protocol/session';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

/**
 * Takes the page as an argument, because the modes of two people are compared below.
 */
const modeSwitch = (page: Page) => page.locator('#viewModeDropdownButton-button');

test('the page keeps the colours and the form of its bars that were chosen last', async ({ open }) => {
	const ada = await open('one');
	const { page } = ada;
	const body = page.locator('body');
	const tab = page.getByRole('tab', { name: 'Home' });
	// A reload is over before the page has set itself up, hence the wait for the class that marks
	// the map as ready.
	const reload = async () => {
		await page.reload();
		await expect(page.locator('#map.initialized')).toBeAttached();
	};
	await page.getByRole('tab', { name: 'View', exact: true }).click();
	await expect(page.getByRole('checkbox', { name: 'Status Bar' })).toBeChecked();
	await page.getByRole('button', { name: 'Dark Mode' }).click();
	await page.getByRole('button', { name: 'Compact View' }).click();
	await expect(tab).toBeHidden();
	await reload();
	// Both choices are read from attributes after the reload, so they come from what was kept and
	// not from the clicks: the compact view as "classic", the colours as "dark".
	await expect(body).toHaveAttribute('data-userinterfacemode', 'classic');
	await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark');
	await expect(page.getByRole('menubar')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	// The way back goes by command instead of a button, and the second reload shows that this
	// choice is kept too.
	await dispatch(page, 'toggleuimode');
	await expect(tab).toBeVisible();
	await reload();
	await expect(tab).toBeVisible();
});

test('one switch leads from viewing to editing to reviewing, by mouse and by keys', async ({
	server,
	open,
	join,
}) => {
	const ada = await open('one');
	const ben = await join('Ben');
	const { page } = ada;
	const current = modeSwitch(page);
	const entry = (name: string) => page.getByRole('option', { name });
	await expect(current).toHaveText('Editing');

	await current.click();
	expect(await accessibilityFindings(page)).toEqual([]);
	await entry('Viewing Mode').click();
	await expect(current).toHaveText('Viewing');
	await expect(page.getByRole('menubar')).toBeVisible();
	// This letter must go nowhere. None of the texts expected below has an "x" in it, so a letter
	// that slipped through would fail the next poll.
	await ada.type('x');
	await expect(page.getByRole('status').getByText('press Ctrl+Shift+E to edit')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	// Ben writes at the start, which makes "two one". His caret stays behind "two ", where his
	// next words go in.
	await ben.type('two ');

	await ada.press('Control+Shift+E');
	await expect(current).toHaveText('Editing');
	await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
	// Ada's caret goes behind "one" first, so that her letters and Ben's can't mix.
	await ada.press('End');
	await ada.type(' a');
	await expect.poll(server.text).toBe('two one a');

	await ada.press('Alt', 'v', 'm');
	await expect(entry('Editing Mode')).toBeFocused();
	// Closes the list and opens it again without a pause between the keys. The focus has to be on
	// the current mode this time as well.
	await ada.press('Escape', 'Alt', 'v', 'm');
	await expect(entry('Editing Mode')).toBeFocused();
	// One step down from the editing entry is reviewing, so this also holds the order of the
	// entries.
	await ada.press('ArrowDown', 'Enter');
	await expect(current).toHaveText('Reviewing');
	await ada.type('b');
	await ben.type('and ');
	// Only Ada's letter is marked as an insertion. Ben's "and " goes in plain, since the mode
	// belongs to each person and not to the document.
	await expect.poll(server.text).toBe('two and one a<ins>b</ins>');
	await expect(modeSwitch(ben.page)).toHaveText('Editing');

	await current.click();
	await entry('Editing Mode').click();
	await expect(current).toHaveText('Editing');
	// The keyboard is put on the switch on purpose. A click on a bare spot of the title bar has to
	// give it back to the document, or the "c" would never get there. It lands outside the
	// insertion because Ada is editing again.
	await current.focus();
	await page.locator('#document-titlebar').click({ position: { x: 4, y: 4 } });
	await ada.type('c');
	await expect.poll(server.text).toBe('two and one a<ins>b</ins>c');
});

test('the ribbon is folded as people left it, and goes with the object that they edit', async ({ open }) => {
	const { page } = await open('one');
	const tab = page.getByRole('tab', { name: 'Home' });
	const bold = page.getByRole('button', { name: 'Bold' });
	// A click on the tab that is already open folds the ribbon: the tab stays, its buttons go.
	await tab.click();
	await expect(bold).toBeHidden();
	await modeSwitch(page).click();
	await page.getByRole('option', { name: 'Viewing Mode' }).click();
	await expect(page.getByRole('button', { name: 'Print' })).toBeVisible();
	// The trip through viewing builds other bars, and the ribbon must come back folded, with the
	// tab visible and Bold still hidden. The next click on the tab unfolds it.
	await dispatch(page, 'switchtoedit');
	await expect(tab).toBeVisible();
	await expect(bold).toBeHidden();
	await tab.click();
	await expect(bold).toBeVisible();

	// Two calls follow each other in one go, so the second arrives while the first may still be at
	// work. The last one has to win: the spreadsheet's buttons show, and null brings back those of
	// the text.
	const editObject = (type: DocumentType | null) =>
		page.evaluate((type) => {
			const { map } = (window as unknown as { app: AppState }).app;
			map.uiManager.showInPlaceNotebookbar('presentation');
			map.uiManager.showInPlaceNotebookbar(type);
		}, type);
	await editObject('spreadsheet');
	await expect(page.getByRole('button', { name: 'Borders' })).toBeVisible();
	await editObject(null);
	await expect(bold).toBeVisible();
});

test('who may only read sees that they do', async ({ page, server }) => {
	await server.write('one');
	// Made by hand, because the permission has to be part of the address that is opened.
	const ada = new Person(page, server);
	await page.goto(server.pageOf('notes.txt?permission=readonly'));
	await expect(page.getByText('Read-only')).toBeVisible();
	await expect(modeSwitch(page)).toBeHidden();
	await ada.press('Control+Shift+E');
	await ada.type('x');
	// An unchanged text proves nothing while a key may still be on its way, so the text is read
	// only after everything has settled.
	await ada.settled();
	expect(await server.text()).toBe('one');
	expect(await accessibilityFindings(page)).toEqual([]);
});
