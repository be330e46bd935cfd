/**
 * The way out for input that can change the document: it gets its number here. `Socket.sendMessage` sees to it that
 * everything goes behind what the user did before.
 */

import { app } from '../../core/app';
import { key } from '../../protocol/input';
import { InputSequence, type InputTicket } from './InputSequence';

/** Commands have no number: the answer to what is sent behind one is the answer to it, too. */
export const BEHIND_A_COMMAND = key.write({ type: 'up', char: 0, key: 0 });

/** Has its number already, and nothing was numbered since. */
let latest: string | undefined;
/** The frame of the last one, by the clock that all of it shares. */
let frameOfLatest: unknown;

export function sendInput(message: string, tickets?: InputTicket[]): void {
	// Or it would get the lower number and arrive later.
	sendWaitingInput();
	app.socket.sendMessage(InputSequence.stamp(message, tickets));
}

const holders: (() => void)[] = [];

/** For a feature that holds input back while more of it may come: it sends all of it when it is called. */
export function addWaitingInput(send: () => void): void {
	holders.push(send);
}

/**
 * For input that may come several times a frame, each time in place of the last, as the cells that a drag selects: one
 * message a frame is enough. Alone in its frame it leaves at once.
 */
export function sendLatestInput(message: string): void {
	flushClick();
	const replaced = InputSequence.unstamp(latest ?? '');
	if (!replaced) sendLatest();
	latest = InputSequence.stamp(message, replaced?.tickets);
	if (frameOfLatest !== document.timeline.currentTime) sendLatest();
	else if (!replaced) app.timerRegistry.requestAnimationFrame('latestinput', sendLatest);
}

/** What waits to see whether more of it comes. */
export function sendWaitingInput(): void {
	flushClick();
	for (const send of holders) send();
	sendLatest();
}

/** Sends a click that waits, as it may be about to become a double click. */
function flushClick(): void {
	app.activeDocument?.mouseControl?.flushPendingClick();
}

function sendLatest(): void {
	const message = latest;
	if (message === undefined) return;
	latest = undefined;
	frameOfLatest = document.timeline.currentTime;
	app.socket.sendMessage(message);
}
