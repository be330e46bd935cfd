/**
 * Somebody goes through 300 pages. Each frame has to show how far it went. On the way there and back, what the
 * tiles hold has to stay within the limits of the cache, and going on for longer must not add to it.
 */

import type { Bench, Measurement } from './measurement';
import type { Held } from './scrollingPage';

/** The client's limits; one bitmap more is taken in before another is given up. */
const LIMITS = { bitmaps: 501, tiles: 2048, content: 120 * 1024 * 1024 };
/** On a screen that is wide enough for the larger cache. */
const LONG_TEXT = ['long.txt&vector=false', 1280, 800] as const;
const BITMAP_BYTES = 256 * 256 * 4;

export const cache: Measurement = {
	measured: 'largest part of a cache limit that tiles take, while 300 pages pass by and back',
	// What was fetched ahead may be over the limit until the next tiles are decoded.
	limit: 1.05,
	async run(bench) {
		const samples = await turnAllPages(bench);
		const parts = samples.map(({ bitmaps, tiles, content }) =>
			Math.max(bitmaps / LIMITS.bitmaps, tiles / LIMITS.tiles, content / LIMITS.content),
		);
		return Math.max(...parts);
	},
};

export const growth: Measurement = {
	measured: 'memory that tiles hold on the way back through the pages, against the way there',
	limit: 1.05,
	async run(bench) {
		const bytes = (await turnAllPages(bench)).map(({ bitmaps, content }) => bitmaps * BITMAP_BYTES + content);
		const half = bytes.length / 2;
		return Math.max(...bytes.slice(half)) / Math.max(...bytes.slice(0, half));
	},
};

export const frames: Measurement = {
	measured: 'of 100 frames of a scroll through 300 pages, those without a new picture',
	limit: 5,
	async run(bench) {
		return bench.runInPage(await bench.openPage(...LONG_TEXT), 'framesPage');
	},
};

let samples: Promise<Held[]> | undefined;

/** Takes half a minute, so that both measurements share it. */
function turnAllPages(bench: Bench): Promise<Held[]> {
	samples ??= bench.openPage(...LONG_TEXT).then((page) => bench.runInPage<Held[]>(page, 'scrollingPage'));
	return samples;
}
