/** Hundreds of comments beside a text: who scrolls may feel only those in sight. */

import type { Measurement } from './measurement';

export const commentFrames: Measurement = {
	measured: 'a frame of scrolling beside 1,000 comments, against one beside 20',
	limit: 1.2,
	async run(bench) {
		return bench.runInPage(await bench.openPage('long.txt', 1280, 800), 'commentsPage');
	},
};
