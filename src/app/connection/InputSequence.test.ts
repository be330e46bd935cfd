/*
 * Checks how input messages get their numbers and how the tickets of waiting changes follow them.
 * Stamping raises the counter in app.file and hands that number to the waiting tickets; unstamping
 * undoes both. The counter and the ticket lists are shared state, so they are reset before each
 * test.
 */
import { beforeEach, expect, test } from 'vitest';
import { app, type FileState } from '../../core/app';
import { InputSequence } from './InputSequence';
import { MessageParser } from './MessageParser';

beforeEach(() => {
	app.file = { inputSequence: 0 } as FileState;
	InputSequence.forget();
});

test('a number that is given back goes to the next message', () => {
	const stamped = InputSequence.stamp('textinput id=0 text=a');
	expect(stamped).toBe('textinput id=0 text=a sequence=1');
	expect(InputSequence.unstamp(stamped)?.message).toBe('textinput id=0 text=a');
	expect(InputSequence.stamp('textinput id=0 text=b')).toMatch(/sequence=1$/);
});

test('only the message stamped last gives its number back', () => {
	const first = InputSequence.stamp('textinput id=0 text=a');
	InputSequence.stamp('textinput id=0 text=b');
	// The counter stands at 2 by now. Lowering it for the message with 1 would give out 2 a second
	// time.
	expect(InputSequence.unstamp(first)).toBeUndefined();
	expect(InputSequence.unstamp('textinput id=0 text=c')).toBeUndefined();
	expect(app.file.inputSequence).toBe(2);
});

test('a ticket leaves with the next message that carries a change', () => {
	const ticket = InputSequence.ticketForTheNextMessage();
	InputSequence.next([], false);
	expect(ticket.sentAs()).toBeUndefined();

	const stamped = InputSequence.stamp('textinput id=0 text=a');
	// Raises the counter to 3 and empties the last tickets, but the ticket itself keeps its 2.
	InputSequence.next([], false);
	expect(ticket.sentAs()).toBe(2);
	expect([1, 2, 3].map((applied) => ticket.appliedBy(applied))).toEqual([false, true, true]);
	expect(InputSequence.hasTickets(stamped)).toBe(false);
});

test('a held back message keeps its tickets for later', () => {
	const ticket = InputSequence.ticketForTheNextMessage();
	const held = InputSequence.unstamp(InputSequence.stamp('textinput id=0 text=a'));
	expect(ticket.appliedBy(9)).toBe(false);
	InputSequence.next();
	// The call above took number 1, so the held message leaves with 2. Its tickets must be handed
	// in, as they no longer wait in the list.
	const stamped = InputSequence.stamp(held?.message ?? '', held?.tickets);
	expect(ticket.sentAs()).toBe(2);
	expect(InputSequence.hasTickets(stamped)).toBe(true);
});

test.each([
	['commandvalues: inputSequence=12 rest', 12],
	['commandvalues: inputSequence=0 ', undefined],
	['commandvalues: ', undefined],
])('reads the newest input from "%s"', (header, sequence) => {
	expect(InputSequence.readFrom(header)).toBe(sequence);
});

test.each([
	['textinput id=0 text=a%20b sequence=3', { kind: 'text', text: 'a%20b', tickets: [] }],
	[
		'removetextcontext id=0 before=1 after=0 sequence=3',
		{ kind: 'remove', before: 1, after: 0, tickets: [] },
	],
	['removetextcontext id=0 before=1 after=-1 sequence=3', undefined],
	['textinput id=0 text=a more=1 sequence=3', undefined],
	['textinput id=7 text=a sequence=3', undefined],
	['textinput id=0 text=a', undefined],
])('typed entry of "%s"', (message, entry) => {
	// The token count must fit exactly, 4 for text and 5 for a removal, and the text stays
	// encoded.
	expect(InputSequence.typedEntryOf(new MessageParser(message))).toEqual(entry);
});
