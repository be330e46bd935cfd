/*
 * Tests the ribbon on the screen, `NotebookbarBase`, together with a small definition of four
 * tabs. `beforeEach` puts the two host elements into the page, makes new layouting and event
 * services, and lets the answers of the UI manager depend on `hidden` and `isCollapsed`. The tests
 * then play the user, the engine and the host: they click tabs, change the context or send
 * messages, and read the result from the DOM. Changes that go through the layouting queue need
 * `settled` before the look.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../test/testMap';
import { DocEvents } from '../../app/DocEvents';
import { LayoutingService } from '../../app/LayoutingService';
import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { addWidgets } from '../jsdialog/builder/widgetTable';
import { OpenDropdown } from '../jsdialog/dropdown/dropdowns';
import { IsDropdownOpen } from '../jsdialog/dropdown/openDropdowns';
import { JSDialogHost } from '../jsdialog/host/JSDialogHost';
import { tabWidgets } from '../jsdialog/layout/tabControl';
import { firstWidgets } from '../jsdialog/widgets';
import { toolWidgets } from '../toolButtons/toolWidgets';
import { Notebookbar } from './Notebookbar';
import { NotebookbarBase } from './NotebookbarBase';
import { overflowWidgets } from './overflowManager';
import { commandItems, group } from './ribbonItems';
import { keyTip, type RibbonTab } from './ribbonTab';

// Has to come before the first ribbon is built, since the builder finds widgets by these tables.
addWidgets(firstWidgets, toolWidgets, tabWidgets, overflowWidgets);

/** Two tabs that always show, and two that come with what is selected. */
class Ribbon extends Notebookbar {
	/**
	 * The lookup gives undefined for Home and Insert, which makes them permanent. Table shows with
	 * the context `Table`, but Picture with `Graphic`. Ids follow from the name: `Home` has
	 * `Home-bold` and `Home-cut` in `Home-bold-group`.
	 */
	override describeTabs(): RibbonTab[] {
		return ['Home', 'Insert', 'Table', 'Picture'].map((name) => ({
			name,
			text: name,
			context: { Table: 'Table', Picture: 'Graphic' }[name],
			accessibility: keyTip(name[0]),
			items: () => [
				group(`${name}-bold-group`, name, keyTip(), [
					commandItems('text').small(`${name}-bold`, 'Bold', keyTip('B')),
					commandItems('text').small(`${name}-cut`, 'Cut', keyTip('C')),
				]),
			],
		}));
	}
}

let map: DocumentView;
let ribbon: NotebookbarBase;
let isCollapsed: boolean;
/**
 * Holds tab names, item ids and command names alike. The functions below look into it when they
 * are called, so a test can change it after the ribbon is built; the ribbon must then be told to
 * look again.
 */
const hidden = new Set<string>();
beforeEach(() => {
	map = createTestMap().map;
	document.body.insertAdjacentHTML(
		'afterbegin',
		'<nav><div id="notebookbar-tabs"></div></nav><div id="notebookbar"></div>',
	);
	app.layoutingService = new LayoutingService();
	app.events = new DocEvents();
	hidden.clear();
	isCollapsed = false;
	Object.assign(map.uiManager, {
		customButtons: [],
		isCommandVisible: (command: string) => !hidden.has(command),
		isButtonVisible: (id: string) => !hidden.has(id),
		isButtonEnabled: () => true,
		isTabVisible: (name: string) => !hidden.has(name),
		isNotebookbarCollapsed: () => isCollapsed,
		shouldSelectAIAssistantTab: () => false,
		collapseNotebookbar: () => {
			isCollapsed = true;
		},
		extendNotebookbar: () => {
			isCollapsed = false;
		},
	});
	vi.spyOn(map, 'focus').mockReturnValue(undefined);
	ribbon = new NotebookbarBase(map, new Ribbon(map));
	ribbon.onAdd();
});

const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));
const tab = (name: string) => document.getElementById(`${name}-tab-label`)!;
/**
 * The visible tabs in their order, with the selected one in capitals: `Home INSERT` means that
 * Insert is open.
 */
