/**
 * Sheets that the client draws itself. Their cells come in blocks, with drawing primitives whose places are named by
 * cells: nothing in them depends on the zoom, and columns can become wider without a new block.
 */

import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import type { CaretPlace } from '../cursors';
import type { DeltaHead, PrimitivesHead, VectorEntry } from './pages';
import type { Primitive, RunPrimitive } from './primitives';

/** The index of a column or row, and twips from its start, as printed. */
export type CellPosition = readonly [index: number, offset: number];

/** Each horizontal position names a column, each vertical one a row. */
export interface CellPositionRange {
	readonly x: CellPosition;
	readonly y: CellPosition;
	readonly right: CellPosition;
	readonly bottom: CellPosition;
}

/** Of a block: its place among the others, and the cells that it has, the last ones included. */
export interface BlockPlace {
	blockRow: number;
	blockColumn: number;
	startRow: number;
	startColumn: number;
	endRow: number;
	endColumn: number;
}

/**
 * By their names: "background" and "borders" of the cells; their "text", and "extras" and "marks" over it; "gridCover",
 * below all of them, where no line of the grid may show.
 */
export type BlockLayers = { readonly [name: string]: readonly Primitive[] | undefined };

/** One row of a block, or the borders of all of it. */
export interface BlockPart<Range = CellPositionRange> {
	readonly version: number;
	/** Without layers there is nothing in it any more. */
	readonly content: { readonly ink?: Range; readonly layers?: BlockLayers };
}

export interface RowPart extends BlockPart {
	readonly row: number;
}

/** The text of one cell. Its runs are the children. */
export interface CellText extends Primitive {
	readonly column: number;
	readonly row: number;
	/** Of merged cells: their text shows as long as any of their columns does. */
	readonly endColumn?: number;
}

/** Areas where no line of the grid may show. */
export interface GridCover<Range = CellPositionRange> extends Primitive {
	readonly areas?: readonly { readonly rect?: Range }[];
}

export interface SheetBlockUpdate extends BlockPlace {
	/** Above 0: only what has changed since that version. Otherwise all of the block. */
	from?: number;
	version: number;
	bounds: CellPositionRange;
	rows: readonly RowPart[];
	/** Without them, they are what they were. */
	borders?: BlockPart;
}

/** What somebody is writing. It lies over the cells. */
export interface SheetTextEdit {
	viewId: number;
	/** The first cell, and the last one if there are several. */
	column?: number;
	row?: number;
	endColumn?: number;
	endRow?: number;
	/** The drawing object whose text it is. */
	parent?: number;
	/** Fills the cells below it. */
	background?: string;
	/** In twips from the corner of the first cell; for the text of an object, of the sheet. */
	primitives: readonly Primitive[];
}

/** `by` columns or rows were put in before the index `at`; below 0, as many were taken out there. */
export interface IndexShift {
	axis: 'rows' | 'columns';
	at: number;
	by: number;
	/** Blocks that are older name their cells by where they were before. */
	version: number;
}

/** Its places are print twips from the corner of the cell that it is tied to. */
export interface SheetObject extends Omit<VectorEntry, 'id'> {
	anchorColumn: number;
	anchorRow: number;
	path?: readonly PathPolygon[];
}

/** Cells that the objects of a block paint into, the last ones included. */
export type ObjectBlock = BlockPlace;

/** How text begins in an empty cell, in twips. A cell with a look of its own has an empty run instead. */
export interface PlainText {
	run: RunPrimitive;
	/** From the left edge of the cell. */
	left: number;
	/** From its lower edge up to where letters stand. */
	above: number;
}

/** Looks that runs of text have in common, by the names that the runs give. */
export type TextStyles = Readonly<Record<string, object>>;

/** What both answers may have. In a change, what is missing is as it was. */
export interface SheetContent {
	blocks?: readonly SheetBlockUpdate[];
	textStyles?: TextStyles;
	drawOrder?: readonly number[];
	objects?: Readonly<Record<string, SheetObject>>;
	objectBlocks?: readonly ObjectBlock[];
	textEdits?: readonly SheetTextEdit[];
	shifts?: readonly IndexShift[];
	plainText?: PlainText;
	/** Where this view writes in a cell; each line of it is a paragraph. None while it writes nothing. */
	caret?: CaretPlace;
}

/** ← The blocks that were asked for. */
export interface SheetPrimitives extends PrimitivesHead, SheetContent {
	blockRows: number;
	blockColumns: number;
}

/** ← What has changed in the blocks that the client has asked for. */
export interface SheetPrimitivesDelta extends DeltaHead, SheetContent {}
