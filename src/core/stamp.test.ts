/*
 * Ids go by object identity: asking again returns the first number, another object gets another.
 */
import { expect, test } from 'vitest';
import { stamp } from './stamp';

test('an object keeps its stamp, and no two share one', () => {
	const element = document.createElement('div');
	expect(stamp(element)).toBe(stamp(element));
	expect(stamp({})).not.toBe(stamp(element));
});
