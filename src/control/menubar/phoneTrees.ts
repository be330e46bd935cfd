/** The menus in the forms that others show: rows of the phone's wizard, and the entries of the backstage. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { currentPageMarginId } from '../menus/entries/pageMargins';
import { isCurrentTavloPageSize } from '../menus/entries/pageSizeEntry';
import type { MenuJSON } from '../phone/wizard/menus';
import { findEntry } from './building';
import type { MenuEntry } from './definitions/MenuEntry';
import type { Menubar } from './Menubar';

const statusOf = (command: string) => app.map.stateChangeHandler.statusOf(command);

/** Commands that are switches. The state of others, such as a chosen alignment, is no check mark on a phone. */
const switches = new Set([
	'.vyx:TrackChanges',
	'.vyx:ShowTrackedChanges',
	'.vyx:TraceChangeMode',
	'.vyx:ShowChanges',
	'.vyx:ControlCodes',
	'.vyx:SpellOnline',
	'.vyx:ShowResolvedAnnotations',
	'.vyx:FreezePanes',
]);

export const phoneTrees = {
	/** The button for the menus is the label of this switch. They cover the screen, so it only ever opens them. */
	_openFromSwitch(this: Menubar): void {
		const toggle = document.getElementById('main-menu-state') as HTMLInputElement | null;
		const open = () => {
			toggle!.checked = false;
			this._map!.fire('mobilewizard', { data: this.generateFullMenuStructure() });
		};
		toggle?.addEventListener('change', open, { signal: this.signal });
	},

	/** What the button for the menus opens. */
	generateFullMenuStructure(this: Menubar): MenuJSON {
		const docType = this._map!.getDocType();
		const menus = docType ? this.options[`mobile${docType}`] : [];
		return {
			id: 'menubar',
			type: 'menubar',
			enabled: true,
			text: _('Menu'),
			executionType: 'menu',
			children: this._generateChildren(menus),
		};
	},

	/** What the button for inserting opens. */
	generateInsertMenuStructure(this: Menubar): MenuJSON | undefined {
		const docType = this._map!.getDocType();
		return docType && this._generateMenuStructure(this.options.mobileInsertMenu[docType], true);
	},

	_generateChildren(this: Menubar, menu: MenuEntry[] = []): MenuJSON[] {
		const { _map: map } = this;
		return menu
			.filter((entry) => this._checkItemVisibility(entry))
			.filter((entry) => map!.isEditMode() || entry.menu || this._isAllowedInView(entry))
			.map((entry) => this._generateMenuStructure(entry))
			.filter((node) => node !== undefined)
			.filter(({ type, children }) => type !== 'submenu' || children.length > 0);
	},

	/** Nothing for a line, and for what only apps have, or only browsers. */
	_generateMenuStructure(this: Menubar, item: MenuEntry, mainMenu?: boolean): MenuJSON | undefined {
		const { id, vyx, type, menu, iconCommand, disabled } = item;
		const text = this._getLabel(item);
		const isElsewhere = item.mobileapp !== undefined && item.mobileapp !== window.ThisIsAnApp;
		if (!text || type === 'separator' || (!mainMenu && isElsewhere)) return undefined;
		const checked = this._isCheckedOnPhones(item);
		return {
			id,
			type: mainMenu ? 'mainmenu' : menu ? 'submenu' : 'menuitem',
			enabled: !disabled && statusOf(vyx ?? '').isEnabled,
			text,
			// The command for a header or a footer lacks only whether there shall be one.
			command: vyx?.endsWith('&') ? `${vyx}On:bool=${!checked}` : vyx,
			iconCommand,
			executionType: type === 'menu' || type === 'action' ? type : 'command',
			data: item,
			checked,
			children: this._generateChildren(menu),
		};
	},

	_isCheckedOnPhones(this: Menubar, { id = '', vyx = '', tag = '' }: MenuEntry): boolean {
		const [name] = vyx.split('?');
		if (tag) return this._isChecked({ vyx, tag });
		if (switches.has(vyx)) return statusOf(vyx).isOn === true;
		if (name === '.vyx:TavloPageSize') return isCurrentTavloPageSize(vyx);
		if (id.startsWith('pagemargins-')) return id === `pagemargins-${currentPageMarginId()}`;
		if (id === 'togglea11ystate') return window.prefs.getBoolean('accessibilityState');
		const isDark = window.prefs.getBoolean('darkTheme');
		if (id === 'toggledarktheme') return isDark;
		return id === 'invertbackground' && isDark && !this._map!.uiManager.isBackgroundDark();
	},

	/** All menus in one, for when the bar is hidden. */
	getMenuEntries(this: Menubar): DropdownEntry[] {
		const docType = this._map!.getDocType();
		return docType ? this._getMenuDefinitions(this.options[docType]) : [];
	},

	/** The File menu, for the start screen of the desktop apps. */
	getFileMenuEntries(this: Menubar): DropdownEntry[] {
		const docType = this._map!.getDocType();
		const file = docType && this.options[docType].find(({ id }) => id === 'file');
		return file ? this._getMenuDefinitions(file.menu ?? []) : [];
	},

	_getMenuDefinitions(this: Menubar, menu: MenuEntry[]): DropdownEntry[] {
		const entries: DropdownEntry[] = [];
		for (const entry of menu) {
			if (!this._checkItemVisibility(entry)) continue;
			const { id, type, vyx } = entry;
			const isChecked = () => this._isChecked(entry);
			if (type === 'separator') {
				if (entries.length && entries.at(-1)!.type !== 'separator') entries.push({ type });
				continue;
			}
			if (entry.hidden || (entry.tablet === false && window.mode.isTablet())) continue;
			const isEnabled = () => statusOf(vyx?.split('?')[0] ?? id ?? '').isEnabled;
			const described: DropdownEntry = {
				id,
				text: this._getLabel(entry),
				isEnabled,
				// Asked each time the menu opens.
				get checked() {
					return isChecked() || undefined;
				},
			};
			if (type === 'menu') {
				described.items = this._getMenuDefinitions(entry.menu ?? []);
				if (!described.items.length) continue;
			} else if (type !== 'action' && vyx) described.vyx = vyx;
			entries.push(described);
		}
		if (entries.at(-1)?.type === 'separator') entries.pop();
		return entries;
	},

	_findSubMenuByName(this: Menubar, menuTarget: MenuEntry, nameString: string): MenuEntry | null {
		return findEntry([menuTarget], (entry) => this._getLabel(entry) === nameString) ?? null;
	},
};
