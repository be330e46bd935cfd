/*
 * Moves the keyboard one step around rings built from a string, one fake region per letter, and
 * checks which letter holds it afterwards. An empty start means that no region has it yet.
 */
import { expect, test } from 'vitest';
import { type FocusRegion, focusRegion } from './focusRing';

/** Regions by letter: a small one refuses the keyboard, "-" isn't there. */
test.each([
	['ABC', 'A', 1, 'B'],
	['ABC', 'C', 1, 'A'],
	['ABC', 'A', -1, 'C'],
	['A-bC', 'A', 1, 'C'],
	['ABC', '', 1, 'A'],
	['ABC', '', -1, 'C'],
	['Abc', 'A', 1, 'A'],
	['A', 'A', -1, 'A'],
	['', '', 1, ''],
] as const)('in %s, the keyboard goes from "%s" by %i to "%s"', (names, from, direction, to) => {
	let focused: string = from;
	const ring = [...names].map(
		(name): FocusRegion => ({
			available: () => name !== '-',
			hasFocus: () => name === focused,
			focus() {
				// "-" equals its own upper case, so only available() keeps it out.
				const takes = name === name.toUpperCase();
				if (takes) focused = name;
				return takes;
			},
		}),
	);
	focusRegion(direction, ring);
	expect(focused).toBe(to);
});
