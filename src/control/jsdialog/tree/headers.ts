/** The headings of a table, with what sorts it and the names that can be changed there. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { TreeViewHeader } from '../../../protocol/dialogs/trees';
import type { TreeViewControl } from './TreeViewControl';

/** Keys that move the caret in a header's name, and not through the rows. */
const headerNameOwnedKeys = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Home', 'End', '*'];

export const headers = {
	fillHeaders(this: TreeViewControl, list: TreeViewHeader[]): void {
		const { columns, hasState, isRealTree, toggleColumns } = this._kind;
		const row = h('div', { class: 'ui-treeview-headers', role: 'row' });
		if (hasState) row.append(createEmptyHeading('ui-treeview-state-column'));
		if (isRealTree) row.append(createEmptyHeading('ui-treeview-expander-column'));
		const unnamed = columns - list.length;
		if (!list.length) {
			for (let at = 0; at < columns; at++) row.append(createEmptyHeading('ui-treeview-icon-column'));
		}
		for (const [at, header] of list.entries()) {
			const cell = this.fillHeader(header, at);
			if (at === 0 && unnamed > 0) cell.style.gridColumn = `span ${unnamed + 1}`;
			if (toggleColumns.has(at + unnamed)) cell.classList.add('ui-treeview-toggle-column');
			row.append(cell);
		}
		this._thead = row;
		this._container.append(row);
	},

	fillHeader(this: TreeViewControl, header: TreeViewHeader, at: number): HTMLElement {
		const { text = '', arrow, sortable, color, headerName } = header;
		// What says nothing is no heading.
		const isEmpty = sortable === false && !text && headerName === undefined;
		const cell = h('div', { class: 'ui-treeview-header', role: isEmpty ? 'gridcell' : 'columnheader' });
		if (arrow) cell.ariaSort = arrow === 'up' ? 'ascending' : 'descending';
		if (headerName !== undefined) cell.append(this._createNameField(header, at));
		if (color) {
			cell.append(h('div', { class: 'ui-treeview-header-color', style: { backgroundColor: `#${color}` } }));
		}
		if (sortable === false) {
			cell.append(h('span', { class: 'ui-treeview-header-text' }, text));
			return cell;
		}
		const button = h(
			'button',
			{
				type: 'button',
				id: `${this._container.id}-header-${at}-button`,
				class: 'ui-treeview-header-button',
				tabindex: text || arrow ? null : -1,
				'aria-label': text ? null : _('Sort'),
			},
			h('span', { class: 'ui-treeview-header-text' }, text),
			h('span', { class: `ui-treeview-header-sort-icon ${arrow ?? ''}`, 'aria-hidden': 'true' }),
		);
		button.addEventListener('click', () => this._onHeadingClick(cell, at));
		cell.append(button);
		return cell;
	},

	/** People are in that column. */
	_markHeading(this: TreeViewControl, column: number): void {
		const list = this._thead?.querySelectorAll('.ui-treeview-header') ?? [];
		const marked = column - this._kind.columns + list.length;
		for (const [at, heading] of list.entries()) heading.classList.toggle('selected', at === marked);
	},

	_onHeadingClick(this: TreeViewControl, cell: HTMLElement, at: number): void {
		if (this._data.sortLocally) this._sortByHeading(cell, at);
		else this._report('columnclick', String(at));
	},

	_createNameField(
		this: TreeViewControl,
		{ headerName = '', headerNameAriaLabel }: TreeViewHeader,
		at: number,
	): HTMLElement {
		const field = h('input', {
			type: 'text',
			id: `${this._container.id}-header-${at}-name`,
			class: 'ui-treeview-header-name',
			value: headerName,
			size: 1,
			autocomplete: 'off',
			'aria-label': headerNameAriaLabel || _('Name'),
			'data-keep-value-on-rebuild': '',
		});
		const report = () => {
			const { value } = field;
			if (value === field.defaultValue) return;
			field.defaultValue = value;
			this._report('headernamechanged', { column: at, value });
		};
		// Who goes to another application comes back to what they were writing.
		field.addEventListener('blur', () => document.hasFocus() && report());
		field.addEventListener('keydown', (event) => {
			if (event.isComposing || headerNameOwnedKeys.includes(event.key)) event.stopPropagation();
			else if (event.key === 'Enter') {
				event.preventDefault();
				report();
			} else if (event.key === 'Escape' && field.value !== field.defaultValue) {
				field.value = field.defaultValue;
				event.preventDefault();
				event.stopPropagation();
			}
		});
		return field;
	},
};

/** Over the checkboxes and the signs that open rows. */
function createEmptyHeading(className: string): HTMLElement {
	return h('div', { class: className, role: 'gridcell' });
}
