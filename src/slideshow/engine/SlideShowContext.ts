/** What the effects of all slides share while a show runs. */

import type { ActivityQueue } from './clock/ActivityQueue';
import type { TimerEventQueue } from './clock/TimerEventQueue';

/** Draws the slide for as long as something on it moves. */
export interface EffectRenderer {
	notifyAnimationStarted(id: string): void;
	notifyAnimationEnded(id: string): void;
}

export interface SlideShowContext {
	readonly timerEventQueue: TimerEventQueue;
	readonly activityQueue: ActivityQueue;
	/** Each show has its own. */
	getRenderer(): EffectRenderer | undefined;
}

/** What was to come is spread over so many rounds at most: effects may begin each other in a circle. */
const MOST_ROUNDS = 1000;

/** All that plays comes to its end at once, and so does what begins with that. */
export function playToTheEnd({ timerEventQueue, activityQueue }: SlideShowContext): void {
	for (let round = 0; round < MOST_ROUNDS; round++) {
		if (activityQueue.isEmpty() && timerEventQueue.isEmpty()) return;
		activityQueue.endAll();
		timerEventQueue.forceEmpty();
	}
}
