/**
 * Numbers the input messages that can change the document. The server names the newest one it has applied
 * in its answers, so a change shown ahead of the server is kept until an answer reflects it.
 */

import { app } from '../../core/app';
import { inputNumberOf } from '../../protocol/input';
import { MessageParser } from './MessageParser';

/** Tells a change that waits for its answer which number its message left with. */
export class InputTicket {
	/** Absent before the message is stamped, and after it gave its number back. */
	sequence?: number;

	sentAs(): number | undefined {
		return this.sequence;
	}

	/** Whether an answer that names this number as the newest applied input reflects the change. */
	appliedBy(inputSequence: number): boolean {
		return this.sequence !== undefined && this.sequence <= inputSequence;
	}

	goesOutAs(sequence: number): void {
		this.sequence = sequence;
	}

	takenBack(): void {
		this.sequence = undefined;
	}
}

/** What a message of the hidden text input does to the document's text. */
export type TypedEntry = { tickets: InputTicket[] } & (
	| { kind: 'text'; text: string }
	| { kind: 'remove'; before: number; after: number }
);

export class InputSequence {
	/** Wait for the next message that is stamped, in the order they were asked for. */
	static forTheNextMessage: InputTicket[] = [];
	/** Left with the message stamped last. */
	static lastTickets: InputTicket[] = [];

	static ticketForTheNextMessage(): InputTicket {
		const ticket = new InputTicket();
		InputSequence.forTheNextMessage.push(ticket);
		return ticket;
	}

	/** A message that carries no change of its own leaves the waiting tickets for the next one. */
	static next(tickets: InputTicket[] = [], withTheWaiting = true): number {
		const sequence = ++app.file.inputSequence;
		InputSequence.lastTickets = [...tickets];
		if (withTheWaiting) InputSequence.lastTickets.push(...InputSequence.forTheNextMessage.splice(0));
		for (const ticket of InputSequence.lastTickets) ticket.goesOutAs(sequence);
		return sequence;
	}

	static stamp(message: string, tickets?: InputTicket[]): string {
		return new MessageParser(message).with('sequence', InputSequence.next(tickets));
	}

	/** For a message that goes out later than others with higher numbers. */
	static renew(message: string | Blob): string | Blob {
		return InputSequence.numberOf(message) === undefined ? message : InputSequence.stamp(message as string);
	}

	static numberOf(message: string | Blob): number | undefined {
		return typeof message === 'string' ? inputNumberOf(message) : undefined;
	}

	/**
	 * Gives the number of a message that is held back to the next message stamped. Only the message stamped
	 * last can give it back; for any other the answer is nothing.
	 */
	static unstamp(message: string): { message: string; tickets: InputTicket[] } | undefined {
		const parser = new MessageParser(message);
		if (!InputSequence._isLast(parser)) return undefined;
		app.file.inputSequence--;
		const tickets = InputSequence.lastTickets.splice(0);
		for (const ticket of tickets) ticket.takenBack();
		return { message: parser.without('sequence'), tickets };
	}

	/** Whether a change waits for the answer to this message, which must be the one stamped last. */
	static hasTickets(message: string): boolean {
		return InputSequence.lastTickets.length > 0 && InputSequence._isLast(new MessageParser(message));
	}

	/** Forgets the tickets, once the changes they belong to were dropped. */
	static forget(): void {
		InputSequence.forTheNextMessage = [];
		InputSequence.lastTickets = [];
	}

	/** The newest applied input that a header line of the engine names. */
	static readFrom(header: string): number | undefined {
		return Number(/inputSequence=(\d+)/.exec(header)?.[1]) || undefined;
	}

	/** Nothing for a message that isn't typed text of the document itself. */
	static typedEntryOf(parser: MessageParser): TypedEntry | undefined {
		if (parser.value('id') !== '0' || parser.sequence === undefined) return undefined;
		if (parser.command === 'textinput' && parser.length === 4) {
			const text = parser.value('text');
			return text === undefined ? undefined : { kind: 'text', text, tickets: [] };
		}
		if (parser.command === 'removetextcontext' && parser.length === 5) {
			const before = parser.count('before');
			const after = parser.count('after');
			if (before !== undefined && after !== undefined) return { kind: 'remove', before, after, tickets: [] };
		}
		return undefined;
	}

	private static _isLast(parser: MessageParser): boolean {
		return parser.sequence !== undefined && parser.sequence === app.file.inputSequence;
	}
}
