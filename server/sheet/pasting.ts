/** Where pasted objects come on a sheet. */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import { Range2D } from '../../src/geometry/Range2D';
import { pasteObjects, storedMoved } from '../objects/commands/clipboard';
import type { StoredObject } from '../objects/fields';
import type { SheetView } from './SheetView';

/**
 * The transform of an object lays this square over the place that the object takes, which gives
 * its box.
 */
const UNIT_SQUARE = new Range2D(0, 0, 1, 1);

/** Copies come beside what was copied, or beside the selected cells when people have gone on from there. */
export function pasteInSight(view: SheetView, copied: readonly StoredObject[]): boolean {
	const { places, sheet, selection, tiles } = view;
	// An object without a usable transform has no say in where the copies go, but is still pasted
	// with the others.
	const boxes = copied.flatMap(({ transform }) => {
		const matrix = Matrix2D.fromArray(transform);
		return matrix ? UNIT_SQUARE.transform(matrix) : [];
	});
	if (!boxes.length || !tiles.visible.bottom) return pasteObjects(view, copied);
	const { minX, minY, width, height } = boxes.reduce((whole, box) => whole.union(box));
	const [left, top, across, down] = places.convertRectangleToTileTwips([minX, minY, width, height]);
	const { visible } = tiles;
	// Any overlap will do, while boxes that merely touch the edge are out of sight.
	const isInSight =
		left < visible.right && left + across > visible.left && top < visible.bottom && top + down > visible.top;
	if (isInSight) return pasteObjects(view, copied);
	const { first, last } = selection;
	const [x, y] = sheet.areaOf(sheet.nearest({ column: last.column + 1, row: first.row }));
	// All move by the same distance and keep their places among themselves: with minX = 100 and x
	// = 1275, each goes 1175 to the right.
	return pasteObjects(
		view,
		copied.map((object) => storedMoved(object, x - minX, y - minY)),
	);
}
