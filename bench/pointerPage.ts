/** The page's side of the pointer measurement: moves the mouse in the client that runs there. */

import type { AppState } from '../src/core/app';
import { isComplete, nextFrame } from './scrollingPage';

const SELECTIONS = 1000;
const FRAMES = 100;
/**
 * Moves are timed 20 at a time and divided afterwards, as a single one may be too short for the
 * clock of a page.
 */
const MOVES = 20;
const FRAME_TIME = 1000 / 60;

export async function measure(): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	while (!isComplete(app)) await nextFrame();
	const { map, activeDocument } = app;
	const [person] = map._viewInfo.values();
	// Each selection belongs to a view of its own, a copy of an existing one with an id from
	// 10,000 to 10,999. They lie along a diagonal, from 1500 to 11,490.
	for (let number = 0; number < SELECTIONS; number++) {
		const id = 10_000 + number;
		map._viewInfo.set(id, { ...person, id });
		const place = 1500 + 10 * number;
		activeDocument.getView(id).updateSelectionRawData(0, 0, [[place, place, 500, 250]]);
	}
	const { canvas } = app.sectionContainer;
	const times: number[] = [];
	for (let frame = 0; frame < FRAMES; frame++) {
		await nextFrame();
		const start = performance.now();
		for (let move = 0; move < MOVES; move++) {
			const [clientX, clientY] = [300 + 7 * move + frame, 300 + 5 * move];
			// Listeners run before `dispatchEvent` returns, so their work is counted; what they
			// put off until the next frame is not.
			canvas.dispatchEvent(new MouseEvent('mousemove', { clientX, clientY, bubbles: true }));
		}
		times.push((performance.now() - start) / MOVES);
	}
	// The middle time as a share of 16.7 ms: a move of 0.1 ms gives 0.6 percent.
	return (100 * times.toSorted((a, b) => a - b)[FRAMES >> 1]) / FRAME_TIME;
}
