/*
 * Plays a stepped effect by passing it back and forth between two queues. A pass through the
 * activity queue shows at most one moment and ends at once, since `perform` returns false.
 * `dequeued` then goes on to the next step and has the timer queue put the activity back when that
 * step is due. Once a step lies at or past the length of the course, nothing more is shown and
 * `onEnd` is called.
 */
import type { Activity } from '../clock/ActivityQueue';
import { DelayEvent } from '../clock/events';
import type { SlideShowContext } from '../SlideShowContext';
import { type Course, lengthOf, type Moment } from './course';

/** Shows a moment now and then. In between nothing runs. */
export class DiscreteActivity implements Activity {
	private step = 0;
	private start?: number;
	private isOver = false;

	constructor(
		private readonly context: SlideShowContext,
		private readonly course: Course,
		/** 0 to 1, and the first one 0. */
		private readonly times: readonly number[],
		private readonly show: (moment: Moment) => void,
		private readonly onEnd: () => void,
	) {}

	private get now(): number {
		return this.context.timerEventQueue.getTimer().getElapsedTime();
	}

	perform(): boolean {
		this.start ??= this.now;
		if (!this.isOver && this.secondsOfStep() < lengthOf(this.course)) this.show(this.momentOfStep());
		return false;
	}

	dequeued(): void {
		if (this.isOver) return;
		const length = lengthOf(this.course);
		if (this.secondsOfStep() >= length) {
			this.finish();
			return;
		}
		this.step++;
		// Counted from the first frame, not from the step before, so delays don't add up. A step
		// that is late already waits 0 seconds.
		const wait = this.start! + Math.min(this.secondsOfStep(), length) - this.now;
		const wakeUp = new DelayEvent(() => this.context.activityQueue.addActivity(this), Math.max(0, wait));
		this.context.timerEventQueue.addEvent(wakeUp);
	}

	/** From the start. */
	private secondsOfStep(): number {
		const { time, repeat } = this.momentOfStep();
		return (repeat + time) * this.course.duration;
	}

	private momentOfStep(): Moment {
		const { length } = this.times;
		return { time: this.times[this.step % length], repeat: Math.floor(this.step / length) };
	}

	end(): void {
		if (this.isOver) return;
		const { repeatCount } = this.course;
		// Repeats count from 0: 2.5 times end in repeat 2, and endless ones in repeat 0.
		const repeat = Number.isFinite(repeatCount) ? Math.max(0, Math.ceil(repeatCount) - 1) : 0;
		this.show({ time: 1, repeat });
		this.finish();
	}

	private finish(): void {
		this.isOver = true;
		this.onEnd();
	}

	stop(): void {
		this.isOver = true;
	}
}
