/**
 * Named menus, which buttons name behind the ":" of their id; `JSDialog.MenuDefinitions`. All who open one share its
 * entries: who wants others makes a copy.
 */

import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { borderMenus } from './borderMenus';
import { insertMenus } from './insertMenus';
import { objectMenus } from './objectMenus';
import { pageMenus } from './pageMenus';
import { reviewMenus } from './reviewMenus';
import { sheetMenus } from './sheetMenus';
import { slideMenus } from './slideMenus';
import { textMenus } from './textMenus';

export const MenuDefinitions = new Map<string, DropdownEntry[]>([
	...sheetMenus,
	...pageMenus,
	...borderMenus,
	...textMenus,
	...reviewMenus,
	...insertMenus,
	...slideMenus,
	...objectMenus,
]);
