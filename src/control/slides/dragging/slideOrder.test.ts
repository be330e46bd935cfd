/*
 * Runs eight slides in two sections through both functions, the order of the first feeding the
 * second. Each row names the slides that move, the index they go before and perhaps a section to
 * join.
 */
import { expect, test } from 'vitest';
import { orderAfterMove, sectionsAfterMove } from './slideOrder';

/** Slides 0 and 1 stand before all sections. */
const sections = [
	{ id: 's', name: 'S', startIndex: 2, slideCount: 3 },
	{ id: 't', name: 'T', startIndex: 5, slideCount: 3 },
];

test.each<
	[what: string, moved: number[], before: number, into: number | undefined, order: string, sections: string]
>([
	['within a section', [2, 3], 5, undefined, '01423567', 's2 t5'],
	['to where they are', [2], 3, 0, '01234567', 's2 t5'],
	['above a header', [6], 5, undefined, '01234657', 's2 t6'],
	['below it', [1, 7], 5, 1, '02341756', 's1 t4'],
	['to the front', [4], 0, undefined, '40123567', 's3 t5'],
	['to the end', [0, 3], 8, undefined, '12456703', 's1 t3'],
	['a whole section', [5, 6, 7], 2, 1, '01567234', 't2 s5'],
	['all of a section into another', [2, 3, 4], 8, undefined, '01567234', 't2'],
])('%s', (_what, moved, before, into, expected, starts) => {
	// All indexes have one digit, so the joined order reads unambiguously.
	const order = orderAfterMove(8, moved, before);
	expect(order.join('')).toBe(expected);
	// Without `into` this reads index -1, which is undefined, so the slide before decides.
	const after = sectionsAfterMove(sections, order, moved, sections[into ?? -1]);
	expect(after.map(({ id, startIndex }) => id + startIndex).join(' ')).toBe(starts);
	// The counts must reach the last slide.
	expect(after.at(-1)!.startIndex + after.at(-1)!.slideCount).toBe(8);
});
