/** How fast a show gets from slide to slide, against the same pictures drawn by the bare graphics card. */

import type { Measurement } from './measurement';

export const showStep: Measurement = {
	measured: 'the step to the next slide of a show, against its finished picture drawn bare',
	limit: 1.5,
	async run({ openPage, runInPage }) {
		return runInPage(await openPage('shapes.slides', 1920, 1080), 'showStepPage');
	},
};

export const transitionFrame: Measurement = {
	measured: 'a frame of a fade and one of a turning cube, against the same pictures and meshes drawn bare',
	limit: 1.2,
	async run({ browser, runInPage }) {
		return runInPage(await browser.newPage(), 'transitionPage');
	},
};
