/** Popups of plain elements, by the names that menus call them by. Whoever makes one registers it. */

import type { HtmlContentJSON } from './htmlContent';

/** `closeCallback` of the description closes the menu. */
export const htmlPopups = new Map<string, (data: HtmlContentJSON) => HTMLElement>();

/** Without its popup a menu can't be used. */
export function hasHtmlPopup(htmlId = ''): boolean {
	return htmlPopups.has(htmlId);
}
