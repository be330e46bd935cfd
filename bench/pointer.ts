/** What a move of the mouse over the document costs, with a thousand selections on the page. */

import type { Measurement } from './measurement';

export const pointer: Measurement = {
	measured: 'percent of a frame of 1/60 s that a move of the mouse takes, with 1,000 selections shown',
	limit: 2,
	async run({ openPage, runInPage }) {
		const page = await openPage('long.txt', 1920, 1080);
		await page.locator('#map.initialized').waitFor({ state: 'attached' });
		return runInPage(page, 'pointerPage');
	},
};
