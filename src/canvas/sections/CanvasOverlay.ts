/**
 * Draws paths over the document: the selected text of this view and of the others. It covers the tiles and is
 * painted after them. There is one; the document layer makes it.
 *
 * Paths lie in the document. Where the layout shows them is worked out here and not by the canvas, whose own
 * numbers are too short for the end of a long document.
 */

import { app } from '../../core/app';
import type { Bounds } from '../../geometry/Bounds';
import { SimplePoint } from '../../geometry/SimplePoint';
import { round } from '../../geometry/units';
import type { CPath } from '../../layer/vector/CPath';
import type { Ring } from '../../layer/vector/CPolygon';
import type { DocumentView } from '../../map/DocumentView';
import { CanvasSectionObject } from '../CanvasSectionObject';
import { CSections } from '../CSections';

export class CanvasOverlay extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	private readonly paths = new Map<number, CPath>();

	constructor(
		readonly map: DocumentView,
		private readonly ctx: CanvasRenderingContext2D,
	) {
		super(CSections.Overlays.name, CSections.Overlays);
	}

	initPath(path: CPath): void {
		this.paths.set(path.id, path);
		path.renderer = this;
		this.redraw(path);
	}

	removePath(path: CPath): void {
		this.paths.delete(path.id);
		this.redraw(path);
	}

	/**
	 * The path has changed; it had `oldBounds` before. The tiles have to paint over the old picture, so the whole
	 * canvas is painted, or nothing.
	 */
	redraw(path: CPath, oldBounds?: Bounds): void {
		if (this.intersectsVisible(path.getBounds()) || (oldBounds && this.intersectsVisible(oldBounds))) {
			app.sectionContainer.requestReDraw();
		}
	}

	override onDraw(): void {
		this.ctx.beginPath();
		this.ctx.rect(0, 0, this.size[0], this.size[1]);
		this.ctx.clip();
		this.mirrorOnRTLSheet();
		for (const path of [...this.paths.values()].sort(CanvasOverlay.renderOrderComparator)) {
			path.updatePath(this);
		}
	}

	/** Scales core pixels of the zoom level that is set to those of the frame that is painted. */
	zoomFrameScale(): number {
		return this.map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
	}

	/** What comes first lies below: the other views by their ids, and this view's own paths over them all. */
	static renderOrderComparator(a: CPath, b: CPath): number {
		if (a.style.viewId !== b.style.viewId) {
			if (a.style.viewId === -1) return 1;
			if (b.style.viewId === -1) return -1;
			return a.style.viewId - b.style.viewId;
		}
		return a.style.groupType - b.style.groupType || a.id - b.id;
	}

	/**
	 * Draws closed rings as one shape. `scale` gives core pixels from the unit of their points. Each ring stands
	 * where the layout shows its corner: pages may lie side by side.
	 */
	updatePoly(path: CPath, rings: readonly Ring[], scale: number, mode?: number): void {
		const outline = new Path2D();
		for (const { points, bounds } of rings) {
			const toCore = (value: number) => round(value * scale);
			const corner = SimplePoint.fromCorePixels([toCore(bounds.min.x), toCore(bounds.min.y)], -1, mode);
			const left = corner.vX - corner.pX - this.myTopLeft[0];
			const top = corner.vY - corner.pY - this.myTopLeft[1];
			const isInSight =
				toCore(bounds.max.x) + left >= 0 &&
				toCore(bounds.max.y) + top >= 0 &&
				toCore(bounds.min.x) + left <= this.size[0] &&
				toCore(bounds.min.y) + top <= this.size[1];
			if (!isInSight) continue;
			const [first, ...others] = points;
			outline.moveTo(toCore(first.x) + left, toCore(first.y) + top);
			for (const { x, y } of others) outline.lineTo(toCore(x) + left, toCore(y) + top);
			outline.closePath();
		}
		this.fillStroke(path, outline);
	}

	private fillStroke({ style }: CPath, outline: Path2D): void {
		const { ctx } = this;
		ctx.save();
		if (style.fill) {
			ctx.globalAlpha = style.fillOpacity;
			ctx.fillStyle = style.fillColor;
			ctx.fill(outline, style.fillRule);
		}
		if (style.stroke && style.weight) {
			// Half of a line lies outside. Cut off there, the other half covers whole pixels and stays sharp.
			ctx.clip(outline, style.fillRule);
			ctx.globalAlpha = style.opacity;
			ctx.strokeStyle = style.color;
			ctx.lineWidth = 2 * style.weight;
			ctx.stroke(outline);
		}
		ctx.restore();
	}

	private intersectsVisible(bounds: Bounds): boolean {
		if (!bounds.isValid()) return false;
		const view = this.map.getTileSectionMgr()?._paintContext().viewBounds;
		// Where pages lie side by side, what is in sight is no rectangle of the document.
		return !app.activeDocument.activeLayout.usesSingleWindowView() || !view || bounds.intersects(view);
	}
}
