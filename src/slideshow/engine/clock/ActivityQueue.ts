/** What moves on a slide, frame by frame. */

import { guarded } from '../assert';

export interface Activity {
	/** One frame. False when it was the last one. */
	perform(): boolean;
	/** The activity has left the queue, after its last frame. */
	dequeued(): void;
	/** At once, as it would have ended. */
	end(): void;
	/** Where it is. */
	stop(): void;
}

export class ActivityQueue {
	private activities: Activity[] = [];
	private ended: Activity[] = [];

	/** For the next pass. */
	addActivity(activity: Activity): void {
		this.activities.push(activity);
	}

	process(): void {
		const running = this.activities;
		this.activities = [];
		for (const activity of running) {
			// One that fails stops where it is.
			if (guarded(() => activity.perform())) this.activities.push(activity);
			else this.ended.push(activity);
		}
	}

	processDequeued(): void {
		const { ended } = this;
		this.ended = [];
		for (const activity of ended) guarded(() => activity.dequeued());
	}

	isEmpty(): boolean {
		return this.activities.length === 0;
	}

	endAll(): void {
		const running = this.activities;
		this.activities = [];
		for (const activity of running) guarded(() => activity.end());
	}

	/** Drops all activities, without ending them. */
	clear(): void {
		this.activities = [];
		this.ended = [];
	}
}
