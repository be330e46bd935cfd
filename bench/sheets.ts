/**
 * What people do far down a long sheet, against the same near its top. Each row has another height than its
 * neighbours, and the first ones stay in place.
 */

import type { Measurement } from './measurement';
import type { SheetWork } from './sheetsPage';

const TILES = 'long-sheet.csv&vector=false';

function farDown(work: SheetWork, what: string, document = 'long-sheet.csv'): Measurement {
	return {
		measured: `${what} at row 90,000, against row 100`,
		limit: 1.1,
		async run({ openPage, runInPage }) {
			return runInPage(await openPage(document, 1280, 800), 'sheetsPage', work);
		},
	};
}

export const cellStep = farDown('step', 'a step of the cell cursor');
export const sheetFrame = farDown('scroll', 'a frame of scrolling, from tiles,', TILES);
export const drawnSheetFrame = farDown('scroll', 'a frame of scrolling');
export const sheetZoom = farDown('zoom', 'a zoom, from tiles,', TILES);
