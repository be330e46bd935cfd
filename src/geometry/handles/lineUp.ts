/** What a box lines up with while it is dragged among others. One axis at a time; the unit is the caller's. */

import type { Range2D } from '../Range2D';

interface LinedUp {
	/** How much further the box goes. */
	by: number;
	/** Lines across the axis that show why: at a place of it, from one end to the other. */
	guides: readonly Guide[];
}

export interface Guide {
	at: number;
	from: number;
	to: number;
	/** Along the axis: the same gap on both sides of something. */
	isGap?: boolean;
}

/** A box along the axis that is looked at, and across it. */
interface Span {
	start: number;
	end: number;
	acrossStart: number;
	acrossEnd: number;
}

/** Lines that are closer together count as one. */
const SAME = 0.5;

const spanOf = ({ minX, minY, maxX, maxY }: Range2D, isDown: boolean): Span =>
	isDown
		? { start: minY, end: maxY, acrossStart: minX, acrossEnd: maxX }
		: { start: minX, end: maxX, acrossStart: minY, acrossEnd: maxY };

const linesOf = ({ start, end }: Span) => [start, (start + end) / 2, end];

/** The boxes among which one is dragged, by their places along an axis. Made once for a drag, and asked at each of its moves. */
export class StandingBoxes {
	readonly spans: readonly Span[];
	/** Of all of them, in their order. */
	private readonly lines: readonly { place: number; span: Span }[];

	constructor(boxes: readonly Range2D[], isDown: boolean) {
		this.spans = boxes.map((box) => spanOf(box, isDown));
		this.lines = this.spans
			.flatMap((span) => linesOf(span).map((place) => ({ place, span })))
			.sort((a, b) => a.place - b.place);
	}

	/** How far the nearest line is from a place. */
	wayFrom(place: number): number {
		const at = this.indexFrom(place);
		const [before, behind] = [at - 1, at].map((index) => (this.lines[index]?.place ?? Infinity) - place);
		return Math.abs(before) < Math.abs(behind) ? before : behind;
	}

	/** Those with a line at the place. */
	*at(place: number): Generator<Span> {
		for (let at = this.indexFrom(place - SAME); this.lines[at]?.place < place + SAME; at++) {
			yield this.lines[at].span;
		}
	}

	/** Of the first line that doesn't lie before the place. */
	private indexFrom(place: number): number {
		let [start, end] = [0, this.lines.length];
		while (start < end) {
			const middle = (start + end) >> 1;
			if (this.lines[middle].place < place) start = middle + 1;
			else end = middle;
		}
		return start;
	}
}

/** Within `reach` a line of the box goes on to one of another box, or the gaps on its sides become the same. */
export function lineUp(
	box: Range2D,
	others: StandingBoxes,
	reach: number,
	isDown: boolean,
	/** Only these lines of the box count: its start, its middle and its end. */
	moved: readonly [start: boolean, middle: boolean, end: boolean] = [true, true, true],
): LinedUp | undefined {
	const own = spanOf(box, isDown);
	const lines = linesOf(own).filter((_, i) => moved[i]);
	const by = nearest(
		lines.map((line) => others.wayFrom(line)),
		reach,
	);
	if (by !== undefined) return { by, guides: guidesFor(own, lines, others, by) };
	const isWhole = moved.every(Boolean) && own.end > own.start && own.acrossEnd > own.acrossStart;
	return isWhole ? evenGaps(own, others.spans, reach) : undefined;
}

function nearest(ways: readonly number[], reach: number): number | undefined {
	const near = ways.filter((way) => Math.abs(way) <= reach);
	return near.length ? near.reduce((best, way) => (Math.abs(way) < Math.abs(best) ? way : best)) : undefined;
}

/** All that meet there, not only the one that was found. */
function guidesFor(own: Span, lines: readonly number[], others: StandingBoxes, by: number): Guide[] {
	return lines.flatMap((line) => {
		const at = line + by;
		const met = [...others.at(at)];
		if (!met.length) return [];
		const from = Math.min(own.acrossStart, ...met.map(({ acrossStart }) => acrossStart));
		const to = Math.max(own.acrossEnd, ...met.map(({ acrossEnd }) => acrossEnd));
		return [{ at, from, to }];
	});
}

/** Between two neighbours in the middle, or as far behind one as that is behind the next. */
function evenGaps(own: Span, others: readonly Span[], reach: number): LinedUp | undefined {
	const beside = others.filter(
		({ acrossStart, acrossEnd }) => acrossStart < own.acrossEnd && acrossEnd > own.acrossStart,
	);
	const before = beside.filter(({ end }) => end <= own.start + reach).sort((a, b) => b.end - a.end);
	const after = beside.filter(({ start }) => start >= own.end - reach).sort((a, b) => a.start - b.start);
	const length = own.end - own.start;
	const places: number[] = [];
	if (before[0] && after[0]) places.push((before[0].end + after[0].start - length) / 2);
	if (before[1]) places.push(before[0].end + (before[0].start - before[1].end));
	if (after[1]) places.push(after[0].start - (after[1].start - after[0].end) - length);
	const by = nearest(
		places.map((place) => place - own.start),
		reach,
	);
	if (by === undefined) return undefined;
	const at = (own.acrossStart + own.acrossEnd) / 2;
	const [start, end] = [own.start + by, own.end + by];
	const gaps: [number, number][] = [];
	if (before[0]) gaps.push([before[0].end, start]);
	if (after[0]) gaps.push([end, after[0].start]);
	return { by, guides: gaps.map(([from, to]) => ({ at, from, to, isGap: true })) };
}
