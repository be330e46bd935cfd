/**
 * The way out for what people change about objects. Every change shows at once, so only what comes of it is sent: a key that
 * is held sends where it has left the objects, as it comes up, and is one step to undo. While an undo is on its way, nobody
 * here knows where the objects stand; whoever would change them waits for `whenTheUndosAreIn`.
 */

import { InputTicket } from '../../app/connection/InputSequence';
import {
	addWaitingInput,
	BEHIND_A_COMMAND,
	sendInput,
	sendWaitingInput,
} from '../../app/connection/sendInput';
import { app } from '../../core/app';
import { vyx } from '../../protocol/input';

interface Change {
	message: string;
	/** Tells in which answer the change is included. */
	ticket: InputTicket;
}

interface Press {
	code: string;
	/** The last message of each kind for the same objects. */
	changes: Map<string, Change>;
}

export class ChangeOutbox {
	/** More than anybody sees on a line that works. */
	readonly usualMostInFlight = 32;
	private mostInFlight = this.usualMostInFlight;
	/** Keys that are down and have changed something, the first one first. */
	private presses: Press[] = [];
	/** The one that is being handled. */
	private pressed?: Press;
	private waiting: Change[] = [];
	private inFlight: InputTicket[] = [];
	private undo?: InputTicket;
	private afterUndos: (() => void)[] = [];
	private isSending = false;

	constructor(private readonly post: (message: string, tickets: InputTicket[]) => void) {}

	/** `handler` tells whether the key is used up. What it sends waits until the key comes up. */
	byAKey(event: KeyboardEvent, handler: () => boolean): boolean {
		const code = codeOf(event);
		const latest = this.presses.at(-1);
		const press =
			event.repeat && latest?.code === code ? latest : { code, changes: new Map<string, Change>() };
		const outer = this.pressed;
		this.pressed = press;
		try {
			return handler();
		} finally {
			this.pressed = outer;
			if (press !== latest && press.changes.size) this.presses.push(press);
		}
	}

	/** Stamps the message and sends it. An earlier one of the same press about the same objects is of no more use. */
	send(message: string, ids: readonly number[]): InputTicket {
		if (!this.pressed) {
			this.finish(this.presses.length);
			const ticket = new InputTicket();
			this.waiting.push({ message, ticket });
			this.sendWhatMayGo();
			return ticket;
		}
		const { changes } = this.pressed;
		const kind = `${message.split(' ', 1)[0]} ${ids.join()}`;
		const ticket = changes.get(kind)?.ticket ?? new InputTicket();
		// It goes behind what the press has sent about others since.
		changes.delete(kind);
		changes.set(kind, { message, ticket });
		return ticket;
	}

	/** Only the last key that went down is repeated: with any other all before it are finished, too. */
	keyIsUp(code: string): void {
		this.finish(this.presses.findLastIndex((press) => press.code === code) + 1);
		this.sendWhatMayGo();
	}

	sendEverythingAhead(): void {
		if (this.isSending) return;
		this.finish(this.presses.length);
		this.sendWhatMayGo(Number.POSITIVE_INFINITY);
	}

	private finish(count: number): void {
		for (const { changes } of this.presses.splice(0, count)) this.waiting.push(...changes.values());
	}

	private sendWhatMayGo(most = this.mostInFlight): void {
		if (this.isSending) return;
		this.isSending = true;
		try {
			while (this.waiting.length && this.inFlight.length < most) {
				const { message, ticket } = this.waiting.shift()!;
				this.inFlight.push(ticket);
				this.post(message, [ticket]);
			}
		} finally {
			this.isSending = false;
		}
	}

	/** How many changes may be sent and not yet answered; null for as many as usual. */
	setMostInFlight(count: number | null): void {
		this.mostInFlight = count ?? this.usualMostInFlight;
		this.sendWhatMayGo();
	}

	/** An undo or a redo has left, or a command behind which other objects are selected. */
	undoSent(): void {
		this.undo = new InputTicket();
		this.post(BEHIND_A_COMMAND, [this.undo]);
	}

	undoOnItsWay(): boolean {
		return this.undo !== undefined;
	}

	whenTheUndosAreIn(callback: () => void): void {
		this.afterUndos.push(callback);
		if (!this.undo) this.undosAreIn();
	}

	answered(inputSequence: number): void {
		this.inFlight = this.inFlight.filter((ticket) => !ticket.appliedBy(inputSequence));
		this.sendWhatMayGo();
		const { undo } = this;
		if (!undo?.appliedBy(inputSequence)) return;
		// The objects themselves may come last in the batch.
		queueMicrotask(() => {
			if (this.undo === undo) this.undosAreIn();
		});
	}

	/** The server has a new view, which answers nothing of what has left. */
	forget(): void {
		this.inFlight = [];
		this.sendWhatMayGo();
		this.undosAreIn();
	}

	private undosAreIn(): void {
		this.undo = undefined;
		for (const callback of this.afterUndos.splice(0)) callback();
	}
}

export const codeOf = ({ code, key }: KeyboardEvent): string => code || key;

export const changeOutbox = new ChangeOutbox((message, tickets) => {
	const isCommand = message.startsWith(vyx.prefix);
	if (isCommand) {
		sendWaitingInput();
		app.socket.sendMessage(message);
	}
	sendInput(isCommand ? BEHIND_A_COMMAND : message, tickets);
});

/** Called once. */
export function followTheReleases(signal: AbortSignal): void {
	addWaitingInput(() => changeOutbox.sendEverythingAhead());
	const onUp = (event: KeyboardEvent) => {
		// While the Command key is held, browsers on a Mac tell of no other key that comes up.
		if (event.key === 'Meta') changeOutbox.sendEverythingAhead();
		else changeOutbox.keyIsUp(codeOf(event));
	};
	window.addEventListener('keyup', onUp, { capture: true, signal });
	// Its release goes elsewhere.
	window.addEventListener('blur', () => changeOutbox.sendEverythingAhead(), { signal });
}
