/** Tells the effects of one slide of each other, and of clicks: who waits for something is put in the queue once it happens. */

import type { EventTrigger } from '../timing/Timing';
import type { TimedEvent } from './events';
import type { TimerEventQueue } from './TimerEventQueue';

type Id = string | number;

export class EventMultiplexer {
	private readonly events = new Map<string, Set<TimedEvent>>();
	/** What is taken back or left behind must not set off anything. */
	private isMuted = false;

	constructor(private readonly timerEventQueue: TimerEventQueue) {}

	/** For as often as it happens. */
	registerEvent(trigger: EventTrigger, notifier: Id, event: TimedEvent): void {
		const key = `${trigger} ${notifier}`;
		const events = this.events.get(key) ?? new Set();
		this.events.set(key, events.add(event));
	}

	notifyEvent(trigger: EventTrigger, notifier: Id): void {
		if (this.isMuted) return;
		for (const event of this.events.get(`${trigger} ${notifier}`) ?? []) this.timerEventQueue.addEvent(event);
	}

	/** Whether something still waits for it. */
	hasChargedEvent(trigger: EventTrigger, notifier: Id): boolean {
		return [...(this.events.get(`${trigger} ${notifier}`) ?? [])].some((event) => event.isCharged());
	}

	mute(run: () => void): void {
		const wasMuted = this.isMuted;
		this.isMuted = true;
		try {
			run();
		} finally {
			this.isMuted = wasMuted;
		}
	}
}
