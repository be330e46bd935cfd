/** Which object a press takes hold of, as most lie in others. */

import { partAbove } from '../inPlace/chartParts';
import { selection } from '../selection';
import { MOST_LEVELS, objectOf, parentOf } from './page';
import { placeOf } from './places';

/** What people are in: what a press meets there comes before all others. Nothing on the page itself. */
export function editedPart(): number | undefined {
	const place = placeOf(selection.selectedObjectIDs);
	switch (place.kind) {
		case 'inPlace':
			return place.object;
		case 'scene':
			return place.scene;
		case 'page':
			return undefined;
		default:
			return place.group;
	}
}

/** The outermost group above the object that lies in `standingIn` itself, or on the page. */
export function outermostOf(objectId: number, standingIn?: number): number {
	const part = chartPartOf(objectId, standingIn);
	if (part !== undefined) return part;
	let at = objectId;
	for (let steps = 0; at !== standingIn && steps < MOST_LEVELS; steps++) {
		const parent = parentOf(at);
		if (!parent || parent === standingIn) break;
		at = parent;
	}
	return at;
}

/** In the chart that is open in its place: the bars of a series are reached by a second press. */
export function chartPartOf(objectId: number, standingIn?: number): number | undefined {
	const place = placeOf(selection.selectedObjectIDs);
	if (standingIn === undefined || place.kind !== 'inPlace' || place.object !== standingIn) return undefined;
	let part = objectOf(objectId)?.chartPart ? objectId : partAbove(objectId);
	if (part === undefined) return undefined;
	if (objectOf(part)?.chartPart?.pressTakesHolder) part = partAbove(part) ?? part;
	if (!objectOf(part)?.chartPart?.multiClick) return part;
	const holder = partAbove(part);
	if (holder === undefined) return part;
	const isReached = selection.selectedObjectIDs.some(
		(id) => id === holder || (objectOf(id)?.chartPart?.multiClick && partAbove(id) === holder),
	);
	return isReached ? part : holder;
}

/** What the outline under the pointer shows. */
export function whatAPressTakes(objectId: number): number {
	const place = placeOf(selection.selectedObjectIDs);
	return (place.kind === 'inPlace' && chartPartOf(objectId, place.object)) || objectId;
}
