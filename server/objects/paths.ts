/** Objects that are drawn by points, which people move, add and take out one by one. */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import { mapped, type PathPolygon } from '../../src/geometry/paths/PathGeometry';
import { squareAround } from '../../src/geometry/paths/pathChanges';
import type { ObjectFields } from './fields';

const drawnByPoints = new Set<string>(['shape', 'line', 'text'] satisfies ObjectFields['kind'][]);

/** In twips of the page. Nothing for what has another outline. */
export function pathOnPage({ kind, path, transform, primitives }: ObjectFields): PathPolygon[] | undefined {
	const matrix = Matrix2D.fromArray(transform);
	if (!path || !matrix || primitives || !drawnByPoints.has(kind)) return undefined;
	return path.map((polygon) => mapped(polygon, matrix));
}

/** What becomes of the object when its path on the page is another one. Without points there is none. */
export function withPathOnPage(
	fields: ObjectFields,
	change: (path: readonly PathPolygon[]) => readonly PathPolygon[],
): Partial<ObjectFields> | undefined {
	const before = pathOnPage(fields);
	const path = before && change(before);
	return path?.length ? alongPath(path, fields.transform) : undefined;
}

/** The path in the unit square, and where that lies: turned as it was, if it was there before. */
export function alongPath(
	path: readonly PathPolygon[],
	transform?: ObjectFields['transform'],
): Pick<ObjectFields, 'path' | 'transform'> {
	const onto = squareAround(path, Matrix2D.fromArray(transform));
	const back = onto.invert()!;
	return { transform: onto.toArray(), path: path.map((polygon) => mapped(polygon, back)) };
}
