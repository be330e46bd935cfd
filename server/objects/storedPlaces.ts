/** Where copied objects lie that are on no page yet. */

import { routingThrough } from '../../src/geometry/connectors/moving';
import { Matrix2D } from '../../src/geometry/Matrix2D';
import { Range2D } from '../../src/geometry/Range2D';
import { withTailThrough } from './captions';
import type { StoredObject } from './fields';
import { placedAt } from './gluePlaces';
import { primitivesThrough } from './primitive';

const UNIT_SQUARE = new Range2D(0, 0, 1, 1);

/** What they cover together. Of a connector, that is what lies between its ends. */
export function boxOfStored(objects: readonly StoredObject[]): Range2D | undefined {
	const boxes = objects.flatMap(({ transform, routing }) => {
		const matrix = Matrix2D.fromArray(transform);
		if (matrix) return UNIT_SQUARE.transform(matrix);
		const ends = [routing?.tieAtStart, routing?.tieAtEnd].flatMap((end) =>
			end?.x === undefined || end.y === undefined ? [] : { x: end.x, y: end.y },
		);
		return ends.length ? Range2D.fromPoints(ends) : [];
	});
	return boxes.length ? boxes.reduce((whole, box) => whole.union(box)) : undefined;
}

export function storedMoved(object: StoredObject, across: number, down: number): StoredObject {
	return storedThrough(object, Matrix2D.IDENTITY.translate(across, down));
}

function storedThrough(object: StoredObject, change: Matrix2D): StoredObject {
	const { transform, routing, primitives } = object;
	if (routing) return { ...object, routing: routingThrough(routing, change) };
	const matrix = Matrix2D.fromArray(transform);
	if (!matrix) return object;
	return {
		...object,
		...placedAt(object, matrix.then(change).toArray()),
		...withTailThrough(object, change),
		...(primitives && { primitives: primitivesThrough(primitives, change) }),
	};
}

/**
 * From a page of another size they come whole onto one of this size: as near to their old place as there is room, and made
 * smaller all together where there isn't enough.
 */
export function broughtOnto(
	{ width, height }: { readonly width: number; readonly height: number },
	objects: readonly StoredObject[],
): readonly StoredObject[] {
	const { pageSize } = objects[0] ?? {};
	const box = boxOfStored(objects);
	if (!box || (pageSize?.width === width && pageSize.height === height)) return objects;
	const scale = Math.min(1, width / box.width, height / box.height);
	const placeIn = (room: number, start: number, size: number) =>
		Math.max(0, Math.min(start, room - scale * size));
	const [x, y] = [placeIn(width, box.minX, box.width), placeIn(height, box.minY, box.height)];
	if (scale === 1 && x === box.minX && y === box.minY) return objects;
	const change = new Matrix2D(scale, 0, 0, scale, x - scale * box.minX, y - scale * box.minY);
	return objects.map((object) => storedThrough(object, change));
}
