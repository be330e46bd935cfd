/**
 * All slides of a presentation, or all pages of a drawing, one below the other: who only reads scrolls through the
 * whole file. Places in the document are counted from the corner of the selected part, as the server counts them, so
 * that carets, selections and clicks need nothing of the stack.
 */

import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { SlidraTileLayer } from '../../layer/tile/slides/SlidraTileLayer';
import type { Pane } from './panes';
import { ViewLayoutBase } from './ViewLayoutBase';

/** Below each part, in twips. */
const GAP = 300;

export class ViewLayoutFileBased extends ViewLayoutBase {
	override readonly type = 'ViewLayoutFileBased';

	/** Each part in the stack, in twips, by its index. */
	documentRectangles: SimpleRectangle[] = [];
	private _partSizes: SimplePoint[] = [];

	override usesSingleWindowView(): boolean {
		return true;
	}

	override hasSeveralPanes(): boolean {
		return true;
	}

	/** Stacks the parts anew, and gives the size of the stack. */
	reset(): SimplePoint {
		const layer = app.map._docLayer;
		this._partSizes = Array.from({ length: layer._parts }, (_, index) => layer.getPartDimensions(index));
		let top = 0;
		this.documentRectangles = this._partSizes.map(({ x, y }) => {
			const rectangle = new SimpleRectangle(0, top, x, y);
			top += y + GAP;
			return rectangle;
		});
		this.viewSize = new SimplePoint(Math.max(0, ...this._partSizes.map(({ x }) => x)), top);
		this.refreshVisibleAreaRectangle();
		return this.viewSize.clone();
	}

	override getPartSize(part: string): SimplePoint {
		return this._partSizes[app.map._docLayer.getIndexFromPart(part)] ?? new SimplePoint(0, 0);
	}

	/** The selected part's top in the stack. */
	get top(): SimplePoint {
		return new SimplePoint(0, this.documentRectangles[app.map._docLayer._selectedPart]?.y1 ?? 0);
	}

	/** The part at a height, which is counted from the selected one; between two parts, the upper one. */
	partAt(y: number): number {
		const inStack = y + this.top.y;
		return Math.max(
			0,
			this.documentRectangles.findLastIndex(({ y1 }) => y1 <= inStack),
		);
	}

	scrollToPart(index: number, userIsScrolling = false): void {
		const part = this.documentRectangles[index];
		if (part) this.scroll(0, part.pY1 - this.scrollProperties.viewY, userIsScrolling);
	}

	/** Who scrolls selects what comes into sight. Where the server leads, it has selected already. */
	override scroll(pX: number, pY: number, userIsScrolling = false): boolean {
		const hasMoved = super.scroll(pX, pY, userIsScrolling);
		if (hasMoved && userIsScrolling) (app.map._docLayer as SlidraTileLayer)._checkSelectedPart();
		return hasMoved;
	}

	/** Twice the free width beside the parts, in core pixels: comments stand there. */
	getTotalSideSpace(): number {
		return Math.max(0, this.frameSize.pX - this.viewSize.pX);
	}

	override _rectangleInFrame(): SimpleRectangle {
		const rectangle = super._rectangleInFrame();
		rectangle.pMoveBy([0, -this.top.pY]);
		return rectangle;
	}

	override _scrollToPlace(point: SimplePoint, scale: number, place?: Pair): void {
		super._scrollToPlace(new SimplePoint(point.x, point.y + this.top.y), scale, place);
	}

	override _keptPoint(): SimplePoint {
		return this.zoomAnchorPoint();
	}

	override getPanes(): Pane[] {
		return this.panesWithin(0);
	}

	override getPanesNearby(): Pane[] {
		return this.panesWithin(this.frameSize.pY);
	}

	/** The parts in sight, and those that a scroll by so many core pixels brings there. */
	private panesWithin(margin: number): Pane[] {
		const layer = app.map._docLayer;
		const { pX: width, pY: height } = this.frameSize;
		const [frameX, frameY] = this.documentAnchorPosition;
		// The corner of the stack, from that of the frame.
		const { pX1: viewX, pY1: viewY } = this._viewedRectangle;
		const [left, stackTop] = [-viewX, -viewY - this.top.pY];
		const [mode] = app.activeDocument.activeModes;
		const panes: Pane[] = [];
		for (const [index, { pY1, pWidth, pHeight }] of this.documentRectangles.entries()) {
			const top = stackTop + pY1;
			if (top >= height + margin) break;
			const [x1, x2] = [Math.max(0, -left), Math.min(pWidth, width - left)];
			const [y1, y2] = [Math.max(0, -top - margin), Math.min(pHeight, height + margin - top)];
			const part = layer.getPartFromIndex(index);
			if (x2 <= x1 || y2 <= y1 || !part) continue;
			const area = new Bounds(new Point(x1, y1), new Point(x2, y2));
			panes.push({ area, origin: [frameX + left, frameY + top], part, mode });
		}
		return panes;
	}
}
