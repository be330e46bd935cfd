/**
 * Draws paths over the document: what this view and the others have selected, and the marks of cells. It covers
 * the tiles and is painted after them, in the same panes. There is one; the document layer makes it.
 *
 * Paths lie in the document. Where a pane shows them is worked out here and not by the canvas, whose own numbers
 * are too short for the end of a long document.
 */

import type { Pane } from '../../app/view/panes';
import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import { round } from '../../geometry/units';
import type { CPath } from '../../layer/overlay/CPath';
import type { CPathGroup } from '../../layer/overlay/CPathGroup';
import type { Ring } from '../../layer/overlay/CPolyline';
import type { DocumentView } from '../../map/DocumentView';
import { CanvasSectionObject } from '../CanvasSectionObject';
import { CSections } from '../CSections';

export class CanvasOverlay extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	private readonly paths = new Map<number, CPath>();
	/** Between which heights of the document all panes lie that are painted now, in core pixels. */
	heightsInSight: [top: number, bottom: number] = [0, 0];

	constructor(
		readonly map: DocumentView,
		private readonly ctx: CanvasRenderingContext2D,
	) {
		super(CSections.Overlays.name, CSections.Overlays);
	}

	override onInitialize(): void {
		app.events.on('pointeronthepage', ({ detail: { x, y } }) => this.hover(x, y), this.signal);
	}

	/** What is dark around an open object doesn't move with the document. */
	override onNewDocumentTopLeft(): void {
		app.definitions.graphicSelection.refreshDarkOverlay();
	}

	initPath(path: CPath): void {
		this.paths.set(path.id, path);
		path.renderer = this;
		path.fire('add');
		this.redraw(path);
	}

	initPathGroup({ paths }: CPathGroup): void {
		for (const path of paths) this.initPath(path);
	}

	removePath(path: CPath): void {
		this.paths.delete(path.id);
		path.fire('remove');
		this.redraw(path);
	}

	removePathGroup({ paths }: CPathGroup): void {
		for (const path of paths) this.removePath(path);
	}

	/**
	 * The path has changed; it had `oldBounds` before. The tiles have to paint over the old picture, so the whole
	 * canvas is painted, or nothing.
	 */
	redraw(path: CPath, oldBounds?: Bounds): void {
		const panes = path.style.fixed ? [this.ownPane()] : app.activeDocument.activeLayout.getPanes();
		const isInSight = (bounds?: Bounds) =>
			bounds?.isValid() && panes.some(({ area }) => bounds.intersects(area));
		if (isInSight(path.getBounds()) || isInSight(oldBounds)) app.sectionContainer.requestReDraw();
	}

	override paintsSomething(): boolean {
		return this.paths.size > 0;
	}

	override onDraw(): void {
		this.mirrorOnRTLSheet();
		const paths = [...this.paths.values()].sort(CanvasOverlay.renderOrderComparator);
		const inDocument = paths.filter(({ style }) => !style.fixed);
		const panes = app.activeDocument.activeLayout.getPanes();
		this.heightsInSight = [
			Math.min(...panes.map(({ area }) => area.min.y)),
			Math.max(...panes.map(({ area }) => area.max.y)),
		];
		for (const pane of panes) this.drawPane(pane, inDocument);
		const fixed = paths.filter(({ style }) => style.fixed);
		if (fixed.length) this.drawPane(this.ownPane(), fixed);
	}

	private drawPane(pane: Pane, paths: readonly CPath[]): void {
		const { ctx } = this;
		const { min, max } = pane.area;
		ctx.save();
		ctx.beginPath();
		ctx.rect(...this.toSection(min, pane), max.x - min.x, max.y - min.y);
		ctx.clip();
		for (const path of paths) path.updatePath(this, pane);
		ctx.restore();
	}

	/** For paths that don't move with the document. */
	private ownPane(): Pane {
		return { area: new Bounds([0, 0], this.size), origin: this.myTopLeft, part: '', mode: 0 };
	}

	private toSection({ x, y }: Point, { origin }: Pane): [x: number, y: number] {
		return [x + origin[0] - this.myTopLeft[0], y + origin[1] - this.myTopLeft[1]];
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

	/** Draws rings, or lines that aren't closed, as one shape. `scale` gives core pixels from the unit of their points. */
	updatePoly(
		path: CPath,
		rings: readonly Ring[],
		pane: Pane,
		{ scale = this.zoomFrameScale(), closed = true } = {},
	): void {
		const { shift, weight } = path.style;
		const [left, top] = this.toSection(new Point(shift, shift), pane);
		const { min, max } = pane.area;
		// Lines may begin in the middle of a pixel, and stay there.
		const toCore = (value: number) => (scale === 1 ? value : round(value * scale));
		const inSight = rings.filter(
			({ bounds }) =>
				toCore(bounds.max.x) + weight >= min.x &&
				toCore(bounds.max.y) + weight >= min.y &&
				toCore(bounds.min.x) - weight <= max.x &&
				toCore(bounds.min.y) - weight <= max.y,
		);
		if (!inSight.length) return;
		const outline = new Path2D();
		for (const { points } of inSight) {
			const [first, ...others] = points;
			outline.moveTo(toCore(first.x) + left, toCore(first.y) + top);
			for (const { x, y } of others) outline.lineTo(toCore(x) + left, toCore(y) + top);
			if (closed) outline.closePath();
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
			ctx.globalAlpha = style.opacity;
			ctx.strokeStyle = style.color;
			if (style.lineInside) {
				// The half that lies outside is cut off, and the other one covers whole pixels.
				ctx.clip(outline, style.fillRule);
				ctx.lineWidth = 2 * style.weight;
			} else {
				ctx.lineWidth = style.weight;
				ctx.lineCap = style.lineCap;
				ctx.lineJoin = style.lineJoin;
			}
			ctx.stroke(outline);
		}
		ctx.restore();
	}

	/** The mouse has come to a point of the document, in twips. */
	private hover(x: number, y: number): void {
		const position = new Point(x * app.twipsToPixels, y * app.twipsToPixels);
		for (const path of this.paths.values()) {
			const bounds = path.getBounds();
			const isOver = bounds.isValid() && bounds.contains(position);
			if (isOver === path.underMouse) continue;
			path.underMouse = isOver;
			path.fire(isOver ? 'mouseenter' : 'mouseleave', { position });
		}
	}
}
