/** How smoothly the view zooms, against plain drawing on a canvas of the same size. */

import type { Measurement } from './measurement';

export const zoom: Measurement = {
	measured: 'time of a frame of an animated zoom, against one that fills the same canvas with rectangles',
	limit: 1.5,
	async run({ browser, documentServer, runInPage }) {
		const { address } = await documentServer();
		const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
		await page.goto(`${address}/browser/dist/vexa.html?WOPISrc=samples/long.txt`);
		return runInPage(page, 'zoomPage');
	},
};
