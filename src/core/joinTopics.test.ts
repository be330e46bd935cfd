/*
 * Copies topic methods onto a class prototype, where they override inherited members and leave the
 * parent class as it was. A name with two owners throws.
 */
import { expect, test } from 'vitest';
import { addTopics, joinTopics } from './joinTopics';

const doors = { open: () => 'door' };
const windows = { air: () => 'window' };

test('a class gets all members of its topics, and they may override what it inherits', () => {
	class House {
		open() {
			return 'nothing';
		}
	}
	class Villa extends House {}
	addTopics(Villa, joinTopics(doors, windows));
	const villa = new Villa() as Villa & typeof windows;
	expect([villa.open(), villa.air(), new House().open()]).toEqual(['door', 'window', 'nothing']);
});

test('a name owned twice throws', () => {
	expect(() => joinTopics(doors, windows, { air: () => 'pump' })).toThrow('"air"');
	class House {
		open() {}
	}
	expect(() => addTopics(House, joinTopics(windows, doors))).toThrow('House and one of its topics');
	// The clash is over "open", yet "air" hasn't arrived either: every name is checked before the
	// first is copied.
	expect('air' in House.prototype).toBe(false);
});
