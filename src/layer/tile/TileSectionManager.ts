/**
 * The painter: tells the sections that draw the document which part of it the canvas shows. The map hands
 * it out as `getTileSectionMgr()`. It draws nothing itself.
 */

import type { TilesSection } from '../../canvas/sections/TilesSection';
import { app } from '../../core/app';
import { Class } from '../../core/Class';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import type { CanvasTileLayer } from './CanvasTileLayer';

/** What the canvas shows, in core pixels of the document. */
export interface PaintContext {
	viewBounds: Bounds;
	/** The panes of a split sheet, the free one last; otherwise the view alone. */
	paneBoundsList: Bounds[];
	paneBoundsActive: boolean;
	splitPos: Point;
}

export class TileSectionManager extends Class {
	/** Set right after the section has been added. */
	_tilesSection?: TilesSection;

	constructor(readonly _layer: CanvasTileLayer) {
		super();
	}

	/** Where a sheet is split, in core pixels. */
	getSplitPos(): Point {
		return new Point(0, 0);
	}

	_paintContext(): PaintContext {
		const { pX1, pY1, pWidth, pHeight } = app.activeDocument.activeLayout.viewedRectangle;
		const viewBounds = new Bounds(new Point(pX1, pY1), new Point(pX1 + pWidth, pY1 + pHeight));
		return {
			viewBounds,
			paneBoundsList: [viewBounds],
			paneBoundsActive: false,
			splitPos: this.getSplitPos(),
		};
	}

	/** The top left of the document on the canvas, in core pixels. */
	getTileSectionPos(): Point {
		const [x, y] = this._tilesSection?.myTopLeft ?? [0, 0];
		return new Point(x, y);
	}

	update(): void {
		app.sectionContainer.requestReDraw();
	}
}
