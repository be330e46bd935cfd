/*
 * Plays the engine against the real `Sidebar`, `ListPane`, `LatePanes` and `applyViewPreferences`:
 * messages go straight to a handler or are fired on a test map, and the commands that leave the
 * client gather in `page.sent`. The preferences are a plain object behind stubs of `uiManager`, so
 * a test can read what a pane has stored and change what it will read next. Page, preferences and
 * sidebar are made anew before each test, and the helpers look them up when called.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap, type TestMap } from '../../../test/testMap';
import type { AppState } from '../../core/app';
import { app } from '../../core/app';
import { WindowId } from '../../protocol/dialogs/windows';
import { basicWidgets } from '../jsdialog/basic/basicWidgets';
import { addWidgets } from '../jsdialog/builder/widgetTable';
import { panelWidgets } from '../jsdialog/layout/panels';
import { LatePanes } from './LatePanes';
import { ListPane } from './ListPane';
import { Sidebar } from './Sidebar';
import { applyViewPreferences } from './viewPreferences';

addWidgets([...panelWidgets, ...basicWidgets]);

let page: TestMap;
let preferences: Record<string, unknown>;
let sidebar: Sidebar;
let isWanted: boolean;

const message = { id: WindowId.Sidebar, jsontype: 'sidebar' };
/**
 * One string serves as id and title of the deck. The id decides whether a waited-for deck has come
 * and which preference is stored.
 */
const describe = (id: string) =>
	sidebar.onSidebar({ data: { ...message, type: 'container', children: [{ type: 'deck', id, text: id }] } });
/**
 * `onSidebar` takes the closing branch for any `action`, without looking at children.
 */
const tellClosed = () => sidebar.onSidebar({ data: { ...message, action: 'close' } });

beforeEach(() => {
	page = createTestMap();
	const { map } = page;
	// `showSidebarImpl` calls this on the layer when the visibility changes, so the layer must
	// have it.
	addTestLayer(map, { recalculateZoomOnResize() {} });
	// Must stand before `new Sidebar`, which looks up the wrapper and the panel by id. No
	// container is given, so `setupContainer` makes one in the panel.
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="sidebar-dock-wrapper"><div id="sidebar-panel"></div></div>',
	);
	preferences = {};
	isWanted = true;
	Object.assign(map.uiManager, {
		setDocTypePref: (name: string, value: unknown) => Object.assign(preferences, { [name]: value }),
		setDocTypeMultiplePrefs: (values: object) => Object.assign(preferences, values),
		getBooleanDocTypePref: (name: string, absent = false) => preferences[name] ?? absent,
		initializeAIAssistant() {},
		sidebarOpensOnLoad: () => isWanted,
		storedSidebarDeckCommand: () => (preferences.StyleListDeck ? '.vyx:SidebarDeck.StyleListDeck' : ''),
	} satisfies Partial<Record<keyof AppState['map']['uiManager'], unknown>>);
	// Tasks run at once, so their effects are there when the call returns.
	app.layoutingService ??= { appendLayoutingTask: (task: () => void) => void task() } as never;
	map._permission = 'edit';
	map.sidebar = sidebar = new Sidebar(map);
});

test('the next document has the deck that was open last', () => {
	describe('StyleListDeck');
	expect([sidebar.isVisible(), preferences]).toEqual([
		true,
		{ ShowSidebar: true, PropertyDeck: false, StyleListDeck: true },
	]);
	new LatePanes(page.map);
	expect(page.sent).toEqual(['vyx .vyx:SidebarShow', 'vyx .vyx:SidebarDeck.StyleListDeck']);
	// The engine shows the usual one on the way.
	describe('PropertyDeck');
	// The waited-for command is that of `StyleListDeck`, so `onSidebar` returned before it touched
	// the content or the preferences.
	expect(sidebar.deckState.activeDeckId).toBe('StyleListDeck');
	// The expected deck ends the waiting, which is why the next description of `PropertyDeck` is
	// accepted and remembered.
	describe('StyleListDeck');
	describe('PropertyDeck');
	expect(preferences).toMatchObject({ PropertyDeck: true, StyleListDeck: false });
	tellClosed();
	expect([sidebar.isVisible(), preferences.ShowSidebar]).toEqual([false, false]);
});

test('who only reads has no sidebar, and no later document forgets it for that', () => {
	new LatePanes(page.map);
	describe('PropertyDeck');
	page.sent.length = 0;
	const setPermission = (permission: 'edit' | 'readonly') => {
		// Set before the permission changes, so that whoever asks during the change gets the new
		// answer.
		isWanted = permission === 'edit';
		page.map.setPermission(permission);
	};
	setPermission('readonly');
	expect(sidebar.isVisible()).toBe(false);
	// The pane is hidden already, so this late answer must do nothing. Going through
	// `closeSidebar` would store `ShowSidebar: false`.
	tellClosed();
	setPermission('edit');
	expect(preferences.ShowSidebar).toBe(true);
	expect(page.sent).toEqual(['vyx .vyx:SidebarHide', 'vyx .vyx:SidebarShow']);
});

