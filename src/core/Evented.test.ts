/*
 * Checks the event operations of `Evented`: adding, removing, firing, passing on to parents and
 * ending by a signal. Most tests take a new source and log from `door`, and the order of the log's
 * entries shows which listeners ran and when. The last test puts the same operations on a class
 * that doesn't extend `Evented`.
 */
import { expect, test, vi } from 'vitest';
import { Class } from './Class';
import { console } from './console';
import { Evented, eventOperations } from './Evented';

/**
 * `open` must be fired with `by`, while `close` can be fired without data.
 */
interface DoorEvents {
	open: { by: string };
	close: object;
}

function door() {
	const log: string[] = [];
	const source = new Evented<DoorEvents>();
	// Each call of `note` makes a new function, so a test that removes a listener has to keep it
	// in a constant first.
	return { source, log, note: (text: string) => () => void log.push(text) };
}

test('listeners get the event in the order in which they came, on their receiver', () => {
	const { source, log } = door();
	const receiver = { name: 'porter' };
	source.on('open close', function (this: unknown, event) {
		log.push(`${event.type} ${this === source} ${event.target === source}`);
	});
	// In the table form the receiver comes right after the table, as the listeners are inside it.
	source.on(
		{
			open(this: typeof receiver, event) {
				log.push(`${this.name} ${event.by}`);
			},
		},
		receiver,
	);
	source.fire('open', { by: 'Ann' }).fire('close');
	expect(log).toEqual(['open true true', 'porter Ann', 'close true true']);
});

test('the compiler knows the events', () => {
	const { source, note } = door();
	// @ts-expect-error no such event
	source.on('opne', note(''));
	// @ts-expect-error one of the two
	source.on('open clsoe', note(''));
	// @ts-expect-error its members are missing
	source.fire('open');
});

test('off removes one listener, or all of a type', () => {
	const { source, log, note } = door();
	const first = note('first');
	// The same function is added twice, with and without a receiver. `off` without one removes
	// only the registration that has none, so "first" is still logged once.
	source.on('close', first).on('close', first, {}).on('close', note('second'));
	source.off('close', first).fire('close');
	expect(log).toEqual(['first', 'second']);
	source.off('close').fire('close');
	expect(log).toHaveLength(2);
	expect(source.listens('close')).toBe(false);
});

test('once runs once, also when its event is fired meanwhile, and leaves a lasting twin alone', () => {
	const { source, log, note } = door();
	const listener = note('both');
	// A one-time listener is dropped before it is called, so firing from inside it doesn't recurse
	// without end. The inner round logs "both" twice; the outer one then skips the used one-time
	// twin and calls the lasting one, which makes three.
	source.once('close', () => source.fire('close'));
	source.once('close', listener).on('close', listener);
	source.fire('close');
	expect(log).toEqual(['both', 'both', 'both']);
	source.fire('close');
	expect(log).toHaveLength(4);
});

test('a listener that is removed or added while its event is fired is not called in that round', () => {
	const { source, log, note } = door();
	const doomed = note('doomed');
	source.on('close', () => {
		// Removal marks the registration, and the running loop skips it. Adding makes a new list,
		// so "late" would first be called in the next round.
		source.off('close', doomed).on('close', note('late'));
	});
	source.on('close', doomed).on('close', note('last'));
	source.fire('close');
	expect(log).toEqual(['last']);
});

test('an event goes on to the parents when it is told to', () => {
	const { source, log, note } = door();
	const house = new Evented<DoorEvents>();
	source.addEventParent(house);
	house.on('close', note('house'));
	source.fire('close');
	expect(log).toEqual([]);
	// The source has no listener of its own here; the answer comes from the parent.
	expect(source.listens('close', true)).toBe(true);
	source.fire('close', {}, true);
	expect(log).toEqual(['house']);
	source.removeEventParent(house).fire('close', {}, true);
	expect(log).toEqual(['house']);
});

test('a listener that throws stops neither the others nor who fires, and is named in the log', () => {
	const { source, log, note } = door();
	// The spy sits on the project's own `console`, the one through which the emitter reports, and
	// keeps the expected failure out of the output.
	const error = vi.spyOn(console, 'error').mockImplementation(() => {});
	const failure = new Error('stuck');
	source.on('open', () => {
		throw failure;
	});
	source.on('open', note('next')).fire('open', { by: 'Ann' });
	expect(log).toEqual(['next']);
	expect(error).toHaveBeenCalledExactlyOnceWith('A listener of "open" failed:', failure);
	error.mockRestore();
});

test('a signal ends all that hangs on it, also while an event is fired', () => {
	const { source, log, note } = door();
	const owner = new AbortController();
	// Aborting works at once, in the middle of the round, so the listeners behind this one are
	// already marked as removed when the loop gets to them.
	source.on('close', () => owner.abort());
	// The signal may stand in the receiver's place or follow a receiver.
	source.on('close', note('by place'), owner.signal).on('close', note('with receiver'), {}, owner.signal);
	source
		.on({ open: note('table'), close: note('table') }, owner.signal)
		.once('open', note('once'), owner.signal);
	source.on('close', note('stays'));
	source.fire('close').fire('open', { by: 'Ann' });
	expect(log).toEqual(['stays']);
	expect(source.listens('open')).toBe(false);

	// An aborted signal sends no second event, so a listener added with it would never end; it is
	// not registered at all.
	source.on('open', note('too late'), owner.signal).fire('open', { by: 'Ann' });
	expect(log).toEqual(['stays']);
});

test('a class of another kind gets the operations, and each instance its own listeners', () => {
	class Window extends Class {}
	// The operations land on the shared prototype, but the listeners must not: "other" stays out
	// of the log when `one` fires.
	Window.include(eventOperations);
	const [one, other] = [new Window(), new Window()] as unknown as Evented<DoorEvents>[];
	const { source: house, log, note } = door();
	house.on('close', note('house'));
	one.addEventParent(house).on('close', ({ target }) => log.push(`${target === one}`));
	other.on('close', note('other'));
	one.fire('close', {}, true);
	// An instance's own listeners run before those of its parents, and its own see it as the
	// target.
	expect(log).toEqual(['true', 'house']);
});
