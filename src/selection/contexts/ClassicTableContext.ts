import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { selectCells } from '../../protocol/objects/tables';
import type { RawRectangle } from '../../protocol/rectangles';
import { objectOf } from '../objects/page';
import { selection } from '../selection';
import { StatesOnTheWay } from '../tables/StatesOnTheWay';
import { selectedTable } from '../tables/selectedTable';
import { type Cell, type CellRange, type Lines, near, TableLayout } from '../tables/TableLayout';
import { ClassicContext } from './ClassicContext';

/**
 * A table is selected, or some of its cells. As an object it is like any other. Cells that are selected here show at once,
 * and the server is told.
 */
export class ClassicTableContext extends ClassicContext {
	/** From where cells were last selected by the mouse. */
	private static anchor?: Cell;
	private static readonly cellsOnTheWay = new StatesOnTheWay<readonly number[] | undefined>(near);

	constructor(
		readonly table: number,
		groupStoodIn?: number,
	) {
		super(groupStoodIn);
	}

	// --- What the server says of cells

	/** The user has pressed something: what the server says of cells until it has answered is old. */
	static noteInputSent(): void {
		ClassicTableContext.cellsOnTheWay.noteWhileWaiting(undefined);
	}

	/** Whether this report of selected text names cells that aren't selected any more; [-1] stands for several. */
	static outdatedCellReport(cells: readonly number[] | undefined): boolean {
		return ClassicTableContext.cellsOnTheWay.outdated(cells);
	}

	// --- The table

	static data = () => selectedTable.tableData();

	/** As it lies now: it may have been moved since it was reported. */
	static layout(data = ClassicTableContext.data()): TableLayout | undefined {
		if (!data) return undefined;
		const [only, ...others] = selection.selectedObjectIDs;
		const transform = only === undefined || others.length ? undefined : objectOf(only)?.transform;
		const { rectangle: reported } = data;
		const shift: readonly [x: number, y: number] =
			transform && reported ? [transform[4] - Number(reported.x), transform[5] - Number(reported.y)] : [0, 0];
		return new TableLayout(data, shift);
	}

	/** The one in which somebody writes. */
	static editedCell(layout: TableLayout): Cell | undefined {
		const { visible, rectangle } = app.file.textCursor;
		return visible ? layout.cellAt(...rectangle.center) : undefined;
	}

	/** The columns, or rows, that are selected as such. */
	static selectedLines(areColumns: boolean, layout: TableLayout): Lines | undefined {
		const area = app.map._docLayer._cellSelectionArea;
		return area && layout.linesCovered(areColumns, area.toArray() as RawRectangle);
	}

	// --- Selecting cells

	/** None without a range. */
	selectCells(layout: TableLayout, range?: CellRange): void {
		const area = range && layout.areaOf(range);
		const layer = app.map._docLayer;
		layer._cellSelectionArea = area && new SimpleRectangle(...area);
		layer.showTextSelection(area ? [area] : []);
		ClassicTableContext.cellsOnTheWay.note(area);
		const [firstcolumn, firstrow, lastcolumn, lastrow] = range ?? [-1, -1, -1, -1];
		app.socket.sendMessage(selectCells.write({ id: this.table, firstcolumn, firstrow, lastcolumn, lastrow }));
	}

	/** Those between two, whichever comes first. */
	selectCellRange(from: Cell, to: Cell): void {
		const layout = ClassicTableContext.layout();
		if (!layout) return;
		ClassicTableContext.anchor = from;
		const columns = [from.column, to.column].sort((one, other) => one - other);
		const rows = [from.row, to.row].sort((one, other) => one - other);
		this.selectCells(layout, [columns[0], rows[0], columns[1], rows[1]]);
	}

	/** From the cell that is written in, or else from where the selected ones began. */
	extendCellsTo(x: number, y: number): boolean {
		const layout = ClassicTableContext.layout();
		const to = layout?.cellAt(x, y);
		if (!layout || !to) return false;
		const edited = ClassicTableContext.editedCell(layout);
		// Within its cell, Shift selects text.
		if (edited?.column === to.column && edited.row === to.row) return false;
		const from = edited ?? (app.map._docLayer._cellSelectionArea && ClassicTableContext.anchor);
		if (!from) return false;
		this.selectCellRange(from, to);
		return true;
	}

	/** A column or a row, by the marker beside it. */
	selectLine(areColumns: boolean, at: number, extending: boolean): void {
		const layout = ClassicTableContext.layout();
		if (!layout) return;
		const selected = ClassicTableContext.selectedLines(areColumns, layout);
		const wanted = linesAfterPress(selected, at, extending);
		if (wanted !== selected) this.selectCells(layout, wanted && layout.rangeOf(areColumns, wanted));
	}

	/** Deletes a column or row, or all that are selected with it. */
	deleteLines(areColumns: boolean, at: number): void {
		const layout = ClassicTableContext.layout();
		if (!layout) return;
		const selected = ClassicTableContext.selectedLines(areColumns, layout);
		const isAmongThem = selected && at >= selected[0] && at <= selected[1];
		const [first, last] = isAmongThem ? selected : [at, at];
		this.selectCells(layout, layout.rangeOf(areColumns, [first, last]));
		app.map.sendVyxCommand(areColumns ? '.vyx:DeleteColumns' : '.vyx:DeleteRows');
		selectedTable.deleteLinesLocally(areColumns, first, last);
		const layer = app.map._docLayer;
		layer._cellSelectionArea = undefined;
		layer.showTextSelection([]);
		ClassicTableContext.cellsOnTheWay.note(undefined);
	}
}

/** What was selected itself where the press changes nothing. */
function linesAfterPress(selected: Lines | undefined, at: number, extending: boolean): Lines | undefined {
	const isAlone = selected?.every((line) => line === at);
	if (isAlone) return undefined;
	if (!selected || !extending) return [at, at];
	const [first, last] = selected;
	if (at === first - 1) return [at, last];
	if (at === last + 1) return [first, at];
	if (at === first) return [first + 1, last];
	return at === last ? [first, last - 1] : selected;
}
