/**
 * One press of the mouse on the document: made when the button goes down, gone when it is let go or called off.
 * While it moves, it selects text or carries something.
 */

import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { QFButtons } from '../../../protocol/modifiers';
import type { DragDistance, PressEvent } from '../../CanvasSectionObject';
import type { MouseControl } from './MouseControl';
import { readModifier } from './mousePlaces';
import { type LocalDrag, pressTakers } from './presses';

/**
 * A press inside the selection may be a click on a shaky touchpad, or begin to carry the selected text away.
 * It is a drag after so many CSS pixels, or when the button was held so many milliseconds before the first move.
 */
const SELECTION_DRAG_DISTANCE = 10;
const SELECTION_DRAG_HOLD_TIME = 300;

export class Press {
	/** The server has been told of it, and must be told of its end. */
	isSent = false;

	/** Where it began, in the document and as the mouse control counts. */
	readonly place: SimplePoint;
	private readonly position: SimplePoint;
	readonly modifier: number;
	/** The second press of a double click, when it is held, selects by words; the third by paragraphs. */
	private readonly count: number;
	private readonly isInSelection: boolean;
	private readonly time: number;
	private timeOfFirstMove = 0;
	/** The last move on the canvas, to apply it again when the document moves under the pointer. */
	private lastPoint?: SimplePoint;
	private lastModifier = 0;
	/** While the client answers the drag. */
	private local?: LocalDrag;

	/**
	 * The mouse control knows its place already. A press on a handle begins at the place of the document that the
	 * handle stands for.
	 */
	constructor(
		private readonly mouse: MouseControl,
		event: PressEvent,
		private readonly handledPlace?: SimplePoint,
	) {
		this.position = mouse.currentPosition.clone();
		this.place = handledPlace ?? mouse.toDocumentPoint(this.position);
		this.modifier = handledPlace ? 0 : readModifier(event);
		this.count = handledPlace ? 1 : Math.max(1, event.detail);
		this.time = event.timeStamp;
		// Shift extends the selection instead.
		this.isInSelection =
			!handledPlace && !event.shiftKey && app.activeDocument.activeView.selectionContains(this.place);
	}

	drag(point: SimplePoint, distance: DragDistance, event: PressEvent): void {
		// Not at its end: a question that has come up meanwhile has the keyboard then.
		if (!this.lastPoint) app.map.focus();
		this.lastPoint = point;
		this.lastModifier = readModifier(event);
		if (!this.isSent) {
			if (this.goesOnHere()) {
				if (this.local?.scrolls) this.mouse.autoscrollNear(point);
				return;
			}
			if (this.isInSelection && !this.isClearDrag(distance, event)) return;
			this.tellServer();
		}
		this.mouse.autoscrollNear(point);
		this.sendMove();
		this.showDrag(distance);
	}

	/** The mouse may stand still while the document scrolls: the drag goes on to what is under it now. */
	dragOverMovedDocument(): void {
		if (!this.lastPoint || !(this.isSent || this.local?.scrolls)) return;
		const before = this.mouse.currentPosition.toArray();
		this.mouse.refreshPosition(this.lastPoint);
		// A new layout can leave the document where it was.
		if (this.mouse.currentPosition.equals(before)) return;
		if (!this.isSent) {
			if (this.goesOnHere()) return;
			this.tellServer();
		}
		this.sendMove();
	}

	release(_point: SimplePoint, event: PressEvent): void {
		const { mouse, position: sendingPosition, modifier } = this;
		if (this.local) {
			this.local.end(mouse.toDocumentPoint(mouse.currentPosition));
		} else if (this.isSent) {
			mouse.postCoreMouseEvent('buttonup', mouse.currentPosition, 1, QFButtons.left, readModifier(event));
		} else if (this.isInSelection && this.lastPoint) {
			// It moved, but not enough for a drag.
			mouse.sendClick({ sendingPosition, buttons: QFButtons.left, modifier }, this.count);
		}
		this.endScrolling();
	}

	cancel(): void {
		this.local?.end();
		this.endScrolling();
	}

	private endScrolling(): void {
		if (this.isSent) this.showDrag();
		if (this.isSent || this.local) app.map.fire('scrollvelocity', { vx: 0, vy: 0 });
	}

	/** Whether the client answers the drag, from its first move or still. */
	private goesOnHere(): boolean {
		// Only the server selects by words and paragraphs, and knows the handles.
		if (!this.local && !this.handledPlace && this.count === 1) {
			this.local = pressTakers.first((taker) => taker.carry?.(this, this.lastModifier));
			if (!this.local && !this.isInSelection) this.local = pressTakers.first((taker) => taker.select?.(this));
		}
		this.local = this.local?.moveTo(this.mouse.toDocumentPoint(this.mouse.currentPosition));
		return this.local !== undefined;
	}

	private showDrag(distance?: DragDistance): void {
		pressTakers.first((taker) => taker.followDrag?.(distance));
	}

	private tellServer(): void {
		this.isSent = true;
		if (this.isInSelection) app.map.contextToolbar?.hideForDrag();
		this.mouse.postAt('buttondown', this.place, this.count, QFButtons.left, this.modifier);
	}

	private isClearDrag(distance: DragDistance, event: PressEvent): boolean {
		// By the hand's time: a busy page hears of the move late, and must not take a click for a drag.
		this.timeOfFirstMove ||= event.timeStamp;
		return (
			Math.hypot(...distance) / app.dpiScale > SELECTION_DRAG_DISTANCE ||
			this.timeOfFirstMove - this.time >= SELECTION_DRAG_HOLD_TIME
		);
	}

	private sendMove(): void {
		this.mouse.postCoreMouseEvent('move', this.mouse.currentPosition, 1, QFButtons.left, this.lastModifier);
	}
}
