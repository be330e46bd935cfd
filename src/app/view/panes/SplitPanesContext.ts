/**
 * The panes of a sheet whose first columns or rows stay in place while the others scroll. Up to the split position, the
 * document is shown where it would be in a view that isn't scrolled; from there on, where the view has scrolled it to.
 */

import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { Point } from '../../../geometry/Point';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { TavloTileLayer } from '../../../layer/tile/sheets/TavloTileLayer';

export interface PaneProperties {
	/** The pane doesn't scroll along this axis. */
	xFixed: boolean;
	yFixed: boolean;
}

export class SplitPanesContext {
	/** The largest share of the canvas that may stay in place, in percent. */
	static readonly options = { maxHorizontalSplitPercent: 70, maxVerticalSplitPercent: 70 };

	/** In core pixels, at the zoom level that is set; 0 where nothing is split. */
	protected readonly _splitPos = new Point(0, 0);

	constructor(protected readonly _docLayer: TavloTileLayer) {}

	getMaxSplitPosX(): number {
		const share = SplitPanesContext.options.maxHorizontalSplitPercent / 100;
		return this._docLayer.getSnapDocPosX(Math.floor(app.sectionContainer.getWidth() * share));
	}

	getMaxSplitPosY(): number {
		const share = SplitPanesContext.options.maxVerticalSplitPercent / 100;
		return this._docLayer.getSnapDocPosY(Math.floor(app.sectionContainer.getHeight() * share));
	}

	/** The place nearest to a wanted one at which a column or row begins. */
	justifySplitPos(position: number, isHorizontal: boolean): number {
		if (position <= 0) return 0;
		const largest = isHorizontal ? this.getMaxSplitPosX() : this.getMaxSplitPosY();
		if (position >= largest) return largest;
		return isHorizontal ? this._docLayer.getSnapDocPosX(position) : this._docLayer.getSnapDocPosY(position);
	}

	/** True when the split has moved. Who draws doesn't hear of it yet. */
	setHorizSplitPos(position: number): boolean {
		const hasMoved = this._splitPos.setX(this.justifySplitPos(position, true));
		app.tavlo.splitCoordinate.pX = this._splitPos.x;
		return hasMoved;
	}

	setVertSplitPos(position: number): boolean {
		const hasMoved = this._splitPos.setY(this.justifySplitPos(position, false));
		app.tavlo.splitCoordinate.pY = this._splitPos.y;
		return hasMoved;
	}

	setSplitPos(x: number, y: number): void {
		const hasMovedX = this.setHorizSplitPos(x);
		const hasMovedY = this.setVertSplitPos(y);
		if (hasMovedX || hasMovedY) this._docLayer._map.fire('splitposchanged');
	}

	/** In CSS pixels. */
	getSplitPos(): Point {
		return this.getSplitInCorePixels().divideBy(app.dpiScale);
	}

	/** At the scale that is painted: while the view zooms, the split moves along. */
	getSplitInCorePixels(): Point {
		const scale = this._docLayer._map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
		return scale === 1 ? this._splitPos : this._splitPos.multiplyBy(scale).round();
	}

	/** The panes from the left to the right, and then downwards: 1, 2 or 4. The last one scrolls along both axes. */
	getPanesProperties(): PaneProperties[] {
		return this.forEachPane((xFixed, yFixed) => ({ xFixed, yFixed }));
	}

	/** What each pane shows, in core pixels. */
	getPxBoundList({ min, max }: Bounds = app.activeDocument.activeLayout.viewedBounds): Bounds[] {
		const { x, y } = this.getSplitInCorePixels();
		return this.forEachPane((xFixed, yFixed) => {
			const start = new Point(xFixed ? 0 : min.x + x, yFixed ? 0 : min.y + y);
			return new Bounds(start, new Point(xFixed ? x : max.x, yFixed ? y : max.y));
		});
	}

	/** What each pane shows, in twips. */
	getViewRectangles(): SimpleRectangle[] {
		return this.getPxBoundList().map((pane) => SimpleRectangle.fromCorePixels(pane.toRectangle()));
	}

	private forEachPane<Result>(describe: (xFixed: boolean, yFixed: boolean) => Result): Result[] {
		const { x, y } = this._splitPos;
		const [columns, rows] = [x, y].map((split) => (split ? [true, false] : [false]));
		return rows.flatMap((yFixed) => columns.map((xFixed) => describe(xFixed, yFixed)));
	}
}
