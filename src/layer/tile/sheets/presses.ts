/** Presses on the cells of a sheet: they are selected here, ahead of the server. */

import type { LocalDrag, PressTaker } from '../../../canvas/sections/pointer/presses';
import { app } from '../../../core/app';
import { VYXModifier } from '../../../protocol/modifiers';
import type { TavloTileLayer } from './TavloTileLayer';

export function cellPresses(layer: TavloTileLayer): PressTaker {
	const drag: LocalDrag = {
		scrolls: true,
		moveTo(place) {
			// The drag keeps no state of its own: the layer must know where the selection began,
			// from `selectCellsFrom`.
			layer.selectCellsTo(place);
			return this;
		},
		end() {},
	};
	return {
		click: ({ place, modifier }) => modifier === VYXModifier.SHIFT && layer.selectCellsTo(place),
		// With a modifier held, or when the layer declines the place, no drag begins.
		select: ({ place, modifier }) => (!modifier && layer.selectCellsFrom(place) ? drag : undefined),
		pointer({ place: { x, y } }) {
			if (layer._coreMousePointer === 'pointer') return 'pointer';
			// Only the cell under the cursor can hold the caret, so other cells keep the cell
			// pointer.
			const isWritten = app.file.textCursor.visible && app.tavlo.cellCursor.rectangle.containsPoint([x, y]);
			return isWritten ? 'text' : 'cell';
		},
	};
}
