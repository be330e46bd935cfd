/** The document glides on after a flick, and slows down; near its edge a drag has the view scroll. */

import { app } from '../../../core/app';
import type { Pair, SimplePoint } from '../../../geometry/SimplePoint';
import type { MouseControl } from './MouseControl';

/** In the first frame of 1/60 s, the document goes this part of the flick's way; that shrinks by 1/e in so many ms. */
const FIRST_STEP = 0.1;
const SLOWING_TIME = 650;
const FRAME_TIME = 1000 / 60;
/** It has come to rest when it goes no further than this in a frame, in core pixels. */
const REST = 0.2;

export const swiping = {
	/** The velocity is the way of the flick, in core pixels. */
	swipe(this: MouseControl, { velocityX, velocityY }: { velocityX: number; velocityY: number }): void {
		// A scroll or a zoom may still be slowing down.
		this.containerObject?.stopAnimating();
		this.swipeVelocity = [velocityX, velocityY];
		this.glidingTime = 0;
		this.startAnimating({ defer: true });
	},

	/** Returns the velocity of the glide that this ends. */
	cancelSwipe(this: MouseControl): Pair | undefined {
		const velocity = this.swipeVelocity;
		this.swipeVelocity = undefined;
		if (this.isAnimating) this.containerObject?.stopAnimating();
		return velocity;
	},

	/** The user scrolls. True when the view has moved. */
	scrollViewBy(this: MouseControl, pX: number, pY: number): boolean {
		return app.activeDocument.activeLayout.scroll(pX, pY, true);
	},

	/** The scroll section does it, until "scrollvelocity" ends it. */
	autoscrollNear(this: MouseControl, { pX, pY }: SimplePoint): void {
		const [left, top] = this.myTopLeft;
		const pos = { x: (pX + left) / app.dpiScale, y: (pY + top) / app.dpiScale };
		app.map.fire('handleautoscroll', { pos, map: app.map });
	},

	/** The way since the last frame, however long that took. */
	glide(this: MouseControl, elapsedTime: number): void {
		const { swipeVelocity, glidingTime } = this;
		if (!swipeVelocity || elapsedTime <= glidingTime) return;
		this.glidingTime = elapsedTime;
		const speed = (time: number) => FIRST_STEP * Math.exp(-time / SLOWING_TIME);
		const part = ((speed(glidingTime) - speed(elapsedTime)) * SLOWING_TIME) / FRAME_TIME;
		const [x, y] = swipeVelocity;
		const atRest = Math.max(Math.abs(x), Math.abs(y)) * speed(elapsedTime) <= REST;
		if (!this.scrollViewBy(x * part, y * part) || atRest) this.cancelSwipe();
	},
};
