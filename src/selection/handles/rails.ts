/** How far a handle may go that an object brings with it. Places are those of the object's unit square. */

import type { XY } from '../../geometry/XY';
import type { HandleRails } from '../../protocol/vectors/pages';

/** `was` is where the handle stands now. */
export function heldOnRails(rails: HandleRails, asked: XY, was: XY): XY {
	return rails.movesAround ? heldAround(rails, asked, was) : heldOnTheAxes(rails, asked, was);
}

function heldOnTheAxes(rails: HandleRails, asked: XY, was: XY): XY {
	const { movesAcross, movesDown, leastAcross, mostAcross, leastDown, mostDown } = rails;
	return {
		x: movesAcross ? between(asked.x, was.x, [leastAcross?.x, mostAcross?.x]) : was.x,
		y: movesDown ? between(asked.y, was.y, [leastDown?.y, mostDown?.y]) : was.y,
	};
}

function heldAround({ around, nearest, furthest }: HandleRails, asked: XY, was: XY): XY {
	const middle = around ?? { x: 0.5, y: 0.5 };
	const from = (place: XY | undefined) => place && Math.hypot(place.x - middle.x, place.y - middle.y);
	const distance = from(asked)!;
	const held = between(distance, from(was)!, [from(nearest), from(furthest)]);
	if (!distance || distance === held) return asked;
	const share = held / distance;
	return { x: middle.x + (asked.x - middle.x) * share, y: middle.y + (asked.y - middle.y) * share };
}

/** A single limit closes the side on which it lies. */
function between(value: number, stands: number, places: readonly (number | undefined)[]): number {
	const limits = places.filter((place) => place !== undefined);
	if (limits.length === 2) return Math.min(Math.max(...limits), Math.max(Math.min(...limits), value));
	return limits.reduce(
		(held, limit) => (limit <= stands ? Math.max(held, limit) : Math.min(held, limit)),
		value,
	);
}
