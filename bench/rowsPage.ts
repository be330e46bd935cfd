/** The page's side of the measurement of rows: scrolls at two places of the sheet in turns. */

import type { ScrollSection } from '../src/canvas/sections/scrolling/ScrollSection';
import type { AppState } from '../src/core/app';
import { isComplete, nextFrame } from './scrollingPage';

const ROWS = 100_000;
/** Core pixels: a tile's side, and the way between two frames. */
const TILE = 256;
const STEP = 40;
const ROUNDS = 20;
const FRAMES = 50;

/** How many times as long a frame takes at the end of the sheet as at its beginning. */
export async function measure(): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	while (!isComplete(app)) await nextFrame();
	const { sectionContainer } = app;
	const scroll = sectionContainer.getSectionWithName<ScrollSection>('scroll')!;
	const context = sectionContainer.getContext();
	const rowHeight = app.tavlo.cellCursor.rectangle.pHeight;

	const timeAt = async (row: number) => {
		// Both places show the same number of tiles.
		const y = Math.round((row * rowHeight) / TILE) * TILE;
		scroll.onScrollTo({ x: 0, y });
		do await nextFrame();
		while (!isComplete(app));
		const start = performance.now();
		for (let frame = 1; frame <= FRAMES; frame++) {
			scroll.onScrollTo({ x: 0, y: y + (frame % 2) * STEP });
			sectionContainer.redrawNow();
			// Drawing is only noted down until somebody wants to see it.
			context.getImageData(0, 0, 1, 1);
		}
		return performance.now() - start;
	};
	const ratios: number[] = [];
	// The first two rounds only warm up.
	for (let round = -2; round < ROUNDS; round++) {
		const ratio = (await timeAt(ROWS - 100)) / (await timeAt(100));
		if (round >= 0) ratios.push(ratio);
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}
