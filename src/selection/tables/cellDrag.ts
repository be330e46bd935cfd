import type { LocalDrag } from '../../canvas/sections/pointer/presses';
import type { SimplePoint } from '../../geometry/SimplePoint';
import { ClassicTableContext } from '../contexts/ClassicTableContext';
import { Interaction } from '../Interaction';
import type { Cell } from './TableLayout';

const cellAt = ({ x, y }: SimplePoint) => ClassicTableContext.layout()?.cellAt(x, y);

const areSame = (one: Cell, other: Cell) => one.column === other.column && one.row === other.row;

export function contextOfTable(): ClassicTableContext | undefined {
	const context = ClassicTableContext.data() && Interaction.context();
	return context instanceof ClassicTableContext ? context : undefined;
}

/** Somebody was selecting text in a cell, and has come to another one: cells are selected from here on. */
export function cellDrag(from: SimplePoint, to: SimplePoint): LocalDrag | undefined {
	const start = contextOfTable() && cellAt(from);
	const reached = start && cellAt(to);
	if (!reached || areSame(start, reached)) return undefined;
	let last = start;
	const drag: LocalDrag = {
		scrolls: true,
		/** Beside the table, what is selected stays. */
		moveTo(place) {
			const cell = cellAt(place);
			if (cell && !areSame(cell, last)) {
				last = cell;
				contextOfTable()?.selectCellRange(start, cell);
			}
			return drag;
		},
		end() {},
	};
	return drag.moveTo(to);
}
