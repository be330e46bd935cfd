/** Plays one transition: a frame with each frame of the window that shows it, until its time is over or somebody ends it. */

import type { TransitionBase } from '../transition/TransitionBase';

/** Seconds, where a slide says nothing else. */
const SHORTEST = 0.001;

export class TransitionActivity {
	private start?: number;
	private frame = 0;
	private isActive = true;

	constructor(
		private readonly canvasWindow: Window,
		private readonly transition: TransitionBase,
		private readonly seconds: number,
		private readonly onEnd: () => void,
	) {
		transition.start();
		this.plan();
	}

	private plan(): void {
		this.frame = this.canvasWindow.requestAnimationFrame((now) => this.perform(now));
	}

	private perform(now: number): void {
		this.start ??= now;
		const time = (now - this.start) / 1000 / Math.max(this.seconds, SHORTEST);
		if (time >= 1) {
			this.end();
			return;
		}
		this.transition.perform(time);
		this.plan();
	}

	/** At once, with its last frame. */
	end(): void {
		if (!this.isActive) return;
		this.transition.perform(1);
		this.stop();
		this.onEnd();
	}

	/** The show is over. */
	stop(): void {
		if (!this.isActive) return;
		this.isActive = false;
		this.canvasWindow.cancelAnimationFrame(this.frame);
		this.transition.end();
	}
}
