/** How long a slide full of objects takes to draw, against the same paths and texts and nothing else. */

import type { Measurement } from './measurement';

export const slide: Measurement = {
	measured: 'drawing a slide of 500 shapes and 500 runs of text, against the same paths and texts drawn bare',
	limit: 1.5,
	async run({ browser, runInPage }) {
		return runInPage(await browser.newPage(), 'slidePage');
	},
};
