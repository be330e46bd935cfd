/**
 * In which order the slides stand. Each has a number between those of its neighbours, so that undoing a move gives a slide its
 * old place back, whatever others have moved since.
 */

import type { Edit } from '../text/TextModel';
import type { Slide } from './Slide';

/** Halving a gap again and again comes to an end. */
const SMALLEST_GAP = 1e-6;

export function byPlace(one: Slide, other: Slide): number {
	return one.place.value - other.place.value;
}

/** Puts slides between two others; without one of these, at that end. `all` has those that are gone, too. */
export function putBetween(
	edit: Edit,
	slides: readonly Slide[],
	before: Slide | undefined,
	after: Slide | undefined,
	all: Slide[],
): void {
	const [start, step] =
		gapBetween(before, after, slides.length) ?? gapInNumbered(all, before, after, slides.length);
	for (const [i, slide] of slides.entries()) slide.place.set(edit, start + (i + 1) * step);
	all.sort(byPlace);
}

function gapInNumbered(
	all: readonly Slide[],
	before: Slide | undefined,
	after: Slide | undefined,
	count: number,
) {
	numberAnew(all);
	return gapBetween(before, after, count)!;
}

function gapBetween(
	before: Slide | undefined,
	after: Slide | undefined,
	count: number,
): [start: number, step: number] | undefined {
	const start = before?.place.value ?? (after?.place.value ?? 0) - count - 1;
	const end = after?.place.value ?? start + count + 1;
	const step = (end - start) / (count + 1);
	return step < SMALLEST_GAP ? undefined : [start, step];
}

/** With the places that slides would come back to. */
function numberAnew(all: readonly Slide[]): void {
	const places = all.flatMap(({ place }) => place.all);
	const ranks = new Map([...new Set(places)].sort((a, b) => a - b).map((place, rank) => [place, rank]));
	for (const { place } of all) place.replaceAll((value) => ranks.get(value)!);
}
