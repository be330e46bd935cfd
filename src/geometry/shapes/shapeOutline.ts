/** The outlines of shapes by the names of the commands that make them, such as "BasicShapes.rectangle". */

import { Matrix2D } from '../Matrix2D';
import { mapped, type PathPolygon } from '../paths/PathGeometry';
import { read } from '../paths/SvgPathReader';
import { adjustedOutline, type ShapeSize } from './adjustable';
import { outlines } from './outlines';

const byName = new Map<string, string>(
	Object.entries(outlines).flatMap(([group, shapes]) =>
		Object.entries(shapes).map(([shape, path]) => [`${group}.${shape}`, path]),
	),
);

/** Group by group, in the order in which galleries offer them. */
export const shapeNames: readonly string[] = [...byName.keys()];

const toUnitSquare = new Matrix2D(0.01, 0, 0, 0.01, 0, 0);

const USUAL_SIZE = { width: 1000, height: 1000 };

/** In the unit square; nothing for names that no shape has. `adjust` is what its own handles have made of it. */
export function shapeOutline(
	name: string,
	adjust?: readonly number[],
	size: ShapeSize = USUAL_SIZE,
): PathPolygon[] | undefined {
	const path = adjustedOutline(name, adjust, size) ?? byName.get(name);
	return path === undefined
		? undefined
		: read(path).map((polygon) => mapped(withoutRepeats(polygon), toUnitSquare));
}

/** Drops points to which a straight line without any length leads: they come from where pieces meet. */
function withoutRepeats({ points, closed = false }: PathPolygon): PathPolygon {
	const kept: PathPolygon['points'] = [];
	for (const point of points) {
		const last = kept.at(-1);
		const isRepeated = last?.x === point.x && last.y === point.y && last.aheadX === undefined;
		if (isRepeated) [last.aheadX, last.aheadY] = [point.aheadX, point.aheadY];
		else kept.push(point);
	}
	const [first, last] = [kept[0], kept.at(-1)!];
	if (closed && kept.length > 2 && first.x === last.x && first.y === last.y) {
		[first.behindX, first.behindY] = [last.behindX, last.behindY];
		kept.pop();
	}
	return { closed, points: kept };
}
