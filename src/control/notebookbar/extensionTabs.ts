/** What extensions add to the ribbon: tabs of their own, and one that opens their panels. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { Extension } from '../../map/controls';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { ExtensionTab, ExtensionTabItem } from '../../protocol/extensions';
import { group } from './ribbonItems';
import { keyTip, type RibbonTab } from './ribbonTab';

const ICON = 'lc_extensions.svg';

export function addExtensionTabs(own: RibbonTab[], extensions: ReadonlyMap<string, Extension>): RibbonTab[] {
	const tabs = [...own];
	const insert = (tab: RibbonTab, after?: string) => {
		const before = tabs.findIndex(({ name }) => name === after);
		const at = before >= 0 ? before + 1 : tabs.findIndex(({ name }) => name === 'Help');
		tabs.splice(at < 0 ? tabs.length : at, 0, tab);
	};
	const items = [...extensions].map(ownItems).filter((group) => group !== undefined);
	if (items.length) insert(sharedTab(items));
	for (const [id, extension] of extensions) {
		const { options } = extension;
		for (const description of options.manifest.contributes?.notebookbar ?? []) {
			const tab = ownTab(id, extension, description);
			if (tabs.some(({ name }) => name === tab.name)) {
				app.console.warn(`extension ${id}: there is a tab "${tab.name}" already`);
			} else insert(tab, description.after);
		}
	}
	return tabs;
}

function sharedTab(items: WidgetJSON[]): RibbonTab {
	return { name: 'Extensions', text: _('Extensions'), accessibility: keyTip('X'), items: () => items };
}

/** The panel of an extension, and what it has in the menu Extensions. */
function ownItems(
	[id, extension]: [id: string, extension: Extension],
	place: number,
): WidgetJSON | undefined {
	const { name = id, entry, icon, contributes } = extension.options.manifest;
	const panel = {
		...{ type: 'bigcustomtoolitem', command: `extension-toggle-${id}`, text: name },
		...pictureOf(extension, icon),
	};
	const commands = (contributes?.extensionsMenu ?? []).flatMap(({ command }) => command ?? []);
	const buttons = [
		...(entry ? [{ ...panel, id: `extensions-${id}` }] : []),
		...commands.map((command, at) => itemOf(`extensions-${id}-${at}`, id, extension, { command })),
	];
	if (!buttons.length) return undefined;
	const items = buttons.map((button, at) => ({
		...button,
		accessibility: keyTip(letterAt(place) && letterAt(at) && letterAt(place) + letterAt(at)),
	}));
	return group(`extensions-of-${id}`, name, keyTip(letterAt(place)), items, { icon: ICON });
}

/** Its own, if it has brought one. */
function pictureOf(extension: Extension, path?: string): { image: string } | { icon: string } {
	const image = path && extension.addressOf(path);
	return image ? { image } : { icon: ICON };
}

/** Nobody has more than 26, or then their last ones are reached by Tab. */
function letterAt(place: number): string {
	return 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'[place] ?? '';
}

function ownTab(id: string, extension: Extension, { tab, groups = [] }: ExtensionTab): RibbonTab {
	return {
		// Ids are cut at the first "-".
		name: tab.replaceAll('-', ' '),
		text: tab,
		accessibility: keyTip(),
		items: () =>
			groups.map(({ label = '', items = [] }, at) => {
				const buttons = items.map((item, position) =>
					itemOf(`ext-${id}-${at}-${position}`, id, extension, item),
				);
				return group(`ext-${id}-${at}`, label, keyTip(), buttons, { icon: ICON });
			}),
	};
}

function itemOf(
	widgetId: string,
	id: string,
	extension: Extension,
	{ type, command = '', title, items = [] }: ExtensionTabItem,
): WidgetJSON {
	const { icon, contributes } = extension.options.manifest;
	const find = (name: string) => contributes?.commands?.find((known) => known.id === name);
	const titleOf = (name: string) => find(name)?.title ?? name;
	const look = { id: widgetId, ...pictureOf(extension, find(command)?.icon ?? icon) };
	if (type !== 'menu') {
		return { ...look, type: 'bigcustomtoolitem', command: `ext:${id}:${command}`, text: titleOf(command) };
	}
	const menu = items.map(({ command = '' }) => ({ text: titleOf(command), action: `ext:${id}:${command}` }));
	return { ...look, type: 'menubutton', text: title ?? id, menu };
}
