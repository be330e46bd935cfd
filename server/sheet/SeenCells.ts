/**
 * Cells as the client of a view sees them. When others put columns and rows in or take them out, it goes on naming
 * cells by where they were, until it has taken in the report of that. Then it names the report.
 */

import type { SheetDimension } from '../../src/geometry/sheet/SheetDimension';
import { SheetGeometry, type SheetReport } from '../../src/geometry/sheet/SheetGeometry';
import type { Axis, Order } from './Axis';
import type { Address } from './addresses';
import type { Sheet } from './Sheet';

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

	/** The same for a place on the tiles of a scale. */
	placeNow(sheet: Sheet, { x, y }: { x: number; y: number }, scale: number): { x: number; y: number } {
		const told = this.taken.get(sheet);
		if (!told || (told.columns === sheet.columns.order && told.rows === sheet.rows.order)) return { x, y };
		const before = placesOf(told.geometry, scale);
		const now = sheet.placesAt(scale);
		return {
			x: follow(x, sheet.columns, told.columns, before.getColumnsGeometry(), now.getColumnsGeometry()),
			y: follow(y, sheet.rows, told.rows, before.getRowsGeometry(), now.getRowsGeometry()),
		};
	}
}

export function placesOf(report: Omit<SheetReport, 'part'>, twipsPerPixel: number): SheetGeometry {
	const geometry = new SheetGeometry();
	geometry.setTileGeometryData(twipsPerPixel, twipsPerPixel, 1);
	geometry.update({ ...report, part: 0 });
	return geometry;
}

function follow(
	place: number,
	axis: Axis,
	order: Order,
	before: SheetDimension,
	now: SheetDimension,
): number {
	const index = before.getIndexFromPos(place, 'tiletwips');
	const start = before.getElementData(index, 'tiletwips')?.startpos ?? 0;
	const startNow = now.getElementData(axis.indexSince(order, index), 'tiletwips')?.startpos ?? 0;
	return startNow + place - start;
}
