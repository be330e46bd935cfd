/** The first columns and rows of a sheet that stay in place while the others scroll. They are the same for everybody. */

import { freezeColumnsCommand, freezeRowsCommand } from '../../../src/protocol/cells';
import { stateChanged } from '../../../src/protocol/commands';
import { argumentIn } from '../../messages/arguments';
import type { Address } from '../cells/addresses';
import type { SheetView } from '../SheetView';

export const paneCommands: [name: string, run: (view: SheetView, args?: unknown) => boolean][] = [
	['.vyx:FreezePanes', (view) => freeze(view, isFrozen(view) ? { column: 0, row: 0 } : firstToScroll(view))],
	[
		freezeColumnsCommand,
		(view, args) => freeze(view, { ...view.sheet.frozen, column: countIn(args, view.sheet.frozen.column) }),
	],
	[
		freezeRowsCommand,
		(view, args) => freeze(view, { ...view.sheet.frozen, row: countIn(args, view.sheet.frozen.row) }),
	],
];

/** The cell of the cursor. Before the first one there is nothing to freeze: there it is what most people want frozen. */
function firstToScroll({ cursor: { column, row } }: SheetView): Address {
	return column || row ? { column, row } : { column: 1, row: 1 };
}

/** Without an argument, only the first one is frozen, or no longer is. */
function countIn(args: unknown, frozen: number): number {
	return Number(argumentIn(args, 'Index') ?? (frozen === 1 ? 0 : 1));
}

function freeze(view: SheetView, cell: Address): boolean {
	view.history.checkRight();
	const { columns, rows } = view.sheet;
	const isWithin = (index: number, count: number) => Number.isInteger(index) && index >= 0 && index < count;
	if (!isWithin(cell.column, columns.count) || !isWithin(cell.row, rows.count)) return false;
	view.document.changeLook(() => {
		view.sheet.frozen = cell;
	});
	return true;
}

export function isFrozen({ sheet: { frozen } }: SheetView): boolean {
	return frozen.column > 0 || frozen.row > 0;
}

/** For the sheet that the client was last told the geometry of. */
export function tellOfFrozenCells({ sheet, told, client }: SheetView): void {
	const { column, row } = sheet.frozen;
	const frozen = [sheet.hash, column, row].join();
	if (told.frozen === frozen) return;
	told.frozen = frozen;
	client.send(stateChanged.write({ commandName: freezeColumnsCommand, state: String(column) }));
	client.send(stateChanged.write({ commandName: freezeRowsCommand, state: String(row) }));
}
