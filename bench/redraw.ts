/** How long the client takes to paint its whole canvas, against drawing the same tiles and nothing else. */

import type { Measurement } from './measurement';

export const redraw: Measurement = {
	measured: 'redraw of a 1920 by 1080 view, against bare drawImage of the same tiles',
	limit: 1.5,
	async run({ openPage, runInPage }) {
		return runInPage(await openPage('long.txt&vector=false', 1920, 1080), 'redrawPage');
	},
};
