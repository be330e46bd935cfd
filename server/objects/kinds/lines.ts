/** The line along an outline, with its heads where it is open. */

import { CurvePolygon2D } from '../../../src/geometry/curves/CurvePolygon2D';
import { LineLook } from '../../../src/geometry/curves/LineLook';
import type { Primitive, UnifiedTransparence } from '../../../src/protocol/vectors/primitives';
import { build, strokeOf } from '../../../src/vector/previews/ConnectorLine';
import type { ObjectFields } from '../fields';
import { grown, outlineOf, type Place, shapeRange } from '../places';
import { primitive } from '../primitive';

export function lineOf(fields: ObjectFields, { matrix }: Place): Primitive[] {
	const { line } = fields;
	if (!line) return [];
	// All of it is see-through at once.
	const look = { ...line, transparence: 0 };
	const strokes = outlineOf(fields, matrix).flatMap(({ points, closed }) =>
		closed
			? strokeOf(CurvePolygon2D.fromRun(points, closed), new LineLook(look))
			: build(points, look).primitives,
	);
	// Without joins a line is made of areas. In here they take the colour of lines, also on a dark ground.
	const drawn = line.linejoin === 'none' ? [{ type: 'polygonStrokeArrow', children: strokes }] : strokes;
	const { transparence } = line;
	if (!transparence) return drawn;
	const bounds = grown(shapeRange(fields, matrix));
	return [
		primitive<UnifiedTransparence>({ type: 'unifiedTransparence', transparence, bounds, children: drawn }),
	];
}
