/** Lists, tables and trees: the widget "treelistbox". */

import type { TreeViewEntry, TreeViewJSON } from '../../../protocol/dialogs/trees';
import { forgetChangedPictures } from '../builder/entryPictures';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import { allEntries } from './description';
import { TreeViewControl } from './TreeViewControl';

/**
 * Builds the list into the parent and leaves an update function on its element, through which
 * later descriptions go. When that gives false, the rows are untouched and the list has to be
 * built anew.
 */
export function treeView(parent: HTMLElement, data: TreeViewJSON, builder: JSDialogBuilder): boolean {
	// Comes before the rows are filled, here and on each update, so that a changed entry doesn't
	// start with its former picture.
	forgetOldPictures(data, builder);
	const control = new TreeViewControl(data, builder);
	control.build();
	const element = control._container;
	element.update = (next: TreeViewJSON) => {
		forgetOldPictures(next, builder);
		return control._update(next);
	};
	parent.append(element);
	return false;
}

/** What the engine has drawn for an entry that says something else now. */
function forgetOldPictures(data: TreeViewJSON, builder: JSDialogBuilder): void {
	const entries = [...allEntries(data.entries)];
	if (!data.customEntryRenderer && !entries.some(hasPicture)) return;
	const texts = new Map(entries.map((entry) => [String(entry.row), allTexts(entry)]));
	forgetChangedPictures(builder, data.id ?? '', texts);
}

function hasPicture({ columns = [] }: TreeViewEntry): boolean {
	return columns.some(({ customEntryRenderer }) => customEntryRenderer);
}

/**
 * Columns A and B in an entry without a text give A, tab, B, tab: a change in one cell changes the
 * whole.
 */
function allTexts({ columns = [], text }: TreeViewEntry): string {
	return [...columns.map((cell) => cell.text), text].join('\t');
}

export const treeWidgets = [widget('treelistbox', treeView)];
