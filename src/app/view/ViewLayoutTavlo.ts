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

	/** Rows and columns that stay in place lie in panes of their own. */
	override getPanes(): Pane[] {
		const [whole] = super.getPanes();
		const split = app.map._docLayer.getSplitPanesContext();
		if (!split) return [whole];
		const { min } = whole.area;
		const [left, top] = whole.origin;
		return split.getPxBoundList(whole.area).map((area) => ({
			...whole,
			area,
			origin: [area.min.x === 0 ? left + min.x : left, area.min.y === 0 ? top + min.y : top],
		}));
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
