/**
 * Marks ranges of cells over the sheet: the tables that can be edited, each with a handle by which it is made
 * larger, and the group of sparklines that the cell cursor stands in. It also knows the merged cells.
 *
 * Ranges are bounds of whole columns (x) and rows (y), both ends included.
 */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { Bounds } from '../../../geometry/Bounds';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { tableRangeCommand } from '../../../protocol/cells';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { CellRangeHandleSection } from './CellRangeHandleSection';

export interface SheetCellRanges {
	tables: { editable: boolean; range: Bounds }[];
	mergedCells: Bounds[];
	sparklineGroups: Bounds[][];
}

export interface MarkerStyle {
	/** Nothing is drawn without one. */
	color?: string;
	dashed?: boolean;
	/** Filled instead of outlined. */
	fillOpacity?: number;
	/** Each range gets a handle, whose drag ends with this command. */
	handleCommand?: string;
}

/** [first column, first row, last column, last row] */
export type CellRange = [startColumn: number, startRow: number, endColumn: number, endRow: number];

const TABLES = 'TableRange';
const DRAG = 'HandleDrag';

export class CellRangeMarkerSection extends CanvasSectionObject {
	override documentObject = true;
	override isAlwaysVisible = true;
	override interactable = false;

	override sectionProperties = {
		/** By the index of the sheet. */
		sheetCellRanges: new Map<number, SheetCellRanges>(),
		markers: new Map<string, { cellRanges: Bounds[]; part: number; style: MarkerStyle }>(),
		/** How many handles each marker has. */
		handleCounts: new Map<string, number>(),
	};

	constructor() {
		super(CSections.CellRangeMarker.name, CSections.CellRangeMarker);
	}

	// What ranges a sheet has

	setSheetCellRanges(part: number, ranges: SheetCellRanges): void {
		this.sectionProperties.sheetCellRanges.set(part, ranges);
		this.containerObject?.requestReDraw();
	}

	hasSheetCellRanges(part: number): boolean {
		return this.sectionProperties.sheetCellRanges.has(part);
	}

	/** Of one sheet, or of all. */
	clearSheetCellRanges(part?: number): void {
		if (part === undefined) this.sectionProperties.sheetCellRanges.clear();
		else this.sectionProperties.sheetCellRanges.delete(part);
	}

	getMergedCellAt(part: number, column: number, row: number): Bounds | undefined {
		return this.rangesOf(part)?.mergedCells.find((cell) => cell.contains([column, row]));
	}

	/** The range with every merged cell whole that it touches. One may lead to the next. */
	coverMergedCells(part: number, cellRange: CellRange): CellRange {
		const [startColumn, startRow, endColumn, endRow] = cellRange;
		const range = new Bounds([startColumn, startRow], [endColumn, endRow]);
		const mergedCells = this.rangesOf(part)?.mergedCells ?? [];
		let touched: Bounds | undefined;
		do {
			touched = mergedCells.find((cell) => range.intersects(cell) && !range.contains(cell));
			if (touched) range.extend(touched.min).extend(touched.max);
		} while (touched);
		return [range.min.x, range.min.y, range.max.x, range.max.y];
	}

	getSparklineGroupAtCursor(part: number): Bounds[] | undefined {
		const { visible, address } = app.tavlo.cellCursor;
		if (!visible) return undefined;
		return this.rangesOf(part)?.sparklineGroups.find((group) =>
			group.some((range) => range.contains([address.x, address.y])),
		);
	}

	private rangesOf(part: number): SheetCellRanges | undefined {
		return this.sectionProperties.sheetCellRanges.get(part);
	}

	// Markers

	/** Marks the tables that can be edited. */
	showTableMarkers(part: number): void {
		const tables = this.rangesOf(part)?.tables.filter(({ editable }) => editable) ?? [];
		if (!tables.length) {
			this.clearMarkers(TABLES);
			return;
		}
		const ranges = tables.map(({ range }) => range);
		const color = themeColor('--color-primary');
		this.setMarkers(TABLES, ranges, part, { color, handleCommand: tableRangeCommand });
	}

