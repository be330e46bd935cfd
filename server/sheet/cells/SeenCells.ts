/**
 * Cells as the client of a view sees them. When others put columns and rows in or take them out, it goes on naming
 * cells by where they were, until it has taken in the report of that. Then it names the report.
 */

import { SheetGeometry, type SheetReport } from '../../../src/geometry/sheet/SheetGeometry';
import type { XY } from '../../../src/geometry/XY';
import type { Order } from '../axes/Axis';
import type { Sheet } from '../Sheet';
import { type Address, addressOf } from './addresses';

interface Told {
	number: number;
	sheet: Sheet;
	geometry: Omit<SheetReport, 'part'>;
	columns: Order;
	rows: Order;
}

export class SeenCells {
	/** On their way; the oldest first. */
	private sent: Told[] = [];
	private last?: Told;
	/** What the client has of each sheet. */
	private readonly taken = new Map<Sheet, Told>();

	/** Whether the cells still have the order that the last report was about. */
	isKnown({ columns, rows }: Sheet): boolean {
		return this.last?.columns === columns.order && this.last.rows === rows.order;
	}

	/** A report leaves; gives its number. */
	tell(sheet: Sheet): number {
		const { geometry, columns, rows } = sheet;
		const number = (this.last?.number ?? 0) + 1;
		this.last = { number, sheet, geometry, columns: columns.order, rows: rows.order };
		this.sent.push(this.last);
		return number;
	}

	take(number: number): void {
		const arrived = this.sent.filter((told) => told.number <= number);
		for (const told of arrived) this.taken.set(told.sheet, told);
		this.sent = this.sent.slice(arrived.length);
	}

	/** The cell that the client means. Where it has been taken out, that is the one in its place. */
	cellNow(sheet: Sheet, { column, row }: Address): Address {
		const told = this.taken.get(sheet);
		if (!told) return { column, row };
		return {
			column: sheet.columns.indexSince(told.columns, column),
			row: sheet.rows.indexSince(told.rows, row),
		};
	}

	/** Whether somebody has taken out the cell that the client means. */
	isGone(sheet: Sheet, { column, row }: Address): boolean {
		const told = this.taken.get(sheet);
		if (!told) return false;
		return sheet.columns.isGoneSince(told.columns, column) || sheet.rows.isGoneSince(told.rows, row);
	}

	/** Where a place on the tiles of a scale is now, and whether somebody has taken out the cell that it was in. */
	placeNow(sheet: Sheet, { x, y }: XY, scale: number): XY & { isGone: boolean } {
		const told = this.taken.get(sheet);
		if (!told || (told.columns === sheet.columns.order && told.rows === sheet.rows.order)) {
			return { x, y, isGone: false };
		}
		const before = placesOf(told.geometry, scale);
		const seen = before.getCellFromPos({ x, y }, 'tiletwips');
		const cell = addressOf(seen);
		const { column, row } = this.cellNow(sheet, cell);
		const now = { x: column, y: row };
		const [left, top] = before.getCellsArea(seen, seen, 'tiletwips');
		const [leftNow, topNow] = sheet.placesAt(scale).getCellsArea(now, now, 'tiletwips');
		return { x: x + leftNow - left, y: y + topNow - top, isGone: this.isGone(sheet, cell) };
	}
}

export function placesOf(report: Omit<SheetReport, 'part'>, twipsPerPixel: number): SheetGeometry {
	const geometry = new SheetGeometry();
	geometry.setTileGeometryData(twipsPerPixel, twipsPerPixel, 1);
	geometry.update({ ...report, part: 0 });
	return geometry;
}
