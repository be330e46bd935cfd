/** Which dropdowns are open: the host of windows knows. */

import { app } from '../../../core/app';
import { MessageRouter } from '../host/messageRouter';

/** `focusHandled` is for who moves the focus elsewhere. */
export function CloseDropdown(id: string, focusHandled?: boolean): void {
	MessageRouter.processMessage({
		id: windowIdOf(id),
		jsontype: 'dialog',
		action: 'close',
		focusHandled: focusHandled === true,
	});
}

export function CloseAllDropdowns(): void {
	app.map.jsdialog?.closeAllDropdowns();
	app.map.contextToolbar?.hideContextToolbar();
}

export function IsDropdownOpen(id: string): boolean {
	return app.map.jsdialog?.dialogs.has(windowIdOf(id)) ?? false;
}

export function IsSubmenuOpen(id: string): boolean {
	return app.map.jsdialog?.dialogs.get(windowIdOf(id))?.isSubmenu ?? false;
}

export function GetDropdown(id: string): HTMLElement | undefined {
	return app.map.jsdialog?.dialogs.get(windowIdOf(id))?.container;
}

/** The opener's element may have the id itself. */
export function windowIdOf(dropdownId: string): string {
	return `${dropdownId}-dropdown`;
}
