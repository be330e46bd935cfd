/**
 * Zooming: Ctrl with the wheel, a pinch of two fingers, and whoever asks for a zoom level. It draws nothing
 * and covers the whole canvas; the active layout does the work.
 */

import { app } from '../../../core/app';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/**
 * A pinch on a touchpad arrives as wheel turns with Ctrl, of 100 times the logarithm of its scale; so much of
 * it is one level. A tick of a wheel is more, and counts as one level too.
 */
const TURN_PER_LEVEL = 100 * Math.log(1.2);

export class ZoomControl extends CanvasSectionObject {
	override zIndex: number = CSections.ZoomControl.zIndex;
	override processingOrder: number = CSections.ZoomControl.processingOrder;
	override drawingOrder: number = CSections.ZoomControl.drawingOrder;
	override windowSection = true;

	/** Of small wheel turns, what has not made a level yet. */
	private turn = 0;
	/** Where a pinch began: its place in the document, and how far the fingers were apart. */
	private pinch?: { anchor: SimplePoint; distance: number };

	constructor() {
		super(CSections.ZoomControl.name);
	}

	override onInitialize(): void {
		app.zoomControl = this;
	}

	/**
	 * `anchor` comes to the middle of the view. Without one the caret stays where it is, if it is in sight,
	 * else the top of the view does. The zoom is made at once: there are no frames at passing scales yet.
	 */
	zoomTo(level: number, anchor?: SimplePoint | null, _animate = false): void {
		const layout = app.activeDocument.activeLayout;
		const { visible, rectangle } = app.file.textCursor;
		if (anchor || !visible || !app.isOwnCursorInView()) {
			layout.applyZoom(level, anchor);
			return;
		}
		const caret = new SimplePoint(rectangle.x1, rectangle.y1);
		layout.applyZoom(level, caret, [layout.documentToViewX(caret), layout.documentToViewY(caret)]);
	}

	/** Ctrl and the wheel zoom around the place under the pointer. */
	override onMouseWheel(point: SimplePoint, [, dy]: Pair, event: WheelEvent): void {
		if (!event.ctrlKey) return;
		if (this.turn * dy < 0) this.turn = 0;
		this.turn += Math.max(-TURN_PER_LEVEL, Math.min(TURN_PER_LEVEL, dy));
		const levels = Math.trunc(this.turn / TURN_PER_LEVEL);
		if (!levels) return;
		this.turn -= levels * TURN_PER_LEVEL;
		const layout = app.activeDocument.activeLayout;
		// Up is nearer.
		const level = Math.round(app.map.getZoom()) - levels;
		layout.applyZoom(level, layout.canvasToDocumentPoint(point), point.pToArray());
	}

	override onMultiTouchStart({ targetTouches: [one, other] }: TouchEvent): void {
		const canvas = this.context.canvas.getBoundingClientRect();
		const layout = app.activeDocument.activeLayout;
		const middle = SimplePoint.fromCorePixels([
			((one.clientX + other.clientX) / 2 - canvas.left) * app.dpiScale,
			((one.clientY + other.clientY) / 2 - canvas.top) * app.dpiScale,
		]);
		this.pinch = { anchor: layout.canvasToDocumentPoint(middle), distance: distanceBetween(one, other) };
		layout.beginZoom(this.pinch.anchor);
	}

	override onMultiTouchMove({ targetTouches: [one, other] }: TouchEvent): void {
		if (!this.pinch) return;
		app.activeDocument.activeLayout.stepZoom(distanceBetween(one, other) / this.pinch.distance);
	}

	override onMultiTouchEnd(): void {
		if (!this.pinch) return;
		app.activeDocument.activeLayout.endZoom(app.map.getZoom(), this.pinch.anchor);
		this.pinch = undefined;
	}
}

/** In CSS pixels, and never 0. */
function distanceBetween(one: Touch, other: Touch): number {
	return Math.max(1, Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY));
}
