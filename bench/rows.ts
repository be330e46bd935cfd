/** Whether a sheet scrolls as fast at its end as at its beginning. */

import type { Measurement } from './measurement';

export const rows: Measurement = {
	measured: 'time of a frame of scrolling at row 100,000 of a sheet, against one at row 100',
	limit: 1.2,
	async run({ browser, documentServer, runInPage }) {
		const { address } = await documentServer();
		const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
		await page.goto(`${address}/browser/dist/vexa.html?WOPISrc=samples/long-sheet.csv`);
		return runInPage(page, 'rowsPage');
	},
};
