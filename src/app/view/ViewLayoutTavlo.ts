/** A sheet in one scrollable window. It begins in the corner, however small it is. */

import { app } from '../../core/app';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { RenderManager } from '../tiles/RenderManager';
import type { Pane } from './panes';
import { ViewLayoutBase } from './ViewLayoutBase';

export class ViewLayoutTavlo extends ViewLayoutBase {
	override readonly type = 'ViewLayoutTavlo';

	/** Who scrolls fast passes far more rows than can be seen: the server draws some, at least this many ms apart. */
	static visibleAreaRequestIntervalMs = 50;
	private _lastRequest = Number.NEGATIVE_INFINITY;
	private _nextRequest?: number;
	/** While a scroll bar is held, the thumb stays under the pointer. */
	private _heldExtent?: Pair;
	/** Along which axes the running zoom is one around cells that don't scroll. */
	private _zoomsFromStart = [false, false];

	override usesSingleWindowView(): boolean {
		return true;
	}

	override getCenteringOffset(): Pair {
		return [0, 0];
	}

	// Columns and rows that stay in place

	/** The panes of the sheet: columns and rows that stay in place have their own. */
	override getPanes(): Pane[] {
		const [whole] = super.getPanes();
		const split = app.map._docLayer.getSplitPanesContext();
		if (!split) return [whole];
		const fixed = split.getPanesProperties();
		const [left, top] = this.documentAnchorPosition;
		const { pX1, pY1 } = this._viewedRectangle;
		return split.getPxBoundList(whole.area).map((area, pane) => ({
			...whole,
			area,
			origin: [fixed[pane].xFixed ? left : left - pX1, fixed[pane].yFixed ? top : top - pY1],
		}));
	}

	override documentToViewX(point: SimplePoint): number {
		const { pX } = point;
		return app.isXOrdinateInFrozenPane(pX)
			? pX + this.documentAnchorPosition[0]
			: super.documentToViewX(point);
	}

	override documentToViewY(point: SimplePoint): number {
		const { pY } = point;
		return app.isYOrdinateInFrozenPane(pY)
			? pY + this.documentAnchorPosition[1]
			: super.documentToViewY(point);
	}

	override canvasToDocumentPoint(point: SimplePoint): SimplePoint {
		const found = super.canvasToDocumentPoint(point);
		const [left, top] = this.documentAnchorPosition;
		const [x, y] = [point.pX - left, point.pY - top];
		if (app.isXOrdinateInFrozenPane(x)) found.pX = x;
		if (app.isYOrdinateInFrozenPane(y)) found.pY = y;
		return found;
	}

	/** What scrolls is hidden behind them. */
	override coveredBefore({ pX, pY }: SimplePoint): Pair {
		const split = app.map._docLayer.getSplitPanesContext()?.getSplitInCorePixels();
		if (!split) return [0, 0];
		return [app.isXOrdinateInFrozenPane(pX) ? 0 : split.x, app.isYOrdinateInFrozenPane(pY) ? 0 : split.y];
	}

	// How far the sheet goes

	/** What is written or in sight, and half a frame more: people go on below. */
	override scrollExtent(): Pair {
		if (this._heldExtent) return this._heldExtent;
		const [width, height] = this.getDocumentAnchorSection()?.size ?? [0, 0];
		const [usedWidth, usedHeight] = super.scrollExtent();
		const [wholeWidth, wholeHeight] = this.scrollLimit();
		const { viewX, viewY } = this.scrollProperties;
		return [
			Math.min(Math.max(usedWidth, viewX + width) + width / 2, wholeWidth),
			Math.min(Math.max(usedHeight, viewY + height) + height / 2, wholeHeight),
		];
	}

	/** The whole sheet. The bars lie over the cells: the last ones can be scrolled out from under them. */
	override scrollLimit(): Pair {
		if (this._heldExtent) return this._heldExtent;
		const { usableThickness } = this.scrollProperties;
		const size = app.map._docLayer.sheetGeometry?.getSize('tiletwips') ?? this.viewSize;
		const { pX, pY } = new SimplePoint(size.x, size.y);
		return [pX + usableThickness, pY + usableThickness];
	}

