/**
 * What a chart consists of while it is open in its place: which of its parts are selected by themselves, and how keys
 * lead from one to the other.
 */

import type { ChartKeys } from '../../protocol/vectors/pages';
import { currentPart, entriesOf, heldBy, MOST_LEVELS, objectOf, parentOf } from '../objects/page';
import { selection } from '../selection';

/** A shape that somebody has drawn onto the chart counts, but not the groups that hold its parts. */
export function isAPart(objectId: number, chart: number): boolean {
	if (objectId === chart) return false;
	if (objectOf(objectId)?.chartPart) return true;
	return parentOf(objectId) === chart && !holdsParts(objectId);
}

function holdsParts(objectId: number, depth = 0): boolean {
	return heldBy(objectId).some(
		(id) => objectOf(id)?.chartPart || (depth < MOST_LEVELS && holdsParts(id, depth + 1)),
	);
}

/** The nearest part that holds the object. */
export function partAbove(objectId: number): number | undefined {
	let at = parentOf(objectId);
	for (let steps = 0; at && steps < MOST_LEVELS; steps++) {
		if (objectOf(at)?.chartPart) return at;
		at = parentOf(at);
	}
	return undefined;
}

/** The ways from the one part that is selected. */
export function keysOf(): ChartKeys | undefined {
	const [part, ...others] = selection.selectedObjectIDs;
	if (part === undefined || others.length) return undefined;
	return objectOf(part)?.chartKeys ?? keysAmongItsSiblings(part);
}

function keysAmongItsSiblings(part: number): ChartKeys | undefined {
	const above = partAbove(part);
	if (above === undefined) return undefined;
	const siblings = partsUnder(above);
	const at = siblings.indexOf(part);
	if (at < 0) return undefined;
	return { next: siblings.at((at + 1) % siblings.length), previous: siblings.at(at - 1), outside: above };
}

const partsUnder = (holder: number) => allParts().filter((id) => partAbove(id) === holder);

function allParts(): number[] {
	const data = currentPart();
	return data ? entriesOf(data).flatMap(({ id, chartPart }) => (chartPart ? [id] : [])) : [];
}

/** Where the way through the chart begins. */
export function firstPart(): number | undefined {
	const data = currentPart();
	return data && entriesOf(data).find(({ chartKeys }) => chartKeys?.first)?.id;
}

export function firstPartHeld(): number | undefined {
	const [part, ...others] = selection.selectedObjectIDs;
	return part === undefined || others.length ? undefined : partsUnder(part)[0];
}
