/*
 * Checks that writeCsv gives the same text from its remembered blocks as from scratch, and that
 * readCsv copes with files from other programs.
 */
import { expect, test } from 'vitest';
import { readCsv, writeCsv } from './csv';

test('a long sheet whose rows come, go and change is written as one that is new', () => {
	const empty: string[] = [];
	// Rows 0, 700 and 1400 are one and the same array, so one key among the remembered blocks
	// stands for several places.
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
		// Blocks are remembered by the identity of their row arrays, so a structured clone finds
		// none and is written from scratch.
		expect(write(rows)).toBe(write(structuredClone(rows)));
	}
});

test.each([
	[
		'\ufeffDatum;Zweck;Betrag\r\n17.05.2026;"Brot; Tee";-1.820,00\r\n1.6.2026;5" Rohr;2.345\r\n',
		[
			['Datum', 'Zweck', 'Betrag'],
			['2026-05-17', 'Brot; Tee', '-1820.00'],
			['2026-06-01', '5" Rohr', '2345'],
		],
	],
	[
		'a;b\n1.234;5',
		[
			['a', 'b'],
			['1.234', '5'],
		],
	],
	[
		'a;b,c\n1,2',
		[
			['a;b', 'c'],
			['1', '2'],
		],
	],
	['# Own\na;b', [['a;b']]],
])('%j is read as the program meant it that wrote it', (file, rows) => {
	expect(readCsv(file)[0].rows).toEqual(rows);
});
