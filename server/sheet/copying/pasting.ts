/** Where pasted objects come on a sheet. */

import { pasteObjects } from '../../objects/commands/clipboard';
import type { StoredObject } from '../../objects/fields';
import { boxOfStored, storedMoved } from '../../objects/storedPlaces';
import type { SheetView } from '../SheetView';

/** Copies come beside what was copied, or beside the selected cells when people have gone on from there. */
export function pasteInSight(view: SheetView, copied: readonly StoredObject[]): boolean {
	const { places, sheet, selection, tiles } = view;
	const box = boxOfStored(copied);
	if (!box || !tiles.visible.bottom) return pasteObjects(view, copied);
	const { minX, minY, width, height } = box;
	const [left, top, across, down] = places.convertRectangleToTileTwips([minX, minY, width, height]);
	const { visible } = tiles;
	const isInSight =
		left < visible.right && left + across > visible.left && top < visible.bottom && top + down > visible.top;
	if (isInSight) return pasteObjects(view, copied);
	const { first, last } = selection;
	const [x, y] = sheet.areaOf(sheet.nearest({ column: last.column + 1, row: first.row }));
	return pasteObjects(
		view,
		copied.map((object) => storedMoved(object, x - minX, y - minY)),
	);
}
