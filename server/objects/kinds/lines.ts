/** The line along an outline. */

import type { Primitive, Stroke, UnifiedTransparence } from '../../../src/protocol/vectors/primitives';
import type { ObjectFields } from '../fields';
import { grown, outlineOf, type Place, shapeRange } from '../places';
import { primitive } from '../primitive';

export function lineOf(fields: ObjectFields, { matrix }: Place): Primitive[] {
	const { line, path } = fields;
	if (!line) return [];
	const { stroke, transparence, ...look } = line;
	const outline = outlineOf(path, matrix);
	const drawn = primitive<Stroke>({ type: 'polygonStroke', path: outline, line: look, stroke });
	if (!transparence) return [drawn];
	const bounds = grown(shapeRange(fields, matrix));
	return [
		primitive<UnifiedTransparence>({ type: 'unifiedTransparence', transparence, bounds, children: [drawn] }),
	];
}
