/*
 * Sets the clock to noon UTC, so the age of each saved time is exact. A time given before the bar
 * is announced yields no text; after that, each of the two `begin()` calls fires one. Moving the
 * clock then shows when the refresh comes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';

beforeEach(() => {
	vi.useFakeTimers({ now: Date.parse('2025-01-31T12:00:00Z') });
});
afterEach(() => {
	vi.useRealTimers();
});

// The second row is 90 seconds old: 1.5 minutes, rounded to 2.
test.each([
	['2025-01-31T11:59:30,000000', /^Last saved: 30/, 6],
	['2025-01-31T11:58:30,000000', /^Last saved: 2/, 60],
	['2025-01-31T09:00:00,000000', /^Last saved: 3/, 60],
	['2025-01-28T09:00:00,000000', /2025/, 60],
	// The server's clock is ahead.
	['2025-01-31T12:00:40,000000', /^Last saved: 0|^Last saved: now/, 6],
])('a save at %s reads %s and is refreshed after %d s', (time, text, seconds) => {
	const { map } = createTestMap();
	const texts: (string | undefined)[] = [];
	map.on('updatemodificationindicator', ({ lastSaved }) => texts.push(lastSaved));
	map.lastSaved.update(time);
	expect(texts).toEqual([]);

	map.fire('modificationindicatorinitialized');
	map.lastSaved.begin();
	// This call has to replace the first one's timer; with both running, the last count would be
	// 4.
	map.lastSaved.begin();
	expect(texts).toEqual([expect.stringMatching(text), expect.stringMatching(text)]);
	vi.advanceTimersByTime(seconds * 1000 - 1);
	expect(texts).toHaveLength(2);
	vi.advanceTimersByTime(1);
	expect(texts).toHaveLength(3);
});
