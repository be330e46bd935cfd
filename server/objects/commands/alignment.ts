/** Objects in rows and columns. One by itself is aligned on its page, several within the box around them. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import { editObjects, movedBy } from '../editing';
import type { PageObject } from '../PageObject';
import type { ObjectCommand, ObjectCommands, Selected } from './ObjectCommand';

/** Along one way: across or down. */
interface Span {
	/**
	 * The left or upper end; `end` is the right or lower one.
	 */
	start: number;
	end: number;
}

type Way = 'across' | 'down';

const spanOf = ({ minX, maxX, minY, maxY }: Range2D, way: Way): Span =>
	way === 'across' ? { start: minX, end: maxX } : { start: minY, end: maxY };

/** How much of an object lies before the place that is aligned. */
type Part = 0 | 0.5 | 1;
/**
 * In a span from 200 to 600, 0.5 is at 400.
 */
const placeIn = ({ start, end }: Span, part: Part) => start + (end - start) * part;

const align = (way: Way, part: Part): ObjectCommand => ({
	run(selected) {
		const spans = spansOf(selected, way);
		// Objects without a box don't count: if only one of those selected has a box, it is
		// aligned on the page.
		const whole = spans.size > 1 ? wholeOf(spans) : spanOf(wholePage(selected), way);
		// Each goes from its own place to the same place in the whole. For the right side of 0 to
		// 1000, an object from 200 to 500 moves by 1000 - 500.
		move(
			selected,
			way,
			new Map(Array.from(spans, ([object, span]) => [object, placeIn(whole, part) - placeIn(span, part)])),
		);
	},
});

/**
 * From right to left, the page lies on the negative side: a width of 10000 goes from -10000 to 0.
 */
const wholePage = ({ view: { page, isRightToLeft } }: Selected) => {
	const left = isRightToLeft ? -page.width : 0;
	return new Range2D(left, 0, left + page.width, page.height);
};

/** The first and the last one stay. */
const distribute = (way: Way, part: Part | 'distance'): ObjectCommand => ({
	least: 3,
	run(selected) {
		const place = (span: Span) => placeIn(span, part === 'distance' ? 0.5 : part);
		// By where they lie, not in the order of the selection. For equal distances their middles
		// decide.
		const spans = [...spansOf(selected, way)].sort(([, a], [, b]) => place(a) - place(b));
		// `least` counts what is selected, but objects without a box have dropped out here.
		if (spans.length < 3) return;
		const [first, last] = [spans[0][1], spans.at(-1)![1]];
		const steps = spans.length - 1;
		const moves = new Map<PageObject, number>();
		if (part === 'distance') {
			const taken = spans.slice(0, -1).reduce((sum, [, { start, end }]) => sum + end - start, 0);
			// For 0 to 100, 150 to 250 and 500 to 600, 200 are taken before the last start, so the
			// gap is (500 - 200) / 2 = 150, and the second moves to 250. Where there is too little
			// room the gap is negative, and they overlap evenly.
			const gap = (last.start - first.start - taken) / steps;
			let next = first.start;
			for (const [object, { start, end }] of spans) {
				moves.set(object, next - start);
				next += end - start + gap;
			}
		} else {
			// Left sides at 0, 100 and 600 give a step of 300, so the middle one moves by 200.
			const step = (place(last) - place(first)) / steps;
			for (const [i, [object, span]] of spans.entries())
				moves.set(object, place(first) + i * step - place(span));
		}
		move(selected, way, moves);
	},
});

export const alignmentCommands: ObjectCommands = {
	ObjectAlignLeft: align('across', 0),
	AlignCenter: align('across', 0.5),
	ObjectAlignRight: align('across', 1),
	AlignUp: align('down', 0),
	AlignMiddle: align('down', 0.5),
	AlignDown: align('down', 1),

	DistributeHorzLeft: distribute('across', 0),
	DistributeHorzCenter: distribute('across', 0.5),
	DistributeHorzDistance: distribute('across', 'distance'),
	DistributeHorzRight: distribute('across', 1),
	DistributeVertTop: distribute('down', 0),
	DistributeVertCenter: distribute('down', 0.5),
	DistributeVertDistance: distribute('down', 'distance'),
	DistributeVertBottom: distribute('down', 1),
};

function spansOf({ page, objects }: Selected, way: Way): Map<PageObject, Span> {
	const boxes = objects.flatMap((object): [PageObject, Span][] => {
		const box = page.boxOf([object]);
		return box ? [[object, spanOf(box, way)]] : [];
	});
	return new Map(boxes);
}

/**
 * Needs at least one span; of none, the ends would be infinite.
 */
function wholeOf(spans: ReadonlyMap<PageObject, Span>): Span {
	const all = [...spans.values()];
	return { start: Math.min(...all.map(({ start }) => start)), end: Math.max(...all.map(({ end }) => end)) };
}

function move({ view, page }: Selected, way: Way, distances: ReadonlyMap<PageObject, number>): void {
	// Half a unit or less counts as being in place already.
	const moves = [...distances].filter(([, distance]) => Math.abs(distance) > 0.5);
	const changes = moves.flatMap(([object, distance]) =>
		movedBy(
			page,
			[object],
			Matrix2D.IDENTITY.translate(way === 'across' ? distance : 0, way === 'down' ? distance : 0),
		),
	);
	// All objects move in one edit, so they go back together. Where nothing moves, no edit is
	// begun.
	if (changes.length) page.changeAll(editObjects(view), new Map(changes));
}
