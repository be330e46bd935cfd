/** How far the view is scrolled, and the geometry of the scroll bars. Everything is in core pixels. */

import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { app } from '../../core/app';
import type { Pair, SimplePoint } from '../../geometry/SimplePoint';
import type { ViewLayoutBase } from './ViewLayoutBase';

export const scrolling = {
	/** What can be scrolled through. */
	scrollExtent(this: ViewLayoutBase): Pair {
		return [this.viewSize.pX, this.viewSize.pY];
	},

	/** How far the view itself can go. */
	scrollLimit(this: ViewLayoutBase): Pair {
		return this.scrollExtent();
	},

	/** A scroll bar is held: what can be scrolled through must not grow meanwhile. Only sheets do. */
	freezeDocumentSize(this: ViewLayoutBase): void {},
	unfreezeDocumentSize(this: ViewLayoutBase): void {},

	canScrollHorizontal(this: ViewLayoutBase, anchorSection: CanvasSectionObject): boolean {
		return this.scrollExtent()[0] > anchorSection.size[0];
	},

	canScrollVertical(this: ViewLayoutBase, anchorSection: CanvasSectionObject): boolean {
		return this.scrollExtent()[1] > anchorSection.size[1];
	},

	/** Scrolls by an offset, as far as there is something to see. True when the view has moved. */
	scroll(this: ViewLayoutBase, pX: number, pY: number, userIsScrolling = false): boolean {
		const { viewX, viewY } = this.scrollProperties;
		this._setScrollOffset(viewX + pX, viewY + pY);
		const [dx, dy] = [this.scrollProperties.viewX - viewX, this.scrollProperties.viewY - viewY];
		if (!dx && !dy) return false;
		this._scrollRunningZoom(dx, dy);
		this.updateViewData();
		app.sectionContainer.requestReDraw();
		if (userIsScrolling) {
			app.updateFollowingUsers();
			app.events.fire('userscrolled');
		}
		return true;
	},

	/** Scrolls so that the viewed rectangle begins at this place of the document. */
	scrollTo(this: ViewLayoutBase, pX: number, pY: number, userIsScrolling = false): void {
		this.scroll(pX - this.viewedRectangle.pX1, pY - this.viewedRectangle.pY1, userIsScrolling);
	},

	/** Scrolls so that the point of the document stands in the middle of the frame. */
	showAtTheMiddle(this: ViewLayoutBase, point: SimplePoint): void {
		this.setViewRectangleFromPointAndScale(point, app.twipsToPixels);
		this.updateViewData();
	},

	/**
	 * Scrolls until the point of the document can be seen, with a margin around it in core pixels. On an axis on which
	 * it can't, it comes to the middle of the frame.
	 */
	bringIntoSight(this: ViewLayoutBase, point: SimplePoint, margin: number): void {
		const [frameX, frameY] = this.documentAnchorPosition;
		const { pX: width, pY: height } = this.frameSize;
		const way = (place: number, length: number) =>
			place >= margin && place <= length - margin ? 0 : Math.round(place - length / 2);
		this.scroll(
			way(this.documentToViewX(point) - frameX, width),
			way(this.documentToViewY(point) - frameY, height),
		);
	},

	/** Puts the scroll offset and the thumbs at a position; the caller decides when to commit it. */
	setScrollPosition(this: ViewLayoutBase, pX: number, pY: number): void {
		this._setScrollOffset(Math.round(pX), Math.round(pY));
	},

	/** Room beside a document that is smaller than the frame. It is no part of the scroll offset. */
	getCenteringOffset(this: ViewLayoutBase): Pair {
		const [width, height] = this.getDocumentAnchorSection()?.size ?? [0, 0];
		const { pX, pY } = this.viewSize;
		if (pX <= 0 || pY <= 0) return [0, 0];
		return [Math.max(0, Math.round((width - pX) / 2)), Math.max(0, Math.round((height - pY) / 2))];
	},

	/** A view that has room to move its pages aside does, by so many core pixels in all. */
	ensureViewSizeCoversComments(this: ViewLayoutBase, _extraWidth: number): void {},

	/** Works out the scroll bars for the view as it is now. */
	refreshScrollProperties(this: ViewLayoutBase): void {
		const properties = this.scrollProperties;
		const [width, height] = this.getDocumentAnchorSection()?.size ?? [0, 0];
		properties.horizontalScrollLength = width;
		properties.verticalScrollLength = height;
		properties.horizontalScrollRailwayOffset = properties.xOffset;
		properties.horizontalScrollRailwayLength = width;
		properties.verticalScrollRailwayOffset = properties.yOffset;
		properties.verticalScrollRailwayLength = height;
		this.calculateTheScrollSizes();

		const [extentX, extentY] = this.scrollExtent();
		properties.horizontalScrollRatio = scrollRatio(width, extentX, properties.horizontalScrollSize);
		properties.verticalScrollRatio = scrollRatio(height, extentY, properties.verticalScrollSize);
		properties.startX = properties.xOffset + Math.round(properties.viewX / properties.horizontalScrollRatio);
		properties.startY = properties.yOffset + Math.round(properties.viewY / properties.verticalScrollRatio);
	},

	calculateTheScrollSizes(this: ViewLayoutBase): void {
		const properties = this.scrollProperties;
		const [extentX, extentY] = this.scrollExtent();
		properties.horizontalScrollSize = thumbSize(
			properties.horizontalScrollLength,
			extentX,
			properties.minimumHorizontalScrollSize,
		);
		properties.verticalScrollSize = thumbSize(
			properties.verticalScrollLength,
			extentY,
			properties.minimumVerticalScrollSize,
		);
	},

	_setScrollOffset(this: ViewLayoutBase, viewX: number, viewY: number): void {
		const [width, height] = this.getDocumentAnchorSection()?.size ?? [0, 0];
		const [limitX, limitY] = this.scrollLimit();
		this.scrollProperties.viewX = clamp(viewX, limitX - width);
		this.scrollProperties.viewY = clamp(viewY, limitY - height);
		this.refreshScrollProperties();
	},
};

/** Between 0 and the largest offset, which is negative where everything is in sight. */
function clamp(offset: number, largest: number): number {
	return Math.max(0, Math.min(offset, largest));
}

/** A thumb is to its track as the frame is to the view, as far as it can still be taken hold of. */
function thumbSize(track: number, view: number, minimum: number): number {
	const size = view > 0 ? Math.round(track ** 2 / view) : track;
	return Math.min(track, Math.max(size, minimum));
}

/**
 * How far the view goes for a pixel of the thumb: the way that the view has over the way that the thumb has.
 * With a thumb longer than its share (see `thumbSize`), anything else would push it off the track's end.
 */
function scrollRatio(track: number, view: number, thumb: number): number {
	return view > track && track > thumb ? (view - track) / (track - thumb) : 1;
}
