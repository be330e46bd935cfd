/** What extensions add to the ribbon: tabs of their own, and one that opens their panels. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { Extension } from '../../map/controls';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { ExtensionTab, ExtensionTabItem } from '../../protocol/extensions';
import { group } from './ribbonItems';
import { keyTip, type RibbonTab } from './ribbonTab';

const ICON = 'lc_extensions.svg';

/**
 * Works on a copy, so the list passed in stays as it was. The shared tab goes in first, which lets
 * an extension place its own tab after "Extensions".
 */
export function addExtensionTabs(own: RibbonTab[], extensions: ReadonlyMap<string, Extension>): RibbonTab[] {
	const tabs = [...own];
	const insert = (tab: RibbonTab, after?: string) => {
		// With Home and Help present, `after: 'Home'` gives place 1. A missing or unknown name
		// leads to the place of Help, and without Help to the end.
		const before = tabs.findIndex(({ name }) => name === after);
		const at = before >= 0 ? before + 1 : tabs.findIndex(({ name }) => name === 'Help');
		tabs.splice(at < 0 ? tabs.length : at, 0, tab);
	};
	const items = readEach(extensions, ownItems).filter((group) => group !== undefined);
	if (items.length) insert(sharedTab(items));
	for (const { id, tab, after } of readEach(extensions, ownTabs).flat()) {
		// Tabs inserted by earlier extensions count too, so of two with the same name the first
		// one stays.
		if (tabs.some(({ name }) => name === tab.name)) {
			app.console.warn(`extension ${id}: there is a tab "${tab.name}" already`);
		} else insert(tab, after);
	}
	return tabs;
}

/** What is wrong in a manifest costs its extension a place in the ribbon, and nobody else theirs. */
function readEach<Part>(
	extensions: ReadonlyMap<string, Extension>,
	read: (id: string, extension: Extension, place: number) => Part,
): Part[] {
	// `place` counts extensions that fail as well, so a broken one doesn't shift the letters of
	// those behind it. The result is wrapped in an array so that a list, as `ownTabs` returns,
	// stays one element until the caller flattens it.
	return [...extensions].flatMap(([id, extension], place) => {
		try {
			return [read(id, extension, place)];
		} catch (error) {
			app.console.warn(`extension ${id}: it can't be shown in the ribbon:`, error);
			return [];
		}
	});
}

function sharedTab(items: WidgetJSON[]): RibbonTab {
	return { name: 'Extensions', text: _('Extensions'), accessibility: keyTip('X'), items: () => items };
}

/** The panel of an extension, and what it has in the menu Extensions. */
function ownItems(id: string, extension: Extension, place: number): WidgetJSON | undefined {
	const { name = id, entry, icon, contributes } = extension.options.manifest;
	const panel = {
		...{ type: 'bigcustomtoolitem', command: `extension-toggle-${id}`, text: name },
		...pictureOf(extension, icon),
	};
	// Menu entries without a command disappear here, before they are numbered for their ids.
	const commands = (contributes?.extensionsMenu ?? []).flatMap(({ command }) => command ?? []);
	const buttons = [
		...(entry ? [{ ...panel, id: `extensions-${id}` }] : []),
		...commands.map((command, at) => itemOf(`extensions-${id}-${at}`, id, extension, { command })),
	];
	// An extension with neither panel nor commands gets no group, and if none has any, there is no
	// shared tab.
	if (!buttons.length) return undefined;
	// The second extension's third button gets "BC". If either letter has run out, the whole tip
	// is empty, as a lone letter would collide with others.
	const items = buttons.map((button, at) => ({
		...button,
		accessibility: keyTip(letterAt(place) && letterAt(at) && letterAt(place) + letterAt(at)),
	}));
	return group(`extensions-of-${id}`, name, keyTip(letterAt(place)), items, { icon: ICON });
}

/** Its own, if it has brought one. */
function pictureOf(extension: Extension, path?: string): { image: string } | { icon: string } {
	// A missing path and one that yields no address both end at the common icon.
	const image = path && extension.addressOf(path);
	return image ? { image } : { icon: ICON };
}

/** Nobody has more than 26, or then their last ones are reached by Tab. */
function letterAt(place: number): string {
	return 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'[place] ?? '';
}

function ownTabs(id: string, extension: Extension): { id: string; tab: RibbonTab; after?: string }[] {
	const descriptions = extension.options.manifest.contributes?.notebookbar ?? [];
	return descriptions.map((tab) => ({ id, tab: ownTab(id, extension, tab), after: tab.after }));
}

function ownTab(id: string, extension: Extension, { tab, groups = [] }: ExtensionTab): RibbonTab {
	// Built at once and not inside `items`, so that a malformed group throws while `readEach` can
	// still catch it.
	const content = groups.map(({ label = '', items = [] }, at) => {
		const buttons = items.map((item, position) => itemOf(`ext-${id}-${at}-${position}`, id, extension, item));
		return group(`ext-${id}-${at}`, label, keyTip(), buttons, { icon: ICON });
	});
	// Ids are cut at the first "-".
	return { name: tab.replaceAll('-', ' '), text: tab, accessibility: keyTip(), items: () => content };
}

function itemOf(
	widgetId: string,
	id: string,
	extension: Extension,
	{ type, command = '', title, items = [] }: ExtensionTabItem,
): WidgetJSON {
	const { icon, contributes } = extension.options.manifest;
	const find = (name: string) => contributes?.commands?.find((known) => known.id === name);
	// A command the manifest doesn't describe shows its bare name.
	const titleOf = (name: string) => find(name)?.title ?? name;
	const look = { id: widgetId, ...pictureOf(extension, find(command)?.icon ?? icon) };
	if (type !== 'menu') {
		return { ...look, type: 'bigcustomtoolitem', command: `ext:${id}:${command}`, text: titleOf(command) };
	}
	// Each entry is reduced to text and action, so menus are one level deep; an entry `run` of
	// extension `x` gets the action "ext:x:run".
	const menu = items.map(({ command = '' }) => ({ text: titleOf(command), action: `ext:${id}:${command}` }));
	return { ...look, type: 'menubutton', text: title ?? id, menu };
}
