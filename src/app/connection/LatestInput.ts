/**
 * Input that may come several times a frame, each time in place of the last, as the cells that a drag selects: one
 * message a frame is enough. Whatever else the user does goes out after it.
 */

import { app } from '../../core/app';
import { InputSequence } from './InputSequence';

export class LatestInput {
	/** Has its number already, and nothing was numbered since. */
	private static waiting?: string;
	/** The frame of the last one, by the clock that all of it shares. */
	private static sentAt: unknown;

	/** Numbers it. Alone in its frame it leaves at once. */
	static send(message: string): void {
		const replaced = InputSequence.unstamp(LatestInput.waiting ?? '');
		if (!replaced) LatestInput.flush();
		LatestInput.waiting = InputSequence.stamp(message, replaced?.tickets);
		if (LatestInput.sentAt !== document.timeline.currentTime) LatestInput.flush();
		else if (!replaced) app.timerRegistry.requestAnimationFrame('latestinput', LatestInput.flush);
	}

	/** Whoever sends something else calls this first. */
	static readonly flush = (): void => {
		const { waiting } = LatestInput;
		if (waiting === undefined) return;
		LatestInput.waiting = undefined;
		LatestInput.sentAt = document.timeline.currentTime;
		app.socket.sendMessage(waiting);
	};
}
