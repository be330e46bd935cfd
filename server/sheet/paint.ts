/**
 * Paints part of a sheet from the same blocks of cells that clients draw themselves: only the rows that it shows. One from
 * right to left is painted so that it can be read once it is turned over, as clients do with its tiles.
 */

import '../objects/canvas';
import type { SKRSContext2D } from '@napi-rs/canvas';
import type { BlockPart, RowPart } from '../../src/protocol/vectors/sheets';
import {
	type PlacedBlock,
	type PlacedRange,
	tavloApplyTextStyles,
	tavloBlockWithoutCellText,
	tavloUpdatedBlock,
} from '../../src/vector/sheets/blocks';
import { cellLayers, coverGrid, drawCellEdit, drawPrimitives } from '../../src/vector/sheets/drawing';
import { tavloMirroredTextRuns } from '../../src/vector/sheets/mirroredText';
import { tavloPlacedBlock } from '../../src/vector/sheets/placement';
import { onWholePixels } from '../../src/vector/sheets/wholePixels';
import { VectorPrimitiveRenderer } from '../../src/vector/VectorPrimitiveRenderer';
import { fontFileOf } from '../layout/fonts';
import type { PaintArea } from '../OpenDocument';
import { DARK_GROUND } from '../tiles/darkGround';
import { drawnEdit, OVERFLOW } from '../vectors/cellPrimitives';
import { BLOCK_COLUMNS, BLOCK_ROWS, blocksOf } from '../vectors/SheetBlocks';
import { paintObjects } from '../vectors/sheetObjects';
import { textStyles } from '../vectors/textStyles';
import { addressOf, type CellRange } from './cells/addresses';
import type { Sheet } from './Sheet';

/**
 * One renderer serves each painting in turn, so its background has to be set again before anything
 * is drawn. A font id passes its check when fontFileOf finds a file for it.
 */
const renderer = new VectorPrimitiveRenderer(undefined, (fontId) => fontFileOf(fontId) !== undefined);

/**
 * Paints from the bottom up: the ground of the blocks, their layers, the open cells, and objects
 * on top. x and y are pixels of the sheet at this scale, and places are shifted by them, so that
 * the corner of the area falls on the origin of the canvas.
 */
export function paintSheet(
	target: SKRSContext2D,
	sheet: Sheet,
	{ x, y, width, height, twipsPerPixel, showsCodes = false, onDark }: Omit<PaintArea, 'part' | 'mode'>,
	isOnPaper = false,
): void {
	const context = target as unknown as CanvasRenderingContext2D;
	const { isRightToLeft } = sheet;
	const places = sheet.placesAt(twipsPerPixel);
	// Both corners belong to the area, hence the - 1: with x = 0 and width = 256 the last pixel is
	// 255, and a column that begins at 256 stays out.
	const [first, last] = [
		[x, y],
		[x + width - 1, y + height - 1],
	].map((corner) => addressOf(places.getCellFromPos({ x: corner[0], y: corner[1] }, 'corepixels')));
	const paper = onDark ? DARK_GROUND : '#FFFFFF';
	renderer.setDocumentBackground(paper);
	/** Of a cell, on the canvas. */
	const placeOf = (column: number, row: number) => ({
		x: (places.getColumnsGeometry().getElementData(column)?.startpos ?? Number.NaN) - x,
		y: (places.getRowsGeometry().getElementData(row)?.startpos ?? Number.NaN) - y,
	});

	// Borders stand before the rows in the list, so within a layer they are drawn first.
	const drawn = placedBlocks(sheet, { first, last }, twipsPerPixel, showsCodes).map((block) => ({
		origin: placeOf(block.startColumn, block.startRow),
		parts: [...(block.borders ? [block.borders] : []), ...block.rows.values()] as BlockPart<PlacedRange>[],
	}));
	// The ground of all blocks comes before any content. Covered one by one along with its
	// content, a block would wipe out texts that reach into it from the one before.
	for (const { origin, parts } of drawn) {
		for (const part of parts) coverGrid(context, part, origin, twipsPerPixel, paper);
	}
	// Layers are the outer loop, so that a higher layer of one block also lies above the lower
	// layers of its neighbours.
	for (const { name, shiftX, shiftY } of cellLayers) {
		// Nobody presses buttons there.
		if (isOnPaper && name === 'marks') continue;
		for (const { origin, parts } of drawn) {
			const shifted = { x: origin.x + shiftX, y: origin.y + shiftY };
			const primitives = parts.flatMap(({ content }) => content.layers?.[name] ?? []);
			drawPrimitives(context, renderer, shifted, twipsPerPixel, primitives);
		}
	}
	// placedBlocks has left out the texts of these cells, so they are drawn here, from what is
	// being written.
	for (const at of sheet.openCells) {
		const { last: lastCell } = sheet.merged.cellsAt(at);
		// The end is where the cell after the last one begins: for A1 merged up to B2 that is the
		// corner of column 2, row 2.
		const end = placeOf(lastCell.column + 1, lastCell.row + 1);
		const edit = drawnEdit(sheet, at);
		const primitives = isRightToLeft ? tavloMirroredTextRuns(edit.primitives) : edit.primitives;
		const start = placeOf(at.column, at.row);
		drawCellEdit(context, renderer, { ...edit, primitives }, start, end, twipsPerPixel);
	}
	// Objects are painted in pixels of the whole sheet, so the canvas itself is moved for them and
	// then put back for the caller.
	target.save();
	target.translate(-x, -y);
	paintObjects(target, sheet, twipsPerPixel, onDark);
	target.restore();
}