const tabs = () =>
	Array.from(document.querySelectorAll('.ui-tab:not(.hidden)'), ({ textContent, classList }) =>
		classList.contains('selected') ? textContent.toUpperCase() : textContent,
	).join(' ');
/**
 * Looks at the element and all its ancestors, so an item on a closed page or in a hidden group
 * counts as not shown. It throws when there is no such element.
 */
const isShown = (id: string) => !document.getElementById(id)!.closest('.hidden');

/**
 * The first context is the main one. The map gets the new context before the event is fired, so
 * listeners that read `map.context` and those that read the event see the same.
 */
function enter(...contexts: string[]): void {
	const { context: oldContext, appId = '' } = map.context;
	map.context = { appId, context: contexts[0], contexts };
	app.events.fire('contextchange', {
		...map.context,
		appId,
		contexts,
		oldAppId: '',
		oldContext,
		oldContexts: [],
	});
}

test('tabs come with what is selected, and people are back where they were when it goes', () => {
	tab('Insert').click();
	expect(tabs()).toBe('Home INSERT');
	enter('Graphic', 'Table');
	expect(tabs()).toBe('Home Insert TABLE Picture');
	tab('Picture').click();
	enter('Table');
	expect(tabs()).toBe('Home Insert TABLE');
	// Who has left the tab stays away from it.
	tab('Home').click();
	// `Table` is still among the contexts, so its tab stays, but it must not open again by itself.
	enter('Table', 'Text');
	expect(tabs()).toBe('HOME Insert Table');
	tab('Table').click();
	// The open tab goes, and the choice falls back to Home, which was open before it.
	enter('Text');
	expect(tabs()).toBe('HOME Insert');
	hidden.add('Home');
	ribbon.refreshContextTabsVisibility();
	expect(tabs()).toBe('INSERT');
});

test('the ribbon stays where a menu is open, and the menu closes when its page goes', () => {
	map.jsdialog = new JSDialogHost().addTo(map);
	tab('Insert').click();
	OpenDropdown('Insert-bold', document.getElementById('Insert-bold')!, [{ text: 'Bold' }]);
	enter('Graphic');
	// Without the menu, Picture would have opened on this change of context. Its tab appears, but
	// Insert keeps the page.
	expect([tabs(), IsDropdownOpen('Insert-bold')]).toEqual(['Home INSERT Picture', true]);
	hidden.add('Insert');
	ribbon.refreshContextTabsVisibility();
	expect([tabs(), IsDropdownOpen('Insert-bold')]).toEqual(['Home PICTURE', false]);
});

test('the keyboard is in the document when the page that had it goes', () => {
	enter('Graphic');
	document.getElementById('Picture-bold-button')!.focus();
	enter('Text');
	expect(map.focus).toHaveBeenCalledOnce();
});

test('a click on the open tab folds the page away, and any other brings it back', async () => {
	// Key tips press it too, and mean to go there.
	tab('Home').click();
	expect(isCollapsed).toBe(false);
	// A real mouse click carries a `detail` of 1, whereas `click()` above gives 0. That is how a
	// press by key tip can be told from one by mouse.
	await userEvent.click(tab('Home'));
	expect(isCollapsed).toBe(true);
	await userEvent.click(tab('Home'));
	expect(isCollapsed).toBe(false);
	// It has just opened by itself, and the click was on its way.
	enter('Table');
	tab('Table').dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
	expect([tabs(), isCollapsed]).toEqual(['Home Insert TABLE', false]);
});

