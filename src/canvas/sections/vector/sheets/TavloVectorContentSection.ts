/**
 * Shows a sheet that the client draws itself, over the grid and under the cell cursor. In each frame it names the blocks
 * of cells that its panes need, and draws those that there are. Texts, which take longest, are kept as pictures by
 * `TextRasters`.
 *
 * The canvas has no exact numbers for places a million pixels away: everything is drawn from the corner of its pane.
 */

import { RenderManager } from '../../../../app/tiles/RenderManager';
import type { TavloVectorManager } from '../../../../app/vector/sheets/TavloVectorManager';
import { vectorChanges } from '../../../../app/vector/VectorChangeListeners';
import type { Pane } from '../../../../app/view/panes';
import { app } from '../../../../core/app';
import type { SheetDimension } from '../../../../geometry/sheet/SheetDimension';
import type { SheetGeometry } from '../../../../geometry/sheet/SheetGeometry';
import type { XY } from '../../../../geometry/XY';
import type { TavloTileLayer } from '../../../../layer/tile/sheets/TavloTileLayer';
import type { Primitive, Transform } from '../../../../protocol/vectors/primitives';
import type { GridCover, ObjectBlock } from '../../../../protocol/vectors/sheets';
import {
	type PlacedBlock,
	type PlacedRange,
	type SheetBlock,
	type SheetVectorData,
	tavloBlockKey,
} from '../../../../vector/sheets/blocks';
import {
	cellLayers,
	coverGrid,
	type DrawnPart,
	drawCellEdit,
	drawPrimitives,
} from '../../../../vector/sheets/drawing';
import { tavloHeldBlocks } from '../../../../vector/sheets/heldBlocks';
import { tavloMirroredTextRuns } from '../../../../vector/sheets/mirroredText';
import { tavloLayerId, tavloPlacedMatrix } from '../../../../vector/sheets/objectPlacing';
import { CanvasSectionObject } from '../../../CanvasSectionObject';
import { CSections } from '../../../CSections';
import { cellOrigin, type Frame, type SheetPane } from './SheetPane';
import { TextRasters } from './TextRasters';

/** While nothing is known of a sheet. */
const BLOCK_ROWS = 64;
/**
 * Both are fallbacks for `drawPane`, which takes the block size from the sheet itself as soon as
 * one is there.
 */
const BLOCK_COLUMNS = 16;

/** Grey that can be seen on light and dark sheets. */
const PLACEHOLDER_COLOR = 'rgba(128, 128, 128, 0.25)';
/** Where more cells are missing, they are too small for bars. */
const MOST_PLACEHOLDERS = 4096;

/** Cells in sight whose block hasn't come, the last ones included. */
interface WaitingRange {
	/**
	 * An end may lie before its start once a range is clipped to the used cells; `countOf` then
	 * gives 0 and the range is dropped.
	 */
	startColumn: number;
	endColumn: number;
	startRow: number;
	endRow: number;
}

interface WantedBlock {
	block: [row: number, column: number];
	inView: boolean;
	/** From the middle of its pane, in blocks. */
	distance: number;
}

/** What all panes of a frame have in common. */
interface SheetFrame {
	/**
	 * Made anew by `onDraw` for each frame and handed to one pane after the other. `drawPane` adds
	 * to `wanted` and `kept` and raises `span`; `askForBlocks` reads them when all panes are done.
	 */
	part: number;
	geometry: SheetGeometry;
	twipsPerPixel: number;
	sheet?: SheetVectorData;
	/** The last column and row with a content. */
	used: { column: number; row: number };
	/**
	 * A block that two panes hold is listed once for each, while `kept` has its key only once.
	 */
	wanted: WantedBlock[];
	kept: Set<string>;
	/** The most blocks that a pane shows. */
	span: { rows: number; columns: number };
}

