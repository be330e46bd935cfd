/**
 * Entries that the host or another part of the client takes out of the menus, and brings back. They are named by their
 * ids or by the commands for which they stand, and stay away when the menus are built anew.
 */

import type { Menubar } from './Menubar';

export const hiding = {
	_getItems(this: Menubar): HTMLElement[] {
		return [...(this._menubarCont?.querySelectorAll('li') ?? [])];
	},

	_getItem(this: Menubar, targetId: string): HTMLElement | null {
		return this._getItems().find(({ id }) => id === `menu-${targetId}`) ?? null;
	},

	hasItem(this: Menubar, targetId: string): boolean {
		return this._getItem(targetId) !== null;
	},

	/** An action may also be named by its id. */
	_getItemsForCommand(this: Menubar, commandId: string): HTMLElement[] {
		return this._getItems().filter((item) => {
			const { type, vyx, vyxid, id } = item.querySelector('a')!.dataset;
			if (type === 'vyxcommand') return vyx === commandId;
			return type === 'action' && [id, vyxid ?? vyx].includes(commandId);
		});
	},

	/** These four say whether there is such an entry. */
	hideItem(this: Menubar, targetId: string): boolean {
		const item = this._getItem(targetId);
		return this._hide(targetId, item ? [item] : []);
	},
	showItem(this: Menubar, targetId: string): boolean {
		return this._show(targetId, () => [this._getItem(targetId)]);
	},
	hideVyxItem(this: Menubar, command: string): boolean {
		return this._hide(command, this._getItemsForCommand(command));
	},
	showVyxItem(this: Menubar, command: string): boolean {
		return this._show(command, () => this._getItemsForCommand(command));
	},

	_hide(this: Menubar, name: string, items: HTMLElement[]): boolean {
		if (!items.length) return false;
		this._hiddenItems.add(name);
		for (const item of items) item.hidden = true;
		this._map!.topToolbar?.refresh();
		return true;
	},

	/** The menus may have been built without the entry. */
	_show(this: Menubar, name: string, find: () => (HTMLElement | null)[]): boolean {
		this._hiddenItems.delete(name);
		const isThere = () => find().some((item) => item && !item.hidden);
		if (!isThere()) this.refresh();
		this._map!.topToolbar?.refresh();
		return isThere();
	},
};
