/**
 * What it costs to select and to drag an object of a slide: the same with a thousand objects around it as with ten, little
 * more than to draw what changes, and one message.
 */

import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import type { Bench, Measurement } from './measurement';
import { OBJECT, TEXT, type What } from './objectsPage';

const DECK = 'objects.slides';
/** Those around it lie side by side, each smaller than a letter. */
const COLUMNS = 50;

export const objectClick: Measurement = {
	measured: 'selecting an object by a click on a slide with 1,000 of them, against one with 10',
	limit: 1.2,
	run: (bench) => measureOnSlides(bench, 'click'),
};

export const objectDrag: Measurement = {
	measured: 'a frame of dragging an object on a slide with 1,000 of them, against one with 10',
	limit: 1.2,
	run: (bench) => measureOnSlides(bench, 'drag'),
};

export const objectFrame: Measurement = {
	measured: 'a frame of dragging an object, against the same picture drawn bare',
	limit: 1.5,
	run: (bench) => measureOnSlides(bench, 'bare'),
};

export const objectMessages: Measurement = {
	measured: 'messages sent for a click on an object, or for a whole drag',
	limit: 1,
	run: (bench) => measureOnSlides(bench, 'messages'),
};

async function measureOnSlides(bench: Bench, what: What): Promise<number> {
	return bench.runInPage(await openSlides(bench), 'objectsPage', what);
}

/** The first slide has ten objects, the second a thousand, and both have the same one to take hold of. */
async function openSlides(bench: Bench): Promise<Page> {
	const { storage } = await bench.documentServer();
	mkdirSync(storage, { recursive: true });
	writeFileSync(join(storage, DECK), [10, 1000].map(writeSlide).join('---\n'));
	return bench.openPage(DECK, 1920, 1080);
}

function writeSlide(count: number, at: number): string {
	const id = 2 + at * 1000;
	const { x, y, width, height } = OBJECT;
	const fill = { color: '#729fcf' };
	const objects = [
		{ id, kind: 'text', transform: [3000, 0, 0, 1000, 900, 400] },
		...Array.from({ length: count - 2 }, (_, index) => {
			const place = [300 + 300 * (index % COLUMNS), 4000 + 220 * Math.floor(index / COLUMNS)];
			return { id: id + 2 + index, kind: 'shape', transform: [200, 0, 0, 150, ...place], fill };
		}),
		{ id: id + 1, kind: 'shape', transform: [width, 0, 0, height, x, y], fill, text: { paragraphs: [TEXT] } },
	];
	return `# ${count}\n--- objects\n${objects.map((object) => `${JSON.stringify(object)}\n`).join('')}`;
}
