/**
 * Blocks of cells with their places on the tiles. What is unchanged is the very same object in each frame: whoever draws
 * it knows by that what is still as it was.
 */

import type { SheetGeometry } from '../../../geometry/sheet/SheetGeometry';
import { IndexDirection } from '../../../geometry/sheet/SpanList';
import type { CellText } from '../../../protocol/vectors/sheets';
import {
	type PlacedBlock,
	type SheetBlock,
	type SheetVectorData,
	tavloBlockKey,
	tavloBlockWithoutCellText,
} from '../../../vector/sheets/blocks';
import { tavloPlacedBlock } from '../../../vector/sheets/placement';
import { onWholePixels } from '../../../vector/sheets/wholePixels';

interface Known {
	/** All that it was made of, and of what its rows were. */
	inputs: string;
	look: string;
	source: SheetBlock;
	/** Without what is hidden or being written. */
	shown: SheetBlock;
	placed: PlacedBlock;
}

export interface Placing {
	geometry: SheetGeometry;
	/** Counts the changes of the geometry. */
	geometryVersion: number;
	/** The twips of one. */
	pixel: number;
	mirrored: boolean;
}

/** Texts may reach into so many columns behind their block. */
const REACH = 8;

export class PlacedBlocks {
	private readonly known = new Map<string, Known>();

	get(sheet: SheetVectorData, block: SheetBlock, placing: Placing): PlacedBlock | undefined {
		const { geometry, geometryVersion, pixel, mirrored } = placing;
		const key = nameOf(sheet.id, tavloBlockKey(block.blockRow, block.blockColumn));
		const shifts = sheet.shifts.filter(({ version }) => version > block.current);
		const written = writtenCells(sheet, block);
		const cells = written.map(({ column, row, endRow }) => `${column}:${row}:${endRow}`).join();
		const inputs = [geometryVersion, pixel, mirrored, shifts.length, cells].join();
		const known = this.known.get(key);
		if (known?.inputs === inputs && known.source === block) return known.placed;

		const sizes = shifts.length ? `${geometryVersion} ${shifts.length}` : sizesOf(block, geometry);
		const look = `${pixel} ${mirrored} ${sizes}`;
		const isSame = known?.look === look;
		let shown = tavloBlockWithoutCellText(block, written);
		if (!shifts.length) shown = withoutHidden(shown, geometry);
		/** Rows keep their places as long as their cells have the same sizes. */
		const kept = new Map(
			isSame ? [...shown.rows].filter(([row, part]) => known.shown.rows.get(row) === part) : [],
		);
		const changed = new Map([...shown.rows].filter(([row]) => !kept.has(row)));
		const placed = tavloPlacedBlock({ ...shown, rows: changed }, geometry, pixel, shifts, mirrored);
		if (!placed) return undefined;
		const sharp = onWholePixels(placed, pixel);
		const rows = new Map(
			[...shown.rows.keys()].flatMap((row) => {
				const part = sharp.rows.get(row) ?? (kept.has(row) ? known?.placed.rows.get(row) : undefined);
				return part ? [[row, part] as const] : [];
			}),
		);
		const result = { ...sharp, rows };
		this.known.set(key, { inputs, look, source: block, shown, placed: result });
		return result;
	}

	forget(sheetId: string, blockKey: string): void {
		this.known.delete(nameOf(sheetId, blockKey));
	}

	clear(): void {
		this.known.clear();
	}
}

const nameOf = (sheetId: string, blockKey: string) => `${sheetId}/${blockKey}`;

/** What was in them would look out around the text that is written there. */
function writtenCells(
	{ textEdits }: SheetVectorData,
	{ startRow, endRow: lastRow, startColumn, endColumn: lastColumn }: SheetBlock,
): { column: number; row: number; endRow?: number }[] {
	return textEdits.flatMap(({ parent, column, row, endColumn = column, endRow = row }) => {
		const isHere =
			parent === undefined &&
			column !== undefined &&
			row !== undefined &&
			endRow! >= startRow &&
			row <= lastRow &&
			endColumn! >= startColumn &&
			column <= lastColumn;
		return isHere ? [{ column, row, endRow }] : [];
	});
}

/** Two blocks with the same sizes look the same, wherever on the sheet their first cells lie. */
function sizesOf({ startRow, endRow, startColumn, endColumn }: SheetBlock, geometry: SheetGeometry): string {
	const axes = [
		[geometry.getColumnsGeometry(), startColumn, endColumn + REACH],
		[geometry.getRowsGeometry(), startRow, endRow],
	] as const;
	return axes
		.flatMap(([axis, first, last]) =>
			Array.from({ length: last + 1 - first }, (_, i) => {
				const { size } = axis.getElementData(first + i) ?? {};
				return `${size} ${axis.getElementData(first + i, 'printtwips')?.size}`;
			}),
		)
		.join();
}

/** Letters don't shrink with their cell. The server leaves them out, but only in the next block. */
function withoutHidden(block: SheetBlock, geometry: SheetGeometry): SheetBlock {
	const [columns, rows] = [geometry.getColumnsGeometry(), geometry.getRowsGeometry()];
	const isHidden = ({ column, endColumn = column }: CellText) => {
		const next = columns.getNextVisibleIndex(column - 1, IndexDirection.Forward);
		return next < 0 || next > endColumn;
	};
	const shown = new Map([...block.rows].filter(([row]) => rows.getElementData(row)?.size !== 0));
	const cells = [...shown].flatMap(([row, { content }]) =>
		((content.layers?.text ?? []) as readonly CellText[])
			.filter(isHidden)
			.map(({ column }) => ({ column, row })),
	);
	return tavloBlockWithoutCellText({ ...block, rows: shown }, cells);
}
