/**
 * In which order slides and sheets stand, and the effects on a slide. Each has a number between those of its neighbours,
 * so that undoing a move gives it its old place back, whatever others have moved since.
 */

import type { Edit } from './edits';
import { Undoable } from './Undoable';

let latest = 0;

export class Place extends Undoable<number> {
	/** An undo may bring two to the same place: there the older one comes first, whoever has done what last. */
	readonly made = ++latest;
}

export interface InOrder {
	readonly place: Place;
}

/** Halving a gap again and again comes to an end. */
const SMALLEST_GAP = 1e-6;

export function byPlace(one: InOrder, other: InOrder): number {
	return one.place.value - other.place.value || one.place.made - other.place.made;
}

/** Puts some between two others; without one of these, at that end. `all` has those that are gone, too. */
export function putBetween(
	edit: Edit,
	moved: readonly InOrder[],
	before: InOrder | undefined,
	after: InOrder | undefined,
	all: InOrder[],
): void {
	const [start, step] =
		gapBetween(before, after, moved.length) ?? gapInNumbered(all, before, after, moved.length);
	for (const [i, one] of moved.entries()) one.place.set(edit, start + (i + 1) * step);
	all.sort(byPlace);
}

function gapInNumbered(
	all: readonly InOrder[],
	before: InOrder | undefined,
	after: InOrder | undefined,
	count: number,
) {
	numberAnew(all);
	return gapBetween(before, after, count)!;
}

function gapBetween(
	before: InOrder | undefined,
	after: InOrder | undefined,
	count: number,
): [start: number, step: number] | undefined {
	const start = before?.place.value ?? (after?.place.value ?? 0) - count - 1;
	const end = after?.place.value ?? start + count + 1;
	const step = (end - start) / (count + 1);
	return step < SMALLEST_GAP ? undefined : [start, step];
}

/** With the places that they would come back to. Two that an undo has brought to the same one get places of their own. */
function numberAnew(all: readonly InOrder[]): void {
	const places = all.flatMap(({ place }) => [...new Set(place.all)].map((value) => ({ place, value })));
	places.sort((one, other) => one.value - other.value || one.place.made - other.place.made);
	const ranks = new Map(all.map(({ place }) => [place, new Map<number, number>()]));
	for (const [rank, { place, value }] of places.entries()) ranks.get(place)!.set(value, rank);
	for (const { place } of all) place.replaceAll((value) => ranks.get(place)!.get(value)!);
}
