/** The table that is selected, as the server has reported it. */

import type { TableData, TableLines } from '../../protocol/objects/tables';

class SelectedTable {
	private reported?: TableData;
	/** The table or its columns and rows are others. */
	onChange: () => void = () => {};

	/** An empty report tells that there is none. */
	take(data: TableData): void {
		this.reported = data.columns && data.rows ? data : undefined;
		this.onChange();
	}

	hasTableSelection(): boolean {
		return this.reported !== undefined;
	}

	tableData(): TableData | undefined {
		return this.reported;
	}

	/** Takes columns or rows out ahead of the server: what is deleted next is counted without them. */
	deleteLinesLocally(areColumns: boolean, first: number, last: number): void {
		const { reported } = this;
		if (!reported?.columns || !reported.rows) return;
		const { columns, rows } = reported;
		this.take(
			areColumns
				? { ...reported, columns: without(columns, first, last) }
				: { ...reported, rows: without(rows, first, last) },
		);
	}
}

export const selectedTable = new SelectedTable();

/** What stands behind them moves up. */
function without({ tableOffset, left, right, entries }: TableLines, first: number, last: number): TableLines {
	const borders = [left, ...entries.map(({ position }) => position), right];
	const width = borders[last + 1] - borders[first];
	const [start, ...others] = borders.flatMap((place, at) => {
		if (at <= first) return place;
		return at <= last + 1 ? [] : place - width;
	});
	const end = others.pop() ?? start;
	return { tableOffset, left: start, right: end, entries: others.map((position) => ({ position })) };
}