/** The rows that are needed of each block, with those before, whose texts reach in. */
function placedBlocks(
	sheet: Sheet,
	{ first, last }: CellRange,
	twipsPerPixel: number,
	showsCodes: boolean,
): PlacedBlock[] {
	const blocks = blocksOf(sheet);
	const open = sheet.openCells.map((at) => ({ ...at, endRow: sheet.merged.cellsAt(at).last.row }));
	const [placed, places] = [[] as PlacedBlock[], sheet.placesAt(twipsPerPixel)];
	// Without the lower bound, a first column smaller than OVERFLOW would give a negative block.
	const fromColumn = Math.floor(Math.max(0, first.column - OVERFLOW) / BLOCK_COLUMNS);
	// row and column count blocks here, not cells; the last block is the one that holds the last
	// cell.
	for (let row = Math.floor(first.row / BLOCK_ROWS); row * BLOCK_ROWS <= last.row; row++) {
		for (let column = fromColumn; column * BLOCK_COLUMNS <= last.column; column++) {
			// What fills the next row begins a pixel higher.
			const piece = blocks.piece(row, column, showsCodes, first.row, last.row + 1);
			if (!piece) continue;
			const rows = piece.rows.map(withStyles);
			const block = tavloUpdatedBlock(undefined, { ...piece, rows }, piece.version)!;
			// The texts of open cells would otherwise show beneath what paintSheet draws there.
			const shown = tavloBlockWithoutCellText(block, open);
			const ready = tavloPlacedBlock(shown, places, twipsPerPixel, [], sheet.isRightToLeft);
			if (ready) placed.push(onWholePixels(ready, twipsPerPixel));
		}
	}
	return placed;
}

/**
 * Keyed by the row part itself, so a copy can go as soon as its part is dropped. A row that
 * changes has to come as a new object, or its old copy is painted.
 */
const expanded = new WeakMap<RowPart, RowPart>();

/**
 * Styles are written into the layers in place, so this works on a deep copy and leaves the part
 * from the blocks as it was.
 */
function withStyles(part: RowPart): RowPart {
	let copy = expanded.get(part);
	if (!copy) {
		copy = structuredClone(part);
		for (const layer of Object.values(copy.content.layers ?? {})) tavloApplyTextStyles(layer, textStyles);
		expanded.set(part, copy);
	}
	return copy;
}
