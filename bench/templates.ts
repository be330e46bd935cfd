/** Whether hundreds of templates show as fast as their pictures and names alone. */

import type { Measurement } from './measurement';

export const templates: Measurement = {
	measured: 'time to show 500 templates, against the same pictures and names on a bare page',
	limit: 1.5,
	async run({ openPage, runInPage }) {
		// Only the desktop app has them.
		const page = await openPage('welcome.txt&app=desktop', 1280, 800);
		await page.waitForSelector('#map.initialized');
		return runInPage(page, 'templatesPage');
	},
};
