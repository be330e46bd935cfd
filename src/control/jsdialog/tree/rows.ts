/** The rows of a list: one for each entry, and behind it a group with those of its children. */

import { _ } from '../../../core/translate';
import type { TreeViewEntry } from '../../../protocol/dialogs/trees';
import { cellTexts, hasChildren, isMenu, isPageDivider } from './description';
import type { RowElement, TreeViewControl } from './TreeViewControl';

/**
 * A row and its group are siblings: the group stands directly behind its row in the same parent.
 * collectShown and sortRows pair them by that order alone, so no other row may come between them.
 */
export const rows = {
	/** Level 1 is the top. */
	fillEntries(this: TreeViewControl, entries: TreeViewEntry[], level: number, parent: HTMLElement): void {
		for (const entry of entries) {
			// A disabled entry of a menu gets no row, and with it go its children; `_rows` doesn't
			// know it either.
			if (isMenu(this._data) && entry.enabled === false) continue;
			this.fillEntry(entry, level, parent);
		}
	},

	fillEntry(this: TreeViewControl, entry: TreeViewEntry, level: number, parent: HTMLElement): void {
		const { role, isRealTree } = this._kind;
		const row = this.fillRow(entry, parent);
		if (isRealTree) row.ariaLevel = String(level);
		// Reads the class that `_describeRow` has set within `fillRow`, so it must come after that
		// call. An entry with `ondemand` counts as closed here too.
		if (isRealTree && entry.children) row.ariaExpanded = String(!row.classList.contains('collapsed'));
		if (hasChildren(entry)) {
			row.classList.add('ui-treeview-expandable');
			const group = document.createElement('div');
			group.className = 'ui-treeview-expanded-content';
			group.role = role === 'tree' ? 'group' : 'rowgroup';
			group.style.setProperty('--treeview-level', String(level));
			// The rows beneath are made before the group joins the parent. For a row at level 1
			// the group is marked 1, and its own rows get level 2.
			this.fillEntries(entry.children!, level + 1, group);
			parent.append(group);
		}
		if (!this._isLong) this._fill(row);
		// Selecting also sets the tab stops, which gives the row its cells even in a long list. If
		// several entries are selected, the one handled last keeps the tab stop, and a parent is
		// handled after its children.
		if (entry.selected) this.selectEntry(row);
	},

	fillRow(this: TreeViewControl, entry: TreeViewEntry, parent: HTMLElement): RowElement {
		const row = Object.assign(document.createElement('div'), { _entry: entry });
		row.id = `${this._container.id}_${entry.row}`;
		this._describeRow(row);
		// Keyed by text, since the server may name a row by number or by string.
		this._rows.set(String(entry.row), row);
		parent.append(row);
		return row;
	},

	/** What its entry says of the row as a whole. Other classes, as that of a selected row, are in `more`. */
	_describeRow(this: TreeViewControl, row: RowElement, more = ''): void {
		const { _data: data, _builder: builder, _isLong: isLong } = this;
		const { role } = this._kind;
		const { _entry: entry } = row;
		// This overwrites the whole class list, so what doesn't follow from the entry, such as
		// `selected`, is lost unless it is passed in `more`. That has to begin with a space, as
		// the parts are joined without one.
		row.className = `${builder.options.cssClass} ui-treeview-entry${stateClasses(entry)}${more}`;
		if (entry.separator) row.role = 'none';
		else row.role = rowRoles[role] ?? 'row';
		// A row that is described again keeps its tabindex, and so doesn't lose the tab stop.
		if (!isPageDivider(entry) && !row.hasAttribute('tabindex')) row.tabIndex = -1;
		if (entry.enabled === false) row.ariaDisabled = 'true';
		else if (row.ariaDisabled) row.ariaDisabled = null;
		if (entry.textcolor || row.style.color) row.style.color = entry.textcolor ? `#${entry.textcolor}` : '';
		// A term of mere blanks is passed over, or it would mark rows just for a blank in their
		// text.
		if (data.highlightTerm?.trim() && contains(entry.text, data.highlightTerm))
			row.classList.add('highlighted');
		// Screen readers count and name them all, while most have no cells.
		if (isLong && (role === 'listbox' || role === 'tree')) row.ariaLabel = cellTexts(entry).join(' ');
	},

	_rowOf(this: TreeViewControl, target: EventTarget | null): RowElement | undefined {
		const row = target instanceof Element ? target.closest<RowElement>('.ui-treeview-entry') : null;
		return row && this._container.contains(row) ? row : undefined;
	},

	/** Opens or closes it. */
	_toggleRow(this: TreeViewControl, row: RowElement): void {
		const { _entry: entry } = row;
		if (entry.enabled === false) return;
		const opens = row.classList.contains('collapsed');
		// What comes on demand is asked for each time.
		if (opens) this._report('expand', entry.row);
		else if (!entry.ondemand) this._report('collapse', entry.row);
		this._setExpanded(row, opens);
	},

	_setExpanded(this: TreeViewControl, row: RowElement, expanded: boolean): void {
		row.classList.toggle('collapsed', !expanded);
		row.ariaExpanded = String(expanded);
		// Must follow the change of class, because the shown rows are worked out anew from it.
		this._onRowsMoved();
	},

	_makeEmptyList(this: TreeViewControl): void {
		const { _data: data, _container: container, _builder: builder } = this;
		if (data.id === 'contenttree') {
			const hint = document.createElement('div');
			hint.className = `${builder.options.cssClass} ui-treeview-placeholder`;
			hint.textContent = _('Headings and objects that you add to the document will appear here');
			container.append(hint);
			// There is no list yet.
			this._tbody.role = 'group';
		} else {
			container.classList.add('empty');
			if (data.hideIfEmpty) container.classList.add('hidden');
		}
	},
};

const rowRoles: Record<string, string> = { tree: 'treeitem', listbox: 'option' };

function stateClasses(entry: TreeViewEntry): string {
	let classes = '';
	if (entry.enabled === false) classes += ' disabled';
	if (entry.ondemand || entry.collapsed) classes += ' collapsed';
	if (entry.textcolor) classes += ' ui-treeview-entry-textcolor';
	if (entry.separator) classes += ' context-menu-separator';
	if (isPageDivider(entry)) classes += ' page-divider-row';
	return classes;
}

/** Whatever the case of its letters. */
export function contains(text = '', wanted: string): boolean {
	return text.toLowerCase().includes(wanted.toLowerCase());
}
