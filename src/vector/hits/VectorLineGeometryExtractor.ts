/** The lines that a tree of primitives draws, as polygons: how a connector runs that the engine has drawn. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { mapped, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { read } from '../../geometry/paths/SvgPathReader';
import type { Primitive, Stroke, Transform } from '../../protocol/vectors/primitives';
import { matrixThrough } from './geometry';

export { mapped };

const lines = new Set(['polygonHairline', 'polygonStroke', 'polyPolygonStroke']);
const transforms = new Set(['transform', 'reflection']);

/** In the coordinates of the list, in the order in which they are drawn. */
export function extract(primitives: readonly Primitive[]): PathPolygon[] {
	const found: PathPolygon[] = [];
	walk(primitives, Matrix2D.IDENTITY, found);
	return found;
}

export function walk(primitives: readonly Primitive[], matrix: Matrix2D, found: PathPolygon[]): void {
	for (const primitive of primitives) {
		if (!primitive) continue;
		const { type, children } = primitive;
		if (lines.has(type)) {
			const { path } = primitive as Stroke;
			if (path) found.push(...read(path).map((polygon) => mapped(polygon, matrix)));
		} else if (children) {
			walk(
				children,
				transforms.has(type) ? matrixThrough(matrix, (primitive as Transform).matrix) : matrix,
				found,
			);
		}
	}
}
