/*
 * Checks how texts given in a row are continued on both sides. A case holds the texts joined by
 * commas, a language, and what stands before the first and at the two places behind the last.
 * Undefined is for texts that have no series.
 */
import { expect, test } from 'vitest';
import { seriesOf } from './series';

test.each([
	['5', '', undefined],
	['1,3', '', '-1 5 7'],
	['0.1,0.2', '', '0 0.3 0.4'],
	['1,2,4', '', undefined],
	['2026-12-31', '', '2026-12-30 2027-01-01 2027-01-02'],
	['2026-05-01,2026-05-08', '', '2026-04-24 2026-05-15 2026-05-22'],
	['2026-01-31,2026-03-31', '', '2025-11-30 2026-05-31 2026-07-31'],
	['November', '', 'October December January'],
	['MAY', 'de', 'APRIL JUNE JULY'],
	['Apr,May', '', 'Mar Jun Jul'],
	['Fri,Mon', '', 'Tue Thu Sun'],
	['Freitag', 'de', 'Donnerstag Samstag Sonntag'],
	['Janvier', 'fr', 'Décembre Février Mars'],
	['Item 1', '', 'Item 0 Item 2 Item 3'],
	['A009,A011', '', 'A007 A013 A015'],
	['10:30', '', undefined],
	['8:30,9:15', '', '7:45 10:00 10:45'],
	['22:00,23:00', '', '21:00 0:00 1:00'],
	['11:15 AM,12:15 PM', '', '10:15 AM 1:15 PM 2:15 PM'],
	['24:00,25:00', '', undefined],
	['Tea', '', undefined],
	['', '', undefined],
])('%s in "%s" goes on: %s', (texts, language, expected) => {
	const given = texts.split(',');
	const series = seriesOf(given, language);
	// For one text the places are -1, 1 and 2; for two they are -1, 2 and 3.
	expect(series && [-1, given.length, given.length + 1].map(series).join(' ')).toBe(expected);
});
