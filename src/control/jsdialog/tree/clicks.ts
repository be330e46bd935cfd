/** What the pointer does in a list: selecting, using, opening and checking rows. */

import { isPageDivider } from './description';
import { controlOf } from './selection';
import type { RowElement, TreeViewControl } from './TreeViewControl';

/** In ms, in the app that has no double clicks of its own. */
const DOUBLE_CLICK_TIME = 300;

/** There, a list may be built again between the two clicks. */
let lastClick = { list: '', row: '', time: 0 };

export const clicks = {
	_onClick(this: TreeViewControl, event: MouseEvent): void {
		const { target } = event;
		const row = this._rowOf(target);
		if (!row || !(target instanceof Element) || isPageDivider(row._entry)) return;
		const control = controlOf(row);
		if (target === control) return;
		if (row._entry.enabled === false) event.preventDefault();
		if (target.matches('.ui-treeview-expander')) this._toggleRow(row);
		this._clickRow(row, target);
		// The text of a checkbox belongs to it.
		if (control && target.matches('.ui-treeview-cell-text-content')) control.click();
		if (window.ThisIsTheiOSApp && this._isSecondClick(row)) this._onDoubleClick(event);
	},

	_isSecondClick(this: TreeViewControl, { _entry: entry }: RowElement): boolean {
		const click = { list: this._container.id, row: String(entry.row), time: performance.now() };
		const { list, row, time } = lastClick;
		const isSecond = list === click.list && row === click.row && click.time - time < DOUBLE_CLICK_TIME;
		lastClick = isSecond ? { list: '', row: '', time: 0 } : click;
		return isSecond;
	},

	_onDoubleClick(this: TreeViewControl, { target }: MouseEvent): void {
		const row = this._rowOf(target);
		if (!row || isPageDivider(row._entry) || target === controlOf(row)) return;
		if (this._data.singleclickactivate) return;
		if (!this._isDataTable() || !this._editCell(row, this._getColumnOf(target as Element))) this._useRow(row);
	},

	/** As a click does, or Space. */
	_clickRow(this: TreeViewControl, row: RowElement, target: Element = row): void {
		if (row._entry.enabled === false) return;
		const column = this._isDataTable() ? this._getColumnOf(target) : -1;
		if (column > 0) this._activeColumn = column;
		this._selectOnly(row);
		if (!target.closest('a, input')) this._tabStops[0].focus({ preventScroll: true });
		this._reportSelection(row, column < 0 ? undefined : column);
		if (this._data.singleclickactivate) this._report('activate', row._entry.row);
	},

	/** As a double click does, or Enter. */
	_useRow(this: TreeViewControl, row: RowElement): void {
		if (row._entry.enabled === false) return;
		this._selectOnly(row);
		this._tabStops[0].focus({ preventScroll: true });
		this._report('activate', row._entry.row);
	},

	_onContextMenu(this: TreeViewControl, event: MouseEvent): void {
		const row = this._rowOf(event.target);
		if (!row || isPageDivider(row._entry)) return;
		event.preventDefault();
		this._report('contextmenu', row._entry.row);
	},

	/** A checkbox or radio button has changed: that of the row, or one in a cell. */
	_onChange(this: TreeViewControl, { target }: Event): void {
		const row = this._rowOf(target);
		if (!row || !(target instanceof HTMLInputElement)) return;
		const { _entry: entry } = row;
		const value = target.checked;
		if (target === controlOf(row)) {
			if (this._data.enabled === false) return;
			entry.state = value;
			this._report('change', { row: entry.row, value });
			return;
		}
		const cell = entry.columns?.[this._getColumnOf(target)];
		if (cell?.toggle === undefined) return;
		cell.toggle = value;
		this._report('change', { row: entry.row, col: cell.togglecolumn, value });
	},

	/** Which of the columns the element is in, or -1. */
	_getColumnOf(this: TreeViewControl, element: Element): number {
		const cell = element.closest('.ui-treeview-cell');
		const cells = this._rowOf(element)?.querySelectorAll('.ui-treeview-cell') ?? [];
		return [...cells].indexOf(cell!);
	},
};
