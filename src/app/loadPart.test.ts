/*
 * Checks how often `loadPart` asks for a part and when it tells the user, with fake timers to skip
 * its waits. Three waits allow four tries, so three failures still end well and a fourth brings
 * the one notice.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../test/testMap';
import { app } from '../core/app';
import { loadPart } from './loadPart';

afterEach(() => {
	vi.useRealTimers();
});

test.each([
	[1, 'loaded', 0],
	[3, 'loaded', 0],
	[4, 'failed', 1],
])('a part that fails %i times is %s', async (failures, outcome, told) => {
	const { notices } = createTestMap();
	vi.spyOn(app.console, 'warn').mockReturnValue();
	vi.useFakeTimers();
	const load = vi.fn(async () => 'loaded');
	for (let i = 0; i < failures; i++) load.mockRejectedValueOnce(new TypeError('offline'));
	const part = loadPart(load).catch(() => 'failed');
	await vi.runAllTimersAsync();
	expect(await part).toBe(outcome);
	expect(notices).toHaveLength(told);
});
