/*
 * Checks the registered menus and the widgets inside them against a test map that records what is
 * sent. Before each test a new map with the right to edit is made, and the type of the document is
 * "text" unless a test says otherwise. Tests then set the state of commands or the properties of
 * the host, open an entry or widget, and compare what is shown, what went to `sent` and what the
 * callback heard.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import './conditionalFormats/formatGalleries';
import { PageMarginEntry } from './entries/pageMarginEntry';
import { currentTavloPageMarginId, pageMarginOptions } from './entries/pageMargins';
import { htmlContent } from './htmlContent';
import { MenuDefinitions } from './MenuDefinitions';

/**
 * Belongs to the map of the current test, so it starts afresh with each one.
 */
let sent: (string | Blob)[];
let docType: ReturnType<typeof vi.spyOn>;
beforeEach(() => {
	const created = createTestMap();
	sent = created.sent;
	created.map.setPermission('edit');
	// Stubs for two methods of the manager, which have no result here.
	Object.assign(created.map.uiManager, { getPresentFrom: vi.fn(), getPresentView: vi.fn() });
	docType = vi.spyOn(created.map, 'getDocType').mockReturnValue('text');
});

/**
 * Plays the part of the engine reporting the state of a command.
 */
const setState = (command: string, state: unknown) => app.map.stateChangeHandler.setItemValue(command, state);
const builder = (callback = vi.fn()) => new JSDialogBuilder({ cssClass: 'jsdialog', callback });

test('every entry of the menus has a label and does something', () => {
	// Goes down into submenus through `items`. Entries with a `type`, such as separators and
	// widgets, have neither label nor command to check.
	const check = (entry: DropdownEntry): void => {
		if (entry.type) return;
		expect(entry.text, JSON.stringify(entry)).toBeTruthy();
		expect(entry.vyx ?? entry.action ?? entry.items, entry.text).toBeTruthy();
		// What has no label is called by the name of its command.
		expect(entry.text).not.toMatch(/^[A-Z][a-z]+[A-Z]\w*$/);
		entry.items?.forEach(check);
	};
	for (const entries of MenuDefinitions.values()) entries.forEach(check);
});

// The menus exist before the host's properties are set. The test therefore also shows that
// `hidden` is worked out at each reading and not when the lists are made.
test.each([
	[{}, ['localgraphic']],
	[{ EnableInsertRemoteImage: true }, ['localgraphic', 'remotegraphic']],
	[{ EnableInsertRemoteImage: true, DisableInsertLocalImage: true }, ['remotegraphic']],
	[{ DisableInsertLocalImage: true }, []],
])('with %j of the host, pictures come from %j', (host, offered) => {
	Object.assign(app.map.wopi, host);
	const entries = MenuDefinitions.get('InsertImageMenu')!;
	expect(entries.filter(({ hidden }) => !hidden).map(({ action }) => action)).toEqual(offered);
});

// Deviations of 1 and 2 are still "wide", one of 3 is not. In the second state the top is exact,
// so the bottom alone decides, and the result is an empty id.
test('the margins of a spreadsheet are recognised, though the engine gives them back a little off', () => {
	docType.mockReturnValue('spreadsheet');
	const [top, right] = [2540, 5080];
	setState('.vyx:TavloPageMargin', { left: right, right, top: top + 1, bottom: top + 2 });
	expect(currentTavloPageMarginId()).toBe('wide');
	setState('.vyx:TavloPageMargin', { left: right, right, top, bottom: top + 3 });
	expect(currentTavloPageMarginId()).toBe('');
});

// The last number is how many commands go out: two for a text, of which the first is compared, one
// for a spreadsheet and none for a presentation.
test.each([
	['text', 'PageLRMargin?Page.Left:long=1270&Page.Right:long=1270', 2],
	[
		'spreadsheet',
		'TavloPageMargin?Page.LeftMargin:long=1270&Page.RightMargin=1270&Page.TopMargin:long=1270&Page.BottomMargin=1270',
		1,
	],
	['presentation', undefined, 0],
])('narrow margins in a %s', (type, command, count) => {
	docType.mockReturnValue(type);
	const callback = vi.fn();
	const parent = document.createElement('div');
	const data = { id: 'margins', type: 'pagemarginentry', options: pageMarginOptions };
	PageMarginEntry(parent, data, builder(callback));
	parent.querySelector<HTMLElement>('#narrow')!.click();
	// Other messages may be in the list, and a Blob has no `startsWith`, hence the conversion.
	const commands = sent.filter((line) => String(line).startsWith('vyx'));
	expect(commands).toHaveLength(count);
	if (command) expect(commands[0]).toBe(`vyx .vyx:${command}`);
	// The menu is closed in all three cases, even where nothing was sent. Arguments after the
	// third are left out of the comparison.
	expect(callback.mock.lastCall?.slice(0, 3)).toEqual(['dialog', 'close', { id: 'margins' }]);
});

// Among the cases are a state of saving that isn't known, the passing read-only mode, and a name
// that every plain object would answer to.
test.each([
	[{ htmlId: 'documentstatus', text: 'SAVING' }, 'Saving...'],
	[{ htmlId: 'documentstatus', text: 'other' }, ''],
	[{ htmlId: 'permissionmode', isReadOnlyMode: true }, 'Read-only'],
	[{ htmlId: 'permissionmode', isReadOnlyMode: true, canUserWrite: true }, ''],
	[{ htmlId: 'statewordcount', text: '3 words', enabled: false }, '3 words'],
	[{ htmlId: '__proto__' }, ''],
])('%j reads "%s"', (data, text) => {
	const parent = document.createElement('div');
	// Filled twice, so that the count of one child below proves that the first content was
	// replaced.
	for (let i = 0; i < 2; i++) htmlContent(parent, { type: 'htmlcontent', ...data }, builder());
	expect(parent.textContent).toBe(text);
	expect(parent.childElementCount).toBe(data.htmlId === '__proto__' ? 0 : 1);
	// Three outcomes: true where `enabled` is false, false for other items, and undefined where
	// there is no element at all.
	expect(parent.firstElementChild?.hasAttribute('disabled')).toBe(
		'enabled' in data ? true : data.htmlId === '__proto__' ? undefined : false,
	);
});

// 'iconset' is no item of the status bar, so it is looked up among the popups. Both the closing
// and the command have to happen exactly once.
test('a choice of icons for the values of cells closes the menus and names its number', () => {
	const closeCallback = vi.fn();
	const parent = document.createElement('div');
	htmlContent(parent, { type: 'htmlcontent', htmlId: 'iconset', closeCallback }, builder());
	parent.querySelector<HTMLElement>('[aria-label="3 Traffic Lights"]')!.click();
	expect(closeCallback).toHaveBeenCalledOnce();
	expect(sent).toEqual(['vyx .vyx:IconSetFormatDialog?IconSet:short=3']);
});
