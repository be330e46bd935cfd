/** Writing in the cells of a table of numbers. The field lies over its cell, and leaving it says what was written. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { TreeViewEntry } from '../../../protocol/dialogs/trees';
import type { RowElement, TreeViewControl } from './TreeViewControl';

/** What is being written. */
export interface CellEditor {
	readonly field: HTMLInputElement;
	readonly row: RowElement;
	readonly column: number;
	/** It began with the first character of a number. */
	readonly isTyped: boolean;
}

export const cellEditing = {
	/** False when the cell can't be changed. What is `typed` takes the place of its text. */
	_editCell(this: TreeViewControl, row: RowElement, column: number, typed?: string): boolean {
		const { _entry: entry } = row;
		const { text, editable } = entry.columns?.[column] ?? {};
		if (!editable || text === undefined) return false;
		const cell = this._getCells(row)[column];
		const field = h('input', {
			type: 'text',
			id: `${this._container.id}-cell-editor`,
			class: 'ui-treeview-inline-edit',
			autocomplete: 'off',
			enterkeyhint: 'done',
			'aria-label': _('%1, %2')
				.replace('%1', () => this._getColumnLabel(column))
				.replace('%2', () => this._getRowLabel(entry)),
		});
		field.value = typed ?? text;
		field.addEventListener('keydown', (event) => this._onEditorKey(event));
		for (const type of ['click', 'dblclick', 'contextmenu']) {
			field.addEventListener(type, (event) => event.stopPropagation());
		}
		// Who goes to another application comes back to what they were writing.
		field.addEventListener('blur', () => document.hasFocus() && this._endEditing(field));
		this._editor = { field, row, column, isTyped: typed !== undefined };
		// A drag selects letters, and doesn't take the row away.
		row.draggable = false;
		cell.classList.add('edited');
		cell.append(field);
		field.focus();
		if (typed === undefined) field.select();
		return true;
	},

	_endEditing(this: TreeViewControl, field: HTMLInputElement, commits = true): void {
		const { _editor: editor } = this;
		// It is over already.
		if (editor?.field !== field) return;
		this._editor = undefined;
		const { row, column } = editor;
		const { _entry: entry } = row;
		const cell = this._getCells(row)[column];
		field.remove();
		cell.classList.remove('edited');
		row.draggable = this._canDrag(entry);
		if (!commits) return;
		entry.columns![column].text = field.value;
		cell.querySelector('.ui-treeview-cell-text-content')!.textContent = field.value;
		this._report('editend', { row: entry.row, column, value: field.value });
	},

	/** No key leaves the field: neither the list nor the window are meant. */
	_onEditorKey(this: TreeViewControl, event: KeyboardEvent): void {
		event.stopPropagation();
		const { _editor: editor } = this;
		const { key, shiftKey, ctrlKey, altKey, metaKey, isComposing } = event;
		if (!editor || isComposing || !['Enter', 'Escape', 'Tab'].includes(key)) return;
		if (key === 'Tab' && (ctrlKey || altKey || metaKey)) return;
		event.preventDefault();
		this._endEditing(editor.field, key !== 'Escape');
		this._focusRow(editor.row);
		if (key === 'Enter' && editor.isTyped) {
			// One number after the other, as in a sheet.
			const rows = this._getNavigableRows();
			this._goTo(rows[rows.indexOf(editor.row) + 1]);
		}
		if (key !== 'Tab' || !this.moveActiveCell(editor.row, shiftKey ? -1 : 1, true)) return;
		const next = this._rowOf(this._activeElement);
		if (next) this._editCell(next, this._activeColumn);
	},

	/** The server hasn't taken what was written there, and has said why. */
	reeditCell(this: TreeViewControl, position: number | string, column: number): void {
		if (!this._isDataTable()) return;
		this._editor?.field.blur();
		const row = this._rows.get(String(position));
		if (!row) return;
		this._activeColumn = column;
		this._selectOnly(row);
		this._focusRow(row);
		this._editCell(row, column);
	},

	_getColumnLabel(this: TreeViewControl, column: number): string {
		const { headerName, text } = this._data.headers?.[column] ?? {};
		return headerName || text || _('Cell value');
	},

	/** The first of its texts that isn't a value of a series. */
	_getRowLabel(this: TreeViewControl, { row, columns = [] }: TreeViewEntry): string {
		const { headers = [] } = this._data;
		const name = columns.find(({ text }, at) => at > 0 && text && headers[at]?.headerName === undefined);
		return name?.text ?? _('row %1').replace('%1', String(Number(row) + 1));
	},
};
