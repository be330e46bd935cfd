/*
 * Logs what each request sends and compares that log with what the tracker still holds out. Fake
 * time lets lateness be stepped by the millisecond. The set of busy trackers belongs to the module
 * and outlives a test, so leftovers are dropped after each one, before real timers return.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RequestTracker, type TrackerOptions } from './RequestTracker';

beforeEach(() => {
	vi.useFakeTimers();
});
afterEach(() => {
	RequestTracker.forgetEverywhere();
	vi.useRealTimers();
});

/**
 * `ask` makes one request per character, `askTogether` one for the whole string, with that string
 * as its data.
 */
function tracker(options?: TrackerOptions<string, string>) {
	const requests = new RequestTracker<string, string>(options);
	const sent: string[] = [];
	const ask = (keys: string, limited = false, needed?: () => boolean) => {
		for (const key of keys) requests.request(key, () => sent.push(key), { limited, needed });
	};
	const askTogether = (keys: string) => requests.requestKeys(keys, keys, (id) => sent.push(`${keys}${id}`));
	return { requests, sent, ask, askTogether };
}

test('what is out is not asked for again until it is answered', () => {
	const { requests, sent, ask } = tracker();
	requests.answered('a');
	ask('aab');
	ask('a', true);
	requests.answered('a');
	ask('a');
	expect(sent).toEqual(['a', 'b', 'a']);
	expect(requests.outKeys()).toEqual(['b', 'a']);
	// Ids 1 to 3 went to a, b and the second a; skipped repeats use none up.
	expect([requests.requestCount, requests.nextRequestId]).toEqual([2, 4]);
});

test('limited requests wait for their turn, and are dropped when nobody needs them any more', () => {
	const { requests, sent, ask } = tracker({ limit: 2 });
	ask('abc', true);
	ask('d', true, () => false);
	ask('ef', true);
	expect(sent).toEqual(['a', 'b']);
	// One that isn't limited goes ahead, and no longer waits.
	ask('c');
	requests.answered('c');
	requests.forget('f');
	expect(sent).toEqual(['a', 'b', 'c']);
	// Frees one of the two places: d is dropped by its `needed` without taking it, so e goes out
	// at once.
	requests.answered('a');
	requests.answered('b');
	expect(sent).toEqual(['a', 'b', 'c', 'e']);
});

test('an answer that comes while the message is being sent is taken', () => {
	const { requests } = tracker();
	// The key is recorded before the message goes; otherwise this answer would find nothing, and
	// the key would stay out.
	requests.request('a', () => requests.answered('a'));
	expect([requests.isOut('a'), RequestTracker.anyOut()]).toEqual([false, false]);
});

test('a key that is asked for again belongs to the later request, and the earlier one ends without it', () => {
	const { requests, sent, askTogether } = tracker();
	askTogether('ab');
	askTogether('bc');
	// Request 1 has lost b to request 2, so a is its last key.
	requests.answered('a');
	expect(requests.requests().map(({ id, keys }) => [id, ...keys])).toEqual([[2, 'b', 'c']]);
	expect(requests.takeRequest(1)).toBeUndefined();
	expect(requests.takeRequest(2)?.data).toBe('bc');
	expect([requests.outKeys(), sent]).toEqual([[], ['ab1', 'bc2']]);
});

test('a limited request whose key goes to another makes room for the next', () => {
	const { requests, sent, ask, askTogether } = tracker({ limit: 1 });
	ask('ab', true);
	// Takes a from the only limited request, which ends it and lets b go.
	askTogether('a');
	expect(sent).toEqual(['a', 'a2', 'b']);
	requests.forgetWhere(({ data }) => data === 'a');
	expect(requests.outKeys()).toEqual(['b']);
});

test('late requests are given up, and their owner is told', () => {
	const expired = vi.fn();
	const { requests, sent, ask } = tracker({ limit: 1, timeout: 1000, expired });
	ask('ab', true);
	vi.advanceTimersByTime(600);
	ask('c');
	// At 1000 a is due, but the timer runs one millisecond later.
	vi.advanceTimersByTime(400);
	expect(expired).not.toHaveBeenCalled();
	vi.advanceTimersByTime(1);
	expect(expired.mock.lastCall?.[0]).toMatchObject([{ id: 1, limited: true }]);
	expect([requests.isOut('a'), sent]).toEqual([false, ['a', 'c', 'b']]);
	vi.advanceTimersByTime(600);
	expect(expired.mock.lastCall?.[0]).toMatchObject([{ id: 2 }]);
	// Now 2001: b, sent at 1001, is just late, and its timer is due at 2002, so `dropLate` comes
	// first and the owner hears nothing.
	vi.advanceTimersByTime(400);
	expect(requests.dropLate()).toBe(true);
	expect([expired.mock.calls.length, vi.getTimerCount()]).toEqual([2, 0]);
});

test('with the connection every request of every tracker goes, and none is sent in its place', () => {
	const expired = vi.fn();
	const [pages, pictures] = [tracker({ limit: 1, timeout: 10, expired }), tracker()];
	pages.ask('ab', true);
	pictures.ask('x');
	// What waits is cleared first, so the end of a doesn't send b.
	RequestTracker.forgetEverywhere();
	vi.advanceTimersByTime(100);
	expect([pages.sent, RequestTracker.anyOut(), expired.mock.calls]).toEqual([['a'], false, []]);
	pages.ask('b', true);
	expect(pages.sent).toEqual(['a', 'b']);
});
