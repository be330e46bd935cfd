/** Whether a sheet scrolls as fast at its end as at its beginning. */

import type { Measurement } from './measurement';

export const rows: Measurement = {
	measured: 'time of a frame of scrolling at row 100,000 of a sheet, against one at row 100, from tiles',
	limit: 1.2,
	async run({ openPage, runInPage }) {
		return runInPage(await openPage('long-sheet.csv&vector=false', 1280, 800), 'rowsPage');
	},
};
