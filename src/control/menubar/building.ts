/** From the menus as data to the lists on the page. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { QFUtil } from '../../app/QFUtil';
import { _ } from '../../core/translate';
import { ShortcutsUtil } from '../ShortcutsUtil';
import type { MenuEntry } from './definitions/MenuEntry';
import { isShown, setDisabled } from './links';
import type { Menubar } from './Menubar';
import { MenuWidget } from './MenuWidget';

export const building = {
	/** The list comes after the switch that opens the menus on phones. */
	_placeList(this: Menubar): void {
		const list = document.createElement('ul');
		list.id = 'main-menu';
		list.className = 'qf-menu';
		list.hidden = window.mode.isSmallScreenDevice();
		document.getElementById('main-menu')?.remove();
		document.getElementById('main-menu-state')?.after(list);
		this._menubarCont = list;
	},

	/** The menus of the document's type, from now on. */
	_onDocLayerInit(this: Menubar): void {
		this._onInitLanguagesMenu();
		this._offerPageStyles();
		this.refresh();
	},

	/**
	 * What somebody may do has changed, or what there is to do. Whoever is in the menus stays there. Phones have no list:
	 * they ask for trees when somebody opens the menus.
	 */
	refresh(this: Menubar): void {
		const { _menubarCont: list, _map: map } = this;
		const docType = map?.getDocType();
		if (!list || !docType || window.mode.isSmallScreenDevice()) return;
		const focused = list.contains(document.activeElement) ? document.activeElement!.closest('li') : null;
		this._widget?.destroy();
		const menus = this.options[docType];
		this._refreshExtensionsMenu(menus);
		this._applyExtensionMenuContributions(menus);
		this._initializeMenu(map!.isReadOnlyMode() ? [...this._hostButtons, ...menus] : menus);
		list.classList.toggle('readonly', map!.isReadOnlyMode());
		list.classList.toggle('sm-rtl', document.documentElement.dir === 'rtl');
		list.role = 'menubar';
		list.ariaLabel = _('Menus');
		list.tabIndex = 0;
		this._widget = new MenuWidget(list, {
			onSelect: (event, link) => this._onItemSelected(event, link),
			onBeforeShow: (event, menu) => this._beforeShow(event, menu),
			onDismiss: () => map!.focus(),
		});
		if (!focused) return;
		const again = document.getElementById(focused.id)?.querySelector('a');
		if (again?.checkVisibility()) again.focus();
		else map!.focus();
	},

	_initializeMenu(this: Menubar, menu: MenuEntry[]): void {
		this._isFileODF = QFUtil.isFileODF(this._map!);
		const hasBackstage = window.detect(window.features.backstage);
		const entries = menu.map((entry): MenuEntry => {
			const isFile = entry.id === 'file' && hasBackstage;
			return isFile ? { ...entry, type: 'action', menu: undefined } : entry;
		});
		this._menubarCont?.replaceChildren(...this._createMenu(entries));
	},

	_createMenu(this: Menubar, menu: MenuEntry[]): HTMLLIElement[] {
		return menu
			.filter((entry) => this._checkItemVisibility(entry))
			.map((entry) => this._createItem(entry))
			.filter((item) => item !== undefined);
	},

	/** Nothing for a submenu in which nothing is to be seen. */
	_createItem(this: Menubar, entry: MenuEntry): HTMLLIElement | undefined {
		const item = document.createElement('li');
		item.role = 'presentation';
		if (entry.id) item.id = `menu-${entry.id}`;
		if (entry.id === 'closedocument' && this._map!.isReadOnlyMode()) item.className = 'readonly';
		const link = document.createElement('a');
		item.append(link);
		if (entry.type === 'separator') {
			item.ariaHidden = 'true';
			link.role = 'separator';
			link.className = 'separator disabled';
			link.tabIndex = -1;
		} else this._fillLink(link, entry);
		if (entry.type === 'menu') {
			const entries = this._createMenu(entry.menu ?? []);
			if (!entries.some((item) => this._isOffered(item))) return undefined;
			const list = document.createElement('ul');
			list.append(...entries);
			item.append(list);
		}
		link.hidden = Boolean(entry.hidden) || (entry.tablet === false && window.mode.isTablet());
		return item;
	},

	_fillLink(this: Menubar, link: HTMLElement, entry: MenuEntry): void {
		const { type, vyx, id, vyxid, tag } = entry;
		link.role = 'menuitem';
		link.tabIndex = 0;
		link.append(this._getLabel(entry));
		const names = [vyx, entry.shortcut, vyxid, id];
		const shortcut = names.find((name) => name && ShortcutsUtil.hasShortcut(name));
		if (shortcut) {
			const keys = document.createElement('span');
			keys.className = 'shortcut';
			keys.textContent = ShortcutsUtil.getShortcutText(shortcut)!;
			// Readers say it by themselves, behind the name.
			keys.ariaHidden = 'true';
			link.ariaKeyShortcuts = ShortcutsUtil.map().get(shortcut)!.replace('Ctrl', 'Control');
			link.append(' ', keys);
		}
		setDisabled(link, entry.disabled === true);
		if (type === 'menu') return;
		const data = link.dataset;
		if (type === 'action') {
			data.type = 'action';
			data.id = id;
			if (vyxid) data.vyxid = vyxid;
			if (entry.postmessage) data.postmessage = 'true';
		} else if (vyx) data.type = 'vyxcommand';
		if (vyx) data.vyx = vyx;
		if (tag) data.tag = tag;
		if (entry.hideWhenDisabled) data.hidewhendisabled = 'true';
	},

	_getLabel(this: Menubar, { name, vyx, id }: MenuEntry): string {
		if (id === 'toggleuimode') {
			return this._map!.uiManager.shouldUseNotebookbarMode() ? _('Use Compact View') : _('Use Tabbed View');
		}
		return name || (vyx ? _VYX(vyx, this._map!.getDocType()) : '');
	},

	/** Whether an entry can show in this view. What only may be done now and then counts too. */
	_isOffered(this: Menubar, item: HTMLElement): boolean {
		const link = item.querySelector<HTMLElement>(':scope > a')!;
		if (!isShown(link) || link.classList.contains('separator')) return false;
		return this._map!.isEditMode() || !link.dataset.type || this._isAllowedInView(link.dataset);
	},
};

/** A menu in a list of entries, at whatever depth. */
export function findEntry(entries: MenuEntry[], test: (entry: MenuEntry) => boolean): MenuEntry | undefined {
	for (const entry of entries) {
		const found = test(entry) ? entry : findEntry(entry.menu ?? [], test);
		if (found) return found;
	}
	return undefined;
}
