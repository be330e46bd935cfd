/** How long a frame of a 3D scene takes in which something turns, against the same triangles drawn by the bare GPU. */

import type { Measurement } from './measurement';

export const scene: Measurement = {
	measured: 'drawing a slide with a 3D scene of 40 objects that turns, against the same triangles drawn bare',
	limit: 1.5,
	async run({ browser, runInPage }) {
		return runInPage(await browser.newPage(), 'scenePage');
	},
};
