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

	override usesSingleWindowView(): boolean {
		return true;
	}

	override getCenteringOffset(): Pair {
		return [0, 0];
	}

	// Columns and rows that stay in place

	/** They lie in panes of their own. */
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

	/** The bars lie over the cells: the last ones can be scrolled out from under them. */
	override scrollExtent(): Pair {
		const { usableThickness } = this.scrollProperties;
		const [width, height] = super.scrollExtent();
		return [width + usableThickness, height + usableThickness];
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
		const view = this.viewedRectangle;
		if (visible && view.containsPoint([cell.x1, cell.y1])) return new SimplePoint(cell.x1, cell.y1);
		const selected = app.map._docLayer._cellSelectionArea?.center;
		return selected && view.containsPoint(selected) ? new SimplePoint(...selected) : super.zoomAnchorPoint();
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

	override _keptPoint(): SimplePoint {
		return this.zoomAnchorPoint();
	}
}
