/**
 * Menus that open beside a button, a field or a place of the document. A dropdown is a window like others, described
 * here and shown by the host of windows, which knows what is open; nothing is kept here.
 */

import { app } from '../../../core/app';
import type { JSDialogCallback, WidgetElement } from '../builder/widgetTypes';
import type { OpenedWindow } from '../events';
import { MessageRouter } from '../host/messageRouter';
import { commandOf, type DropdownEntry, entryIdOf, submenuIdOf } from './DropdownEntry';
import { createEntriesGrid, createHeader, needsGridNavigation } from './entriesGrid';
import { CloseAllDropdowns, CloseDropdown, GetDropdown, IsDropdownOpen, windowIdOf } from './openDropdowns';

interface Behaviour {
	/** The opener's. It gets the entry that an event names in the place of the builder. */
	innerCallback?: JSDialogCallback;
	/** The opener is asked in place of sending an entry's command, and about nothing else. */
	earlyCallbackCall?: boolean;
	noDefaultSelection?: boolean;
}

export function OpenDropdown(
	id: string,
	popupParent: HTMLElement | string | undefined,
	entries: DropdownEntry[],
	innerCallback?: JSDialogCallback,
	popupAnchor?: string,
	isSubmenu = false,
	earlyCallbackCall = false,
	noDefaultSelection = false,
): void {
	const behaviour = { innerCallback, earlyCallbackCall, noDefaultSelection };
	const grid = createEntriesGrid(id, entries, noDefaultSelection, nameOf(popupParent));
	if (typeof popupParent === 'object') (popupParent as WidgetElement)._onDropDown?.(true);
	const header = entries.find(({ type }) => type === 'header');
	const children = header
		? [
				{
					id: `${id}-content`,
					type: 'container',
					vertical: true,
					children: [createHeader(id, header.text), grid],
				},
			]
		: [grid];
	const data: OpenedWindow = {
		id: windowIdOf(id),
		type: 'dropdown',
		jsontype: 'dialog',
		aria: { label: grid.aria?.label },
		isSubmenu,
		popupParent,
		popupAnchor,
		gridKeyboardNavigation: entries.some(needsGridNavigation),
		cancellable: true,
		init_focus_id: grid.initialSelectedId,
		children,
	};
	if (!isSubmenu) {
		app.map.fire('closepopups');
		app.map.fire('dropdownopen', { id, popupParent });
	}
	MessageRouter.processMessage(data, callbackOf(id, entries, behaviour));
}

/** Shows other entries in an open dropdown. An open submenu stays, and so does the focus. */
export function UpdateDropdown(
	id: string,
	entries: DropdownEntry[],
	innerCallback?: JSDialogCallback,
	earlyCallbackCall = false,
	noDefaultSelection = false,
): void {
	if (!IsDropdownOpen(id)) return;
	const name = GetDropdown(id)?.querySelector('.ui-grid')?.ariaLabel ?? undefined;
	const control = createEntriesGrid(id, entries, true, name);
	MessageRouter.processMessage(
		{ id: windowIdOf(id), jsontype: 'dialog', action: 'update', control },
		callbackOf(id, entries, { innerCallback, earlyCallbackCall, noDefaultSelection }),
	);
}

/** A menu is called as what it belongs to. */
function nameOf(popupParent?: HTMLElement | string): string | undefined {
	const parent = typeof popupParent === 'string' ? document.getElementById(popupParent) : popupParent;
	const named = parent?.ariaLabel ? parent : (parent?.querySelector('[aria-label]') ?? parent);
	return named?.ariaLabel || named?.textContent?.trim() || undefined;
}

function callbackOf(id: string, entries: DropdownEntry[], behaviour: Behaviour): JSDialogCallback {
	const { innerCallback, earlyCallbackCall } = behaviour;

	const closeSubmenus = () => {
		entries.forEach(({ items }, position) => {
			const submenu = submenuIdOf(id, position);
			if (items && IsDropdownOpen(submenu)) CloseDropdown(submenu);
		});
	};

	return (objectType, eventType, object, data, builder) => {
		const position = positionIn(data);
		const entry = entries[position];
		if (entry) entry.pos = position;
		const askOpener = () => innerCallback?.(objectType, eventType, object, data, entry ?? builder);

		const isChoice = eventType === 'selected';
		if (entry?.items && (isChoice || eventType === 'showsubmenu')) {
			if (!IsDropdownOpen(submenuIdOf(id, position))) {
				closeSubmenus();
				openSubmenu(id, position, entry.items, behaviour);
			}
			return true;
		}
		if (isChoice && entry?.vyx) {
			if (earlyCallbackCall && innerCallback) askOpener();
			else app.map.sendVyxCommand(commandOf(entry.vyx));
			CloseAllDropdowns();
			return true;
		}
		if (eventType === 'hidedropdown' || eventType === 'hideothersubmenu') {
			closeSubmenus();
			if (eventType === 'hidedropdown') CloseDropdown(id);
			return true;
		}
		// A widget that fills the menu has done what was chosen.
		if (objectType === 'dialog' && eventType === 'close') {
			CloseAllDropdowns();
			return true;
		}
		const answer = earlyCallbackCall ? undefined : askOpener();
		if (answer) return answer;
		if (isChoice) CloseAllDropdowns();
		else if (eventType !== 'render_entry' && eventType !== 'close') {
			app.console.warn(`Dropdown: unhandled action: "${eventType}" for entry: "${entry?.id ?? position}"`);
		}
		return false;
	};
}

/** A position, or one with the entry's text behind it: "3;Bold". */
function positionIn(data: unknown): number {
	if (typeof data === 'number') return data;
	return typeof data === 'string' && data.includes(';') ? Number.parseInt(data, 10) : -1;
}

function openSubmenu(id: string, position: number, items: DropdownEntry[], behaviour: Behaviour): void {
	const { innerCallback, earlyCallbackCall, noDefaultSelection } = behaviour;
	const submenu = submenuIdOf(id, position);
	const parent = GetDropdown(id)?.querySelector<HTMLElement>(`[id="${CSS.escape(entryIdOf(id, position))}"]`);
	OpenDropdown(
		submenu,
		parent ?? undefined,
		items,
		innerCallback,
		'top-end',
		true,
		earlyCallbackCall,
		noDefaultSelection,
	);
	app.layoutingService.appendLayoutingTask(() => {
		const grid = GetDropdown(submenu)?.querySelector<HTMLElement>('.ui-grid');
		if (!grid) {
			app.console.debug(`Dropdown: missing :${submenu}`);
			return;
		}
		// Fast typists are in it already.
		if (!grid.contains(document.activeElement)) app.map.jsdialog?.focusWindow(windowIdOf(submenu));
	});
}
