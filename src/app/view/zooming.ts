/**
 * The zoom: a level of the map sets how many pixels a twip has, and the frame moves so that a chosen place of
 * the document stays where it is.
 *
 * An animated zoom only changes what is painted. The view itself stays as it was, as the tiles and the server
 * know it, until the last frame has been shown and the new level is set.
 */

import { app } from '../../core/app';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { RenderManager } from '../tiles/RenderManager';
import type { ViewLayoutBase } from './ViewLayoutBase';

/** An animated zoom that runs. */
export interface RunningZoom {
	/** The point of the document, and where on the canvas it stays, in core pixels. */
	anchor: SimplePoint;
	place: Pair;
	/** Of the frame to show, relative to the view. */
	scale: number;
	/** The view, while a frame of another scale is painted. */
	view?: { twipsToPixels: number; pixelsToTwips: number; scrolled: Pair; rectangle: SimpleRectangle };
}

export const zooming = {
	/** The place that a zoom keeps when its caller names none: the middle of what is in sight. */
	zoomAnchorPoint(this: ViewLayoutBase): SimplePoint {
		return new SimplePoint(...this.viewedRectangle.center);
	},

	/** Tells after a change of the level where the place has got to. */
	_holdPlace(this: ViewLayoutBase, point: SimplePoint): () => SimplePoint {
		return () => point;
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
			anchor = this._keptPoint();
			if (this.usesSingleWindowView()) anchorOnCanvas = this._placeOf(anchor);
		}

		const place = this._holdPlace(anchor);
		const level = map._limitZoom(targetZoom);
		const zoomChanged = level !== map._zoom;
		map._zoom = level;
		map._docLayer._tileZoom = Math.round(level);
		map._docLayer._updateTileTwips();
		this.setViewRectangleFromPointAndScale(place(), app.twipsToPixels, anchorOnCanvas);

		if (zoomChanged) {
			// Everybody who has to follow does, the layout itself with its commit among them.
			map.fire('zoomend');
			map.fire('zoomlevelschange');
			RenderManager.resetPreFetching(true);
		} else {
			this.rebuildSingleWindowView();
		}
	},

	/** Zooms to a level at which something just fits: to the whole level below, whose tiles are sharp. */
	applyFit(this: ViewLayoutBase, level: number): void {
		this.applyZoom(level > 1 ? Math.floor(level) : level);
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
		this._scrollToPlace(point, scale, place);
		this.refreshVisibleAreaRectangle();
	},

	_scrollToPlace(this: ViewLayoutBase, point: SimplePoint, scale: number, place?: Pair): void {
		const [width, height] = this.getDocumentAnchorSection()?.size ?? [0, 0];
		const [frameX, frameY] = this.documentAnchorPosition;
		const [x, y] = place ?? [frameX + width / 2, frameY + height / 2];
		this.setScrollPosition(point.x * scale - (x - frameX), point.y * scale - (y - frameY));
	},

	/** What a zoom keeps that names no anchor: the top of the view, where a text is read. */
	_keptPoint(this: ViewLayoutBase): SimplePoint {
		const point = this.zoomAnchorPoint();
		if (this.usesSingleWindowView()) point.y = Math.max(0, this.viewedRectangle.y1);
		return point;
	},

	_placeOf(this: ViewLayoutBase, point: SimplePoint): Pair {
		return [this.documentToViewX(point), this.documentToViewY(point)];
	},

	// The animated zoom

	/**
	 * Begins an animated zoom, in which the anchor stays at `place` on the canvas, or where it is. One that runs
	 * goes on from its present scale, around the new anchor.
	 */
	beginZoom(this: ViewLayoutBase, anchor?: SimplePoint | null, place?: Pair): void {
		anchor ??= this._keptPoint();
		place ??= this._placeOf(anchor);
		this._runningZoom = { anchor, place, scale: this._runningZoom?.scale ?? 1 };
		// It lies over the canvas and would not follow.
		app.map._docLayer._cursorMarker?.setOpacity(0);
		app.sectionContainer.setInZoomAnimation(true);
		// Those of the last zoom may still be on their way.
		RenderManager.stopWaitingForTiles();
	},

	/** The next frame shows the document at this scale, relative to the level that is set. */
	stepZoom(this: ViewLayoutBase, scale: number, place?: Pair): void {
		if (!this._runningZoom) return;
		this._runningZoom.scale = scale;
		if (place) this._runningZoom.place = place;
	},

	/** Ends the animated zoom at a level. */
	endZoom(this: ViewLayoutBase, targetZoom: number): void {
		const { anchor, place } = this._runningZoom ?? {};
		this._runningZoom = undefined;
		app.sectionContainer.setInZoomAnimation(false);
		this.applyZoom(targetZoom, anchor, place);
		// Not before it has its new place.
		app.layoutingService.appendLayoutingTask(() => {
			if (!app.sectionContainer.isInZoomAnimation()) app.map._docLayer?._cursorMarker?.setOpacity(1);
		});
	},

	/** The view has been scrolled by so many core pixels while it zooms: the frames go along. */
	_scrollRunningZoom(this: ViewLayoutBase, pX: number, pY: number): void {
		const zoom = this._runningZoom;
		if (!zoom) return;
		zoom.anchor = zoom.anchor.clone();
		zoom.anchor.pX += pX;
		zoom.anchor.pY += pY;
	},

	/** The point of the document that is seen at a place on the canvas, also in the middle of a zoom. */
	pointInSight(this: ViewLayoutBase, place: Pair): SimplePoint {
		this.enterZoomFrame();
		const point = this.canvasToDocumentPoint(SimplePoint.fromCorePixels(place));
		this.leaveZoomFrame();
		return point;
	},

	/**
	 * Until `leaveZoomFrame`, everything is placed as `applyZoom` would place it at the scale of the frame. The
	 * canvas is painted in between. Returns that scale.
	 */
	enterZoomFrame(this: ViewLayoutBase): number {
		const zoom = this._runningZoom;
		if (!zoom || zoom.view) return zoom?.scale ?? 1;
		const { viewX, viewY } = this.scrollProperties;
		const { twipsToPixels, pixelsToTwips } = app;
		const rectangle = this._viewedRectangle;
		zoom.view = { twipsToPixels, pixelsToTwips, scrolled: [viewX, viewY], rectangle };
		app.twipsToPixels = twipsToPixels * zoom.scale;
		app.pixelsToTwips = pixelsToTwips / zoom.scale;
		this._scrollToPlace(zoom.anchor, app.twipsToPixels, zoom.place);
		this.setZoomFrameViewedRectangle(this._rectangleInFrame());
		app.sectionContainer.placeDocumentSections();
		return zoom.scale;
	},

	leaveZoomFrame(this: ViewLayoutBase): void {
		const view = this._runningZoom?.view;
		if (!this._runningZoom || !view) return;
		this._runningZoom.view = undefined;
		app.twipsToPixels = view.twipsToPixels;
		app.pixelsToTwips = view.pixelsToTwips;
		this._setScrollOffset(...view.scrolled);
		this.setZoomFrameViewedRectangle(view.rectangle);
	},

	/** Nobody hears of it: it only holds for the frame that is painted. */
	setZoomFrameViewedRectangle(this: ViewLayoutBase, rectangle: SimpleRectangle): void {
		this._viewedRectangle = rectangle;
	},
};
