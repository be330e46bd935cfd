/** What happens at a moment of a show. It waits in a `TimerEventQueue` until then. */

export interface TimedEvent {
	fire(): void;
	/** It is due to run when its time comes. */
	isCharged(): boolean;
	/** In seconds, on the clock of the queue that it joins now. */
	getActivationTime(now: number): number;
}

/** Runs once, so many seconds after it was queued, and once more each time that it is charged again. */
export class DelayEvent implements TimedEvent {
	private wasFired = false;

	constructor(
		private readonly run: () => void,
		private readonly seconds: number,
	) {}

	fire(): void {
		if (this.wasFired) return;
		this.wasFired = true;
		this.run();
	}

	isCharged(): boolean {
		return !this.wasFired;
	}

	getActivationTime(now: number): number {
		return now + this.seconds;
	}

	/** One that waits never runs. */
	dispose(): void {
		this.wasFired = true;
	}

	charge(): void {
		this.wasFired = false;
	}
}
