/** Lists, tables and trees: the widget "treelistbox". */

import type { TreeViewEntry, TreeViewJSON } from '../../../protocol/dialogs/trees';
import { forgetChangedPictures } from '../builder/entryPictures';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import { allEntries } from './description';
import { TreeViewControl } from './TreeViewControl';

/** For the list that takes the place of one. */
const controls = new WeakMap<Element, TreeViewControl>();

export function treeView(parent: HTMLElement, data: TreeViewJSON, builder: JSDialogBuilder): boolean {
	const entries = [...allEntries(data.entries)];
	if (data.customEntryRenderer || entries.some(hasPicture)) {
		const texts = new Map(entries.map((entry) => [String(entry.row), allTexts(entry)]));
		forgetChangedPictures(builder, data.id ?? '', texts);
	}
	const replaced = builder._findReplaced(data);
	const old = replaced && controls.get(replaced);
	const control = new TreeViewControl(data, builder);
	control.build(old);
	controls.set(control._container, control);
	parent.append(control._container);
	control._finish(old);
	return false;
}

function hasPicture({ columns = [] }: TreeViewEntry): boolean {
	return columns.some(({ customEntryRenderer }) => customEntryRenderer);
}

function allTexts({ columns = [], text }: TreeViewEntry): string {
	return [...columns.map((cell) => cell.text), text].join('\t');
}

export const treeWidgets = [widget('treelistbox', treeView)];
