/** What an outline is filled with. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type {
	ColoredArea,
	GradientArea,
	GraphicArea,
	HatchArea,
	PatternFill,
	Primitive,
	Transform,
	UnifiedTransparence,
} from '../../../src/protocol/vectors/primitives';
import type { Fill, ObjectFields } from '../fields';
import { checksumOf } from '../graphics';
import { outlineOf, type Place, pathDataOf } from '../places';
import { primitive } from '../primitive';

export function fillOf(fields: ObjectFields, { matrix, upright, turn }: Place): Primitive[] {
	const { fill } = fields;
	if (!fill) return [];
	const { color, transparency } = fill;
	// A plain colour looks the same at any angle, so its path can go straight to the page. It wins
	// over a gradient, pattern or graphic. With a hatch the colour is only the ground behind the
	// lines.
	if (color && !fill.hatch) {
		const path = areaOf(fields, matrix);
		return [primitive<ColoredArea>({ type: 'polyPolygonColor', path, color, transparency })];
	}
	// Everything else turns with the object.
	const back = turn?.invert() ?? Matrix2D.IDENTITY;
	const bounds = upright.toArray();
	// The path is turned back to match the upright bounds, and the transform below turns both
	// again. Without that step back the outline would be turned twice.
	const area = { path: areaOf(fields, matrix.then(back)), bounds };
	const filled = rampOrTiles(fill, area);
	if (!filled) return [];
	if (!turn) return [filled];
	return [primitive<Transform>({ type: 'transform', matrix: turn.toArray(), children: [filled] })];
}

/** Beside what is closed, the rest is lines on it. */
function areaOf(fields: ObjectFields, matrix: Matrix2D): string {
	// As soon as one polygon is closed, the open ones are left out: a closed frame with two open
	// strokes fills only the frame. If none is closed, all of them are filled.
	const outline = outlineOf(fields, matrix);
	const closed = outline.filter((polygon) => polygon.closed);
	return pathDataOf(closed.length ? closed : outline);
}

function rampOrTiles(
	{ color, gradient, hatch, pattern, fillGraphic, transparency }: Fill,
	area: { path: string; bounds: readonly number[] },
): Primitive | undefined {
	// For hatches and patterns, which are built without a transparency of their own. Gradients and
	// graphics carry theirs as a field, so wrapping them too would apply it twice.
	const seeThrough = (child: Primitive): Primitive =>
		transparency
			? primitive<UnifiedTransparence>({
					type: 'unifiedTransparence',
					transparence: transparency,
					bounds: area.bounds,
					children: [child],
				})
			: child;
	// The order decides when several are set: gradient, hatch, pattern, then graphic. With none of
	// them the result is undefined, and fillOf draws nothing.
	if (gradient)
		return primitive<GradientArea>({ type: 'polyPolygonGradient', ...area, gradient, transparency });
	if (hatch) {
		const lines = { type: 'polyPolygonHatch', ...area, hatch, backgroundColor: color };
		return seeThrough(primitive<HatchArea>(lines));
	}
	if (pattern) return seeThrough(primitive<PatternFill>({ type: 'patternFill', ...area, ...pattern }));
	if (!fillGraphic) return undefined;
	const { file, ...look } = fillGraphic;
	const graphic = { ...look, checksum: checksumOf(file) };
	return primitive<GraphicArea>({ type: 'polyPolygonGraphic', ...area, fillGraphic: graphic, transparency });
}
