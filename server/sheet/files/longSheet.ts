/** Makes the long sample: a sheet of 100,000 rows, the same every time. It can have thousands of comments. */

import { commentOn } from '../../comments/sheetComments';
import type { SheetDocument } from '../SheetDocument';

/**
 * The heading counts as one of them: entries run from 1 to 99,999.
 */
const ROWS = 100_000;
const goods = ['Rope', 'Lamp oil', 'Tar', 'Salted cod', 'Canvas', 'Coal', 'Tea', 'Oranges', 'Nails'];
const ships = ['Aurora', 'Kittiwake', 'Good Intent', 'Marigold', 'Petrel', 'Wanderer', 'Hesper'];

const COMMENTS = 10_000;

export function commentOnRows(document: SheetDocument): void {
	for (let row = 1; row <= COMMENTS; row++) {
		// Row 0 holds the heading, so comments begin at row 1. The remainder spreads them over the
		// six columns.
		commentOn(document, { column: row % 6, row }, 'Hesper', `Who has counted entry ${row}?`);
	}
}

export function writeLongSheet(): string {
	const lines = ['# Cargo', 'Entry,Ship,Goods,Barrels,Price,Total'];
	for (let row = 1; row < ROWS; row++) {
		// Row 1 gives 38 barrels at 18, so its line is 1,Kittiwake,Lamp oil,38,18,684.
		const [barrels, price] = [1 + ((row * 37) % 90), 5 + ((row * 13) % 70)];
		lines.push([row, ships[row % 7], goods[row % 9], barrels, price, barrels * price].join(','));
	}
	return [...lines, '# Ships', 'Ship', ...ships].join('\n');
}
