/** The drawing objects of a sheet: for clients that draw it themselves, and for its tiles and pages. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { ObjectBlock, SheetContent, SheetObject } from '../../src/protocol/vectors/sheets';
import { fitAxis, tavloPlacedObject, tavloTwipsMap } from '../../src/vector/sheets/objectPlacing';
import { paintPage } from '../objects/paint';
import type { Address } from '../sheet/cells/addresses';
import type { Sheet } from '../sheet/Sheet';
import { shownSize } from './cellPrimitives';
import { BLOCK_COLUMNS, BLOCK_ROWS } from './SheetBlocks';

/**
 * All three are there even for a sheet without objects, and are then empty.
 */
type DrawnObjects = Required<Pick<SheetContent, 'drawOrder' | 'objects' | 'objectBlocks'>>;

export function objectsOn(sheet: Sheet): DrawnObjects {
	const drawn = entriesOn(sheet);
	const blocks = new Map<string, ObjectBlock>();
	for (const [{ x = 0, y = 0, width = 0, height = 0 }, at] of drawn) {
		// An object belongs to the block of the cell it is tied to, wherever its area reaches.
		// With blocks of 50 rows, one tied to row 120 would be in block row 2.
		const [blockRow, blockColumn] = [Math.floor(at.row / BLOCK_ROWS), Math.floor(at.column / BLOCK_COLUMNS)];
		const key = `${blockRow}:${blockColumn}`;
		const known = blocks.get(key);
		const area = { left: x, top: y, right: x + width, bottom: y + height };
		const { left, top, right, bottom } = sheet.objects.areaOnCells(area);
		const [first, last] = [sheet.cellAt(left, top), sheet.cellAt(right, bottom)];
		// The range grows to hold the cells under each object of the block, so it can go beyond
		// the block itself.
		blocks.set(key, {
			blockRow,
			blockColumn,
			startRow: Math.min(first.row, known?.startRow ?? first.row),
			startColumn: Math.min(first.column, known?.startColumn ?? first.column),
			endRow: Math.max(last.row, known?.endRow ?? last.row),
			endColumn: Math.max(last.column, known?.endColumn ?? last.column),
		});
	}
	// The order has a list of its own, because an object puts keys that look like integers first,
	// whatever the order they were added in.
	return {
		drawOrder: drawn.map(([{ id }]) => id),
		objects: Object.fromEntries(drawn.map(([entry, at]) => [entry.id, fromItsCell(sheet, entry, at)])),
		objectBlocks: [...blocks.values()],
	};
}

/** In print twips of the sheet, each with the cell that it is tied to. */
function entriesOn({ objects }: Sheet): [entry: VectorEntry, at: Address][] {
	return objects.entries(true).map(({ entry }) => [entry, objects.cellOf(entry.id)]);
}

/**
 * The id is taken out, as it is already the key under which the object is sent.
 */
function fromItsCell(sheet: Sheet, { id: _, ...entry }: VectorEntry, at: Address): SheetObject {
	const [left, y] = sheet.areaOf(at);
	// There clients count from the other edge of the column.
	const x = sheet.isRightToLeft ? -left - shownSize(sheet, 'column', at.column) : left;
	const tied = { ...entry, anchorColumn: at.column, anchorRow: at.row };
	// Nothing is scaled; the move takes off the place of the cell, so that the object is counted
	// from there.
	const placed = tavloPlacedObject(tied, { scaleX: 1, scaleY: 1, moveX: -x, moveY: -y });
	// What was placed goes over the entry's own values, and the rest of the entry stays.
	return { ...tied, ...placed, layer: 'front' };
}

/** The corner of the canvas is that of the sheet. On tiles, columns and rows are as wide and high as whole pixels. */
export function paintObjects(
	context: SKRSContext2D,
	sheet: Sheet,
	twipsPerPixel: number,
	onDark = false,
): void {
	const { objects, hash: id } = sheet;
	const { version } = objects;
	const drawn = objects.entries();
	// Leaves before any geometry is asked for.
	if (!drawn.length) return;
	const places = sheet.placesAt(twipsPerPixel);
	const [columns, rows] = [places.getColumnsGeometry(), places.getRowsGeometry()];
	const [fromStart, down] = [tavloTwipsMap(columns), tavloTwipsMap(rows)];
	const { isRightToLeft } = sheet;
	// From right to left the places on the sheet are mirrored: the sign is turned before the
	// columns are measured, and `fitAxis` is told the direction.
	const across = isRightToLeft ? (x: number) => fromStart(-x) : fromStart;
	const direction = isRightToLeft ? -1 : 1;
	const onTiles = drawn.map(({ version, entry }) => {
		// Each axis is fitted by itself, since columns and rows are rounded to pixels
		// independently. An object may so be stretched a little more one way than the other.
		const [h, v] = [
			fitAxis(across, 0, entry.x, entry.width, direction),
			fitAxis(down, 0, entry.y, entry.height),
		];
		const placing = { scaleX: h.scale, scaleY: v.scale, moveX: h.move, moveY: v.move };
		// Tied to the first cell, so that places count from the corner of the sheet.
		const placed = tavloPlacedObject({ ...entry, anchorColumn: 0, anchorRow: 0 }, placing);
		return { version, entry: { ...placed, id: entry.id } };
	});
	const size = { width: columns.getSize('tiletwips'), height: rows.getSize('tiletwips') };
	// The version of the page is that of all the objects, while each entry keeps its own. The size
	// is in tile twips, like the placed entries, and the last step scales both to pixels.
	const page = { id, version, ...size, entries: () => onTiles };
	paintPage(context, page, 1 / twipsPerPixel, { onDark });
}
