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

/** The open ones of buttons in a part of the page. */
export function GetDropdownsOf(part: ParentNode | null): string[] {
	return Array.from(part?.querySelectorAll('[id]') ?? [], ({ id }) => id).filter(IsDropdownOpen);
}

export function IsSubmenuOpen(id: string): boolean {
	return app.map.jsdialog?.dialogs.get(windowIdOf(id))?.isSubmenu ?? false;
}

export function GetDropdown(id: string): HTMLElement | undefined {
	return app.map.jsdialog?.dialogs.get(windowIdOf(id))?.container;
}

/** Into another place on the page, with the focus. False when it isn't open. */
export function MoveDropdown(id: string, place: HTMLElement): boolean {
	const dropdown = GetDropdown(id);
	const { activeElement } = document;
	if (!dropdown) return false;
	const hadFocus = dropdown.contains(activeElement);
	place.append(dropdown.parentElement!);
	if (hadFocus) (activeElement as HTMLElement).focus({ preventScroll: true });
	return true;
}

/** The opener's element may have the id itself. */
export function windowIdOf(dropdownId: string): string {
	return `${dropdownId}-dropdown`;
}
