/** Slows the line down for whoever tries the page as it is far from its server. Messages keep their order. */

import { app } from '../../core/app';

export class MessageDelay {
	/** Milliseconds in each direction; none while it is off. */
	private _delay?: number;
	/** Messages that still wait, whatever the delay is now. */
	private readonly _waiting: (() => void)[] = [];
	/** When the last of them goes: none may overtake it. */
	private _lastDue = 0;

	set(delay: number | undefined): void {
		this._delay = delay;
	}

	/** Runs at once while there is no delay and nothing waits. */
	pass(run: () => void): void {
		if (this._delay === undefined && !this._waiting.length) {
			run();
			return;
		}
		this._waiting.push(run);
		const due = Math.max(performance.now() + (this._delay ?? 0), this._lastDue);
		this._lastDue = due;
		const wait = due - performance.now();
		// Timers count whole milliseconds, and may change places: whichever comes first runs what is due first.
		app.timerRegistry.setTimeout('messagedelay', () => this._waiting.shift()!(), wait);
	}
}
