/** The menu of all sheets. Those that are hidden stand below the others, and come back when they are chosen. */

import { _ } from '../../../core/translate';
import type { DocumentView } from '../../../map/DocumentView';
import type { SheetPart } from '../../../protocol/session';
import type { DropdownEntry } from '../../jsdialog/dropdown/DropdownEntry';
import { MenuDefinitions } from '../../menus/MenuDefinitions';

export const sheetListMenu = 'SheetListMenu';

/** Of the document, in their order. */
export function sheetsOf({ _docLayer }: DocumentView): SheetPart[] {
	return (_docLayer._lastStatusJSON?.parts as SheetPart[] | undefined) ?? [];
}

/** The button has the same list each time. */
export function fillSheetList(map: DocumentView): void {
	const menu = MenuDefinitions.get(sheetListMenu)!;
	const sheets = sheetsOf(map);
	const shown = sheets[map.getCurrentPartNumber()];
	const entryOf = (sheet: SheetPart): DropdownEntry => ({
		id: sheet.hash,
		text: sheet.name,
		checked: sheet === shown,
		selected: sheet === shown,
	});
	const hidden = sheets.filter(({ visible }) => visible === 0).map(entryOf);
	menu.splice(0, menu.length, ...sheets.filter(({ visible }) => visible !== 0).map(entryOf));
	if (!hidden.length || !map.isEditMode()) return;
	menu.push({ type: 'separator' });
	menu.push(
		...hidden.map((entry) => ({ ...entry, text: _('%1 (hidden)').replace('%1', () => entry.text!) })),
	);
}
