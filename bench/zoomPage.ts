/** The page's side of the zoom measurement: zooms in the client that runs there. */

import type { AppState } from '../src/core/app';
import { isComplete, nextFrame } from './scrollingPage';

const ROUNDS = 20;

/** How many times as long a frame of a zoom takes as one of rectangles: 1 where neither drops any. */
export async function measure(): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	while (!isComplete(app)) await nextFrame();
	const { sectionContainer } = app;
	const level = app.map.getZoom();
	const ratios: number[] = [];
	// The first two rounds only warm up.
	for (let round = -2; round < ROUNDS; round++) {
		app.zoomControl.zoomTo(round % 2 ? level : level - 3, null, true);
		const zoomed = await timeFrames(() => sectionContainer.isInZoomAnimation());
		while (!isComplete(app)) await nextFrame();

		let left = zoomed.frames;
		const filled = await timeFrames(() => {
			fillWithRectangles(sectionContainer.getContext());
			return --left >= 0;
		});
		sectionContainer.requestReDraw();
		if (round >= 0) ratios.push(zoomed.time / zoomed.frames / (filled.time / filled.frames));
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}

async function timeFrames(goesOn: () => boolean): Promise<{ time: number; frames: number }> {
	const start = await nextFrame();
	let end = start;
	let frames = 0;
	while (goesOn()) {
		end = await nextFrame();
		frames++;
	}
	return { time: end - start, frames };
}

/** As many as a view has tiles. */
function fillWithRectangles(context: CanvasRenderingContext2D): void {
	const { width, height } = context.canvas;
	for (let y = 0; y < height; y += 256) {
		for (let x = 0; x < width; x += 256) {
			context.fillStyle = (x + y) % 512 ? 'white' : 'lightgrey';
			context.fillRect(x, y, 256, 256);
		}
	}
}
