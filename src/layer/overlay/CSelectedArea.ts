/**
 * What one view has selected, text or cells, as one shape on the overlay. It can be as long as the document: the
 * outline of its rectangles is worked out around the view only. It is kept in twips, so a zoom leaves it right.
 */

import type { Pane } from '../../app/view/panes';
import type { CanvasOverlay } from '../../canvas/sections/CanvasOverlay';
import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { CPolyUtil } from '../../geometry/outline';
import { Point } from '../../geometry/Point';
import type { RawRectangle } from '../../protocol/rectangles';
import { CPath } from './CPath';
import { type Ring, ringsOf } from './CPolyline';

export class CSelectedArea extends CPath {
	private rectangles: readonly RawRectangle[] = [];
	private part = '';
	private mode = 0;
	/** In twips, as is all below. */
	private extent = new Bounds();
	/** Of the rectangles between two heights of the document. */
	private outline?: { top: number; bottom: number; rings: Ring[] };

	setRectangles(rectangles: readonly RawRectangle[], part: string, mode: number): void {
		const oldBounds = this.getBounds();
		this.rectangles = rectangles;
		this.part = part;
		this.mode = mode;
		this.outline = undefined;
		this.extent = extentOf(rectangles);
		this.renderer?.redraw(this, oldBounds);
	}

	override getBounds(): Bounds {
		const { min, max } = this.extent;
		const scale = app.twipsToPixels;
		return min ? new Bounds(min.multiplyBy(scale), max.multiplyBy(scale)) : this.extent;
	}

	override updatePath(renderer: CanvasOverlay, pane: Pane): void {
		if (pane.part !== this.part || pane.mode !== this.mode) return;
		const [top, bottom] = renderer.heightsInSight.map((height) => height * app.pixelsToTwips);
		if (!this.outline || top < this.outline.top || bottom > this.outline.bottom) {
			// Somewhat more, so that it serves while the view scrolls on.
			const margin = bottom - top;
			this.outline = this.outlineBetween(top - margin, bottom + margin);
		}
		renderer.updatePoly(this, this.outline.rings, pane, { scale: app.twipsToPixels });
	}

	private outlineBetween(top: number, bottom: number) {
		const corners = this.rectangles
			.filter(([, y, , height]) => y <= bottom && y + height >= top)
			.map(([x, y, width, height]) =>
				new Bounds(new Point(x, y), new Point(x + width, y + height)).getPointArray(),
			);
		const rings = ringsOf(CPolyUtil.rectanglesToPointSet(corners, (point) => point));
		return { top, bottom, rings };
	}
}

function extentOf(rectangles: readonly RawRectangle[]): Bounds {
	if (!rectangles.length) return new Bounds();
	let [left, top] = rectangles[0];
	let [right, bottom] = [left, top];
	for (const [x, y, width, height] of rectangles) {
		left = Math.min(left, x);
		top = Math.min(top, y);
		right = Math.max(right, x + width);
		bottom = Math.max(bottom, y + height);
	}
	return new Bounds([left, top], [right, bottom]);
}
