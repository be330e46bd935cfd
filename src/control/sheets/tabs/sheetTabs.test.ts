/*
 * Runs the sheet tabs on a test map and checks that menu and renaming stay right when the list of
 * sheets changes while they are open. Each test begins with three sheets from `show`, opens
 * something on a tab, calls `show` again as another user's change would, and only then finishes
 * the action. What comes out is read from `sent`, `notices` or a mocked modal.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import type { SheetPart } from '../../../protocol/session';
import { addWidgets } from '../../jsdialog/builder/widgetTable';
import { JSDialogHost } from '../../jsdialog/host/JSDialogHost';
import { firstWidgets } from '../../jsdialog/widgets';
import { SheetTabs } from './SheetTabs';

addWidgets(firstWidgets);

let map: DocumentView;
let sent: (string | Blob)[];
let notices: string[];
let tabs: SheetTabs;

beforeEach(() => {
	({ map, sent, notices } = createTestMap());
	app.layoutingService = new LayoutingService();
	vi.spyOn(document, 'hasFocus').mockReturnValue(true);
	map.jsdialog = new JSDialogHost().addTo(map);
	addTestLayer(map, { _docType: 'spreadsheet', _selectedPart: 0, isTavlo: () => false });
	map.setPermission('edit');
	show('Cargo', 'Ships', 'Ports');
	tabs = new SheetTabs(map, document.body);
});

/**
 * The hash is made from the name, so a sheet keeps its identity when a later call lists the same
 * names in another order.
 */
function show(...names: string[]): void {
	const parts = names.map((name) => ({ name, hash: `#${name}`, visible: 1 })) as SheetPart[];
	Object.assign(map._docLayer, { _lastStatusJSON: { parts }, _parts: parts.length });
	map._tellParts();
}
const tab = (name: string) => [...tabs.strip.children].find((tab) => tab.textContent === name) as HTMLElement;
/**
 * Looks for the exact text in the whole page. An entry that isn't there makes the click throw,
 * which fails the test.
 */
const choose = (text: string) =>
	[...document.querySelectorAll<HTMLElement>('[role="option"], [role="menuitem"]')]
		.find((entry) => entry.textContent === text)!
		.click();

test('the menu of a sheet is about that sheet, wherever others move it meanwhile', () => {
	const ask = vi.fn();
	Object.assign(map.uiManager, { showInfoModal: ask });
	const openMenu = () => tab('Ships').dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
	openMenu();
	show('Ports', 'Cargo', 'Ships');
	choose('Delete');
	// Ships has moved from 1 to 2 since the menu opened; an index kept from then would now name
	// Cargo.
	expect(ask.mock.lastCall?.[2]).toContain('Ships');
	openMenu();
	show('Cargo', 'Ships', 'Ports');
	choose('Insert Sheet After');
	// Ships was at 2 when the menu opened and is at 1 now, so the new sheet goes to 1 + 1 = 2. The
	// old index would give 3.
	expect(sent.at(-1)).toContain('"value":2');
});

test('no sheet gets the name that somebody else has given another one meanwhile', () => {
	tabs.rename('#Ships');
	tab('Ships').textContent = 'Rigs';
	show('Cargo', 'Ships', 'Ports', 'Rigs');
	// Counted after the new list is in, so that only what Enter sends could make a difference.
	const count = sent.length;
	document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
	expect([sent.length, notices.length]).toEqual([count, 1]);
});
