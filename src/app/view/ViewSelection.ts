/** What one view has selected in the document: this view's own selection, or that of another one. */

import { app } from '../../core/app';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { CPathGroup } from '../../layer/overlay/CPathGroup';
import type { CSelectedArea } from '../../layer/overlay/CSelectedArea';
import type { RawRectangle } from '../../protocol/rectangles';

export class ViewSelection {
	/** As the server has named it. */
	private _reported = { mode: 0, partIndex: 0, areas: [] as readonly RawRectangle[] };
	private _rectangles: RawRectangle[] = [];
	/** What the overlay draws, while something is selected. */
	private _shown?: CPathGroup<CSelectedArea>;

	constructor(readonly viewId: number) {}

	/** It shows while the view mode and the part are shown; -1 is no part. */
	updateSelectionRawData(mode: number, partIndex: number, areas: readonly RawRectangle[]): void {
		this._reported = { mode, partIndex, areas };
		this.place();
	}

	/** The cells of a sheet may lie elsewhere now. */
	place(): void {
		const { mode, partIndex, areas } = this._reported;
		const layer = app.map._docLayer;
		const rawRectangles = areas.map((area) => layer._convertToTileTwips(area));
		this._rectangles = rawRectangles;
		if (!rawRectangles.length) {
			if (this._shown) layer._canvasOverlay?.removePathGroup(this._shown);
			this._shown = undefined;
			return;
		}
		if (!this._shown) {
			this._shown = layer._makeSelection(this.viewId);
			layer._canvasOverlay?.initPathGroup(this._shown);
		}
		// Slides may change their places, and keep their ids.
		const part = layer.getPartFromIndex(partIndex);
		for (const path of this._shown.paths) path.setRectangles(rawRectangles, part, mode);
	}

	/** What is selected, where the tiles show it. */
	get rectangles(): readonly RawRectangle[] {
		return this._rectangles;
	}

	clearTextSelection(): void {
		this.updateSelectionRawData(0, 0, []);
	}

	/** The page has another theme. */
	refreshColors(): void {
		this._shown?.setStyle(app.map._docLayer._selectionColors(this.viewId));
	}

	selectionContains({ x, y }: SimplePoint): boolean {
		return this._rectangles.some(
			([left, top, width, height]) => x >= left && y >= top && x <= left + width && y <= top + height,
		);
	}
}