test('what the engine and the host say reaches pages that are not there yet, and outlasts each rebuild', async () => {
	const warn = vi.spyOn(app.console, 'warn');
	const say = { id: '-10', jsontype: 'notebookbar' };
	const update = { type: 'toolitem', id: 'Insert-bold', text: 'Stronger' };
	// Home is open, so the page of Insert isn't built yet. The new text has to be kept in the
	// model until the click further down.
	ribbon.onJSUpdate({ data: { ...say, action: 'update', control: update } });
	ribbon.onJSAction({
		data: { ...say, action: 'action', data: { control_id: 'Picture-bold', action_type: 'hide' } },
	});
	expect(ribbon.hideItem('Insert-cut')).toBe(true);
	expect(ribbon.hideItem('unknown')).toBe(false);
	expect(warn).not.toHaveBeenCalled();
	const look = () => [isShown('Insert-cut'), document.getElementById('Insert-bold')?.textContent];
	tab('Insert').click();
	expect(look()).toEqual([false, 'Stronger']);
	enter('Graphic');
	expect(isShown('Picture-bold-group')).toBe(false);
	enter('Text');

	// Describes all the tabs anew from `describeTabs`, which still says `Bold`. The engine's text
	// and the hidden state must be laid over that again.
	ribbon.impl.refresh();
	expect(tabs()).toBe('Home INSERT');
	expect(look()).toEqual([false, 'Stronger']);
	ribbon.onRemove();
	// Arrives while the ribbon is off the screen. The definition and its model outlive that, so
	// the next `onAdd` shows the new text.
	ribbon.onJSUpdate({ data: { ...say, action: 'update', control: { ...update, text: 'Strongest' } } });
	ribbon.onAdd();
	expect(look()).toEqual([false, 'Strongest']);

	ribbon.showItem('Insert-cut');
	await settled();
	expect(isShown('Insert-cut')).toBe(true);
	ribbon.enableItem('Insert-cut', false);
	await settled();
	// A report on the command's state must not enable again what the host has disabled.
	map.fire('commandstatechanged', { commandName: '.vyx:Cut', state: 'false' });
	expect(document.getElementById('Insert-cut')!.hasAttribute('disabled')).toBe(true);
});

test('a picture that comes while its page is closed is there when that opens', () => {
	const picture = { control_id: 'Insert-bold', action_type: 'entrypicture', position: 1, image: 'data:,' };
	ribbon.onJSAction({ data: { id: '-10', jsontype: 'notebookbar', action: 'action', data: picture } });
	// The position is a number in the message but a string as the key of the cache.
	expect(ribbon.builder.rendersCache.get('Insert-bold')?.images.get('1')).toBe('data:,');
});

test('a whole ribbon of the engine changes the widgets that are known, where the client has put them', async () => {
	hidden.add('Home-cut');
	ribbon.hideItem('Home-cut');
	const widgets = ['Home-bold', 'Home-cut', 'Insert-bold', 'unknown'].map((id) => {
		return { id, type: 'toolitem', text: `New ${id}`, visible: true };
	});
	// The engine puts `Insert-bold` into the container of Home and knows no groups. Only the
	// properties are taken over: the widgets stay where the definition has them, `unknown` is
	// passed over, and `visible: true` doesn't bring back what the host has hidden.
	const page = { id: 'Home-container', type: 'container', children: widgets };
	map.fire('notebookbar', {
		data: { id: '-10', jsontype: 'notebookbar', type: 'control', children: [page] },
	});
	await settled();
	const bold = document.getElementById('Home-bold')!;
	expect([bold.textContent, isShown('Home-cut')]).toEqual(['New Home-bold', false]);
	expect(bold.closest('#Home-bold-group')).not.toBe(null);
	tab('Insert').click();
	expect(document.getElementById('Insert-bold')!.textContent).toBe('New Insert-bold');
	expect(ribbon.impl.model.getWidget('Insert-bold')!.accessibility).toMatchObject({ combination: 'B' });
});

test('a hidden command is nowhere, and comes back where it was never built', async () => {
	hidden.add('.vyx:Cut');
	expect(ribbon.showNotebookbarCommand('.vyx:Cut', false)).toBe(true);
	// The description now lacks the command, so its JSON differs from the last layout and the
	// ribbon is rebuilt without it.
	ribbon.impl.refreshIfChanged();
	expect(document.getElementById('Home-cut')).toBe(null);
	hidden.clear();
	expect(ribbon.showNotebookbarCommand('.vyx:Cut', true)).toBe(true);
	await settled();
	expect(isShown('Home-cut')).toBe(true);
	const bold = document.getElementById('Home-bold');
	ribbon.impl.refreshIfChanged();
	// The same element proves that nothing was rebuilt: showing the command had already brought
	// the last layout up to date.
	expect(document.getElementById('Home-bold')).toBe(bold);
});
