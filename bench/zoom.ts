/** How smoothly the view zooms, against plain drawing on a canvas of the same size. */

import type { Measurement } from './measurement';

export const zoom: Measurement = {
	measured: 'time of a frame of an animated zoom, against one that fills the same canvas with rectangles',
	limit: 1.5,
	async run({ openPage, runInPage }) {
		return runInPage(await openPage('long.txt', 1280, 800), 'zoomPage');
	},
};
