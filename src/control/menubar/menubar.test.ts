/*
 * Builds the real menu bar on a test map and checks it through the page: links are found by their
 * text, submenus are opened by hand, and clicks are judged by what reaches the engine or the host.
 * Before each test the map, the layer, the dispatcher and the bar are made anew, so hidden
 * commands or a changed permission don't leak into the next one. What is ruled out at build time
 * needs a refresh to take effect, while marks need the submenu to be opened again.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { setFeatureFlags } from '../../initialization/featureflags';
import { Dispatcher } from '../../map/commands/Dispatcher';
import type { DocumentView } from '../../map/DocumentView';
import { Menubar } from './Menubar';

let map: DocumentView;
let sent: (string | Blob)[];
let hostMessages: { msgId: string; args?: object }[];
let menubar: Menubar;

/**
 * The whole text has to match, so a label with markup in it is found only if the bar has inserted
 * it as plain text.
 */
const linkOf = (name: string) =>
	[...document.querySelectorAll<HTMLElement>('#main-menu a')].find(({ textContent }) => textContent === name);

/** What the menu with that entry shows, with "-" for lines. */
function shownWith(name: string): string[] {
	const menu = linkOf(name)!.closest('ul')!;
	// Check marks, disabled entries and lines are worked out only as a submenu opens, so without
	// this call the links would still show their earlier state.
	menubar._beforeShow(undefined, menu);
	const links = [...menu.querySelectorAll<HTMLElement>(':scope > li > a')].filter(({ hidden }) => !hidden);
	return links.map(({ className, textContent }) => (className.includes('separator') ? '-' : textContent));
}

beforeEach(() => {
	({ map, sent, hostMessages } = createTestMap());
	setFeatureFlags(Browser);
	document.body.insertAdjacentHTML('afterbegin', '<input type="checkbox" id="main-menu-state">');
	// The check for hidden entries calls has() on both sets, so they must exist before the bar is
	// built.
	Object.assign(map.uiManager, { hiddenMenuItems: new Set(), hiddenCommands: new Set() });
	map.setPermission('edit');
	window.enableExperimentalFeatures = true;
	app.definitions.dispatcher = Dispatcher;
	app.dispatcher = new Dispatcher('text');
	addTestLayer(map, { _toolbarCommandValues: new Map() });
	menubar = new Menubar().addTo(map);
});

test('page styles are switched by their own headers, whatever they are called', () => {
	// The "&" and the angle brackets show that the name is encoded in the command and not read as
	// markup in the label.
	const style = '<b>First</b> & last';
	map._docLayer._toolbarCommandValues.set('.vyx:StyleApply', { HeaderFooter: [style] });
	map.fire('updatetoolbarcommandvalues', { commandName: '.vyx:StyleApply', commandValues: {} });
	const command = `vyx .vyx:InsertPageHeader?PageStyle:string=${encodeURIComponent(style)}`;
	expect(shownWith(style)).toEqual(['All', style]);
	linkOf(style)!.click();
	expect(sent.at(-1)).toBe(`${command}&On:bool=true`);
	map.stateChangeHandler.setItemValue('.vyx:InsertPageHeader', { [style]: true });
	// The new state reaches the link only on opening; after that the same click asks for false
	// instead of true.
	shownWith(style);
	expect(linkOf(style)!.ariaChecked).toBe('true');
	linkOf(style)!.click();
	expect(sent.at(-1)).toBe(`${command}&On:bool=false`);
});

test('extensions have a menu and add to others, once however often the menus are built', () => {
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	const invokeCommand = vi.fn();
	const contributes = {
		commands: [{ id: 'run', title: 'Run it' }],
		extensionsMenu: [{ command: 'run' }, { command: 'gone' }],
		menus: { edit: ['run'], tools: ['run', 'gone'] },
	};
	const manifest = { name: 'Sample', contributes };
	map._extensions.set('sample', {
		options: { manifest },
		addressOf: () => undefined,
		toggle() {},
		invokeCommand,
	});
	menubar.refresh();
	// Drops the warnings of the first refresh, so that the three below come from a single build.
	warn.mockClear();
	menubar.refresh();
	expect(warn.mock.calls.map(([text]) => text)).toEqual([
		'extension sample: contributes.extensionsMenu names unknown command "gone"',
		'extension sample: contributes.menus names unknown menu "edit"',
		'extension sample: contributes.menus["tools"] names unknown command "gone"',
	]);
	// One link is in the extensions' own menu and one in Tools; entries that piled up over the
	// builds would give more.
	expect(document.querySelectorAll('[data-id="ext:sample:run"]')).toHaveLength(2);
	linkOf('Run it')!.click();
	expect(invokeCommand).toHaveBeenCalledWith('run');
});

test('lines part only what shows, and readers have the buttons of the host', () => {
	map.uiManager.hiddenCommands.add('.vyx:Paste').add('.vyx:PasteSpecial');
	// Hidden commands are left out while building, so the bar has to be built again.
	menubar.refresh();
	expect(shownWith('Undo')).toEqual([
		...['Undo', 'Redo', '-', 'Cut', 'Copy', 'Select All', '-'],
		...['Find and Replace...', '-', 'Track Changes', '-', 'Go to Page...'],
	]);
	map.setPermission('readonly');
	map.fire('addmenu', { id: 'mail', label: '<i>Mail</i>' });
	expect(shownWith('Select All')).toEqual(['Copy', 'Select All', '-', 'Track Changes']);
	vi.spyOn(app.console, 'warn').mockReturnValue();
	linkOf('<i>Mail</i>')!.click();
	expect(hostMessages).toContainEqual({ msgId: 'Clicked_Button', args: { Id: 'mail' } });
	map.setPermission('edit');
	expect(linkOf('<i>Mail</i>')).toBeUndefined();
});

test('the menus behind one button have the same marks, each time that they open', () => {
	const find = (menu: string, text: string) =>
		menubar
			.getMenuEntries()
			.find((entry) => entry.text === menu)!
			.items!.find((entry) => entry.text === text)!;
	// Both entries are fetched once and kept: checked is a getter and isEnabled a function, so the
	// same objects must follow the later state changes.
	const marks = find('View', 'Formatting Marks');
	const undo = find('Edit', 'Undo');
	expect([marks.checked, undo.isEnabled!()]).toEqual([undefined, true]);
	map.fire('commandstatechanged', { commandName: '.vyx:ControlCodes', state: 'true' });
	map.fire('commandstatechanged', { commandName: '.vyx:Undo', state: 'disabled' });
	expect([marks.checked, undo.isEnabled!()]).toEqual([true, false]);
});
