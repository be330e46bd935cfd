/** What an object throws around itself, and what becomes of its edge. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { Range2D } from '../../../src/geometry/Range2D';
import type {
	Glow,
	Primitive,
	Reflection,
	Shadow,
	SoftEdge,
	UnifiedTransparence,
} from '../../../src/protocol/vectors/primitives';
import { ShadowLook, type ShadowValues } from '../../../src/vector/previews/ShadowLook';
import type { ObjectFields } from '../fields';
import { grown, type Place } from '../places';
import { primitive } from '../primitive';

/** `range` is what the drawing covers by itself. */
export function withEffects(
	fields: ObjectFields,
	place: Place,
	children: readonly Primitive[],
	range: Range2D,
): readonly Primitive[] {
	const { shadow, glow, softEdge, reflection } = fields;
	// Without children there is nothing to cast, glow or mirror, so the same array comes back.
	if (!children.length || !(shadow || glow || softEdge || reflection)) return children;
	const drawn: Primitive[] = [];
	if (shadow) {
		const { color, blur, transparence } = new ShadowLook(shadow);
		const matrix = shadowMatrix(shadow, place);
		const bounds = grown(range.transform(matrix), blur);
		const look = { color, blur, matrix: matrix.toArray() };
		const cast = primitive<Shadow>({ type: 'shadow', ...look, bounds, children });
		drawn.push(
			transparence
				? primitive<UnifiedTransparence>({
						type: 'unifiedTransparence',
						transparence,
						bounds,
						children: [cast],
					})
				: cast,
		);
	}
	if (glow)
		drawn.push(primitive<Glow>({ type: 'glow', ...glow, bounds: grown(range, glow.radius), children }));
	if (reflection) {
		// The copy hangs from the lower edge of the drawing. Its blur counts twice in the bounds,
		// while the range leaves it out.
		const mirror = mirrorBelow(range);
		const below = range.transform(mirror);
		drawn.push(
			primitive<Reflection>({
				type: 'reflection',
				...reflection,
				matrix: mirror.toArray(),
				range: grown(below),
				bounds: grown(below, (reflection.blur ?? 0) * 2),
				children,
			}),
		);
	}
	// A soft edge takes the place of the plain drawing, or the sharp edge would still show. The
	// other effects are made from the children as they were before softening, and come first in
	// the list.
	return softEdge
		? [...drawn, primitive<SoftEdge>({ type: 'softEdge', ...softEdge, bounds: grown(range), children })]
		: [...drawn, ...children];
}

/** All that is painted then. */
export function rangeWithEffects(fields: ObjectFields, place: Place, range: Range2D): Range2D {
	// The reach of each effect has to match the bounds in withEffects, or the range misses some of
	// what is painted. A soft edge adds no reach of its own, so it isn't read here.
	const { shadow, glow, reflection } = fields;
	let whole = range;
	if (shadow) {
		const { blur } = new ShadowLook(shadow);
		const cast = range.transform(shadowMatrix(shadow, place)).expand(blur, blur);
		whole = whole.union(cast);
	}
	if (glow) whole = whole.union(range.expand(glow.radius ?? 0, glow.radius ?? 0));
	if (reflection) {
		const blur = (reflection.blur ?? 0) * 2;
		whole = whole.union(range.transform(mirrorBelow(range)).expand(blur, blur));
	}
	return whole;
}

/**
 * Turns y into 2 * maxY - y, so the lower edge stays in place: for a range from 2000 to 3000, the
 * top at 2000 lands at 4000.
 */
function mirrorBelow({ maxY }: Range2D): Matrix2D {
	return new Matrix2D(1, 0, 0, -1, 0, 2 * maxY);
}

/**
 * The drawing and its range both get the matrix here, so they agree on where the shadow falls. It
 * is worked out from the upright box, not from the range.
 */
function shadowMatrix(shadow: ShadowValues, { upright: { width, height, minX, minY } }: Place): Matrix2D {
	return new ShadowLook(shadow).matrixFor(width, height, minX, minY);
}
