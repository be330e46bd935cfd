/** What one view has selected in the text: this view's own selection, or that of another one. */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import type { CPointSet } from '../../geometry/CPointSet';
import { CPolyUtil } from '../../geometry/outline';
import { Point } from '../../geometry/Point';
import type { SimplePoint } from '../../geometry/SimplePoint';
import { twipsToCore } from '../../geometry/units';
import type { CPolygon } from '../../layer/vector/CPolygon';
import type { RawRectangle } from '../../protocol/rectangles';

export class ViewSelection {
	/** In twips. */
	private _rectangles: RawRectangle[] = [];
	/** What the overlay draws, while something is selected. */
	private _path?: CPolygon;

	constructor(readonly viewId: number) {}

	/** The selection is drawn for the zoom of the moment. A text has one part and one mode. */
	updateSelectionRawData(_mode: number, _partIndex: number, rawRectangles: RawRectangle[]): void {
		this._rectangles = rawRectangles;
		if (!rawRectangles.length) {
			this._path?.renderer?.removePath(this._path);
			this._path = undefined;
			return;
		}
		const outline = outlineOf(rawRectangles);
		if (this._path) this._path.setPointSet(outline);
		else this._path = app.map._docLayer._addSelectionPath(this.viewId, outline);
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

/** Whole pixels, so that the selection has sharp edges. */
function outlineOf(rectangles: RawRectangle[]): CPointSet {
	const corners = rectangles.map(([x, y, width, height]) =>
		new Bounds(new Point(x, y), new Point(x + width, y + height)).getPointArray(),
	);
	return CPolyUtil.rectanglesToPointSet(corners, ({ x, y }) => new Point(twipsToCore(x), twipsToCore(y)));
}
