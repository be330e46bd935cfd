/**
 * Named menus, which buttons name behind the ":" of their id; `JSDialog.MenuDefinitions`. All who open one share its
 * entries: who wants others makes a copy.
 */

import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { pageMenus } from './pageMenus';

export const MenuDefinitions = new Map<string, DropdownEntry[]>([...pageMenus]);
