/** Cells that stay the same ones, wherever they are when columns and rows are put in or taken out around them. */

import type { Axis, Places, Span } from '../axes/Axis';
import type { CellRange } from './addresses';

export interface Axes {
	readonly columns: Axis;
	readonly rows: Axis;
}

/** By which cells are found: those of the sheet, or others. */
export type PlacesOfCells = Readonly<Record<keyof Axes, Places>>;

export class KeptCells {
	private readonly columns: Span;
	private readonly rows: Span;

	constructor(
		private readonly axes: PlacesOfCells,
		{ first, last }: CellRange,
		/** By which the range is given. */
		{ columns, rows }: PlacesOfCells = axes,
	) {
		this.columns = columns.spanOf(first.column, last.column);
		this.rows = rows.spanOf(first.row, last.row);
	}

	areOn({ columns }: Axes): boolean {
		return columns === this.axes.columns;
	}

	/** Nothing when all of them have been taken out. */
	get range(): CellRange | undefined {
		return this.rangeAmong(this.axes);
	}

	rangeAmong(places: PlacesOfCells): CellRange | undefined {
		const columns = places.columns.findSpan(this.columns);
		const rows = places.rows.findSpan(this.rows);
		if (!columns || !rows) return undefined;
		return {
			first: { column: columns.start, row: rows.start },
			last: { column: columns.end, row: rows.end },
		};
	}
}