test('who types in a panel goes on when the engine describes all of it anew', () => {
	const describeField = (text: string, id = 'size') => {
		const deck = { type: 'deck', id: 'PropertyDeck', children: [{ type: 'edit', id, text }] };
		sidebar.onSidebar({ data: { ...message, type: 'container', children: [deck] } });
	};
	// Looked up anew each time, because `buildContent` replaces the elements.
	const field = () => sidebar.container.querySelector('input')!;
	describeField('12');
	field().focus();
	field().select();
	document.execCommand('insertText', false, '2');
	// The engine still says 12 while the field holds 2. Text and caret must both survive the
	// rebuilding for the 4 to make 24.
	describeField('12');
	document.execCommand('insertText', false, '4');
	expect([document.activeElement, field().value]).toEqual([field(), '24']);
	expect(page.sent).toEqual([]);
});

test('who is at the last place that a search has found goes on in the document when that has gone', () => {
	const { map } = page;
	document.body.insertAdjacentHTML(
		'beforeend',
		'<div id="quickfind-dock-wrapper"><div id="quickfind-panel"></div></div>',
	);
	const [onChange, toDocument] = [vi.fn(), vi.spyOn(map, 'focus').mockReturnValue()];
	new ListPane(map, 'quickfind', onChange);
	const found = (...ids: string[]) =>
		map.fire('quickfind', {
			data: {
				...{ id: WindowId.QuickFind, jsontype: 'quickfind', type: 'container' },
				children: ids.map((id) => ({ type: 'edit', id })),
			},
		});
	found('hit');
	document.querySelector<HTMLElement>('#quickfind-dock-wrapper input')!.focus();
	found();
	// `onChange` runs once for each message, and the document gets the focus once.
	expect([onChange.mock.calls.length, toDocument.mock.calls.length]).toEqual([2, 1]);
});

test('who has opened something else in the place of the panels keeps it when the server begins anew', () => {
	const { map, sent } = page;
	new LatePanes(map);
	map.fire('dockcontent', { wrapper: sidebar.wrapper, jsontype: 'cleanup' });
	sent.length = 0;
	map.fire('viewreplaced');
	expect(sent).toEqual([]);
	// A null `jsontype` says that the dock is free again, so the next new view may ask for the
	// sidebar.
	map.fire('dockcontent', { wrapper: sidebar.wrapper, jsontype: null });
	map.fire('viewreplaced');
	expect(sent).toEqual(['vyx .vyx:SidebarShow']);
});

test('an engine that closes its deck late leaves alone what has taken the place', () => {
	describe('PropertyDeck');
	sidebar.closeSidebar();
	preferences.ShowSidebar = true;
	// Visible without `coreBased` is how the dock looks when another component has it; `isVisible`
	// is then false for the sidebar.
	sidebar.wrapper.classList.add('visible');
	tellClosed();
	expect([sidebar.wrapper.className, preferences.ShowSidebar]).toEqual(['visible', true]);
});

test('new settings are followed, and only what differs is asked for', () => {
	const { map, sent } = page;
	// The toggle writes to the same list as the commands, so the order among them is checked too.
	const shown = { isStatusBarVisible: () => true, toggleStatusBar: () => sent.push('status bar') };
	Object.assign(map.uiManager, shown);
	describe('PropertyDeck');
	map.stateChangeHandler.setItemValue('.vyx:SpellOnline', 'true');
	applyViewPreferences(map);
	expect(sent).toEqual([]);
	map.showComments = (show) => sent.push(`comments: ${show}`);
	Object.assign(preferences, {
		ShowAnnotations: false,
		ShowStatusbar: false,
		spellOnline: false,
		StyleListDeck: true,
	});
	applyViewPreferences(map);
	preferences.ShowSidebar = false;
	// The engine's reports now agree with the preferences, so neither spelling nor comments are
	// asked for again.
	map.stateChangeHandler.setItemValue('.vyx:SpellOnline', 'false');
	map.stateChangeHandler.setItemValue('showannotations', 'false');
	// The stub reports a visible status bar even after the toggle, so the preference goes back to
	// true to match. That leaves the sidebar as the one difference, hence the single `SidebarHide`
	// at the end.
	preferences.ShowStatusbar = true;
	applyViewPreferences(map);
	expect(sent).toEqual([
		'comments: false',
		'status bar',
		'vyx .vyx:SpellOnline',
		'vyx .vyx:SidebarDeck.StyleListDeck',
		'vyx .vyx:SidebarHide',
	]);
});
