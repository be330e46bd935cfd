/** The page's side of the measurement of comments: scrolls past the same few, with many others behind them or none. */

import type { CommentSection } from '../src/control/comments/CommentSection';
import type { AppState } from '../src/core/app';
import type { CommentReport } from '../src/protocol/comments';
import { afterPaint, isComplete, nextFrame } from './scrollingPage';

const [MANY, FEW] = [1000, 20];
/** Over so many pages; the way goes through the first of them. */
const COMMENTED = 100;
const PAGES = 2;
/** Core pixels a frame. */
const STEP = 60;
const ROUNDS = 2;

export async function measure(): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	const list = () => app.sectionContainer.getSectionWithName<CommentSection>('comment list');
	while (!isComplete(app) || !list()?.hasList) await nextFrame();
	const ratios: number[] = [];
	for (let round = 0; round <= ROUNDS; round++) {
		const times = [];
		for (const count of [MANY, FEW]) {
			list()!.importComments(commentsThrough(app).slice(0, count));
			for (let frame = 0; frame < 10; frame++) await nextFrame();
			times.push(await scrollThrough(app));
		}
		// The first round fetches the tiles.
		if (round) ratios.push(times[0] / times[1]);
	}
	return Math.min(...ratios);
}

function commentsThrough(app: AppState): CommentReport[] {
	const height = app.file.pennar.pageRectangleList[COMMENTED][1];
	return Array.from({ length: MANY }, (_, index) => ({
		id: String(index),
		author: 'Ada',
		text: 'What is meant by that?',
		dateTime: '2024-05-01T10:00:00',
		anchorPos: `1800, ${Math.round((height * index) / MANY)}, 2000, 276`,
	}));
}

/** There and back; gives what the page had to do, in ms. */
async function scrollThrough(app: AppState): Promise<number> {
	const { activeLayout } = app.activeDocument;
	const way = PAGES * app.file.pennar.pageRectangleList[0][3] * app.twipsToPixels;
	let time = 0;
	for (const direction of [1, -1]) {
		for (let gone = 0; gone < way; gone += STEP) {
			await nextFrame();
			const start = performance.now();
			activeLayout.scroll(0, direction * STEP);
			app.sectionContainer.redrawNow();
			await afterPaint();
			time += performance.now() - start;
		}
	}
	return time;
}
