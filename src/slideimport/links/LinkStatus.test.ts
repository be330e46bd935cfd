/*
 * Checks pairs of times both ways: those that count as the same must not be outdated, the others
 * must, and an empty current time makes nothing outdated.
 */
import { expect, test } from 'vitest';
import { LinkStatus } from './LinkStatus';

// A side in whole seconds makes both compare by seconds.
test.each([
	['2025-01-31T10:00:00Z', '2025-01-31T10:00:00.987654Z', true],
	['2025-01-31T10:00:00.12Z', '2025-01-31T10:00:00.1204Z', true],
	['2025-01-31T10:00:00.120Z', '2025-01-31T10:00:00.121Z', false],
	['2025-01-31T12:00:00+0200', '2025-01-31T10:00:00', true],
	['2025-01-31T12:00:00+02:00', '2025-01-31T10:00:01Z', false],
	['2025-01-31t10:00:00Z', '2025-01-31T10:00:00Z', false],
	['2025-01-31T10:00', '2025-01-31T10:00', true],
	['yesterday', 'today', false],
])('%s and %s are the same time: %s', (a, b, isSame) => {
	expect(LinkStatus.sameTime(a, b)).toBe(isSame);
	expect(LinkStatus.isOutdated(a, b)).toBe(!isSame);
	expect(LinkStatus.isOutdated(a, '')).toBe(false);
});
