/** The keys of a list: the arrows, typing the beginning of a row, opening and closing, checking. */

import { isTextField } from '../../../dom/textFields';
import { cellTexts } from './description';
import { controlOf } from './selection';
import type { RowElement, TreeViewControl } from './TreeViewControl';

export const keys = {
	_onKeyDown(this: TreeViewControl, event: KeyboardEvent): void {
		const row = this._rowOf(event.target);
		const isUsed = (row && this._useRowKey(row, event)) || this._useListKey(event);
		if (!isUsed) return;
		event.preventDefault();
		event.stopPropagation();
	},

	_useRowKey(this: TreeViewControl, row: RowElement, event: KeyboardEvent): boolean {
		const { key, target } = event;
		if (hasModifier(event) || row._entry.enabled === false) return false;
		if (this._isDataTable()) return this._useCellKey(row, key);
		const expander = row.querySelector<HTMLElement>('.ui-treeview-expander');
		const isOpen = expander !== null && !row.classList.contains('collapsed');
		switch (key) {
			case 'Enter':
				if (target instanceof HTMLAnchorElement) return false;
				if (this._data.singleclickactivate) this._clickRow(row);
				else this._useRow(row);
				controlOf(row)?.click();
				expander?.click();
				return true;
			case ' ':
				if (target !== row && target !== controlOf(row)) return false;
				if (expander) expander.click();
				else {
					this._clickRow(row);
					controlOf(row)?.click();
				}
				return true;
			case 'ArrowLeft':
				if (this._focusControlBeside(row, target, -1)) return true;
				if (isOpen) expander.click();
				else this._selectParentEntry(row);
				return true;
			case 'ArrowRight':
				if (expander && !isOpen) expander.click();
				else if (isOpen) this._selectFirstChild(row);
				else this._focusControlBeside(row, target, 1);
				return true;
			default:
				return false;
		}
	},

	/** The checkboxes and links in the cells of a row have no other key that leads to them. */
	_focusControlBeside(
		this: TreeViewControl,
		row: RowElement,
		from: EventTarget | null,
		step: 1 | -1,
	): boolean {
		const stops = [row, ...row.querySelectorAll<HTMLElement>('.ui-treeview-cell :is(a, input)')];
		const next = stops[stops.indexOf(from as HTMLElement) + step];
		next?.focus();
		return next !== undefined;
	},

	_selectParentEntry(this: TreeViewControl, row: RowElement): void {
		const parent = row.closest('.ui-treeview-expanded-content')?.previousElementSibling;
		if (parent) this.changeFocusedRow(parent as RowElement);
	},

	_selectFirstChild(this: TreeViewControl, row: RowElement): void {
		const shown = this._getNavigableRows();
		const next = shown[shown.indexOf(row) + 1];
		if (next && row.nextElementSibling?.contains(next)) this.changeFocusedRow(next);
	},

	_useListKey(this: TreeViewControl, event: KeyboardEvent): boolean {
		const { key, target } = event;
		const isWriting = isTextField(target as Element);
		const search = target === this._searchField ? this._searchField?.value : undefined;
		if (!hasModifier(event)) {
			// The list may not have been filtered yet by what was typed just now.
			if (search && (key === 'ArrowDown' || key === 'Enter')) this.filterEntries(search, true);
			const rows = this._getNavigableRows();
			const current = rows.indexOf(this._getCurrentRow()!);
			switch (key) {
				case 'ArrowDown':
					return this._goTo(search ? rows[0] : rows[current + 1]);
				case 'ArrowUp':
					if (current === 0 && this._searchField) this._searchField.focus();
					else this._goTo(current < 0 ? rows.at(-1) : rows[current - 1]);
					return true;
				case 'Home':
				case 'End':
					if (isWriting) return false;
					return this._goTo(key === 'Home' ? rows[0] : rows.at(-1));
				case 'Enter':
					// In the search field: to what it has found, and not out of the dialog.
					return target === this._searchField && this._goTo(rows[0]);
			}
			if (key.length === 1 && key !== ' ' && !isWriting) {
				if (key === '*') this._expandSiblings();
				else this._typeAheadSearch(key);
				return true;
			}
		}
		return Boolean(this._data.fireKeyEvents) && this._reportKey(key);
	},

	/** There may be no row further on. The key is the list's all the same. */
	_goTo(this: TreeViewControl, row?: RowElement): true {
		if (row) this.changeFocusedRow(row);
		return true;
	},

	_reportKey(this: TreeViewControl, key: string): boolean {
		const { _builder: builder, _data: data } = this;
		const at = this._getNavigableRows().indexOf(this._getCurrentRow()!);
		const pressed = { id: data.id, key };
		return builder.callback('treeview', 'keydown', pressed, at, builder) === true;
	},

	/** A first letter leads on to the next row that has it, more letters may fit the row that people are at. */
	_typeAheadSearch(this: TreeViewControl, character: string): void {
		this._typeAhead.add(character);
		const { text } = this._typeAhead;
		const rows = this._getNavigableRows();
		const current = rows.indexOf(this._getCurrentRow()!);
		const start = Math.max(0, text.length > 1 ? current : current + 1);
		// The number of a row in a table says nothing of what is in it.
		const from = this._isDataTable() ? 1 : 0;
		const found = [...rows.slice(start), ...rows.slice(0, start)].find(({ _entry }) => {
			const texts = cellTexts({ ..._entry, columns: _entry.columns?.slice(from) });
			const shown = texts.join('\n').trim().toLowerCase();
			return this._kind.isListbox ? shown.includes(text) : shown.startsWith(text);
		});
		if (found) this.changeFocusedRow(found);
	},

	_expandSiblings(this: TreeViewControl): void {
		const siblings = this._getCurrentRow()?.parentElement?.children ?? [];
		for (const row of siblings) {
			if (!row.matches('.ui-treeview-expandable.collapsed')) continue;
			this._report('expand', (row as RowElement)._entry.row);
			this._setExpanded(row as RowElement, true);
		}
	},
};

function hasModifier({ ctrlKey, altKey, metaKey }: KeyboardEvent): boolean {
	return ctrlKey || altKey || metaKey;
}
