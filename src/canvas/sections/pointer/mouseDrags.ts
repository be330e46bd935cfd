/**
 * A press on the document, and what becomes of it when the pointer moves: the mouse selects text, a finger
 * moves the document.
 */

import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { QFButtons } from '../../../protocol/modifiers';
import type { DragDistance, PressEvent } from '../../CanvasSectionObject';
import type { MouseControl } from './MouseControl';
import { readModifier } from './mousePlaces';

/**
 * A press inside the selection may be a click on a shaky touchpad, or begin to carry the selected text away.
 * It is a drag after so many CSS pixels, or when the button was held so many milliseconds before the first move.
 */
const SELECTION_DRAG_DISTANCE = 10;
const SELECTION_DRAG_HOLD_TIME = 300;

export const mouseDrags = {
	beginPress(this: MouseControl, point: SimplePoint, event: PressEvent): void {
		const isTouch = 'touches' in event;
		// Where the system counts it together with the last one, it is a double click all the same.
		if (event.detail < 2) this.endUnrelatedClicks(event);
		this.positionOnMouseDown = this.currentPosition.clone();
		this.modifierOnMouseDown = readModifier(event);
		this.pressCount = isTouch ? 1 : Math.max(1, event.detail);
		this.timeOfPress = event.timeStamp;
		this.timeOfFirstDragMove = 0;
		this.lastTouchDragPoint = isTouch ? point : null;
		// Shift extends the selection instead.
		this.pressedInSelection =
			!isTouch &&
			!event.shiftKey &&
			app.activeDocument.activeView.selectionContains(this.toDocumentPoint(this.currentPosition));
	},

	drag(this: MouseControl, point: SimplePoint, distance: DragDistance, event: PressEvent): void {
		if (this.lastTouchDragPoint) {
			const { pX, pY } = this.lastTouchDragPoint;
			this.lastTouchDragPoint = point;
			app.activeDocument.activeLayout.scroll(pX - point.pX, pY - point.pY, true);
			return;
		}
		if (!this.positionOnMouseDown) return;
		this.lastDragLocalPoint = point;
		this.lastDragModifier = readModifier(event);
		if (!this.mouseDownSent) {
			if (this.pressedInSelection && !this.isClearSelectionDrag(distance, event)) return;
			this.mouseDownSent = true;
			this.postCoreMouseEvent(
				'buttondown',
				this.positionOnMouseDown,
				this.pressCount,
				QFButtons.left,
				this.modifierOnMouseDown,
			);
		}
		this.autoscrollNear(point);
		this.postCoreMouseEvent('move', this.currentPosition, 1, QFButtons.left, this.lastDragModifier);
	},

	isClearSelectionDrag(this: MouseControl, distance: DragDistance, event: PressEvent): boolean {
		// By the hand's time: a busy page hears of the move late, and must not take a click for a drag.
		this.timeOfFirstDragMove ||= event.timeStamp;
		return (
			Math.hypot(...distance) / app.dpiScale > SELECTION_DRAG_DISTANCE ||
			this.timeOfFirstDragMove - this.timeOfPress >= SELECTION_DRAG_HOLD_TIME
		);
	},

	/** The scroll section scrolls when the pointer is near the edge. */
	autoscrollNear(this: MouseControl, { pX, pY }: SimplePoint): void {
		const [left, top] = this.myTopLeft;
		const pos = { x: (pX + left) / app.dpiScale, y: (pY + top) / app.dpiScale };
		app.map.fire('handleautoscroll', { pos, map: app.map });
	},

	/** The mouse may stand still while the document scrolls: the drag goes on to what is under it now. */
	dragOverMovedDocument(this: MouseControl): void {
		if (!this.mouseDownSent || !this.lastDragLocalPoint) return;
		const before = this.currentPosition.toArray();
		this.refreshPosition(this.lastDragLocalPoint);
		// A new layout can leave the document where it was.
		if (this.currentPosition.equals(before)) return;
		this.postCoreMouseEvent('move', this.currentPosition, 1, QFButtons.left, this.lastDragModifier);
	},

	endPress(this: MouseControl, event: PressEvent): void {
		const dragged = app.sectionContainer.isDraggingSomething();
		if (this.mouseDownSent) {
			const modifier = readModifier(event);
			this.postCoreMouseEvent('buttonup', this.currentPosition, 1, QFButtons.left, modifier);
			app.map.fire('scrollvelocity', { vx: 0, vy: 0 });
		} else if (this.pressedInSelection && this.positionOnMouseDown && dragged) {
			// It moved, but not enough for a drag.
			const { positionOnMouseDown: sendingPosition, modifierOnMouseDown: modifier } = this;
			this.sendClick({ sendingPosition, buttons: QFButtons.left, modifier }, 1);
		}
		this.forgetPress();
		if (dragged) app.map.focus();
	},

	forgetPress(this: MouseControl): void {
		this.positionOnMouseDown = null;
		this.lastDragLocalPoint = null;
		this.lastTouchDragPoint = null;
		this.mouseDownSent = false;
		this.pressedInSelection = false;
	},

	/** Whether the server was told of the press, and so has to hear when its drag is called off. */
	startedDocumentDrag(this: MouseControl): boolean {
		return this.mouseDownSent;
	},
};
