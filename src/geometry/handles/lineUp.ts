/** What a box lines up with while it is dragged among others. One axis at a time; the unit is the caller's. */

import type { Range2D } from '../Range2D';

export interface LinedUp {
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

const spanOf = ({ minX, minY, maxX, maxY }: Range2D, isDown: boolean): Span =>
	isDown
		? { start: minY, end: maxY, acrossStart: minX, acrossEnd: maxX }
		: { start: minX, end: maxX, acrossStart: minY, acrossEnd: maxY };

const linesOf = ({ start, end }: Span) => [start, (start + end) / 2, end];

/** Within `reach` a line of the box goes on to one of another box, or the gaps on its sides become the same. */
export function lineUp(
	box: Range2D,
	others: readonly Range2D[],
	reach: number,
	isDown: boolean,
	/** Only these lines of the box count: its start, its middle and its end. */
	moved: readonly [start: boolean, middle: boolean, end: boolean] = [true, true, true],
): LinedUp | undefined {
	const own = spanOf(box, isDown);
	const spans = others.map((other) => spanOf(other, isDown));
	const by = nearest(
		spans.flatMap((other) =>
			linesOf(own).flatMap((line, i) => (moved[i] ? linesOf(other).map((place) => place - line) : [])),
		),
		reach,
	);
	if (by !== undefined) return { by, guides: guidesFor(own, spans, by, moved) };
	const isWhole = moved.every(Boolean) && own.end > own.start && own.acrossEnd > own.acrossStart;
	return isWhole ? evenGaps(own, spans, reach) : undefined;
}

function nearest(ways: readonly number[], reach: number): number | undefined {
	const near = ways.filter((way) => Math.abs(way) <= reach);
	return near.length ? near.reduce((best, way) => (Math.abs(way) < Math.abs(best) ? way : best)) : undefined;
}

/** All that meet there, not only the one that was found. */
function guidesFor(own: Span, others: readonly Span[], by: number, moved: readonly boolean[]): Guide[] {
	const guides = new Map<number, Guide>();
	for (const line of linesOf(own).filter((_, i) => moved[i])) {
		const at = line + by;
		for (const other of others) {
			if (!linesOf(other).some((place) => Math.abs(place - at) < 0.5)) continue;
			const known = guides.get(at) ?? { at, from: own.acrossStart, to: own.acrossEnd };
			const { from, to } = known;
			guides.set(at, {
				at,
				from: Math.min(from, other.acrossStart),
				to: Math.max(to, other.acrossEnd),
			});
		}
	}
	return [...guides.values()];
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
