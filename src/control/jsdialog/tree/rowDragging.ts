/** Rows can be dragged to other places, in their list or in another one. What that changes, the server says. */

import { highlightAllTreeViews, isDnDActive } from '../../../dom/rowDrag';
import type { TreeViewControl } from './TreeViewControl';

const KIND = 'text';

export const rowDragging = {
	_canDrag(this: TreeViewControl, { state }: { state?: boolean }): boolean {
		return this._data.enabled !== false && this._data.draggable !== false && state === undefined;
	},

	_listenToDrags(this: TreeViewControl): void {
		const { _container: container, _data: data } = this;
		if (data.enabled === false) return;
		container.addEventListener('dragstart', (event) => {
			const row = this._rowOf(event.target);
			if (!row || event.target !== row) return;
			event.dataTransfer?.setData(KIND, String(row._entry.row));
			this._report('dragstart', row._entry.row);
			highlightAllTreeViews(true);
		});
		container.addEventListener('dragend', () => highlightAllTreeViews(false));
		// What comes from elsewhere, as from another program, is no row.
		container.addEventListener('dragover', (event) => {
			if (isDnDActive()) event.preventDefault();
		});
		container.addEventListener('drop', (event) => {
			if (!isDnDActive()) return;
			event.preventDefault();
			highlightAllTreeViews(false);
			this._report('dragend', event.dataTransfer?.getData(KIND));
		});
	},
};
