/**
 * A small handle over a sheet, by which cells are selected or filled in. The server does the work: to it, the
 * drag of a handle is a drag of the mouse that begins at a certain place of the sheet.
 */

import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../CanvasSectionObject';
import type { MouseControl } from '../pointer/MouseControl';

export abstract class CellHandleSection extends CanvasSectionObject {
	override documentObject = true;
	override showSection = false;

	/** CSS pixels along each side. */
	protected abstract readonly extent: number;

	/** Where the drag begins for the server, in twips. */
	protected abstract get pressPlace(): SimplePoint;

	/** The middle of the handle comes to this point, in core pixels of the document; without one it hides. */
	protected moveTo(point: Pair | undefined): void {
		if (point) {
			const side = Math.round(this.extent * app.dpiScale);
			this.size = [side, side];
			this.setPosition(point[0] - side / 2, point[1] - side / 2);
		}
		if (point || this.showSection) this.containerObject?.requestReDraw();
		this.setShowSection(point !== undefined);
	}

	override onMouseEnter(): void {
		const style = this.containerObject?.getCanvasStyle();
		if (style) style.cursor = 'crosshair';
	}

	override onMouseDown(point: SimplePoint, event: PressEvent): void {
		this.mouse.onMouseDownForEngine(this.onMouseControl(point), event, this.pressPlace);
	}

	override onMouseMove(point: SimplePoint, distance: DragDistance | null, event: PressEvent): void {
		if (distance) this.mouse.onMouseMove(this.onMouseControl(point), distance, event);
	}

	override onMouseUp(point: SimplePoint, event: PressEvent): void {
		this.mouse.onMouseUp(this.onMouseControl(point), event);
	}

	override onDragCancel(): void {
		this.mouse.onDragCancel();
	}

	protected get mouse(): MouseControl {
		return app.activeDocument.mouseControl;
	}

	/** A point of the handle, as the mouse control counts it. */
	protected onMouseControl({ pX, pY }: SimplePoint): SimplePoint {
		const [left, top] = this.mouse.myTopLeft;
		return SimplePoint.fromCorePixels([pX + this.myTopLeft[0] - left, pY + this.myTopLeft[1] - top]);
	}
}
