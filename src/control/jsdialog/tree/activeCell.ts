/**
 * Tables of numbers, such as the data of a chart: one cell of a row is the active one, which the arrow keys lead
 * across the columns, and where people write. The first column only names the row.
 */

import type { RowElement, TreeViewControl } from './TreeViewControl';

export const activeCell = {
	/** Whether the list is such a table. Only known once it is on the page. */
	_isDataTable(this: TreeViewControl): boolean {
		return this._container.closest('#ChartDataDialog') !== null;
	},

	_getCells(this: TreeViewControl, row: RowElement): HTMLElement[] {
		this._fill(row);
		return [...row.querySelectorAll<HTMLElement>('.ui-treeview-cell')];
	},

	_getActiveCell(this: TreeViewControl, row: RowElement): HTMLElement | undefined {
		if (!this._isDataTable()) return undefined;
		const cells = this._getCells(row);
		return cells[Math.min(this._activeColumn, cells.length - 1)];
	},

	_useCellKey(this: TreeViewControl, row: RowElement, key: string): boolean {
		switch (key) {
			case 'Enter':
			case 'F2':
				this._editCell(row, this._activeColumn);
				return true;
			case ' ':
				return true;
			case 'ArrowLeft':
				return this.moveActiveCell(row, -1);
			case 'ArrowRight':
				return this.moveActiveCell(row, 1);
			default:
				// Letters search, also for what has a digit in it.
				if (this._typeAhead.isUnderWay || !/^[\d.,-]$/.test(key)) return false;
				return this._editCell(row, this._activeColumn, key);
		}
	},

	/** False when there is no cell further on. Without `wraps` the end of a row is an answer to the key too. */
	moveActiveCell(this: TreeViewControl, row: RowElement, step: 1 | -1, wraps = false): boolean {
		const column = this._activeColumn + step;
		if (column >= 1 && column < this._getCells(row).length) {
			this._activeColumn = column;
			this._focusRow(row);
		} else {
			if (!wraps) return true;
			const rows = this._getNavigableRows();
			const next = rows[rows.indexOf(row) + step];
			if (!next) return false;
			row = next;
			this._activeColumn = step > 0 ? 1 : this._getCells(next).length - 1;
			this.changeFocusedRow(next);
		}
		this._reportSelection(row, this._activeColumn);
		return true;
	},
};
