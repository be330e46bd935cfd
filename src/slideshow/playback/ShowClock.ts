/** The time of a show: a pass with each frame while something moves, and else one when the next event is due. */

import { app } from '../../core/app';
import { ActivityQueue } from '../engine/clock/ActivityQueue';
import { ElapsedTime } from '../engine/clock/ElapsedTime';
import { TimerEventQueue } from '../engine/clock/TimerEventQueue';
import type { SlideShowContext } from '../engine/SlideShowContext';
import type { SlideRenderer } from '../renderer/SlideRenderer';

/** Seconds. */
const MINIMUM_TIMEOUT = 1 / 120;
const MAXIMUM_TIMEOUT = 4;

const NAME = 'slideshowupdate';

export class ShowClock implements SlideShowContext {
	private readonly timer = new ElapsedTime();
	readonly timerEventQueue = new TimerEventQueue(this.timer);
	readonly activityQueue = new ActivityQueue();
	private nextFrame?: number;
	private nextTimeout?: number;

	constructor(readonly getRenderer: () => SlideRenderer | undefined) {}

	/** Whoever puts something into a queue calls this, and it goes on by itself. */
	update(): void {
		const { timer, timerEventQueue, activityQueue } = this;
		timer.holdTimer();
		timerEventQueue.process();
		activityQueue.process();
		activityQueue.processDequeued();
		timer.releaseTimer();
		this.cancelNextUpdate();
		this.planNextUpdate();
		this.getRenderer()?.renderPendingFrame();
	}

	private planNextUpdate(): void {
		const { timerEventQueue, activityQueue } = this;
		const update = () => this.update();
		if (!activityQueue.isEmpty()) {
			const frames = this.getRenderer()?.canvasWindow;
			this.nextFrame = app.timerRegistry.requestAnimationFrame(NAME, update, frames);
		} else if (!timerEventQueue.isEmpty()) {
			const seconds = Math.min(MAXIMUM_TIMEOUT, Math.max(MINIMUM_TIMEOUT, timerEventQueue.nextTimeout()));
			this.nextTimeout = app.timerRegistry.setTimeout(NAME, update, seconds * 1000);
		}
	}

	private cancelNextUpdate(): void {
		app.timerRegistry.cancelAnimationFrame(this.nextFrame);
		app.timerRegistry.clearTimeout(this.nextTimeout);
		this.nextFrame = this.nextTimeout = undefined;
	}
}
