/** The classic menus: with the mouse, by keys, while others write, and where the document is only read. */

import type { Frame, Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';
import { HostPage } from './hostPage';
import { Writer } from './Writer';

const menu = (page: Page | Frame, name: string) =>
	page.getByRole('menubar').getByRole('menuitem', { name, exact: true });

async function choose(page: Page, ...path: string[]): Promise<void> {
	for (const name of path) await menu(page, name).click();
}

/** The page as it is for who has chosen the menus. */
async function useMenus({ page }: Person): Promise<void> {
	await dispatch(page, 'toggleuimode');
	await expect(menu(page, 'File')).toBeVisible();
}

test('people format a text with the mouse, and then by keys alone', async ({ open, server }) => {
	const ada = await open('one two');
	const { page } = ada;
	await useMenus(ada);
	await choose(page, 'Edit', 'Select All');
	await choose(page, 'Format', 'Text', 'Bold');
	await expect.poll(server.text).toBe('<b>one two</b>');
	await expect(menu(page, 'Edit')).toBeVisible();
	await expect(menu(page, 'Undo')).toBeHidden();
	await choose(page, 'Format', 'Text');
	await expect(page.getByRole('menuitemcheckbox', { name: 'Bold' })).toBeChecked();
	for (const colorScheme of ['dark', 'light'] as const) {
		await page.emulateMedia({ colorScheme });
		expect(await accessibilityFindings(page)).toEqual([]);
	}
	await page.keyboard.press('Escape');

	await ada.press('End');
	await ada.type('!');
	await expect.poll(server.text).toBe('<b>one two!</b>');
	// To the menus, and there to Format, Text, Italic.
	await ada.press('Control+a', 'F6', 'Home', 'f', 'ArrowDown', 'ArrowRight', 'i', 'Enter');
	await expect.poll(server.text).toBe('<b><i>one two!</i></b>');
	await ada.press('End');
	await ada.type('?');
	await expect.poll(server.text).toBe('<b><i>one two!?</i></b>');
});

const someCells = { ToPoint: { type: 'string', value: 'A3:B6' } };

for (const name of ['welcome.txt', 'numbers.csv', 'deck.slides', 'sketch.drawing']) {
	test(`every entry for ${name} has a name and does something`, async ({ page, server }) => {
		const ada = new Person(page, server);
		await ada.open(name);
		await useMenus(ada);
		const entries = await page.evaluate(() => {
			const { map } = (window as unknown as { app: AppState }).app;
			const bar = document.getElementById('main-menu')!;
			const menubar = map.menubar as unknown as { _beforeShow(event: undefined, menu: Element): void };
			for (const list of bar.querySelectorAll('ul')) menubar._beforeShow(undefined, list);
			const shown = [...bar.querySelectorAll<HTMLElement>('a:not(.separator)')].filter(
				(link) => !link.hidden,
			);
			const enabled = shown.filter(
				({ dataset, classList }) => dataset.type === 'vyxcommand' && !classList.contains('disabled'),
			);
			const nameless = shown.filter((link) => !link.textContent.trim());
			return {
				count: shown.length,
				nameless: nameless.map(({ outerHTML }) => outerHTML),
				commands: enabled.flatMap(({ dataset }) => dataset.vyx ?? []),
			};
		});
		expect(entries.nameless).toEqual([]);
		expect(entries.count).toBeGreaterThan(100);

		// Without a page, which would show what each of them does.
		const ben = await Writer.join(server.address, name, 'Ben');
		await page.close();
		const failed: string[] = [];
		for (const command of entries.commands) {
			// What goes through the clipboard is the browser's.
			if (/:(Cut|Copy|Paste)/.test(command)) continue;
			// An entry before has led to a new sheet, which has nothing to filter.
			if (command === '.vyx:DataFilterAutoFilter') continue;
			// Rows can be neither hidden nor sorted once an entry before has selected all, or protected the sheet.
			if (name.endsWith('.csv')) await ben.run('.vyx:GoToCell', someCells);
			// An entry before has led to the master page, on which nobody puts anything.
			if (name.endsWith('.slides')) await ben.run('.vyx:NormalMultiPaneGUI');
			if (!(await ben.run(command))) failed.push(command);
			if (command === '.vyx:Protect') await ben.run(command);
			// The caret is in the note, which can have none of its own.
			if (/:Insert(Foot|End)note$/.test(command)) await ben.press('Control+Home');
		}
		ben.leave();
		expect(failed).toEqual([]);
		expect(entries.commands.length).toBeGreaterThan(30);
	});
}

test('a host takes entries out of the menus, and readers keep what reads', async ({ page, server }) => {
	await server.write('one');
	const host = await HostPage.open(page, server.pageOf('notes.txt'));
	const { editor } = host;
	await host.ask('Hide_Menu_Item', { id: 'searchreplace' });
	await host.ask('Action_ChangeUIMode', { Mode: 'classic' });
	await menu(editor, 'Edit').click();
	await expect(menu(editor, 'Undo')).toBeVisible();
	await expect(menu(editor, 'Find and Replace...')).toBeHidden();
	await host.ask('Hide_Menu_Item', { id: 'changesmenu' });
	await expect(menu(editor, 'Track Changes')).toBeHidden();

	const setPermission = (permission: 'edit' | 'readonly') =>
		editor.evaluate((permission) => {
			(window as unknown as { app: AppState }).app.map.setPermission(permission);
		}, permission);
	await setPermission('readonly');
	await expect(menu(editor, 'Format')).toBeHidden();
	await menu(editor, 'Edit').click();
	await expect(menu(editor, 'Select All')).toBeVisible();
	await expect(menu(editor, 'Undo')).toBeHidden();
	await expect(menu(editor, 'Track Changes')).toBeHidden();

	await setPermission('edit');
	await host.ask('Show_Menu_Item', { id: 'searchreplace' });
	await menu(editor, 'Edit').click();
	await menu(editor, 'Find and Replace...').click();
	// The window that opens has the keyboard, and keeps it.
	await expect(editor.getByRole('combobox', { name: 'Find' })).toBeFocused();
	await page.keyboard.type('one');
	await expect.poll(server.text).toBe('one');
});
