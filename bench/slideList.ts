/** The list of slides beside a long presentation: it costs no more than beside a short one, nor than its pictures alone. */

import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Measurement } from './measurement';
import type { ListWork } from './slideListPage';

const MANY = 'thousand.slides';
const FEW = 'ten.slides';

/** Into the folder of a server. */
export function writeDecks(storage: string): [many: string, few: string] {
	mkdirSync(storage, { recursive: true });
	for (const [name, count] of [
		[MANY, 1000],
		[FEW, 10],
	] as const) {
		const slides = Array.from({ length: count }, (_, index) => `# Slide ${index + 1}\nWhat it says.`);
		writeFileSync(join(storage, name), slides.join('\n---\n'));
	}
	return [MANY, FEW];
}

function inList(work: ListWork, measured: string, limit: number): Measurement {
	return {
		measured,
		limit,
		async run({ documentServer, openPage, runInPage }) {
			writeDecks((await documentServer()).storage);
			return runInPage(await openPage(MANY, 2000, 800), 'slideListPage', { work, other: FEW });
		},
	};
}

export const slideStep = inList('step', 'a step in the list of 1,000 slides, against one of 10', 1.2);
export const slideDrag = inList(
	'drag',
	'a frame of dragging in the list of 1,000 slides, against the same pictures moved bare',
	1.5,
);
