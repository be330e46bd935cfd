/*
 * Writes the same rows after each change and compares the result with that for a deep copy, whose
 * arrays are all new. The changes add up, and several rows share one empty array, so identity
 * mustn't affect the output.
 */
import { expect, test } from 'vitest';
import { writeCsv } from './csv';

test('a long sheet whose rows come, go and change is written as one that is new', () => {
	const empty: string[] = [];
	const rows = Array.from({ length: 1800 }, (_, row) => (row % 700 ? [String(row), 'a,b'] : empty));
	const write = (written: string[][]) => writeCsv([{ name: 'Long', rows: written }]);
	const changes = [
		() => rows.splice(3, 0, ['new']),
		() => rows.splice(1, 1),
		() => rows.splice(501, 1, ['changed']),
		() => rows.splice(400, 900),
		() => rows.unshift(empty, empty),
		() => rows.reverse(),
	];
	for (const change of changes) {
		write(rows);
		change();
		expect(write(rows)).toBe(write(structuredClone(rows)));
	}
});
