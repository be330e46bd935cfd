/** Cells that stay the same ones, wherever they are when columns and rows are put in or taken out around them. */

import type { Axis, Span } from './Axis';
import type { CellRange } from './addresses';

export interface Axes {
	readonly columns: Axis;
	readonly rows: Axis;
}

export class KeptCells {
	private readonly columns: Span;
	private readonly rows: Span;

	constructor(
		private readonly axes: Axes,
		{ first, last }: CellRange,
	) {
		this.columns = axes.columns.spanOf(first.column, last.column);
		this.rows = axes.rows.spanOf(first.row, last.row);
	}

	/** Nothing when all of them have been taken out. */
	get range(): CellRange | undefined {
		const columns = this.axes.columns.findSpan(this.columns);
		const rows = this.axes.rows.findSpan(this.rows);
		if (!columns || !rows) return undefined;
		return {
			first: { column: columns.start, row: rows.start },
			last: { column: columns.end, row: rows.end },
		};
	}
}
