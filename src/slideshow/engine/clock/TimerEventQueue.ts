/** Events of a show, until their times come on its clock. */

import { guarded } from '../assert';
import type { ElapsedTime } from './ElapsedTime';
import type { TimedEvent } from './events';

interface Entry {
	event: TimedEvent;
	/** In seconds. */
	due: number;
}

/** Effects may wait for each other in a circle, and add events for ever. */
const MOST_IN_ONE_PASS = 10_000;

export class TimerEventQueue {
	/** By their times; of those for the same one, the oldest first. */
	private entries: Entry[] = [];

	constructor(private readonly clock: ElapsedTime) {}

	getTimer(): ElapsedTime {
		return this.clock;
	}

	/** One that waits already has a new time. */
	addEvent(event: TimedEvent): void {
		const due = event.getActivationTime(this.clock.getElapsedTime());
		this.entries = this.entries.filter((entry) => entry.event !== event);
		const at = this.entries.findLastIndex((entry) => entry.due <= due);
		this.entries.splice(at + 1, 0, { event, due });
	}

	/** Fires those that are due, also those that are added meanwhile. */
	process(): void {
		this.fireWhile(({ due }) => due <= this.clock.getElapsedTime());
	}

	/** Fires all of them, in the order of their times. */
	forceEmpty(): void {
		this.fireWhile(() => true);
	}

	private fireWhile(isDue: (entry: Entry) => boolean): void {
		for (let count = 0; count < MOST_IN_ONE_PASS; count++) {
			const [first] = this.entries;
			if (!first || !isDue(first)) return;
			this.entries.shift();
			if (first.event.isCharged()) guarded(() => first.event.fire());
		}
	}

	isEmpty(): boolean {
		return this.entries.length === 0;
	}

	/** In seconds. */
	nextTimeout(): number {
		return this.isEmpty() ? Infinity : this.entries[0].due - this.clock.getElapsedTime();
	}

	/** Drops all events, without running them. */
	clear(): void {
		this.entries = [];
	}
}
