/** How a square is scaled by one of its handles, whatever way it is turned, slanted or mirrored. */

import { Matrix2D } from '../Matrix2D';
import type { XY } from '../XY';

interface Scaling {
	/** The larger factor counts for both sides. */
	keepsRatio?: boolean;
	/** No side gets shorter. */
	least?: number;
}

/**
 * The change that takes the handle to a point. `square` maps the unit square onto the object, and `place` is the handle's
 * on it: what faces the handle stays.
 */
export function scaledByHandle(
	square: Matrix2D,
	place: XY,
	to: XY,
	{ keepsRatio = false, least = 0 }: Scaling = {},
): Matrix2D | undefined {
	const solid = withoutFlatSides(square);
	const inverse = solid.invert();
	if (!inverse) return undefined;
	const asked = inverse.apply(to.x, to.y);
	const fixed = { x: 1 - place.x, y: 1 - place.y };
	const isMoved = { x: place.x !== 0.5, y: place.y !== 0.5 };
	let x = isMoved.x ? (asked.x - fixed.x) / (place.x - fixed.x) : 1;
	let y = isMoved.y ? (asked.y - fixed.y) / (place.y - fixed.y) : 1;
	if (keepsRatio) {
		const factors = [isMoved.x && x, isMoved.y && y].filter((factor) => factor !== false);
		const larger = Math.max(...factors.map(Math.abs));
		x = isMoved.x ? larger * signOf(x) : larger;
		y = isMoved.y ? larger * signOf(y) : larger;
	}
	x = atLeast(x, isMoved.x ? least / solid.lengthOfXAxis() : 0);
	y = atLeast(y, isMoved.y ? least / solid.lengthOfYAxis() : 0);
	return inverse.translate(-fixed.x, -fixed.y).scale(x, y).translate(fixed.x, fixed.y).then(solid);
}

const signOf = (value: number) => (value < 0 ? -1 : 1);

const atLeast = (factor: number, least: number) =>
	Math.abs(factor) < least ? least * signOf(factor) : factor;

/** A line's side without length counts as one twip across the other: there is a way back from it. */
function withoutFlatSides(square: Matrix2D): Matrix2D {
	const { a, b, c, d, e, f } = square;
	const [width, height] = [square.lengthOfXAxis(), square.lengthOfYAxis()];
	if (width >= 1 && height >= 1) return square;
	if (width < 1 && height < 1) return new Matrix2D(1, 0, 0, 1, e, f);
	return width < 1
		? new Matrix2D(d / height, -c / height, c, d, e, f)
		: new Matrix2D(a, b, -b / width, a / width, e, f);
}