export class TavloVectorContentSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	/** The last frame lacked nothing that is in sight. */
	isWhole = false;
	private readonly rasters: TextRasters;
	/** Texts that are written on a sheet from right to left, turned round. */
	private readonly mirroredEdits = new WeakMap<readonly Primitive[], Primitive[]>();

	constructor(private readonly manager: TavloVectorManager) {
		super(CSections.TavloVectorContent.name, CSections.TavloVectorContent);
		this.rasters = new TextRasters(manager);
	}

	/**
	 * The listeners are arrow functions in fields, so `onRemove` passes the same objects that were
	 * added here. A method bound on the spot would not be found again.
	 */
	override onInitialize(): void {
		vectorChanges.add(this.onChanged);
		this.manager.onReclaimGraphicsMemory(this.onReclaimGraphicsMemory);
	}

	override onRemove(): void {
		vectorChanges.remove(this.onChanged);
		this.manager.offReclaimGraphicsMemory(this.onReclaimGraphicsMemory);
		this.rasters.clear();
	}

	private readonly onChanged = () => app.sectionContainer.requestReDraw();

	/** What is in sight stays: a window without the focus is still looked at. */
	private readonly onReclaimGraphicsMemory = () => this.rasters.keepOnlyShown();

	/**
	 * The order matters: `beginFrame` resets what the rasters know of the frame, each pane then
	 * draws and queues its texts, and `endFrame` evicts and plans the idle work from what the
	 * panes have left. Blocks are asked for last, when the needs of all panes are known.
	 */
	override onDraw(): void {
		const layer = app.map._docLayer as TavloTileLayer;
		// Written as `!(part >= 0)`, the test also stops an undefined part. A tile size of 0 would
		// make `twipsPerPixel` 0, by which nearly every place is divided later.
		const { sheetGeometry: geometry, _selectedPart: part } = layer;
		// While sheets are being changed over, the places may still be those of the one before.
		if (!(part >= 0) || geometry?.getPart() !== part || !app.tile.size.x) return;
		const { renderer } = this.manager;
		renderer.setDocumentBackground(app.sectionContainer.getDocumentBackgroundColor());
		renderer.setEditViewContentVisible(true);
		// The size is turned into the last position that belongs to it, so content that ends
		// exactly on a cell's edge doesn't count the next cell. A size of 0 gives position 0 and
		// so the first cell.
		const lastOf = (axis: SheetDimension, size: number) =>
			axis.getIndexFromPos(Math.max(0, size - 1), 'printtwips');
		const frame: SheetFrame = {
			part,
			geometry,
			twipsPerPixel: app.tile.size.x / RenderManager.tileSize,
			sheet: this.manager.getSheet(part),
			used: {
				column: lastOf(geometry.getColumnsGeometry(), layer._usedSize.x),
				row: lastOf(geometry.getRowsGeometry(), layer._usedSize.y),
			},
			wanted: [],
			kept: new Set(),
			span: { rows: 1, columns: 1 },
		};
		const scale = layer._map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
		const isZooming = app.sectionContainer.isInZoomAnimation();
		// Starts as true and is only lowered from here on: by a pane that waits for cells, or by
		// texts for which there was no time.
		this.isWhole = true;
		this.rasters.beginFrame(frame.sheet?.id ?? '', frame.twipsPerPixel);
		for (const pane of app.activeDocument.activeLayout.getPanes()) this.drawPane(frame, pane, scale);
		if (!this.rasters.endFrame(isZooming)) this.isWhole = false;
		// The frames of a zoom show what there is, at another scale.
		if (!isZooming) this.askForBlocks(frame);
	}

	/**
	 * Blocks in sight come first, and among equals those nearest to the middle of their pane.
	 * `kept` has the keys of all that are wanted, so that `evict` is told of the ones around the
	 * view as well.
	 */
	private askForBlocks({ part, wanted, kept, span }: SheetFrame): void {
		wanted.sort((a, b) => Number(b.inView) - Number(a.inView) || a.distance - b.distance);
		const direction = app.activeDocument.activeLayout.getLastPanDirection();
		this.manager.requestBlocks(
			part,
			wanted.map(({ block }) => block),
			direction,
			span,
		);
		this.manager.evict(part, kept);
	}

	/**
	 * Works out which blocks the pane needs, notes them in the frame, sorts them into drawn,
	 * waiting and ahead, and then draws. All lengths are divided by `scale` first, and the context
	 * multiplies them back, so the same code serves a zoom and a still page.
	 */
	private drawPane(frame: SheetFrame, { area, origin }: Pane, scale: number): void {
		const { geometry, sheet } = frame;
		const [columns, rows] = [geometry.getColumnsGeometry(), geometry.getRowsGeometry()];
		const [left, top, width, height] = area.toRectangle().map((side) => side / scale);
		if (!(width > 0 && height > 0)) return;
		// A place on the section is the place on the sheet less this offset. With an offset of
		// 4950, a pane whose area begins at 5000 has its view begin at 50, and a cell that starts
		// at 5020 is drawn at 70.
		const offset = { x: (this.myTopLeft[0] - origin[0]) / scale, y: (this.myTopLeft[1] - origin[1]) / scale };
		const view = {
			left: left - offset.x,
			top: top - offset.y,
			right: left + width - offset.x,
			bottom: top + height - offset.y,
		};
		const pane: SheetPane = { offset, view, geometry, mirrored: this.isTavloRTL() };

		const firstColumn = columns.getIndexFromPos(left, 'corepixels');
		const firstRow = rows.getIndexFromPos(top, 'corepixels');
		const { blockRows = BLOCK_ROWS, blockColumns = BLOCK_COLUMNS } = sheet ?? {};
		// One pixel less, as a pane of 100 pixels from 0 covers 0 to 99; without it a cell that
		// begins right behind the pane would count as shown.
		const endColumn = columns.getIndexFromPos(left + width - 1, 'corepixels');
		const endRow = rows.getIndexFromPos(top + height - 1, 'corepixels');
		const across = tavloHeldBlocks(columns, firstColumn, endColumn, blockColumns);
		const down = tavloHeldBlocks(rows, firstRow, endRow, blockRows);
		if (!across.view.length || !down.view.length) return;
		const shown = {
			startColumn: firstColumn,
			endColumn: across.lastShown,
			startRow: firstRow,
			endRow: down.lastShown,
		};
		frame.span.rows = Math.max(frame.span.rows, down.view.length);
		frame.span.columns = Math.max(frame.span.columns, across.view.length);

		// Measured in blocks, like the centres that `want` compares it with. Rows 0 to 63 in
		// blocks of 64 give (0 + 63 + 1) / 2 / 64 = 0.5, which is the centre of block 0, so its
		// distance down is 0.
		const middle = {
			row: (shown.startRow + shown.endRow + 1) / 2 / blockRows,
			column: (shown.startColumn + shown.endColumn + 1) / 2 / blockColumns,
		};
		const want = (row: number, column: number, inView: boolean) => {
			frame.kept.add(tavloBlockKey(row, column));
			const distance = Math.hypot(row + 0.5 - middle.row, column + 0.5 - middle.column);
			frame.wanted.push({ block: [row, column], inView, distance });
		};
		const [drawn, ahead]: [PlacedBlock[], SheetBlock[]] = [[], []];
		const waiting: WaitingRange[] = [];
		for (const row of down.held) {
			for (const column of across.held) {
				want(row, column, down.view.includes(row) && across.view.includes(column));
				const block = sheet?.blocks.get(tavloBlockKey(row, column));
				// The block begins below the last row in sight. It is still wanted, but neither
				// drawn nor counted as missing; if it has come, its texts can be made while the
				// page is idle.
				if (row * blockRows > shown.endRow) {
					if (block) ahead.push(block);
					continue;
				}
				const placed = block && this.manager.placedBlock(sheet!, block);
				if (placed) drawn.push(placed);
				else {
					// Cut to what is both in sight and used. With blocks of 64 rows, rows 100 to
					// 180 shown and 110 the last used one, block row 1 waits for rows 100 to 110.
					const range = {
						startColumn: Math.max(column * blockColumns, shown.startColumn),
						endColumn: Math.min((column + 1) * blockColumns - 1, shown.endColumn, frame.used.column),
						startRow: Math.max(row * blockRows, shown.startRow),
						endRow: Math.min((row + 1) * blockRows - 1, shown.endRow, frame.used.row),
					};
					// A block with no used cell in sight leaves nothing to wait for, so the frame
					// can be whole without it.
					if (countOf(range) > 0) waiting.push(range);
				}
			}
		}
		if (waiting.length) this.isWhole = false;
		// Objects can reach into the view from a block that isn't held for its cells. Such blocks
		// are asked for as if they were in sight, unless this pane or an earlier one already wants
		// them.
		for (const block of sheet?.objectBlocks ?? []) {
			const key = tavloBlockKey(block.blockRow, block.blockColumn);
			if (meets(block, shown) && !frame.kept.has(key)) want(block.blockRow, block.blockColumn, true);
		}

		const { context } = this;
		// `drawCells` sets a clip and doesn't take it back: this pair of `save` and `restore` ends
		// it, together with the mirroring and the scale. Without it the next pane would be cut to
		// this one.
		context.save();
		this.mirrorOnRTLSheet();
		if (scale !== 1) context.scale(scale, scale);
		this.drawCells(frame, pane, drawn, waiting);
		context.restore();
		if (sheet) this.rasters.queue(pane, sheet, drawn, ahead);
	}

	/**
	 * Paints from the bottom up: objects behind the cells, covers over the grid, backgrounds and
	 * borders, placeholders, texts, objects in front, and last the cells that are being edited.
	 */
	private drawCells(
		{ sheet, twipsPerPixel }: SheetFrame,
		pane: SheetPane,
		blocks: readonly PlacedBlock[],
		waiting: readonly WaitingRange[],
	): void {
		const { context, manager } = this;
		const { view } = pane;
		context.beginPath();
		context.rect(view.left, view.top, view.right - view.left, view.bottom - view.top);
		context.clip();

		if (sheet) this.drawObjects(pane, sheet, 'back', twipsPerPixel);
		// The origin is found once for each block and used by all later passes. A block whose
		// first cell has no geometry is left out.
		const drawn = blocks.flatMap((block) => {
			const origin = cellOrigin(pane, block.startColumn, block.startRow);
			if (!origin) return [];
			const parts = [...(block.borders ? [block.borders] : []), ...block.rows.values()];
			return { block, origin, parts: parts.filter((part) => isInSight(part, origin, twipsPerPixel, view)) };
		});
		const paper = app.sectionContainer.getDocumentBackgroundColor();
		// A pass of its own, finished for all blocks before any background or border, so that the
		// cover of one block can't paint over what its neighbour has drawn at their common edge.
		for (const { origin, parts } of drawn) {
			for (const part of parts) coverGrid(context, part, origin, twipsPerPixel, paper, this.getLineWidth());
		}
		// The layer is the outer loop: one is finished in all blocks before the next begins. The
		// other layers are skipped, as texts come from the rasters.
		for (const { name, shiftX, shiftY } of cellLayers) {
			if (name !== 'background' && name !== 'borders') continue;
			for (const { origin, parts } of drawn) {
				const shifted = { x: origin.x + shiftX, y: origin.y + shiftY };
				for (const { content } of parts) {
					drawPrimitives(context, manager.renderer, shifted, twipsPerPixel, content.layers?.[name]);
				}
			}
		}
		// A full block of 64 by 16 cells counts 1024, so four of them still get bars and a fifth
		// takes them away from all.
		if (waiting.reduce((sum, range) => sum + countOf(range), 0) <= MOST_PLACEHOLDERS) {
			for (const range of waiting) this.drawPlaceholders(pane, range);
		}
		const drawPlaceholder = (column: number, row: number) => this.drawPlaceholder(pane, column, row);
		for (const { block, origin } of drawn) {
			this.rasters.draw(context, block, origin, view, drawPlaceholder);
		}
		if (!sheet) return;
		this.drawObjects(pane, sheet, 'front', twipsPerPixel);
		this.drawTextEdits(pane, sheet, twipsPerPixel);
	}

	/** Behind the cells, or in front of them. */
	private drawObjects(
		pane: SheetPane,
		{ part }: SheetVectorData,
		side: 'back' | 'front',
		twipsPerPixel: number,
	): void {
		// Called twice for each pane, once for either side, and goes through the objects in the
		// given order, so later ones lie over earlier ones.
		const data = this.manager.objectsOf(part);
		const origin = { x: -pane.offset.x, y: -pane.offset.y };
		for (const id of data?.order ?? []) {
			if (this.manager.isDrawnElsewhere(id)) continue;
			const { layer = 0, primitives = [], x, y, width = 0, height = 0 } = data!.objects.get(id) ?? {};
			// Only the back layer belongs to the side `back`; every other layer is drawn in front.
			if ((layer === tavloLayerId('back')) !== (side === 'back')) continue;
			// An object without a place can't be tested against the view, so it is drawn in any
			// case.
			const isPlaced = x !== undefined && y !== undefined;
			if (isPlaced && !paintsInto({ x, y, width, height }, origin, twipsPerPixel, pane.view)) continue;
			for (const primitive of primitives) this.drawOnSheet(pane, primitive, twipsPerPixel);
		}
	}

	/** From the pane's corner: what the primitive is moved by may be a million pixels. */
	private drawOnSheet({ offset }: SheetPane, primitive: Transform, twipsPerPixel: number): void {
		const { matrix = [1, 0, 0, 1, 0, 0] } = primitive;
		// The shift is taken out of the matrix and joined with the pane's offset before anything
		// reaches the canvas. At 15 twips per pixel, a shift of 15000000 is 1000000 pixels; with
		// an offset of 999900 the origin is just 100.
		const [a, b, c, d, x, y] = primitive.type === 'transform' ? matrix : [1, 0, 0, 1, 0, 0];
		const origin = { x: x / twipsPerPixel - offset.x, y: y / twipsPerPixel - offset.y };
		const near = primitive.type === 'transform' ? { ...primitive, matrix: [a, b, c, d, 0, 0] } : primitive;
		drawPrimitives(this.context, this.manager.renderer, origin, twipsPerPixel, [near]);
	}

	/** Over the cells that somebody writes in. */
	private drawTextEdits(pane: SheetPane, sheet: SheetVectorData, twipsPerPixel: number): void {
		for (const edit of this.manager.textEditsOf(sheet)) {
			const { parent, column, row, endColumn = column, endRow = row } = edit;
			// The text belongs to an object rather than a cell, so it is placed by that object's
			// matrix. While its placing isn't known, it is left out.
			if (parent !== undefined) {
				const placing = this.manager.objectPlacingOf(sheet.part, parent);
				if (!placing) continue;
				const matrix = tavloPlacedMatrix(placing, [1, 0, 0, 1, 0, 0]);
				const text: Transform = { type: 'transform', matrix, children: edit.primitives };
				this.drawOnSheet(pane, text, twipsPerPixel);
				continue;
			}
			if (column === undefined || row === undefined) continue;
			const start = cellOrigin(pane, column, row);
			if (!start) continue;
			// The corner where the cell behind the last one begins, so a merged range is spanned
			// whole. It is undefined where the geometry has no such cell, and is passed on like
			// that.
			const end = cellOrigin(pane, endColumn! + 1, endRow! + 1);
			// The context is already mirrored for such a sheet, so the text runs have to be turned
			// once more to be readable.
			const primitives = pane.mirrored ? this.mirrored(edit.primitives) : edit.primitives;
			const shown = { ...edit, primitives };
			drawCellEdit(
				this.context,
				this.manager.renderer,
				shown,
				start,
				end,
				twipsPerPixel,
				this.getLineWidth(),
			);
		}
	}

	/**
	 * The copy is found by the identity of the array and goes when the array does. An array that
	 * is changed in place would keep its old copy.
	 */
	private mirrored(primitives: readonly Primitive[]): readonly Primitive[] {
		let copy = this.mirroredEdits.get(primitives);
		if (!copy) {
			copy = tavloMirroredTextRuns(primitives);
			this.mirroredEdits.set(primitives, copy);
		}
		return copy;
	}

	// --- Bars in the place of texts that are still to come

	private drawPlaceholders(
		pane: SheetPane,
		{ startColumn, endColumn, startRow, endRow }: WaitingRange,
	): void {
		// Gathered once, as each row needs the same columns again.
		const columns: { startpos: number; size: number }[] = [];
		pane.geometry
			.getColumnsGeometry()
			.forEachInRange(startColumn, endColumn, (_, data) => columns.push(data));
		pane.geometry.getRowsGeometry().forEachInRange(startRow, endRow, (_, row) => {
			for (const column of columns) this.drawBar(pane, column, row);
		});
	}

	private drawPlaceholder(pane: SheetPane, column: number, row: number): void {
		const across = pane.geometry.getColumnsGeometry().getElementData(column);
		const down = pane.geometry.getRowsGeometry().getElementData(row);
		// Columns and rows of size 0 have no room for a bar.
		if (across?.size && down?.size) this.drawBar(pane, across, down);
	}

	private drawBar(
		{ offset }: SheetPane,
		column: { startpos: number; size: number },
		row: { startpos: number; size: number },
	): void {
		// The bar stays smaller than its cell. At a `dpiScale` of 1, a column of 100 pixels gets a
		// bar of 16, placed 42 from its start; one of 20 pixels gets 8, placed 6 from its start.
		const width = Math.min(16 * app.dpiScale, 0.4 * column.size);
		const height = Math.min(5 * app.dpiScale, 0.3 * row.size);
		this.context.fillStyle = PLACEHOLDER_COLOR;
		this.context.fillRect(
			Math.round(column.startpos - offset.x + (column.size - width) / 2),
			Math.round(row.startpos - offset.y + (row.size - height) / 2),
			Math.round(width),
			Math.round(height),
		);
	}
}

