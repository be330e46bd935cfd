/**
 * A text twice beside each other: on the left as it was before the recorded changes, on the right as it is.
 * The server draws the two in modes of their own.
 */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { Pane } from './panes';
import { ViewLayoutBase } from './ViewLayoutBase';

export enum TileMode {
	LeftSide = 1,
	RightSide = 2,
}

/** In CSS pixels: from a page to the divider, and above the first page. */
const GAP = 20;
/** Two pages don't zoom in further. */
const LARGEST_ZOOM = 10;

export class ViewLayoutCompareChanges extends ViewLayoutBase {
	override readonly type = 'ViewLayoutCompareChanges';

	/** The side that the pointer was last over. */
	lastTileMode = TileMode.RightSide;
	/** From the frame's left to the divider. All lengths are core pixels. */
	halfWidth = 0;
	readonly viewGap = Math.round(GAP * app.dpiScale);
	readonly yStart = this.viewGap;

	constructor() {
		super();
		app.map.on('zoomend', () => this.refreshView(), this.signal);
		app.layoutingService.appendLayoutingTask(() => this.refreshView());
	}

	refreshView(): void {
		if (app.activeDocument.activeLayout !== this) return;
		this._layOut();
		this._setScrollOffset(this.scrollProperties.viewX, this.scrollProperties.viewY);
		this.commitVisibleAreaAndRequestTiles();
		app.sectionContainer.requestReDraw();
	}

	override onResize(): void {
		super.onResize();
		this.adjustViewZoomLevel();
		this.refreshView();
	}

	/** Zooms so that two pages fit beside each other. */
	override adjustViewZoomLevel(): void {
		const { fileSize } = app.activeDocument;
		const target = Math.round(this.frameSize.pX / 2 - this.viewGap);
		if (target <= 0 || !fileSize.pX) return;
		const level = Math.min(app.activeDocument.getScaleZoom(target / fileSize.pX), LARGEST_ZOOM);
		this.applyFit(level);
	}

	private _layOut(): void {
		const { pX: width, pY: height } = this.frameSize;
		const { fileSize } = app.activeDocument;
		this.halfWidth = Math.round(width / 2);
		this.viewSize = SimplePoint.fromCorePixels([
			Math.max(width, 2 * (fileSize.pX + this.viewGap)),
			Math.max(height, fileSize.pY + this.yStart),
		]);
	}

	override getBaseViewSize(): SimplePoint {
		return this.viewSize;
	}

	/** Twice the free width beside the right page: comments stand there. */
	getTotalSideSpace(): number {
		const right = this.halfWidth + this.viewGap + app.activeDocument.fileSize.pX;
		return (this.frameSize.pX - right) * 2;
	}

	// --- Where a place of the document is on the canvas

	/** From the frame's left to the left edge of a side's pages. */
	getDeflectionX(mode: number): number {
		const { viewX } = this.scrollProperties;
		// Where both don't fit, the left one begins at the frame's edge.
		const shift = Math.max(0, this.viewSize.pX - this.frameSize.pX) / 2 - viewX;
		const fromDivider =
			mode === TileMode.LeftSide ? -app.activeDocument.fileSize.pX - this.viewGap : this.viewGap;
		return Math.round(this.halfWidth + fromDivider + shift);
	}

	/** From the frame's top to that of the document: whole pixels, or text would blur. */
	private get top(): number {
		return this.yStart - Math.round(this.scrollProperties.viewY);
	}

	/** A point of neither side is of the present text. */
	override documentToViewX(point: SimplePoint): number {
		return point.pX + this.getDeflectionX(point.mode) + this.documentAnchorPosition[0];
	}

	override documentToViewY(point: SimplePoint): number {
		return point.pY + this.top + this.documentAnchorPosition[1];
	}

	override canvasToDocumentPoint(point: SimplePoint): SimplePoint {
		const [frameX, frameY] = this.documentAnchorPosition;
		const divider = frameX + this.getDeflectionX(TileMode.RightSide) - this.viewGap;
		const mode = point.pX < divider ? TileMode.LeftSide : TileMode.RightSide;
		this.lastTileMode = mode;
		const found = point.clone();
		found.mode = mode;
		found.pX = point.pX - this.getDeflectionX(mode) - frameX;
		found.pY = point.pY - this.top - frameY;
		return found;
	}

	// --- What is in sight

	override isPennarLayout(): boolean {
		return true;
	}

	override hasSeveralPanes(): boolean {
		return true;
	}

	/** Of the present text, in which one writes. */
	override areasInSight(): SimpleRectangle[] {
		return this.getPanes()
			.filter(({ mode }) => mode === TileMode.RightSide)
			.map(({ area }) => SimpleRectangle.fromCorePixels(area.toRectangle()));
	}

	override getPanes(): Pane[] {
		const { pX: width, pY: height } = this.frameSize;
		const [frameX, frameY] = this.documentAnchorPosition;
		const { fileSize } = app.activeDocument;
		const { top } = this;
		const part = app.map._docLayer.getSelectedPart();
		return [TileMode.LeftSide, TileMode.RightSide].flatMap((mode) => {
			const left = this.getDeflectionX(mode);
			const x1 = Math.max(0, -left);
			const x2 = Math.min(fileSize.pX, width - left);
			const y1 = Math.max(0, -top);
			const y2 = Math.min(fileSize.pY, height - top);
			if (x2 <= x1 || y2 <= y1) return [];
			const area = new Bounds(new Point(x1, y1), new Point(x2, y2));
			return [{ area, origin: [frameX + left, frameY + top] as Pair, part, mode }];
		});
	}

	/** The whole width, as the two sides may show different parts of it. */
	override refreshVisibleAreaRectangle(): void {
		this.viewedRectangle = SimpleRectangle.fromCorePixels([
			0,
			-this.top,
			app.activeDocument.fileSize.pX,
			this.frameSize.pY,
		]);
	}

	override getPreFetchCorePixelBounds(): Bounds {
		return this.viewedBounds;
	}

	override scrollTo(_pX: number, pY: number, userIsScrolling = false): void {
		this.scroll(0, pY + this.yStart - this.scrollProperties.viewY, userIsScrolling);
	}

	/** Keeps the height; sideways, both pages are in sight or nearly so. */
	override _scrollToPlace(point: SimplePoint, scale: number, place?: Pair): void {
		this._layOut();
		const [, frameY] = this.documentAnchorPosition;
		const y = place?.[1] ?? frameY + this.frameSize.pY / 2;
		this.setScrollPosition(this.scrollProperties.viewX, point.y * scale + this.yStart - (y - frameY));
	}
}
