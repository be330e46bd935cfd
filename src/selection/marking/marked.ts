/** Whether a frame or a lasso holds an object. A group counts with all that is in it. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Point } from '../../geometry/Point';
import type { Range2D } from '../../geometry/Range2D';
import { outlineAfter } from '../../geometry/scenes/outlines';
import { sceneOf } from '../../geometry/scenes/scenes';
import { holds, liesInside } from '../../vector/hits/VectorOutline';
import { boxOf, boxOfAll } from '../objects/boxes';
import { theOnesThatDraw } from '../objects/nesting';
import { currentPart } from '../objects/page';

/** By the boxes that objects paint into. */
export function liesInFrame(objectId: number, frame: Range2D): boolean {
	const data = currentPart();
	const scene = data && sceneOf(data, objectId);
	const isSolid = scene !== undefined && scene !== objectId;
	const box = isSolid
		? outlineAfter(data!, scene, new Map(), [objectId])?.frame
		: boxOfAll(theOnesThatDraw([objectId]));
	if (!box) return false;
	const { minX, minY, maxX, maxY } = frame;
	return box.minX >= minX && box.minY >= minY && box.maxX <= maxX && box.maxY <= maxY;
}

/** By all that objects draw. `lasso` is closed back to its start. */
export function liesInLasso(objectId: number, lasso: readonly Point[]): boolean {
	const drawn = theOnesThatDraw([objectId]);
	return drawn.length > 0 && drawn.every((id) => isHeld(id, lasso));
}

function isHeld(objectId: number, lasso: readonly Point[]): boolean {
	const data = currentPart();
	const object = data?.objects.get(objectId);
	if (!data || !object) return false;
	const scene = sceneOf(data, objectId);
	const solid = scene === undefined ? undefined : outlineAfter(data, scene, new Map(), [objectId]);
	if (solid) return holds(lasso, solid.lines);
	const isInside = liesInside(object.primitives, lasso);
	if (isInside !== undefined) return isInside;
	// Letters have no outline, but the box in which they stand.
	const box = boxOf(objectId);
	const square = Matrix2D.fromArray(object.transform) ?? (box && Matrix2D.fromRange(box));
	return square !== undefined && holds(lasso, [{ closed: true, points: cornersThrough(square) }]);
}

const cornersThrough = (matrix: Matrix2D): Point[] =>
	[new Point(0, 0), new Point(1, 0), new Point(1, 1), new Point(0, 1)].map(({ x, y }) => matrix.apply(x, y));