/** A merged cell may begin above the view, and its cover reach into it. */
function isInSight({ content }: DrawnPart, origin: XY, twipsPerPixel: number, view: Frame): boolean {
	// A part without layers has nothing to draw. One whose ink has no known range counts as in
	// sight, since leaving it out could lose something visible.
	const { ink, layers } = content;
	if (!layers) return false;
	const covers = (layers.gridCover ?? []) as readonly GridCover<PlacedRange>[];
	const paints = (range?: PlacedRange) => !range || paintsInto(range, origin, twipsPerPixel, view);
	return paints(ink) || covers.some(({ areas }) => areas?.some(({ rect }) => paints(rect)));
}

/** With a pixel around it, as some layers are drawn off. */
function paintsInto(
	{ x, y, width, height }: PlacedRange,
	origin: XY,
	twipsPerPixel: number,
	view: Frame,
): boolean {
	// Ranges that only touch the view with their extra pixel count as well: one too many costs a
	// little time, one too few leaves a gap.
	return (
		origin.x + (x + width) / twipsPerPixel + 1 >= view.left &&
		origin.x + x / twipsPerPixel - 1 <= view.right &&
		origin.y + (y + height) / twipsPerPixel + 1 >= view.top &&
		origin.y + y / twipsPerPixel - 1 <= view.bottom
	);
}

function countOf({ startColumn, endColumn, startRow, endRow }: WaitingRange): number {
	// Both ends are included, so columns 3 to 5 are three. Each side is held at 0 by itself, or
	// two negative ones would multiply to a positive count.
	return Math.max(0, endColumn + 1 - startColumn) * Math.max(0, endRow + 1 - startRow);
}

/**
 * Both ranges include their ends, so sharing a single row and column is enough.
 */
function meets(block: ObjectBlock, shown: WaitingRange): boolean {
	return (
		block.startColumn <= shown.endColumn &&
		block.endColumn >= shown.startColumn &&
		block.startRow <= shown.endRow &&
		block.endRow >= shown.startRow
	);
}
