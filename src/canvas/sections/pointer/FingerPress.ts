/**
 * One finger on the document: it takes the document along, and the server hears of nothing but a tap. A document
 * that is flicked glides on, until it is touched again.
 */

import { app } from '../../../core/app';
import type { Pair, SimplePoint } from '../../../geometry/SimplePoint';
import type { PressEvent } from '../../CanvasSectionObject';
import type { MouseControl } from './MouseControl';

/** A flick is shorter than this, in ms, and goes further than this, in CSS pixels. */
const FLICK_TIME = 200;
const FLICK_DISTANCE = 5;

export class FingerPress {
	readonly isSent = false;

	private readonly time: number;
	/** The last place on the canvas. */
	private last: SimplePoint;

	/** `held` is the glide that the finger has stopped. */
	constructor(
		private readonly mouse: MouseControl,
		private readonly start: SimplePoint,
		event: PressEvent,
		private readonly held: Pair | undefined,
	) {
		this.last = start;
		this.time = event.timeStamp;
	}

	drag(point: SimplePoint): void {
		if (this.last === this.start) app.map.focus();
		const { pX, pY } = this.last;
		this.last = point;
		this.mouse.scrollViewBy(pX - point.pX, pY - point.pY);
	}

	release(point: SimplePoint, event: PressEvent): void {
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

	dragOverMovedDocument(): void {}

	cancel(): void {}
}
