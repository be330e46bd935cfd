/**
 * One finger on the document: it takes along what is selected there, or else the document, and the server hears of nothing
 * but a tap. A document that is flicked glides on, until it is touched again.
 */

import { app } from '../../../core/app';
import type { Pair, SimplePoint } from '../../../geometry/SimplePoint';
import type { PressEvent } from '../../CanvasSectionObject';
import type { MouseControl } from './MouseControl';
import { type LocalDrag, pressTakers } from './presses';

/** A flick is shorter than this, in ms, and goes further than this, in CSS pixels. */
const FLICK_TIME = 200;
const FLICK_DISTANCE = 5;

export class FingerPress {
	readonly isSent = false;

	private readonly time: number;
	/** The last place on the canvas. */
	private last: SimplePoint;
	private readonly place: SimplePoint;
	/** What is selected goes along, not the document. */
	private carried?: LocalDrag;

	/** `held` is the glide that the finger has stopped. */
	constructor(
		private readonly mouse: MouseControl,
		private readonly start: SimplePoint,
		event: PressEvent,
		private readonly held: Pair | undefined,
	) {
		this.last = start;
		this.time = event.timeStamp;
		this.place = mouse.toDocumentPoint(mouse.currentPosition);
	}

	drag(point: SimplePoint): void {
		if (this.last === this.start) {
			app.map.focus();
			this.carried = pressTakers.first((taker) => taker.carryByFinger?.({ place: this.place, modifier: 0 }));
		}
		const { pX, pY } = this.last;
		this.last = point;
		if (this.carried) {
			this.carryOn();
			this.mouse.autoscrollNear(point);
			return;
		}
		this.mouse.scrollViewBy(pX - point.pX, pY - point.pY);
	}

	private carryOn(): void {
		this.mouse.refreshPosition(this.last);
		this.carried?.moveTo(this.mouse.toDocumentPoint(this.mouse.currentPosition));
	}

	release(point: SimplePoint, event: PressEvent): void {
		if (this.carried) {
			this.carried.end(this.mouse.toDocumentPoint(this.mouse.currentPosition));
			this.endScrolling();
			return;
		}
		const travel: Pair = [this.start.pX - point.pX, this.start.pY - point.pY];
		const isFar = travel.some((way) => Math.abs(way) > FLICK_DISTANCE * app.dpiScale);
		if (isFar && event.timeStamp - this.time < FLICK_TIME) {
			// Flicks that follow each other add up, but not one back.
			const [velocityX, velocityY] = travel.map((way, axis) => {
				const before = this.held?.[axis] ?? 0;
				return way * before > 0 ? way + before : way;
			});
			this.mouse.swipe({ velocityX, velocityY });
		}
	}

	dragOverMovedDocument(): void {
		if (this.carried) this.carryOn();
	}

	cancel(): void {
		if (!this.carried) return;
		this.carried.end();
		this.endScrolling();
	}

	private endScrolling(): void {
		app.map.fire('scrollvelocity', { vx: 0, vy: 0 });
	}
}
