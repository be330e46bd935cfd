/**
 * Lists of thousands. Their rows are all there, each of the same height, so that scrolling, searching and the keys
 * work as in short ones; but the cells of a row are only made when it comes near the view.
 */

import type { RowElement, TreeViewControl } from './TreeViewControl';

/** How many rows beyond the view have their cells already. */
const SPARE_ROWS = 20;

export const longList = {
	_fill(this: TreeViewControl, row: RowElement): void {
		if (!row.hasChildNodes()) this.fillCells(row);
	},

	/** Whenever the list scrolls, or has got another size, as when it first shows. */
	_fillWhereSeen(this: TreeViewControl): void {
		const { _container: container } = this;
		container.addEventListener('scroll', () => this._fillNearView());
		// It lasts as long as the element.
		new ResizeObserver(() => this._fillNearView()).observe(container);
	},

	_fillNearView(this: TreeViewControl): void {
		const { scrollTop, clientHeight } = this._container;
		const shown = this._getShownRows();
		const height = shown[0]?.offsetHeight;
		if (!height) return;
		const first = Math.max(0, Math.floor(scrollTop / height) - SPARE_ROWS);
		const end = Math.ceil((scrollTop + clientHeight) / height) + SPARE_ROWS;
		for (const row of shown.slice(first, end)) this._fill(row);
	},

	/** Neither filtered out nor in a closed group, in their order. */
	_getShownRows(this: TreeViewControl): RowElement[] {
		if (!this._shownRows) {
			this._shownRows = [];
			collectShown(this._tbody, this._shownRows);
		}
		return this._shownRows;
	},

	/** Rows have come into view, gone from it, or changed places. */
	_onRowsMoved(this: TreeViewControl): void {
		this._shownRows = undefined;
		if (this._isLong) this._fillNearView();
	},
};

function collectShown(parent: Element, shown: RowElement[]): void {
	let isOpen = true;
	for (let child = parent.firstElementChild; child; child = child.nextElementSibling) {
		if (isRow(child)) {
			isOpen = !child.classList.contains('collapsed');
			if (!child.classList.contains('hidden')) shown.push(child);
		} else if (isOpen && child.classList.contains('ui-treeview-expanded-content')) collectShown(child, shown);
	}
}

export function isRow(element: Element): element is RowElement {
	return '_entry' in element;
}
