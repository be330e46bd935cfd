/**
 * What the page that frames the editor wants of the bars: buttons of its own, and which of ours to hide. Its
 * wishes are kept here for the page's lifetime, and bars look here when they are built.
 */

import { app } from '../../core/app';
import type { HostButton } from '../../protocol/windowMessages/hostMessages';
import type { UIManager } from './UIManager';

export const hostButtons = {
	/** The first button of an id counts. */
	insertButton(this: UIManager, button: HostButton): void {
		if (this.customButtons.some(({ id }) => id === button.id)) return;
		this.customButtons.push(button);
		this.notebookbar?.reloadShortcutsBar();
		app.map.topToolbar?.refresh();
		this._offerButtonsInMenus();
	},

	/** The menus have them for readers, whose toolbar is nearly empty. New menus know of none. */
	_offerButtonsInMenus(this: UIManager): void {
		for (const { id, hint, label } of this.customButtons) {
			app.map.fire('addmenu', { id, label: hint || label || id });
		}
	},

	/** For the bar that goes with what is selected. */
	insertContextualButton(this: UIManager, button: HostButton): void {
		const { vyxCommand } = button;
		const command = vyxCommand && !vyxCommand.includes('.vyx:') ? `.vyx:${vyxCommand}` : vyxCommand;
		if (this.contextualButtons.some(({ id }) => id === button.id)) return;
		this.contextualButtons.push({ ...button, vyxCommand: command });
		app.map.contextToolbar?.refresh();
	},

	showButton(this: UIManager, id: string, show: boolean): void {
		// The line beside that button goes with it.
		const ids = id === 'toggledarktheme' ? [id, 'view-invertbackground-break'] : [id];
		for (const name of ids) setMember(this.hiddenButtons, name, !show);
		const { notebookbar, commandBars } = this;
		const { topToolbar } = app.map;
		topToolbar?.refresh();
		notebookbar?.reloadShortcutsBar();
		const isInRibbon = ids.map((name) => (show ? notebookbar?.showItem(name) : notebookbar?.hideItem(name)));
		// Before there are bars, nobody knows what will be in them.
		if (!commandBars || isInRibbon[0] || topToolbar?.hasItem(id)) return;
		app.console.error(`UIManager: Button with id "${id}" not found.`);
	},
	isButtonVisible(this: UIManager, id: string): boolean {
		return !this.hiddenButtons.has(id);
	},

	enableButton(this: UIManager, id: string, enable: boolean): void {
		setMember(this.disabledButtons, id, !enable);
		this.notebookbar?.enableItem(id, enable);
		app.map.topToolbar?.refresh();
	},
	isButtonEnabled(this: UIManager, id: string): boolean {
		return !this.disabledButtons.has(id);
	},

	showMenuItem(this: UIManager, id: string, show: boolean): void {
		setMember(this.hiddenMenuItems, id, !show);
		if (show) app.map.menubar?.showItem(id);
		else app.map.menubar?.hideItem(id);
	},

	showCommand(this: UIManager, command: string, show: boolean): void {
		if (show === this.isCommandVisible(command)) return;
		setMember(this.hiddenCommands, command, !show);
		const { menubar, topToolbar } = app.map;
		const isInMenus = show ? menubar?.showVyxItem(command) : menubar?.hideVyxItem(command);
		const isInRibbon = this.notebookbar?.showNotebookbarCommand(command, show);
		topToolbar?.refresh();
		if (!this.commandBars || isInMenus || isInRibbon) return;
		app.console.error(`UIManager: Item with command "${command}" not found.`);
	},
	isCommandVisible(this: UIManager, command: string): boolean {
		return !this.hiddenCommands.has(command);
	},

	showNotebookTab(this: UIManager, name: string, show: boolean): void {
		setMember(this.hiddenTabs, name, !show);
		this.notebookbar?.refreshContextTabsVisibility();
	},
	isTabVisible(this: UIManager, name: string): boolean {
		return !this.hiddenTabs.has(name);
	},
};

function setMember(set: Set<string>, name: string, isIn: boolean): void {
	if (isIn) set.add(name);
	else set.delete(name);
}
