/**
 * Where the cells of a sheet lie: its columns and its rows. The client keeps one for the sheet that it shows, the
 * server one for each scale at which somebody looks at a sheet.
 */

import { Point } from '../Point';
import { type Quad, type ReadonlyQuad, SimpleRectangle } from '../SimpleRectangle';
import { type DimensionReport, SheetDimension, type SheetUnit } from './SheetDimension';
import { upTo } from './SpanList';

export interface SheetReport {
	/** The indexes of the last column and the last row, as texts. */
	maxtiledcolumn: string;
	maxtiledrow: string;
	/** The index of the sheet, and what it is known by wherever it is moved. */
	part: number;
	hash?: string;
	/** What a later report leaves out is as it was. */
	columns?: Partial<DimensionReport>;
	rows?: Partial<DimensionReport>;
}

export class SheetGeometry {
	private readonly columns = new SheetDimension();
	private readonly rows = new SheetDimension();
	private part = -1;
	private hash?: string;

	/** Throws when the report makes no sense; then everything stays as it was. */
	update(report: SheetReport): void {
		const columns = this.columns.read(report.columns ?? {});
		const rows = this.rows.read(report.rows ?? {});
		for (const [key, axis] of [
			['maxtiledcolumn', columns],
			['maxtiledrow', rows],
		] as const) {
			// The sheet may end before its lists do.
			const [last, end] = [Number(report[key]), axis.shown.lasts.at(-1)!];
			if (!(last <= end)) throw new Error(`response has a ${key} beyond its lists`);
			if (last < end) axis.shown = upTo(axis.shown, last);
		}
		this.columns.take(columns);
		this.rows.take(rows);
		this.part = report.part;
		this.hash = report.hash;
	}

	/** A tile of so many core pixels along each side covers so many twips. */
	setTileGeometryData(tileWidthTwips: number, tileHeightTwips: number, tileSizePixels: number): void {
		this.columns.setTwipsPerPixel(tileWidthTwips / tileSizePixels);
		this.rows.setTwipsPerPixel(tileHeightTwips / tileSizePixels);
	}

	/** What is in sight, in tile twips. */
	setViewArea([x, y, width, height]: ReadonlyQuad): void {
		this.columns.setViewLimits(x, x + width);
		this.rows.setViewLimits(y, y + height);
	}

	getPart(): number {
		return this.part;
	}

	/** The sheet has another index now. */
	setPart(part: number): void {
		this.part = part;
	}

	/** Sheets that the server gives no hash go by their index. */
	isForSheet(part: number, hash: string | undefined): boolean {
		return part === this.part && (!hash || !this.hash || hash === this.hash);
	}

	getColumnsGeometry(): SheetDimension {
		return this.columns;
	}

	getRowsGeometry(): SheetDimension {
		return this.rows;
	}

	/** The rows in sight. */
	getViewRowRange(): { start: number; end: number } {
		return this.rows.getViewElementRange();
	}

	getSize(unit: SheetUnit): Point {
		return new Point(this.columns.getSize(unit), this.rows.getSize(unit));
	}

	/** The column and the row that lie at a position. */
	getCellFromPos({ x, y }: { x: number; y: number }, unit: SheetUnit): Point {
		return new Point(this.columns.getIndexFromPos(x, unit), this.rows.getIndexFromPos(y, unit));
	}

	/** The area of the cells between two that there are. */
	getCellsArea(from: { x: number; y: number }, to: { x: number; y: number }, unit: SheetUnit): Quad {
		const across = [from.x, to.x].map((column) => this.columns.getElementData(column, unit)!);
		const down = [from.y, to.y].map((row) => this.rows.getElementData(row, unit)!);
		const [left, top] = [across, down].map((ends) => Math.min(...ends.map(({ startpos }) => startpos)));
		const [right, bottom] = [across, down].map((ends) =>
			Math.max(...ends.map(({ startpos, size }) => startpos + size)),
		);
		return [left, top, right - left, bottom - top];
	}

	/** Of a cell that there is, in tile twips. */
	getCellSimpleRectangle(column: number, row: number): SimpleRectangle {
		const cell = { x: column, y: row };
		return new SimpleRectangle(...this.getCellsArea(cell, cell, 'tiletwips'));
	}

	getTileTwipsPointFromPrint({ x, y }: { x: number; y: number }): Point {
		return new Point(this.columns.getTileTwipsPosFromPrint(x), this.rows.getTileTwipsPosFromPrint(y));
	}

	getPrintTwipsPointFromTile({ x, y }: { x: number; y: number }): Point {
		return new Point(this.columns.getPrintTwipsPosFromTile(x), this.rows.getPrintTwipsPosFromTile(y));
	}

	/** Cells whose area the server has named in print twips. Its far corner lies within the last cell. */
	getTileTwipsSheetAreaFromPrint([x, y, width, height]: ReadonlyQuad): Quad {
		const [left, right] = this.columns.getTileTwipsRangeFromPrint(x, x + width);
		const [top, bottom] = this.rows.getTileTwipsRangeFromPrint(y, y + height);
		return [left, top, right - left, bottom - top];
	}

	/** Something that lies on the cells, from print twips. */
	convertRectangleToTileTwips([x, y, width, height]: ReadonlyQuad): Quad {
		const start = this.getTileTwipsPointFromPrint({ x, y });
		const end = this.getTileTwipsPointFromPrint({ x: x + width, y: y + height });
		return [start.x, start.y, end.x - start.x, end.y - start.y];
	}

	/** Something that lies on the cells and keeps its size, whatever lies below, from print twips. */
	convertRectangleToTileTwipsWithoutGridSnap([x, y, width, height]: ReadonlyQuad): Quad {
		const start = this.getTileTwipsPointFromPrint({ x, y });
		return [start.x, start.y, width, height];
	}
}
