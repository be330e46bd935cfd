/** What stands in a menu. Who opens one gives a list of these; menus that several buttons share are kept so too. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';

export interface DropdownEntry {
	/** By this the opener knows it again. */
	id?: string;
	/** "separator", "header", "json", "html" or "colorpicker"; everything else is an entry with a text. */
	type?: string;
	text?: string;
	/** The engine's command, with or without its ".vyx:". */
	vyx?: string;
	/** The client's action, which the opener's callback runs. */
	action?: string;
	/** A submenu. */
	items?: DropdownEntry[];
	/** Names of icons. */
	img?: string;
	icon?: string;
	hint?: string;
	shortcut?: string;
	class?: string;
	/** Has a check mark, which follows the state of the command wherever this is there at all. */
	checked?: boolean;
	/** The current choice, which gets the focus. */
	selected?: boolean;
	enabled?: boolean;
	/** Asked each time the menu opens; it counts before `enabled`. */
	isEnabled?: () => boolean;
	/** The state of this command says which entry is chosen or checked. */
	statusCommand?: string;
	/** Read each time too, so it may be an accessor. */
	readonly hidden?: boolean;
	separatorAfter?: boolean;
	/** Puts a picture in the place of the text. */
	customRenderer?: (row: HTMLElement, text: HTMLElement) => void;
	/** The widget of a "json" entry. */
	content?: WidgetJSON;
	/** Which content an "html" entry shows. */
	htmlId?: string;
	aria?: { label?: string };
	/** Its place in the list, once an event has named it. */
	pos?: number;
	/** A colour picker is described by the entry itself. */
	[member: string]: unknown;
}

export function CreateDropdownEntriesId(id: string): string {
	return `${id}-entries`;
}

export function entryIdOf(dropdownId: string, position: number): string {
	return `${dropdownId}-entry-${position}`;
}

export function submenuIdOf(dropdownId: string, position: number): string {
	return `${dropdownId}-${position}`;
}

/** The engine's command, whichever way the entry names it. */
export function commandOf(vyx: string): string {
	return vyx.startsWith('.vyx:') ? vyx : `.vyx:${vyx}`;
}
