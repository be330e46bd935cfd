/** Menus on a phone: the entries are rows of the wizard, and submenus have levels of their own. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { elementIdOf, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { widget } from '../../jsdialog/builder/widgetTable';
import { part } from '../../jsdialog/layout/frames';
import { explorableEntry } from './explorableEntry';

/** An entry of a context menu, as the client describes it for all devices. */
export interface MenuEntry {
	name?: string;
	/** The name is markup. */
	isHtmlName?: boolean;
	callback?: () => void;
	items?: Menu;
	/** An engine command; without it, the key of the entry. */
	command?: string;
	checked?: boolean;
	_checked?: () => boolean;
	/** The command whose icon it has. */
	_image?: string;
	icon?: string;
	visible?: () => boolean;
}

export type Menu = Record<string, MenuEntry> | MenuEntry[];

/** An entry as a row of the wizard, or the whole menu. */
export interface MenuJSON extends WidgetJSON {
	executionType: 'menu' | 'callback' | 'command' | 'action';
	callback?: () => void;
	/** The label came from markup. */
	hyperlink?: boolean;
	iconCommand?: string;
	children: MenuJSON[];
}

export function getMenuStructureForMobileWizard(menu: Menu): MenuJSON {
	const children = entriesOf(menu, ([key, entry]) => convert(entry, entry.command || key));
	return { type: 'mainmenu', enabled: true, text: '', executionType: 'menu', children };
}

function entriesOf(
	menu: Menu,
	toNode: (entry: [key: string, entry: MenuEntry]) => MenuJSON | undefined,
): MenuJSON[] {
	return Object.entries<MenuEntry>(menu as Record<string, MenuEntry>)
		.map(toNode)
		.filter((node) => node !== undefined);
}

/** Nothing for separators, and for what isn't offered now. */
function convert(entry: MenuEntry, command: string): MenuJSON | undefined {
	const { name = '', isHtmlName, callback, items, _image, icon } = entry;
	if (command.includes('sep') || entry.visible?.() === false) return undefined;
	const node: MenuJSON = {
		type: callback || !items ? 'menuitem' : 'submenu',
		enabled: true,
		text: isHtmlName ? textOf(name) : name,
		executionType: callback ? 'callback' : items ? 'menu' : 'command',
		command,
		children: [],
	};
	if (entry.checked || entry._checked?.()) node.checked = true;
	if (callback) node.callback = callback;
	if (isHtmlName) node.hyperlink = true;
	if (_image) node.iconCommand = _image;
	if (icon) node.icon = icon;
	if (node.type === 'submenu') {
		node.children = entriesOf(items!, ([key, inner]) => convert(inner, key));
		if (entry.command) node.id = entry.command.slice('.vyx:'.length).toLowerCase();
	}
	return node;
}

function textOf(markup: string): string {
	return new DOMParser().parseFromString(markup, 'text/html').body.textContent;
}

function submenu(parent: HTMLElement, data: MenuJSON, builder: JSDialogBuilder): boolean {
	const { content } = explorableEntry(parent, data, builder);
	builder.build(content, data.children);
	return false;
}

function menuItem(parent: HTMLElement, data: MenuJSON, builder: JSDialogBuilder): boolean {
	const row = part('button', `ui-menu-item ${builder.options.cssClass}`, parent);
	row.type = 'button';
	row.disabled = data.enabled === false;
	if (data.id) row.id = elementIdOf(data.id);
	const icon = data.iconCommand ? QFUtil.getIconNameOfCommand(data.iconCommand) : data.icon;
	if (icon) {
		const image = part('img', '', row);
		image.alt = '';
		QFUtil.setImage(image, icon, builder.map);
	}
	part('span', 'ui-header-left', row).textContent = builder._cleanText(data.text);
	if (data.checked) row.ariaPressed = 'true';
	row.addEventListener('click', () => {
		run(data, builder);
		builder.wizard?.close?.();
	});
	return false;
}

function run({ executionType, callback, command, id = '' }: MenuJSON, { map }: JSDialogBuilder): void {
	if (executionType === 'callback') callback?.();
	else if (executionType === 'action') map.menubar?.executeMenuAction(id);
	else if (command) app.dispatcher.dispatch(command);
}

export const menuWidgets = [
	widget('submenu', submenu, 'mobile-wizard'),
	widget('menuitem', menuItem, 'mobile-wizard'),
];
