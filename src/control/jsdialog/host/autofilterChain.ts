/** A sheet's filter popup is as high as there is room: what lies around its list stretches with it. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';

const lists = new Set(['check_list_box', 'check_tree_box']);

/** Marks everything between the window and the list. */
export function markAutofilterFillChain({ children = [] }: { children?: WidgetJSON[] }): void {
	for (const child of children) leadsToList(child);
}

function leadsToList(data: WidgetJSON): boolean {
	if (lists.has(data?.id ?? '')) return true;
	if (!Array.isArray(data?.children) || !data.children.some(leadsToList)) return false;
	data.cssClass = data.cssClass ? `${data.cssClass} autofilter-fill` : 'autofilter-fill';
	return true;
}
