/** A sheet in one scrollable window. It begins in the corner, however small it is. */

import { app } from '../../core/app';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { ViewLayoutBase } from './ViewLayoutBase';

export class ViewLayoutTavlo extends ViewLayoutBase {
	override readonly type = 'ViewLayoutTavlo';

	override usesSingleWindowView(): boolean {
		return true;
	}

	override getCenteringOffset(): Pair {
		return [0, 0];
	}

	/** People look at the cells that they work in. */
	override zoomAnchorPoint(): SimplePoint {
		const { visible, rectangle: cell } = app.tavlo.cellCursor;
		const view = this.viewedRectangle;
		if (visible && view.containsPoint([cell.x1, cell.y1])) return new SimplePoint(cell.x1, cell.y1);
		const selected = app.map._docLayer._cellSelectionArea?.center;
		return selected && view.containsPoint(selected) ? new SimplePoint(...selected) : super.zoomAnchorPoint();
	}

	override _keptPoint(): SimplePoint {
		return this.zoomAnchorPoint();
	}
}
