/**
 * A connection may die without a word, as when a laptop wakes up in another network. Until the browser notices, which
 * can take a quarter of an hour, somebody would type into nothing.
 */

import { app } from '../../core/app';
import type { Socket } from './Socket';

/** Milliseconds without a word from the server while it owes an answer. */
const LONGEST_SILENCE = 30_000;

export class SilenceWatch {
	private timer?: number;

	constructor(private readonly socket: Socket) {}

	/** Begins anew: the server has just spoken, or been asked. */
	begin(): void {
		this.end();
		const onSilence = () => {
			if (this.socket.connected() && this.socket.outbox.isAnswerDue) this.socket.reconnect();
		};
		this.timer = app.timerRegistry.setTimeout('silence', onSilence, LONGEST_SILENCE);
	}

	end(): void {
		app.timerRegistry.clearTimeout(this.timer);
	}
}
