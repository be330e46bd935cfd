/** Whether a long conversation with the assistant takes an answer as fast as a short one. */

import type { Measurement } from './measurement';

export const answer: Measurement = {
	measured: 'an answer of the assistant in a conversation of 300 messages, against one in 3',
	limit: 1.2,
	async run({ openPage, runInPage }) {
		const page = await openPage('welcome.txt', 1280, 800);
		await page.waitForSelector('#map.initialized');
		return runInPage(page, 'assistantPage');
	},
};
