/** Whether a view of thousands of pictures opens as fast as the browser shows its elements. */

import type { Measurement } from './measurement';

export const iconView: Measurement = {
	measured: 'time to open a window with 10,000 symbols, against a grid of the same elements made bare',
	limit: 1.5,
	async run({ openPage, runInPage }) {
		const page = await openPage('welcome.txt', 1280, 800);
		await page.waitForSelector('#map.initialized');
		return runInPage(page, 'iconViewPage');
	},
};