	override getBaseViewSize(): SimplePoint {
		return SimplePoint.fromCorePixels(this.scrollLimit());
	}

	override freezeDocumentSize(): void {
		this._heldExtent = this.scrollExtent();
	}

	override unfreezeDocumentSize(): void {
		this._heldExtent = undefined;
	}

	override requestVisibleArea(): boolean {
		const now = performance.now();
		const wait = this._lastRequest + ViewLayoutTavlo.visibleAreaRequestIntervalMs - now;
		if (wait <= 0) {
			this._lastRequest = now;
			return super.requestVisibleArea();
		}
		this.refreshCurrentCoordList();
		RenderManager.showVisibleTiles(this.currentCoordList);
		this._nextRequest ??= app.timerRegistry.setTimeout(
			'visibleAreaRequest',
			() => {
				this._nextRequest = undefined;
				if (!this.signal.aborted) this.requestVisibleArea();
			},
			wait,
		);
		return false;
	}

	/** People look at the cells that they work in. */
	override zoomAnchorPoint(): SimplePoint {
		const { visible, rectangle: cell } = app.tavlo.cellCursor;
		const isInSight = (place: Pair) => app.isPointVisibleInTheDisplayedArea(place);
		if (visible && isInSight([cell.x1, cell.y1])) return this._behindFrozenCells([cell.x1, cell.y1]);
		const selected = app.map._docLayer._cellSelectionArea?.center;
		return selected && isInSight(selected) ? this._behindFrozenCells(selected) : super.zoomAnchorPoint();
	}

	override beginZoom(anchor?: SimplePoint | null, place?: Pair): void {
		const { pX = -1, pY = -1 } = anchor ?? {};
		this._zoomsFromStart = [app.isXOrdinateInFrozenPane(pX), app.isYOrdinateInFrozenPane(pY)];
		super.beginZoom(
			anchor && this._behindFrozenCells(anchor.toArray()),
			place && this._placeFromStart(place),
		);
	}

	override stepZoom(scale: number, place?: Pair): void {
		super.stepZoom(scale, place && this._placeFromStart(place));
	}

	private _placeFromStart(place: Pair): Pair {
		const start = this.documentAnchorPosition;
		return [0, 1].map((axis) => (this._zoomsFromStart[axis] ? start[axis] : place[axis])) as Pair;
	}

	/** Around a cell that doesn't scroll, the view zooms from its start: the next ones stay beside it. */
	private _behindFrozenCells(place: Pair): SimplePoint {
		const point = new SimplePoint(...place);
		const { pX, pY } = point;
		if (app.isXOrdinateInFrozenPane(pX)) point.x = this.viewedRectangle.x1;
		if (app.isYOrdinateInFrozenPane(pY)) point.y = this.viewedRectangle.y1;
		return point;
	}

	override _placeOf(point: SimplePoint): Pair {
		return [super.documentToViewX(point), super.documentToViewY(point)];
	}

	/** Rows and columns have whole pixels at each level, so that twips are no measure for all of them. */
	override _holdPlace(point: SimplePoint): () => SimplePoint {
		const { sheetGeometry } = app.map._docLayer;
		if (!sheetGeometry) return super._holdPlace(point);
		const place = sheetGeometry.getPrintTwipsPointFromTile(point);
		return () => {
			const { x, y } = sheetGeometry.getTileTwipsPointFromPrint(place);
			return new SimplePoint(x, y);
		};
	}

	override get viewedRectangle(): SimpleRectangle {
		return super.viewedRectangle;
	}

	override set viewedRectangle(rectangle: SimpleRectangle) {
		// Before the headers hear of the move.
		app.map._docLayer.sheetGeometry?.setViewArea(rectangle.toArray());
		super.viewedRectangle = rectangle;
	}

	/** Who sees the first column or row goes on seeing it, unless the cells that are kept lie far from there. */
	override _keptPoint(): SimplePoint {
		const point = this.zoomAnchorPoint();
		const { x1, y1, center } = this.viewedRectangle;
		if (x1 <= 0 && point.x < center[0]) point.x = x1;
		if (y1 <= 0 && point.y < center[1]) point.y = y1;
		return point;
	}
}
