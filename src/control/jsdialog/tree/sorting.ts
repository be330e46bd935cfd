/** Sorting a table on the page. Most are sorted by the server. */

import type { TreeViewCell, TreeViewEntry } from '../../../protocol/dialogs/trees';
import { cellText } from './description';
import type { RowElement, TreeViewControl } from './TreeViewControl';

export const sorting = {
	/** From A to Z at first, and the other way round with the next click. */
	_sortByHeading(this: TreeViewControl, heading: HTMLElement, at: number): void {
		const icon = heading.querySelector('.ui-treeview-header-sort-icon')!;
		// Must be read before `_clearSorting` takes the class away. `down` stands for A to Z, so a
		// click on such a heading turns the order round.
		const isUp = icon.classList.contains('down');
		this._clearSorting();
		icon.classList.add(isUp ? 'up' : 'down');
		heading.ariaSort = isUp ? 'descending' : 'ascending';
		// Columns without a heading are the first ones: with 3 columns and 2 headings, heading 0
		// sorts column 0 + 3 - 2 = 1.
		const column = at + this._kind.columns - this._data.headers!.length;
		sortRows(this._tbody, getSortComparator(column, isUp));
		this._onRowsMoved();
	},

	_clearSorting(this: TreeViewControl): void {
		for (const heading of this._thead!.querySelectorAll('[aria-sort]')) heading.ariaSort = null;
		for (const icon of this._thead!.querySelectorAll('.ui-treeview-header-sort-icon')) {
			icon.classList.remove('up', 'down');
		}
	},
};

type Comparator = (a: TreeViewEntry, b: TreeViewEntry) => number;

const collator = new Intl.Collator();

function getSortComparator(column: number, isUp: boolean): Comparator {
	const direction = isUp ? -1 : 1;
	return (a, b) => direction * compareCells([a, a.columns?.[column]], [b, b.columns?.[column]]);
}

type EntryCell = [entry: TreeViewEntry, cell?: TreeViewCell];

/** What is checked comes first. */
function compareCells(a: EntryCell, b: EntryCell): number {
	// If `a` is unchecked and `b` is checked, this gives 1 - 0 = 1, so `b` comes first. A missing
	// toggle in `b` counts as unchecked.
	if (a[1]?.toggle !== undefined) return Number(b[1]?.toggle ?? false) - Number(a[1].toggle);
	return collator.compare(cellText(...a).toLowerCase(), cellText(...b).toLowerCase());
}

/** Children stay with their row, and are sorted among themselves. */
function sortRows(parent: Element, compare: Comparator): void {
	const entries: { row: RowElement; group?: Element }[] = [];
	for (const child of parent.children) {
		if (child.classList.contains('ui-treeview-entry')) entries.push({ row: child as RowElement });
		else if (child.classList.contains('ui-treeview-expanded-content')) {
			// Relies on a group having its row before it.
			entries.at(-1)!.group = child;
			sortRows(child, compare);
		}
	}
	// The sort is stable, so rows that compare equal keep the order they had before.
	entries.sort((a, b) => compare(a.row._entry, b.row._entry));
	// Appending moves what is already in the parent, so rows and groups line up anew without being
	// copied.
	for (const { row, group } of entries) parent.append(row, group ?? '');
}
