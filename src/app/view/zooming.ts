/**
 * The zoom: a level of the map sets how many pixels a twip has, and the frame moves so that a chosen place of
 * the document stays where it is.
 */

import { app } from '../../core/app';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { RenderManager } from '../tiles/RenderManager';
import type { ViewLayoutBase } from './ViewLayoutBase';

export const zooming = {
	/** The place that a zoom keeps when its caller names none: the middle of what is in sight. */
	zoomAnchorPoint(this: ViewLayoutBase): SimplePoint {
		return new SimplePoint(...this.viewedRectangle.center);
	},

	/** Fits the zoom to the frame anew. */
	adjustViewZoomLevel(this: ViewLayoutBase): void {
		app.map._docLayer._fitWidthZoom(undefined, undefined, true);
	},

	/**
	 * Sets the zoom level. `anchor` stays at the point `anchorOnCanvas` (core pixels), or comes to the middle
	 * of the frame. Without an anchor the top of the view stays, so that a fit keeps the place that is read.
	 */
	applyZoom(
		this: ViewLayoutBase,
		targetZoom: number,
		anchor?: SimplePoint | null,
		anchorOnCanvas?: Pair,
	): void {
		const { map } = app;
		if (!anchor) {
			anchor = this.zoomAnchorPoint();
			if (this.usesSingleWindowView()) {
				anchor.y = Math.max(0, this.viewedRectangle.y1);
				anchorOnCanvas = [this.documentToViewX(anchor), this.documentAnchorPosition[1]];
			}
		}

		const level = map._limitZoom(targetZoom);
		const zoomChanged = level !== map._zoom;
		map._zoom = level;
		map._docLayer._tileZoom = Math.round(level);
		map._docLayer._updateTileTwips();
		this.setViewRectangleFromPointAndScale(anchor, app.twipsToPixels, anchorOnCanvas);

		if (zoomChanged) {
			// Everybody who has to follow does, the layout itself with its commit among them.
			map.fire('zoomend');
			map.fire('zoomlevelschange');
			RenderManager.resetPreFetching(true);
		} else {
			this.rebuildSingleWindowView();
		}
	},

	/**
	 * Scrolls so that the point stands at `place` on the canvas, or in the middle of the frame, as far as the
	 * document reaches. `scale` is core pixels per twip. Nothing is committed.
	 */
	setViewRectangleFromPointAndScale(
		this: ViewLayoutBase,
		point: SimplePoint,
		scale: number,
		place?: Pair,
	): void {
		if (!scale) return;
		const [width, height] = this.getDocumentAnchorSection()?.size ?? [0, 0];
		const [frameX, frameY] = this.documentAnchorPosition;
		const [x, y] = place ?? [frameX + width / 2, frameY + height / 2];
		this.setScrollPosition(point.x * scale - (x - frameX), point.y * scale - (y - frameY));
		this.refreshVisibleAreaRectangle();
	},

	// A zoom by a gesture. Until there are frames at passing scales, each step sets the nearest whole level.

	beginZoom(this: ViewLayoutBase, anchor: SimplePoint): void {
		this._zoomStart = {
			level: app.map.getZoom(),
			anchor,
			place: [this.documentToViewX(anchor), this.documentToViewY(anchor)],
		};
	},

	/** `scale` is relative to the beginning. */
	stepZoom(this: ViewLayoutBase, scale: number): void {
		if (!this._zoomStart) return;
		const { level, anchor, place } = this._zoomStart;
		const nearest = app.map._limitZoom(Math.round(app.activeDocument.getScaleZoom(scale, level)));
		if (nearest !== app.map.getZoom()) this.applyZoom(nearest, anchor, place);
	},

	endZoom(this: ViewLayoutBase, targetZoom: number, anchor: SimplePoint): void {
		const place = this._zoomStart?.place;
		this._zoomStart = undefined;
		this.applyZoom(targetZoom, anchor, place);
	},
};
