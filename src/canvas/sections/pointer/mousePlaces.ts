/** From the pointer on the canvas to a place in the document, and from there to the server. */

import { ViewLayoutFileBased } from '../../../app/view/ViewLayoutFileBased';
import { app } from '../../../core/app';
import { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { MouseMessageType } from '../../../layer/tile/messages/inputMessages';
import { VYXModifier } from '../../../protocol/modifiers';
import type { PressEvent } from '../../CanvasSectionObject';
import type { MouseControl } from './MouseControl';

/** The engine's modifier bits of a pointer or key event. */
export function readModifier({ shiftKey, ctrlKey, altKey, metaKey }: PressEvent | KeyboardEvent): number {
	return (
		(shiftKey ? VYXModifier.SHIFT : 0) |
		(ctrlKey ? VYXModifier.CTRL : 0) |
		(altKey ? VYXModifier.ALT : 0) |
		(metaKey ? VYXModifier.CTRLMAC : 0)
	);
}

/** Whether this place of the view lies in columns and in rows that don't scroll. */
function frozenAt(x: number, y: number): [columns: boolean, rows: boolean] {
	if (!app.map._docLayer.isTavlo()) return [false, false];
	return [app.isXOrdinateInFrozenPane(x), app.isYOrdinateInFrozenPane(y)];
}

export const mousePlaces = {
	/** Takes the pointer's place from a point of the section. */
	refreshPosition(this: MouseControl, { pX, pY }: SimplePoint): void {
		const { pX1, pY1 } = app.activeDocument.activeLayout.viewedRectangle;
		const x = this.isTavloRTL() ? this.size[0] - pX : pX;
		const [frozenX, frozenY] = frozenAt(x, pY);
		this.currentPosition.pX = x + (frozenX ? 0 : pX1);
		this.currentPosition.pY = pY + (frozenY ? 0 : pY1);
	},

	/**
	 * Takes the place of a press. In a stack of slides, its slide is selected first, as places count from the
	 * selected one.
	 */
	goToPart(this: MouseControl, point: SimplePoint): void {
		this.refreshPosition(point);
		const { activeLayout } = app.activeDocument;
		if (!(activeLayout instanceof ViewLayoutFileBased)) return;
		const part = activeLayout.partAt(this.currentPosition.y);
		if (part === app.map._docLayer._selectedPart) return;
		app.map.setPart(part);
		this.refreshPosition(point);
	},

	/** The way back: where a place of the scrolled view is on the canvas, in CSS pixels. */
	_placeOnCanvas(this: MouseControl, { pX, pY }: SimplePoint): Point {
		const { pX1, pY1 } = app.activeDocument.activeLayout.viewedRectangle;
		const [frozenX, frozenY] = frozenAt(pX, pY);
		const x = pX - (frozenX ? 0 : pX1);
		const y = pY - (frozenY ? 0 : pY1);
		const [left, top] = this.myTopLeft;
		return new Point(left + (this.isTavloRTL() ? this.size[0] - x : x), top + y).divideBy(app.dpiScale);
	},

	// Where menus open, in CSS pixels

	getMouseCanvasPosition(this: MouseControl): Point {
		return this._placeOnCanvas(this.currentPosition);
	},

	getMousePagePosition(this: MouseControl): Point {
		const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
		return this.getMouseCanvasPosition().add(new Point(left, top));
	},

	/** Just below the cell cursor or the caret. */
	getCursorCanvasPosition(this: MouseControl): Point | null {
		const { cellCursor } = app.tavlo;
		const { textCursor } = app.file;
		if (cellCursor.visible) {
			// Measured from its start, as what lies below may have been scrolled elsewhere.
			const { x1, y1, pHeight } = cellCursor.rectangle;
			return this._placeOnCanvas(new SimplePoint(x1, y1)).add(new Point(0, pHeight / app.dpiScale));
		}
		if (!textCursor.visible) return null;
		const { x1, y2 } = textCursor.rectangle;
		return new Point(...new SimplePoint(x1, y2).vToArray()).divideBy(app.dpiScale);
	},

	/** What the layout shows at a place of the scrolled view; NaN coordinates where it shows no page. */
	toDocumentPoint(this: MouseControl, point: SimplePoint): SimplePoint {
		// The one of a sheet is there already, and the layout knows nothing of rows that stay in place.
		if (app.map._docLayer.isTavlo()) return point;
		const { pX, pY } = point;
		const { activeLayout } = app.activeDocument;
		const { pX1, pY1 } = activeLayout.viewedRectangle;
		const [left, top] = app.sectionContainer.getDocumentAnchor();
		return activeLayout.canvasToDocumentPoint(SimplePoint.fromCorePixels([pX - pX1 + left, pY - pY1 + top]));
	},

	/** Nothing while the pointer isn't over the document. */
	placeUnderPointer(this: MouseControl): SimplePoint | undefined {
		return this.containerObject?.isHovered(this) ? this.toDocumentPoint(this.currentPosition) : undefined;
	},

	/** Sends what the user does with the mouse at a place of the scrolled view. */
	postCoreMouseEvent(
		this: MouseControl,
		type: MouseMessageType,
		point: SimplePoint,
		clickCount: number,
		buttons: number,
		modifier: number,
	): void {
		this.postAt(type, this.toDocumentPoint(point), clickCount, buttons, modifier);
	},

	/** Sends what the user does with the mouse at a place of the document. */
	postAt(
		type: MouseMessageType,
		{ x, y }: SimplePoint,
		clickCount: number,
		buttons: number,
		modifier: number,
	): void {
		if (Number.isNaN(x) || Number.isNaN(y)) return;
		app.map._docLayer._postMouseEvent(type, x, y, clickCount, buttons, modifier);
		// What is typed from now on goes to another place.
		if (type === 'buttondown') app.map._textInput._emptyArea();
	},
};
