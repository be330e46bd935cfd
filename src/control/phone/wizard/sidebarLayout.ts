/** The server describes the sidebar for a column beside the document. On a phone some of it has no use, or no room. */

import { QFUtil } from '../../../app/QFUtil';
import type { CommonMembers, WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { DocumentType } from '../../../protocol/session';

const leftOut = [
	'borderlinestyle',
	'editcontour',
	'spacingbar',
	'linespacing',
	'stylenew',
	'styleupdate',
	'beginarrowstyle',
	'endarrowstyle',
];

export function arrangeSidebar(data: Pick<CommonMembers, 'children'>, docType?: DocumentType): void {
	if (data.children?.[0]?.type !== 'deck') data.children?.shift();
	const all: WidgetJSON = { type: 'sidebar', children: data.children };
	const deck = QFUtil.findItemWithAttributeRecursive(all, 'type', 'deck');
	if (!deck?.children) return;
	moveStyles(deck, deck.children, docType === 'spreadsheet');
	const unwanted = new Set(docType === 'presentation' ? [...leftOut, 'indentfieldbox'] : leftOut);
	removeItems(deck, unwanted);
	const borders = QFUtil.findItemWithAttributeRecursive<WidgetJSON>(deck, 'id', 'cellbordertype');
	if (!borders) return;
	Object.assign(borders, { id: 'borderstyle', type: 'borderstyle', text: '', enabled: true, children: [] });
}

/** They stand with the other properties of the text; sheets have them in a dialog. */
function moveStyles(deck: WidgetJSON, panels: WidgetJSON[], isSheet: boolean): void {
	const at = QFUtil.findIndexInParentByAttribute(deck, 'name', 'StylesPropertyPanel');
	const text = panels[QFUtil.findIndexInParentByAttribute(deck, 'name', 'TextPropertyPanel')];
	if (at < 0 || !(isSheet || text)) return;
	const [styles] = panels.splice(at, 1);
	if (!isSheet) text.children?.[0]?.children?.unshift(...(styles.children?.[0]?.children ?? []));
}

function removeItems(data: WidgetJSON, ids: Set<string>): void {
	if (!data.children) return;
	data.children = data.children.filter(({ id }) => !ids.has(id ?? ''));
	for (const child of data.children) removeItems(child, ids);
}
