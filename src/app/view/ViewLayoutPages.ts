/**
 * Base of the layouts that give each page a place of its own on the canvas. A subclass says which pages there
 * are and where they stand; the rest follows from that.
 */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { type Quad, SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { Pane } from './panes';
import { ViewLayoutBase } from './ViewLayoutBase';

export interface PlacedPage {
	/** In the document, in twips. */
	document: SimpleRectangle;
	/** In the scrollable extent, in core pixels. */
	view: Quad;
}

export abstract class ViewLayoutPages extends ViewLayoutBase {
	/** In the order of the document. */
	pages: PlacedPage[] = [];

	/** Each page in twips. */
	get documentRectangles(): SimpleRectangle[] {
		return this.pages.map((page) => page.document);
	}

	/** Places all pages for the present zoom; returns the extent that they take, in core pixels. */
	protected abstract placePages(frame: Pair): Pair;

	constructor() {
		super();
		app.map.on('zoomend', () => this.reset(), this.signal);
		app.layoutingService.appendLayoutingTask(() => this.reset());
	}

	/** Lays the pages out anew: another zoom, another frame, other pages. */
	reset(): void {
		if (app.activeDocument.activeLayout !== this || !this._layOut()) return;
		this._setScrollOffset(this.scrollProperties.viewX, this.scrollProperties.viewY);
		this.updateViewData();
		app.sectionContainer.requestReDraw();
	}

	override onResize(): void {
		super.onResize();
		this.reset();
	}

	/** False while there is nothing to lay out. */
	private _layOut(): boolean {
		const frame = this.getDocumentAnchorSection()?.size;
		if (!frame || frame[0] <= 0 || frame[1] <= 0) return false;
		this.viewSize = SimplePoint.fromCorePixels(this.placePages([frame[0], frame[1]]));
		return this.pages.length > 0;
	}

	override getBaseViewSize(): SimplePoint {
		return this.viewSize;
	}

	// --- Where a place of the document is on the canvas

	override documentToViewX(point: SimplePoint): number {
		const page = this.pageOf(point);
		if (!page) return super.documentToViewX(point);
		return page.view[0] + point.pX - page.document.pX1 + this._origin()[0];
	}

	override documentToViewY(point: SimplePoint): number {
		const page = this.pageOf(point);
		if (!page) return super.documentToViewY(point);
		return page.view[1] + point.pY - page.document.pY1 + this._origin()[1];
	}

	/** Between the pages, the nearest one counts. */
	override canvasToDocumentPoint(point: SimplePoint): SimplePoint {
		const [originX, originY] = this._origin();
		const [x, y] = [point.pX - originX, point.pY - originY];
		let nearest: PlacedPage | undefined;
		let least = Number.POSITIVE_INFINITY;
		for (const page of this.pages) {
			const [left, top, width, height] = page.view;
			const away = Math.hypot(outside(x, left, left + width), outside(y, top, top + height));
			if (away < least) [nearest, least] = [page, away];
		}
		if (!nearest) return super.canvasToDocumentPoint(point);
		const found = point.clone();
		found.pX = x - nearest.view[0] + nearest.document.pX1;
		found.pY = y - nearest.view[1] + nearest.document.pY1;
		return found;
	}

	/** The page that holds the point, else the last one that begins above it. */
	pageOf({ y }: SimplePoint): PlacedPage | undefined {
		return this.pages.findLast((page) => page.document.y1 <= y) ?? this.pages[0];
	}

	/** The canvas position of the scrollable extent's corner: whole pixels, or text would blur. */
	private _origin(): Pair {
		const { viewX, viewY } = this.scrollProperties;
		const [besideX, besideY] = this.getCenteringOffset();
		const [anchorX, anchorY] = this.documentAnchorPosition;
		return [anchorX + besideX - Math.round(viewX), anchorY + besideY - Math.round(viewY)];
	}

	// --- What is in sight

	override isPennarLayout(): boolean {
		return true;
	}

	override hasSeveralPanes(): boolean {
		return true;
	}

	override areasInSight(): SimpleRectangle[] {
		return this.getPanes().map(({ area }) => SimpleRectangle.fromCorePixels(area.toRectangle()));
	}

	override getPanes(): Pane[] {
		const [originX, originY] = this._origin();
		const [frameX, frameY] = this.documentAnchorPosition;
		const { pX: width, pY: height } = this.frameSize;
		const part = app.map._docLayer.getSelectedPart();
		const mode = app.activeDocument.activeModes[0] ?? 0;
		return this.pages.flatMap((page) => {
			const left = page.view[0] + originX;
			const top = page.view[1] + originY;
			const x1 = Math.max(0, frameX - left);
			const y1 = Math.max(0, frameY - top);
			const x2 = Math.min(page.view[2], frameX + width - left);
			const y2 = Math.min(page.view[3], frameY + height - top);
			if (x2 <= x1 || y2 <= y1) return [];
			const { pX1, pY1 } = page.document;
			const area = new Bounds(new Point(pX1 + x1, pY1 + y1), new Point(pX1 + x2, pY1 + y2));
			return [{ area, origin: [left - pX1, top - pY1] as Pair, part, mode }];
		});
	}

	/** Around everything in sight: pages that follow each other lie close together in the document. */
	override refreshVisibleAreaRectangle(): void {
		const [first, ...others] = this.getPanes().map(({ area }) => area);
		if (!first) return;
		const { min, max } = others.reduce((all, area) => all.extend(area.min).extend(area.max), first.clone());
		this.viewedRectangle = SimpleRectangle.fromCorePixels([min.x, min.y, max.x - min.x, max.y - min.y]);
	}

	override getPreFetchCorePixelBounds(): Bounds {
		return this.viewedBounds;
	}

	/** Brings the page that holds the point of the document, which is in core pixels, into view. */
	override scrollTo(pX: number, pY: number, userIsScrolling = false): void {
		const point = SimplePoint.fromCorePixels([pX, pY]);
		const [frameX, frameY] = this.documentAnchorPosition;
		this.scroll(this.documentToViewX(point) - frameX, this.documentToViewY(point) - frameY, userIsScrolling);
	}

	override _scrollToPlace(point: SimplePoint, _scale: number, place?: Pair): void {
		if (!this._layOut()) return;
		const [frameX, frameY] = this.documentAnchorPosition;
		const { pX: width, pY: height } = this.frameSize;
		const [x, y] = place ?? [frameX + width / 2, frameY + height / 2];
		const { viewX, viewY } = this.scrollProperties;
		this.setScrollPosition(viewX + this.documentToViewX(point) - x, viewY + this.documentToViewY(point) - y);
	}
}

/** How far a number lies outside a span. */
function outside(value: number, from: number, to: number): number {
	return Math.max(from - value, 0, value - to);
}
