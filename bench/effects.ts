/** Effects on the slides of a show: what moves costs little more than its pictures, and what rests costs nothing. */

import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Bench, Measurement } from './measurement';

const MOVING = 'moving.slides';
const ANIMATED = 'animated.slides';
const PLAIN = 'plain.slides';

const COLUMNS = 10;
const SHAPES = 100;
const SLIDES = 300;

/** All shapes go the same way, for longer than anybody measures. */
function movingShapes(): string {
	// The text object below has id 2, so the shapes take 3 to 102. The effects refer to them by
	// these ids.
	const ids = Array.from({ length: SHAPES }, (_, index) => index + 3);
	const shapes = ids.map((id, index) => {
		// Ten to a row: index 37 is in column 7 and row 3, and so at x = 8900 and y = 2600.
		const [column, row] = [index % COLUMNS, Math.floor(index / COLUMNS)];
		const transform = [1000, 0, 0, 600, 500 + column * 1200, 500 + row * 700];
		return { id, kind: 'shape', shape: 'BasicShapes.ellipse', transform, fill: { color: '#1a73e8' } };
	});
	const points = [
		{ x: 0, y: 0 },
		{ x: 3000, y: 1000 },
	];
	const effects = ids.map((object) => {
		// With 'with' as the start of each, the effects run together, so every frame has all the
		// shapes to move.
		return { object, kind: 'motion', start: 'with', duration: 600, path: [{ closed: false, points }] };
	});
	const lines = (records: object[]) => records.map((record) => JSON.stringify(record)).join('\n');
	return `# Moving\n--- objects\n${lines([{ id: 2, kind: 'text' }, ...shapes])}\n--- effects\n${lines(effects)}`;
}

/**
 * The two decks differ only in the effects block at the end of each slide, so what differs in time
 * comes from the effects.
 */
function longDeck(isAnimated: boolean): string {
	const effects = isAnimated ? '\n--- effects\n{"paragraph":"each","kind":"fly"}' : '';
	const slides = Array.from(
		{ length: SLIDES },
		(_, index) => `# Slide ${index + 1}\nOne point.\nAnother one.\nA third one.\nThe last one.${effects}`,
	);
	return slides.join('\n---\n');
}

/**
 * Writes all three decks, whichever is opened, and does so before the page asks for one.
 * animatedStart needs two of them side by side. An existing folder is no trouble, and decks of an
 * earlier call are overwritten.
 */
async function openDeck({ documentServer, openPage }: Bench, name: string) {
	const { storage } = await documentServer();
	mkdirSync(storage, { recursive: true });
	writeFileSync(join(storage, MOVING), movingShapes());
	writeFileSync(join(storage, ANIMATED), longDeck(true));
	writeFileSync(join(storage, PLAIN), longDeck(false));
	return openPage(name, 1920, 1080);
}

export const effectFrame: Measurement = {
	measured: 'a frame of a show in which 100 shapes move, against the same pictures drawn bare',
	limit: 1.5,
	async run(bench) {
		return bench.runInPage(await openDeck(bench, MOVING), 'effectFramePage');
	},
};

export const animatedStart: Measurement = {
	measured: 'the beginning of a show with 300 slides that have effects, against the same slides without any',
	limit: 1.2,
	async run(bench) {
		// The page is opened with the animated deck. The name of the plain one goes along, and
		// animatedStartPage puts it into the same address to open the second frame.
		return bench.runInPage(await openDeck(bench, ANIMATED), 'animatedStartPage', PLAIN);
	},
};

/**
 * A number of frames and not a ratio as in the two above. It uses the animated deck, so there are
 * effects that could play but wait.
 */
export const restingFrames: Measurement = {
	measured: 'frames that a show draws in two seconds while no effect plays',
	limit: 0,
	async run(bench) {
		return bench.runInPage(await openDeck(bench, ANIMATED), 'restingFramesPage');
	},
};
