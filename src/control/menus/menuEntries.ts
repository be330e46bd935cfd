/** The forms in which the lists of menus are written. */

import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';

export type Menu = [name: string, entries: DropdownEntry[]];

export const separator: DropdownEntry = { type: 'separator' };

/** A menu that one widget fills. The line below it gives the menu's button its arrow. */
export function widgetMenu(id: string, content: WidgetJSON): DropdownEntry[] {
	return [
		{ id, type: 'json', content },
		{ id: `${id}Separator`, type: 'separator' },
	];
}
