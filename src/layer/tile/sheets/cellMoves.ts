/**
 * Moves of the cell cursor that the client makes ahead of the server, which follows. It makes none yet: the
 * keyboard leaves them to the engine.
 */

import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { TavloTileLayer } from './TavloTileLayer';

export const cellMoves = {
	canMoveCellCursorHere(this: TavloTileLayer): boolean {
		return false;
	},
	moveCellCursorHere(this: TavloTileLayer, _columns: number, _rows: number): void {},
	/** By as many rows as the view shows. */
	pageCellCursorHere(this: TavloTileLayer, _direction: -1 | 1): void {},

	/** The selection grows from its moving end. */
	canExtendCellSelectionHere(this: TavloTileLayer): boolean {
		return false;
	},
	extendCellSelectionHere(this: TavloTileLayer, _columns: number, _rows: number): void {},
	pageCellSelectionHere(this: TavloTileLayer, _direction: -1 | 1): void {},

	/** A drag of the mouse selects cells from this place on. */
	selectCellsFrom(this: TavloTileLayer, _place: SimplePoint): boolean {
		return false;
	},
	/** The drag, or a click with Shift, has come to another place. */
	selectCellsTo(this: TavloTileLayer, _place: SimplePoint): boolean {
		return false;
	},
};
