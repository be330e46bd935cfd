/*
 * Drives a ChangeOutbox whose post function is a stub: messages land in `sent`, and their tickets
 * get rising numbers as if they had left for the server. The tests press and release keys, answer
 * by number and then check what went out and in which order. `beforeEach` renews all three
 * variables, so numbers start at 1 in every test.
 */
import { beforeEach, expect, test } from 'vitest';
import type { InputTicket } from '../../app/connection/InputSequence';
import { ChangeOutbox } from './ChangeOutbox';

let sent: string[];
let number: number;
let outbox: ChangeOutbox;

const press = (code: string, message: string, repeat = false) => {
	let ticket: InputTicket | undefined;
	// The handler runs before `byAKey` returns, so the ticket is set by then.
	outbox.byAKey({ code, repeat } as KeyboardEvent, () => {
		ticket = outbox.send(message, [3]);
		return true;
	});
	return ticket!;
};
/**
 * A timer fires after all queued microtasks, and `answered` ends an undo in one of those.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
	sent = [];
	number = 0;
	outbox = new ChangeOutbox((message, tickets) => {
		sent.push(message.trim());
		number++;
		for (const ticket of tickets) ticket.goesOutAs(number);
	});
});

test('a held key sends where it has left the objects, each press by itself', () => {
	const first = press('ArrowRight', 'move to=1');
	expect(press('ArrowRight', 'move to=2', true)).toBe(first);
	expect([sent, first.sentAs()]).toEqual([[], undefined]);
	// Both are down for a moment, as when somebody types fast.
	press('ArrowDown', 'move to=3');
	// No press has this code, so nothing is finished. ArrowDown is at index 1, so two presses go
	// out, ArrowRight first.
	outbox.keyIsUp('KeyX');
	outbox.keyIsUp('ArrowDown');
	expect([sent, first.sentAs()]).toEqual([['move to=2', 'move to=3'], 1]);
	outbox.keyIsUp('ArrowRight');
	expect(sent).toHaveLength(2);
});

test('what is sent meanwhile goes behind what the keys have done', () => {
	press('ArrowRight', 'move to=1');
	outbox.send('delete ids=3', [3]);
	// The delete has finished the first press, so this repeat begins a new one.
	press('ArrowRight', 'move to=2', true);
	outbox.sendEverythingAhead();
	expect(sent).toEqual(['move to=1', 'delete ids=3', 'move to=2']);
});

test('no more are on their way than was set, unless something has to go behind them', () => {
	outbox.setMostInFlight(1);
	for (const to of [1, 2, 3, 4]) outbox.send(`move to=${to}`, [3]);
	expect(sent).toEqual(['move to=1']);
	outbox.answered(1);
	expect(sent).toEqual(['move to=1', 'move to=2']);
	outbox.sendEverythingAhead();
	expect(sent).toHaveLength(4);
	// Three are in flight against a limit of 1, so this waits until `forget` empties the list.
	outbox.send('move to=5', [3]);
	outbox.forget();
	expect(sent.at(-1)).toBe('move to=5');
});

test('an undo is on its way until an answer names what was sent behind it, and several until the last', async () => {
	let count = 0;
	outbox.undoSent();
	outbox.undoSent();
	outbox.whenTheUndosAreIn(() => count++);
	outbox.answered(1);
	await settled();
	expect([count, outbox.undoOnItsWay()]).toEqual([0, true]);
	outbox.answered(2);
	// What it has changed comes in the same batch.
	expect(outbox.undoOnItsWay()).toBe(true);
	await settled();
	expect([count, outbox.undoOnItsWay()]).toEqual([1, false]);

	outbox.undoSent();
	outbox.whenTheUndosAreIn(() => count++);
	outbox.forget();
	expect([count, outbox.undoOnItsWay()]).toEqual([2, false]);
});
