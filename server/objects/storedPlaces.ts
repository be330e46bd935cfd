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
