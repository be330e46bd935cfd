/** From the pointer on the canvas to a place in the document, and from there to the server. */

import { app } from '../../../core/app';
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

export const mousePlaces = {
	/** Takes the pointer's place from a point of the section. */
	refreshPosition(this: MouseControl, point: SimplePoint): void {
		const { pX1, pY1 } = app.activeDocument.activeLayout.viewedRectangle;
		this.currentPosition.pX = point.pX + pX1;
		this.currentPosition.pY = point.pY + pY1;
	},

	/** What the layout shows at a place of the scrolled view; NaN coordinates where it shows no page. */
	toDocumentPoint(this: MouseControl, { pX, pY }: SimplePoint): SimplePoint {
		const { activeLayout } = app.activeDocument;
		const { pX1, pY1 } = activeLayout.viewedRectangle;
		const [left, top] = app.sectionContainer.getDocumentAnchor();
		return activeLayout.canvasToDocumentPoint(SimplePoint.fromCorePixels([pX - pX1 + left, pY - pY1 + top]));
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
		const { x, y } = this.toDocumentPoint(point);
		if (Number.isNaN(x) || Number.isNaN(y)) return;
		app.map._docLayer._postMouseEvent(type, x, y, clickCount, buttons, modifier);
		// What is typed from now on goes to another place.
		if (type === 'buttondown') app.map._textInput._emptyArea();
	},
};
