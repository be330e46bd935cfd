import type { Activity } from '../clock/ActivityQueue';
import type { ElapsedTime } from '../clock/ElapsedTime';
import { type Course, lengthOf, type Moment, momentAt } from './course';

/** Seconds between two frames. Who is held up goes on from where it was, and doesn't jump. */
const LONGEST_FRAME = 0.1;

/** Shows another moment with each frame. */
export class ContinuousActivity implements Activity {
	private seconds = 0;
	private lastFrame?: number;
	private isOver = false;

	constructor(
		private readonly clock: ElapsedTime,
		private readonly course: Course,
		private readonly show: (moment: Moment) => void,
		private readonly onEnd: () => void,
	) {}

	perform(): boolean {
		if (this.isOver) return false;
		const now = this.clock.getElapsedTime();
		this.seconds += Math.min(now - (this.lastFrame ?? now), LONGEST_FRAME);
		this.lastFrame = now;
		this.show(momentAt(this.seconds, this.course));
		return this.seconds < lengthOf(this.course);
	}

	dequeued(): void {
		this.finish();
	}

	/** One that would go on for ever is as after the first time. */
	end(): void {
		if (this.isOver) return;
		const { repeatCount } = this.course;
		const course = { ...this.course, repeatCount: Number.isFinite(repeatCount) ? repeatCount : 1 };
		this.show(momentAt(lengthOf(course), course));
		this.finish();
	}

	private finish(): void {
		if (this.isOver) return;
		this.isOver = true;
		this.onEnd();
	}

	stop(): void {
		this.isOver = true;
	}
}
