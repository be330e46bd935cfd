/**
 * Which row is selected, and which has the focus. A click selects at once; the arrow keys only lead the focus along
 * and tell the server, whose answer selects. So the answers to earlier choices may still be on their way.
 */

import { app } from '../../../core/app';
import { isPageDivider } from './description';
import type { RowElement, TreeViewControl } from './TreeViewControl';

/** A choice that the server hasn't answered for so long, in ms, is one that it doesn't answer. */
const LONGEST_WAIT = 30_000;

export interface AwaitedSelection {
	row: string;
	since: number;
}

export const selection = {
	selectEntry(this: TreeViewControl, row: RowElement): void {
		row.classList.add('selected');
		row.ariaSelected = 'true';
		this._setTabStops(row);
	},

	unselectEntry(this: TreeViewControl, row: Element): void {
		row.classList.remove('selected');
		row.ariaSelected = null;
	},

	_selectOnly(this: TreeViewControl, row: RowElement): void {
		for (const other of this._getSelectedRows()) this.unselectEntry(other);
		this.selectEntry(row);
	},

	_getSelectedRows(this: TreeViewControl): RowElement[] {
		return [...this._tbody.querySelectorAll<RowElement>('.ui-treeview-entry.selected')];
	},

	/** Rows that people can go to, in their order. */
	_getNavigableRows(this: TreeViewControl): RowElement[] {
		return this._getShownRows().filter(({ _entry }) => !isPageDivider(_entry));
	},

	/** The one with the focus, or else the selected one. */
	_getCurrentRow(this: TreeViewControl): RowElement | undefined {
		return this._rowOf(this._activeElement) ?? this._getSelectedRows()[0];
	},

	/** The keys have led there. */
	changeFocusedRow(this: TreeViewControl, row: RowElement): void {
		this._focusRow(row);
		if (this._data.serverSyncSelection !== false) this._reportSelection(row);
	},

	/** In a table of numbers its active cell gets the focus. */
	_focusRow(this: TreeViewControl, row: RowElement): void {
		this._setTabStops(row);
		const [stop] = this._tabStops;
		stop.focus({ preventScroll: true });
		stop.scrollIntoView({ block: 'nearest', inline: 'nearest' });
	},

	_reportSelection(this: TreeViewControl, { _entry: entry }: RowElement, col?: number): void {
		this._awaitedSelections.push({ row: String(entry.row), since: performance.now() });
		this._report('select', col === undefined ? entry.row : { row: entry.row, col });
	},

	// --- What the server says

	_onServerSelection(this: TreeViewControl, position: number | string): void {
		if (this._isOvertaken(String(position)) || this._editor) return;
		this.selectEntryByRow(position);
		app.layoutingService.appendLayoutingTask(() => this.scrollSelectedRowIntoView());
	},

	/** Whether this answers a choice after which people have made another. */
	_isOvertaken(this: TreeViewControl, row: string): boolean {
		const now = performance.now();
		const awaited = this._awaitedSelections.filter(({ since }) => now - since < LONGEST_WAIT);
		const answered = awaited.findIndex((choice) => choice.row === row);
		this._awaitedSelections = awaited.slice(answered + 1);
		return answered >= 0 && this._awaitedSelections.length > 0;
	},

	/** The focus comes along if it is on a row; who writes in the search field stays there. */
	selectEntryByRow(this: TreeViewControl, position: number | string): void {
		const row = this._rows.get(String(position));
		if (!row) {
			app.console.warn(`TreeView onSelect: row "${position}" not found`);
			return;
		}
		const hadFocus = this._rowOf(this._activeElement);
		this._selectOnly(row);
		if (hadFocus && hadFocus !== row) this._tabStops[0].focus({ preventScroll: true });
	},

	/** The server asks the list to take the focus. */
	focusSelectedRow(this: TreeViewControl): void {
		const [row] = this._getSelectedRows();
		if (!row || this._isDataTable() || this._container.classList.contains('sidebar')) return;
		this._focusRow(row);
	},

	/** By no more than it takes, and without moving anything around the list. */
	scrollSelectedRowIntoView(this: TreeViewControl): void {
		const { _container: container } = this;
		const [row] = this._getSelectedRows();
		if (!row?.offsetHeight) return;
		const box = row.getBoundingClientRect();
		const edge = container.getBoundingClientRect().top + container.clientTop;
		const top = edge + this._getCoveredHeight();
		const bottom = edge + container.clientHeight;
		if (box.top < top) container.scrollTop -= top - box.top;
		else if (box.bottom > bottom) container.scrollTop += box.bottom - bottom;
	},

	/** The search field and the headings stay while the rows scroll beneath them. */
	_getCoveredHeight(this: TreeViewControl): number {
		const cover = this._thead ?? this._searchField?.parentElement;
		return cover?.offsetHeight ?? 0;
	},

	// --- Tab

	/** It stops once in the list, and then at the checkbox of that row if it is the selected one. */
	_setTabStops(this: TreeViewControl, row: RowElement): void {
		this._fill(row);
		const cell = this._getActiveCell(row);
		const control = row.classList.contains('selected') ? controlOf(row) : null;
		const before = this._tabStops;
		this._tabStops = cell ? [cell] : control ? [row, control] : [row];
		for (const stop of before) {
			stop.tabIndex = -1;
			stop.classList.remove('ui-treeview-cell-active');
		}
		for (const stop of this._tabStops) stop.tabIndex = 0;
		if (!cell) return;
		cell.classList.add('ui-treeview-cell-active');
		this._markHeading(this._activeColumn);
	},

	/** Who comes to the list begins at the selected row, or at the first. */
	_resetTabStops(this: TreeViewControl): void {
		const shown = this._getNavigableRows();
		const row = shown.findLast(({ classList }) => classList.contains('selected')) ?? shown[0];
		if (row) this._setTabStops(row);
	},

	_onFocusIn(this: TreeViewControl, { target }: FocusEvent): void {
		const row = this._rowOf(target);
		const isCell = this._isDataTable() && (target as Element).matches('.ui-treeview-cell');
		if (isCell) this._activeColumn = this._getColumnOf(target as Element);
		if (row && (row === target || isCell)) this._setTabStops(row);
		// The browser scrolls the list for the field, although that always stands in sight.
		if (target === this._searchField) {
			app.layoutingService.appendLayoutingTask(() => this.scrollSelectedRowIntoView());
		}
	},

	_onFocusOut(this: TreeViewControl): void {
		app.layoutingService.appendLayoutingTask(() => {
			if (!this._container.contains(this._activeElement)) this._resetTabStops();
		});
	},
};

/** The checkbox or radio button of the row itself. */
export function controlOf(row: Element): HTMLInputElement | null {
	return row.querySelector('.ui-treeview-state-column > input');
}
