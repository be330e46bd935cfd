/** How long the client takes to paint its whole canvas, against drawing the same tiles and nothing else. */

import type { Measurement } from './measurement';

export const redraw: Measurement = {
	measured: 'redraw of a 1920 by 1080 view, against bare drawImage of the same tiles',
	limit: 1.5,
	async run({ browser, documentServer, runInPage }) {
		const { address } = await documentServer();
		const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } });
		await page.goto(`${address}/browser/dist/vexa.html?WOPISrc=samples/long.txt`);
		return runInPage(page, 'redrawPage');
	},
};
