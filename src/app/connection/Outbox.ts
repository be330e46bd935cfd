/**
 * What the user does on its way to the server. It is kept here until it is known to have arrived; what a drop of the
 * line has swallowed goes out again in the next session, in its order and behind it what was done meanwhile.
 * `delivery.ts` says which messages are kept: all but those that their forms exempt.
 *
 * A server that stores its views as well tells what is stored. Until then a message is kept beside the others, for the
 * case that the server breaks down: the next one says with how many it begins.
 */

import { type Importance, importanceOf, isCounted } from '../../protocol/delivery';
import { removeTextContext, textInput } from '../../protocol/input';
import { InputSequence } from './InputSequence';

type Message = string | Blob;

interface Sent {
	message: Message;
	importance: Importance;
	sequence?: number;
	/** Its place among the messages of the view; none while it hasn't left. */
	number?: number;
}

export class Outbox {
	/** Waits for the status, which says what the server has of the last session. */
	isHeld = false;
	/** Takes what the user does in the server's place, while it belongs behind something that can't be sent yet. */
	detour?: (message: Message) => void;
	private waiting: Sent[] = [];
	/** Have arrived, and are not yet known to be stored. */
	private unstored: Sent[] = [];
	private isServerStoring = false;
	/** How many have left in the view, as the server counts them. */
	private count = 0;
	private isServerCounting = false;

	/** `transmit` tells whether there was a line. */
	constructor(private readonly transmit: (message: Message) => boolean) {}

	send(message: Message): void {
		// Only pastes are binary.
		const line = typeof message === 'string' ? message : '';
		if (this.detour && importanceOf(line) !== 'request') {
			this.detour(message);
			return;
		}
		if (!isCounted(line)) {
			this.transmit(message);
			return;
		}
		const sent = { message, importance: importanceOf(line), sequence: InputSequence.numberOf(message) };
		this.waiting.push(sent);
		if (!this.isHeld) this.letGo(sent);
	}

	private letGo(sent: Sent): void {
		if (this.transmit(sent.message)) sent.number = ++this.count;
	}

	/** The server has handled so many messages of the view. */
	arrived(received: number): void {
		const hasArrived = ({ number = Infinity }: Sent) => number <= received;
		this.keepUnstored(this.waiting.filter(hasArrived));
		this.waiting = this.waiting.filter((sent) => !hasArrived(sent));
	}

	/** The server has stored what so many messages of the view have done. */
	stored(received: number): void {
		this.unstored = this.unstored.filter(({ number = 0 }) => number > received);
	}

	private keepUnstored(arrived: readonly Sent[]): void {
		if (this.isServerStoring) this.unstored.push(...arrived);
	}

	/** The server has applied all input up to this number, and so what was sent before it. */
	applied(newest: number): void {
		const last = this.waiting.findLastIndex(({ sequence = Infinity }) => sequence <= newest);
		this.keepUnstored(this.waiting.splice(0, last + 1));
	}

	/** Whether typed text is on its way. */
	get isTypingDue(): boolean {
		return this.waiting.some(isTyping);
	}

	/** Whether nothing else that the user has done is on its way behind the typed text. */
	get isTypingLast(): boolean {
		const last = this.waiting.findLast(isInput);
		return !last || isTyping(last);
	}

	/** Whether keys, presses or commands are on their way, which may also take the view elsewhere. */
	get isInputDue(): boolean {
		return this.waiting.some(isInput);
	}

	/** Whether people would miss any of it. */
	get hasWork(): boolean {
		return hasWork(this.waiting);
	}

	/** Whether the server will soon say something, if the line is alive. */
	get isAnswerDue(): boolean {
		return this.isHeld || (this.isServerCounting ? this.waiting.length > 0 : this.isTypingDue);
	}

	/** Whether the server will say within a second or so what has arrived. */
	get isReceiptDue(): boolean {
		return this.isServerCounting && !this.isHeld && this.waiting.length > 0;
	}

	/** A session begins. Without an open document there is nothing to go on with. */
	begin(hasDocument: boolean): void {
		this.isHeld = hasDocument;
		this.count = 0;
		if (!hasDocument) this.waiting = this.unstored = [];
	}

	/** Says whether the server of this session stores its views. */
	expectStoring(isServerStoring: boolean): void {
		this.isServerStoring = isServerStoring;
		if (!isServerStoring) this.unstored = [];
	}

	/**
	 * The view is there, as it was in the last session, or as the last server stored it: then it has only some of what had
	 * arrived there, and nothing to do for messages that aren't `placeable`. Tells whether anything may be missing.
	 */
	takeUp(received?: number, placeable?: (message: Message) => boolean): boolean {
		this.isServerCounting = received !== undefined;
		this.count += received ?? 0;
		if (!this.isHeld) return false;
		this.isHeld = false;
		if (received !== undefined) {
			const isLost = ({ number = 0 }: Sent) => number > received;
			this.waiting.unshift(...this.unstored.filter(isLost));
			this.unstored = this.unstored.filter((sent) => !isLost(sent));
			this.arrived(received);
		}
		const strays = placeable ? this.waiting.filter(({ message }) => !placeable(message)) : [];
		this.waiting = this.waiting.filter((sent) => !strays.includes(sent));
		// Sending it again could double it, and a doubled text is worse than a missing one.
		const isMissing = received === undefined && this.forgetSent();
		for (const sent of this.waiting) this.letGo(sent);
		return isMissing || hasWork(strays);
	}

	/** The view is a new one, and nobody knows what arrived in the last. Tells whether anything may be missing. */
	beginAnew(keepsUnsent: boolean, received?: number): boolean {
		this.isServerCounting = received !== undefined;
		this.unstored = [];
		if (!this.isHeld) return false;
		this.isHeld = false;
		return keepsUnsent ? this.forgetSent() : this.forget();
	}

	/** Tells whether anything may be missing. */
	forget(): boolean {
		const isMissing = this.hasWork;
		this.waiting = this.unstored = [];
		return isMissing;
	}

	/** What there was no line for has nowhere to go in the new view. Tells whether anything may be missing. */
	forgetUnsent(): boolean {
		return hasWork(this.takeUnsent());
	}

	private forgetSent(): boolean {
		const unsent = this.takeUnsent();
		const isMissing = this.forget();
		this.waiting = unsent;
		return isMissing;
	}

	/** Sends what there was no line for, numbered behind all that has left since. */
	sendUnsent(send: (message: Message) => void): void {
		for (const { message } of this.takeUnsent()) send(InputSequence.renew(message));
	}

	private takeUnsent(): Sent[] {
		const unsent = this.waiting.filter(({ number }) => number === undefined);
		this.waiting = this.waiting.filter(({ number }) => number !== undefined);
		return unsent;
	}
}

const isInput = ({ importance, sequence }: Sent) => importance === 'work' || sequence !== undefined;
const isTyping = ({ message }: Sent) =>
	[textInput, removeTextContext].some(({ prefix }) => String(message).startsWith(prefix));
const hasWork = (list: readonly Sent[]) => list.some(({ importance }) => importance === 'work');
