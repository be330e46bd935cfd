/*
 * Opens menus through a real host on a test map and acts on them with clicks and keys, then looks
 * at the open windows, the focus and the messages collected in `sent`. The cutting of long headers
 * is tested without a menu. Each test starts with a new map, host and layouting queue.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import { addWidgets } from '../builder/widgetTable';
import { JSDialogHost } from '../host/JSDialogHost';
import { firstWidgets } from '../widgets';
import type { DropdownEntry } from './DropdownEntry';
import { OpenDropdown, UpdateDropdown } from './dropdowns';
import { createHeader } from './entriesGrid';
import { GetDropdown, IsDropdownOpen, IsSubmenuOpen } from './openDropdowns';

addWidgets(firstWidgets);

let sent: (string | Blob)[];
beforeEach(() => {
	const test = createTestMap();
	sent = test.sent;
	app.layoutingService = new LayoutingService();
	vi.spyOn(document, 'hasFocus').mockReturnValue(true);
	test.map.setPermission('edit');
	test.map.jsdialog = new JSDialogHost().addTo(test.map);
});

/**
 * A submenu gets its focus in a layouting task, so focus is checked only once the queue has
 * drained.
 */
const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));
const entry = (position: number, menu = 'menu') => document.getElementById(`${menu}-entry-${position}`)!;
const entries = (): DropdownEntry[] => [
	{ type: 'header', text: 'Format', aria: { label: 'Format menu' } },
	{ text: 'Bold', vyx: 'Bold', checked: false },
	{ text: 'More', items: [{ text: 'Small', id: 'small' }, { text: 'Large' }] },
	{ text: 'Others', items: [{ text: 'None' }] },
	{ text: 'Gone', hidden: true },
	{ text: 'Own', id: 'own', separatorAfter: true },
];

test('an entry sends its command or is given to the opener, and one submenu is open at a time', async () => {
	// Answering true means the opener has dealt with the event, which keeps the menu open after a
	// choice.
	const opener = vi.fn().mockReturnValue(true);
	// Bold says `checked: false` itself; the state of its command is what marks it.
	app.map.stateChangeHandler.setItemValue('.vyx:Bold', 'true');
	OpenDropdown('menu', undefined, entries(), opener);
	expect(IsDropdownOpen('menu')).toBe(true);
	await settled();
	expect(document.activeElement).toBe(entry(1));
	expect(entry(1).classList).toContain('checked');
	// A hidden entry makes no row but keeps its position, so "Own" is still number 5.
	expect(entry(4)).toBeNull();

	// The second click closes `menu-2` before it opens `menu-3`, and the third swaps them back.
	entry(2).click();
	entry(3).click();
	entry(2).click();
	expect([IsSubmenuOpen('menu-2'), IsDropdownOpen('menu-3')]).toEqual([true, false]);
	UpdateDropdown('menu', entries(), opener);
	await settled();
	expect(IsDropdownOpen('menu-2')).toBe(true);
	entry(0, 'menu-2').click();
	expect(opener.mock.lastCall?.[4]).toMatchObject({ id: 'small', pos: 0 });

	entry(1).click();
	// An entry with a command is sent without asking the opener, and then every menu closes.
	expect(sent.at(-1)).toBe('vyx .vyx:Bold');
	expect([GetDropdown('menu'), GetDropdown('menu-2')]).toEqual([undefined, undefined]);
});

// "One two threefourfive" has 21 letters, so the cut starts at 21 - 12 = 9. The last blank in the
// eight letters before that is at 7, which moves the cut to 8.
test.each([
	['Sixteen letters!', ['Sixteen letters!']],
	['Connector Entry Point', ['Connector', ' Entry Point']],
	['Abcdefghijklmnopq', ['Abcde', 'fghijklmnopq']],
	['One two threefourfive', ['One two\u00a0', 'threefourfive']],
])('the header "%s" is shown as %j', (text, parts) => {
	const { text: whole, children } = createHeader('menu', text);
	expect(children?.map((part) => part.text) ?? [whole]).toEqual(parts);
});

test('keys count from the first entry, also when they come before that has the focus', async () => {
	OpenDropdown('menu', undefined, entries(), vi.fn());
	app.map.jsdialog!.handleKeyEvent(new KeyboardEvent('keydown', { key: 'ArrowDown' }));
	await settled();
	// The header is skipped, so the first entry is 1 and one ArrowDown leads to 2.
	expect(document.activeElement).toBe(entry(2));
});
