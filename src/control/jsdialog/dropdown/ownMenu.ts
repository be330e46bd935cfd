/** Menus of the client's own, whose entries know what they do. */

import type { DropdownEntry } from './DropdownEntry';
import { OpenDropdown } from './dropdowns';
import { CloseAllDropdowns } from './openDropdowns';

export interface OwnEntry extends DropdownEntry {
	run?: () => void;
	items?: OwnEntry[];
}

/** Beside the anchor, or at one of its corners. */
export function openOwnMenu(id: string, anchor: HTMLElement, entries: OwnEntry[], corner?: string): void {
	OpenDropdown(
		id,
		anchor,
		entries,
		(_type, event, _object, _data, entry) => {
			const { run } = entry as OwnEntry;
			if (event !== 'selected' || !run) return false;
			CloseAllDropdowns();
			run();
			return true;
		},
		corner,
	);
}
