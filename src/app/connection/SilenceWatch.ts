/**
 * A connection may die without a word, as when a laptop wakes up in another network. Until the browser notices, which
 * can take a quarter of an hour, somebody would type into nothing.
 */

import { app } from '../../core/app';
import type { Socket } from './Socket';

/** Milliseconds without a word from the server while it owes an answer. */
const LONGEST_SILENCE = 30_000;
/** The same where it says every second what has arrived, and a new connection costs nothing but a moment. */
const LONGEST_WITHOUT_RECEIPT = 7000;
/** Milliseconds for answers that have come while the page itself was busy. */
const TIME_TO_HEAR = 1000;

export class SilenceWatch {
	private timer?: number;

	constructor(private readonly socket: Socket) {}

	/** Begins anew: the server has just spoken, or been asked. */
	begin(): void {
		const { socket } = this;
		const unsent = socket.unsentBytes;
		const onSilence = () => {
			if (!socket.connected() || !socket.outbox.isAnswerDue) return;
			// A large picture may be on its way for minutes.
			if (socket.unsentBytes < unsent) this.begin();
			else this.wait(TIME_TO_HEAR, () => socket.reconnect());
		};
		this.wait(socket.outbox.isReceiptDue ? LONGEST_WITHOUT_RECEIPT : LONGEST_SILENCE, onSilence);
	}

	private wait(time: number, onSilence: () => void): void {
		this.end();
		this.timer = app.timerRegistry.setTimeout('silence', onSilence, time);
	}

	end(): void {
		app.timerRegistry.clearTimeout(this.timer);
	}
}
