/** What one view has selected in the document: this view's own selection, or that of another one. */

import { app } from '../../core/app';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { CSelectedArea } from '../../layer/vector/CSelectedArea';
import type { RawRectangle } from '../../protocol/rectangles';

export class ViewSelection {
	/** In twips. */
	private _rectangles: RawRectangle[] = [];
	/** What the overlay draws, while something is selected. */
	private _path?: CSelectedArea;

	constructor(readonly viewId: number) {}

	/** It shows while the view mode and the part are shown; -1 is no part. */
	updateSelectionRawData(mode: number, partIndex: number, rawRectangles: RawRectangle[]): void {
		this._rectangles = rawRectangles;
		if (!rawRectangles.length) {
			this._path?.renderer?.removePath(this._path);
			this._path = undefined;
			return;
		}
		const layer = app.map._docLayer;
		this._path ??= layer._addSelectionPath(this.viewId);
		// Slides may change their places, and keep their ids.
		this._path.setRectangles(rawRectangles, layer.getPartFromIndex(partIndex), mode);
	}

	clearTextSelection(): void {
		this.updateSelectionRawData(0, 0, []);
	}

	selectionContains({ x, y }: SimplePoint): boolean {
		return this._rectangles.some(
			([left, top, width, height]) => x >= left && y >= top && x <= left + width && y <= top + height,
		);
	}
}
