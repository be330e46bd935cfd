/*
 * Runs a timer queue on a clock that the test moves by hand, and checks the order of events, a
 * failing one, and emptying by force.
 */
import { expect, test, vi } from 'vitest';
import { console } from '../../../core/console';
import { ElapsedTime } from './ElapsedTime';
import { DelayEvent } from './events';
import { TimerEventQueue } from './TimerEventQueue';

test('events run in the order of their times, also those that others add, and one that fails stops no other', () => {
	let now = 5;
	const queue = new TimerEventQueue(new ElapsedTime(undefined, () => now));
	const log: string[] = [];
	const errors = vi.spyOn(console, 'error').mockReturnValue();
	const add = (name: string, seconds: number, more = () => {}) => {
		const run = () => {
			log.push(name);
			more();
		};
		const event = new DelayEvent(run, seconds);
		queue.addEvent(event);
		return event;
	};
	const late = add('late', 3);
	add('now', 0, () => add('added', 0));
	add('fails', 0.5, () => {
		throw new Error('A formula is wrong');
	});
	add('disposed', 0.6).dispose();
	add('soon', 1);
	now += 1;
	queue.process();
	// 'added' joins at second 1 and is due at once, but behind 'soon', which has waited longer for
	// the same second. 'late' is due at 3, so 2 seconds are left.
	expect([log, queue.nextTimeout()]).toEqual([['now', 'fails', 'soon', 'added'], 2]);
	expect(errors).toHaveBeenCalledOnce();
	// Replaces the entry that still waits: the new time is 1 + 3 = 4.
	queue.addEvent(late);
	queue.forceEmpty();
	expect([log.filter((name) => name === 'late').length, queue.isEmpty()]).toEqual([1, true]);
});
