/*
 * Watching returns the record itself, or on request a proxy that logs each assignment and passes
 * it on.
 */
import { expect, test, vi } from 'vitest';
import { watchWrites } from './watchWrites';

test('writes are logged by name when somebody wants to know, and cost nothing else', () => {
	const log = vi.spyOn(console, 'log').mockReturnValue();
	const record = { modified: false, cursor: { visible: false } };
	expect(watchWrites(record)).toBe(record);
	const watched = watchWrites(record, true);
	watched.modified = true;
	watched.cursor.visible = true;
	expect(record).toEqual({ modified: true, cursor: { visible: true } });
	// The write to "visible" is missing: reading "cursor" yields the plain inner object, which no
	// proxy covers.
	expect(log.mock.calls).toEqual([['window.app property changed: modified', true]]);
});
