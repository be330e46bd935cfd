import { expect, test } from 'vitest';
import { findChange } from './textChange';

test.each([
	['', 'a', 0, 'a'],
	['helo', 'hello', 1, 'lo'],
	['ab', 'a', 1, ''],
	['かn', 'かに', 1, 'に'],
	// Whole characters, however many units they have and wherever those differ.
	['a👍', 'a👎', 1, '👎'],
	['👩‍👩‍👧x', '👩‍👩‍👦x', 2, '👩‍👩‍👦x'],
	['e', 'e\u0301', 0, '\u0301'],
	['e\u0301', 'e', 1, 'e'],
	['🇫🇷🇩', '🇫🇷🇩🇪', 0, '🇪'],
])('from "%s" to "%s"', (before, after, removed, inserted) => {
	expect(findChange(before, after)).toEqual({ removed, inserted });
});