	/** The range that the drag of a handle is heading for. */
	showDragRange(cellRange: Bounds, part: number, color: string): void {
		this.setMarkers(DRAG, [cellRange], part, { color, dashed: true });
	}

	hideDragRange(): void {
		this.clearMarkers(DRAG);
	}

	setMarkers(name: string, cellRanges: Bounds[], part: number, style: MarkerStyle): void {
		this.sectionProperties.markers.set(name, { cellRanges, part, style });
		this.syncHandles(name);
		this.containerObject?.requestReDraw();
	}

	clearMarkers(name: string): void {
		if (!this.sectionProperties.markers.delete(name)) return;
		this.syncHandles(name);
		this.containerObject?.requestReDraw();
	}

	// Handles

	handleName(name: string, index: number): string {
		return `${name} handle ${index}`;
	}

	/** Never during a paint: each section that comes or goes has all of them laid out anew. */
	private syncHandles(name: string): void {
		const { markers, handleCounts } = this.sectionProperties;
		const marker = markers.get(name);
		const isHandled =
			marker?.style.handleCommand !== undefined &&
			marker.part === app.map._docLayer._selectedPart &&
			app.map.isEditMode();
		const wanted = isHandled ? marker.cellRanges.length : 0;
		const held = handleCounts.get(name) ?? 0;
		for (let index = held; index < wanted; index++) {
			this.containerObject?.addSection(new CellRangeHandleSection(this.handleName(name, index), this));
		}
		for (let index = wanted; index < held; index++) {
			this.containerObject?.removeSection(this.handleName(name, index));
		}
		handleCounts.set(name, wanted);
		if (wanted && app.map._docLayer.sheetGeometry) this.positionHandles(name);
	}

	private positionHandles(name: string): void {
		const { markers, handleCounts } = this.sectionProperties;
		const marker = markers.get(name);
		if (!marker?.style.handleCommand) return;
		for (let index = 0; index < (handleCounts.get(name) ?? 0); index++) {
			const handle = this.containerObject?.getSectionWithName<CellRangeHandleSection>(
				this.handleName(name, index),
			);
			const range = marker.cellRanges[index];
			const { pX2, pY2 } = placeOf(range);
			handle?.calculatePositionViaCellCursor([pX2, pY2]);
			handle?.setCellRange(range, marker.part, marker.style.handleCommand);
		}
	}

	// Painting

	override onDraw(): void {
		const { context } = this;
		const { sheetGeometry, _selectedPart: part } = app.map._docLayer;
		if (!sheetGeometry) return;
		context.save();
		context.resetTransform();
		context.lineJoin = 'miter';
		context.lineCap = 'butt';
		context.lineWidth = app.roundedDpiScale;
		for (const [name, marker] of this.sectionProperties.markers) {
			if (marker.part !== part) continue;
			this.drawRanges(marker.cellRanges, marker.style);
			this.positionHandles(name);
		}
		const sparklines = this.getSparklineGroupAtCursor(part);
		if (sparklines) {
			this.drawRanges(sparklines, { color: themeColor('--color-primary') || '#0b87e7', fillOpacity: 0.25 });
		}
		context.restore();
	}

	private drawRanges(ranges: Bounds[], { color, dashed, fillOpacity }: MarkerStyle): void {
		if (!color) return;
		const { context } = this;
		const dash = 4 * app.roundedDpiScale;
		context.strokeStyle = context.fillStyle = color;
		context.setLineDash(dashed ? [dash, dash] : []);
		context.globalAlpha = fillOpacity ?? 1;
		for (const range of ranges) this.drawViewRectangle(placeOf(range), fillOpacity !== undefined);
		context.globalAlpha = 1;
	}
}

/** From the corner of the first cell to that of the last. */
function placeOf({ min, max }: Bounds): SimpleRectangle {
	const geometry = app.map._docLayer.sheetGeometry!;
	const first = geometry.getCellSimpleRectangle(min.x, min.y);
	const last = geometry.getCellSimpleRectangle(max.x, max.y);
	return new SimpleRectangle(first.x1, first.y1, last.x2 - first.x1, last.y2 - first.y1);
}
