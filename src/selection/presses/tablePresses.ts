/** Presses in a table of a text or a slide: they select its cells. */

import type { LocalDrag, PressTaker } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import type { SimplePoint } from '../../geometry/SimplePoint';
import { VYXModifier } from '../../protocol/modifiers';
import type { Cell, ObjectClasses } from '../ObjectClasses';

export const isSameCell = (a: Cell, b: Cell): boolean => a.column === b.column && a.row === b.row;

/** The selected table, where its cells are known. */
export function selectedTable(objects?: ObjectClasses) {
	const data = objects?.ClassicTableContext.data();
	if (!objects || !data) return undefined;
	const { ClassicTableContext: tables, Interaction } = objects;
	const context = Interaction.context();
	if (!context.selectCellRange) return undefined;
	const layout = tables.layout(data);
	return {
		cellAt: ({ x, y }: SimplePoint) => tables.cellAt(layout, x, y),
		/** Where a selection of cells goes on from. */
		startCell(): Cell | null | undefined {
			if (app.file.textCursor.visible) return tables.editedCell(layout);
			return app.map._docLayer._cellSelectionArea && tables.anchor;
		},
		select: (from: Cell, to: Cell) => context.selectCellRange?.(from, to),
	};
}

export function tablePresses(objects: ObjectClasses): PressTaker {
	return {
		/** From the cell in which one writes, or from which cells are selected already. */
		click({ place, modifier }) {
			const table = modifier === VYXModifier.SHIFT ? selectedTable(objects) : undefined;
			const start = table?.startCell();
			const target = table?.cellAt(place);
			if (!start || !target) return false;
			// Within the cell, Shift selects text.
			if (app.file.textCursor.visible && isSameCell(start, target)) return false;
			table?.select(start, target);
			return true;
		},
	};
}

/** From the text of one cell into another one. */
export function dragOverCells(from: Cell, objects: ObjectClasses): LocalDrag {
	let last: Cell | undefined;
	return {
		scrolls: true,
		/** Outside the table, the cells stay selected as they are. */
		moveTo(place) {
			const table = selectedTable(objects);
			const to = table?.cellAt(place);
			if (to && !(last && isSameCell(to, last))) {
				last = to;
				table?.select(from, to);
			}
			return this;
		},
		end() {},
	};
}
