/*
 * Opens a deck and lets creatingPage compare the client's frames of dragging out a shape with bare
 * ones.
 */
import type { Measurement } from './measurement';

export const shapeFrame: Measurement = {
	measured: 'a frame of dragging out a shape, against the same picture drawn bare',
	limit: 1.5,
	async run(bench) {
		return bench.runInPage(await bench.openPage('shapes.slides', 1280, 800), 'creatingPage');
	},
};
