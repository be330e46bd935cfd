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
		if (!this.customButtons.some(({ id }) => id === button.id)) this.customButtons.push(button);
	},

	/** For the bar that goes with what is selected. */
	insertContextualButton(this: UIManager, button: HostButton): void {
		const { vyxCommand } = button;
		const command = vyxCommand && !vyxCommand.includes('.vyx:') ? `.vyx:${vyxCommand}` : vyxCommand;
		this.contextualButtons.push({ ...button, vyxCommand: command });
	},

	showButton(this: UIManager, id: string, show: boolean): void {
		setMember(this.hiddenButtons, id, !show);
		// The line beside the button goes with it.
		if (id === 'toggledarktheme') setMember(this.hiddenButtons, 'view-invertbackground-break', !show);
	},
	isButtonVisible(this: UIManager, id: string): boolean {
		return !this.hiddenButtons.has(id);
	},

	enableButton(this: UIManager, id: string, enable: boolean): void {
		setMember(this.disabledButtons, id, !enable);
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
		setMember(this.hiddenCommands, command, !show);
		if (show) app.map.menubar?.showVyxItem(command);
		else app.map.menubar?.hideVyxItem(command);
	},
	isCommandVisible(this: UIManager, command: string): boolean {
		return !this.hiddenCommands.has(command);
	},

	showNotebookTab(this: UIManager, name: string, show: boolean): void {
		setMember(this.hiddenTabs, name, !show);
	},
	isTabVisible(this: UIManager, name: string): boolean {
		return !this.hiddenTabs.has(name);
	},
};

function setMember(set: Set<string>, name: string, isIn: boolean): void {
	if (isIn) set.add(name);
	else set.delete(name);
}
